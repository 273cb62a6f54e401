/*
 * Lays children out in columns that each add up their own cells, and centres such a grid in its
 * room. For each axis, measure stores the sums in totals and place reads them back, so measure has
 * to run first for that axis. Both walk the cells in the order of columnByColumn, where isLast
 * tells them that a column is complete. The padding adjuster works from outside: it keeps the
 * grid's first left padding and hands the grid a new one through setPad.
 */
#include "ui/repertoire/ColumnGrid.h"

namespace Game {

namespace {
const ComponentClass<GridLayoutGroup> gridLayoutGroupClass("GridLayoutGroup");
struct ResponsiveGridLayoutGroup : GridLayoutGroup {  // another name for the same
    static void describe(Fields<ResponsiveGridLayoutGroup>& f) { f.inherit<GridLayoutGroup>(); }
};
const ComponentClass<ResponsiveGridLayoutGroup> responsiveGridClass("ResponsiveGridLayoutGroup");
const ComponentClass<ResponsiveGridPaddingAdjuster> paddingAdjusterClass("ResponsiveGridPaddingAdjuster");
// In place, a flexible total below this counts as none when the start is chosen, and a smaller
// range from least to preferred is not divided by.
constexpr float nothing = 1e-6f;
}

void GridLayoutGroup::describe(Fields<GridLayoutGroup>& f) {
    f("childForceExpand", &GridLayoutGroup::childForceExpand);
    f("spacing", &GridLayoutGroup::spacing);
    f("vertical", &GridLayoutGroup::vertical);
    f("fitColumns", &GridLayoutGroup::fitColumns);
    f.optional("fitColumnsToRect", &GridLayoutGroup::fitColumnsToRect);
    f.property("columns", &GridLayoutGroup::columns, &GridLayoutGroup::setColumns);
    f("pad", &LayoutGroup::pad);
    f("align", &LayoutGroup::align);
}

void GridLayoutGroup::setColumns(int count) {
    const bool isBuilt = isAttached() && node().isAwake();
    // Before the node is awake even 0 is stored, and columns() then makes it 1. On a live grid a
    // count below 1 leaves the old one in force.
    if ((isBuilt && count < 1) || count == columnCount) return;
    columnCount = count;
    if (isBuilt) changed();
}

// Turns the row by row order of the children into one run of cells for each column. With 5
// children in 2 columns the runs are 0, 2, 4 and 1, 3, and isLast is set on 4 and 3.
std::vector<GridLayoutGroup::Cell> GridLayoutGroup::columnByColumn() const {
    const auto children = layoutChildren();
    const int count = int(children.size()), wide = columns();
    std::vector<Cell> cells;
    // Stops at the number of children, so no column is empty and each run has a last cell.
    for (int column = 0; column < std::min(wide, count); ++column)
        for (int child = column; child < count; child += wide)
            cells.push_back({children[std::size_t(child)], column, child / wide, child + wide >= count});
    return cells;
}

// Adds up least sizes from the first child on and stops at the first that does not fit. With
// padding 20, gap 10 and children of 100, a room of 330 holds 2, as the third would end at 340.
// The result is 0 without children or when the first is too wide.
int GridLayoutGroup::columnsThatFit() const {
    const Element::Axis axis = across();
    const float room = (fitColumnsToRect ? *fitColumnsToRect : element()).extent()[axis];
    float taken = pad.sum(axis);
    int fitting = 0;
    for (Element* child : layoutChildren()) {
        const float least = child->layoutSize(axis).least;
        if (room < taken + least) break;
        taken += least + spacing[axis];
        ++fitting;
    }
    return fitting;
}

LayoutSize GridLayoutGroup::measure(Element::Axis axis) {
    // A result of 0 keeps the old count. The field is set directly, so no changed() is called in
    // the middle of a layout.
    if (const int fitting = axis == Element::X && fitColumns ? columnsThatFit() : 0; fitting > 0) columnCount = fitting;
    const auto cells = columnByColumn();
    const float padding = pad.sum(axis), gap = spacing[axis];
    LayoutSize all{padding, padding, 0};
    if (axis == across()) {  // the columns stand side by side, each as wide as its widest child
        LayoutSize widest;
        for (const Cell& cell : cells) {
            const LayoutSize size = cell.child->layoutSize(axis);
            widest.least = std::max(widest.least, size.least);
            widest.preferred = std::max(widest.preferred, size.preferred);
            // With childForceExpand each column counts as at least 1 flexible, even if its
            // children ask for nothing.
            widest.flexible =
                std::max(widest.flexible, childForceExpand ? std::max(size.flexible, 1.0f) : size.flexible);
            if (!cell.isLast) continue;
            const float before = cell.column ? gap : 0;
            all.least += widest.least + before, all.preferred += widest.preferred + before;
            // The exchange also clears widest for the next column, so it has to come after least
            // and preferred were added.
            all.flexible += std::exchange(widest, {}).flexible;
        }
        const int present = std::min(int(layoutChildren().size()), columns()), missing = columns() - present;
        if (childForceExpand && present > 0 && missing > 0) {  // leaves room as if the missing ones were there too
            // The padding is left out of the scaling. With 2 children in 4 columns the share is 1,
            // so a least size of 220 with padding 20 becomes 420.
            const float share = float(missing) / float(present);
            all.least += (all.least - padding) * share, all.preferred += (all.preferred - padding) * share;
            all.flexible += all.flexible * share;
        }
    } else {  // as high as the longest column
        LayoutSize column;
        for (const Cell& cell : cells) {
            const LayoutSize size = cell.child->layoutSize(axis);
            column.least += size.least + (cell.row ? gap : 0),
                column.preferred += size.preferred + (cell.row ? gap : 0);
            column.flexible += size.flexible;
            if (!cell.isLast) continue;
            all.least = std::max(all.least, padding + column.least);
            all.preferred = std::max(all.preferred, padding + column.preferred);
            // Clears the sums for the next column, so it comes last here too.
            all.flexible = std::max(all.flexible, std::exchange(column, {}).flexible);
        }
    }
    // Keeps the range from least to preferred in place from going below zero.
    all.preferred = std::max(all.preferred, all.least);
    return totals[axis] = all;
}

void GridLayoutGroup::place(Element::Axis axis) {
    if (axis == Element::X && fitColumns) measure(axis);  // its own width is not known before
    const LayoutSize& total = totals[axis];
    const float whole = size(axis), gap = spacing[axis];
    const bool hasRoom = whole > total.preferred;
    // Only when room is left over and nothing can stretch into it does the alignment decide the
    // start. Otherwise the content begins right behind the padding.
    const float start =
        hasRoom && total.flexible < nothing ? startOffset(axis, total.preferred - pad.sum(axis)) : padBefore(axis);
    const float range = total.preferred - total.least;
    // How far the children grow from least to preferred. A total of 200 to 300 in a room of 250
    // gives 0.5, so a child of 40 to 60 gets 50. In too little room the share is 0 and children
    // keep their least size.
    const float share = range > nothing ? std::clamp((whole - total.least) / range, 0.0f, 1.0f) : 0;
    // Length for one unit of flexible: 100 left over and a flexible total of 2 give 50.
    const float extra = hasRoom && total.flexible > 0 ? (whole - total.preferred) / total.flexible : 0;
    float position = start, nextColumn = start;
    for (const Cell& cell : columnByColumn()) {
        // Across, the cells of a column share one position, and the next column starts behind the
        // longest of them. Along the column, each run begins again at the start.
        if (cell.row == 0) position = axis == across() ? nextColumn : start;
        const LayoutSize wanted = cell.child->layoutSize(axis);
        // Equal shares ignore what the cells want and count empty columns too. A room of 450 with
        // padding 20, gap 10 and 4 columns gives 100 each.
        const float length = axis == across() && childForceExpand
                                 ? (whole - pad.sum(axis) - gap * float(columns() - 1)) / float(columns())
                                 : wanted.least + (wanted.preferred - wanted.least) * share + wanted.flexible * extra;
        cell.child->placeInLayout(axis, position, length);
        if (axis == across())
            nextColumn = std::max(nextColumn, position + length + gap);
        else
            position += length + gap;
    }
}

void ResponsiveGridPaddingAdjuster::describe(Fields<ResponsiveGridPaddingAdjuster>& f) {
    f("responsiveGrid", &ResponsiveGridPaddingAdjuster::responsiveGrid);
    f("itemWidth", &ResponsiveGridPaddingAdjuster::itemWidth);
    f.method("AdjustPadding", &ResponsiveGridPaddingAdjuster::AdjustPadding);
}
void ResponsiveGridPaddingAdjuster::started() { startRoutine(adjustLater()); }
Routine ResponsiveGridPaddingAdjuster::adjustLater() {
    co_await nextFrame();
    // Read before the first adjustment, which overwrites pad.left. Until then leftPadding is empty
    // and AdjustPadding does nothing, even when fieldsChanged calls it.
    if (responsiveGrid) leftPadding = responsiveGrid->pad.left;
    AdjustPadding();
}
void ResponsiveGridPaddingAdjuster::AdjustPadding() {
    if (!responsiveGrid || !leftPadding || itemWidth <= 0) return;
    const float room = Element::on(responsiveGrid->node()).width();
    const int count = int(room / float(itemWidth));
    // Uses the kept left padding, not the current one, so repeated calls in the same room give the
    // same result. Room 1000, items of 300, spacing 20 and paddings of 10 make 3 items and a
    // content of 960, so the left padding becomes 20.
    const float content = responsiveGrid->spacing.x * float(count - 1) + float(count * itemWidth) + *leftPadding +
                          responsiveGrid->pad.right;
    Edges padding = responsiveGrid->pad;
    padding.left = std::nearbyint((room - content) * 0.5f);
    responsiveGrid->setPad(padding);
}

}
