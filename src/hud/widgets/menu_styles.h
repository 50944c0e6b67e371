// Looks that several screens share.
#pragma once

#include "ui/orvel_button.h"

namespace tidewake {

// What is not given is as in every box and every text.
struct BoxLook {
    DescriptorRef Background;
    OrvelSpacingInfo Padding, Margin, BackgroundMargin;
};
struct TextLook {
    const char* Font = OrvelSettings::FontDefault;
    OrvelAlign Alignment = OrvelAlign::Center;
    std::optional<class Color> Color;
    std::optional<OrvelGradient> Gradient;
    OrvelSpacingInfo Padding, Margin;
    std::optional<Vec3> Offset;
    float LineSpacing = 0;
};

struct MenuStyles {
    // Paper with a print: for a page without a list, and for the viewport of a list that may be short
    static constexpr const char *ShortPage = "Slice9/Slice9CoastPrefab", *ShortList = "Slice9/Slice9SeabedPrefab";

    static const StyleRef& ShopButton();  // of what can be bought, and of the bait
    static const StyleRef& QuietButton(); // beside the one that matters most
    static const StyleRef& ShopTab();     // of tab buttons; others stand on it
    static const StyleRef& TextTab();     // of tabs without a picture
    static const StyleRef& SmallLabel();
    static const StyleRef& PopupTitle();
    static const StyleRef& TextInput(); // where one writes more than a word
    static StyleRef Box(BoxLook look);
    static StyleRef Text(TextLook look);
    static StyleRef Paragraph(const char* font, OrvelAlign alignment = OrvelAlign::Center); // black, for paper
    static StyleRef Backdrop(Color color);                                                  // behind a whole screen
    static void AddIconAtLeft(OrvelButton& button, const char* icon);
};

}
