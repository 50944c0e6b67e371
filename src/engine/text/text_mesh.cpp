#include "engine/text/text_mesh.h"

#include "engine/render/painter.h"
#include "engine/resources.h"

namespace tidewake {

namespace {
enum Mode : uint8_t { OUTLINE, FACE }; // values of Vertex::Mode for the text shader
constexpr float SPRITE_HEIGHT = 1.15f; // ems
const TextPiece ELLIPSIS{.Character = U'\u2026'};
constexpr char32_t SOFT_HYPHEN = U'\u00AD'; // marks a place to break a long word; invisible if unused

const Picture* SpriteOf(const TextPiece& piece) {
    return Resources::GetPicture("TextSprites/" + std::to_string(piece.Sprite));
}
}

void TextMesh::OnCreate() { SetSharedMaterial(std::make_shared<Material>("Text")); }

void TextMesh::SetText(std::string text) {
    if (text == _text) return;
    _text = std::move(text);
    _isDirty = true;
}

void TextMesh::Change(const std::function<void(TextSettings&)>& change) {
    TextSettings before = _settings;
    change(_settings);
    if (!(before == _settings)) _isDirty = true;
}

float TextMesh::FittedSize() const {
    RebuildNow();
    return _fitted;
}

float TextMesh::Height() const {
    RebuildNow();
    return _height;
}

Vec2 TextMesh::End() const {
    RebuildNow();
    return _end;
}

bool TextMesh::HasGlyph(char32_t character) const {
    return character == '\n' || Font::OfWeight(_settings.Weight).Find(character);
}

const Font& TextMesh::FontOf(const TextPiece& piece) const {
    return Font::OfWeight(piece.Bold ? std::max(700, _settings.Weight) : _settings.Weight);
}

float TextMesh::SizeOf(const TextPiece& piece, float size) const {
    return std::max(1.f, size * piece.SizeFactor + piece.SizeOffset) * UNITS_PER_POINT;
}

float TextMesh::AdvanceOf(const TextPiece& piece, float size) const {
    float em = SizeOf(piece, size), spacing = _settings.CharacterSpacing / 100;
    if (piece.Sprite >= 0) {
        const Picture* picture = SpriteOf(piece);
        Vec2 extent = picture ? picture->Size() : Vec2{1, 1};
        return (SPRITE_HEIGHT * extent.X / std::max(extent.Y, 0.01f) + 0.08f + spacing) * em;
    }
    const FontGlyph* glyph = piece.Character == SOFT_HYPHEN ? nullptr : FontOf(piece).Find(piece.Character);
    return glyph ? (glyph->Advance + spacing) * em : 0;
}

float TextMesh::LineStep(float size) const {
    return (Font::OfWeight(_settings.Weight).LineHeight() + _settings.LineSpacing / 100) * size * UNITS_PER_POINT;
}

// True if a line must not be broken at the space between these two characters. In French, there is a space before some
// punctuation marks, but a line must not start with such a mark. In "Open chests: 3", a line must not start with the
// number.
static bool HoldsTogether(const TextPiece* before, const TextPiece& after) {
    if (after.Sprite >= 0) return false;
    if (std::u32string_view(U"!?:;»").find(after.Character) != std::u32string_view::npos) return true;
    return before && before->Character == ':' && after.Character >= '0' && after.Character <= '9';
}

static TextPiece HyphenOf(TextPiece piece) {
    piece.Character = '-';
    return piece;
}

// A line ends at a line break, or before a word that no longer fits; the spaces before that word are dropped. With
// breaksWords, a word that is longer than a line may be broken anywhere.
void TextMesh::BreakLines(float size, float widest, std::vector<Line>& lines, bool breaksWords) const {
    lines.clear();
    float width = 0, wordWidth = 0;
    size_t first = 0, wordEnd = 0, afterSpace = 0;
    for (size_t i = 0; i < _pieces.size(); ++i) {
        const TextPiece& piece = _pieces[i];
        if (piece.Sprite < 0 && piece.Character == '\n') {
            lines.push_back({first, i, width});
            first = afterSpace = i + 1;
            width = 0;
            continue;
        }
        float advance = AdvanceOf(piece, size);
        bool space = piece.Sprite < 0 && piece.Character == ' ' &&
                     !(i + 1 < _pieces.size() && HoldsTogether(i ? &_pieces[i - 1] : nullptr, _pieces[i + 1]));
        if (_settings.WordWrap && !space && width + advance > widest && afterSpace > first) {
            lines.push_back({first, wordEnd, wordWidth});
            first = afterSpace;
            width = 0;
            for (size_t j = first; j < i; ++j) width += AdvanceOf(_pieces[j], size);
        }
        if (_settings.WordWrap && breaksWords && !space && width + advance > widest && i > first) {
            lines.push_back({first, i, width});
            first = afterSpace = i;
            width = 0;
        }
        if (space) {
            if (afterSpace != i || i == first) {
                wordEnd = i;
                wordWidth = width;
            }
            afterSpace = i + 1;
        }
        if (piece.Sprite < 0 && piece.Character == SOFT_HYPHEN) {
            float broken = width + AdvanceOf(HyphenOf(piece), size);
            if (broken <= widest) {
                wordEnd = afterSpace = i + 1;
                wordWidth = broken;
            }
        }
        width += advance;
    }
    lines.push_back({first, _pieces.size(), width});
}

constexpr float ROUNDING = 1.0001f;

bool TextMesh::FitsAcross(const std::vector<Line>& lines) const {
    return std::ranges::all_of(lines, [&](const Line& line) { return line.Width <= _settings.Box.X * ROUNDING; });
}

bool TextMesh::Fits(const std::vector<Line>& lines, float size) const {
    return FitsAcross(lines) &&
           LineStep(size) * float(lines.size() - 1) + size * UNITS_PER_POINT <= _settings.Box.Y * ROUNDING;
}

float TextMesh::FitSize(std::vector<Line>& lines) const {
    if (!_settings.AutoSize) {
        BreakLines(_settings.Size, _settings.Box.X, lines, true);
        return _settings.Size;
    }
    float low = _settings.MinSize, high = std::max(low, _settings.MaxSize);
    BreakLines(high, _settings.Box.X, lines, false);
    if (Fits(lines, high)) return high;
    bool breaksWords = false;
    bool linear =
        !_settings.WordWrap && std::none_of(_pieces.begin(), _pieces.end(), [](auto& p) { return p.SizeOffset != 0; });
    // If the text's width and height grow in proportion to the font size, the largest font size that fits can be
    // calculated. Otherwise it has to be searched for.
    if (linear) {
        float widest = 0.001f;
        for (const Line& line : lines) widest = std::max(widest, line.Width);
        float height = LineStep(high) * float(lines.size() - 1) + high * UNITS_PER_POINT;
        low = std::max(low, high * std::min({1.f, _settings.Box.X / widest, _settings.Box.Y / height}));
    } else {
        BreakLines(low, _settings.Box.X, lines, false);
        breaksWords = !FitsAcross(lines); // break words only if the smallest size doesn't help
        for (int step = 0; step < 8; ++step) {
            float middle = (low + high) / 2;
            BreakLines(middle, _settings.Box.X, lines, breaksWords);
            (Fits(lines, middle) ? low : high) = middle;
        }
    }
    BreakLines(low, _settings.Box.X, lines, breaksWords);
    return low;
}

// Makes the lines of a centred text about equally long, so that the last line isn't a single short word. Their number
// stays the same.
void TextMesh::BalanceLines(float size, std::vector<Line>& lines) const {
    // Shorter lines would break more words at their soft hyphens.
    bool hasHyphens = std::ranges::any_of(_pieces, [](auto& piece) { return piece.Character == SOFT_HYPHEN; });
    if (!_settings.WordWrap || _settings.Horizontal || lines.size() < 2 || hasHyphens || !Fits(lines, size)) return;
    float low = 0, high = _settings.Box.X;
    for (const Line& line : lines) low += line.Width / float(lines.size()); // if all were equally long
    std::vector<Line> balanced;
    for (int step = 0; step < 3; ++step) {
        float middle = (low + high) / 2;
        BreakLines(size, middle, balanced, false);
        bool isEnough = balanced.size() == lines.size() && FitsAcross(balanced);
        (isEnough ? high : low) = middle;
        if (isEnough) lines = balanced;
    }
}

// Drops the lines that don't fit into the box, and ends the last remaining one with an ellipsis.
void TextMesh::CutToBox(std::vector<Line>& lines, float size) const {
    float room = (_settings.Box.Y - size * UNITS_PER_POINT) / std::max(LineStep(size), 0.001f);
    size_t most = size_t(std::max(0.f, room + 0.001f)) + 1;
    bool cut = lines.size() > most;
    if (cut) lines.resize(most);
    Line& last = lines.back();
    if (!cut && last.Width <= _settings.Box.X * ROUNDING) return;
    float dots = AdvanceOf(ELLIPSIS, size);
    while (last.End > last.First && (last.Width + dots > _settings.Box.X || _pieces[last.End - 1].Character == ' '))
        last.Width -= AdvanceOf(_pieces[--last.End], size);
    _pieces.resize(last.End);
    TextPiece piece = _pieces.empty() ? ELLIPSIS : _pieces.back();
    piece.Character = ELLIPSIS.Character;
    piece.Sprite = -1;
    _pieces.push_back(piece);
    ++last.End;
    last.Width += dots;
}

void TextMesh::RebuildNow() const {
    if (!_isDirty) return;
    _isDirty = false;
    _outlines.Clear();
    _faces.Clear();
    _sprites.Clear();
    _bounds = {};
    _pieces = ParseText(_text, _settings.RichText);

    std::vector<Line> lines;
    float size = _fitted = FitSize(lines);
    BalanceLines(size, lines);
    if (_settings.Ellipsis && !_pieces.empty()) CutToBox(lines, size);
    _height = LineStep(size) * float(lines.size());

    // A text is centred by the height of its capitals. If ascenders and descenders counted, it would look too low.
    const Font& font = Font::OfWeight(_settings.Weight);
    float em = size * UNITS_PER_POINT, below = LineStep(size) * float(lines.size() - 1);
    float baseline = _settings.Vertical > 0   ? _settings.Box.Y / 2 - font.Ascender * em
                     : _settings.Vertical < 0 ? -_settings.Box.Y / 2 - font.Descender * em + below
                                              : (below - font.CapHeight * em) / 2;
    for (const Line& line : lines) {
        AddLine(line, baseline, size);
        baseline -= LineStep(size);
    }
}

void TextMesh::AddLine(const Line& line, float baseline, float size) const {
    float free = _settings.Box.X - line.Width;
    float pen = -_settings.Box.X / 2 + free * (_settings.Horizontal < 0 ? 0.f : _settings.Horizontal > 0 ? 1.f : 0.5f);
    float lineEm = size * UNITS_PER_POINT, capitals = Font::OfWeight(_settings.Weight).CapHeight * lineEm;
    for (size_t i = line.First; i < line.End; ++i) {
        bool isBroken = _pieces[i].Character == SOFT_HYPHEN && i + 1 == line.End && line.End < _pieces.size();
        const TextPiece& piece = isBroken ? HyphenOf(_pieces[i]) : _pieces[i];
        float em = SizeOf(piece, size), advance = AdvanceOf(piece, size);
        Color color = piece.Tint.value_or(_settings.Face);
        if (piece.Tint) color.A *= _settings.Face.A;
        if (piece.Alpha) color.A *= *piece.Alpha;
        if (piece.Sprite >= 0) {
            if (const Picture* picture = SpriteOf(piece)) {
                float height = SPRITE_HEIGHT * em,
                      width = height * picture->Size().X / std::max(picture->Size().Y, 0.01f);
                Vec2 corner{pen + 0.04f * em, baseline + capitals / 2 - height / 2};
                _sprites.AddQuad(corner, corner + Vec2{width, height}, picture->UvMin(), picture->UvMax(),
                                 WHITE.WithAlpha(color.A));
                SharedMaterial()->SetMainTexture(picture->Texture());
                _bounds.Add(corner);
                _bounds.Add(corner + Vec2{width, height});
            }
        } else if (const FontGlyph* glyph = FontOf(piece).Find(piece.Character);
                   glyph && piece.Character != SOFT_HYPHEN) {
            Vec2 min = Vec2{pen, baseline} + glyph->Corner * em, max = min + glyph->Size * em;
            if (glyph->Size.X > 0 && _faces.Vertices.size() < 60000) {
                if (_settings.Outline.A > 0) {
                    _outlines.AddQuad(min, max, glyph->UvMin, glyph->UvMax,
                                      _settings.Outline.WithAlpha(_settings.Outline.A * color.A));
                    for (size_t v = _outlines.Vertices.size() - 4; v < _outlines.Vertices.size(); ++v)
                        _outlines.Vertices[v].Mode = OUTLINE;
                }
                _faces.AddQuad(min, max, glyph->UvMin, glyph->UvMax, color);
                for (size_t v = _faces.Vertices.size() - 4; v < _faces.Vertices.size(); ++v) {
                    Vertex& vertex = _faces.Vertices[v];
                    vertex.Mode = FACE;
                    if (!_settings.Gradient || piece.Tint) continue;
                    // The gradient's colours belong to the top of the capitals and to a line just below the baseline.
                    // The corners of the glyph's picture lie outside this range, so their colours are extrapolated.
                    float up = (vertex.Position.Y - baseline + 0.1f * lineEm) / (capitals + 0.1f * lineEm);
                    const auto& corners = *_settings.Gradient;
                    bool right = vertex.Uv.X == glyph->UvMax.X;
                    vertex.Color = Lerp(corners[right ? 3 : 2], corners[right ? 1 : 0], up);
                    vertex.Color.A = std::clamp(vertex.Color.A, 0.f, 1.f) * color.A;
                }
                _bounds.Add(min + Vec2{Font::REACH, Font::REACH} * em);
                _bounds.Add(max - Vec2{Font::REACH, Font::REACH} * em);
            } else {
                _bounds.Add(Vec2{pen, baseline});
                _bounds.Add(Vec2{pen + advance, baseline});
            }
        }
        pen += advance;
    }
    _end = {pen, baseline + capitals / 2};
}

Bounds TextMesh::LocalBounds() const {
    RebuildNow();
    return _bounds;
}

// Draws all outlines before all faces. Otherwise each outline would cover a part of the previous letter.
void TextMesh::Draw(Painter& painter) const {
    RebuildNow();
    if (!SharedMaterial()->FontTexture()) SharedMaterial()->SetFontTexture(Font::Page());
    Color color = WHITE.WithAlpha(Alpha());
    painter.Add(*SharedMaterial(), nullptr, Object().World(), _outlines, color);
    painter.Add(*SharedMaterial(), nullptr, Object().World(), _faces, color);
    painter.Add(*SharedMaterial(), SharedMaterial()->MainTexture(), Object().World(), _sprites, color);
}

}
