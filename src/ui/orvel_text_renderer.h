// Texts as widgets' visuals, and the looks they start from.
#pragma once

#include "engine/text/text_mesh.h"
#include "ui/orvel_style.h"

namespace tidewake {

class OrvelTextRenderer : public OrvelRenderer {
public:
    // A text that looks as the template at this path, such as "Fonts & Materials/FontSmallLabel"; none, with a warning,
    // when there is no such template.
    static OrvelTextRenderer* Create(std::string_view fontName);

    Renderer* GetRenderer() const override { return _textMesh; }
    TextMesh& GetTextMesh() const { return *_textMesh; }
    void SetColor(class Color color) override;
    void Render() override; // the box is the area
    // A text has a material of its own, so it needs no variant.
    void SetMaskId(OrvelMaterialCache& materialCache, int maskId) override;

private:
    TextMesh* _textMesh = nullptr;
};

// For texts outside the widget tree: a text below the parent, or none.
TextMesh* CreateTextMesh(SceneObject& parent, std::string_view fontName);

void AlignText(TextSettings& settings, OrvelAlign align);

}
