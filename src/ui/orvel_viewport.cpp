#include "ui/orvel_viewport.h"

#include "ui/orvel_canvas.h"
#include "ui/orvel_layout.h"

namespace tidewake {

OrvelViewport& OrvelViewport::Create(std::string slice9Path) {
    return Create(OrvelSettings::DefaultStyle(), std::move(slice9Path));
}
OrvelViewport& OrvelViewport::Create(StyleRef style, std::string slice9Path) {
    return NewChild<OrvelViewport>(tidewake::Scene::Current().Root()).Setup(std::move(style), std::move(slice9Path));
}

OrvelViewport& OrvelViewport::Setup(StyleRef style, std::string slice9Path) {
    SetStyle(std::move(style));
    _slice9Path = std::move(slice9Path);
    return *this;
}

void OrvelViewport::ApplyMask() {
    if (_mask.Live()) _mask->Object().SetSiblingIndex(0); // the style may have added a background behind the mask
    if (!Canvas() || _maskId) return;
    int parentId = OrvelWidget::GetMaskId();
    if (parentId) {
        _maskId = parentId + 1;
    } else {
        _maskId = Canvas()->MaskIdAllocator.ReserveMaskId();
        _idOwner = _canvas;
    }
    auto& cache = Canvas()->MaterialCache();
    auto& mask = OrvelSlice9Renderer::Create(cache, _slice9Path);
    _mask = mask;
    AttachVisual(mask); // drawn first, so that the background is on top of it
    if (Renderer* renderer = mask.GetRenderer())
        renderer->SetSharedMaterial(cache.GetMaskVariant(renderer->SharedMaterial(), _maskId, parentId));
    mask.SetRect({0, 0, ZoneWidth(), ZoneHeight()});
}

void OrvelViewport::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    if (_mask.Live()) _mask->SetRect({0, 0, ZoneWidth(), ZoneHeight()});
}

void OrvelViewport::OnDestroy() {
    if (_idOwner) _idOwner->MaskIdAllocator.ReleaseMaskId(_maskId);
    OrvelWidget::OnDestroy();
}

}
