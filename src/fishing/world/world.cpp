#include "fishing/world/world.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "common/drawing_facts.h"
#include "common/enum_util.h"
#include "common/mathfx.h"
#include "engine/motion/tween.h"
#include "engine/physics/collider.h"
#include "engine/resources.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/ground.h"
#include "fishing/world/night_light.h"
#include "fishing/world/sky.h"
#include "fishing/world/time_of_day_sprite_fader.h"
#include "fishing/world/underwater_background.h"
#include "fishing/world/water_renderer.h"
#include "fishing/world/world_fxs.h"
#include "gamedata/game_parameters.h"

namespace tidewake {

namespace {

constexpr const char* DEFAULT_SKIN = "WorldTropical";

Color TintOf(MeteoStatus status) {
    std::string text;
    if (JsonNode tint = DrawingFacts::Of("tints", std::string(EnumUtil::Name(status)).c_str())) tint.Read(text);
    return text.empty() ? WHITE : ColorUtil::Parse(text);
}

}

World& World::Setup(EntityEvents& entityEvents, const GameParameters& gameParameters, GameCameraController& camera) {
    float width = gameParameters.Width, height = gameParameters.Height;
    _rect = {-width / 2, -height / 2, width, height};
    _camera = &camera;
    _environmentManager = &Object().Add<class EnvironmentManager>();

    std::string skin = gameParameters.WorldConfig.SkinId;
    if (!Resources::FindPicture("World/" + skin + "/water")) {
        LogWarning(FormatText("Environment skin {0} not found. Using default {1}", {skin, DEFAULT_SKIN}));
        skin = DEFAULT_SKIN;
    }
    NewChild<Sky>(*this).Setup(skin, camera, *_environmentManager, _rect, gameParameters.DecorationRandomSeed);
    _water = &NewChild<WaterRenderer>(*this).Setup(camera, entityEvents, "World/" + skin + "/", _rect);
    _background = &NewChild<UnderwaterBackground>(*this).Setup(skin, camera, _rect);
    _ground = &NewChild<Ground>(*this).Setup(skin, gameParameters);
    for (int row : {0, 1}) NewChild<Ground>(*this).SetupDune(skin, gameParameters, camera.Object(), row);
    NewChild<WorldFXs>(*this).Setup(*_environmentManager, _rect);
    AddWalls();
    SetTint(TintOf(_environmentManager->GetCurrentMeteoStatus()));
    _environmentManager->MeteoStatusChangedEvent.Join(*this, &World::OnMeteoStatusChanged);
    return *this;
}

void World::AddWalls() {
    float left = _rect.X, right = _rect.X + _rect.Width, bottom = _rect.Y, top = _rect.Y + _rect.Height;
    Object().NewChild("Wall").Add<EdgeCollider>().Points = {{left, bottom}, {left, top}, {right, top}, {right, bottom}};
}

void World::OnMeteoStatusChanged(MeteoStatus status) {
    Tweens::Between(*this, _environmentManager->FadeSeconds(), _tint, TintOf(status),
                    [this](Color tint) { SetTint(tint); });
}

void World::SetTint(Color tint) {
    _tint = tint;
    _water->SetTint(tint);
    Object().ForEachBelow<Ground>([tint](Ground& ground) { ground.SetTint(tint); });
    _background->SetTint(tint);
    _camera->Camera().Light = NightLight::OnBoats(tint);
}

float World::GetGroundY(float x) const {
    auto& points = _ground->Curve().Points();
    return points.empty() ? _rect.Y : _ground->Curve().GetGroundY({x, points[0].Y});
}

bool World::IsPointInWorld(Vec2 point) const {
    Vec2 own = Object().WorldPosition().XY();
    return std::abs(point.X - own.X) < _rect.Width / 2 && std::abs(point.Y - own.Y) < _rect.Height / 2;
}

}
