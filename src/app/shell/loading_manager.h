// Loads one game after the other: fades out, ends the old one, begins the new one, fades in.
#pragma once

#include "engine/component.h"

namespace tidewake {

class ScreenFader;
class SystemContext;

class LoadConfig {
public:
    virtual ~LoadConfig() = default;
    virtual Task Load() = 0;
    virtual Task Unload() = 0;
    virtual const char* ToString() const = 0;
};

class LoadingManager : public Component {
public:
    static constexpr float FADING_DURATION = 0.3f;

    LoadingManager& Setup(SystemContext& system);
    const LoadConfig* GetCurrentConfig() const { return _currentConfig.get(); }
    bool Load(std::unique_ptr<LoadConfig> loadConfig);           // returns false if another load is running
    bool IsEndingGame() const { return _nextConfig != nullptr; } // true from Load() until the old game is unloaded

private:
    Task LoadCR();

    std::unique_ptr<LoadConfig> _currentConfig, _nextConfig;
    ScreenFader* _screenFader = nullptr;
    bool _isLoading = false; // stays true if a load fails, until this client restarts
};

}
