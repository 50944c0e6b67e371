#include "app/shell/loading_manager.h"

#include "app/shell/system_context.h"
#include "engine/log.h"
#include "ui/screen_fader.h"

namespace tidewake {

LoadingManager& LoadingManager::Setup(SystemContext& system) {
    constexpr int ABOVE_THE_GAME = 6; // but below the menus of BackendContext and SystemMenuContext
    _screenFader = &NewChild<ScreenFader>(system).Setup(ABOVE_THE_GAME, system.CameraRect());
    return *this;
}

bool LoadingManager::Load(std::unique_ptr<LoadConfig> loadConfig) {
    if (_isLoading) {
        LogWarning(std::string("Load() was ignored since LoadingManager is already loading a scene. Was skipped: ") +
                   loadConfig->ToString());
        return false;
    }
    _isLoading = true;
    _nextConfig = std::move(loadConfig);
    Start(LoadCR());
    return true;
}

Task LoadingManager::LoadCR() {
    if (_currentConfig) {
        _screenFader->Object().SetActive(true);
        _screenFader->FadeOut(FADING_DURATION);
        co_await RealSeconds(FADING_DURATION);
        co_await _currentConfig->Unload();
    }
    _currentConfig = std::move(_nextConfig);
    co_await _currentConfig->Load();
    _screenFader->FadeIn(FADING_DURATION);
    co_await RealSeconds(FADING_DURATION);
    _screenFader->Object().SetActive(false);
    _isLoading = false;
}

}
