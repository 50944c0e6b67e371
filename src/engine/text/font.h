// The glyphs of one weight. All weights share one page of distance fields.
#pragma once

#include "engine/render/texture.h"
#include "engine/vector.h"

namespace tidewake {

struct FontGlyph {
    float Advance = 0; // ems, as all lengths here
    Vec2 Corner, Size; // of its picture, from the pen on the baseline
    Vec2 UvMin, UvMax; // from the page's lower left corner
};

class Font {
public:
    static constexpr float REACH = 13 / 64.f; // that a glyph's picture extends beyond its ink

    static const Font& OfWeight(int weight); // 500, 600 or 700; the nearest there is
    static const std::shared_ptr<Texture>& Page();

    const FontGlyph* Find(char32_t character) const; // none when the font lacks it
    float Ascender = 1, Descender = -0.25f, CapHeight = 0.7f;
    float LineHeight() const { return Ascender - Descender; }

private:
    friend struct FontFile;
    std::vector<FontGlyph> _glyphs;
    std::vector<uint16_t> _index; // by character; 0: none
};

// The next character of a UTF-8 text, which moves on; a broken byte reads as U+FFFD.
char32_t NextCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);

}
