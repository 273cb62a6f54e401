#pragma once
#include "engine/interface/LayoutGroup.h"

namespace Game {

using namespace engine;

// A grid whose cells keep their own sizes. Children fill it row by row, and each column stacks its cells without regard
// to its neighbours. For equal cells take `layout=grid`.
class GridLayoutGroup : public LayoutGroup {
public:
    bool childForceExpand = true;  // all columns share the width; otherwise each is as wide as its widest child
    Vec2 spacing{0};
    bool vertical = true;           // columns stand side by side; false: they lie one below the other
    bool fitColumns = false;        // as many columns as fit, by the least sizes of the children
    Ref<Element> fitColumnsToRect;  // the element into which they must fit, instead of its own

    int columns() const { return std::max(1, columnCount); }
    void setColumns(int count);  // ignores 0, but a blueprint that says 0 gets one column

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

// Centres the columns of a grid, one frame after the grid was laid out.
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
    std::optional<float> leftPadding;  // the blueprint's value, known once the grid was laid out
};

}
