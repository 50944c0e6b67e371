// Constants of the user interface: layers, depths, colours, paths and shared styles.
#pragma once

#include "ui/orvel_style.h"

namespace tidewake {

struct OrvelScrollerSettings {
    float Spring, FollowFactor, DecelerationFactor;
};

// Converts 0xRRGGBB. The bytes are divided by 256, not 255 as in ColorUtil::Parse, so 0xFF gives slightly less than 1.
constexpr Color Hex(uint32_t rgb) {
    return {float(rgb >> 16 & 255) / 256, float(rgb >> 8 & 255) / 256, float(rgb & 255) / 256, 1};
}

class OrvelSettings {
public:
    enum class UILayer {
        Default = 0,
        GUI = 5,
        Indicator = 9,
        Debug = 10,
        GUIFishingPicture = 11,
        System = 13,
        Backend = 14,
        Notification = 15,
        Tutorial = 16,
        AssetBundle = 17,
        Alert = 18
    };
    enum class UIDepth {
        Default = 0,
        GameMenu = 5,
        Tutorial = 13,
        AssetBundle = 14,
        Notification = 16,
        Backend = 17,
        System = 18,
        Alert = 19
    };
    enum class UIInputPriority {
        Default = 1,
        Notification = 5,
        Downloading = 9,
        Backend = 10,
        System = 15,
        Alert = 20
    };

    static constexpr uint32_t UICameraCullingMask = 2080;      // the layers GUI and GUIFishingPicture
    static constexpr uint32_t UICameraNoHUDCullingMask = 2048; // only the layer GUIFishingPicture, without the HUD
    static constexpr int DefaultUIInputListenerPriority = 10;
    static constexpr float ReferenceCameraCameraWidth = 960, ReferenceCameraCameraHeight = 640; // pixels
    static constexpr float ReferenceCameraOrthographicSize = 16;
    static constexpr float DefaultSpacing = 0.4f; // the usual gap between widgets, in layout units
    static constexpr float PhoneTopNotchSize = 2.5f, PhoneBottomNotchSize = 0;
    static constexpr OrvelScrollerSettings DefaultScrollerSettings{10, 1, 5};

    static constexpr Color DefaultFlashColor = WHITE;
    static constexpr Color ColorBrown = Hex(0x5B2C18), ColorRed = Hex(0xA10A14), ColorBlue = Hex(0x3BBAEE),
                           ColorOrange = Hex(0xF89717), ColorGreen = Hex(0x00FF00);
    static constexpr Color ColorGreenFlash{0.2f, 1, 0, 1};
    static constexpr Color ColorRowEven{1, 1, 1, 0.8f}, ColorRowOdd{0.1f, 0.1f, 0.1f, 0.8f};
    static constexpr Color LabelColor = WHITE, ParagraphColor = BLACK;
    static constexpr Color ColorPanel{0.8392157f, 0.7137255f, 0.48235294f, 1};
    static constexpr Color ColorSuperFontTop{1, 0.92156863f, 0.015686275f, 1}, ColorSuperFontBottom = Hex(0xFF4F00);
    static constexpr Color ColorDisabled{0.7f, 0.7f, 0.7f, 1}, ColorDisabledPaper{0.55f, 0.55f, 0.55f, 1};
    static constexpr Color ColorMeterBaseDefault = Hex(0x5D1518);
    static constexpr Color Transparent = CLEAR, LightDarkTransparent{0, 0, 0, 0.3f}, SemiTransparent{0, 0, 0, 0.62f},
                           DarkSemiTransparent{0, 0, 0, 0.8f}, DarkMask{0, 0, 0, 0.95f};
    static constexpr OrvelGradient DefaultGradient{ColorSuperFontTop, ColorSuperFontTop, ColorSuperFontBottom,
                                                   ColorSuperFontBottom};
    static constexpr OrvelGradient PopupTitleGradient{Hex(0xFAD34D), Hex(0xFAD34D), Hex(0xF4781E), Hex(0xF4781E)};

