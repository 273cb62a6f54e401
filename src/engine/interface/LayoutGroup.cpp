/*
 * Places an element's children in a row, a column or a grid, and turns stored layout settings into
 * the group that does so. A group registers itself with its element when created; for each axis,
 * measure adds up what the children ask for through layoutSize, and place gives each child a start
 * and a length through placeInLayout. Width has to be settled before height, because the number of
 * grid columns, and with it the number of rows, can depend on it. LayoutSettings creates and
 * replaces the group, while LayoutElement registers with an element to override its sizes and
 * widen the room around it. Changes to either end in contentChanged on the element.
 */
#include "engine/interface/LayoutGroup.h"

namespace engine {

static const ComponentClass<LayoutSettings> layoutSettingsClass("LayoutSettings");
static const ComponentClass<LayoutElement> layoutElementClass("LayoutElement");

LayoutGroup::~LayoutGroup() {
    // Clears the registration only if it is still this group's, so that another group registered
    // on the same element in the meantime keeps its place.
    if (isAttached() && Element::of(node()) && element().group == this) element().group = nullptr;
}

void LayoutGroup::created() { Element::on(node()).group = this; }

void LayoutGroup::changed() {
    // Does nothing until the group is attached and its node has an element, so the setters can be
    // used before that.
    if (isAttached() && Element::of(node())) element().contentChanged();
}

std::vector<Element*> LayoutGroup::layoutChildren() const {
    std::vector<Element*> children;
    element().eachChild([&](Element& child) {
        if (child.takesPartInLayout()) children.push_back(&child);
    });
    return children;
}

float LayoutGroup::startOffset(Element::Axis axis, float contentLength) const {
    float fraction = fractionOf(align)[axis];
    // Offsets count from the top edge while the fraction counts the other way on this axis, so it
    // is turned round.
    if (axis == Element::Y) fraction = 1 - fraction;
    if (align == Place::fill) fraction = 0;
    // With a size of 500, padding of 20 on both sides, content of 260 and a fraction of 0.5, this
    // gives 20 + 200 * 0.5 = 120. Content longer than the room makes the remainder negative and
    // starts before the padding, unless the fraction is 0.
    return padBefore(axis) + (size(axis) - pad.sum(axis) - contentLength) * fraction;
}

// --- rows and columns

LayoutSize LinearLayout::measure(Element::Axis asked) {
    LayoutSize all;
    float widestShare = 0;
    int sharing = 0, count = 0;
    for (Element* child : layoutChildren()) {
        LayoutSize wanted = child->layoutSize(asked);
        float margin = child->outerRoom().sum(asked);
        wanted.least += margin, wanted.preferred += margin;
        ++count;
        // Across the axis the children lie side by side, so the largest decides; along it their
        // sizes add up.
        if (asked != axis) {
            all.least = std::max(all.least, wanted.least);
            all.preferred = std::max(all.preferred, wanted.preferred);
        } else if (wanted.sharesRest) {
            // Sharing children are all counted as wide as the widest of them: shares that prefer
            // 100 and 60 ask for 200 together, not 160. Weights play no part here.
            widestShare = std::max(widestShare, wanted.preferred);
            ++sharing;
            all.least += wanted.least;
        } else {
            all.least += wanted.least;
            all.preferred += wanted.preferred;
        }
    }
    all.preferred += widestShare * float(sharing);
    // Without children the count less one would be -1 and take a gap off the size, hence the max.
    float fixed = pad.sum(asked) + (asked == axis ? gap * float(std::max(0, count - 1)) : 0);
    all.least += fixed, all.preferred += fixed;
    return all;
}

void LinearLayout::place(Element::Axis asked) { asked == axis ? placeAlong() : placeAcross(); }

void LinearLayout::placeAcross() {
    auto across = axis == Element::X ? Element::Y : Element::X;
    float room = size(across) - pad.sum(across);
    for (Element* child : layoutChildren()) {
        LayoutSize wanted = child->layoutSize(across);
        Extents extents = child->size();
        const Extent& extent = across == Element::X ? extents.width : extents.height;
        // A weight stretches even an element of fixed extent; `align=fill` leaves such elements
        // alone. Of those not stretched, a fixed one keeps its preferred length even beyond the
        // room, and the others are cut to what is free.
        bool stretches = wanted.flexible > 0 || (align == Place::fill && extent.kind != Extent::Kind::Fixed);
        const Edges margin = child->outerRoom();
        float free = room - margin.sum(across);
        float length = stretches                            ? free
                       : extent.kind == Extent::Kind::Fixed ? wanted.preferred
                                                            : std::min(wanted.preferred, free);
        float before = across == Element::X ? margin.left : margin.top;
        child->placeInLayout(across, startOffset(across, length + margin.sum(across)) + before, length);
    }
}

// The room for each unit of weight. A child that needs more than its share takes what it needs, and the others divide
// what is left.
static float shareOf(const std::vector<Element*>& children, Element::Axis axis, float total, float weight) {
    // Starts from an even split and lowers it until it holds. With a total of 300, three weights
    // of 1 and leasts of 200, 0 and 0, the share begins at 100; the first child needs more, so 100
    // is left for two and the share becomes 50. The next pass gives 50 again and ends the loop. A
    // falling share can only add children to those that take their least, so the loop comes to an
    // end.
    float share = total / weight;
    while (true) {
        float left = total, others = 0;
        for (const Element* child : children) {
            const LayoutSize wanted = child->layoutSize(axis);
            if (!wanted.sharesRest) continue;
            if (wanted.least > share * wanted.flexible)
                left -= wanted.least;
            else
                others += wanted.flexible;
        }
        const float next = others > 0 ? std::max(left, 0.0f) / others : share;
        if (next >= share) return share;
        share = next;
    }
}

void LinearLayout::placeAlong() {
    auto children = layoutChildren();
    if (children.empty()) return;
    float least = 0, preferred = 0, flexible = 0;
    for (Element* child : children) {
        LayoutSize wanted = child->layoutSize(axis);
        least += wanted.least;
        // Sharing children count with their least only, since whatever they get beyond it comes
        // out of the rest.
        preferred += wanted.sharesRest ? wanted.least : wanted.preferred;
        flexible += wanted.flexible;
    }
    float room = size(axis) - pad.sum(axis) - gap * float(children.size() - 1), margins = 0;
    for (Element* child : children) margins += child->outerRoom().sum(axis);
    room -= margins;
    float rest = std::max(0.0f, room - preferred);
    // How far each child gets from its least to its preferred length. Two children with a least of
    // 50 and a preferred 100 in a room of 150 give 0.5, so each gets 75. Below the sum of the
    // leasts it stays at 0 and the children run over the room. With nothing to give way it is 1,
    // which also avoids dividing by zero.
    float share = preferred > least ? std::clamp((room - least) / (preferred - least), 0.0f, 1.0f) : 1;
    float between = margins + gap * float(children.size() - 1);
    // As soon as one child has a weight the content takes the whole room, so the alignment no
    // longer moves it.
    float position = startOffset(axis, (flexible > 0 ? room : std::min(preferred, room)) + between);
    float sharedLeast = 0, sharedWeight = 0;
    for (Element* child : children)
        if (LayoutSize wanted = child->layoutSize(axis); wanted.sharesRest)
            sharedLeast += wanted.least, sharedWeight += wanted.flexible;
    // The sharing children pool their leasts with their part of the rest, and shareOf divides that
    // sum anew. Other flexible children keep their own length and add their part of the rest to it
    // below.
    const float shared =
        sharedWeight > 0 ? shareOf(children, axis, sharedLeast + rest * sharedWeight / flexible, sharedWeight) : 0;
    for (Element* child : children) {
        LayoutSize wanted = child->layoutSize(axis);
        float length = wanted.least + (wanted.preferred - wanted.least) * share;
        if (wanted.sharesRest) {
            length = std::max(wanted.least, shared * wanted.flexible);
        } else if (wanted.flexible > 0) {
            length += rest * wanted.flexible / flexible;
        }
        const Edges margin = child->outerRoom();
        child->placeInLayout(axis, position + (axis == Element::X ? margin.left : margin.top), length);
        position += length + margin.sum(axis) + gap;
    }
}

// --- grids

int GridLayout::columnsFor(std::size_t children) const {
    if (columns > 0) return columns;
    float room = element().width() - pad.sum(0);
    // n cells need n - 1 gaps, so one gap is added to the room before dividing: a room of 320 with
    // cells of 100 and gaps of 10 gives 330 / 110 = 3 columns. The 0.01 keeps an exact fit from
    // being rounded down to one column fewer.
    const int most = cell.x > 0 ? int((room + gap.x + 0.01f) / (cell.x + gap.x)) : int(children);
    // At least 1 even without children, because callers divide by the result.
    return std::max(1, std::min(most, int(children)));
}

float GridLayout::rowHeight(const std::vector<Element*>& children, int columnCount, std::size_t row) const {
    if (cell.y > 0) return cell.y;
    float height = 0;
    std::size_t first = row * std::size_t(columnCount),
                end = std::min(children.size(), first + std::size_t(columnCount));
    for (std::size_t i = first; i < end; ++i) height = std::max(height, children[i]->layoutSize(Element::Y).preferred);
    return height;
}

LayoutSize GridLayout::measure(Element::Axis axis) {
    auto children = layoutChildren();
    LayoutSize all;
    if (axis == Element::X) {
        float widest = cell.x;
        if (cell.x <= 0)
            for (Element* child : children) widest = std::max(widest, child->layoutSize(axis).preferred);
        // The width is still being asked for here, so columnsFor, which reads it, can't be used;
        // without a set number of columns the grid prefers all children in one row.
        int count = columns > 0 ? columns : int(children.size());
        all.preferred = widest * float(count) + gap.x * float(std::max(0, count - 1));
        all.least = cell.x;
    } else {
        int count = columnsFor(children.size());
        // Rounds up, so that an incomplete last row counts: 7 children in 3 columns make (7 + 2) /
        // 3 = 3 rows.
        std::size_t rows = (children.size() + std::size_t(count) - 1) / std::size_t(count);
        for (std::size_t row = 0; row < rows; ++row)
            all.preferred += rowHeight(children, count, row) + (row ? gap.y : 0);
        all.least = all.preferred;
    }
    all.preferred += pad.sum(axis), all.least += pad.sum(axis);
    return all;
}

void GridLayout::place(Element::Axis axis) {
    auto children = layoutChildren();
    int count = columnsFor(children.size());
    if (axis == Element::X) {
        float width = cell.x > 0 ? cell.x : (size(axis) - pad.sum(axis) - gap.x * float(count - 1)) / float(count);
        float start = startOffset(axis, width * float(count) + gap.x * float(count - 1));
        for (std::size_t i = 0; i < children.size(); ++i)
            children[i]->placeInLayout(axis, start + float(int(i) % count) * (width + gap.x), width);
        return;
    }
    // measure includes the padding and startOffset adds it again, so it is taken off in between.
    float content = measure(axis).preferred - pad.sum(axis), position = startOffset(axis, content);
    for (std::size_t row = 0; row * std::size_t(count) < children.size(); ++row) {
        float height = rowHeight(children, count, row);
        for (std::size_t i = row * std::size_t(count); i < std::min(children.size(), (row + 1) * std::size_t(count));
             ++i)
            children[i]->placeInLayout(axis, position, height);
        position += height + gap.y;
    }
}

// --- settings

void LayoutSettings::describe(Fields<LayoutSettings>& f) {
    // Each value goes through its setter and so through apply, which returns early until the node
    // is awake; the values are kept, and created applies them together.
    f.property("layout", &LayoutSettings::layout, &LayoutSettings::setLayout);
    f.property("gap", &LayoutSettings::gap, &LayoutSettings::setGap);
    f.property("pad", &LayoutSettings::pad, &LayoutSettings::setPad);
    f.property("align", &LayoutSettings::align, &LayoutSettings::setAlign);
    f.property("columns", &LayoutSettings::columns, &LayoutSettings::setColumns);
    f.property("cell", &LayoutSettings::cell, &LayoutSettings::setCell);
}

void LayoutSettings::apply() {
    if (!isAttached() || !node().isAwake()) return;
    // A group is replaced only when the kind changes; other settings are written into the existing
    // one. Clearing the pointer matters for `none`, which adds no new group.
    if (made != kind) {
        if (group) group->destroy();
        made = kind;
        group = nullptr;
        if (kind == LayoutKind::row || kind == LayoutKind::column) group = &node().add<LinearLayout>();
        if (kind == LayoutKind::grid) group = &node().add<GridLayout>();
    }
    if (!group) return;
    // Fields are set directly rather than through the group's setters, so that the single call to
    // changed at the end covers them all.
    group->pad = edges;
    group->align = gathering.value_or(kind == LayoutKind::row ? Place::left : Place::topLeft);
    if (auto* linear = dynamic_cast<LinearLayout*>(group)) {
        linear->axis = kind == LayoutKind::row ? Element::X : Element::Y;
        linear->gap = space;
    }
    if (auto* grid = dynamic_cast<GridLayout*>(group))
        grid->columns = columnCount, grid->cell = cellSize, grid->gap = Vec2(space);
    group->changed();
}

Edges Element::outerRoom() const {
    // The room of an inactive LayoutElement doesn't count, only the element's own edges.
    if (!sizes || !sizes->isActive()) return edges;
    const Edges& room = sizes->room;
    return {edges.left + room.left, edges.top + room.top, edges.right + room.right, edges.bottom + room.bottom};
}

void LayoutElement::describe(Fields<LayoutElement>& f) {
    f.optional("room", &LayoutElement::room);
    f.optional("minWidth", &LayoutElement::minWidth);
    f.optional("minHeight", &LayoutElement::minHeight);
    f.optional("preferredWidth", &LayoutElement::preferredWidth);
    f.optional("preferredHeight", &LayoutElement::preferredHeight);
    f.optional("flexibleWidth", &LayoutElement::flexibleWidth);
    f.optional("flexibleHeight", &LayoutElement::flexibleHeight);
}

LayoutElement::~LayoutElement() {
    Element* element = isAttached() ? Element::of(node()) : nullptr;
    if (element && element->sizes == this) element->sizes = nullptr;
}
void LayoutElement::created() { Element::on(node()).sizes = this; }

void LayoutElement::changed() {
    if (Element* element = Element::of(node())) element->contentChanged();
}
Tween LayoutElement::growTo(float height, Seconds duration) {
    // Begins at the preferred height if one is set, else at the height the element has now. Each
    // step sets the preferred height and so asks for a new layout.
    const float now = preferredHeight < 0 ? Element::on(node()).height() : preferredHeight;
    return tween(this, now, height, duration, [this](float size) { setPreferredHeight(size); }).onRealTime();
}
bool LayoutElement::ignoresLayout() const { return Element::of(node()) && Element::of(node())->ignoresLayout; }

void LayoutElement::apply(Element::Axis axis, LayoutSize& size) const {
    float least = axis == Element::X ? minWidth : minHeight,
          preferred = axis == Element::X ? preferredWidth : preferredHeight;
    float flexible = axis == Element::X ? flexibleWidth : flexibleHeight;
    if (least >= 0) size.least = least;
    // A preferred size without a least one also lowers the content's least to it: a least of 80
    // with a preferred 50 becomes 50. A least size given here stands as it is.
    if (preferred >= 0) size.preferred = preferred, size.least = least >= 0 ? least : std::min(size.least, preferred);
    // Any weight from 0 up ends the sharing: the child then grows from its preferred size instead,
    // and with 0 it doesn't grow at all.
    if (flexible >= 0) size.flexible = flexible, size.sharesRest = false;
}

}
