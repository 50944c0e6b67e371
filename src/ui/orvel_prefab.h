// Uses scene objects as the pictures of widgets.
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

// Treats everything that a scene object and the objects below it draw as one picture.
class OrvelPrefabRenderer : public OrvelRenderer {
public:
    static OrvelPrefabRenderer& Create(SceneObject& instance);

    Renderer* GetRenderer() const override { return Object().GetBelow<Renderer>(); } // the first renderer found
    void SetColor(class Color color) override;                                       // colours all sprites
    void SetMaskId(OrvelMaterialCache& materialCache, int maskId) override;
    void SetVisible(bool visible) override;
    void Render() override; // scales the picture to fit its area

private:
    std::vector<std::pair<Weak<Renderer>, MaterialRef>> _baseMaterials; // original materials; empty until a mask is set
};

// Shows a scene object, scaled to fit the zone.
class OrvelPrefab : public OrvelWidget {
public:
    static OrvelPrefab& Create(std::string_view prefabPath); // shows nothing if there is no such picture
    static OrvelPrefab& Create(SceneObject& instance);
    void SetColor(Color color);

protected:
    void LayoutChildsImpl() override;

private:
    Weak<OrvelRenderer> _picture;
};

}