    static constexpr const char* FontDefault = "Fonts & Materials/FontDefault";
    static constexpr const char* FontVerySmallLabel = "Fonts & Materials/FontVerySmallLabel";
    static constexpr const char* FontSmallLabel = "Fonts & Materials/FontSmallLabel";
    static constexpr const char* FontMediumLabel = "Fonts & Materials/FontMediumLabel";
    static constexpr const char* FontMediumCleanLabel = "Fonts & Materials/FontMediumCleanLabel";
    static constexpr const char* FontBigLabel = "Fonts & Materials/FontBigLabel";
    static constexpr const char* FontBigCleanLabel = "Fonts & Materials/FontBigCleanLabel";
    static constexpr const char* FontVeryBigLabel = "Fonts & Materials/FontVeryBigLabel";
    static constexpr const char* FontHugeLabel = "Fonts & Materials/FontHugeLabel";
    static constexpr const char* FontMediumParagraph = "Fonts & Materials/FontMediumParagraph";
    static constexpr const char* FontSmallParagraph = "Fonts & Materials/FontSmallParagraph";
    static constexpr const char* FontVerySmallParagraph = "Fonts & Materials/FontVerySmallParagraph";

    static constexpr const char* IconRedX = "Icons/redXPrefab";
    static constexpr const char* IconWhiteX = "Icons/whiteXPrefab";
    static constexpr const char* Slice9Background = "Background/Slice9BackgroundPrefab";
    static constexpr const char* Slice9MeterBase = "Background/Slice9MeterBasePrefab";
    static constexpr const char* Slice9MeterFill = "Background/Slice9MeterFillPrefab";
    static constexpr const char* Slice9MeterFillGlow = "Background/Slice9MeterFillGlowPrefab";
    static constexpr const char* Slice9Scroller = "Background/Slice9ScrollerPrefab";
    static constexpr const char* Slice9Viewport = "Background/Slice9ViewportPrefab";
    static constexpr const char* Slice9Panel = "Background/Slice9PanelPrefab";
    static constexpr const char* Slice9PanelInsert = "Background/Slice9PanelInsertPrefab";
    static constexpr const char* Slice9Popup = "Background/Slice9PopupPrefab";
    static constexpr const char* Slice9PopupInsert = "Background/Slice9PopupInsertPrefab";
    static constexpr const char* Slice9SliderIndicator = "Background/Slice9SliderIndicatorPrefab";
    static constexpr const char* Slice9TabberBackground = "Background/Slice9WindowContentPrefab";
    static constexpr const char* Slice9TabOn = "Background/Slice9TabOnPrefab";
    static constexpr const char* Slice9TabOff = "Background/Slice9TabOffPrefab";
    static constexpr const char* Slice9WindowContent = "Background/Slice9WindowContentPrefab";
    static constexpr const char* Slice9ButtonDisabled = "Background/Slice9ButtonDisabledPrefab";
    static constexpr const char* Slice9Button1 = "Background/Slice9Button1Prefab";
    static constexpr const char* Slice9Button1Pressed = "Background/Slice9Button1PressedPrefab";
    static constexpr const char* Slice9Button2 = "Background/Slice9Button2Prefab";
    static constexpr const char* Slice9Button2Pressed = "Background/Slice9Button2PressedPrefab";
    static constexpr const char* Slice9Button3 = "Background/Slice9Button3Prefab";
    static constexpr const char* Slice9Button3Pressed = "Background/Slice9Button3PressedPrefab";

    static const StyleRef& DefaultStyle();
    static const StyleRef& TransparentStyle();
    static const StyleRef& ButtonSpecialStyle();
    static const StyleRef& ButtonNegativeStyle();
    static const StyleRef& ButtonStyle();
    static const StyleRef& PanelStyle();
    static const StyleRef& PanelInsertStyle();
};

// Short functions that create the renderer descriptors of styles
DescriptorRef Slice9(const char* path, Color color = WHITE);
DescriptorRef Sprite(const char* path, Color color = WHITE, OrvelStretch stretch = OrvelStretch::None);
DescriptorRef Plain(Color color);

}
