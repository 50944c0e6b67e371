#include "fishing/demo/zoo_fisher_toggle.h"

#include "app/boot/dev_context.h"
#include "fishing/fisher/fisher_controller.h"
#include "gamedata/database_loader.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_prefab.h"

namespace tidewake {

void ZooFisherToggle::OnCreate() {
    auto& loader = NewChild<DatabaseLoader>(*this).Setup("http://" + DevContext::BuiltInHost() + ":8080/static");
    loader.LoadGameDatabases([this](std::shared_ptr<const GameDatabases> databases) { Setup(std::move(databases)); });
}

void ZooFisherToggle::Setup(std::shared_ptr<const GameDatabases> databases) {
    _databases = std::move(databases);
    _skins = _databases->GearDB().GetConfigs(GoodsType::Fisher);
    if (_skins.empty()) return;

    SceneObject& holder = Scene().Root().NewChild("Fisher");
    _fisher = &FisherController::Create(nullptr, holder, {});
    _fisher->ApplySkin(_skins.front());
    _fisher->Object().SetPosition(-BoundsWithin(holder).Center());
    auto& buttons = Row(OrvelButton::Create("<").AddCallback([this] { Previous(); }),
                        Keep(_name, OrvelLabel::Create("")), OrvelButton::Create(">").AddCallback([this] { Next(); }));
    buttons.SetSize(Fixed(3.5f));

    auto& canvas = NewChild<OrvelCanvas>(*this).Setup();
    auto& view = OrvelView::Create<OrvelView>(canvas);
    constexpr Color SKY = Hex(0x8EDBFA);
    view.SetStyle(MenuStyles::Backdrop(SKY));
    view.Add(Column(OrvelPrefab::Create(holder).SetMargin(Fixed(4)), buttons)).SetMargin(Fixed(1));
    canvas.Push(view);
    Refresh();
}

void ZooFisherToggle::Next() {
    _index = (_index + 1) % _skins.size();
    Refresh();
}

void ZooFisherToggle::Previous() {
    _index = (_index + _skins.size() - 1) % _skins.size();
    Refresh();
}

void ZooFisherToggle::Refresh() {
    _name->SetText(_skins[_index]->Id.substr(std::string_view("fisher").size()));
    _fisher->ApplySkin(_skins[_index]);
}

}
