// Links that lead into the game: to a friend, or to where somebody fishes.
#pragma once

#include "engine/component.h"

namespace tidewake {

struct DynamicLinkUtil {
    // Answers in a later frame with a short link, or with an empty text when none could be made.
    static void CreateShortDynamicLink(Component& asker, const std::string& method, const std::string& param,
                                       std::function<void(std::string link)> onShortLinkGenerationFinished);
    static std::string CreateLongDynamicLink(const std::string& method, const std::string& param);
};

}
