// Containers whose children all get equal cells.
#pragma once

#include "ui/orvel_layout.h"

namespace tidewake {

// A fixed number of equal cells, row by row from the top left.
class OrvelGrid : public OrvelWidget {
public:
    static constexpr const char* TYPE_NAME = "Quillfen.Orvel.OrvelGrid";
    static OrvelGrid& Create(int cols, int rows);
    static OrvelGrid& Create(StyleRef style, int cols, int rows);
    OrvelGrid& Setup(int cols, int rows);

    bool IsFull() const { return !GetChilds().empty() && int(GetChilds().size()) >= NbRows * NbCols; }
    bool IsEmpty() const { return GetChilds().empty(); }

    int NbRows = 1, NbCols = 1;

protected:
    void AddChild(OrvelWidget& child) override; // ignores the child and logs a warning if the grid is full
    void LayoutChildsImpl() override;
};

// Rows (or columns) of a fixed thickness. The grid adds a row when the last one is full, and grows with its rows.
class OrvelDynamicGrid : public OrvelWidget {
public:
    static constexpr const char* TYPE_NAME = "Quillfen.Orvel.OrvelDynamicGrid";
    static OrvelDynamicGrid& Create(OrvelDirection direction, int itemsPerSection, float sectionFixedSize);
    static OrvelDynamicGrid& Create(StyleRef style, OrvelDirection direction, int itemsPerSection,
                                    float sectionFixedSize);
    OrvelDynamicGrid& Setup(OrvelDirection direction, int itemsPerSection, float sectionFixedSize);

    bool IsLastSectionFull() const;
    bool IsEmpty() const { return GetChilds().empty(); }
    void SetContentAlignment(OrvelAlign align);
    void SetItemsPerSectionCount(int count);
    void SetSectionFixedSize(float size);
    OrvelWidget& Remove(OrvelWidget& child) override;

protected:
    void InsertChild(int index, OrvelWidget& child) override;
    void LayoutChildsImpl() override;

private:
    void SetSections(int sections);

    OrvelDirection _direction = OrvelDirection::Vertical;
    int _sections = 1, _itemsPerSection = 1;
    float _sectionFixedSize = 1; // layout units
    OrvelAlign _contentAlignment = OrvelAlign::Center;
};

}
