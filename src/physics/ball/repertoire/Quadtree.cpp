/*
 * Stores items in a tree of rectangles, where a node that holds too many is split into four equal
 * quarters. An item sinks into the smallest existing quarter that wholly contains it; one that
 * crosses a dividing line, or lies outside the root, stays in the node it has reached. Searches
 * therefore look at a node's own items as well as its quarters, and leave out quarters too far
 * away to matter.
 */
#include "physics/ball/repertoire/Quadtree.h"

#include <algorithm>

namespace Game {

static constexpr int deepestQuadrant = 24;  // items at one and the same place would split for ever

void Quadtree::Insert(const QuadItem& item) {
    // Goes up in each node on the way down, so the root's count is the total.
    ++Count;
    if (Quadtree* quadrant = WhichQuadrantFits(item.Bounds)) return quadrant->Insert(item);
    Items.push_back(item);
    if (int(Items.size()) <= NodeCapacity || depth >= deepestQuadrant) return;
    if (!Quadrants) Subdivide();
    // The test also does the moving: a held item is put into its quarter, then dropped here. Items
    // on a dividing line remain, so a node may keep more than NodeCapacity.
    std::erase_if(Items, [this](const QuadItem& held) {
        Quadtree* quadrant = WhichQuadrantFits(held.Bounds);
        if (quadrant) quadrant->Insert(held);
        return quadrant != nullptr;
    });
}

Quadtree* Quadtree::WhichQuadrantFits(const GroundRect& rect) const {
    // Far edges do not belong to a quarter. In a node from 0 to 16, a rectangle from 4 to 8 fits
    // neither half, while a point at 8 goes to the second.
    if (Quadrants)
        for (auto& quadrant : *Quadrants)
            if (TotallyContains(quadrant->Bounds, rect)) return quadrant.get();
    return nullptr;
}

Quadtree* Quadtree::WhichQuadrantFits(const Vec2& point) const {
    return WhichQuadrantFits(GroundRect{point.x, point.y, 0, 0});
}

// Only for a node without quarters, as new ones replace the old with all they hold. Moving the
// items down is left to Insert.
void Quadtree::Subdivide() {
    float w = Bounds.width / 2, h = Bounds.height / 2, x = Bounds.x, y = Bounds.y;
    Quadrants = std::make_unique<std::array<std::unique_ptr<Quadtree>, 4>>();
    const GroundRect areas[] = {{x + w, y, w, h}, {x, y, w, h}, {x + w, y + h, w, h}, {x, y + h, w, h}};
    for (std::size_t i = 0; i < 4; ++i) (*Quadrants)[i].reset(new Quadtree(areas[i], NodeCapacity, depth + 1));
}

std::vector<QuadItem> Quadtree::GetAllObjects() const {
    std::vector<QuadItem> found;
    collect(found);
    return found;
}

void Quadtree::collect(std::vector<QuadItem>& found) const {
    found.insert(found.end(), Items.begin(), Items.end());
    if (Quadrants)
        for (auto& quadrant : *Quadrants) quadrant->collect(found);
}

std::vector<QuadItem> Quadtree::QueryRange(const GroundRect& range) const {
    std::vector<QuadItem> found;
    collect(range, found);
    return found;
}

void Quadtree::collect(const GroundRect& range, std::vector<QuadItem>& found) const {
    if (Quadrants)
        for (auto& quadrant : *Quadrants)
            if (quadrant->Bounds.Overlaps(range)) quadrant->collect(range, found);
    for (auto& item : Items)
        if (item.Bounds.Overlaps(range)) found.push_back(item);
}

std::optional<QuadItem> Quadtree::NearestNeighbor(const Vec2& point) const {
    NNRecord best;
    nearest(point, best);
    return best.Item;
}

void Quadtree::nearest(const Vec2& point, NNRecord& best) const {
    // Infinite at first, so no node is skipped until an item is found. Each nearer item shrinks
    // it, and a node further off than this on either axis cannot hold a nearer centre.
    float reach = std::sqrt(best.Distance);
    if (point.x < Bounds.x - reach || point.x > Bounds.xMax() + reach || point.y < Bounds.y - reach ||
        point.y > Bounds.yMax() + reach)
        return;
    for (auto& item : Items) {
        Vec2 way = item.Bounds.center() - point;
        float distance = glm::dot(way, way);
        if (distance < best.Distance) best = {item, distance};
    }
    if (Quadrants)
        for (auto& quadrant : *Quadrants) quadrant->nearest(point, best);
}

void Quadtree::CleanMemory() {
    Items.shrink_to_fit();
    if (Quadrants)
        for (auto& quadrant : *Quadrants) quadrant->CleanMemory();
}

void Quadtree::DrawTree(DebugShapes& shapes, std::optional<Color> quadColor, std::optional<Color> itemColor) const {
    auto line = [&](float x1, float y1, float x2, float y2) {
        shapes.lines.push_back({{x1, 0, y1}, {x2, 0, y2}, *quadColor});
    };
    float x = Bounds.x, y = Bounds.y, right = Bounds.xMax(), top = Bounds.yMax();
    Vec2 middle = Bounds.center();
    // Only the root draws its outline, as the crosses of split nodes form the other borders.
    if (quadColor && depth == 0)
        line(x, y, right, y), line(right, y, right, top), line(right, top, x, top), line(x, top, x, y);
    if (quadColor && Quadrants) line(x, middle.y, right, middle.y), line(middle.x, y, middle.x, top);
    if (itemColor)
        for (auto& item : Items)
            shapes.spheres.push_back(
                {ToVector3(item.Bounds.center()), std::max(item.Bounds.width / 2, 1.0f), *itemColor});
    if (Quadrants)
        for (auto& quadrant : *Quadrants) quadrant->DrawTree(shapes, quadColor, itemColor);
}

}
