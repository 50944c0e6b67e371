#pragma once

#include "ui/orvel_settings.h"
#include "ui/orvel_slice9_renderer.h"
#include "ui/orvel_widget.h"

namespace tidewake {

// Shows what is inside only where its own shape is drawn. One viewport inside another clips to both.
class OrvelViewport : public OrvelWidget {
public:
    static OrvelViewport& Create(std::string slice9Path = OrvelSettings::Slice9Viewport);
    static OrvelViewport& Create(StyleRef style, std::string slice9Path = OrvelSettings::Slice9Viewport);
    OrvelViewport& Setup(StyleRef style, std::string slice9Path);

    int GetMaskId() override { return _maskId; }
    void ApplyMask() override; // makes the mask once there is a canvas

protected:
    void OnDestroy() override;
    void LayoutChildsImpl() override;

private:
    std::string _slice9Path;
    int _maskId = 0;
    Weak<OrvelSlice9Renderer> _mask;
    Weak<class OrvelCanvas> _idOwner; // whose allocator gave the id
};

}
