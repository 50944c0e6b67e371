// Renderers for the texts of widgets, and the font templates that they start from.
#pragma once

#include "engine/text/text_mesh.h"
#include "ui/orvel_style.h"

namespace tidewake {

class OrvelTextRenderer : public OrvelRenderer {
public:
    // Creates a text with the settings of the font template at this path, such as "Fonts & Materials/FontSmallLabel".
    // Returns null, with a warning, if there is no such template.
    static OrvelTextRenderer* Create(std::string_view fontName);

    Renderer* GetRenderer() const override { return _textMesh; }
    TextMesh& GetTextMesh() const { return *_textMesh; }
    void SetColor(class Color color) override;
    void Render() override; // fits the text into the area
    // Sets the mask on the text's material, which belongs to this text alone. Other renderers share their materials, so
    // they need a masked variant.
    void SetMaskId(OrvelMaterialCache& materialCache, int maskId) override;

private:
    TextMesh* _textMesh = nullptr;
};

// Creates a text outside the widget tree, below the parent. Returns null if there is no such font template.
TextMesh* CreateTextMesh(SceneObject& parent, std::string_view fontName);

void AlignText(TextSettings& settings, OrvelAlign align);

}
