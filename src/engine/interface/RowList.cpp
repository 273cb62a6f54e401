#include "engine/interface/RowList.h"

#include "engine/interface/Canvas.h"

namespace engine {

namespace { const ComponentClass<RowList> rowListClass("RowList"); }

void RowList::created() {
    Element::on(node());
    view = node().findAbove<ScrollView>();
    if (view && !view->content) view->content = Element::of(node());
}

void RowList::destroyed() { rows = nullptr; }

void RowList::setSource(Source* source) {
    rows = source;
    reset();
}

void RowList::reset() {
    for (auto& row : shown) free(row);
    shown.clear();
    sizes.clear();
    if (rows)
        for (std::size_t i = 0, count = rows->count(); i < count; ++i) sizes.push_back(rows->sizeOf(i));
    placed = 0;
    isOld = true;
}

void RowList::inserted(std::size_t first, std::size_t count) {
    std::vector<float> more;
    for (std::size_t i = first; i < first + count; ++i) more.push_back(rows->sizeOf(i));
    sizes.insert(sizes.begin() + std::ptrdiff_t(first), more.begin(), more.end());
    for (auto& row : shown)
        if (row.row >= first) row.row += count;
    placed = std::min(placed, first);
    isOld = true;
}

void RowList::removed(std::size_t first, std::size_t count) {
    for (auto& row : shown)
        if (row.row >= first && row.row < first + count) free(row);
    std::erase_if(shown, [&](const Alive& row) { return row.row >= first && row.row < first + count; });
    for (auto& row : shown)
        if (row.row >= first + count) row.row -= count;
    sizes.erase(sizes.begin() + std::ptrdiff_t(first), sizes.begin() + std::ptrdiff_t(first + count));
    placed = std::min(placed, first);
    isOld = true;
}

void RowList::resized(std::size_t row, float size, Edge keep) {
    if (sizes[row] == size) return;
    float growth = size - sizes[row];
    sizes[row] = size;
    placed = std::min(placed, row);
    isOld = true;
    if (keep == Edge::Start || !view) return;
    arrangeContent();
    Element& element = *Element::of(node());
    Vec2 to = element.anchoredPosition();
    to[axis] += axis == Element::Y ? growth : -growth;
    element.setAnchoredPosition(to);
}

void RowList::changed(std::size_t row) {
    if (Node* node = nodeOf(row)) rows->bind(row, *node);
}

// --- places

void RowList::place() {
    positions.resize(sizes.size());
    for (; placed < sizes.size(); ++placed)
        positions[placed] = placed ? positions[placed - 1] + sizes[placed - 1] + gap : padStart;
}
float RowList::positionOf(std::size_t row) {
    place();
    return positions.at(row);
}
float RowList::sizeOf(std::size_t row) { return sizes.at(row); }
float RowList::length() {
    place();
    return sizes.empty() ? padStart + padEnd : positions.back() + sizes.back() + padEnd;
}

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

// The content is as long as all rows; it hangs at the start of the window and is as wide as that.
void RowList::arrangeContent() {
    Element& element = *Element::of(node());
    float wanted = length();
    Vec2 from = axis == Element::Y ? Vec2(0, 1) : Vec2(0, 0), to = axis == Element::Y ? Vec2(1, 1) : Vec2(0, 1);
    Vec2 delta = axis == Element::Y ? Vec2(0, wanted) : Vec2(wanted, 0);
    if (element.anchorMin() == from && element.anchorMax() == to && element.sizeDelta() == delta) return;
    bool isFirst = element.anchorMin() != from || element.anchorMax() != to;
    element.setFitting(false);
    if (isFirst) {
        element.setPivot(axis == Element::Y ? Vec2(0.5f, 1) : Vec2(0, 0.5f));
        element.setAnchors(from, to);
        element.setAnchoredPosition(Vec2(0));
    }
    element.setSizeDelta(delta);
}

float RowList::offset() {
    const Element& element = *Element::of(node());
    return axis == Element::Y ? element.anchoredPosition().y : -element.anchoredPosition().x;
}

// --- keeping the right rows alive

void RowList::free(Alive& row) {
    if (!row.node) return;
    if (rows) rows->release(row.row, *row.node);
    if (!row.node) return;
    row.node->setActive(false);
    spare[row.kind].push_back(row.node);
}

void RowList::put(const Alive& row) {
    Element& element = Element::on(*row.node);
    float position = positionOf(row.row), size = sizes[row.row];
    element.setFitting(false);
    if (axis == Element::Y) {
        element.setAnchors({0, 1}, {1, 1});
        element.setOffsets({0, -position - size}, {0, -position});
    } else {
        element.setAnchors({0, 0}, {0, 1});
        element.setOffsets({position, 0}, {position + size, 0});
    }
}

void RowList::refresh() {
    if (!rows || !isActive()) return;
    arrangeContent();
    float window = view ? view->window().extent()[axis] : Element::of(node())->extent()[axis], at = offset();
    if (!isOld && at == lastOffset && window == lastWindow) return;
    bool wasOld = std::exchange(isOld, false);
    lastOffset = at, lastWindow = window;

    auto first = rowAt(at - reach);
    std::size_t begin = first.value_or(sizes.size()), end = begin;
    while (end < sizes.size() && positions[end] <= at + window + reach) ++end;
    bool hasChanged = false;
    for (auto& row : shown)
        if (row.row < begin || row.row >= end || !row.node) free(row), hasChanged = true;
    std::erase_if(shown, [&](const Alive& row) { return row.row < begin || row.row >= end || !row.node; });

    std::vector<Alive> now;
    for (std::size_t row = begin, old = 0; row < end; ++row) {
        if (old < shown.size() && shown[old].row == row) {
            now.push_back(shown[old++]);
            if (wasOld) put(now.back());
            continue;
        }
        hasChanged = true;
        std::string kind(rows->kindOf(row));
        auto& free = spare[kind];
        Node* node = nullptr;
        while (!node && !free.empty()) {
            node = (reusesNewest ? free.back() : free.front()).get();
            reusesNewest ? free.pop_back() : free.pop_front();
        }
        if (!node) node = &rows->make(row, this->node());
        now.push_back({row, node, std::move(kind)});
        node->setActive(true);
        put(now.back());
        rows->bind(row, *node);
    }
    shown = std::move(now);
    if (hasChanged) shownChanged();
}

Promise<> RowList::scrollTo(std::size_t row, Seconds duration, float windowFraction, float rowFraction) {
    if (!view || row >= sizes.size()) return Promise<>::resolved();
    arrangeContent();
    if (Canvas* canvas = view->window().canvas()) canvas->layOutNow();
    float to = positionOf(row) + sizes[row] * rowFraction - view->window().extent()[axis] * windowFraction;
    Vec2 position = Element::of(node())->anchoredPosition();
    position[axis] = axis == Element::Y ? to : -to;
    return view->scrollTo(position, duration);
}

}
