// Shows a text: the translation of a text key, or a literal text that is passed as Typed. The text is fitted into the
// zone that the label gets from its parent.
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
    void SetDynamicTextFormatting(Format fct); // applied to the text last, after translation
    bool SupportsCharacter(char32_t c) const { return _textRenderer && _textRenderer->GetTextMesh().HasGlyph(c); }
    std::string RemoveUnsupportedCharacters(std::string text) const;

    // These functions override settings of the font's template.
    OrvelLabel& SetFont(const std::string& font);
    OrvelLabel& SetFontColor(Color color);
    OrvelLabel& SetGradientColor(OrvelGradient gradient);
    Color GetColor() const { return _textColor.value_or(WHITE); }
    OrvelLabel& SetCharacterSpacing(float spacing);
    OrvelLabel& SetLineSpacing(float spacing);
    OrvelLabel& SetAutoSizing(bool autoSizing, float min = 0, float max = 0); // in points; 0 for the template's value
    OrvelLabel& SetWordWrapping(bool wraps);
    OrvelLabel& SetWordEllipsis(bool cuts);
    OrvelLabel& SetRichText(bool rich);
    OrvelLabel& SetOffset(Vec3 offset); // moves the text inside the zone
    Vec3 PivotPosition() const { return _pivot->WorldPosition(); }

    OrvelTextRenderer* GetTextRenderer() const { return _textRenderer.Live(); }
    Bounds GetTextBounds() const;
    Bounds GetBounds() const override { return _textRenderer ? GetTextBounds() : OrvelWidget::GetBounds(); }
    void ForceUpdateVisual(); // updates the text at once, so that its bounds are right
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

    Weak<OrvelTextRenderer> _textRenderer; // created once there is a canvas, a font and a zone
    SceneObject* _pivot = nullptr;
    Format _preRenderFunction;
    std::string _text, _fontName;
    std::vector<TextArg> _args;
    bool _isTyped = false, _isTextDirty = false;
    Weak<LocalizationManager> _localizationManager; // notifies the label of a new language
    TextSettings _template;                         // the font's original settings

    std::optional<Color> _textColor;
    bool _isColorOwn = false; // set with SetFontColor, so styles don't change it
    std::optional<OrvelGradient> _textGradientColor;
    float _characterSpacing = 0, _lineSpacing = 0;
    std::optional<bool> _autoSizing, _enableWordWrapping, _enableWordEllipsis, _enableRichText;
    float _autoSizingMin = 0, _autoSizingMax = 0;
};

}
