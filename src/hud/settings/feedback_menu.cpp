#include "hud/settings/feedback_menu.h"

#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "backend/vrask_manager.h"
#include "engine/render/graphics.h"
#include "engine/render/screen.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_text_field.h"

namespace tidewake {

namespace {

const StyleRef SectionLabelStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumParagraph, OrvelAlign::Left);

struct Feeling {
    const char *Icon, *Text, *Code;
};
constexpr Feeling FEELINGS[] = {
    {"Icons/emoteAngryPrefab", "txt_feedbackSentimentAngry", ":angry:"},
    {"Icons/emoteConfusedPrefab", "txt_feedbackSentimentConfused", ":confused:"},
    {"Icons/emoteNeutralPrefab", "txt_feedbackSentimentNeutral", ":neutral_face:"},
    {"Icons/emoteHappyPrefab", "txt_feedbackSentimentHappy", ":smiley:"},
};

}

FeedbackMenuController& FeedbackMenuController::Setup(GameMenuContext& context) {
    _context = &context;
    return *this;
}

void FeedbackMenuController::ShowFeedbackMenu() {
    if (!_show) Start(_show, ShowFeedbackMenuCR());
}

Task FeedbackMenuController::ShowFeedbackMenuCR() {
    co_await EndOfFrame(); // the screenshot needs the finished frame
    _context->Canvas().Push(
        FeedbackMenuView::Create(*_context, {Screen::Width, Screen::Height, Graphics::CaptureScreen()}));
}

FeedbackMenuView& FeedbackMenuView::Create(GameMenuContext& context, const Image& screenshot) {
    constexpr float ScreenShotSize = 10;
    auto& view = OrvelView::Create<FeedbackMenuView>(context.Canvas());
    view._context = &context;
    view._picture = EncodeJpeg(screenshot.Width, screenshot.Height, screenshot.Pixels, 90);
    auto& popup = WidgetPopup::CreateClosable(view, "txt_feedbackMenuTitle", WidgetPopup::POPUP_SIZE_BIG);
    view._input = &OrvelTextField::Create(MenuStyles::TextInput(), "");
    view._input->SetMaxChars(280).KeepEnabledAfterSubmit().SetSize(Fixed(MenuConstants::TextFieldHeight));

    static int count = 0;
    auto material = std::make_shared<Material>("Quillfen/SpriteNoAlpha");
    material->SetMainTexture(Texture::Create("Screenshot " + std::to_string(++count), screenshot.Width,
                                             screenshot.Height, screenshot.Pixels, TextureUse::Plain));
    auto& picture = OrvelIcon::Create(OrvelQuadRenderer::Create(material));
    float ratio = float(screenshot.Width) / float(screenshot.Height);
    auto half = [](float of) { return Fixed((1 - of) * ScreenShotSize / 2); };
    ratio < 1 ? picture.SetMargin(half(ratio), Fixed(0)) : picture.SetMargin(Fixed(0), half(1 / ratio));
    auto& holder = OrvelSpacer::Create(Fixed(ScreenShotSize));
    holder.Add(picture);
    auto& pictureRow = Row(OrvelSpacer::Create(), holder, OrvelSpacer::Create());
    pictureRow.SetSize(Fixed(ScreenShotSize));

    auto& feelings = OrvelLayout::Create(OrvelDirection::Horizontal);
    feelings.SetSize(Fixed(4));
    for (const Feeling& feeling : FEELINGS) {
        auto& button = feelings.Add(OrvelButton::Create());
        button.SetPadding(Fixed(0.2f)).SetMargin(Fixed(0.2f), Fixed(0));
        auto& icon = OrvelIcon::Create(feeling.Icon);
        icon.SetSize(Fluid(2));
        button.Add(Column(icon, OrvelLabel::Create(MenuStyles::SmallLabel(), feeling.Text)));
        button.AddCallback([&view, code = feeling.Code] { view.Submit(code); });
    }
    auto section = [](const char* text) -> OrvelLabel& { return OrvelLabel::Create(SectionLabelStyle, text); };
    popup.Add(Column(OrvelSpacer::Create(), section("txt_feedbackCommentsTitle"), *view._input, OrvelSpacer::Create(),
                     section("txt_feedbackScreenshotTitle"), pictureRow, OrvelSpacer::Create(),
                     section("txt_feedbackFeelingTitle"), feelings));
    return view;
}

// Closes the popup only if the feedback has arrived. Otherwise the player can send it again.
void FeedbackMenuView::Submit(const char* sentiment) {
    _context->Game().Backend().VraskManager()->SendFeedback(
        sentiment, _input->GetText(), {reinterpret_cast<const uint8_t*>(_picture.data()), _picture.size()},
        {*this, [this] { Canvas()->Close(*this); }},
        {*_context, [context = _context](int64_t status) {
             constexpr int64_t TOO_MANY = 429; // HTTP status: no more feedback today
             status == TOO_MANY
                 ? context->PopupCallback("txt_feedbackMenuTitle", "txt_registrationErrorTooManyRequests")()
                 : context->PopupCallback("txt_errorCloudAuthConnectionTitle", "txt_errorCloudAuthConnectionDesc")();
         }});
}

}
