// Styles that several screens share.
#pragma once

#include "ui/orvel_button.h"

namespace tidewake {

// Arguments for MenuStyles::Box and Text. Members that are not set keep the default style.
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
    // Paper backgrounds with a drawing: ShortPage for a page without a list, ShortList for the viewport of a list. The
    // drawing fills the space that a short list leaves empty.
    static constexpr const char *ShortPage = "Slice9/Slice9CoastPrefab", *ShortList = "Slice9/Slice9SeabedPrefab";

    static const StyleRef& ShopButton();  // for buttons to buy something, and for the HUD's bait button
    static const StyleRef& QuietButton(); // for a button next to a more important one
    static const StyleRef& ShopTab();     // for the buttons of tabs; other styles are based on it
    static const StyleRef& TextTab();     // for tabs without a picture
    static const StyleRef& SmallLabel();
    static const StyleRef& PopupTitle();
    static const StyleRef& TextInput(); // for text fields that hold more than a word
    static StyleRef Box(BoxLook look);
    static StyleRef Text(TextLook look);
    // Black text for pale backgrounds, such as paper.
    static StyleRef Paragraph(const char* font, OrvelAlign alignment = OrvelAlign::Center);
    static StyleRef Backdrop(Color color); // fills a whole screen
    static void AddIconAtLeft(OrvelButton& button, const char* icon);
};

}
