#include "fishing/demo/test_world.h"

#include "app/session/game_camera_controller.h"
#include "common/enum_util.h"
#include "common/text_format.h"
#include "engine/random.h"
#include "fishing/sea_layers.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/world.h"
#include "gamedata/database_loader.h"
#include "hud/menu/menu_context.h"
#include "ui/orvel_button.h"

namespace tidewake {

namespace {

constexpr int Width = 150, Height = 30; // size of the demo's sea, in world units

const StyleRef ButtonStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        constexpr Color GLASS = {1, 1, 1, 0.7f};
        data.ButtonBackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9Button1, GLASS);
        data.PressedBackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9Button1Pressed, GLASS);
    });

}

TestWorldView& TestWorldView::Create(OrvelCanvas& canvas) {
    auto& view = OrvelView::Create<TestWorldView>(canvas);
    auto button = [](const char* text) { return &OrvelButton::Create(ButtonStyle, text); };
    auto& rows = view.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    rows.Add(OrvelSpacer::Create());
    rows.Add(Row(*(view.ButtonPreviousWorld = button("<")), *(view.CurrentWorldLabel = &OrvelLabel::Create("")),
                 *(view.ButtonNextWorld = button(">"))))
        .SetSize(Fixed(3.5f));
    rows.Add(Row(*(view.ButtonPreviousEnvironmentType = button("<")),
                 *(view.CurrentEnvironmentLabel = &OrvelLabel::Create("")),
                 *(view.ButtonNextEnvironmentType = button(">"))))
        .SetSize(Fixed(3.5f));
    rows.Add(*(view.ButtonGenerateNewGround = button("GENERATE NEW GROUND"))).SetSize(Fixed(3.5f));
    return view;
}

TestWorldController& TestWorldController::Setup(OrvelCanvas& canvas,
                                                std::shared_ptr<const GameDatabases> gameDatabases) {
    _databases = std::move(gameDatabases);
    _worldConfigs = _databases->WorldDB().GetConfigs();
    if (_worldConfigs.empty()) _worldConfigs.emplace_back();
    _gameParameters.Width = Width;
    _gameParameters.Height = Height;
    SeaLayer::Setup(Object().Add<PhysicsWorld>());
    _camera = &NewChild<GameCameraController>(*this).Setup(nullptr, {0, 0, 1, 1},
                                                           {-Width / 2.f, -Height / 2.f, Width, Height});
    _view = &TestWorldView::Create(canvas);
    _view->ButtonPreviousWorld->AddCallback([this] { StepWorld(-1); });
    _view->ButtonNextWorld->AddCallback([this] { StepWorld(1); });
    _view->ButtonPreviousEnvironmentType->AddCallback([this] { StepMeteoStatus(-1); });
    _view->ButtonNextEnvironmentType->AddCallback([this] { StepMeteoStatus(1); });
    _view->ButtonGenerateNewGround->AddCallback([this] { GenerateNewGround(); });
    canvas.Push(*_view);
    GenerateNewGround();
    ShowMeteoStatus(_currentMeteoStatus);
    _world->EnvironmentManager().MeteoStatusChangedEvent.Join(*this, &TestWorldController::ShowMeteoStatus);
    return *this;
}

void TestWorldController::UpdateWorld() {
    if (_world) _world->Object().Destroy();
    _gameParameters.WorldConfig = GetWorldConfig();
    Vec3 view = _camera->GetPosition();
    _camera->SetPosition(0, 0); // the new world's background must be created with the camera in the middle
    _world = &NewChild<World>(*this).Setup(_entityEvents, _gameParameters, *_camera);
    _camera->SetPosition(view.X, view.Y);
    _view->CurrentWorldLabel->SetText(FormatText("{0} ({1})", {GetWorldConfig().Id, GetWorldConfig().SkinId}));
}

void TestWorldController::StepWorld(int by) {
    _worldIndex = (_worldIndex + _worldConfigs.size() + size_t(by)) % _worldConfigs.size();
    UpdateWorld();
}

void TestWorldController::StepMeteoStatus(int by) {
    constexpr int COUNT = int(MeteoStatus::Storm) + 1;
    ShowMeteoStatus(MeteoStatus((int(_currentMeteoStatus) + COUNT + by) % COUNT));
}

void TestWorldController::ShowMeteoStatus(MeteoStatus status) {
    _currentMeteoStatus = status;
    _view->CurrentEnvironmentLabel->SetText(std::string(EnumUtil::Name(status)));
}

void TestWorldController::GenerateNewGround() {
    Random& random = Random::Global();
    _gameParameters.GroundDepth = _world ? random.Float(-11, -9) : -10;
    _gameParameters.GroundCurveRandomValue = random.Float(0.1f, 0.6f);
    _gameParameters.DecorationRandomSeed = random.Int(0, INT32_MAX);
    UpdateWorld();
}

void TestWorldController::OnUpdate() {
    auto held = [](KeyCode arrow, KeyCode letter) { return DeviceInput::IsHeld(arrow) || DeviceInput::IsHeld(letter); };
    float move = float(held(KeyCode::Right, KeyCode::D)) - float(held(KeyCode::Left, KeyCode::A));
    _currentSpeed = std::clamp(Lerp(_currentSpeed, move, std::min(1.f, Scene().Time().Step * 3)), -1.f, 1.f);
    float most = std::max(0.f, Width / 2.f - _camera->HalfWidth());
    _pos.X = std::clamp(_pos.X + _currentSpeed, -most, most);
    _camera->SetOffset(_pos);
}

void TestWorld::OnCreate() {
    OrvelCanvas& canvas =
        MenuContext::CreateLayer(*this, nullptr, _input, OrvelSettings::UILayer::GUI, OrvelSettings::UIDepth::GameMenu,
                                 OrvelSettings::UIInputPriority::Default, {0, 0, 1, 1});
    // Load the data that was just built, not data that the game has downloaded earlier.
    NewChild<TestWorldController>(*this).Setup(canvas, NewChild<DatabaseLoader>(*this).Setup("").LoadBuiltIn());
}

}
