#include "presentation/course/HolePicture.h"

#include "presentation/course/GroundRenderer.h"
#include "presentation/course/HoleShade.h"
#include "presentation/course/PlantRenderer.h"
#include "presentation/course/TuftRenderer.h"
#include "presentation/course/WaterRenderer.h"

namespace Game {

HolePicture::HolePicture(engine::Scenery& scenery, std::shared_ptr<const HoleScene> shown)
    : scenery(scenery), scene(std::move(shown)), groundHeights(*scene) {
    scenery.atmosphere.sun = scene->sun;
    scenery.atmosphere.waterHeight = scene->waterHeight;
    groundRenderer = std::make_unique<GroundRenderer>(scenery, *scene);
    plants = std::make_unique<PlantRenderer>(scenery, *scene);
    groundRenderer->values.set("shade", makeHoleShade(scenery, *scene, *groundRenderer, *plants));
    water = std::make_unique<WaterRenderer>(scenery, *scene, groundRenderer->values);
    tufts = std::make_unique<TuftRenderer>(scenery, *scene, groundHeights, groundRenderer->values);
    markRenderer = std::make_unique<MarkRenderer>(scenery, *groundRenderer, groundHeights);
    scenery.add(*this);
}

HolePicture::~HolePicture() { scenery.remove(*this); }

void HolePicture::prepare(engine::Scenery&, const engine::View& view) {
    water->isMirrorRenewed = renewsMirror;
    water->hasMirror = showsMirror;
    water->prepare(scenery, view);
}

void HolePicture::draw(engine::Scenery&, const engine::View& view, engine::DrawList& list) {
    groundRenderer->draw(view, list);
    if (showsPlants) plants->draw(view, list);
    tufts->draw(view, list);
    water->draw(view, list);
    markRenderer->draw(view, marks, list);
}

void HolePicture::receive(const engine::View& view, const Vec3& low, const Vec3& high, const engine::DrawItem& decal,
                          engine::DrawList& list) {
    groundRenderer->drawAgain(view, low, high, decal, list);
}

}
