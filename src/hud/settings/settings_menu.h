// The player's settings on this device: volume, language, vibration and power saving.
#pragma once

#include "common/localization.h"
#include "engine/event.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class OrvelButton;
class OrvelLabel;

class SettingsMenuView : public OrvelView {
public:
    static SettingsMenuView& Create(GameMenuContext& context);

private:
    OrvelButton& CreateButton(const std::string& label, OrvelWidget* iconHolder);
    void ShowIcon(OrvelWidget& holder, const std::string& icon);
    void UpdateLanguageIcon(Language language);
    void UpdateVibration(bool on);
    void UpdateLowPower(bool on);

    GameMenuContext* _context = nullptr;
    OrvelButton *_vibrationButton = nullptr, *_lowPowerButton = nullptr;
    OrvelWidget *_languageSpacer = nullptr, *_vibrationSpacer = nullptr;
    OrvelLabel* _lowPowerDescriptionLabel = nullptr;
};

class ChooseLanguageMenuView : public OrvelView {
public:
    static ChooseLanguageMenuView& Create(GameMenuContext& context); // closes itself after the choice
    Event<Language> LanguageSelectedEvent;
};

}
