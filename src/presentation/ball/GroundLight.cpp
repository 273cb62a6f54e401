#include "presentation/ball/GroundLight.h"

#include "physics/course/CourseManager.h"
#include "presentation/ball/BallGroundRaytracer.h"

namespace Game {

// The colour that a kind of ground throws back. A hole names its own in HoleLightParams.
class LightProbe : public Component {
public:
    Color color;
    static void describe(auto& f) { f("color", &LightProbe::color); }
};
static const ComponentClass<LightProbe> lightProbeClass("LightProbe");

// Without probes it is the colour of grass or sand as they are drawn.
static Color groundColor(const Hole& hole, TerrainType terrain) {
    constexpr Color sand = Color::rgb(0xEED9AE), grass = Color::rgb(0x9DB56C);
    const auto probe = [](const Ref<Node>& node) { return node ? node->get<LightProbe>() : nullptr; };
    const LightProbe *onGrass = probe(hole.HoleLightParams.TerrainProbe),
                     *onSand = probe(hole.HoleLightParams.BunkerProbe);
    const bool isSand = terrain == TerrainType::Bunker;
    if (isSand && onSand) return onSand->color;
    if (onGrass) return onGrass->color;
    return isSand ? sand : grass;
}

Vec3 groundLight(const Hole& hole, TerrainType terrain) {
    constexpr float much = 0.9f;
    const Vec3 light(inLight(groundColor(hole, terrain)));
    const float grey = glm::dot(light, Vec3(0.3f, 0.59f, 0.11f));
    return (light - grey * 0.75f) * much;  // mostly its colour, and a little light
}

// A ball that lies in the sand takes on a little of its colour from below, and so on grass. Stands below the ball.
class BallGroundMaterialHandler : public Component {
public:
    Ref<MeshRenderer> drawnBall;
    Ref<BallGroundRaytracer> ballGroundRaytracer;
    static void describe(auto& f) {
        f("drawnBall", &BallGroundMaterialHandler::drawnBall);
        f("ballGroundRaytracer", &BallGroundMaterialHandler::ballGroundRaytracer);
    }

private:
    void update() override;
    Vec3 shown{0};
    std::optional<double> shownSince;  // the ray after which nothing was left to change
};
static const ComponentClass<BallGroundMaterialHandler> ballGroundMaterialHandler("BallGroundMaterialHandler");

void BallGroundMaterialHandler::update() {
    constexpr float oldest = 0.333f, moved = 0.025f, range = 5;  // seconds, feet, feet
    constexpr float near = 0.5f, away = 2.75f;                   // feet above the ground: from all to nothing
    constexpr float perSecond = 10;
    auto* courses = CourseManager::instance();
    const Hole* hole = courses ? courses->CurrentHole.get() : nullptr;
    if (!hole) return;
    const auto& below = ballGroundRaytracer->getRaytraceWithinTimeAndDist(oldest, moved, range);
    if (shownSince == below.timestamp) return;
    const float share = below.hasGroundInfo ? glm::smoothstep(away, near, below.distFromBottom) : 0;
    const Vec3 wanted = groundLight(*hole, below.terrain) * share;
    if (shown == wanted) {
        shownSince = below.timestamp;
        return;
    }
    const Vec3 left = (wanted - shown) * std::max(1 - perSecond * world().time.delta, 0.0f);
    shown = glm::length(left) < 0.002f ? wanted : wanted - left;
    drawnBall->values.set("groundLight", shown);
}

}
