#include "presentation/ball/GolfLODObject.h"

#include "engine/math/Functions.h"
#include "engine/picture/Camera.h"
#include "physics/course/CourseParts.h"

namespace Game {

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
