// Tests how widgets are laid out and how views are stacked.

#include "tests/ui/ui_test.h"
#include "ui/orvel_grid.h"

namespace tidewake {
namespace {

using enum OrvelDirection;

// Returns "x y width height" of a widget's zone, in hundredths of a world unit.
std::string At(const OrvelWidget& widget) {
    const Rect& zone = widget.Zone();
    std::string text;
    for (float number : {zone.X, zone.Y, zone.Width, zone.Height})
        text += std::to_string(std::lround(number * 100)) + " ";
    text.pop_back();
    return text;
}

TEST_F(UiTest, RowsAndColumnsDivideTheirLengthAmongTheirChildren) {
    auto& view = Push();
    auto& column = view.Add(OrvelLayout::Create(Vertical)); // 48 x 32 world units around the origin
    auto& first = column.Add(OrvelSpacer::Create(Fixed(4.5f)));
    auto& row = column.Add(OrvelLayout::Create(Horizontal));
    auto& last = column.Add(OrvelSpacer::Create(2));
    auto& square = row.Add(OrvelSpacer::Create());
    auto& rest = row.Add(OrvelSpacer::Create());
    square.SetConstraint(OrvelConstraint::Square);
    Frame();
    EXPECT_EQ(At(first), "-2400 1300 4800 300");
    EXPECT_EQ(At(row), "-2400 333 4800 967");
    EXPECT_EQ(At(last), "-2400 -1600 4800 1933");
    EXPECT_EQ(At(square), "-2400 -483 967 967");
    EXPECT_EQ(At(rest), "-1433 -483 3833 967");

    first.SetVisible(false); // a hidden widget still takes up its space
    last.SetMargin(OrvelSpacingInfo(Fixed(0), Fixed(3), Fluid(0.25f), Fixed(0)));
    Frame();
    EXPECT_EQ(At(row), "-2400 333 4800 967");
    EXPECT_EQ(At(last), "-1200 -1400 3600 1733");

    // A column leaves its top padding below the last child, not above the first one.
    column.SetPadding(OrvelSpacingInfo(Fixed(3), Fixed(0), Fixed(0), Fixed(0)));
    Frame();
    EXPECT_EQ(At(first), "-2400 1300 4800 300");

    first.SetSize(Fixed(60));
    Frame();
    EXPECT_EQ(At(row).substr(At(row).rfind(' ')), " 0");
    EXPECT_TRUE(
        Log.Has("Layout is not big enough to support all of the widgets! Fixed widgets are too large: zone height "
                "= 30, while children are 40"));
}

TEST_F(UiTest, ASquareWidgetIsPlacedInItsSlotAccordingToItsAlignment) {
    struct Case {
        Rect Slot;
        OrvelAlign Align;
        const char* Zone;
    };
    for (const Case& c : {Case{{0, 0, 10, 4}, OrvelAlign::Center, "300 0 400 400"},
                          {{0, 0, 10, 4}, OrvelAlign::None, "0 0 400 400"},
                          {{0, 0, 10, 4}, OrvelAlign::BottomRight, "600 0 400 400"},
                          {{0, 0, 4, 10}, OrvelAlign::Top, "0 600 400 400"},
                          {{0, 0, 4, 10}, OrvelAlign::Left, "0 300 400 400"}}) {
        auto& widget = OrvelSpacer::Create();
        widget.SetConstraint(OrvelConstraint::Square);
        widget.SetAlignment(c.Align);
        widget.Layout(c.Slot);
        EXPECT_EQ(At(widget), c.Zone);
    }
}

TEST_F(UiTest, DynamicGridsGrowAndShrinkByWholeRows) {
    auto& view = Push();
    auto& column = view.Add(OrvelLayout::Create(Vertical));
    auto& grid = column.Add(OrvelDynamicGrid::Create(Vertical, 3, 6));
    column.Add(OrvelSpacer::Create());
    std::vector<OrvelSpacer*> cells;
    for (int i = 0; i < 4; ++i) cells.push_back(&grid.Add(OrvelSpacer::Create()));
    Frame();
    EXPECT_EQ(At(grid), "-2400 800 4800 800");
    EXPECT_EQ(At(*cells[1]), "-800 0 1600 400");
    EXPECT_EQ(At(*cells[3]), "-800 -400 1600 400"); // alone in the middle of its row
    grid.SetContentAlignment(OrvelAlign::Left);
    Frame();
    EXPECT_EQ(At(*cells[3]), "-2400 -400 1600 400");
    cells[3]->OrvelWidget::Destroy();
    Frame();
    EXPECT_EQ(At(grid), "-2400 1200 4800 400");

    auto& fixed = OrvelGrid::Create(2, 1);
    for (int i = 0; i < 3; ++i) fixed.Add(OrvelSpacer::Create());
    EXPECT_EQ(fixed.GetChilds().size(), 2u);
    EXPECT_TRUE(Log.Has("It contains 2 children out of 2"));
}

class Counting : public OrvelWidget {
public:
    int Layouts = 0;

protected:
    void LayoutChildsImpl() override {
        ++Layouts;
        OrvelWidget::LayoutChildsImpl();
    }
};

TEST_F(UiTest, WidgetsAreLaidOutOncePerFrameAndOnlyAfterAChange) {
    auto& view = Push();
    auto& outer = view.Add(NewChild<Counting>(TestScene.Root()));
    auto& inner = outer.Add(NewChild<Counting>(TestScene.Root()));
    Frame(2);
    outer.Layouts = inner.Layouts = 0;
    inner.SetPadding(Fixed(1));
    outer.SetPadding(Fixed(1));
    view.SetPadding(Fixed(1));
    Frame();
    EXPECT_EQ(outer.Layouts, 1);
    EXPECT_EQ(inner.Layouts, 1);
    outer.SetPadding(Fixed(1)); // equal values cause no new layout
    inner.SetSize(Fluid(1));
    Frame();
    EXPECT_EQ(outer.Layouts + inner.Layouts, 2);
}

TEST_F(UiTest, WidgetsLeaveTheirParentWhenAddedToAnotherOrDestroyed) {
    auto& view = Push();
    auto& left = view.Add(OrvelSpacer::Create());
    auto& right = view.Add(OrvelSpacer::Create());
    auto& child = left.Add(OrvelSpacer::Create(Fixed(3)));
    EXPECT_FLOAT_EQ(child.Size()->Value(), 2);
    left.Add(child);
    EXPECT_TRUE(Log.Has("Specified widget is already a child."));
    right.Insert(7, child);
    EXPECT_TRUE(Log.Has("Inserting child at invalid index: 7"));
    EXPECT_TRUE(left.GetChilds().empty());
    right.Remove(child);
    EXPECT_FLOAT_EQ(child.Size()->Value(), 3);
    right.Add(child);
    child.Object().Destroy(); // destroys the object without calling Destroy() on the widget
    Frame();
    EXPECT_TRUE(right.GetChilds().empty());
}

class Noting : public OrvelView {
public:
    void OnFocus() override {
        Note("focus");
        OrvelView::OnFocus();
    }
    void OnBlur() override {
        Note("blur");
        OrvelView::OnBlur();
    }
    void OnPush() override {
        Note("push");
        OrvelView::OnPush();
    }
    void OnPop() override {
        Note("pop");
        OrvelView::OnPop();
    }
    void Note(const char* what) { *Notes += Object().Name() + " " + what + ", "; }
    std::string* Notes = nullptr;
};

TEST_F(UiTest, ViewsGainAndLoseFocusAsTheStackChanges) {
    std::string notes;
    auto push = [&](const char* name) -> Noting& {
        auto& view = OrvelView::Create<Noting>(Canvas);
        view.Object().SetName(name);
        view.Notes = &notes;
        Canvas.Push(view);
        return view;
    };
    EXPECT_FALSE(Canvas.Camera().Camera().Object().IsActive());
    push("a");
    auto& b = push("b");
    auto& c = push("c");
    EXPECT_EQ(notes, "a push, a focus, a blur, b push, b focus, b blur, c push, c focus, ");
    notes.clear();
    Canvas.Close(b); // b isn't on top, so the focus stays
    auto& d = push("d");
    EXPECT_EQ(notes, "b pop, c blur, d push, d focus, ");
    EXPECT_EQ(d.GetZOffset(), c.GetZOffset() - 10);
    notes.clear();
    Canvas.Pop();
    EXPECT_EQ(notes, "d blur, d pop, c focus, ");
    notes.clear();
    c.Object().Destroy(); // destroys the view's object without telling the canvas
    Frame();
    EXPECT_EQ(notes, "c blur, c pop, a focus, ");
    Canvas.Pop();
    Canvas.Pop();
    EXPECT_FALSE(Canvas.Camera().Camera().Object().IsActive());
    Frame();

    Screen::Width = 1920;
    Screen::Height = 1080;
    auto& wide = push("wide");
    Canvas.OnScreenSizeChanged();
    Frame(2);
    EXPECT_EQ(At(wide), "-2844 -1600 5689 3200");
}

TEST(MaskIdTest, AReleasedMaskIdIsReused) {
    LogCapture log;
    OrvelMaskIdAllocator ids;
    EXPECT_EQ(ids.ReserveMaskId() + ids.ReserveMaskId() * 10 + ids.ReserveMaskId() * 100, 642);
    ids.ReleaseMaskId(5);
    ids.ReleaseMaskId(4);
    EXPECT_EQ(ids.ReserveMaskId(), 4);
    for (int i = 0; i < 61; ++i) ids.ReserveMaskId();
    EXPECT_EQ(ids.ReserveMaskId(), 1);
}
}
}
