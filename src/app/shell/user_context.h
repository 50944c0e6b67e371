// The player's options. They are stored on this device soon after a change.
#pragma once

#include "app/shell/system_events.h"
#include "engine/component.h"

namespace tidewake {

class SystemContext;

struct PlayerOptionsProfile {
    float MusicVolume = 1, SoundFXVolume = 1;
    enum Language Language = LocalizationManager::GetDefaultLanguage();
    bool Vibration = true;

    void Fields(auto& field) {
        field("MusicVolume", MusicVolume);
        field("SoundFXVolume", SoundFXVolume);
        field("Language", Language);
        field("Vibration", Vibration);
    }
};

struct PlayerProfile {
    std::string Uid;
    PlayerOptionsProfile Options;

    static PlayerProfile Load(const std::string& uid);
    std::string GetProfileKey() const { return "Player" + Uid; }
    void Fields(auto& field) {
        field("_uid", Uid);
        field("_options", Options);
    }
};

// Reads and changes the options. Raises an event for each change.
class PlayerOptionsManager {
public:
    PlayerOptionsManager(SystemEvents& systemEvents, PlayerOptionsProfile& optionsProfile)
        : _systemEvents(systemEvents)
        , _optionsProfile(optionsProfile) {}

    float MusicVolume() const { return _optionsProfile.MusicVolume; }
    void SetMusicVolume(float volume);
    float SoundFXVolume() const { return _optionsProfile.SoundFXVolume; }
    void SetSoundFXVolume(float volume);
    enum Language Language() const { return _optionsProfile.Language; }
    void SetLanguage(enum Language language);
    bool Vibration() const { return _optionsProfile.Vibration; }
    void SetVibration(bool vibration);
    bool LowPower() const; // an option of the device, not of the player
    void SetLowPower(bool lowPower);

private:
    SystemEvents& _systemEvents;
    PlayerOptionsProfile& _optionsProfile;
};

class UserContext : public Component {
public:
    UserContext& Setup(SystemContext& system, const std::string& uid);
    const PlayerProfile& Profile() const { return _profile; }
    PlayerOptionsManager& OptionsManager() { return *_optionsManager; }

protected:
    void OnDestroy() override;

private:
    void Save();
    void SaveSoon(); // delayed, because a slider changes an option in every frame while it is dragged

    PlayerProfile _profile;
    TaskHandle _saving;
    std::optional<PlayerOptionsManager> _optionsManager;
};

}
