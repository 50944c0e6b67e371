// Tests how the controls react to fingers, the mouse and keyboards.

#include "engine/render/sprite_renderer.h"
#include "tests/ui/ui_test.h"
#include "ui/orvel_button.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_prefab.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_slider.h"
#include "ui/orvel_tabber.h"
#include "ui/orvel_text_field.h"
#include "ui/orvel_viewport.h"

namespace tidewake {
namespace {

struct ControlTest : UiTest {
    Vec2 On(const OrvelWidget& widget) { return widget.GetScreenPosition(); }
    void Tap(Vec2 at) {
        DeviceInput::MoveTouch(1, at);
        Frame(2);
        DeviceInput::EndTouch(1);
        Frame(2);
    }
    void Press(KeyCode key, const char* typed = "") {
        DeviceInput::PressKey(key, true);
        DeviceInput::Type(typed);
        Frame();
        DeviceInput::PressKey(key, false);
        Frame();
    }
};

TEST_F(ControlTest, AButtonClicksOnlyIfTheFingerNeverLeftIt) {
    auto& row = Push().Add(OrvelLayout::Create(OrvelDirection::Horizontal));
    auto& button = row.Add(OrvelButton::Create("OK"));
    auto& other = row.Add(OrvelSpacer::Create());
    int clicks = 0, heard = 0;
    button.AddCallback([&] { ++clicks; });
    auto listener = [&](OrvelButton&) { ++heard; };
    Canvas.Events.ButtonClickedEvent.Join(Canvas, listener);
    Frame(2);

    Tap(On(button));
    EXPECT_EQ(clicks, 1);
    for (int mouse : {1, 0}) { // the right mouse button (1) doesn't click
        DeviceInput::MoveMouse(On(button));
        DeviceInput::PressMouse(mouse, true);
        Frame(2);
        DeviceInput::PressMouse(mouse, false);
        Frame(4);
    }
    EXPECT_EQ(clicks, 2);
    clicks = heard = 1;
    DeviceInput::MoveTouch(1, On(button));
    Frame(2);
    EXPECT_TRUE(button.IsPressed());
    DeviceInput::MoveTouch(1, On(other)); // moves off the button
    Frame(2);
    EXPECT_FALSE(button.IsPressed());
    DeviceInput::MoveTouch(1, On(button)); // moves back onto the button
    Frame();
    DeviceInput::EndTouch(1);
    Frame(3);
    EXPECT_EQ(clicks, 1);

    DeviceInput::MoveMouse(On(button));
    DeviceInput::PressMouse(0, true);
    Frame(2);
    // The pointer moves off the button on the screen. Then the mouse button is released, before the next frame.
    DeviceInput::MoveMouse(On(other));
    DeviceInput::PressMouse(0, false);
    Frame(4);
    EXPECT_EQ(clicks, 1);

    // A button that is switched off while pressed works again afterwards.
    DeviceInput::MoveTouch(1, On(button));
    Frame(2);
    button.Object().SetActive(false);
    DeviceInput::EndTouch(1);
    Frame(2);
    button.Object().SetActive(true);
    EXPECT_FALSE(button.IsPressed());
    Tap(On(button));
    EXPECT_EQ(clicks, 2);

    button.SetInteractable(false);
    Tap(On(button));
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(heard, 3);
}

TEST_F(ControlTest, ADoubleTapDoesNotClickAButtonThatHasJustChanged) {
    auto& place = Push().Add(OrvelSpacer::Create());
    std::string clicked;
    auto put = [&](const char* text) -> OrvelButton& { // replaces the button
        place.Clear();
        auto& button = place.Add(OrvelButton::Create(text));
        Frame(2);
        return button.AddCallback([&, text] { clicked += text; });
    };
    auto& first = put("a");
    Vec2 at = On(first);
    Tap(at);
    Tap(at); // a second tap on the same button clicks it again
    EXPECT_EQ(clicked, "aa");
    first.SetText("a", {}).AddCallback([&] { first.SetText("300"); });
    Tap(at);
    Tap(at); // the button now says "300", so this tap is ignored
    EXPECT_EQ(clicked, "aaa");

    Frame(30);
    Tap(at);
    TestScene.RunFrame(0.6); // the next screen takes long to appear
    put("b");
    Tap(at);
    EXPECT_EQ(clicked, "aaaa");
    Tap(at + Vec2{100, 0}); // a tap at another place clicks the new button
    EXPECT_EQ(clicked, "aaaab");
    put("c").TakeEveryTouch();
    Tap(at + Vec2{100, 0});
    EXPECT_EQ(clicked, "aaaabc");
    Frame(30);
    auto& news = put("d");
    Tap(at);
    EXPECT_EQ(clicked, "aaaabcd");

    for (int late : {0, 2}) {
        Frame(30);
        DeviceInput::MoveTouch(1, at);
        Frame(2);
        // The text changes while the finger is down, or just before it is lifted.
        news.SetText("300" + std::to_string(late));
        Frame(2 - late);
        DeviceInput::EndTouch(1);
        Frame(2);
        EXPECT_EQ(clicked, "aaaabcd");
    }
}

TEST_F(ControlTest, EscapeOrATapOnTheCloseButtonClosesOnlyTheTopView) {
    auto make = [&]() -> OrvelButton& {
        auto& button = Push().Add(OrvelButton::Create("close"));
        button.SetClickTriggerOnEscape();
        button.AddCallback([&] { Canvas.Pop(); });
        return button;
    };
    make();
    auto& top = make();
    Frame(2);
    Weak<OrvelButton> handle = top;
    Tap(On(top));
    EXPECT_FALSE(handle);
    EXPECT_EQ(Canvas.Stack().GetDepth(), 1);
    make();
    Frame(2);
    Press(KeyCode::Escape);
    EXPECT_EQ(Canvas.Stack().GetDepth(), 1);
    Press(KeyCode::Escape);
    EXPECT_EQ(Canvas.Stack().GetDepth(), 0);
}

TEST_F(ControlTest, AListFollowsTheFingerThenCoastsAndSpringsBack) {
    auto& list = Push().Add(OrvelViewport::Create()).Add(OrvelScroller::Create(OrvelDirection::Vertical, 4));
    std::vector<OrvelButton*> rows;
    int clicks = 0;
    for (int i = 0; i < 10; ++i) rows.push_back(&list.Add(OrvelButton::Create("row")).AddCallback([&] { ++clicks; }));
    Frame(2);
    Tap(On(*rows[1]));
    EXPECT_EQ(clicks, 1);

    Vec2 at{480, 300};
    DeviceInput::MoveTouch(1, at);
    Frame(2);
    for (int i = 0; i < 10; ++i) {
        DeviceInput::MoveTouch(1, at += {0, 20});
        Frame();
    }
    float dragged = list.ScrollRatio();
    EXPECT_NEAR(dragged, 200 / 640.0 / 1.5, 0.03); // the list is 2.5 screens long, so it scrolls by 1.5
    DeviceInput::EndTouch(1);
    Frame(60);
    EXPECT_GT(list.ScrollRatio(), dragged + 0.02f);
    EXPECT_EQ(clicks, 1); // a drag doesn't click

    list.ScrollTo(*rows[9], OrvelScrollerScrollBehavior::Last);
    Frame();
    EXPECT_NEAR(list.ScrollRatio(), 1, 1e-3);
    list.ScrollToOverTime(*rows[4], OrvelScrollerScrollBehavior::Middle, 0.2f);
    Frame(20);
    EXPECT_NEAR(list.ScrollRatio(), (4.5f - 2) / 6, 1e-3);
    // The new entry hasn't been laid out yet.
    list.ScrollTo(list.Add(OrvelSpacer::Create()), OrvelScrollerScrollBehavior::Last);
    Frame(2);
    EXPECT_NEAR(list.ScrollRatio(), 1, 1e-3);

    at = {480, 100};
    DeviceInput::MoveTouch(1, at);
    for (int i = 0; i < 30; ++i) {
        DeviceInput::MoveTouch(1, at += {0, 60});
        Frame();
    }
    EXPECT_GT(list.ScrollRatio(), 1.05f);
    DeviceInput::EndTouch(1);
    list.Add(OrvelSpacer::Create()); // moves the list's end further on
    Frame(90);
    EXPECT_NEAR(list.ScrollRatio(), 1, 0.01);
    EXPECT_EQ(rows[0]->GetMaskId(), 2);
}

TEST_F(ControlTest, AListCoastsEquallyFarAtAnyFrameRate) {
    auto& list = Push().Add(OrvelViewport::Create()).Add(OrvelScroller::Create(OrvelDirection::Vertical, 4));
    for (int i = 0; i < 40; ++i) list.Add(OrvelButton::Create("row"));
    Frame(2);
    auto thrown = [&](int framesPerSecond) {
        double step = 1.0 / framesPerSecond;
        list.ScrollToRatio(0, 0);
        Vec2 at{480, 100};
        DeviceInput::MoveTouch(1, at);
        Frame(1, step);
        for (int i = 0; i < framesPerSecond / 10; ++i) {
            DeviceInput::MoveTouch(1, at += {0, 1800 * float(step)});
            Frame(1, step);
        }
        DeviceInput::EndTouch(1);
        Frame(3 * framesPerSecond, step);
        return list.ScrollRatio();
    };
    float usual = thrown(60);
    EXPECT_NEAR(thrown(20), usual, usual / 5);
}

TEST_F(ControlTest, StoppingOrHoldingAListClicksNoEntry) {
    auto& list = Push().Add(OrvelViewport::Create()).Add(OrvelScroller::Create(OrvelDirection::Vertical, 4));
    int clicks = 0;
    for (int i = 0; i < 40; ++i) list.Add(OrvelButton::Create("row")).AddCallback([&] { ++clicks; });
    Frame(2);
    Vec2 at;
    auto drag = [&] {
        DeviceInput::MoveTouch(1, at = {480, 100});
        for (int i = 0; i < 10; ++i) {
            Frame();
            DeviceInput::MoveTouch(1, at += {0, 30});
        }
        Frame();
    };

    drag();
    DeviceInput::EndTouch(1);
    Frame(10);
    Tap({480, 300});
    EXPECT_EQ(clicks, 0);
    float stopped = list.ScrollRatio();
    Frame(30);
    EXPECT_EQ(list.ScrollRatio(), stopped);
    Tap({480, 300});
    EXPECT_EQ(clicks, 1);

    drag();
    float held = list.ScrollRatio();
    for (int i = 0; i < 30; ++i) { // a resting finger still moves a little
        DeviceInput::MoveTouch(1, at + Vec2{0, i % 2 ? 0.3f : 0});
        Frame();
    }
    DeviceInput::EndTouch(1);
    Frame(60);
    EXPECT_NEAR(list.ScrollRatio(), held, 0.001f);
    Tap({480, 300});
    EXPECT_EQ(clicks, 2);

    for (int later = 1; later < 15; ++later) { // taps don't click while the list is past its end
        list.ScrollToRatio(1, 0);
        drag();
        DeviceInput::EndTouch(1);
        Frame(later);
        Tap({480, 300});
        Frame(30);
    }
    EXPECT_EQ(clicks, 2);
    list.ScrollToRatio(1, 0);
    drag();
    DeviceInput::EndTouch(1);
    Frame(30); // by now, the list is almost back at its end, so taps click again
    Tap({480, 300});
    EXPECT_EQ(clicks, 3);

    list.ScrollToRatio(0.5f, 0);
    list.ScrollToRatio(1, 0.25f);
    Frame(5); // the list is still scrolling by itself
    Tap({480, 300});
    EXPECT_EQ(clicks, 3);
}

TEST_F(ControlTest, AListKeepsMovingWhenTheFingerIsLifted) {
    auto& list = Push().Add(OrvelViewport::Create()).Add(OrvelScroller::Create(OrvelDirection::Vertical, 4));
    for (int i = 0; i < 40; ++i) list.Add(OrvelButton::Create("row"));
    Frame(2);
    for (int i = 0; i < 20; ++i) {
        i < 10 ? DeviceInput::MoveTouch(1, {480, 100 + 30 * float(i)}) : DeviceInput::EndTouch(1);
        float before = list.ScrollRatio();
        Frame();
        if (i > 2) EXPECT_GT(list.ScrollRatio(), before) << "The list has stopped in frame " << i;
    }
}

TEST_F(ControlTest, QuickTapsOnDifferentListEntriesAllCount) {
    auto& list = Push().Add(OrvelViewport::Create()).Add(OrvelScroller::Create(OrvelDirection::Vertical, 4));
    std::vector<OrvelButton*> rows;
    int clicks = 0;
    for (int i = 0; i < 4; ++i) rows.push_back(&list.Add(OrvelButton::Create("row")).AddCallback([&] { ++clicks; }));
    Frame(2);
    for (OrvelButton* row : rows) {
        DeviceInput::MoveTouch(1, On(*row));
        Frame(2);
        DeviceInput::EndTouch(1);
    }
    Frame(3);
    EXPECT_EQ(clicks, 4);
}

TEST_F(ControlTest, AVeryShortSwipeScrollsWithoutClicking) {
    auto& list = Push().Add(OrvelViewport::Create()).Add(OrvelScroller::Create(OrvelDirection::Vertical, 4));
    int clicks = 0;
    for (int i = 0; i < 40; ++i) list.Add(OrvelButton::Create("row")).AddCallback([&] { ++clicks; });
    Frame(2);
    for (int frames : {0, 1}) {
        float before = list.ScrollRatio();
        DeviceInput::MoveTouch(1, {480, 100});
        Frame(frames);
        DeviceInput::MoveTouch(1, {480, 400});
        DeviceInput::EndTouch(1);
        Frame(60);
        EXPECT_GT(list.ScrollRatio(), before);
        EXPECT_EQ(clicks, 0);
    }
    list.ScrollToRatio(0, 0);
    DeviceInput::MoveTouch(1, {480, 600});
    DeviceInput::MoveTouch(1, {480, 300});
    DeviceInput::EndTouch(1);
    for (int i = 0; i < 60; ++i) {
        Frame();
        EXPECT_GT(list.ScrollRatio(), -4 / 36.f) << "The list has scrolled out of view";
    }
}

TEST_F(ControlTest, TheMouseWheelScrollsTheListUnderThePointer) {
    auto& row = Push().Add(OrvelLayout::Create(OrvelDirection::Horizontal));
    std::vector<OrvelScroller*> lists;
    for (auto direction : {OrvelDirection::Vertical, OrvelDirection::Horizontal}) {
        auto& list = *lists.emplace_back(&row.Add(OrvelScroller::Create(direction, 1)));
        for (int i = 0; i < 5; ++i) list.Add(OrvelButton::Create("row"));
    }
    Frame(2);
    auto turn = [&](OrvelScroller& list, float steps) {
        DeviceInput::MoveMouse(On(list));
        DeviceInput::TurnWheel(steps);
        Frame(120);
        return list.ScrollRatio();
    };
    for (OrvelScroller* list : lists) {
        float down = turn(*list, -3);
        EXPECT_GT(down, 0.05f);
        EXPECT_NEAR(turn(*list, -3), 2 * down, 0.01f);
        EXPECT_NEAR(turn(*list, 9), 0, 0.001f);
    }
}

TEST_F(ControlTest, ATextFieldHandlesTypingErasingAndSubmitting) {
    auto& column = Push().Add(OrvelLayout::Create(OrvelDirection::Vertical));
    auto& field = column.Add(OrvelTextField::Create("your name"));
    auto& other = column.Add(OrvelButton::Create("x"));
    std::string submitted;
    field.SetMaxChars(4);
    field.OnTextInputSubmit.Join(field, [&](const std::string& text) { submitted = text; });
    Frame(2);
    Tap(On(field));
    EXPECT_EQ(field.GetText(), "your name"); // the default text stays, so that the player can edit it
    field.ClearText();
    Press(KeyCode::A, "Ä");
    Press(KeyCode::D, "b水");
    EXPECT_EQ(field.GetText(), "Äb");
    DeviceInput::PressKey(KeyCode::Backspace, true);
    Frame();
    EXPECT_EQ(field.GetText(), "Ä");
    Frame(25);
    DeviceInput::PressKey(KeyCode::Backspace, false);
    EXPECT_EQ(field.GetText(), "");
    Frame();
    DeviceInput::PressKey(KeyCode::A, true);
    for (const char* typed : {"a", "b", "", "cd"}) { // a held key repeats
        DeviceInput::Type(typed);
        Frame();
    }
    DeviceInput::PressKey(KeyCode::A, false);
    Press(KeyCode::D, "e"); // ignored, as the field is full
    Press(KeyCode::Return);
    EXPECT_EQ(submitted, "abcd");
    EXPECT_FALSE(field.IsEditing());

    field.ClearText();
    Tap(On(field));
    EXPECT_TRUE(field.IsEditing());
    Tap(On(other));
    EXPECT_FALSE(field.IsEditing());
    EXPECT_EQ(field.GetText(), "your name");
}

TEST_F(ControlTest, EscapeEndsTheTypingBeforeItClosesAnything) {
    auto& column = Push().Add(OrvelLayout::Create(OrvelDirection::Vertical));
    int closed = 0;
    column.Add(OrvelButton::Create("x")).SetClickTriggerOnEscape().AddCallback([&] { ++closed; });
    auto& field = column.Add(OrvelTextField::Create(""));
    Frame(2);
    Tap(On(field));
    Press(KeyCode::A, "a");
    Press(KeyCode::Escape);
    EXPECT_FALSE(field.IsEditing());
    EXPECT_EQ(closed, 0);
    Press(KeyCode::Escape);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(field.GetText(), "a");
}

struct FakeKeyboard : ScreenKeyboard {
    void Open(const std::string& text, Kind, bool) override { Shown = text, IsOpen = true, State = Status::Visible; }
    void Close() override { IsOpen = false; }
    bool IsVisible() const override { return IsOpen; }
    Status GetStatus() const override { return State; }
    const std::string& Text() const override { return Shown; }
    void SetText(const std::string& text) override { Shown = text; }
    std::string Shown;
    bool IsOpen = false;
    Status State = Status::Visible;
};

TEST_F(ControlTest, TheScreenKeyboardAndItsFieldStayInSync) {
    FakeKeyboard keyboard;
    ScreenKeyboard::Device = &keyboard;
    auto& field = Push().Add(OrvelTextField::Create(""));
    field.SetMaxChars(8).ForceLowercase().SetPasswordMode();
    Frame(2);
    Tap(On(field));
    keyboard.Shown = "GeHeIm🐟niss";
    Frame(2);
    EXPECT_EQ(field.GetText(), "geheim🐟"); // passwords may contain characters that the font lacks
    EXPECT_EQ(keyboard.Shown, "geheim🐟");
    EXPECT_EQ(field.Label().GetText(), "********");
    keyboard.State = ScreenKeyboard::Status::Done;
    Frame();
    EXPECT_FALSE(field.IsEditing() || keyboard.IsOpen);
    ScreenKeyboard::Device = nullptr;
}

TEST_F(ControlTest, TypingOrErasingALetterReplacesTheWholeSuggestedText) {
    FakeKeyboard keyboard;
    ScreenKeyboard::Device = &keyboard;
    auto& field = Push().Add(OrvelTextField::Create(""));
    field.Suggest("QuietCod");
    Frame(2);
    Tap(On(field));
    for (const char* text : {"A", "Al"}) {
        keyboard.Shown += std::string_view(text).back();
        Frame();
        EXPECT_EQ(field.GetText(), text);
        EXPECT_EQ(keyboard.Shown, text);
    }
    keyboard.Shown = "";
    Frame();
    keyboard.State = ScreenKeyboard::Status::Done;
    Frame();
    EXPECT_EQ(field.GetText(), "QuietCod"); // the suggestion is back
    Tap(On(field));
    keyboard.Shown.pop_back();
    Frame();
    EXPECT_EQ(field.GetText() + keyboard.Shown, ""); // erasing one letter erases the whole suggestion
    field.CloseKeyboard();
    ScreenKeyboard::Device = nullptr;
    field.Suggest("QuietCod");
    Press(KeyCode::Backspace);
    EXPECT_EQ(field.GetText(), "");
}

TEST_F(ControlTest, ATabShowsItsPanel) {
    auto& column = Push().Add(OrvelLayout::Create(OrvelDirection::Vertical));
    auto& slider = column.Add(OrvelSlider::Create(OrvelDirection::Horizontal, 0.5f));
    float told = -1;
    slider.OnSliderRatioChanged.Join(slider, [&](float ratio) { told = ratio; });
    auto& tabs = column.Add(OrvelTabber::Create(OrvelSettings::DefaultStyle(), Fixed(3)));
    auto& first = OrvelSpacer::Create();
    auto& second = OrvelSpacer::Create();
    tabs.AddTab("a", OrvelButton::Create("a"), &first);
    auto& button = OrvelButton::Create("b");
    tabs.AddTab("b", button, &second);
    Frame(2);
    EXPECT_TRUE(first.IsVisible() && !second.IsVisible());
    Tap(On(button));
    EXPECT_TRUE(!first.IsVisible() && second.IsVisible() && button.IsSelected());
    tabs.SelectTab("c");
    EXPECT_TRUE(Log.Has("unknown tabID: c"));

    DeviceInput::MoveTouch(1, On(slider));
    Frame(2);
    DeviceInput::MoveTouch(1, {2000, On(slider).Y});
    Frame();
    EXPECT_EQ(told, 1);
    DeviceInput::EndTouch(1);
    Frame();
    slider.SetRatio(NAN);
    slider.AnimateTo(0, 0.5f);
    Frame(40);
    EXPECT_EQ(slider.Ratio(), 0);
}

TEST_F(ControlTest, AFadedOutLabelStaysInvisibleWhenItsTextChanges) {
    auto& column = Push().Add(OrvelLayout::Create(OrvelDirection::Vertical));
    auto& label = column.Add(OrvelLabel::Create("x"));
    auto& panel = column.Add(OrvelSpacer::Create(OrvelSettings::PanelStyle()));
    Frame(2);
    DOFade(label, 0, 0.1f);
    DOBounce(panel, 1, 0.1f, 1);
    float home = panel.Object().Position().Y;
    Frame(8);
    EXPECT_GT(panel.Object().Position().Y, home);
    Frame(20);
    EXPECT_EQ(panel.Object().Position().Y, home);
    label.SetText("y"); // the new layout must not make the faded label visible again
    Frame(2);
    EXPECT_EQ(label.GetTextRenderer()->GetTextMesh().Settings().Face.A, 0);

    auto& own = OrvelQuadRenderer::Create(BLACK);
    label.SetBackground(&own); // set directly, so styles must not remove it
    label.SetInteractable(false);
    column.Object().SetActive(false);
    label.SetText("z"); // the text changes while the label is switched off
    Frame(2);
    column.Object().SetActive(true);
    Frame(2);
    EXPECT_EQ(label.GetBackground(), &own);
    EXPECT_EQ(label.GetTextRenderer()->GetTextMesh().Text(), "z");
}

struct FrenchSystem : IOrvelSystem {
    StringDatabase Strings;
    class LocalizationManager Texts{&Strings};
    Event<> Resized;
    Event<>& ScreenSizeChangedEvent() override { return Resized; }
    class LocalizationManager* LocalizationManager() override { return &Texts; }
};

TEST_F(ControlTest, LabelsAreTranslatedButPlayerNamesInThemAreNot) {
    FrenchSystem system;
    system.Strings.Add({.Key = "txt_fish", .English = "{0} fish", .French = "{0} poissons"});
    system.Texts.SetLanguage(Language::English);
    auto& canvas = NewChild<OrvelCanvas>(TestScene.Root()).Setup(&system);
    auto& view = OrvelView::Create<OrvelView>(canvas);
    auto& label = view.Add(OrvelLabel::Create("txt_fish", {3}));
    canvas.Push(view);
    Frame(2);
    EXPECT_EQ(label.GetTextRenderer()->GetTextMesh().Text(), "3 fish");
    system.Texts.SetLanguage(Language::French);
    Frame();
    EXPECT_EQ(label.GetTextRenderer()->GetTextMesh().Text(), "3 poissons");

    auto shown = [&] {
        Frame();
        std::string text;
        const TextMesh& mesh = label.GetTextRenderer()->GetTextMesh();
        for (const TextPiece& piece : ParseText(mesh.Text(), mesh.Settings().RichText))
            AppendCharacter(text, piece.Character);
        return text;
    };
    for (const char* name : {"txt_fish", "<b>x</b> {0}"}) { // players may choose such names
        label.SetText(Typed{name});
        EXPECT_EQ(shown(), name);
        label.SetText("txt_fish", {Typed{name}});
        EXPECT_EQ(shown(), name + std::string(" poissons"));
        label.SetText("<b>{0}</b>", {system.Texts.GetString("txt_fish", {Typed{name}})});
        EXPECT_EQ(shown(), name + std::string(" poissons"));
    }
    label.SetText("Öl <b>{x}");
    label.ForceUpdateVisual();
    EXPECT_GT(label.GetTextBounds().Size().X, 1);
    canvas.Pop();
    Frame();
    system.Texts.SetLanguage(Language::English); // must not reach the destroyed label
}

TEST_F(ControlTest, HidingAWidgetHidesAllItsParts) {
    auto& view = Push();
    // The list is two pages long, so it has a scroll indicator.
    auto& list = view.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
    list.Add(OrvelLabel::Create("text"));
    list.Add(OrvelSpacer::Create());
    view.Add(OrvelIcon::Create(OrvelSettings::IconRedX));
    view.Add(OrvelPrefab::Create(OrvelSettings::IconRedX));
    view.Add(OrvelSlider::Create(OrvelDirection::Horizontal, 0.5f));
    view.Add(OrvelViewport::Create());
    Frame(2);
    for (OrvelWidget* widget : view.GetChilds()) {
        auto drawn = [&](auto counts) {
            int count = 0;
            widget->Object().ForEachBelow<Renderer>([&](Renderer& each) { count += counts(each); });
            return count;
        };
        auto isVisible = [](Renderer& each) { return each.IsVisible(); };
        auto isLifted = [](Renderer& each) { return each.Object().Layer() == int(OrvelSettings::UILayer::Tutorial); };
        int all = drawn([](Renderer&) { return true; });
        EXPECT_GT(all, 0);
        EXPECT_EQ(drawn(isVisible), all);
        widget->SetVisible(false).SetLayer(int(OrvelSettings::UILayer::Tutorial));
        Frame(2);
        EXPECT_EQ(drawn(isVisible), 0);
        EXPECT_EQ(drawn(isLifted), all);
        widget->SetVisible(true);
        Frame(2);
        EXPECT_EQ(drawn(isVisible), all);
    }
}

TEST_F(ControlTest, APhotosMemoryIsReleasedWhenTheNextPhotoIsShown) {
    std::weak_ptr<Texture> photos[2];
    for (auto& photo : photos) {
        auto material = std::make_shared<Material>("Quillfen/SpriteNoAlpha");
        material->SetMainTexture(Texture::Create("photo", 1, 1, std::vector<uint8_t>(4)));
        photo = material->MainTexture();
        auto& viewport = Push().Add(OrvelViewport::Create());
        viewport.Add(OrvelIcon::Create(OrvelQuadRenderer::Create(std::move(material))));
        Frame(2);
        EXPECT_FALSE(photo.expired());
        Canvas.Pop();
        Frame(2);
    }
    EXPECT_TRUE(photos[0].expired());
}

TEST_F(ControlTest, InactiveSpritesOfAPrefabAppearWhenActivated) {
    SceneObject& figure = TestScene.Root().NewChild("Figure");
    SceneObject& sad = figure.NewChild("Sad");
    auto& face = sad.Add<SpriteRenderer>().Setup(nullptr);
    sad.SetActive(false);
    Push().Add(OrvelPrefab::Create(figure));
    Frame(2);
    sad.SetActive(true);
    Frame();
    EXPECT_TRUE(face.IsVisible());
}
}
}
