/*
 * Finds how much of a thing is left while it stands between the eye and the ball, and queues
 * things that are only partly left. SeenThrough hooks leftBefore into its node's DetailGroup, so
 * the share is worked out afresh for the view at hand.
 */
#include "presentation/course/InTheWay.h"

#include "engine/picture/DetailGroup.h"
#include "engine/world/World.h"

namespace Game {

using engine::Vec2;

float leftBefore(const Vec3& ball, const Vec3& eye, const Vec3& foot, float height, float radius) {
    constexpr float least = 0.2f, room = 6;  // feet around the thing in which it fades
    const Vec3 way = ball - eye;
    const Vec2 flat(way.x, way.z), to(foot.x - eye.x, foot.z - eye.z);
    const float length = glm::dot(flat, flat);
    if (length < 1) return 1;
    const float share = glm::clamp(glm::dot(to, flat) / length, 0.0f, 1.0f);
    const float aside = glm::length(to - flat * share) - radius, above = eye.y + way.y * share - foot.y - height;
    return glm::clamp(std::max(aside, above) / room, least, 1.0f);
}

void drawFaint(engine::DrawItem item, engine::DrawList& list) {
    // After the transparent things, so that balls and trails are already there to shine through.
    item.queue = (engine::Queue::transparent + engine::Queue::overlay) / 2;
    item.state.writesColor = false;  // first only how far its front is
    list.add(item);
    item.order = 1;
    item.state.writesColor = true;
    item.state.writesDepth = false;
    item.state.blend = engine::Blend::Normal;
    list.add(item);
}

static const engine::ComponentClass<SeenThrough> seenThroughClass("SeenThrough");

void SeenThrough::created() {
    auto* group = node().get<engine::DetailGroup>();
    if (!group) return;
    group->left = [this](const engine::View& view) {
        const auto& ball = world().part<WatchedBall>().place;
        const float scale = glm::length(Vec3(node().worldMatrix()[0]));
        return ball ? leftBefore(*ball, view.eye, node().position(), height * scale, radius * scale) : 1;
    };
}

}
