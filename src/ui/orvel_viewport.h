#pragma once

#include "ui/orvel_settings.h"
#include "ui/orvel_slice9_renderer.h"
#include "ui/orvel_widget.h"

namespace tidewake {

// Clips its children to the shape of a nine-slice picture. A viewport inside another one clips to both shapes.
class OrvelViewport : public OrvelWidget {
public:
    static OrvelViewport& Create(std::string slice9Path = OrvelSettings::Slice9Viewport);
    static OrvelViewport& Create(StyleRef style, std::string slice9Path = OrvelSettings::Slice9Viewport);
    OrvelViewport& Setup(StyleRef style, std::string slice9Path);

    int GetMaskId() override { return _maskId; }
    void ApplyMask() override; // creates the mask once there is a canvas

protected:
    void OnDestroy() override;
    void LayoutChildsImpl() override;

private:
    std::string _slice9Path;
    int _maskId = 0;
    Weak<OrvelSlice9Renderer> _mask;
    Weak<class OrvelCanvas> _idOwner; // the canvas where _maskId is reserved; null inside another viewport
};

}
