// Splits a text with tags into characters and their formatting.
//
// Tags: <b>, <color=name|#rrggbb|#rrggbbaa>, <#rrggbb>, <alpha=#aa>, <size=N|+N|-N|N%>, <sprite=N>, <lt> for a plain
// "<". </color> also ends an <alpha>. Closing tags without an opening one are ignored. Anything else in angle brackets
// is plain text.
#pragma once

#include "engine/vector.h"

namespace tidewake {

struct TextPiece {
    char32_t Character = 0;
    int16_t Sprite = -1; // the N of <sprite=N>, an inline picture that replaces the character; -1 if there is none
    bool Bold = false;
    float SizeFactor = 1;       // multiplies the text's size
    float SizeOffset = 0;       // points to add to the multiplied size
    std::optional<Color> Tint;  // replaces the text's colour
    std::optional<float> Alpha; // multiplies the text's alpha
};

std::vector<TextPiece> ParseText(std::string_view text, bool richText);

// Escapes what a player has typed, so that tags in it are shown instead of applied.
std::string EscapeTags(std::string_view typed);

}
