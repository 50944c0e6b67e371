#include "ui/orvel_layout.h"

#include "engine/log.h"
#include "ui/orvel_align.h"
#include "ui/orvel_settings.h"

#include <cstdio>

namespace tidewake {

static std::string Text(float number) {
    char text[32];
    std::snprintf(text, sizeof text, "%g", double(number));
    return text;
}

OrvelSpacer& OrvelSpacer::Create(float mass) { return Create(OrvelSettings::DefaultStyle(), Fluid(mass)); }
OrvelSpacer& OrvelSpacer::Create(SizeRef size) { return Create(OrvelSettings::DefaultStyle(), std::move(size)); }
OrvelSpacer& OrvelSpacer::Create(StyleRef style, float mass) { return Create(std::move(style), Fluid(mass)); }
OrvelSpacer& OrvelSpacer::Create(StyleRef style, SizeRef size) {
    auto& spacer = OrvelUtil::Create<OrvelSpacer>(std::move(style));
    spacer.Object().SetName("Spacer");
    spacer.SetSize(std::move(size));
    return spacer;
}

OrvelSpacer& OrvelUtil::CreatePanel() { return OrvelSpacer::Create(OrvelSettings::PanelStyle(), 1); }
OrvelSpacer& OrvelUtil::CreatePanelInsert() { return OrvelSpacer::Create(OrvelSettings::PanelInsertStyle(), 1); }

OrvelLayout& OrvelLayout::Create(OrvelDirection flow) { return Create(OrvelSettings::DefaultStyle(), flow); }
OrvelLayout& OrvelLayout::Create(StyleRef style, OrvelDirection flow) {
    auto& layout = OrvelUtil::Create<OrvelLayout>(std::move(style));
    layout.Object().SetName("Layout");
    layout.SetFlow(flow);
    return layout;
}

void OrvelLayout::LayoutChildsImpl() {
    for (OrvelWidget* child : GetChilds()) child->ApplyStyle();
    const Rect& zone = ChildsZone();
    bool vertical = _flow == OrvelDirection::Vertical;
    float along = vertical ? zone.Height : zone.Width;
    float other = std::min(zone.Width, zone.Height);

    float fixed = 0, weights = 0;
    for (const OrvelWidget* child : GetChilds()) {
        const OrvelSize& size = *child->Size();
        bool square = child->GetConstraint() == OrvelConstraint::Square;
        if (size.IsFixed())
            fixed += size.Value();
        else if (square)
            fixed += other;
        else
            weights += size.Value();
    }
    if (_activeLayoutWarning && along > 0 && fixed > along + 1e-4f * std::max(1.f, along) && IsVisible())
        LogWarning(Object().Name() +
                   " is not big enough to support all of the widgets! Fixed widgets are too large: zone " +
                   (vertical ? "height" : "witdh") + " = " + Text(along) + ", while children are " + Text(fixed));
    float free = std::max(0.f, along - fixed);

    // A column starts at the negated lower edge: with unequal paddings it is mirrored.
    float at = vertical ? -zone.Y : zone.X;
    for (size_t i = 0; i < GetChilds().size(); ++i) {
        OrvelWidget& child = *GetChilds()[i];
        const OrvelSize& size = *child.Size();
        float length = size.IsFixed()                                     ? size.Value()
                       : child.GetConstraint() == OrvelConstraint::Square ? other
                       : weights > 0                                      ? free / weights * size.Value()
                                                                          : 0;
        if (vertical) {
            at -= length;
            child.Layout({zone.X, at, zone.Width, length});
        } else {
            child.Layout({at, zone.Y, length, zone.Height});
            at += length;
        }
    }
}

OrvelGrid& OrvelGrid::Create(int cols, int rows) { return Create(OrvelSettings::DefaultStyle(), cols, rows); }
OrvelGrid& OrvelGrid::Create(StyleRef style, int cols, int rows) {
    return OrvelUtil::Create<OrvelGrid>(std::move(style)).Setup(cols, rows);
}

OrvelGrid& OrvelGrid::Setup(int cols, int rows) {
    NbCols = std::max(1, cols);
    NbRows = std::max(1, rows);
    return *this;
}

void OrvelGrid::AddChild(OrvelWidget& child) {
    if (IsFull())
        return LogWarning("Trying to add element to full grid: ignoring new element. It contains " +
                          std::to_string(GetChilds().size()) + " children out of " + std::to_string(NbRows * NbCols));
    OrvelWidget::AddChild(child);
}

void OrvelGrid::LayoutChildsImpl() {
    const Rect& zone = ChildsZone();
    float cw = zone.Width / float(NbCols), ch = zone.Height / float(NbRows);
    for (size_t i = 0; i < GetChilds().size(); ++i) {
        auto column = float(int(i) % NbCols), row = float(int(i) / NbCols);
        GetChilds()[i]->Layout({cw * column - zone.Width / 2, zone.Height / 2 - ch * row - ch, cw, ch});
    }
}

OrvelDynamicGrid& OrvelDynamicGrid::Create(OrvelDirection direction, int itemsPerSection, float sectionFixedSize) {
    return Create(OrvelSettings::DefaultStyle(), direction, itemsPerSection, sectionFixedSize);
}
OrvelDynamicGrid& OrvelDynamicGrid::Create(StyleRef style, OrvelDirection direction, int itemsPerSection,
                                           float sectionFixedSize) {
    return OrvelUtil::Create<OrvelDynamicGrid>(std::move(style)).Setup(direction, itemsPerSection, sectionFixedSize);
}

OrvelDynamicGrid& OrvelDynamicGrid::Setup(OrvelDirection direction, int itemsPerSection, float sectionFixedSize) {
    _direction = direction;
    _sectionFixedSize = sectionFixedSize;
    _itemsPerSection = std::max(1, itemsPerSection);
    _contentAlignment = OrvelAlign::Center;
    SetSections(1);
    return *this;
}

void OrvelDynamicGrid::SetSections(int sections) {
    _sections = std::max(1, sections);
    SetSize(Fixed(_sectionFixedSize * float(_sections)));
}

bool OrvelDynamicGrid::IsLastSectionFull() const {
    return !IsEmpty() && int(GetChilds().size()) % _itemsPerSection == 0;
}

void OrvelDynamicGrid::InsertChild(int index, OrvelWidget& child) {
    if (IsLastSectionFull()) SetSections(_sections + 1);
    OrvelWidget::InsertChild(index, child);
}

OrvelWidget& OrvelDynamicGrid::Remove(OrvelWidget& child) {
    if (child.Parent() == this && (int(GetChilds().size()) - 1) % _itemsPerSection == 0) SetSections(_sections - 1);
    return OrvelWidget::Remove(child);
}

void OrvelDynamicGrid::SetContentAlignment(OrvelAlign align) {
    _contentAlignment = align;
    SetChildLayoutDirty();
}

void OrvelDynamicGrid::SetItemsPerSectionCount(int count) {
    count = std::max(1, count);
    if (count == _itemsPerSection) return;
    _itemsPerSection = count;
    _sections = std::max(1, (int(GetChilds().size()) + count - 1) / count);
    SetChildLayoutDirty();
}

void OrvelDynamicGrid::SetSectionFixedSize(float size) {
    if (size == _sectionFixedSize) return;
    _sectionFixedSize = size;
    SetSections(_sections);
}

void OrvelDynamicGrid::LayoutChildsImpl() {
    const Rect& zone = ChildsZone();
    bool rows = _direction == OrvelDirection::Vertical;
    auto count = int(GetChilds().size());
    // Along a section lie its items, across it the sections.
    float along = rows ? zone.Width : zone.Height, across = rows ? zone.Height : zone.Width;
    float item = along / float(_itemsPerSection), section = across / float(_sections);
    Vec2 side = SideOf(_contentAlignment);
    float toEnd = rows ? side.X : -side.Y; // -1: keeps to its start

    for (int i = 0; i < count; ++i) {
        int number = i / _itemsPerSection, place = i % _itemsPerSection;
        int items = number == _sections - 1 ? count - number * _itemsPerSection : _itemsPerSection;
        // A last section that is not full keeps to the middle, or to the side it is aligned to.
        float shift = (along - float(items) * item) / 2 * toEnd;
        float from = float(place) * item - float(items) * item / 2 + shift;
        if (rows)
            GetChilds()[size_t(i)]->Layout({from, zone.Height / 2 - float(number + 1) * section, item, section});
        else
            GetChilds()[size_t(i)]->Layout({float(number) * section - zone.Width / 2, -from - item, section, item});
    }
}

OrvelPivot& OrvelPivot::Create(Vec3 offset) { return Create(OrvelSettings::DefaultStyle(), offset); }
OrvelPivot& OrvelPivot::Create(StyleRef style, Vec3 offset) {
    auto& pivot = OrvelUtil::Create<OrvelPivot>(std::move(style));
    return pivot.Setup(pivot.Object().NewChild("Pivot"), offset);
}

OrvelPivot& OrvelPivot::Setup(SceneObject& pivot, Vec3 offset) {
    _pivot = &pivot;
    return SetOffset(offset);
}

OrvelPivot& OrvelPivot::SetOffset(Vec3 offset) {
    if (offset == _offset) return *this;
    _offset = offset;
    _pivot->SetPosition(offset); // nothing inside needs to be laid out again
    return *this;
}

void OrvelPivot::AddChild(OrvelWidget& child) {
    OrvelWidget::AddChild(child);
    child.Object().SetParent(*_pivot);
    child.Object().SetPosition({});
}

OrvelWidget& OrvelPivot::Replace(OrvelWidget& oldChild, OrvelWidget& newChild) {
    OrvelWidget::Replace(oldChild, newChild);
    newChild.Object().SetParent(*_pivot);
    newChild.Object().SetPosition({});
    return oldChild;
}

void OrvelPivot::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    _pivot->SetPosition(_offset);
}

}
