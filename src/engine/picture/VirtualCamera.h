#pragma once
#include "engine/math/Vector.h"
#include "engine/object/Event.h"
#include "engine/world/Node.h"

namespace engine {

class Camera;

struct CameraPose {
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
    float field = 60;         // upright, degrees
    std::optional<Vec3> aim;  // the point that it looks at
};

// Places in a picture count from its middle: 1 is the right or the upper edge. `aspect` is its width by its height.

// Where the picture shows a point; none behind the eye.
std::optional<Vec2> placeInPicture(const CameraPose& pose, const Vec3& point, float aspect);

// The level view that shows what lies towards there at this place of the picture. None straight up and down.
std::optional<Quat> lookWithPlace(const Vec3& towards, const Vec2& place, float field, float aspect);

// The view on the way from one to another, `t` being the share of that way. It leads on a bow around the point, which
// goes straight from its one place in the picture to the other. Side angle, height angle and the logarithm of the
// distance change evenly, so that near and far both come in good time.
CameraPose between(const CameraPose& from, const CameraPose& to, const Vec3& around, float aspect, float t);

// Cameras that only say how they would look. A brain beside the real camera lets it take the view of the one that
// counts most, and leads it over smoothly when that changes:
//
//     Node chase  position=0,6,-20
//       + VirtualCamera  priority=10 field=44 follow=ball lookAt=ball
//       + FollowOffset  offset=0,6,-20 damping=0,0,1
//       + AimAtTarget

// How a virtual camera begins to follow: from where it stands, or beside a target that is moving already. That one is
// not left behind at once: damping sets in during the first second.
enum MotionStart { besideTarget = 0, atRest = 1 };

class VirtualCamera final : public Component {
public:
    // How the brain leads over to this camera.
    enum class Passage {
        straight,
        aroundTarget,    // on a bow around what both look at, not through it
        targetToTarget,  // from one target's place in the picture to the other's
    };

    int priority = 10;  // among equal ones the last enabled counts
    float field = 60;
    Ref<Node> follow, lookAt;
    Passage passage = Passage::straight;
    // Comes before its parts move it, with the seconds of the frame. Code that leads the camera itself does so here.
    Event<float> onPlacing;

    void force(const Vec3& position, const Quat& rotation);  // is there at once, whatever its parts would do
    CameraPose pose() const;

    void enabled() override;
    void disabled() override;
    static void describe(Fields<VirtualCamera>& f);

private:
    friend class CameraBrain;
    void step(float delta, float aspect);
    void begin(MotionStart start);
    bool isNew = true;  // takes its place without damping
};

// Keeps a virtual camera at an offset from what it follows.
class FollowOffset final : public Component {
public:
    enum class Frame {
        world,
        behind,  // level, ahead being the way from the camera to the target
        target,  // turns with it
    };
    Frame frame = Frame::behind;
    Vec3 offset{0, 0, -10};
    Vec3 damping{1};  // seconds until it has made up for nearly all of a sudden move, along each axis of the frame

    Vec3 step(const Vec3& position, const Node& target, float delta);
    void begin(MotionStart start) { goal.reset(), age = start; }
    static void describe(auto& f) {
        f("frame", &FollowOffset::frame), f("offset", &FollowOffset::offset), f("damping", &FollowOffset::damping);
    }

private:
    std::optional<Vec3> goal;  // of the last frame
    float age = 0;
};

// Turns a virtual camera to its target, beginning and ending softly.
class AimAtTarget final : public Component {
public:
    Vec3 offset{0};        // from the target, along its own axes
    Vec2 place{0};         // where the picture shows it; 1 is the right or upper edge
    Vec2 damping{0.5f};    // seconds until it has made up for nearly all of a sudden move, sideways and upright
    Vec2 softZone{0.8f};   // share of the picture around that place that the target never leaves while the camera turns
    float fastest = 1e6f;  // degrees a second; then the target may leave it all the same

    Quat step(const Quat& rotation, const Vec3& towards, float field, float aspect, float delta);
    void begin(MotionStart start) { wanted.reset(), speed = Vec2(0), age = start; }
    static void describe(Fields<AimAtTarget>& f);

private:
    std::optional<Vec2> wanted;  // in the last frame: to the right and down, degrees
    Vec2 speed{0};
    float age = 0;
};

class CameraBrain final : public Component {
public:
    enum class Style { cut, ease, linear };
    struct Blend {
        float duration = 0, passed = 0;
    };

    float blendTime = 2;  // seconds
    Style blendStyle = Style::ease;

    VirtualCamera* live() const { return current.get(); }
    bool isLive(const VirtualCamera& camera) const {
        return current.get() == &camera || (blend && source.get() == &camera);
    }
    const std::optional<Blend>& activeBlend() const { return blend; }
    // Has the last word on what is shown: keeps the eye above the ground.
    std::function<void(CameraPose&, float aspect)> correct;

    void disabled() override;  // begins anew the next time
    void lateUpdate() override;
    static void describe(auto& f) {
        f("blendTime", &CameraBrain::blendTime), f("blendStyle", &CameraBrain::blendStyle);
    }

private:
    void choose();

    Ref<VirtualCamera> current, source;
    CameraPose from, shown;  // where the blend began, followed while its camera is there
    std::optional<Blend> blend;
};

}
