// Reads and writes records as JSON, by the names of their fields.
//
//     struct Friend {
//         std::string Uid;
//         int Level = 1;
//         template<class Visitor> void Fields(Visitor& field) { field("Uid", Uid); field("Level", Level); }
//         void AfterReading();  // optional, also on nested records and list items
//         void BeforeWriting(); // optional
//     };
//
// Reading changes an existing record. Members may come in any order, and unknown members are skipped. A field keeps its
// value if its member is missing, null or of a wrong type. The exception is an optional, which gets a default value if
// the type is wrong. Writing keeps the order of the fields and leaves out empty optionals.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// One value of a parsed document. It is valid as long as the document.
class JsonNode {
public:
    explicit operator bool() const { return _place[0]; } // true if present and not null
    JsonNode Member(const char* name) const;
    bool IsList() const;
    bool IsRecord() const;
    std::vector<JsonNode> Items() const; // the values of a list; empty if this is no list

    // Each Read function returns false, and leaves the target unchanged, if the value doesn't fit.
    bool Read(bool& target) const;
    bool Read(int64_t& target) const;
    bool Read(uint64_t& target) const;
    bool Read(double& target) const;
    bool Read(std::string& target) const;

private:
    friend class JsonDocument;
    std::array<uint64_t, 2> _place{}; // the parser's handle for the value; zeros if missing or null
};

class JsonDocument {
public:
    // If the text isn't valid JSON, Root() is an empty node and Error() says why.
    explicit JsonDocument(std::string_view text);
    ~JsonDocument();
    JsonNode Root() const { return _root; }
    const std::string& Error() const { return _error; }

private:
    struct Parsed;
    std::unique_ptr<Parsed> _parsed;
    JsonNode _root;
    std::string _error;
};

namespace detail {

class JsonReader {
public:
    explicit JsonReader(JsonNode record) : _record(record) {}

    template<class T> void operator()(const char* name, T& target) {
        if (JsonNode node = _record.Member(name)) Read(node, target);
    }

    template<class T> static void Read(JsonNode node, T& target) {
        if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string> || std::is_same_v<T, double>) {
            node.Read(target);
        } else if constexpr (std::is_same_v<T, float>) {
            if (double number; node.Read(number)) target = float(number);
        } else if constexpr (std::is_enum_v<T>) {
            std::underlying_type_t<T> number = std::underlying_type_t<T>(target);
            Read(node, number);
            target = T(number);
        } else if constexpr (std::is_integral_v<T>) {
            using Wide = std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>;
            if (Wide number; node.Read(number) && std::in_range<T>(number)) target = T(number);
        } else if constexpr (requires { target.has_value(); }) {
            Read(node, target.emplace());
        } else if constexpr (requires { target.emplace_back(); }) {
            if (!node.IsList()) return;
            target.clear();
            for (JsonNode value : node.Items()) {
                typename T::value_type item{};
                if (value) Read(value, item);
                target.push_back(std::move(item));
            }
        } else {
            if (!node.IsRecord()) return;
            JsonReader fields(node);
            target.Fields(fields);
            if constexpr (requires { target.AfterReading(); }) target.AfterReading();
        }
    }

private:
    JsonNode _record;
};

class JsonWriter {
public:
    explicit JsonWriter(std::string& text) : _text(text) {}

    template<class T> void operator()(const char* name, T& value) {
        if constexpr (requires { value.has_value(); }) {
            if (value) (*this)(name, *value);
        } else {
            if (_text.back() != '{') _text += ',';
            Write(std::string_view(name));
            _text += ':';
            Write(value);
        }
    }

    template<class T> void Write(T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            _text += value ? "true" : "false";
        } else if constexpr (std::is_enum_v<T>) {
            WriteNumber(int64_t(value));
        } else if constexpr (std::is_arithmetic_v<T>) {
            WriteNumber(value);
        } else if constexpr (std::is_convertible_v<T&, std::string_view>) {
            Write(std::string_view(value));
        } else if constexpr (requires { value.emplace_back(); }) {
            _text += '[';
            for (size_t i = 0; i < value.size(); ++i) {
                if (i) _text += ',';
                if constexpr (std::is_same_v<T, std::vector<bool>>)
                    _text += value[i] ? "true" : "false";
                else
                    Write(value[i]);
            }
            _text += ']';
        } else {
            if constexpr (requires { value.BeforeWriting(); }) value.BeforeWriting();
            _text += '{';
            value.Fields(*this);
            _text += '}';
        }
    }

    void Write(std::string_view text);

private:
    template<class T> void WriteNumber(T number) {
        if constexpr (std::is_same_v<T, float> || std::is_same_v<T, double>)
            WriteReal(number);
        else
            _text += std::to_string(number);
    }
    void WriteReal(float number); // writes the shortest text that reads back the same; 0 for NaN and infinity
    void WriteReal(double number);

    std::string& _text;
};

}

// Returns false, and logs the reason, if the text of the document wasn't valid JSON.
bool CheckJson(const JsonDocument& document);

template<class T> bool FromJson(std::string_view text, T& record) {
    JsonDocument document(text);
    if (!CheckJson(document)) return false;
    detail::JsonReader::Read(document.Root(), record);
    return true;
}

template<class T> std::string ToJson(T& record) {
    std::string text;
    detail::JsonWriter(text).Write(record);
    return text;
}
template<class T> std::string ToJson(T&& record) { return ToJson(record); }
// Works on a copy, since BeforeWriting may change the record.
template<class T> std::string ToJson(const T& record) { return ToJson(T(record)); }

}
