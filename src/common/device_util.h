// What a phone can do besides drawing: haptics, sharing, links. On a computer each is a stand-in that says in the log
// what would happen.
#pragma once

#include "engine/component.h"

namespace tidewake {

class VibrationManager : public Component {
public:
    enum class Pattern : uint8_t { Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact };

    virtual void TriggerDefault() { Vibrate("default"); }
    virtual void TriggerVibrate() { Vibrate("vibrate"); }
    virtual void TriggerSelection() { Trigger(Pattern::Selection); }
    virtual void TriggerSuccess() { Trigger(Pattern::Success); }
    virtual void TriggerWarning() { Trigger(Pattern::Warning); }
    virtual void TriggerFailure() { Trigger(Pattern::Failure); }
    virtual void TriggerLightImpact() { Trigger(Pattern::LightImpact); }
    virtual void TriggerMediumImpact() { Trigger(Pattern::MediumImpact); }
    virtual void TriggerHeavyImpact() { Trigger(Pattern::HeavyImpact); }

    // Who wants to feel or count them. None on a computer.
    static inline std::function<void(std::string_view)> Device;

private:
    void Trigger(Pattern pattern);
    void Vibrate(std::string_view name) {
        if (Device) Device(name);
    }
};

struct SharingUtil {
    static void ShareText(const std::string& text);
    static void ShareImage(const std::string& imagePath, const std::string& caption);
    static void Share(const std::string& text, const std::string& imagePath);
};

struct DeviceUtil {
    static std::string ModelName(); // never empty
    static void AddNotchDevices(std::span<const std::string> modelNames);
    static bool HasNotch();
    // Opens web and mail addresses in the player's own program for them; anything else is refused.
    static bool OpenLink(const std::string& address);
    static std::string WebPage(const std::string& path); // of the product; its address is the installation's setting
};

struct DynamicLinkUtil {
    // Answers in a later frame with a short link, or with an empty text when none could be made.
    static void CreateShortDynamicLink(Component& asker, const std::string& method, const std::string& param,
                                       std::function<void(std::string link)> onShortLinkGenerationFinished);
    static std::string CreateLongDynamicLink(const std::string& method, const std::string& param);
};

}
