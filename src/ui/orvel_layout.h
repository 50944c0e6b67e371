// Containers that arrange their children instead of laying them on top of each other.
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

enum class OrvelDirection : uint8_t { Vertical, Horizontal };

// Takes up a slot; with a style that has a background it is a plain panel.
class OrvelSpacer : public OrvelWidget {
public:
    static OrvelSpacer& Create(float mass = 1);
    static OrvelSpacer& Create(SizeRef size);
    static OrvelSpacer& Create(StyleRef style, SizeRef size);
    static OrvelSpacer& Create(StyleRef style, float mass = 1);
};

// A row or a column: Fixed sizes first, Fluid weights share the rest.
class OrvelLayout : public OrvelWidget {
public:
    static OrvelLayout& Create(OrvelDirection flow);
    static OrvelLayout& Create(StyleRef style, OrvelDirection flow);
    void SetFlow(OrvelDirection flow) { _flow = flow; }

    bool _activeLayoutWarning = true; // off for screens that overflow on purpose

protected:
    void LayoutChildsImpl() override;

private:
    OrvelDirection _flow = OrvelDirection::Vertical;
};

// A screen as one expression that has its shape:
//     Add(Column(Keep(_title, OrvelLabel::Create("txt_title")), Row(no, yes).SetSize(Fixed(3))));
template<std::derived_from<OrvelWidget>... Widgets> OrvelLayout& Column(Widgets&... children) {
    auto& layout = OrvelLayout::Create(OrvelDirection::Vertical);
    (layout.Add(children), ...);
    return layout;
}
template<std::derived_from<OrvelWidget>... Widgets> OrvelLayout& Row(Widgets&... children) {
    auto& layout = OrvelLayout::Create(OrvelDirection::Horizontal);
    (layout.Add(children), ...);
    return layout;
}
template<class Place, class T> T& Keep(Place& place, T& widget) {
    place = &widget;
    return widget;
}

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
    void AddChild(OrvelWidget& child) override; // a full grid refuses
    void LayoutChildsImpl() override;
};

// Rows (or columns) of a fixed thickness, added as children come: its declared size grows with them.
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

// Moves, scales and turns its children as a group, without laying them out again.
class OrvelPivot : public OrvelWidget {
public:
    static OrvelPivot& Create(Vec3 offset = {});
    static OrvelPivot& Create(StyleRef style, Vec3 offset);
    OrvelPivot& Setup(SceneObject& pivot, Vec3 offset);

    OrvelPivot& SetOffset(Vec3 offset);
    Vec3 GetOffset() const { return _offset; }
    void SetScale(Vec3 scale) { _pivot->SetScale(scale); }
    Vec3 GetScale() const { return _pivot->Scale(); }
    void SetRotation(float degrees) { _pivot->SetRotation(degrees); }
    float GetRotation() const { return _pivot->Rotation(); }
    OrvelWidget& Replace(OrvelWidget& oldChild, OrvelWidget& newChild) override;

protected:
    void AddChild(OrvelWidget& child) override;
    void LayoutChildsImpl() override;

private:
    SceneObject* _pivot = nullptr; // a child of this object
    Vec3 _offset;
};

// A widget of any kind with a style, for screens' own kinds.
struct OrvelUtil {
    template<class T> static T& Create(StyleRef style) {
        T& widget = NewChild<T>(Scene::Current().Root());
        widget.SetStyle(std::move(style));
        return widget;
    }
    static void SetLayer(SceneObject& object, int layer) { object.SetLayerBelow(layer); }
    static OrvelSpacer& CreatePanel();
    static OrvelSpacer& CreatePanelInsert();
};

}
