#include "engine/text/rich_text.h"

#include "engine/text/font.h"

#include <charconv>

namespace tidewake {

namespace {

constexpr std::pair<std::string_view, uint32_t> COLORS[] = {
    {"white", 0xFFFFFF},  {"black", 0x000000},  {"red", 0xFF0000},    {"green", 0x00FF00}, {"blue", 0x0000FF},
    {"yellow", 0xFFEB04}, {"orange", 0xFF8000}, {"purple", 0xA020F0}, {"grey", 0x808080},
};

struct Size {
    float Factor = 1, Offset = 0;
};

struct Parser {
    TextPiece Now;
    int Bolds = 0;
    std::vector<std::optional<Color>> Colors;
    std::vector<Size> Sizes;
    std::vector<TextPiece> Pieces;

    static std::optional<uint32_t> Hex(std::string_view digits) {
        uint32_t number = 0;
        auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
        if (error != std::errc() || end != digits.data() + digits.size()) return {};
        return number;
    }

    static std::optional<Color> ReadColor(std::string_view text) {
        uint32_t rgba;
        if (text.starts_with('#')) {
            auto number = Hex(text.substr(1));
            if (!number || (text.size() != 7 && text.size() != 9)) return {};
            rgba = text.size() == 7 ? *number << 8 | 0xFF : *number;
        } else {
            auto found =
                std::find_if(std::begin(COLORS), std::end(COLORS), [&](auto& color) { return color.first == text; });
            if (found == std::end(COLORS)) return {};
            rgba = found->second << 8 | 0xFF;
        }
        return Color{float(rgba >> 24) / 255, float(rgba >> 16 & 255) / 255, float(rgba >> 8 & 255) / 255,
                     float(rgba & 255) / 255};
    }

    bool PushColor(std::string_view text) {
        auto color = ReadColor(text);
        if (!color) return false;
        Colors.push_back(Now.Tint);
        Now.Tint = color;
        return true;
    }

    bool PushSize(std::string_view text) {
        bool percent = text.ends_with('%'), plus = text.starts_with('+'), minus = text.starts_with('-');
        if (percent) text.remove_suffix(1);
        if (plus) text.remove_prefix(1);
        float number = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return false;
        Sizes.push_back({Now.SizeFactor, Now.SizeOffset});
        number = std::clamp(number, -500.f, 500.f);
        if (percent)
            Now.SizeFactor *= number / 100;
        else if (plus || minus)
            Now.SizeOffset += number;
        else
            Now.SizeFactor = 0, Now.SizeOffset = number;
        return true;
    }

    // Applies a tag. Returns false if there is no such tag.
    bool Tag(std::string_view tag) {
        if (tag == "b") return ++Bolds, true;
        if (tag == "/b") return Bolds = std::max(0, Bolds - 1), true;
        if (tag == "/color") {
            Now.Alpha.reset();
            Now.Tint = Colors.empty() ? std::nullopt : Colors.back();
            if (!Colors.empty()) Colors.pop_back();
            return true;
        }
        if (tag == "/size") {
            Size size = Sizes.empty() ? Size{} : Sizes.back();
            if (!Sizes.empty()) Sizes.pop_back();
            Now.SizeFactor = size.Factor;
            Now.SizeOffset = size.Offset;
            return true;
        }
        if (tag == "/alpha" || tag == "/sprite") return true;
        if (tag == "lt") {
            TextPiece piece = Now;
            piece.Character = '<';
            piece.Bold = Bolds > 0;
            Pieces.push_back(piece);
            return true;
        }
        if (tag.starts_with('#')) return PushColor(tag);
        if (tag.starts_with("color=")) return PushColor(tag.substr(6));
        if (tag.starts_with("size=")) return PushSize(tag.substr(5));
        if (tag.starts_with("alpha=#")) {
            auto alpha = Hex(tag.substr(7));
            if (!alpha || *alpha > 255) return false;
            Now.Alpha = float(*alpha) / 255;
            return true;
        }
        if (tag.starts_with("sprite=")) {
            int number = -1;
            std::from_chars(tag.data() + 7, tag.data() + tag.size(), number);
            if (number < 0 || number > 999) return false;
            TextPiece piece = Now;
            piece.Sprite = int16_t(number);
            Pieces.push_back(piece);
            return true;
        }
        return false;
    }
};

}

std::vector<TextPiece> ParseText(std::string_view text, bool richText) {
    Parser parser;
    parser.Pieces.reserve(text.size());
    while (!text.empty()) {
        if (richText && text[0] == '<') {
            size_t end = text.substr(0, 40).find('>');
            if (end != text.npos && parser.Tag(text.substr(1, end - 1))) {
                text.remove_prefix(end + 1);
                continue;
            }
        }
        parser.Now.Character = NextCharacter(text);
        parser.Now.Bold = parser.Bolds > 0;
        if (parser.Now.Character != '\r') parser.Pieces.push_back(parser.Now);
    }
    return std::move(parser.Pieces);
}

std::string EscapeTags(std::string_view typed) {
    std::string text;
    for (char c : typed) c == '<' ? text += "<lt>" : text += c;
    return text;
}

}
