// Looks that several screens share.
#pragma once

#include "ui/orvel_button.h"

namespace tidewake {

struct MenuStyles {
    static const StyleRef& ShopButton(); // of what can be bought, and of the bait
    static const StyleRef& ShopTab();    // of tab buttons; others stand on it
    static const StyleRef& TextTab();    // of tabs without a picture
    static const StyleRef& SmallLabel();
    static StyleRef Paragraph(const char* font, OrvelAlign alignment = OrvelAlign::Center); // black, for paper
    static StyleRef Backdrop(Color color);                                                  // behind a whole screen
    static void AddIconAtLeft(OrvelButton& button, const char* icon);
};

}
