#include "rewards_inventory/catch/picture_camera.h"

#include "common/file_util.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "ui/orvel_material_cache.h"
#include "ui/orvel_settings.h"
#include "ui/orvel_widget.h"

namespace tidewake {

PictureCamera& PictureCamera::Setup(uint32_t cullingMask) {
    _camera = &Object().Add<Camera>();
    _camera->LayerMask = cullingMask;
    _camera->HalfHeight = 2;
    _camera->SetTarget(PictureWidth, PictureHeight);
    return *this;
}

void PictureCamera::SetPos(Vec2 position) { Object().SetWorldPosition({position, Object().WorldPosition().Z}); }

void PictureCamera::TakePicture(std::function<void(MaterialRef)> onPictureTaken, std::function<void()> arrange) {
    if (_takingPicture) {
        LogWarning("A picture is already being made...");
        return onPictureTaken(nullptr);
    }
    _takingPicture = true;
    Start(TakePictureCR(std::move(onPictureTaken), std::move(arrange)));
}

Task PictureCamera::TakePictureCR(std::function<void(MaterialRef)> onPictureTaken, std::function<void()> arrange) {
    co_await EndOfFrame();
    arrange();
    _camera->RenderNow();
    auto material = std::make_shared<Material>(OrvelMaterialCache::SpriteNoAlhaShaderName);
    material->SetMainTexture(_camera->TargetTexture());
    _takingPicture = false;
    onPictureTaken(std::move(material));
}

PictureUIWidget& PictureUIWidget::Setup() {
    _cameraPicture = &Object().Add<PictureCamera>().Setup(1u << int(OrvelSettings::UILayer::GUIFishingPicture));
    return *this;
}

void PictureUIWidget::TakePicture(const std::string& pictureName, const OrvelWidget& widgetToPicture,
                                  std::function<void()> onPictureTaken) {
    _cameraPicture->SetPos(widgetToPicture.Object().WorldPosition().XY());
    _cameraPicture->SetCameraSize(widgetToPicture.ZoneHeight() / 2);
    _cameraPicture->SetRotation(widgetToPicture.Object().WorldRotation());
    _cameraPicture->TakePicture([this, pictureName, onPictureTaken = std::move(onPictureTaken)](MaterialRef material) {
        if (material)
            FileUtil::SaveTexture(
                {PictureCamera::PictureWidth, PictureCamera::PictureHeight, _cameraPicture->ReadPixels()}, pictureName);
        onPictureTaken();
    });
}

}
