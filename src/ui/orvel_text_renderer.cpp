#include "ui/orvel_text_renderer.h"

#include "engine/log.h"
#include "engine/scene.h"
#include "ui/orvel_align.h"
#include "ui/orvel_settings.h"

namespace tidewake {

namespace {

struct FontTemplate {
    const char* Path;
    int Weight;
    float Size; // points
    enum { LABEL, CLEAN, PARAGRAPH } Kind;
};

using S = OrvelSettings;
constexpr FontTemplate TEMPLATES[] = {
    {S::FontDefault, 600, 20, FontTemplate::LABEL},
    {S::FontVerySmallLabel, 600, 12, FontTemplate::LABEL},
    {S::FontSmallLabel, 600, 16, FontTemplate::LABEL},
    {S::FontMediumLabel, 600, 20, FontTemplate::LABEL},
    {S::FontMediumCleanLabel, 600, 20, FontTemplate::CLEAN},
    {S::FontBigLabel, 600, 26, FontTemplate::LABEL},
    {S::FontBigCleanLabel, 600, 26, FontTemplate::CLEAN},
    {S::FontVeryBigLabel, 700, 48, FontTemplate::LABEL},
    {S::FontHugeLabel, 700, 66, FontTemplate::LABEL},
    {S::FontVerySmallParagraph, 500, 13, FontTemplate::PARAGRAPH},
    {S::FontSmallParagraph, 500, 16.5f, FontTemplate::PARAGRAPH},
    {S::FontMediumParagraph, 500, 20, FontTemplate::PARAGRAPH},
};

}

TextMesh* CreateTextMesh(SceneObject& parent, std::string_view fontName) {
    auto font = std::find_if(std::begin(TEMPLATES), std::end(TEMPLATES), [&](auto& t) { return fontName == t.Path; });
    if (font == std::end(TEMPLATES)) return nullptr;
    auto& text = NewChild<TextMesh>(parent);
    text.Change([&](TextSettings& settings) {
        settings.Weight = font->Weight;
        settings.Size = settings.MaxSize = font->Size;
        settings.MinSize = 8;
        settings.WordWrap = font->Kind == FontTemplate::PARAGRAPH;
        if (font->Kind != FontTemplate::LABEL) settings.Outline = CLEAR;
    });
    return &text;
}

OrvelTextRenderer* OrvelTextRenderer::Create(std::string_view fontName) {
    TextMesh* text = CreateTextMesh(tidewake::Scene::Current().Root(), fontName);
    if (!text) {
        LogWarning("Unable to create TextRenderer for font name : " + std::string(fontName));
        return nullptr;
    }
    text->Object().SetLayer(int(S::UILayer::GUI));
    auto& renderer = text->Object().Add<OrvelTextRenderer>();
    renderer._textMesh = text;
    renderer._color = text->Settings().Face;
    return &renderer;
}

void OrvelTextRenderer::SetColor(class Color color) {
    if (color == _color) return;
    _color = color;
    _textMesh->Change([&](TextSettings& settings) { settings.Face = color; });
}

void OrvelTextRenderer::Render() {
    _textMesh->Change([&](TextSettings& settings) { settings.Box = {DrawnWidth(), DrawnHeight()}; });
}

void OrvelTextRenderer::SetMaskId(OrvelMaterialCache&, int maskId) {
    if (maskId == _maskId) return;
    _maskId = maskId;
    _textMesh->SharedMaterial()->SetNumber("_Stencil", float(maskId));
}

void AlignText(TextSettings& settings, OrvelAlign align) {
    Vec2 side = SideOf(align == OrvelAlign::None ? OrvelAlign::Top : align);
    settings.Horizontal = int(side.X);
    settings.Vertical = int(side.Y);
}

}
