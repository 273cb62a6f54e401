/*
 * Keeps the rectangle of a node and turns place, size, margin or anchors into the node's position.
 * Setters work through followParent(), which counts at once, and needLayout() marks what has to
 * follow. The marks, one bit for each axis, are worked off in two passes: measure() gathers wishes
 * from the children upwards, then arrange() hands out sizes from the parent downwards. X must be
 * done before Y, because a new width marks the height again. Movement and structure changes are
 * reported to the canvas, which draws from them.
 */
#include "engine/interface/Element.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/LayoutGroup.h"

namespace engine {

static const ComponentClass<Element> elementClass("Element");
// Smaller differences in size count as none, so that rounding does not set off another layout.
static constexpr float sameSize = 1e-4f;

Element::~Element() {
    // A node that has another watcher by now keeps it.
    if (isAttached() && node().watcher == this) node().watcher = nullptr;
}

Element& Element::on(Node& node) {
    if (Element* element = of(node)) return *element;
    Element& element = node.getOrAdd<Element>();
    node.watcher = &element;  // another component may be created before it
    return element;
}

void Element::describe(Fields<Element>& f) {
    f.property("at", &Element::at, &Element::setAt);
    f.property("size", &Element::size, &Element::setSize);
    f.property("margin", &Element::margin, &Element::setMargin);
    f.property("offset", &Element::anchoredPosition, &Element::setOffset);
    f.optional("ignoresLayout", &Element::ignoresLayout);
    f.property("pivot", &Element::pivot, &Element::setPivot);
}

void Element::created() {
    // of() finds the element through this pointer, and followParent() does nothing before it is
    // set.
    node().watcher = this;
    applyPlace();
    putNode();
}

void Element::enabled() {
    // Passes skip inactive children, so its measures may be stale. Both axes are marked here and
    // in everything above.
    for (int axis : {X, Y}) {
        unmeasured |= std::uint8_t(1 << axis), unarranged |= std::uint8_t(1 << axis);
        if (Element* above = parent()) above->needLayout(Axis(axis));
    }
    if (Canvas* in = canvas()) in->structureChanged();
}

void Element::disabled() {
    if (Element* above = parent()) above->needLayout(X), above->needLayout(Y);
    if (Canvas* in = canvas()) in->structureChanged();
}

Canvas* Element::canvas() const {
    // The topmost node in an unbroken chain of elements is asked for the canvas. There may be
    // none, so callers check for null.
    const Node* top = &node();
    while (top->parent() && of(*top->parent())) top = top->parent();
    return Canvas::on(*top);
}

void Element::layOutNow() const {
    if (Canvas* in = canvas()) in->layOutNow();
}

Rect Element::worldRect() const {
    Rect own = rect(), world{Vec2(1e30f), Vec2(-1e30f)};
    const Mat4& matrix = node().worldMatrix();
    // All four corners are needed because a turned node may have any of them outermost. The
    // rectangle starts inside out, so the first point sets both ends.
    for (Vec2 corner : {own.min, own.max, Vec2(own.min.x, own.max.y), Vec2(own.max.x, own.min.y)}) {
        Vec2 point = Vec2(matrix * Vec4(corner, 0, 1));
        world = {glm::min(world.min, point), glm::max(world.max, point)};
    }
    return world;
}

// --- placing

void Element::setAt(Place at) {
    place = at;
    hasPlace = isPlaced = true;
    if (inLayout) {  // it leaves that with the next one
        // The layout kept its own position in `anchored`, which would otherwise turn into an
        // offset from the new place.
        anchored = Vec2(0);
        needLayout(X), needLayout(Y);
    }
    applyPlace();
}

void Element::setSize(Extents size) {
    if (std::exchange(extents, size) != size) needLayout(X), needLayout(Y);
    bool fills = size.width.kind == Extent::Kind::Fill && size.height.kind == Extent::Kind::Fill;
    // `hasPlace` survives only if the element was not placed by anchors in between. One that never
    // got an `at` is centered too, but still takes part in layouts.
    if (place == Place::fill && !fills)
        place = Place::center, hasPlace = hasPlace && isPlaced;  // a size said after `at=fill`
    isPlaced = true;
    applyPlace();
}

void Element::setMargin(Edges margin) {
    edges = margin;
    isPlaced = true;
    applyPlace();
}

void Element::applyPlace() {
    // Inside a layout the group sets the anchors, so the new values only cause another pass.
    if (inLayout) return needLayout(X), needLayout(Y);
    Vec2 at = fractionOf(place);
    for (int axis : {X, Y}) {
        Extent& extent = axis == X ? extents.width : extents.height;
        // `at=fill` is stronger than the size that a kind of the kit has by itself.
        bool fills = extent.kind == Extent::Kind::Fill || place == Place::fill;
        // Margins of 20 and 30 on a filled axis give anchors 0 and 1 and a delta of -50, so a
        // parent of 1080 leaves 1030. Fit and auto sizes keep their delta until placeFreely()
        // knows the content.
        anchors.min[axis] = fills ? 0 : at[axis];
        anchors.max[axis] = fills ? 1 : at[axis];
        if (fills)
            delta[axis] = -edges.sum(axis);
        else if (extent.kind == Extent::Kind::Fixed)
            delta[axis] = extent.value;
    }
    if (!isAttached()) return;
    followParent();
    contentChanged();
}

void Element::setAnchors(Vec2 min, Vec2 max) {
    // Equal anchors alone are no reason to stop, as the element may still have to give up its
    // margin and place.
    if (anchors == Rect{min, max} && !isPlaced) return;
    isPlaced = false;
    edges = {};
    anchors = {min, max};
    followParent();
}

void Element::setPivot(Vec2 pivot) {
    if (pivotPoint == pivot) return;
    pivotPoint = pivot;
    if (!isAttached()) return;
    followParent();
    for (Graphic* graphic : graphics) graphic->changed();  // what it shows, and all inside, lies around the pivot
    needLayout(X), needLayout(Y);
}

void Element::setAnchoredPosition(Vec2 position) {
    if (anchored == position) return;
    anchored = position;
    if (isAttached()) followParent();
}

void Element::setNudge(Vec2 nudge) {
    nudged = nudge;
    followParent();
}

void Element::setSizeDelta(Vec2 wantedDelta) {
    if (delta == wantedDelta) return;
    for (int axis : {X, Y}) {
        Extent& extent = axis == X ? extents.width : extents.height;
        // A size set by code becomes a fixed one, or placeFreely() would replace it with the size
        // of the content. With anchors apart, delta is no size and the extent stays.
        if (delta[axis] != wantedDelta[axis] && fits && anchors.min[axis] == anchors.max[axis])
            extent = Extent::fixed(wantedDelta[axis]);
    }
    delta = wantedDelta;
    followParent();
    contentChanged();
}

void Element::setOffsets(Vec2 min, Vec2 max) {
    isPlaced = false;
    edges = {};
    // Corners at (10, 20) and (110, 60) with the pivot in the middle give the position (60, 40)
    // and the delta (100, 40).
    anchored = min + (max - min) * pivotPoint;
    setSizeDelta(max - min);
    // setSizeDelta() returns early when the size is the same, and the position has to follow even
    // then.
    followParent();
}

void Element::setSizeAlong(Axis axis, float size) {
    Vec2 wantedDelta = delta;
    // Takes off what the anchors already give: 300 in a parent of 1000 with anchors 0 and 1 is a
    // delta of -700.
    wantedDelta[axis] = size - parentSize()[axis] * (anchors.max[axis] - anchors.min[axis]);
    setSizeDelta(wantedDelta);
}

void Element::setInset(Edge edge, float inset, float size) {
    int axis = edge == Edge::Left || edge == Edge::Right ? X : Y;
    bool isFar = edge == Edge::Right || edge == Edge::Top;
    isPlaced = false;
    edges = {};
    anchors.min[axis] = anchors.max[axis] = isFar ? 1 : 0;
    // For the right edge, inset 20, size 100 and a middle pivot give -70, so the edge ends up at
    // -20 from the parent's.
    anchored[axis] = isFar ? -inset - size * (1 - pivotPoint[axis]) : inset + size * pivotPoint[axis];
    Vec2 wantedDelta = delta;
    wantedDelta[axis] = size;
    setSizeDelta(wantedDelta);
    followParent();
}

Vec2 Element::parentSize() const {
    Element* above = isAttached() ? parent() : nullptr;
    // Without a parent element the anchors contribute nothing and the size is the delta alone.
    return above ? above->actual : Vec2(0);
}

float Element::shift(Axis axis) const {
    // Positions from anchors or from a layout already say where the pivot stands.
    if (!isPlaced || inLayout) return 0;
    float from = anchors.min[axis], pivot = pivotPoint[axis], before = edges.before(axis), after = edges.after(axis);
    bool hasPoint = from == anchors.max[axis];
    // At the right edge (1), 200 wide, with a middle pivot and a margin of 20 after it, this is
    // -100 - 20 = -120, which leaves 20 free. On a filled axis, margins of 20 and 30 shift the
    // middle by -5.
    return hasPoint ? actual[axis] * (pivot - from) + before * (1 - from) - after * from
                    : before * (1 - pivot) - after * pivot;
}

void Element::followParent(Axis axis) {
    if (!isAttached() || node().watcher != this) return;
    float from = anchors.min[axis], to = anchors.max[axis], whole = parentSize()[axis], pivot = pivotPoint[axis];
    // The size comes first because shift() reads `actual`.
    resizeTo(axis, whole * (to - from) + delta[axis]);
    Element* above = parent();
    // The parent's lower or left edge, seen from its pivot: -500 for a width of 1000 and a middle
    // pivot.
    float start = above ? -above->pivotPoint[axis] * whole : 0;
    origin[axis] = start + whole * (from + (to - from) * pivot) + anchored[axis] + shift(axis) + nudged[axis];
    putNode();
}

void Element::putNode() {
    Vec3 now = node().localPosition();
    if (now.x == origin.x && now.y == origin.y) return;
    // Tells nodeMoved() that the move is the element's own and must not be added to `anchored`.
    isPuttingNode = true;
    node().setLocalPosition({origin.x, origin.y, now.z});
    isPuttingNode = false;
}

void Element::nodeMoved() {
    if (Canvas* in = canvas()) in->elementMoved(*this);
    if (isPuttingNode) return;
    Vec2 now(node().localPosition());
    if (now == origin) return followParent();  // perhaps below another parent
    // Someone moved the node directly. The difference goes into `anchored`, so the next
    // followParent() keeps it: from 100 to 130 adds 30.
    anchored += now - origin;
    origin = now;
}

void Element::childrenChanged() {
    contentChanged();
    if (Canvas* in = canvas()) in->structureChanged();
}

void Element::resizeTo(Axis axis, float size) {
    if (std::abs(actual[axis] - size) < sameSize) return;
    actual[axis] = size;
    for (Graphic* graphic : graphics) graphic->changed();
    auto bit = std::uint8_t(1 << axis);
    Canvas* in = canvas();
    if (mask && in) in->elementMoved(*this);  // all inside is seen through another window
    // During a layout the way down still reaches this element, so its own bit is enough.
    // needLayout() would mark the ancestors that have just been arranged.
    if (in && in->isLayingOut())
        unarranged |= bit;
    else
        needLayout(axis);
    if (axis == X) needLayout(Y);  // texts take other lines now
}

// --- layout

void Element::needLayout(Axis axis) {
    auto bit = std::uint8_t(1 << axis);
    for (Element* element = this; element; element = element->isAttached() ? element->parent() : nullptr) {
        // An ancestor with both marks has passed them on already, so the climb can end there. The
        // element itself is exempt, since enabled() and resizeTo() set its bits without those
        // above.
        if (element != this && (element->unmeasured & element->unarranged & bit)) break;
        element->unmeasured |= bit, element->unarranged |= bit;
    }
}

void Element::contentChanged() {
    bool isLeaf = node().children().empty() && !group;  // one of a fixed size changes nothing for the others
    if (!isLeaf || extents.width.kind != Extent::Kind::Fixed) needLayout(X);
    if (!isLeaf || extents.height.kind != Extent::Kind::Fixed) needLayout(Y);
}

void Element::setFitting(bool isFitting) {
    if (std::exchange(fits, isFitting) != isFitting) contentChanged();
}

void Element::measure(Axis axis) {
    auto bit = std::uint8_t(1 << axis);
    if (!(unmeasured & bit)) return;
    unmeasured &= std::uint8_t(~bit);
    // Children come first, because the group and the loop below read their `wanted`.
    eachChild([axis](Element& child) { child.measure(axis); });

    LayoutSize content;
    if (group && group->isActive()) {
        content = group->measure(axis);
    } else {
        // Without a group children lie over each other, so the largest counts: 200 and 300 with
        // margins of 10 on both sides ask for 320.
        eachChild([&](Element& child) {
            if (child.place == Place::fill && child.hasPlace) return;  // a ground has no say in it
            content.preferred = std::max(content.preferred, child.wanted[axis].preferred + child.edges.sum(axis));
        });
    }
    for (Graphic* graphic : graphics) {
        if (!graphic->isActive()) continue;
        LayoutSize own = graphic->layoutSize(axis);
        content.least = std::max(content.least, own.least);
        content.preferred = std::max(content.preferred, own.preferred);
        content.flexible = std::max(content.flexible, own.flexible);
    }
    const Extent& extent = axis == X ? extents.width : extents.height;
    // A fixed size replaces whatever the content asks. An element that may not fit asks for the
    // size that it has.
    if (extent.kind == Extent::Kind::Fixed)
        content = {extent.value, extent.value, 0};
    else if (!fits && extent.kind == Extent::Kind::Fit)
        content = {actual[axis], actual[axis], 0};
    else if (extent.kind == Extent::Kind::Fill)
        content.flexible = std::max(content.flexible, 1.0f), content.sharesRest = true;
    if (sizes && sizes->isActive()) sizes->apply(axis, content);
    content.preferred = std::max(content.preferred, content.least);
    wanted[axis] = content;
}

void Element::arrange(Axis axis) {
    auto bit = std::uint8_t(1 << axis);
    if (!(unarranged & bit)) return;
    // Cleared before the work, so that a mark set while children are placed stays for another
    // pass.
    unarranged &= std::uint8_t(~bit);
    bool isGroup = group && group->isActive();
    eachChild([&](Element& child) {
        bool isDriven = isGroup && child.takesPartInLayout();
        // Joining or leaving a layout is noticed only here. It must be settled before
        // group->place(), because shift() depends on `inLayout`.
        if (child.inLayout != isDriven) {
            child.inLayout = isDriven;
            if (!isDriven && child.isPlaced) child.leaveLayout();
        }
        if (!isDriven) child.placeFreely(axis);
    });
    if (isGroup) group->place(axis);
    eachChild([axis](Element& child) { child.arrange(axis); });
}

// It goes to the place that it was given; without one it stays where the layout had put it.
void Element::leaveLayout() {
    Vec2 before(node().localPosition());
    applyPlace();
    // This move is not the element's own putNode(), so nodeMoved() takes it into `anchored` and it
    // lasts.
    if (!hasPlace) node().setLocalPosition({before, node().localPosition().z});
}

// With its anchors, and with the size of its content where it wants that.
void Element::placeFreely(Axis axis) {
    const Extent& extent = axis == X ? extents.width : extents.height;
    bool hasPoint = anchors.min[axis] == anchors.max[axis];
    bool wantsFit = extent.kind == Extent::Kind::Fit || (extent.kind == Extent::Kind::Auto && isPlaced);
    if (hasPoint && wantsFit && fits) {
        float room = parentSize()[axis] - edges.sum(axis);
        // Only the width is held to the parent's room: 900 wanted in a parent of 800 with margins
        // of 20 each becomes 760. A parent without room sets no limit.
        delta[axis] = isPlaced && !outgrowsParent && axis == X && room > 0 ? std::min(wanted[axis].preferred, room)
                                                                           : wanted[axis].preferred;
    }
    followParent(axis);
}

bool Element::takesPartInLayout() const {
    // A size or margin alone leaves it in the layout. An `at` takes it out until code sets
    // anchors, and so does an empty graphic with `hidesEmpty`.
    return !ignoresLayout && !(isPlaced && hasPlace) && std::ranges::none_of(graphics, [](const Graphic* graphic) {
        return graphic->hidesEmpty && graphic->isEmpty();
    });
}

void Element::placeInLayout(Axis axis, float position, float size) {
    // Positions count down from the top while units count up, hence anchor 1 and the minus: height
    // 50 at position 100 with a middle pivot gives -125.
    anchors.min[axis] = anchors.max[axis] = axis == X ? 0 : 1;
    delta[axis] = size;
    anchored[axis] = axis == X ? position + size * pivotPoint.x : -position - size * (1 - pivotPoint.y);
    followParent(axis);
}

}
