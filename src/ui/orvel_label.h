// A text in the widget tree: a key of the string table, or a text as it is. Its zone comes from its parent; the text is
// fitted into it.
#pragma once

#include "common/localization.h"
#include "ui/orvel_text_renderer.h"
#include "ui/orvel_widget.h"

namespace tidewake {

class OrvelLabel : public OrvelWidget {
public:
    using Format = std::function<std::string(std::string)>;

    static OrvelLabel& Create(std::string content, std::vector<TextArg> args = {});
    static OrvelLabel& Create(StyleRef style, std::string content, std::vector<TextArg> args = {});
    static OrvelLabel& Create(Typed content);
    static OrvelLabel& Create(StyleRef style, Typed content);

    OrvelLabel& SetText(std::string text, std::vector<TextArg> args = {});
    OrvelLabel& SetText(Typed typed);
    const std::string& GetText() const { return _text; } // the key, not its translation
    const std::vector<TextArg>& GetArgs() const { return _args; }
    void SetTextDirty();
    void SetDynamicTextFormatting(Format fct); // the last change to what is shown
    bool SupportsCharacter(char32_t c) const { return _textRenderer && _textRenderer->GetTextMesh().HasGlyph(c); }
    std::string RemoveUnsupportedCharacters(std::string text) const;

    // Each overrides what the font's template says.
    OrvelLabel& SetFont(const std::string& font);
    OrvelLabel& SetFontColor(Color color);
    OrvelLabel& SetGradientColor(OrvelGradient gradient);
    Color GetColor() const { return _textColor.value_or(WHITE); }
    OrvelLabel& SetCharacterSpacing(float spacing);
    OrvelLabel& SetLineSpacing(float spacing);
    OrvelLabel& SetAutoSizing(bool autoSizing, float min = 0, float max = 0); // points; 0 keeps the template's
    OrvelLabel& SetWordWrapping(bool wraps);
    OrvelLabel& SetWordEllipsis(bool cuts);
    OrvelLabel& SetRichText(bool rich);
    OrvelLabel& SetOffset(Vec3 offset); // of the text inside the zone
    Vec3 PivotPosition() const { return _pivot->WorldPosition(); }

    OrvelTextRenderer* GetTextRenderer() const { return _textRenderer.Live(); }
    Bounds GetTextBounds() const;
    Bounds GetBounds() const override { return _textRenderer ? GetTextBounds() : OrvelWidget::GetBounds(); }
    void ForceUpdateVisual(); // so that the bounds are right in this frame
    void Berp(float f, float time);

    Event<> TextRendererCreatedEvent;

    void OnParentCanvasChanged(class OrvelCanvas* canvas) override;

protected:
    void OnCreate() override;
    void UpdateVisualState() override;
    void Align() override;
    void ApplyStyleImpl() override;

private:
    OrvelLabel& Show(std::string text, std::vector<TextArg> args, bool isTyped);
    void MakeRenderer();
    void RefreshSettings();
    void RefreshText();
    void ShowColor(Color color);
    void OnLanguageChanged(Language) { SetTextDirty(); }

    Weak<OrvelTextRenderer> _textRenderer; // made once there is a canvas, a font and a zone
    SceneObject* _pivot = nullptr;
    Format _preRenderFunction;
    std::string _text, _fontName;
    std::vector<TextArg> _args;
    bool _isTyped = false, _isTextDirty = false;
    Weak<LocalizationManager> _localizationManager; // whose language it follows
    TextSettings _template;                         // as the font came

    std::optional<Color> _textColor;
    bool _isColorOwn = false; // set by hand: it stays, whatever the style says
    std::optional<OrvelGradient> _textGradientColor;
    float _characterSpacing = 0, _lineSpacing = 0;
    std::optional<bool> _autoSizing, _enableWordWrapping, _enableWordEllipsis, _enableRichText;
    float _autoSizingMin = 0, _autoSizingMax = 0;
};

}
