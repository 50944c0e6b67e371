// The player's badge: level, name and experience.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_meter.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

class GameMenuContext;

class WidgetPlayerInfo : public OrvelWidget {
public:
    static WidgetPlayerInfo& Create(GameMenuContext& context);
    OrvelButton* Button = nullptr;
    OrvelIcon& XPIcon() const { return *_xpIcon; } // where newly earned XP flies to
    void SetOffset(Vec3 offset) { _pivot->SetOffset(offset); }

private:
    void OnXPChanged(int playerLevel, int totalXP);
    float ShowProgress();
    Task LevelUpCR();

    GameMenuContext* _context = nullptr;
    OrvelPivot* _pivot = nullptr;
    OrvelIcon* _xpIcon = nullptr;
    OrvelLabel *_levelLabel = nullptr, *_nameLabel = nullptr, *_progressLabel = nullptr;
    OrvelMeter* _meter = nullptr;
    int _playerLevel = 0, _xp = 0;
    TaskHandle _levelUp;
};

}
