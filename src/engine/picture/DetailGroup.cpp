/*
 * Ties renderers to a group of levels and gives each its share in a view, by comparing the thing's
 * height in the picture with the levels' borders in their order.
 */
#include "engine/picture/DetailGroup.h"

#include "engine/world/World.h"

namespace engine {

static const ComponentClass<DetailGroup> detailGroup("DetailGroup");

void DetailGroup::setLevels(std::vector<Level> levels) {
    // Old ties go first, so that a renderer in both lists ends up tied to this group.
    for (Level& level : all)
        for (auto& renderer : level.renderers)
            if (renderer) renderer->detailGroup = nullptr;
    all = std::move(levels);
    for (Level& level : all)
        for (auto& renderer : level.renderers)
            if (renderer) renderer->detailGroup = this;
}

float DetailGroup::heightIn(const View& view) const {
    const Mat4& place = node().worldMatrix();
    const float scale =
        std::max({glm::length(Vec3(place[0])), glm::length(Vec3(place[1])), glm::length(Vec3(place[2]))});
    return size * scale / std::max(view.pixelAt(node().toWorld(middle)) * float(view.height), 1e-6f);
}

float DetailGroup::shareOf(const Renderer& renderer, const View& view) const {
    if (!isActive()) return 1;
    const float height = heightIn(view);
    // With softness 0.2 and a border of 0.5, a height of 0.45 gives 0.25; from 0.6 on it is 1.
    auto above = [&](float border) {
        return softness > 0       ? glm::clamp((height - border) / softness + 0.5f, 0.0f, 1.0f)
               : height >= border ? 1.0f
                                  : 0.0f;
    };
    const float most = left ? left(view) : 1;
    float before = 0;  // what the finer levels take
    for (const Level& level : all) {
        // If the next border is 0.1, the next level gets 1 - 0.25 = 0.75 there, so both add up to
        // 1.
        const float share = above(level.until);
        for (const auto& one : level.renderers)
            if (one.get() == &renderer) return std::max(share - before, 0.0f) * most;
        before = share;
    }
    // A renderer in no level shows in full, whatever `left` says.
    return 1;
}

void DetailGroup::describe(Fields<DetailGroup>& f) {
    f.optional("size", &DetailGroup::size);
    f.optional("middle", &DetailGroup::middle);
    f.optional("softness", &DetailGroup::softness);
    f.optional("levels", &DetailGroup::all);
}

}
