#include "ui/orvel_grid.h"

#include "engine/log.h"
#include "ui/orvel_align.h"
#include "ui/orvel_settings.h"

namespace tidewake {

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
    // A section is a row or a column. "Along" is the direction of its items, "across" that of the sections.
    float along = rows ? zone.Width : zone.Height, across = rows ? zone.Height : zone.Width;
    float item = along / float(_itemsPerSection), section = across / float(_sections);
    Vec2 side = SideOf(_contentAlignment);
    float toEnd = rows ? side.X : -side.Y; // -1 aligns items to the section's start, 1 to its end

    for (int i = 0; i < count; ++i) {
        int number = i / _itemsPerSection, place = i % _itemsPerSection;
        int items = number == _sections - 1 ? count - number * _itemsPerSection : _itemsPerSection;
        // If the last section is not full, its items are centred or aligned to one side.
        float shift = (along - float(items) * item) / 2 * toEnd;
        float from = float(place) * item - float(items) * item / 2 + shift;
        if (rows)
            GetChilds()[size_t(i)]->Layout({from, zone.Height / 2 - float(number + 1) * section, item, section});
        else
            GetChilds()[size_t(i)]->Layout({float(number) * section - zone.Width / 2, -from - item, section, item});
    }
}

}
