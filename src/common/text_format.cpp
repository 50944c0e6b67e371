#include "common/text_format.h"

#include "engine/log.h"
#include "engine/text/font.h"
#include "engine/text/rich_text.h"

#include <charconv>

namespace tidewake {

namespace {

template<class T> std::string Shortest(T number) {
    char buffer[400];
    return {buffer, std::to_chars(buffer, buffer + sizeof buffer, number, std::chars_format::fixed).ptr};
}

std::string Grouped(std::string digits) {
    size_t end = digits.find('.');
    if (end == digits.npos) end = digits.size();
    size_t start = digits.starts_with('-');
    for (size_t at = end; at > start + 3;) digits.insert(at -= 3, ",");
    return digits;
}

}

TextArg::TextArg(const Typed& typed) : _text(EscapeTags(typed.Text)), _isText(true), _isTyped(true) {}

TextArg::TextArg(float number) {
    // Show 0.1f as 0.1, not as 0.10000000149, and 9.6f + 0.3f as 9.9, not as 9.900001.
    constexpr double MEANT = 1e4;
    _number = std::isfinite(number) ? std::round(double(number) * MEANT) / MEANT : 0;
}

std::string TextArg::Format(std::string_view format) const {
    if (_isText) return _text;
    if (format.starts_with('N') || format.starts_with('n')) {
        int decimals = format.size() > 1 ? std::clamp(format[1] - '0', 0, 9) : 2;
        if (_isWhole && !decimals) return Grouped(std::to_string(_whole));
        return Grouped(decimals ? FixedDecimals(_number, decimals) : std::to_string(RoundToWhole(_number)));
    }
    if (format.starts_with('0') || format.starts_with('#')) {
        size_t point = format.find('.');
        auto decimals = point == format.npos ? 0 : int(format.size() - point - 1);
        std::string text = FixedDecimals(_isWhole ? double(_whole) : _number, decimals);
        auto digits = size_t(std::count(format.begin(), format.begin() + long(std::min(point, format.size())), '0'));
        size_t sign = text.starts_with('-');
        size_t whole = std::min(text.find('.'), text.size()) - sign;
        if (whole < digits) text.insert(sign, digits - whole, '0');
        return text;
    }
    return _isWhole ? std::to_string(_whole) : Shortest(_number);
}

std::string FormatText(std::string_view format, std::span<const TextArg> args) {
    std::string text;
    bool warned = false;
    while (!format.empty()) {
        if (format.starts_with("{{") || format.starts_with("}}")) {
            text += format[0];
            format.remove_prefix(2);
            continue;
        }
        if (format[0] == '{') {
            size_t end = format.find('}');
            size_t index = 0;
            auto [after, error] = std::from_chars(format.data() + 1, format.data() + format.size(), index);
            if (end != format.npos && error == std::errc() && after <= format.data() + end &&
                (*after == '}' || *after == ':')) {
                std::string_view how =
                    *after == ':' ? std::string_view(after + 1, size_t(format.data() + end - after - 1)) : "";
                if (index < args.size()) {
                    text += args[index].Format(how);
                    format.remove_prefix(end + 1);
                    continue;
                }
                if (!std::exchange(warned, true))
                    LogWarning("A text has more placeholders than arguments: " + std::string(format));
            }
        }
        text += format[0];
        format.remove_prefix(1);
    }
    return text;
}

int64_t RoundToWhole(double number) {
    if (!(std::abs(number) < 9e18)) return 0;
    return int64_t(std::nearbyint(number)); // rounds halves to even, in the default rounding mode
}

std::string FixedDecimals(double number, int decimals) {
    std::string text = std::isfinite(number) ? Shortest(number) : "0";
    size_t point = text.find('.');
    if (point == text.npos) {
        point = text.size();
        text += '.';
    }
    size_t end = point + 1 + size_t(decimals);
    bool up = text.size() > end && text[end] >= '5';
    text.resize(end, '0');
    if (text.back() == '.') text.pop_back();
    for (size_t i = text.size(); up && i-- > 0;) {
        if (text[i] == '.') continue;
        if (text[i] == '-') {
            text.insert(1, "1");
            break;
        }
        if (text[i] == '9') {
            text[i] = '0';
            if (i == 0) text.insert(0, "1");
        } else {
            ++text[i];
            up = false;
        }
    }
    if (text.starts_with('-') && text.find_first_not_of("-0.") == text.npos) text.erase(0, 1);
    return text;
}

int Utf16Length(std::string_view text) {
    int length = 0;
    while (!text.empty()) length += NextCharacter(text) > 0xFFFF ? 2 : 1;
    return length;
}

std::string OneLine(std::string_view text, int most) {
    while (!text.empty() && uint8_t(text.back()) < ' ') text.remove_suffix(1); // copied text often ends in a line break
    std::string line;
    while (!text.empty()) {
        char32_t c = NextCharacter(text);
        if (c < ' ' || (c >= 0x7F && c < 0xA0)) {
            if (line.empty() || line.back() == ' ') continue;
            c = ' '; // a line break becomes a space, so that the words around it stay apart
        }
        if ((most -= c > 0xFFFF ? 2 : 1) < 0) break;
        AppendCharacter(line, c);
    }
    return line;
}

bool CanBeShown(std::string_view text) {
    constexpr std::pair<char32_t, char32_t> ALPHABETS[] = {
        {0x20, 0x7E},     {0xA0, 0x24F},    {0x370, 0x377},   {0x37A, 0x37E},   {0x384, 0x38A},   {0x38C, 0x38C},
        {0x38E, 0x3A1},   {0x3A3, 0x3E1},   {0x3F0, 0x463},   {0x46E, 0x481},   {0x483, 0x486},   {0x48A, 0x4A7},
        {0x4AA, 0x513},   {0x51A, 0x51D},   {0x1E00, 0x1EFF}, {0x2013, 0x2014}, {0x2018, 0x201A}, {0x201C, 0x201E},
        {0x2020, 0x2020}, {0x2022, 0x2022}, {0x2026, 0x2026}, {0x2032, 0x2033}, {0x2039, 0x203A}, {0x20AC, 0x20AC},
        {0x2122, 0x2122}, {0x2191, 0x2191}, {0x2193, 0x2193}, {0x2212, 0x2212}};
    while (!text.empty()) {
        char32_t c = NextCharacter(text);
        if (std::ranges::none_of(ALPHABETS, [c](auto& part) { return c >= part.first && c <= part.second; }))
            return false;
    }
    return true;
}

char32_t ToUpper(char32_t c) {
    if ((c >= 'a' && c <= 'z') || (c >= 0xE0 && c <= 0xFE && c != 0xF7)) return c - 32;
    if (c == 0xFF) return 0x178;
    if (c >= 0x100 && c < 0x180 && c != 0x131 && c != 0x138 && c != 0x149 && c != 0x17F) {
        bool evenIsUpper = c < 0x139 || (c > 0x148 && c < 0x179);
        return (c & 1) == (evenIsUpper ? 1u : 0u) ? c - 1 : c;
    }
    return c;
}

char32_t ToLower(char32_t c) {
    if ((c >= 'A' && c <= 'Z') || (c >= 0xC0 && c <= 0xDE && c != 0xD7)) return c + 32;
    if (c == 0x178) return 0xFF;
    if (c >= 0x100 && c < 0x180 && c != 0x130 && ToUpper(c) == c && ToUpper(c + 1) == c) return c + 1;
    return c;
}

std::string ToLower(std::string_view text) {
    std::string lower;
    while (!text.empty()) AppendCharacter(lower, ToLower(NextCharacter(text)));
    return lower;
}

std::string StringUtil::Trim(std::string_view s) {
    auto isSpace = [](char32_t c) { // true for white space, and for the invisible soft hyphen
        return (c >= 9 && c <= 13) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0xAD || c == 0x1680 ||
               (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
    };
    const char *first = nullptr, *last = nullptr; // start of the first and end of the last visible character
    for (std::string_view rest = s; !rest.empty();) {
        const char* at = rest.data();
        if (isSpace(NextCharacter(rest))) continue;
        if (!first) first = at;
        last = rest.data();
    }
    return std::string(first, last);
}

template<class Change> static std::string ChangeFirst(std::string_view s, Change change) {
    if (s.empty()) return {};
    std::string text;
    AppendCharacter(text, change(NextCharacter(s)));
    return text.append(s);
}

std::string StringUtil::UppercaseFirst(std::string_view s) {
    return ChangeFirst(s, [](char32_t c) { return ToUpper(c); });
}
std::string StringUtil::LowercaseFirst(std::string_view s) {
    return ChangeFirst(s, [](char32_t c) { return ToLower(c); });
}

static bool IsUpper(char32_t c) { return ToLower(c) != c; }

int StringUtil::FindUpperIndex(std::string_view s, int i) {
    for (std::string_view rest = s; !rest.empty();) {
        auto at = int(s.size() - rest.size());
        if (IsUpper(NextCharacter(rest)) && --i <= 0) return at;
    }
    return -1;
}

int StringUtil::FindLastUpperIndex(std::string_view s) {
    int last = -1;
    for (std::string_view rest = s; !rest.empty();) {
        auto at = int(s.size() - rest.size());
        if (IsUpper(NextCharacter(rest))) last = at;
    }
    return last;
}

std::string StringUtil::SplitWithSpacesOnUppercase(std::string_view str) {
    std::string text;
    while (!str.empty()) {
        char32_t c = NextCharacter(str);
        if (IsUpper(c) && !text.empty()) text += ' ';
        AppendCharacter(text, c);
    }
    return text;
}

std::string StringUtil::RemoveDigits(std::string_view str) {
    std::string text(str);
    std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
    return text;
}

double UnitUtil::TruncateUnit(float value) { return double(std::trunc(value * 100)) / 100; }

// Lengths below 100 metres are shown in centimetres.
std::string UnitUtil::GetFormattedLength(float m) {
    return m < 100 ? FixedDecimals(TruncateUnit(m * 100), 2) + "cm" : FixedDecimals(TruncateUnit(m), 2) + "m";
}

}
