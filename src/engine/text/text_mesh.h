// A text in the scene, fitted into a box around its object's origin.
#pragma once

#include "engine/render/renderer.h"
#include "engine/text/font.h"
#include "engine/text/rich_text.h"

namespace tidewake {

struct TextSettings {
    int Weight = 600;
    float Size = 20;      // points; 15 are one world unit
    bool AutoSize = true; // picks the largest size from MinSize to MaxSize that fits the box
    float MinSize = 8, MaxSize = 20;
    bool WordWrap = false;
    bool Ellipsis = false; // cuts off text that doesn't fit; otherwise the text runs over the box
    bool RichText = true;
    int Horizontal = 0, Vertical = 0;            // -1 left or bottom, 0 middle, 1 right or top
    float CharacterSpacing = 0, LineSpacing = 0; // hundredths of an em
    Color Face;
    Color Outline{0.227f, 0.106f, 0.063f, 1};     // invisible if its alpha is 0
    std::optional<std::array<Color, 4>> Gradient; // top left, top right, bottom left, bottom right of each line
    Vec2 Box{10, 2};                              // size in world units if the object's scale is 1
    bool operator==(const TextSettings&) const = default;
};

class TextMesh : public Renderer {
public:
    static constexpr float UNITS_PER_POINT = 1 / 15.f;

    const std::string& Text() const { return _text; }
    void SetText(std::string text);
    const TextSettings& Settings() const { return _settings; }
    void Change(const std::function<void(TextSettings&)>& change); // rebuilds the text only if a setting has changed

    float FittedSize() const; // points
    float Height() const;     // of all its lines in world units, whatever letters they contain
    Vec2 End() const;         // the position after the last character, at half the height of a capital
    bool HasGlyph(char32_t character) const;
    void RebuildNow() const; // otherwise the text is rebuilt when it is drawn or measured

protected:
    void OnCreate() override;
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override; // of the visible glyphs; the width includes spaces

private:
    struct Line {
        size_t First, End; // positions in _pieces
        float Width;       // world units
    };

    float SizeOf(const TextPiece& piece, float size) const; // returns world units; `size` is in points
    float AdvanceOf(const TextPiece& piece, float size) const;
    const Font& FontOf(const TextPiece& piece) const;
    void BreakLines(float size, float widest, std::vector<Line>& lines, bool breaksWords) const;
    bool FitsAcross(const std::vector<Line>& lines) const;
    bool Fits(const std::vector<Line>& lines, float size) const;
    float LineStep(float size) const;
    float FitSize(std::vector<Line>& lines) const;
    void BalanceLines(float size, std::vector<Line>& lines) const;
    void CutToBox(std::vector<Line>& lines, float size) const;
    void AddLine(const Line& line, float baseline, float size) const;

    std::string _text;
    TextSettings _settings;
    mutable std::vector<TextPiece> _pieces;
    mutable Mesh _outlines, _faces, _sprites;
    mutable Bounds _bounds;
    mutable float _fitted = 0, _height = 0;
    mutable Vec2 _end;
    mutable bool _isDirty = true;
};

}
