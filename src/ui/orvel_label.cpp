#include "ui/orvel_label.h"

#include "engine/motion/tween.h"
#include "ui/orvel_canvas.h"
#include "ui/orvel_layout.h"

namespace tidewake {

OrvelLabel& OrvelLabel::Create(std::string content, std::vector<TextArg> args) {
    return Create(OrvelSettings::DefaultStyle(), std::move(content), std::move(args));
}

OrvelLabel& OrvelLabel::Create(StyleRef style, std::string content, std::vector<TextArg> args) {
    return OrvelUtil::Create<OrvelLabel>(std::move(style)).SetText(std::move(content), std::move(args));
}

OrvelLabel& OrvelLabel::Create(Typed content) { return Create(OrvelSettings::DefaultStyle(), std::move(content)); }

OrvelLabel& OrvelLabel::Create(StyleRef style, Typed content) {
    return OrvelUtil::Create<OrvelLabel>(std::move(style)).SetText(std::move(content));
}

void OrvelLabel::OnCreate() { _pivot = &Object().NewChild("Pivot"); }

OrvelLabel& OrvelLabel::SetText(std::string text, std::vector<TextArg> args) {
    return Show(std::move(text), std::move(args), false);
}

OrvelLabel& OrvelLabel::SetText(Typed typed) { return Show(std::move(typed.Text), {}, true); }

OrvelLabel& OrvelLabel::Show(std::string text, std::vector<TextArg> args, bool isTyped) {
    _text = RemoveUnsupportedCharacters(std::move(text));
    _args = std::move(args);
    _isTyped = isTyped;
    Object().SetName(_text);
    SetTextDirty();
    return *this;
}

void OrvelLabel::SetTextDirty() {
    _isTextDirty = true;
    SetLayoutDirty();
}

void OrvelLabel::SetDynamicTextFormatting(Format fct) {
    _preRenderFunction = std::move(fct);
    SetTextDirty();
}

std::string OrvelLabel::RemoveUnsupportedCharacters(std::string text) const {
    if (!_textRenderer) return text;
    std::string supported;
    for (std::string_view rest = text; !rest.empty();)
        if (char32_t c = NextCharacter(rest); SupportsCharacter(c)) AppendCharacter(supported, c);
    return supported;
}

void OrvelLabel::RefreshText() {
    OrvelTextRenderer* renderer = GetTextRenderer();
    if (!renderer || !Canvas()) return;
    _isTextDirty = false;
    std::string shown = _text;
    if (class LocalizationManager* texts = Canvas()->LocalizationManager(); texts && !_isTyped) {
        shown = texts->GetString(_text);
        if (!_args.empty()) shown = FormatText(shown, texts->GetLocalizedArgs(_args));
    }
    if (_preRenderFunction) shown = _preRenderFunction(std::move(shown));
    renderer->GetTextMesh().SetText(RemoveUnsupportedCharacters(std::move(shown)));
}

// In font templates and SetAutoSizing, 15 points are one layout unit. In a TextMesh, 15 points are one world unit. So
// sizes are multiplied by the number of world units per layout unit.
void OrvelLabel::RefreshSettings() {
    OrvelTextRenderer* renderer = GetTextRenderer();
    if (!renderer) return;
    float ratio = Canvas() ? Canvas()->Camera().ReferenceRatio : 1;
    renderer->GetTextMesh().Change([&](TextSettings& settings) {
        Vec2 box = settings.Box;
        Color face = settings.Face;
        settings = _template;
        settings.Box = box;
        settings.Face = face; // keep the colour, which may be fading
        settings.Size *= ratio;
        settings.MinSize = (_autoSizingMin > 0 ? _autoSizingMin : _template.MinSize) * ratio;
        settings.MaxSize = (_autoSizingMax > 0 ? _autoSizingMax : _template.MaxSize) * ratio;
        settings.AutoSize = _autoSizing.value_or(_template.AutoSize);
        settings.WordWrap = _enableWordWrapping.value_or(_template.WordWrap);
        settings.Ellipsis = _enableWordEllipsis.value_or(_template.Ellipsis);
        settings.RichText = !_isTyped && _enableRichText.value_or(_template.RichText);
        settings.CharacterSpacing = _characterSpacing;
        settings.LineSpacing = _lineSpacing;
        if (_textGradientColor) {
            const OrvelGradient& g = *_textGradientColor;
            settings.Gradient = std::array{g.TopLeft, g.TopRight, g.BottomLeft, g.BottomRight};
        }
        AlignText(settings, GetAlignment());
    });
}

void OrvelLabel::MakeRenderer() {
    if (_textRenderer.Live() || _fontName.empty() || !Canvas() || ZoneWidth() <= 0 || ZoneHeight() <= 0) return;
    OrvelTextRenderer* renderer = OrvelTextRenderer::Create(_fontName);
    _textRenderer = renderer;
    if (!renderer) return TextRendererCreatedEvent.Raise();
    _template = renderer->GetTextMesh().Settings();
    AttachVisual(*renderer);
    renderer->Object().SetParent(*_pivot);
    renderer->SetRect({0, 0, ZoneWidth(), ZoneHeight()});
    if (_textColor) renderer->SetColor(*_textColor);
    _text = RemoveUnsupportedCharacters(std::move(_text));
    RefreshText();
    RefreshSettings();

    class LocalizationManager* texts = Canvas()->LocalizationManager();
    if (texts != _localizationManager.Get()) {
        if (_localizationManager)
            _localizationManager->LanguageChangedEvent.Leave(*this, &OrvelLabel::OnLanguageChanged);
        _localizationManager = texts;
        if (texts) texts->LanguageChangedEvent.Join(*this, &OrvelLabel::OnLanguageChanged);
    }
    TextRendererCreatedEvent.Raise();
}

// Runs in every layout, as the text can only be created once the label has a canvas, a font and a zone.
void OrvelLabel::UpdateVisualState() {
    if (!_textRenderer.Live())
        MakeRenderer();
    else if (_isTextDirty)
        RefreshText();
}

// Subclasses that need the size of the text override this, and measure the text after calling the base version.
void OrvelLabel::Align() {
    if (OrvelTextRenderer* renderer = GetTextRenderer()) renderer->SetRect({0, 0, ZoneWidth(), ZoneHeight()});
    RefreshSettings();
}

void OrvelLabel::ForceUpdateVisual() {
    UpdateVisualState();
    Align();
    if (OrvelTextRenderer* renderer = GetTextRenderer()) renderer->GetTextMesh().RebuildNow();
}

Bounds OrvelLabel::GetTextBounds() const {
    OrvelTextRenderer* renderer = GetTextRenderer();
    return renderer ? renderer->GetTextMesh().WorldBounds() : Bounds{{0, 0}, {0, 0}};
}

OrvelLabel& OrvelLabel::SetFont(const std::string& font) {
    if (font == _fontName) return *this;
    _fontName = font;
    if (OrvelTextRenderer* renderer = GetTextRenderer()) renderer->Object().Destroy();
    _textRenderer = nullptr;
    MakeRenderer();
    if (!_textRenderer) SetLayoutDirty();
    return *this;
}

OrvelLabel& OrvelLabel::SetFontColor(Color color) {
    _isColorOwn = true;
    ShowColor(color);
    return *this;
}

void OrvelLabel::ShowColor(Color color) {
    _textColor = color;
    if (OrvelTextRenderer* renderer = GetTextRenderer()) renderer->SetColor(color);
}

OrvelLabel& OrvelLabel::SetGradientColor(OrvelGradient gradient) {
    _textGradientColor = gradient;
    RefreshSettings();
    return *this;
}

OrvelLabel& OrvelLabel::SetCharacterSpacing(float spacing) {
    _characterSpacing = spacing;
    RefreshSettings();
    return *this;
}

OrvelLabel& OrvelLabel::SetLineSpacing(float spacing) {
    _lineSpacing = spacing;
    RefreshSettings();
    return *this;
}

OrvelLabel& OrvelLabel::SetAutoSizing(bool autoSizing, float min, float max) {
    _autoSizing = autoSizing;
    _autoSizingMin = min;
    _autoSizingMax = max;
    RefreshSettings();
    return *this;
}

OrvelLabel& OrvelLabel::SetWordWrapping(bool wraps) {
    _enableWordWrapping = wraps;
    RefreshSettings();
    return *this;
}

OrvelLabel& OrvelLabel::SetWordEllipsis(bool cuts) {
    _enableWordEllipsis = cuts;
    RefreshSettings();
    return *this;
}

OrvelLabel& OrvelLabel::SetRichText(bool rich) {
    _enableRichText = rich;
    RefreshSettings();
    return *this;
}

OrvelLabel& OrvelLabel::SetOffset(Vec3 offset) {
    _pivot->SetPosition(offset);
    return *this;
}

void OrvelLabel::ApplyStyleImpl() {
    OrvelWidget::ApplyStyleImpl();
    const auto& data = CurrentStyleData();
    if (!data) return;
    if (!data->FontName.empty()) SetFont(data->FontName);
    _characterSpacing = data->CharacterSpacing;
    _lineSpacing = data->LineSpacing;
    if (data->Offset) SetOffset(*data->Offset);
    if (data->FontGradient) _textGradientColor = data->FontGradient;
    if (data->FontColor && !_isColorOwn) ShowColor(*data->FontColor);
    RefreshSettings();
}

void OrvelLabel::OnParentCanvasChanged(class OrvelCanvas* canvas) {
    OrvelWidget::OnParentCanvasChanged(canvas);
    if (canvas) SetTextDirty();
}

void OrvelLabel::Berp(float f, float time) {
    auto scale = [this](float s) { Object().SetScale(s); };
    Tweens::Sequence(*this)
        .Append(Tweens::Between(*this, time / 2, 1.f, f, scale).Ease(Ease::Berp))
        .Append(Tweens::Between(*this, time / 2, f, 1.f, scale).Ease(Ease::Linear))
        .RealTime();
}

}
