#include "hud/chat/speech_bubble.h"

#include "common/text_format.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_canvas.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"

namespace tidewake {

namespace {

constexpr float NOTCH_RISE = 0.3f; // how far the notch that points at the speaker overlaps the bubble, in world units

const StyleRef StatementStyle = MenuStyles::Box(
    {.Background = Slice9("Slice9/slice9SpeechBubblePrefab"), .Padding = OrvelSpacingInfo(Fixed(0.4f))});
const StyleRef ContentTextStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph);

}

SpeechBubble& SpeechBubble::Create() {
    auto& bubble = OrvelUtil::Create<SpeechBubble>(OrvelSettings::DefaultStyle());
    bubble._statementPivot = &bubble.Add(OrvelPivot::Create());
    return bubble;
}

void SpeechBubble::Show(OrvelWidget& content, bool isCloud, Vec2 size) {
    constexpr float NOTCH_HEIGHT = 0.75f;
    _timer.Stop();
    _statementPivot->Clear();
    auto& body = OrvelSpacer::Create(isCloud ? OrvelSettings::DefaultStyle() : StatementStyle);
    _body = body;
    if (isCloud) body.Add(OrvelIcon::Create("Icons/iconSpeechBubbleCloudPrefab"));
    body.Add(content);
    auto& column = Column(body);
    if (!isCloud) {
        auto& notch = column.Add(OrvelIcon::Create("Icons/speechBubbleNotchPrefab").SetOffset({0, NOTCH_RISE, 0}));
        notch.SetSize(Fixed(NOTCH_HEIGHT));
        _notch = notch;
    }
    column.SetSize(Fixed(size.X));
    auto& row = Row(OrvelSpacer::Create(), column, OrvelSpacer::Create());
    row._activeLayoutWarning = false;
    row.SetSize(Fixed(size.Y));
    auto& place = _statementPivot->Add(Column(OrvelSpacer::Create(), row));
    place._activeLayoutWarning = false;
    float more = std::max(0.f, size.Y - Size()->Units()); // a tall bubble grows upwards, away from the speaker's face
    place.SetMargin({Fixed(-more), Fixed(0), Fixed(0), Fixed(0)});
    VisibilityChangedEvent.Raise(true);
}

void SpeechBubble::StayInSight() {
    // In world units: BUTTONS is the width of the buttons at the sides of the screen, and NOTCH the smallest distance
    // from the middle of the notch to either end of the bubble.
    constexpr float BUTTONS = 3.4f, NOTCH = 0.8f;
    Bounds box = Box();
    if (box.IsEmpty()) return;
    Vec3 now = _statementPivot->GetOffset();
    const OrvelCamera& screen = Canvas()->Camera();
    float edge = screen.HalfScreenWidth - BUTTONS, most = std::max(0.f, box.Size().X / 2 - NOTCH),
          from = box.Min.X - now.X - screen.Middle(), to = box.Max.X - now.X - screen.Middle(),
          aside = std::max(0.f, -edge - from) - std::max(0.f, to - edge);
    aside = std::clamp(aside, -most, most);
    _statementPivot->SetOffset({aside, now.Y, now.Z});
    if (_notch.Live()) _notch->SetOffset({-aside, NOTCH_RISE, 0});
}

Bounds SpeechBubble::Box() const {
    if (!_body.Live()) return {};
    Bounds box = _body->WorldZone();
    Vec2 raised{0, _statementPivot->GetOffset().Y};
    return {box.Min - raised, box.Max - raised};
}

// The bubble grows with the text. If a text is still too long, its font gets smaller.
void SpeechBubble::ShowText(const std::string& statement, float duration) {
    auto length = float(Utf16Length(statement));
    Show(OrvelLabel::Create(ContentTextStyle, Typed{statement}), false,
         length < 16 ? Vec2{2.5f + 0.5f * length, 3} : Vec2{11, 3 + std::floor(length / 20)});
    if (duration > 0) After(_timer, Seconds(duration), [this] { Hide(); });
}

void SpeechBubble::ShowIcon(OrvelWidget& icon) {
    icon.SetMargin(Fluid(0.25f));
    Show(icon, true, {4, 4});
}

void SpeechBubble::Hide() {
    _timer.Stop();
    _statementPivot->Clear();
    VisibilityChangedEvent.Raise(false);
}

}
