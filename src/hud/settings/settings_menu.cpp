#include "hud/settings/settings_menu.h"

#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "app/shell/system_context.h"
#include "app/shell/user_context.h"
#include "common/enum_util.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/settings/debug_menu.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "hud/widgets/widget_slider_option.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

const StyleRef DetailsStyle = MenuStyles::Text({.Font = OrvelSettings::FontSmallParagraph,
                                                .Alignment = OrvelAlign::TopLeft,
                                                .Color = Hex(0x6C4529),
                                                .Margin = {Fixed(-0.5f), Fixed(0.5f), Fixed(0.5f), Fixed(0.5f)}});

std::string FlagOf(Language language) {
    return "Icons/iconLanguage" + std::string(EnumUtil::Name(language)) + "Prefab";
}

}

SettingsMenuView& SettingsMenuView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<SettingsMenuView>(context.Canvas());
    view._context = &context;
    SystemEvents& events = context.System().Events();
    PlayerOptionsManager& options = context.Game().UserContext()->OptionsManager();

    auto& music =
        WidgetSliderOption::Create("Icons/iconMusicOnPrefab", "Icons/iconMusicOffPrefab", options.MusicVolume());
    music.SetSize(Fixed(MenuConstants::ButtonHeight));
    music.Slider->OnSliderRatioChanged.Join(view, [&options](float volume) { options.SetMusicVolume(volume); });
    auto& sounds =
        WidgetSliderOption::Create("Icons/iconSoundsOnPrefab", "Icons/iconSoundsOffPrefab", options.SoundFXVolume());
    sounds.SetSize(Fixed(MenuConstants::ButtonHeight));
    sounds.Slider->OnSliderRatioChanged.Join(view, [&options](float volume) { options.SetSoundFXVolume(volume); });

    auto& language = view.CreateButton("txt_optionsLanguage", view._languageSpacer = &OrvelSpacer::Create());
    language.AddCallback([&view, &options] {
        auto& picker = ChooseLanguageMenuView::Create(*view._context);
        picker.LanguageSelectedEvent.Join(view, [&view, &options](Language chosen) {
            options.SetLanguage(chosen);
            view.UpdateLanguageIcon(chosen);
        });
        view._context->Canvas().Push(picker);
    });
    view._vibrationButton = &view.CreateButton("", view._vibrationSpacer = &OrvelSpacer::Create());
    view._vibrationButton->AddCallback([&options] { options.SetVibration(!options.Vibration()); });
    auto& lowPowerIcon = OrvelIcon::Create("Icons/iconLowPowerPrefab");
    lowPowerIcon.SetAlignment(OrvelAlign::Left);
    view._lowPowerButton = &view.CreateButton("", &lowPowerIcon);
    view._lowPowerButton->AddCallback([&options] { options.SetLowPower(!options.LowPower()); });
    view._lowPowerDescriptionLabel = &OrvelLabel::Create(DetailsStyle, "");
    view._lowPowerDescriptionLabel->SetSize(Fixed(1.5f));

    auto& popup = WidgetPopup::CreateClosable(view, "txt_settingsMenuTitle", WidgetPopup::POPUP_SIZE_MEDIUM);
    auto& buttons = Column(language, *view._vibrationButton, *view._lowPowerButton, *view._lowPowerDescriptionLabel);
    float height = 17;
    if (context.Game().Backend().CurrentUser()->HasTag("tester")) {
        auto& debug = buttons.Add(OrvelButton::Create(OrvelSettings::ButtonNegativeStyle(), "DEBUG"));
        debug.AddCallback([&context] { context.Canvas().Push(DebugMenuView::Create(context)); });
        debug.SetMargin(Fixed(0.5f)).SetSize(Fixed(5));
        height += 5;
    }
    auto& list = OrvelViewport::Create();
    list.SetSize(Fluid(8));
    list.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1)).Add(buttons).SetSize(Fixed(height));
    popup.Add(Column(music, OrvelSpacer::Create(Fixed(0.4f)), sounds, OrvelSpacer::Create(Fixed(0.6f)), list));

    view.UpdateLanguageIcon(options.Language());
    view.UpdateVibration(options.Vibration());
    view.UpdateLowPower(options.LowPower());
    events.VibrationChangedEvent.Join(view, &SettingsMenuView::UpdateVibration);
    events.LowPowerChangedEvent.Join(view, &SettingsMenuView::UpdateLowPower);
    return view;
}

OrvelButton& SettingsMenuView::CreateButton(const std::string& label, OrvelWidget* iconHolder) {
    auto& button = OrvelButton::Create(label);
    button.SetMargin(Fixed(0.5f)).SetSize(Fixed(5));
    button.Label()->SetMargin(Fixed(4), Fixed(0.5f));
    button.Add(*iconHolder).SetMargin(Fixed(0.5f));
    return button;
}

void SettingsMenuView::ShowIcon(OrvelWidget& holder, const std::string& icon) {
    holder.Clear();
    holder.Add(OrvelIcon::Create(icon)).SetAlignment(OrvelAlign::Left);
}

void SettingsMenuView::UpdateLanguageIcon(Language language) { ShowIcon(*_languageSpacer, FlagOf(language)); }

void SettingsMenuView::UpdateVibration(bool on) {
    _vibrationButton->SetText(on ? "txt_optionsVibrationOn" : "txt_optionsVibrationOff");
    ShowIcon(*_vibrationSpacer, on ? "Icons/iconVibrationOnPrefab" : "Icons/iconVibrationOffPrefab");
}

void SettingsMenuView::UpdateLowPower(bool on) {
    _lowPowerButton->SetText(on ? "txt_optionsLowPowerOn" : "txt_optionsLowPowerOff");
    _lowPowerDescriptionLabel->SetText(on ? "txt_optionsLowPowerDetailsOn" : "txt_optionsLowPowerDetailsOff");
    DOFade(*_lowPowerDescriptionLabel, 0, 0);
    DOFade(*_lowPowerDescriptionLabel, 1, 0.25f).Delay(0.1f);
}

ChooseLanguageMenuView& ChooseLanguageMenuView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<ChooseLanguageMenuView>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, "txt_chooseLanguageTitle", WidgetPopup::POPUP_SIZE_MEDIUM);
    auto& list =
        popup.Add(OrvelViewport::Create(MenuStyles::ShortList)).Add(OrvelScroller::Create(OrvelDirection::Vertical, 6));
    // Always offer the device's language. Otherwise, players who try another one could never return to their own.
    Language own = LocalizationManager::GetDefaultLanguage();
    for (const LanguageConfig& language : LANGUAGES) {
        if (!language.Label || (!language.IsOfferedToAll && language.Language != own)) continue;
        if (!list.GetChilds().empty()) list.Add(OrvelSpacer::Create(Fixed(0.5f)));
        auto& button = list.Add(OrvelButton::Create(language.Label));
        button.SetSize(Fixed(MenuConstants::ButtonHeight));
        button.Label()->SetMargin(Fixed(5), OrvelSize::Default());
        auto& flag = button.Add(OrvelIcon::Create(FlagOf(language.Language)));
        flag.SetAlignment(OrvelAlign::Left).SetMargin(Fixed(0.5f), OrvelSize::Default());
        button.AddCallback([&view, &language] {
            view.LanguageSelectedEvent.Raise(language.Language);
            view.Canvas()->Close(view);
        });
    }
    return view;
}

}
