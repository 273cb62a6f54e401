/*
 * Keeps nodes only for the rows in or near the scroll window and reuses them by kind. Changes of
 * the source edit `sizes` and mark the row from which places are stale; the places are summed up
 * again when one is asked for. refresh, run by each lateUpdate, fits the content's length, swaps
 * rows in and out, and repeats while binding changes sizes. The lookups and the merge in bindRows
 * rely on `shown` being in row order.
 */
#include "engine/interface/RowList.h"

#include <numeric>

#include "engine/interface/Canvas.h"
#include "engine/interface/Group.h"
#include "engine/interface/LayoutGroup.h"

namespace engine {

namespace {
const ComponentClass<RowList> rowListClass("RowList");
constexpr int mostPasses = 4;  // rows that size themselves while they are bound let others in, or push them out

// How far rows are seen on either side of the window: a mask may reach out of it, up to the edges of a wide screen.
float seenBeside(const Element& window, Element::Axis axis) {
    const Mask* mask = window.node().get<Mask>();
    // Negative mask margins reach outwards, so -50 and -80 give 80. The screen past the window
    // caps this: with half a screen of 1000 and a window from -800 to 800 around the middle, at
    // 200.
    const float out = mask ? -std::min(mask->margin.before(axis), mask->margin.after(axis)) : 0;
    const Canvas* canvas = out > 0 ? window.canvas() : nullptr;
    if (!canvas) return 0;
    const float middle = canvas->element().worldRect().center()[axis];
    const float screen = std::abs(canvas->fromPixels(Vec2(0))[axis] - middle);  // half of it
    const Rect seen = window.worldRect();
    return std::min(out, std::max(seen.min[axis] - middle, middle - seen.max[axis]) + screen);
}
}

void RowList::created() {
    Element::on(node());
    view = node().findAbove<ScrollView>();
    if (view && !view->content) view->content = Element::of(node());
}

void RowList::destroyed() { rows = nullptr; }

void RowList::setSource(Source* source) {
    rows = source;
    if (auto* group = node().get<LayoutGroup>()) group->setEnabled(false);  // the list places its rows itself
    kindSizes.clear();
    reset();
}

void RowList::reset() {
    if (reusesNewest) std::ranges::reverse(shown);  // so that each row gets the node again that it had
    for (const Alive& row : shown) free(row);
    shown.clear();
    sizes.clear();
    if (rows)
        for (std::size_t i = 0, count = rows->count(); i < count; ++i) sizes.push_back(rows->sizeOf(i));
    aim.reset();
    changedFrom(0);
}

void RowList::inserted(std::size_t first, std::size_t count) {
    std::vector<float> more;
    for (std::size_t i = first; i < first + count; ++i) more.push_back(rows->sizeOf(i));
    // Asked before `sizes` changes, while the places still fit the old rows. Rows added at the
    // very end have none above them to hold still, so they do not count.
    const bool isBelow = growsUpwards && view && first < sizes.size() && positionOf(first) <= offset() + padStart;
    sizes.insert(sizes.begin() + std::ptrdiff_t(first), more.begin(), more.end());
    for (auto& row : shown)
        if (row.row >= first) row.row += count;
    if (aim && aim->row >= first) aim->row += count;
    changedFrom(first);
    if (!isBelow) return;
    arrangeContent();
    // Each new row brings its gap along: 100 and 60 with a gap of 10 shift the content by 180.
    view->shiftContent({0, -std::accumulate(more.begin(), more.end(), gap * float(count))});
}

void RowList::removed(std::size_t first, std::size_t count) {
    std::erase_if(shown, [&](const Alive& row) {
        bool isGone = row.row >= first && row.row < first + count;
        if (isGone) free(row);
        return isGone;
    });
    for (auto& row : shown)
        if (row.row >= first + count) row.row -= count;
    sizes.erase(sizes.begin() + std::ptrdiff_t(first), sizes.begin() + std::ptrdiff_t(first + count));
    // With rows 3 and 4 removed, an aim at row 5 moves to 3, and one at 3 or 4 is dropped.
    if (aim && aim->row >= first + count)
        aim->row -= count;
    else if (aim && aim->row >= first)
        aim.reset();
    changedFrom(first);
}

void RowList::resized(std::size_t row, float size, Edge keep) {
    float growth = size - sizes[row];
    if (growth == 0) return;
    if (keep == Edge::Seen) {
        float start = positionOf(row), seen = offset();
        // A row that ends at or before the window's start keeps its end: at offset 500, a row from
        // 300 to 400 that grows by 30 moves the content by 30, and the view stays. Others keep
        // their start. The old size decides, so this comes before it is overwritten.
        keep = start < seen && start + sizes[row] <= seen ? Edge::End : Edge::Start;
    }
    sizes[row] = size;
    changedFrom(row);
    if (keep == Edge::Start || !view) return;
    arrangeContent();
    view->shiftContent(axis == Element::Y ? Vec2(0, growsUpwards ? -growth : growth) : Vec2(-growth, 0));
}

void RowList::changed(std::size_t row) {
    if (Node* node = nodeOf(row)) rows->bind(row, *node);
}

// --- places

void RowList::changedFrom(std::size_t row) {
    // Places up to this row stay valid, since each depends only on the rows ahead of it. `isOld`
    // makes the next refresh put the live rows again.
    placed = std::min(placed, row);
    isOld = true;
}
// Sums up only from the first stale row on. With padStart 20, gap 10 and sizes 100 and 50, the
// rows start at 20 and 130.
void RowList::place() {
    positions.resize(sizes.size());
    for (; placed < sizes.size(); ++placed)
        positions[placed] = placed ? positions[placed - 1] + sizes[placed - 1] + gap : padStart;
}
float RowList::positionOf(std::size_t row) {
    place();
    return positions.at(row);
}
float RowList::sizeOf(std::size_t row) const { return sizes.at(row); }
float RowList::length() {
    place();
    return (sizes.empty() ? 0 : positions.back() + sizes.back()) + padEnd;
}

// The row built for measuring joins the spare ones, where a later take of this kind finds it;
// `hasNewSpare` lets refresh switch it off until then.
float RowList::sizeOfKind(std::size_t row) {
    std::string kind(rows->kindOf(row));
    if (auto known = kindSizes.find(kind); known != kindSizes.end()) return known->second;
    Node& first = rows->make(row, node());
    Element& element = Element::on(first);
    element.layOutNow();
    spare[kind].emplace_back(first);
    hasNewSpare = true;
    return kindSizes[kind] = element.extent()[axis];
}

// Finds the last row that starts at or before the position, then steps on if that one ends before
// it. With rows from 20 to 120 and 130 to 180, 125 gives row 1, 5 gives row 0 and 185 none.
std::optional<std::size_t> RowList::rowAt(float position) {
    place();
    auto after = std::ranges::upper_bound(positions, position);
    std::size_t row = after == positions.begin() ? 0 : std::size_t(after - positions.begin()) - 1;
    if (row < sizes.size() && positions[row] + sizes[row] < position) ++row;
    return row < sizes.size() ? std::optional(row) : std::nullopt;
}

Node* RowList::nodeOf(std::size_t row) const {
    auto found = std::ranges::lower_bound(shown, row, {}, &Alive::row);
    return found != shown.end() && found->row == row ? found->node.get() : nullptr;
}
std::optional<std::size_t> RowList::rowOf(const Node& wanted) const {
    for (auto& row : shown)
        if (row.node == &wanted) return row.row;
    return std::nullopt;
}

// The content is as long as all rows and hangs at the start of the window.
void RowList::arrangeContent() {
    Element& element = *Element::of(node());
    bool isUpright = axis == Element::Y;
    float start = isUpright && !growsUpwards ? 1 : 0;
    if (element.at() == Place::fill || fractionOf(element.at())[axis] != start) {
        element.setPivot(isUpright ? Vec2(0.5f, start) : Vec2(0, 0.5f));
        element.setAt(!isUpright ? Place::left : growsUpwards ? Place::bottom : Place::top);
    }
    Extents size = element.size();
    Extent &along = isUpright ? size.height : size.width, &across = isUpright ? size.width : size.height;
    along = Extent::fixed(growsUpwards && view ? std::max(length(), view->window().extent().y) : length());
    if (across.kind != Extent::Kind::Fixed) across = {Extent::Kind::Fill};
    if (element.size() != size) element.setSize(size);
}

// Scrolling on moves a downward list up, an upward one down and a horizontal one left. The signs
// turn each into a growing offset; placeFor applies them the other way round.
float RowList::offset() const {
    Vec2 at = Element::of(node())->anchoredPosition();
    return axis != Element::Y ? -at.x : growsUpwards ? -at.y : at.y;
}

// --- keeping the right rows alive

void RowList::free(const Alive& row) {
    // The node may be gone by now. A living one stays active here, because the same pass may take
    // it again; refresh switches off what is left.
    if (!row.node) return;
    if (rows) rows->release(*row.node);
    spare[row.kind].push_back(row.node);
    hasNewSpare = true;
}

Node& RowList::take(std::size_t row, const std::string& kind) {
    auto& free = spare[kind];
    while (!free.empty()) {
        const Ref<Node> node = reusesNewest ? free.back() : free.front();
        if (reusesNewest)
            free.pop_back();
        else
            free.pop_front();
        if (!node) continue;
        node->setActive(true);
        return *node;
    }
    return rows->make(row, node());
}

// `position` counts from the list's start, but y grows upwards: in a downward list, 130 with size
// 50 becomes offsets from -180 to -130 below the top. The anchors stretch the row across the list.
void RowList::placeAsRow(Element& element, float position, float size) const {
    element.setFitting(false);
    if (growsUpwards) {
        element.setAnchors({0, 0}, {1, 0});
        element.setOffsets({0, position}, {0, position + size});
    } else if (axis == Element::Y) {
        element.setAnchors({0, 1}, {1, 1});
        element.setOffsets({0, -position - size}, {0, -position});
    } else {
        element.setAnchors({0, 0}, {0, 1});
        element.setOffsets({position, 0}, {position + size, 0});
    }
}
void RowList::put(const Alive& row) { placeAsRow(Element::on(*row.node), positionOf(row.row), sizes[row.row]); }

bool RowList::bindRows(float from, float to) {
    // Cleared before binding, as bind may resize rows and set it again; refresh then makes another
    // pass.
    bool wasOld = std::exchange(isOld, false), hasChanged = false;
    std::size_t begin = rowAt(from).value_or(sizes.size()), end = begin;
    while (end < sizes.size() && positions[end] <= to) ++end;
    std::erase_if(shown, [&](const Alive& row) {
        bool isGone = row.row < begin || row.row >= end || !row.node;
        if (isGone) free(row), hasChanged = true;
        return isGone;
    });

    std::vector<Alive> now;
    // Both `shown` and the range ascend, so one walk matches them. `shown` is replaced only after
    // the loop, so nodeOf still finds the kept rows if bind asks for them.
    for (std::size_t row = begin, old = 0; row < end; ++row) {
        if (old < shown.size() && shown[old].row == row) {
            now.push_back(shown[old++]);
            if (wasOld) put(now.back());
            continue;
        }
        hasChanged = true;
        std::string kind(rows->kindOf(row));
        Node& node = take(row, kind);
        now.push_back({row, node, std::move(kind)});
        put(now.back());
        rows->bind(row, node);
    }
    shown = std::move(now);
    return hasChanged;
}

void RowList::refresh() {
    if (!isActive()) return;
    bool hasChanged = false;
    for (int pass = 0; rows && pass < mostPasses; ++pass) {
        arrangeContent();
        // An aim lasts only as long as its scrolling; until then, changed places turn the scroll
        // to where the row is now.
        if (!arrival.isPending()) aim.reset();
        if (aim && isOld) view->redirect(placeFor(*aim));
        const Element& seen = view ? view->window() : *Element::of(node());
        const float beside = std::max(reach, seenBeside(seen, axis)), window = seen.extent()[axis], at = offset();
        // Done once no place is stale and the same stretch is in view. What is still stale after
        // the last pass stays marked for the next refresh.
        if (!isOld && at == lastOffset && window + beside == lastWindow) break;
        lastOffset = at, lastWindow = window + beside;
        hasChanged |= bindRows(at - beside, at + window + beside);
    }
    // Only now: most of those that left the window have come in again at its other end.
    if (std::exchange(hasNewSpare, false))
        for (auto& [kind, nodes] : spare)
            for (auto& node : nodes)
                if (node) node->setActive(false);
    if (hasChanged) orderNodes(), shownChanged();
}

// Each row is drawn over the one before it, whichever node it got: a card's shade falls behind the next card.
void RowList::orderNodes() {
    // Hands the sibling indices that the rows already hold round among them in ascending order: 5,
    // 2, 3 become 2, 3, 5.
    std::vector<std::size_t> places;
    for (const Alive& row : shown)
        if (row.node) places.push_back(row.node->siblingIndex());
    if (std::ranges::is_sorted(places)) return;
    std::ranges::sort(places);
    auto place = places.begin();
    for (const Alive& row : shown)
        if (row.node) row.node->setSiblingIndex(*place++);
}

float RowList::offsetAt(std::size_t row, float windowFraction, float rowFraction) {
    const float window = view->window().extent()[axis];
    // For the middle of a row at 1000 with size 100 in the middle of a window of 600: 1000 + 50 -
    // 300 = 750. A list shorter than the window gives 0.
    const float wanted = positionOf(row) + sizes[row] * rowFraction - window * windowFraction;
    return std::clamp(wanted, 0.0f, std::max(0.0f, length() - window));
}

Vec2 RowList::placeFor(const Aim& aim) {
    const float to = offsetAt(aim.row, aim.windowFraction, aim.rowFraction);
    Vec2 position = Element::of(node())->anchoredPosition();
    position[axis] = axis == Element::Y && !growsUpwards ? to : -to;
    return position;
}

Promise<> RowList::scrollTo(std::size_t row, Seconds duration, float windowFraction, float rowFraction) {
    if (!view || row >= sizes.size()) return Promise<>::resolved();
    refresh();
    view->window().layOutNow();
    aim = Aim{row, windowFraction, rowFraction};
    arrival = view->scrollTo(placeFor(*aim), duration);
    // At once: rows that come in there may take other sizes and push it away.
    for (int pass = 0; !arrival.isPending() && pass < mostPasses; ++pass) {
        // With `arrival` no longer pending, refresh drops `aim`, so the target is built anew from
        // the arguments and the sizes the rows have now.
        refresh();
        (void)view->scrollTo(placeFor({row, windowFraction, rowFraction}), Seconds(0));
    }
    return arrival;
}

}
