// Numbers and dates as text, the same on every machine.
#pragma once

#include "common/date_time.h"

namespace tidewake {

// What a person has typed (a name, a chat line): shown letter by letter, whatever keys, tags or braces it looks like.
struct Typed {
    std::string Text;
};

// What goes into a placeholder: a text or a number.
class TextArg {
public:
    TextArg(std::string text) : _text(std::move(text)), _isText(true) {}
    TextArg(std::string_view text) : TextArg(std::string(text)) {}
    TextArg(const char* text) : TextArg(std::string(text)) {}
    TextArg(const Typed& typed); // for a text with tags
    TextArg(double number) : _number(number) {}
    TextArg(float number);
    template<std::integral T> TextArg(T number) : _number(double(number)), _whole(int64_t(number)), _isWhole(true) {}

    bool MayBeKey() const { return _isText && !_isTyped; }
    const std::string& Text() const { return _text; }
    std::string Format(std::string_view format) const; // "", N0, 0, 0.0, 0.00, 00 …

private:
    std::string _text;
    double _number = 0;
    int64_t _whole = 0;
    bool _isText = false, _isTyped = false, _isWhole = false;
};

// "{0} of {1:N0}"; {{ and }} are braces. A placeholder without an argument stays as it stands, with one warning.
std::string FormatText(std::string_view format, std::span<const TextArg> args);
inline std::string FormatText(std::string_view format, std::initializer_list<TextArg> args) {
    return FormatText(format, std::span(args.begin(), args.size()));
}

int64_t RoundToWhole(double number);                    // halves to even
std::string FixedDecimals(double number, int decimals); // halves away from zero, as the number reads in decimal

int Utf16Length(std::string_view text);
// What a field takes of a text, and a server of what a field sent: one line of so many UTF-16 units
std::string OneLine(std::string_view text, int most);

// Whether the game's font has each of these characters. Others are not shown: with them two names could look the same.
bool IsShown(std::string_view text);
char32_t ToUpper(char32_t character); // letters of all languages the game speaks
char32_t ToLower(char32_t character);
std::string ToLower(std::string_view text);

struct StringUtil {
    static std::string Trim(std::string_view s); // white space of all languages
    static std::string UppercaseFirst(std::string_view s);
    static std::string LowercaseFirst(std::string_view s);
    // Places count in bytes; the i-th upper-case letter, from 1.
    static int FindFirstUpperIndex(std::string_view s) { return FindUpperIndex(s, 1); }
    static int FindUpperIndex(std::string_view s, int i);
    static int FindLastUpperIndex(std::string_view s);
    static std::string SplitWithSpacesOnUppercase(std::string_view str);
    static std::string RemoveDigits(std::string_view str);
};

struct UnitUtil {
    static std::string GetFormattedLength(float m); // metres
    static double TruncateUnit(float value);        // to two decimals, cut
};

}
