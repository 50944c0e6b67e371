#include "app/shell/user_context.h"

#include "app/boot/frame_rate_setup.h"
#include "app/shell/system_context.h"
#include "engine/device/files.h"
#include "engine/json.h"

namespace tidewake {

namespace {

template<class T> void Change(T& option, T value, const Event<T>& changed) {
    if (option == value) return;
    option = value;
    changed.Raise(value);
}

}

void PlayerOptionsManager::SetMusicVolume(float volume) {
    Change(_optionsProfile.MusicVolume, std::clamp(volume, 0.f, 1.f), _systemEvents.MusicVolumeChangedEvent);
}
void PlayerOptionsManager::SetSoundFXVolume(float volume) {
    Change(_optionsProfile.SoundFXVolume, std::clamp(volume, 0.f, 1.f), _systemEvents.SoundFXVolumeChangedEvent);
}
void PlayerOptionsManager::SetLanguage(enum Language language) {
    Change(_optionsProfile.Language, language, _systemEvents.LanguageChangedEvent);
}
void PlayerOptionsManager::SetVibration(bool vibration) {
    Change(_optionsProfile.Vibration, vibration, _systemEvents.VibrationChangedEvent);
}
bool PlayerOptionsManager::LowPower() const { return FrameRateSetup::IsLowPower(); }
void PlayerOptionsManager::SetLowPower(bool lowPower) {
    if (lowPower == LowPower()) return;
    FrameRateSetup::SetLowPower(lowPower);
    _systemEvents.LowPowerChangedEvent.Raise(lowPower);
}

PlayerProfile PlayerProfile::Load(const std::string& uid) {
    PlayerProfile profile{uid};
    std::string stored = Preferences::GetString(profile.GetProfileKey());
    if (!stored.empty()) FromJson(stored, profile);
    profile.Uid = uid;
    return profile;
}

UserContext& UserContext::Setup(SystemContext& system, const std::string& uid) {
    _profile = PlayerProfile::Load(uid);
    _optionsManager.emplace(system.Events(), _profile.Options);
    SystemEvents& events = system.Events();
    events.MusicVolumeChangedEvent.Join(*this, [this](float) { SaveSoon(); });
    events.SoundFXVolumeChangedEvent.Join(*this, [this](float) { SaveSoon(); });
    events.LanguageChangedEvent.Join(*this, [this](Language) { SaveSoon(); });
    events.VibrationChangedEvent.Join(*this, [this](bool) { SaveSoon(); });
    events.SystemPauseEvent.Join(*this, &UserContext::Save); // a phone may end a paused game without notice
    return *this;
}

void UserContext::OnDestroy() {
    if (_optionsManager) Save();
}

void UserContext::SaveSoon() {
    if (!_saving) After(_saving, RealSeconds(1), [this] { Save(); });
}

void UserContext::Save() {
    Preferences::SetString(_profile.GetProfileKey(), ToJson(_profile));
    Preferences::Commit();
}

}
