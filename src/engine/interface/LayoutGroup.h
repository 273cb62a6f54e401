#pragma once
#include "engine/interface/Element.h"
#include "engine/tween/Tween.h"

namespace engine {

// Places the children of its element one after the other, or in any other way that a class derived from this decides.
// For each axis, first the width, the group is asked for its size and then to place its children.
class LayoutGroup : public Component {
public:
    ~LayoutGroup() override;

    Edges pad;
    Place align = Place::topLeft;  // where the children gather when there is room
    void setPad(Edges edges) { pad = edges, changed(); }
    void setAlign(Place place) { align = place, changed(); }
    void changed();  // call it after changing a setting

    virtual LayoutSize measure(Element::Axis axis) = 0;  // with the padding
    virtual void place(Element::Axis axis) = 0;

    void created() override;
    void enabled() override { changed(); }
    void disabled() override { changed(); }
    void fieldsChanged() override { changed(); }

protected:
    Element& element() const { return Element::on(node()); }
    float size(Element::Axis axis) const { return element().extent()[axis]; }
    std::vector<Element*> layoutChildren() const;  // active, and not outside the layout
    float padBefore(Element::Axis axis) const { return axis == Element::X ? pad.left : pad.top; }
    // Where content of this length begins, with the padding, when it is aligned.
    float startOffset(Element::Axis axis, float contentLength) const;
};

// `layout=row` and `layout=column`. A child with `fill` shares what the others leave. When there is not enough room,
// all give way in proportion to what they can. `align=fill` stretches children across.
class LinearLayout final : public LayoutGroup {
public:
    Element::Axis axis = Element::Y;
    float gap = 0;

    LayoutSize measure(Element::Axis axis) override;
    void place(Element::Axis axis) override;

private:
    void placeAlong();
    void placeAcross();
};

// `layout=grid`: rows of equal cells. Without a cell size, the columns share the width and rows are as high as they
// need.
class GridLayout final : public LayoutGroup {
public:
    int columns = 0;  // 0: as many as fit
    Vec2 cell{0}, gap{0};

    LayoutSize measure(Element::Axis axis) override;
    void place(Element::Axis axis) override;

private:
    int columnsFor(std::size_t children) const;
    float rowHeight(const std::vector<Element*>& children, int columns, std::size_t row) const;
};

// The keys `layout gap pad align columns cell` of a blueprint's element. It adds the group that they ask for.
enum class LayoutKind { none, row, column, grid };
class LayoutSettings final : public Component {
public:
    LayoutKind layout() const { return kind; }
    void setLayout(LayoutKind layout) { kind = layout, apply(); }
    float gap() const { return space; }
    void setGap(float gap) { space = gap, apply(); }
    Edges pad() const { return edges; }
    void setPad(Edges pad) { edges = pad, apply(); }
    Place align() const { return gathering.value_or(Place::topLeft); }
    void setAlign(Place align) { gathering = align, apply(); }
    int columns() const { return columnCount; }
    void setColumns(int columns) { columnCount = columns, apply(); }
    Vec2 cell() const { return cellSize; }
    void setCell(Vec2 cell) { cellSize = cell, apply(); }

    static void describe(Fields<LayoutSettings>& f);
    void created() override { apply(); }

private:
    void apply();
    LayoutKind kind = LayoutKind::none;
    float space = 0;
    Edges edges;
    std::optional<Place> gathering;
    int columnCount = 0;
    Vec2 cellSize{0};
    LayoutGroup* group = nullptr;
    LayoutKind made = LayoutKind::none;
};

// Asks for other sizes than the content does; values below 0 say nothing.
class LayoutElement : public Component {
public:
    float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1,
          flexibleHeight = -1;
    Edges room;  // kept free around it in a row or column
    void setPreferred(Vec2 size) { preferredWidth = size.x, preferredHeight = size.y, changed(); }
    void setPreferredHeight(float height) { preferredHeight = height, changed(); }
    void setPreferredWidth(float width) { preferredWidth = width, changed(); }
    Tween growTo(float height, Seconds duration);  // from the height that it has now
    bool ignoresLayout() const;
    void changed();

    void apply(Element::Axis axis, LayoutSize& size) const;
    static void describe(Fields<LayoutElement>& f);
    ~LayoutElement() override;
    void created() override;
    void enabled() override { changed(); }
    void disabled() override { changed(); }
    void fieldsChanged() override { changed(); }
};

}
