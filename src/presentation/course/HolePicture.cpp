#include "presentation/course/HolePicture.h"

#include "presentation/course/GroundRenderer.h"
#include "presentation/course/HoleShade.h"
#include "presentation/course/PlantRenderer.h"
#include "presentation/course/TuftRenderer.h"
#include "presentation/course/WaterRenderer.h"

namespace Game {

HolePicture::HolePicture(engine::Picture& picture, std::shared_ptr<const HoleScene> shown)
    : picture(picture), scene(std::move(shown)), groundHeights(*scene) {
    picture.atmosphere.sun = scene->sun;
    picture.atmosphere.waterHeight = scene->waterHeight;
    groundRenderer = std::make_unique<GroundRenderer>(picture, *scene);
    plants = std::make_unique<PlantRenderer>(picture, *scene);
    groundRenderer->values.set("shade", makeHoleShade(picture, *scene, *groundRenderer, *plants));
    water = std::make_unique<WaterRenderer>(picture, *scene, groundRenderer->values);
    tufts = std::make_unique<TuftRenderer>(picture, *scene, groundHeights, groundRenderer->values);
    picture.add(*this);
}

HolePicture::~HolePicture() { picture.remove(*this); }

void HolePicture::prepare(engine::Picture&, const engine::View& view) { water->prepare(picture, view); }

void HolePicture::draw(engine::Picture&, const engine::View& view, engine::DrawList& list) {
    groundRenderer->draw(view, list);
    plants->draw(view, list);
    tufts->draw(view, list);
    water->draw(view, list);
}

}
