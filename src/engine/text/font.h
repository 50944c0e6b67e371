// The glyphs of one font weight. All weights share one texture of distance fields.
#pragma once

#include "engine/render/texture.h"
#include "engine/vector.h"

namespace tidewake {

struct FontGlyph {
    float Advance = 0; // in ems, like all lengths here
    Vec2 Corner, Size; // of its picture, relative to the pen on the baseline
    Vec2 UvMin, UvMax; // in the texture, from its lower left corner
};

class Font {
public:
    static constexpr float REACH = 13 / 64.f; // ems from the edge of a glyph's picture to the visible shape

    static const Font& OfWeight(int weight); // rounds the weight up to 500, 600 or 700; 700 is the heaviest
    static const std::shared_ptr<Texture>& Page();

    const FontGlyph* Find(char32_t character) const; // null if the font lacks it
    float Ascender = 1, Descender = -0.25f, CapHeight = 0.7f;
    float LineHeight() const { return Ascender - Descender; }

private:
    friend struct FontFile;
    std::vector<FontGlyph> _glyphs;
    std::vector<uint16_t> _index; // positions in _glyphs by character; 0: none
};

// Removes the first character of a UTF-8 text and returns it. For an invalid byte, returns U+FFFD.
char32_t NextCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);

}
