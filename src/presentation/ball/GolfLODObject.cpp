#include "engine/math/Functions.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "physics/ball/BallParts.h"
#include "physics/course/CourseParts.h"
#include "physics/course/GolfTee.h"

namespace Game {

// Levels of detail of a small thing, the nearest first. Feet, for a camera that sees 60 degrees.
class GolfLODObjectSettings : public Component {
public:
    struct Level {
        float distance = 0;         // farthest camera for this level; the last one takes what is left
        bool requireInView = true;  // before the camera
        bool requireMinDotForward = false;
        float minDotForward = 0.95f;  // cosine between the camera's way and the thing
        std::string shaderKeyword;
        bool enableRenderer = true, enableShadows = true;

        static void describe(Fields<Level>& f);
    };
    std::vector<Level> lods;
    static void describe(auto& f) { f("lods", &GolfLODObjectSettings::lods); }
};

// Balls and tees are seen in the hand and from the far end of a drive: chooses in each frame how they are drawn.
class GolfLODObject : public Component, public BallDetailApi, public DetailLevelsApi {
public:
    Ref<GolfLODObjectSettings> settings;
    Ref<MeshRenderer> meshRenderer;
    std::vector<Ref<MeshRenderer>> otherRenderers;  // that are seen as long as it is
    Ref<Node> projectedShadow;

    void applySettings(Object* newSettings) override;
    void forceLODOverride(int level) override;  // holds until it is cleared
    void clearForcedLOD(bool recalculateNewLOD) override;

    void update() override { checkLOD(); }
    static void describe(Fields<GolfLODObject>& f);

private:
    void checkLOD();
    int levelFor(const Node& camera) const;
    void applyNewLOD(int level);

    int lod = -1;
    bool forcedLOD = false;
    bool hidesShadow = false;      // a ball on its tee has none of its own, and gets none here
    MaterialPointer seenMaterial;  // another part may give the renderer a new one
    std::string keyword;           // that is on
};

static const ComponentClass<GolfLODObjectSettings> golfLODObjectSettings("GolfLODObjectSettings");
static const ComponentClass<GolfLODObject> golfLODObject("GolfLODObject");

void GolfLODObjectSettings::Level::describe(Fields<Level>& f) {
    f("distance", &Level::distance);
    f("requireInView", &Level::requireInView);
    f("requireMinDotForward", &Level::requireMinDotForward);
    f("minDotForward", &Level::minDotForward);
    f("shaderKeyword", &Level::shaderKeyword);
    f("enableRenderer", &Level::enableRenderer);
    f("enableShadows", &Level::enableShadows);
}

void GolfLODObject::describe(Fields<GolfLODObject>& f) {
    f.optional("settings", &GolfLODObject::settings);
    f("meshRenderer", &GolfLODObject::meshRenderer);
    f.optional("otherRenderers", &GolfLODObject::otherRenderers);
    f.optional("projectedShadow", &GolfLODObject::projectedShadow);
}

void GolfLODObject::applySettings(Object* newSettings) {
    settings = dynamic_cast<GolfLODObjectSettings*>(newSettings);
    checkLOD();
}

void GolfLODObject::forceLODOverride(int level) {
    forcedLOD = true;
    applyNewLOD(level);
}

void GolfLODObject::clearForcedLOD(bool recalculateNewLOD) {
    forcedLOD = false;
    if (recalculateNewLOD) checkLOD();
}

int GolfLODObject::levelFor(const Node& camera) const {
    constexpr float usualField = 60;
    const Camera* lens = camera.get<Camera>();
    const float zoom = tangent((lens ? lens->field : usualField) / 2 * degrees) / tangent(usualField / 2 * degrees);
    const Vec3 way = node().position() - camera.position();
    const float far = glm::length(way) * std::max(zoom, 0.001f), ahead = glm::dot(way, camera.forward());
    const int last = int(settings->lods.size()) - 1;
    for (int i = 0; i < last; ++i) {
        const auto& level = settings->lods[std::size_t(i)];
        if (far <= level.distance && (ahead > 0 || !level.requireInView) &&
            (!level.requireMinDotForward || ahead >= level.minDotForward * glm::length(way)))
            return i;
    }
    return last;
}

void GolfLODObject::checkLOD() {
    auto& cameras = CourseParts::current().cameras;
    const Node* camera = cameras ? cameras->currentCamera() : nullptr;
    if (forcedLOD || !camera || !settings || settings->lods.empty()) return;
    const int level = levelFor(*camera);
    if (level != lod || (meshRenderer && meshRenderer->sharedMaterial() != seenMaterial)) applyNewLOD(level);
}

void GolfLODObject::applyNewLOD(int level) {
    if (!settings || level < 0 || level >= int(settings->lods.size())) return;
    const auto& shown = settings->lods[std::size_t(level)];
    lod = level;
    for (auto& other : otherRenderers) other->setEnabled(shown.enableRenderer);
    if (meshRenderer) {
        meshRenderer->setEnabled(shown.enableRenderer);
        if (shown.shaderKeyword != keyword || !shown.shaderKeyword.empty()) {
            Material& material = meshRenderer->ownMaterial();
            if (!keyword.empty()) material.disable(keyword);
            keyword = shown.shaderKeyword;
            if (!keyword.empty()) material.enable(keyword);
        }
        seenMaterial = meshRenderer->sharedMaterial();
    }
    if (!projectedShadow) return;
    if (!shown.enableShadows && projectedShadow->isActive()) {
        projectedShadow->setActive(false);
        hidesShadow = true;
    } else if (shown.enableShadows && std::exchange(hidesShadow, false)) {
        projectedShadow->setActive(true);
    }
}

}
