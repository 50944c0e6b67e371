// The names of enumerators, found at compile time. Only values from 0 to 63 and 255 can have names.
#pragma once

#include "engine/log.h"

#include <charconv>

namespace tidewake {

namespace detail {
template<auto VALUE> constexpr std::string_view EnumeratorName() {
    // __PRETTY_FUNCTION__ ends in "[VALUE = tidewake::Rarity::Rare]" or, without a name, "[VALUE =
    // (tidewake::Rarity)9]".
    std::string_view text = __PRETTY_FUNCTION__;
    text = text.substr(text.find("VALUE = ") + 8);
    text.remove_suffix(1);
    return text[0] == '(' ? std::string_view() : text.substr(text.rfind(':') + 1);
}

template<class T>
constexpr auto ENUMERATORS = []<size_t... INDEX>(std::index_sequence<INDEX...>) {
    return std::array{std::pair{T(INDEX), EnumeratorName<T(INDEX)>()}..., std::pair{T(255), EnumeratorName<T(255)>()}};
}(std::make_index_sequence<64>());
}

struct EnumUtil {
    template<class T> static constexpr std::string_view Name(T value) {
        for (auto& [known, name] : detail::ENUMERATORS<T>)
            if (known == value) return name;
        return {};
    }

    template<class T> static constexpr bool IsDefined(T value) { return !Name(value).empty(); }

    // All enumerators, in ascending order
    template<class T> static constexpr auto Values() {
        std::vector<T> values;
        for (auto& [value, name] : detail::ENUMERATORS<T>)
            if (!name.empty()) values.push_back(value);
        return values;
    }

    // Parses the name or the number of an enumerator. If there is no such enumerator, returns the default. For an
    // unknown name, it also logs a warning if logWarning is true.
    template<class T> static T Parse(std::string_view s, T defaultValue, bool logWarning) {
        for (auto& [value, name] : detail::ENUMERATORS<T>)
            if (!name.empty() && name == s) return value;
        int64_t number = -1;
        auto [end, error] = std::from_chars(s.data(), s.data() + s.size(), number);
        if (!s.empty() && error == std::errc() && end == s.data() + s.size()) {
            bool fits = std::in_range<std::underlying_type_t<T>>(number);
            return fits && IsDefined(T(number)) ? T(number) : defaultValue;
        }
        if (logWarning) LogWarning("Invalid Enum (typeof: " + std::string(TypeName<T>()) + "): " + std::string(s));
        return defaultValue;
    }

private:
    template<class T> static constexpr std::string_view TypeName() {
        std::string_view text = __PRETTY_FUNCTION__;
        text = text.substr(text.find("T = ") + 4);
        text.remove_suffix(1);
        return text.substr(text.rfind(':') == text.npos ? 0 : text.rfind(':') + 1);
    }
};

}
