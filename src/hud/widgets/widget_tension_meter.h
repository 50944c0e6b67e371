// Shows the tension of the fishing line, as a bar below the fish: yellow, then red, and flashing when the line may
// break.
#pragma once

#include "engine/motion/tween.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"
#include "ui/orvel_meter.h"
#include "ui/orvel_settings.h"

namespace tidewake {

class WidgetTensionMeter : public OrvelWidget {
public:
    static WidgetTensionMeter& Create(float sizeWidth);
    void ShowMeter() { _meterTension->SetVisible(true); }
    void HideMeter() { _meterTension->SetVisible(false); }
    void UpdateMeter(float tension01);

private:
    OrvelMeter* _meterTension = nullptr;
    bool _flash = false;
};

// Shows the remaining hit points of a fish, as a bar above it.
class WidgetFishStatus : public OrvelWidget {
public:
    static WidgetFishStatus& Create(int hp, int maxHP);
    void SetHP(int newHP, int maxHP, bool animate);

protected:
    void OnDestroy() override { _hpAnim.Kill(); }

private:
    void Show(int hp, int maxHP);

    OrvelLabel* _label = nullptr;
    OrvelIcon *_heart = nullptr, *_brokenHeart = nullptr; // the broken one is shown once no hit points are left
    OrvelMeter* _hpMeter = nullptr;
    Tween _hpAnim;
    int _hp = 0;
};

}
