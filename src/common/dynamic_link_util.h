// Links that open the game, for example to add a friend.
#pragma once

#include "engine/component.h"

namespace tidewake {

struct DynamicLinkUtil {
    // Calls back after this function has returned. An empty link means that no link could be created.
    static void CreateShortDynamicLink(Component& asker, const std::string& method, const std::string& param,
                                       std::function<void(std::string link)> onShortLinkGenerationFinished);
    static std::string CreateLongDynamicLink(const std::string& method, const std::string& param);
};

}
