#include "engine/picture/VirtualCamera.h"

#include "engine/picture/Camera.h"
#include "engine/tween/Tween.h"
#include "engine/world/World.h"

namespace engine {

namespace {
const ComponentClass<VirtualCamera> virtualCamera("VirtualCamera");
const ComponentClass<FollowOffset> followOffset("FollowOffset");
const ComponentClass<AimAtTarget> aimAtTarget("AimAtTarget");
const ComponentClass<CameraBrain> cameraBrain("CameraBrain");

// In the order in which they were enabled.
struct VirtualCameras {
    std::vector<VirtualCamera*> all;
};

// The share of a gap that is closed in this time, when 1 % of it is left after `damping` seconds.
float closed(float damping, float delta) { return damping > 0 ? 1 - std::exp(-4.6f * delta / damping) : 1; }

Vec3 level(const Vec3& direction) { return normalized(Vec3(direction.x, 0, direction.z)); }

// Around the pivot: angle, distance and height change, each by itself.
Vec3 around(const Vec3& pivot, const Vec3& from, const Vec3& to, float t) {
    Vec3 a = from - pivot, b = to - pivot;
    float turn = signedAngle(level(a), level(b), up);
    float distance = mix(glm::length(Vec2(a.x, a.z)), glm::length(Vec2(b.x, b.z)), t);
    return pivot + rotation(turn * t, up) * level(a) * distance + up * mix(a.y, b.y, t);
}

CameraPose between(const CameraPose& from, const CameraPose& to, VirtualCamera::Passage passage, bool isSameTarget,
                   float t) {
    CameraPose pose{mix(from.position, to.position, t), glm::slerp(from.rotation, to.rotation, t),
                    mix(from.field, to.field, t), to.aim};
    if (!from.aim || !to.aim) return pose;
    pose.aim = mix(*from.aim, *to.aim, t);
    if (passage == VirtualCamera::Passage::aroundTarget)
        pose.position = around(*pose.aim, from.position, to.position, t);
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
    isNew = false;
}

CameraPose VirtualCamera::pose() const {
    CameraPose pose{node().position(), node().rotation(), field, {}};
    if (lookAt) pose.aim = lookAt->position();
    return pose;
}

void VirtualCamera::enabled() {
    isNew = true;
    world().part<VirtualCameras>().all.push_back(this);
}
void VirtualCamera::disabled() { std::erase(world().part<VirtualCameras>().all, this); }

void VirtualCamera::step(float delta, float aspect) {
    constexpr float atOnce = 1e6f;
    if (std::exchange(isNew, false)) delta = atOnce;
    if (auto* body = node().get<FollowOffset>(); body && follow)
        node().setPosition(body->step(node().position(), *follow, delta));
    auto* aim = node().get<AimAtTarget>();
    if (!lookAt || !aim) return;
    Vec3 towards = lookAt->position() + lookAt->rotation() * aim->offset - node().position();
    node().setRotation(aim->step(node().rotation(), towards, field, aspect, delta));
}

Vec3 FollowOffset::step(const Vec3& position, const Node& target, float delta) const {
    Vec3 ahead = level(target.position() - position);
    Quat axes = frame == Frame::target                       ? target.rotation()
                : frame == Frame::behind && ahead != Vec3(0) ? lookRotation(ahead)
                                                             : Quat(1, 0, 0, 0);
    Vec3 gap = glm::inverse(axes) * (target.position() + axes * offset - position);
    for (int axis = 0; axis < 3; ++axis) gap[axis] *= closed(damping[axis], delta);
    return position + axes * gap;
}

Quat AimAtTarget::step(const Quat& rotation, const Vec3& towards, float field, float aspect, float delta) const {
    if (normalized(towards) == Vec3(0)) return rotation;
    // How far the target is off the middle, sideways and upright, in degrees; the camera itself never rolls.
    Vec3 now = eulerAngles(lookRotation(rotation * forward)), wanted = eulerAngles(lookRotation(towards));
    Vec2 off{std::remainder(wanted.y - now.y, 360.0f), std::remainder(wanted.x - now.x, 360.0f)};
    float edge = std::tan(glm::radians(field / 2));
    Vec2 most = glm::degrees(glm::atan(softZone * Vec2(edge * aspect, edge)));
    for (int axis = 0; axis < 2; ++axis)
        off[axis] = glm::clamp(off[axis] * (1 - closed(damping[axis], delta)), -most[axis], most[axis]);
    return eulerRotation({wanted.x - off.y, wanted.y - off.x, 0});
}

// The first camera after none is there at once.
void CameraBrain::choose() {
    VirtualCamera* best = nullptr;
    for (VirtualCamera* camera : world().part<VirtualCameras>().all)
        if (!best || camera->priority >= best->priority) best = camera;
    if (best == current.get()) return;
    bool isFirst = !current && !blend;
    source = blend ? Ref<VirtualCamera>() : current;
    from = shown;
    current = best;
    blend.reset();
    if (best && !isFirst && blendStyle != Style::cut && blendTime > 0) blend = Blend{blendTime, 0};
}

void CameraBrain::lateUpdate() {
    Camera* output = node().get<Camera>();
    if (!output) return;
    float delta = world().time.delta;
    View view = output->view();
    for (VirtualCamera* camera : std::vector<VirtualCamera*>(world().part<VirtualCameras>().all))
        camera->step(delta, float(view.width) / float(view.height));
    choose();
    if (!current) return;

    shown = current->pose();
    if (blend) {
        blend->passed += delta;
        if (source) from = source->pose();
        float t = std::min(blend->passed / blend->duration, 1.0f);
        bool isSameTarget = source && source->lookAt.get() == current->lookAt.get();
        shown = between(from, shown, current->passage, isSameTarget,
                        blendStyle == Style::linear ? t : eased(Ease::inOutQuad, t));
        if (t == 1) blend.reset();
    }
    node().setPosition(shown.position), node().setRotation(shown.rotation);
    output->field = shown.field;
}

void VirtualCamera::describe(Fields<VirtualCamera>& f) {
    f("priority", &VirtualCamera::priority), f("field", &VirtualCamera::field);
    f.optional("follow", &VirtualCamera::follow), f.optional("lookAt", &VirtualCamera::lookAt);
    f("passage", &VirtualCamera::passage);
}
void FollowOffset::describe(Fields<FollowOffset>& f) {
    f("frame", &FollowOffset::frame), f("offset", &FollowOffset::offset), f("damping", &FollowOffset::damping);
}
void AimAtTarget::describe(Fields<AimAtTarget>& f) {
    f("offset", &AimAtTarget::offset), f("damping", &AimAtTarget::damping), f("softZone", &AimAtTarget::softZone);
}
void CameraBrain::describe(Fields<CameraBrain>& f) {
    f("blendTime", &CameraBrain::blendTime), f("blendStyle", &CameraBrain::blendStyle);
}
}
