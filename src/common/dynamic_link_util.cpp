#include "common/dynamic_link_util.h"

#include "common/device_util.h"
#include "engine/net/url.h"
#include "engine/scene.h"

namespace tidewake {

std::string DynamicLinkUtil::CreateLongDynamicLink(const std::string& method, const std::string& param) {
    return DeviceUtil::WebPage("/") + PercentEncode(method) + "/" + PercentEncode(param);
}

// There is no service that shortens links, so the callback receives the long link.
void DynamicLinkUtil::CreateShortDynamicLink(Component& asker, const std::string& method, const std::string& param,
                                             std::function<void(std::string link)> onShortLinkGenerationFinished) {
    if (!onShortLinkGenerationFinished) return;
    Scene::Post(asker, [link = CreateLongDynamicLink(method, param), done = std::move(onShortLinkGenerationFinished)] {
        done(link);
    });
}

}
