// Links that open the game, such as one that adds a friend.
#pragma once

#include "engine/component.h"

namespace tidewake {

struct DynamicLinkUtil {
    // Calls back later, never before it returns. An empty link means that none could be made.
    static void CreateShortDynamicLink(Component& asker, const std::string& method, const std::string& param,
                                       std::function<void(std::string link)> onShortLinkGenerationFinished);
    static std::string CreateLongDynamicLink(const std::string& method, const std::string& param);
};

}
