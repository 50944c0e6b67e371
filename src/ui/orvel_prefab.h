// Things of the scene as widgets' pictures
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

// All that a scene object and those below it draw, as one picture
class OrvelPrefabRenderer : public OrvelRenderer {
public:
    static OrvelPrefabRenderer& Create(SceneObject& instance);

    Renderer* GetRenderer() const override { return Object().GetBelow<Renderer>(); } // the first of them
    void SetColor(class Color color) override;                                       // of its sprites
    void SetMaskId(OrvelMaterialCache& materialCache, int maskId) override;
    void SetVisible(bool visible) override;
    void Render() override; // as large as fits

private:
    std::vector<std::pair<Weak<Renderer>, MaterialRef>> _baseMaterials; // the unmasked ones, once a mask was set
};

// Wraps a scene object, as large as fits.
class OrvelPrefab : public OrvelWidget {
public:
    static OrvelPrefab& Create(std::string_view prefabPath); // empty when there is no such picture
    static OrvelPrefab& Create(SceneObject& instance);
    void SetColor(Color color);

protected:
    void LayoutChildsImpl() override;

private:
    Weak<OrvelRenderer> _picture;
};

}
