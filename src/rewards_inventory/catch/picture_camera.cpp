#include "rewards_inventory/catch/picture_camera.h"

#include "common/file_util.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "ui/orvel_material_cache.h"
#include "ui/orvel_settings.h"
#include "ui/orvel_widget.h"

namespace tidewake {

static_assert(PictureCamera::OwnLayer > int(OrvelSettings::UILayer::Alert), "Another camera draws this layer");

PictureCamera& PictureCamera::Setup(uint32_t cullingMask) {
    _camera = &Object().Add<Camera>();
    _camera->LayerMask = cullingMask;
    _camera->HalfHeight = 2;
    _camera->SetTarget(PictureWidth, PictureHeight);
    return *this;
}

void PictureCamera::SetPos(Vec2 position) { Object().SetWorldPosition({position, Object().WorldPosition().Z}); }

void PictureCamera::SetFocus(float z, float minX, float maxX) {
    if (!_background) {
        constexpr int SIZE = 160; // pixels; few, because the picture is blurred
        _background = &Object().NewChild("Background").Add<Camera>();
        _background->LayerMask = _camera->LayerMask;
        _background->SetTarget(SIZE, SIZE);
        auto material = std::make_shared<Material>(OrvelMaterialCache::SpriteNoAlhaShaderName);
        material->SetMainTexture(_background->TargetTexture());
        _blurred = &Object().NewChild("Blurred").Add<MeshRenderer>();
        _blurred->SetSharedMaterial(std::move(material));
        _blurred->Object().SetLayer(OwnLayer);
        _camera->LayerMask |= 1u << OwnLayer;
    }
    _background->NearZ = z;
    _blurred->Object().SetWorldPosition({Object().WorldPosition().XY(), z});
    _minX = minX;
    _maxX = maxX;
}

// Averages copies of the background that are spread over a small disc.
void PictureCamera::BlurBackground() {
    constexpr int COPIES = 16;
    constexpr float RADIUS = 0.035f;              // of the disc, in halves of the picture's height
    constexpr float MARGIN = 1.1f, TILTED = 1.1f; // space for the disc, and for the camera's rotation
    constexpr float GOLDEN_ANGLE = 2.4f;          // radians; spreads the copies evenly
    float half = _camera->HalfHeight * MARGIN, middle = (_minX + _maxX) / 2, reach = (_maxX - _minX) / 2;
    float drawn = std::min(half, reach / TILTED), free = reach - drawn * TILTED;
    Vec3 at = Object().WorldPosition();
    _background->Object().SetWorldPosition({std::clamp(at.X, middle - free, middle + free), at.Y, at.Z});
    _background->HalfHeight = drawn;
    _background->Background = _camera->Background;
    _background->RenderNow();
    Vec2 offset = Object().ToLocal(_background->Object().WorldPosition()).XY(), corner{half, half};
    auto uv = [&](Vec2 local) { return (local - offset) / (2 * drawn) + Vec2{0.5f, 0.5f}; };
    Mesh& mesh = _blurred->Shape;
    mesh.Clear();
    for (int i = 0; i < COPIES; ++i) {
        float angle = GOLDEN_ANGLE * float(i),
              radius = _camera->HalfHeight * RADIUS * std::sqrt((float(i) + 0.5f) / COPIES);
        Vec2 shift = Vec2{std::cos(angle), std::sin(angle)} * radius;
        mesh.AddQuad(shift - corner, shift + corner, uv(-corner), uv(corner), WHITE.WithAlpha(1 / float(i + 1)));
    }
}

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
    if (_background) BlurBackground();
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
