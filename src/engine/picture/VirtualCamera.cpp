/*
 * Moves virtual cameras and lets one real camera show the best of them. In each late update the
 * brain steps the enabled cameras: FollowOffset places each one, then AimAtTarget turns it from
 * that new place. The brain then chooses by priority, blends from the last picture or a still
 * active source, and writes the result to its own node and camera. The free functions work out
 * poses in which a target keeps a wanted place in the picture. Places run from -1 to 1 across the
 * picture, and most angles are in degrees.
 */
#include "engine/picture/VirtualCamera.h"

#include "engine/math/Functions.h"
#include "engine/picture/Camera.h"
#include "engine/tween/Tween.h"
#include "engine/world/World.h"

namespace engine {

namespace {

constexpr float least = 0.01f;  // feet: nearer than that, a direction says nothing

// Half the picture's size one foot ahead: a field of 90 degrees with aspect 0.5 gives (0.5, 1).
Vec2 halfPicture(float field, float aspect) {
    const float upright = tangent(field / 2 * degrees);
    return {upright * aspect, upright};
}

Vec3 levelled(const Vec3& way) { return normalized(Vec3(way.x, 0, way.z)); }

Vec3 onBow(const Vec3& a, const Vec3& b, float t) {
    const float from = glm::length(a), to = glm::length(b);
    // With one end at the middle there is no direction to turn from, and the ratio of distances
    // would fail, so it goes straight.
    if (from < least || to < least) return mix(a, b, t);
    // An end right above or below has no level direction and borrows the other's, so that it rises
    // without a turn.
    const Vec3 start = levelled(a) == Vec3(0) ? levelled(b) : levelled(a),
               end = levelled(b) == Vec3(0) ? start : levelled(b);
    const float height =
        mix(arcSine(glm::clamp(a.y / from, -1.0f, 1.0f)), arcSine(glm::clamp(b.y / to, -1.0f, 1.0f)), t);
    const Vec3 side = rotation(signedAngle(start, end, up) * t, up) * start;
    // The distance changes by equal ratios: from 4 to 16 feet, halfway is 4 * 4^0.5 = 8.
    return (side * cosine(height) + up * sine(height)) * (from * power(to / from, t));
}

}

std::optional<Vec2> placeInPicture(const CameraPose& pose, const Vec3& point, float aspect) {
    const Vec3 seen = glm::inverse(pose.rotation) * (point - pose.position);
    // What is behind the eye, or almost level with it, has no place.
    if (seen.z < least) return {};
    return Vec2(seen.x, seen.y) / seen.z / halfPicture(pose.field, aspect);
}

// Finds the rotation without roll that shows the direction at this place. There is none when the
// direction is straight up or down, or zero.
std::optional<Quat> lookWithPlace(const Vec3& towards, const Vec2& place, float field, float aspect) {
    const Vec3 direction = normalized(towards), ahead = levelled(towards);
    if (ahead == Vec3(0)) return {};
    const Vec2 off = place * halfPicture(field, aspect);
    const float length = std::sqrt(1 + glm::dot(off, off)), rise = direction.y * length / std::sqrt(1 + off.y * off.y);
    // The place is off the middle by an angle, and the camera tilts by that much less. At field 90
    // and place (0, 0.5) the target is shown arcTangent(0.5) = 26.6 degrees above the middle. The
    // clamp takes the steepest tilt when no tilt would do.
    const float height = arcSine(glm::clamp(rise, -1.0f, 1.0f)) - arcTangent(off.y);
    const float turn = arcTangent2(off.x, cosine(height) - off.y * sine(height)) * toDegrees;
    return lookRotation(rotation(-turn, up) * ahead * cosine(height) + up * sine(height));
}

CameraPose between(const CameraPose& from, const CameraPose& to, const Vec3& around, float aspect, float t) {
    CameraPose pose;
    pose.position = around + onBow(from.position - around, to.position - around, t);
    pose.field = mix(from.field, to.field, t);
    // Stands only when the target is outside the view at either end, or when no look without roll
    // exists.
    pose.rotation = glm::slerp(from.rotation, to.rotation, t);
    pose.aim = around;
    const auto start = placeInPicture(from, around, aspect), end = placeInPicture(to, around, aspect);
    if (start && end)
        if (auto look = lookWithPlace(around - pose.position, mix(*start, *end, t), pose.field, aspect))
            pose.rotation = *look;
    return pose;
}

namespace {
const ComponentClass<VirtualCamera> virtualCamera("VirtualCamera");
const ComponentClass<FollowOffset> followOffset("FollowOffset");
const ComponentClass<AimAtTarget> aimAtTarget("AimAtTarget");
const ComponentClass<CameraBrain> cameraBrain("CameraBrain");

// In the order in which they were enabled.
struct VirtualCameras {
    std::vector<VirtualCamera*> all;
};

// The share of its damping that a camera has in its first second.
float shareOfDamping(float& age, float delta) {
    // A step of a second or more does not age it, so the huge first step of a new camera doesn't
    // use up this soft start. At age 0 the share is 0, and the camera sits on its goal.
    if (delta < 1) age = std::min(age + delta, 1.0f);
    return glm::smoothstep(0.0f, 1.0f, age);
}

// The share of a gap that is closed in this time, when 1 % of it is left after `damping` seconds.
float closed(float damping, float delta) { return damping > 0 ? 1 - std::exp(-4.6f * delta / damping) : 1; }

CameraPose passed(const CameraPose& from, const CameraPose& to, VirtualCamera::Passage passage, bool isSameTarget,
                  float aspect, float t) {
    // Turning around a point needs one at both ends. Otherwise the position goes straight.
    if (from.aim && to.aim && passage == VirtualCamera::Passage::aroundTarget)
        return between(from, to, mix(*from.aim, *to.aim, t), aspect, t);
    CameraPose pose{mix(from.position, to.position, t), glm::slerp(from.rotation, to.rotation, t),
                    mix(from.field, to.field, t), to.aim};
    if (!from.aim || !to.aim) return pose;
    pose.aim = mix(*from.aim, *to.aim, t);
    // With two different targets the rotation already mixed above is kept, rather than following a
    // point between them.
    if (!isSameTarget && passage == VirtualCamera::Passage::straight) return pose;
    // The target keeps its place in the picture: only what each camera is off it gets mixed.
    auto off = [](const CameraPose& pose) {
        return glm::inverse(lookRotation(*pose.aim - pose.position)) * pose.rotation;
    };
    pose.rotation = lookRotation(*pose.aim - pose.position) * glm::slerp(off(from), off(to), t);
    return pose;
}
}

void VirtualCamera::force(const Vec3& position, const Quat& rotation) {
    node().setPosition(position), node().setRotation(rotation);
    // Else the next step would take the camera for a new one and put it straight at its goal.
    isNew = false;
    begin(atRest);
}

void VirtualCamera::begin(MotionStart start) {
    if (auto* body = node().get<FollowOffset>()) body->begin(start);
    if (auto* aim = node().get<AimAtTarget>()) aim->begin(start);
}

CameraPose VirtualCamera::pose() const {
    CameraPose pose{node().position(), node().rotation(), field, {}};
    if (lookAt) pose.aim = lookAt->position();
    return pose;
}

void VirtualCamera::enabled() {
    isNew = true;
    // The order matters: choose() takes the later of two cameras with equal priority.
    world().part<VirtualCameras>().all.push_back(this);
}
void VirtualCamera::disabled() { std::erase(world().part<VirtualCameras>().all, this); }

void VirtualCamera::step(float delta, float aspect) {
    onPlacing(delta);
    constexpr float atOnce = 1e6f;
    // A million seconds close any gap, so a camera just enabled starts at its goal instead of
    // travelling there.
    if (std::exchange(isNew, false)) delta = atOnce, begin(besideTarget);
    if (auto* body = node().get<FollowOffset>(); body && follow)
        node().setPosition(body->step(node().position(), *follow, delta));
    auto* aim = node().get<AimAtTarget>();
    if (!lookAt || !aim) return;
    // Measured from the position just set above; the other order would aim from the place of the
    // last frame.
    Vec3 towards = lookAt->position() + lookAt->rotation() * aim->offset - node().position();
    node().setRotation(aim->step(node().rotation(), towards, field, aspect, delta));
}

// The goal moves evenly within a frame. So a long frame ends where two short ones do, and nothing trembles when their
// lengths differ.
Vec3 FollowOffset::step(const Vec3& position, const Node& target, float delta) {
    Vec3 ahead = levelled(target.position() - position);
    // A camera right above its target has no direction behind it, and falls back to the world's
    // axes.
    Quat axes = frame == Frame::target                       ? target.rotation()
                : frame == Frame::behind && ahead != Vec3(0) ? lookRotation(ahead)
                                                             : Quat(1, 0, 0, 0);
    // The goal is stored even when no time passes. On the first call the old goal is the new one,
    // so it seems to stand still.
    const Vec3 now = target.position() + axes * offset, before = std::exchange(goal, now).value_or(now);
    if (delta <= 0) return position;
    // Measured along these axes, so that each has its own damping.
    const Vec3 gap = glm::inverse(axes) * (position - before), way = glm::inverse(axes) * (now - before);
    const Vec3 held = damping * shareOfDamping(age, delta);
    Vec3 left(0);  // to the goal
    for (int axis = 0; axis < 3; ++axis) {
        if (held[axis] <= 0) continue;
        // How far a camera trails a goal in steady motion: at 10 feet a second and damping 0.46 it
        // is 10 * 0.46 / 4.6 = 1 foot. The gap fades towards this lag, not towards zero.
        const float lag = way[axis] / delta * held[axis] / 4.6f;
        left[axis] = (gap[axis] + lag) * (1 - closed(held[axis], delta)) - lag;
    }
    return now + axes * left;
}

// Draws the view along like a spring that never swings past its goal; the goal moves evenly within a frame.
Quat AimAtTarget::step(const Quat& rotation, const Vec3& towards, float field, float aspect, float delta) {
    const auto look = lookWithPlace(towards, place, field, aspect);
    if (!look || delta <= 0) return rotation;
    // Brings a difference to the short way round: 350 degrees become -10.
    auto turned = [](float angle) { return std::remainder(angle, 360.0f); };
    // To the right and down, in degrees; the camera itself never rolls.
    const Vec3 from = eulerAngles(lookRotation(rotation * forward)), to = eulerAngles(*look);
    const Vec2 now(from.y, from.x), goal(to.y, to.x), before = std::exchange(wanted, goal).value_or(goal);
    const float edge = std::tan(glm::radians(field / 2));
    // The furthest that the view may be off its goal, as an angle: soft zone 0.5 at field 90
    // allows 26.6 degrees upright.
    const Vec2 most = glm::degrees(glm::atan(softZone * Vec2(edge * aspect, edge)));
    const Vec2 slowed = damping * shareOfDamping(age, delta);
    Vec2 next(0);
    for (int axis = 0; axis < 2; ++axis) {
        const float way = turned(goal[axis] - before[axis]), gap = turned(now[axis] - before[axis]);
        float left = 0, pace = 0;  // beyond the goal at the end of the frame, and the speed there
        if (slowed[axis] > 0) {
            // 6.6 leaves (1 + 6.6) * e^-6.6, about 1 % of a gap, after the damping time. The lag
            // is how far such a spring trails a goal that moves at an even pace.
            const float pull = 6.6f / slowed[axis], goalPace = way / delta, lag = 2 * goalPace / pull;
            const float start = gap + lag, push = speed[axis] - goalPace + pull * start;
            const float fade = std::exp(-pull * delta);
            left = (start + push * delta) * fade - lag;
            pace = goalPace + (speed[axis] - goalPace - pull * push * delta) * fade;
        }
        // Both are counted from the old goal, so the turn is the goal's own way, plus what may be
        // left, less the gap at the start.
        const float held = glm::clamp(left, -most[axis], most[axis]), free = way + held - gap;
        const float turn = glm::clamp(free, -fastest * delta, fastest * delta);
        // When a limit cut the turn, the real speed is kept; the spring would otherwise go on with
        // a speed that the camera never had.
        speed[axis] = slowed[axis] > 0 && (held != left || turn != free) ? turn / delta : pace;
        next[axis] = now[axis] + turn;
    }
    return eulerRotation({next.y, next.x, 0});
}

// The first camera after none is there at once.
void CameraBrain::choose() {
    VirtualCamera* best = nullptr;
    for (VirtualCamera* camera : world().part<VirtualCameras>().all)
        if (!best || camera->priority >= best->priority) best = camera;
    // An unchanged choice leaves a running blend alone.
    if (best == current.get()) return;
    bool isFirst = !current && !blend;
    // A change in the middle of a blend starts from the picture as last shown, held in from.
    // Following the old camera instead would make the picture jump.
    source = blend ? Ref<VirtualCamera>() : current;
    from = shown;
    current = best;
    blend.reset();
    if (best && !isFirst && blendStyle != Style::cut && blendTime > 0) blend = Blend{blendTime, 0};
}

void CameraBrain::disabled() {
    // Makes the next camera chosen count as the first, so it is shown without a blend.
    current = source = nullptr;
    blend.reset();
}

void CameraBrain::lateUpdate() {
    Camera* output = node().get<Camera>();
    if (!output) return;
    const float delta = world().time.delta;
    const View view = output->view();
    const float aspect = float(view.width) / float(view.height);
    // Goes through a copy, because onPlacing may switch cameras on or off, which changes the list.
    // Cameras not shown are stepped too, so that one chosen later is already in place.
    for (VirtualCamera* camera : std::vector<VirtualCamera*>(world().part<VirtualCameras>().all))
        camera->step(delta, aspect);
    choose();
    if (!current) return;

    shown = current->pose();
    if (blend) {
        blend->passed += delta;
        // A camera that has been switched off is led on beside the target, so that the picture does not stop for it.
        if (source && source->isActive()) {
            from = source->pose();
        } else if (current->passage == VirtualCamera::Passage::aroundTarget && from.aim && shown.aim) {
            // Adds what the target has moved since the last frame; storing the new aim keeps that
            // from being added twice.
            from.position += *shown.aim - *from.aim;
            from.aim = shown.aim;
        }
        float t = std::min(blend->passed / blend->duration, 1.0f);
        bool isSameTarget = source && source->lookAt.get() == current->lookAt.get();
        shown = passed(from, shown, current->passage, isSameTarget, aspect,
                       blendStyle == Style::linear ? t : eased(Ease::inOutQuad, t));
        // The min above makes t exactly 1 at the end, so the comparison is sure to hold.
        if (t == 1) blend.reset();
    }
    if (correct) correct(shown, aspect);
    node().setPosition(shown.position), node().setRotation(shown.rotation);
    output->field = shown.field;
}

void VirtualCamera::describe(Fields<VirtualCamera>& f) {
    f("priority", &VirtualCamera::priority), f("field", &VirtualCamera::field);
    f.optional("follow", &VirtualCamera::follow), f.optional("lookAt", &VirtualCamera::lookAt);
    f("passage", &VirtualCamera::passage);
}
// Names the settings alone; the state of the motion, such as speed and wanted, is left out.
void AimAtTarget::describe(Fields<AimAtTarget>& f) {
    f("offset", &AimAtTarget::offset), f("place", &AimAtTarget::place), f("damping", &AimAtTarget::damping);
    f("softZone", &AimAtTarget::softZone), f("fastest", &AimAtTarget::fastest);
}
}
