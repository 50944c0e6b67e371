// Sizes and colours that all menus share. Colours are strings, as the tags in rich texts need them.
#pragma once

#include "model/wire_enums.h"

namespace tidewake {

struct MenuConstants {
    static constexpr float ButtonHeight = 3.5f, BigButtonHeight = 6, TextFieldHeight = 3; // layout units

    static constexpr const char *ColorCommon = "#dddddd", *ColorUncommon = "#0f97ff", *ColorRare = "#00ff00",
                                *ColorEpic = "#ed47ff", *ColorLegendary = "#ffd000";
    static constexpr const char *ColorUsername = "#ffffff", *ColorUsernameMaster = "#ffff00",
                                *ColorUsernameFriend = "#12c8ff";

    static constexpr const char* ColorFromRarity(Rarity rarity) {
        switch (rarity) {
        case Rarity::None:
        case Rarity::Common: break;
        case Rarity::Uncommon: return ColorUncommon;
        case Rarity::Rare: return ColorRare;
        case Rarity::Epic: return ColorEpic;
        case Rarity::Legendary: return ColorLegendary;
        }
        return ColorCommon;
    }
    static constexpr const char* ColorFromUsername(bool isCurrentUser, bool isFriend) {
        return isCurrentUser ? ColorUsernameMaster : isFriend ? ColorUsernameFriend : ColorUsername;
    }
};

}
