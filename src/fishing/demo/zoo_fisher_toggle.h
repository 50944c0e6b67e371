// A demo that shows the fishers' skins one by one, outside a game.
#pragma once

#include "gamedata/game_databases.h"
#include "ui/orvel_view.h"

namespace tidewake {

class FisherController;
class OrvelLabel;

class ZooFisherToggle : public Component {
public:
    void Next();
    void Previous();

protected:
    void OnCreate() override;

private:
    void Setup(std::shared_ptr<const GameDatabases> databases);
    void Refresh();

    std::shared_ptr<const GameDatabases> _databases;
    std::vector<const GearConfig*> _skins;
    size_t _index = 0;
    FisherController* _fisher = nullptr;
    OrvelLabel* _name = nullptr;
};

}
