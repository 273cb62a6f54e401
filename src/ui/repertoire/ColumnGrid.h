#pragma once
#include "engine/interface/LayoutGroup.h"

namespace Game {

using namespace engine;

// A grid whose cells keep their own sizes: children fill it row by row, and each column stacks what it has, whatever
// its neighbours need. For equal cells take `layout=grid`.
class GridLayoutGroup : public LayoutGroup {
public:
    bool childForceExpand = true;  // all columns share the width; otherwise each is as wide as its widest child
    Vec2 spacing{0};
    bool vertical = true;           // columns stand side by side; false: they lie one below the other
    bool fitColumns = false;        // as many as fit, by the least sizes of their children
    Ref<Element> fitColumnsToRect;  // into this element instead of its own

    int columns() const { return std::max(1, columnCount); }
    void setColumns(int count);  // none is no answer; a blueprint that says none gets one

    LayoutSize measure(Element::Axis axis) override;
    void place(Element::Axis axis) override;
    static void describe(Fields<GridLayoutGroup>& f);

private:
    struct Cell {
        Element* child;
        int column, row;
        bool isLast;
    };
    std::vector<Cell> columnByColumn() const;
    int columnsThatFit() const;
    Element::Axis across() const { return vertical ? Element::X : Element::Y; }
    int columnCount = 2;
    LayoutSize totals[2];
};

// Puts the columns of a grid into the middle, one frame after it was laid out.
class ResponsiveGridPaddingAdjuster : public Component {
public:
    Ref<GridLayoutGroup> responsiveGrid;
    int itemWidth = 0;
    void AdjustPadding();
    void started() override;
    void fieldsChanged() override { AdjustPadding(); }
    static void describe(Fields<ResponsiveGridPaddingAdjuster>& f);

private:
    Routine adjustLater();
    std::optional<float> leftPadding;  // as the blueprint has it, once the grid was laid out
};

}
