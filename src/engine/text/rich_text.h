// Splits a text with tags into characters and what holds for each.
//
// Tags: <b>, <color=name|#rrggbb|#rrggbbaa>, <#rrggbb>, <alpha=#aa>, <size=N|+N|-N|N%>, <sprite=N>, <lt> for a plain
// "<". </color> also ends an <alpha>. Closing tags without an opening one vanish; whatever is no tag stands as it is.
#pragma once

#include "engine/vector.h"

namespace tidewake {

struct TextPiece {
    char32_t Character = 0;
    int16_t Sprite = -1; // an inline picture instead of a character
    bool Bold = false;
    float SizeFactor = 1;       // of the text's size …
    float SizeOffset = 0;       // … plus these points
    std::optional<Color> Tint;  // else the text's colour
    std::optional<float> Alpha; // times the text's alpha
};

std::vector<TextPiece> ParseText(std::string_view text, bool richText);

// What somebody has typed, to stand as it is within a text with tags
std::string WithoutTags(std::string_view typed);

}
