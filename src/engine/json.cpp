#include "engine/json.h"

#include "engine/log.h"

#include <bit>
#include <charconv>
#include <simdjson.h>

namespace tidewake {

using simdjson::dom::element;
static_assert(sizeof(element) == sizeof(std::array<uint64_t, 2>) && std::is_trivially_copyable_v<element>);

namespace {
using Place = std::array<uint64_t, 2>;
element Element(const Place& place) { return std::bit_cast<element>(place); }
Place PlaceOf(element value) { return value.is_null() ? Place{} : std::bit_cast<Place>(value); }
Place PlaceOf(simdjson::simdjson_result<element> found) {
    return found.error() ? Place{} : PlaceOf(found.value_unsafe());
}

template<class T> bool Get(const Place& place, T& target) {
    return place[0] && Element(place).get(target) == simdjson::SUCCESS;
}
}

JsonNode JsonNode::Member(const char* name) const {
    JsonNode node;
    if (IsRecord()) node._place = PlaceOf(Element(_place).at_key(name));
    return node;
}

bool JsonNode::IsList() const { return _place[0] && Element(_place).is_array(); }
bool JsonNode::IsRecord() const { return _place[0] && Element(_place).is_object(); }

std::vector<JsonNode> JsonNode::Items() const {
    std::vector<JsonNode> items;
    if (!IsList()) return items;
    simdjson::dom::array list = Element(_place).get_array().value_unsafe();
    items.reserve(list.size());
    for (element item : list) items.emplace_back()._place = PlaceOf(item);
    return items;
}

bool JsonNode::Read(bool& target) const { return Get(_place, target); }

bool JsonNode::Read(int64_t& target) const {
    if (Get(_place, target)) return true;
    double number; // some programs write whole numbers as 5.0
    if (!Get(_place, number) || number != std::floor(number) || std::abs(number) > 9e15) return false;
    target = int64_t(number);
    return true;
}

bool JsonNode::Read(uint64_t& target) const {
    if (Get(_place, target)) return true;
    int64_t number;
    if (!Read(number) || number < 0) return false;
    target = uint64_t(number);
    return true;
}

bool JsonNode::Read(double& target) const { return Get(_place, target); }

bool JsonNode::Read(std::string& target) const {
    std::string_view text;
    if (!Get(_place, text)) return false;
    target = text;
    return true;
}

struct JsonDocument::Parsed {
    simdjson::dom::parser Parser;
};

JsonDocument::JsonDocument(std::string_view text) : _parsed(std::make_unique<Parsed>()) {
    auto root = _parsed->Parser.parse(text.data(), text.size());
    if (root.error())
        _error = simdjson::error_message(root.error());
    else
        _root._place = PlaceOf(root);
}

JsonDocument::~JsonDocument() = default;

bool CheckJson(const JsonDocument& document) {
    if (document.Error().empty()) return true;
    LogWarning("Unreadable JSON: " + document.Error());
    return false;
}

void detail::JsonWriter::Write(std::string_view text) {
    static constexpr char HEX[] = "0123456789abcdef";
    bool isUtf8 = simdjson::validate_utf8(text.data(), text.size()); // invalid UTF-8 would break the whole document
    _text += '"';
    for (char c : text) {
        if (c == '"' || c == '\\')
            (_text += '\\') += c;
        else if (c == '\n')
            _text += "\\n";
        else if (c == '\r')
            _text += "\\r";
        else if (c == '\t')
            _text += "\\t";
        else if (uint8_t(c) < 0x20)
            ((_text += "\\u00") += HEX[c >> 4]) += HEX[c & 15];
        else
            _text += isUtf8 || uint8_t(c) < 0x80 ? c : '?';
    }
    _text += '"';
}

template<class T> static void AppendReal(std::string& text, T number) {
    char buffer[32];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, std::isfinite(number) ? number : T(0)).ptr;
    text.append(buffer, end);
}
void detail::JsonWriter::WriteReal(float number) { AppendReal(_text, number); }
void detail::JsonWriter::WriteReal(double number) { AppendReal(_text, number); }

}
