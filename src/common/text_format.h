// Formats numbers and texts in the same way on every machine, whatever its locale.
#pragma once

#include "common/date_time.h"

namespace tidewake {

// Text that a player has typed, such as a name or a chat message. It is shown literally, even if it looks like a text
// key, a tag or a placeholder.
struct Typed {
    std::string Text;
};

// The value of a placeholder: a text or a number.
class TextArg {
public:
    TextArg(std::string text) : _text(std::move(text)), _isText(true) {}
    TextArg(std::string_view text) : TextArg(std::string(text)) {}
    TextArg(const char* text) : TextArg(std::string(text)) {}
    TextArg(const Typed& typed); // escapes tags, so that they are shown as typed
    TextArg(double number) : _number(number) {}
    TextArg(float number);
    template<std::integral T> TextArg(T number) : _number(double(number)), _whole(int64_t(number)), _isWhole(true) {}

    bool MayBeKey() const { return _isText && !_isTyped; }
    const std::string& Text() const { return _text; }
    // format is what follows the colon in a placeholder: "N0" for {0:N0}, "0.00" for {0:0.00}, empty for {0}.
    std::string Format(std::string_view format) const;

private:
    std::string _text;
    double _number = 0;
    int64_t _whole = 0;
    bool _isText = false, _isTyped = false, _isWhole = false;
};

// Fills the placeholders of a text such as "{0} of {1:N0}"; {{ and }} give single braces. A placeholder without an
// argument stays as it is, and a warning is logged once.
std::string FormatText(std::string_view format, std::span<const TextArg> args);
inline std::string FormatText(std::string_view format, std::initializer_list<TextArg> args) {
    return FormatText(format, std::span(args.begin(), args.size()));
}

int64_t RoundToWhole(double number); // rounds halves to even
// Rounds the decimal notation of the number, with halves away from zero: 2.675 gives 2.68.
std::string FixedDecimals(double number, int decimals);

int Utf16Length(std::string_view text);
// Turns the text into a single line of at most this many UTF-16 units. Text fields apply it to what the player types,
// and servers to what clients send.
std::string OneLine(std::string_view text, int most);

// True if the game's font has all these characters. Names must not contain other characters: these would be invisible,
// so that two different names could look the same.
bool CanBeShown(std::string_view text);
char32_t ToUpper(char32_t character); // handles the letters of all the game's languages
char32_t ToLower(char32_t character);
std::string ToLower(std::string_view text);

struct StringUtil {
    static std::string Trim(std::string_view s); // removes white space of any language at both ends
    static std::string UppercaseFirst(std::string_view s);
    static std::string LowercaseFirst(std::string_view s);
    // The Find functions return a position in bytes, or -1. FindUpperIndex finds the i-th upper-case letter, counted
    // from 1.
    static int FindFirstUpperIndex(std::string_view s) { return FindUpperIndex(s, 1); }
    static int FindUpperIndex(std::string_view s, int i);
    static int FindLastUpperIndex(std::string_view s);
    static std::string SplitWithSpacesOnUppercase(std::string_view str);
    static std::string RemoveDigits(std::string_view str);
};

struct UnitUtil {
    static std::string GetFormattedLength(float m); // metres
    static double TruncateUnit(float value);        // drops all but two decimals
};

}
