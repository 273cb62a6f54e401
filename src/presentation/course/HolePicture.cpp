/*
 * Puts the renderers of one hole together and gives them to a Scenery as one drawable. The
 * constructor builds them from the plain scene, then show uploads them step by step, draws the
 * shade, sets light and air, and joins the scenery last. After that, prepare moves the clouds and
 * readies the water, and draw hands the view to each renderer. Values under place.shared belong to
 * whichever hole was shown last, which is why the destructor looks for another one before it
 * clears them.
 */
#include "presentation/course/HolePicture.h"

#include "engine/files/Content.h"
#include "engine/object/LoadedThing.h"
#include "engine/picture/Material.h"
#include "engine/picture/PictureFile.h"
#include "engine/picture/SceneShader.h"
#include "engine/world/World.h"
#include "presentation/course/GroundRenderer.h"
#include "presentation/course/HoleShade.h"
#include "presentation/course/InTheWay.h"
#include "presentation/course/LandmarkRenderer.h"
#include "presentation/course/PlantRenderer.h"
#include "presentation/course/TuftRenderer.h"
#include "presentation/course/WaterRenderer.h"

namespace Game {

// Takes away what was there before.
static void showAir(Scenery& place, const HoleDay& day) {
    for (const char* name : AirNames::sky) place.shared.remove(name);
    place.shared.remove(AirNames::fogTint);
    if (!day.sky.empty()) {
        const auto material = place.world.part<Materials>().find("skies/" + day.sky);
        for (const char* name : AirNames::sky)
            if (const auto* color = material->values.find(name)) place.shared.set(name, *color);
    }
    if (!day.fog) return;
    place.shared.set(AirNames::fogTint, inLight(day.fog->FogTint));
    place.shared.set(AirNames::fogReach, Vec2(day.fog->getFogStartDistance(), day.fog->FogFalloff));
}

// Water, tufts and marks take the ground renderer or its values, and members are made in the order
// of their declaration: groundRenderer must stay declared before them, and groundHeights before
// all that use it.
HolePicture::HolePicture(std::shared_ptr<const HoleScene> shown)
    : scene(std::move(shown)),
      groundHeights(*scene),
      hasFelt(scene->rails.has_value()),
      groundRenderer(std::make_unique<GroundRenderer>(*scene)),
      plants(std::make_unique<PlantRenderer>(*scene)),
      landmarks(std::make_unique<LandmarkRenderer>(*scene, groundHeights)),
      water(std::make_unique<WaterRenderer>(*scene, groundRenderer->values)),
      tufts(std::make_unique<TuftRenderer>(*scene, groundHeights, groundRenderer->values)),
      markRenderer(std::make_unique<MarkRenderer>(*groundRenderer, groundHeights)) {
    // Kept apart because the scene is let go at the end of show. With more than one golden plant
    // the last counts.
    for (const auto& plant : scene->plants)
        if (plant.isGolden) goldenTree = plant.foot;
}

HolePicture::~HolePicture() {
    if (!scenery) return;
    // Leaves first, so that the search below meets other holes and not this one.
    scenery->remove(*this);
    for (const Drawable* left : scenery->all())
        if (dynamic_cast<const HolePicture*>(left)) return;  // it came later, with a light and an air of its own
    for (const char* name : {"groundShade", "square", "_DayLight"}) scenery->shared.remove(name);
    showAir(*scenery, {});
}

// Each co_await may hand the frame back, so the picture must outlive the routine. It can run once,
// because it gives up the scene at its end.
Routine HolePicture::show(Scenery& place) {
    co_await groundRenderer->upload(place);
    plants->upload(place);
    landmarks->upload(place);
    co_await nextFrame();
    // Needs ground, plants and landmarks uploaded, since it draws their shade from them.
    co_await drawHoleShade(place, scene, *groundRenderer, *plants, *landmarks);
    water->upload(place);
    tufts->upload(place);
    markRenderer->upload(place);
    // Set after the last pause: a picture dropped halfway has no scenery yet, and its destructor
    // leaves the shared values of the hole before it alone.
    scenery = &place;
    place.atmosphere.sun = scene->sun;
    place.atmosphere.waterHeight = scene->waterHeight;
    const Morning& morning = scene->morning;
    place.atmosphere.haze = morning.haze;
    place.shared.set("_DayLight", Vec2(scene->day.light, scene->day.gold));
    place.atmosphere.sky = {morning.clouds, morning.mountains, morning.turn};
    showAir(place, scene->day);
    if (!scene->day.shades.empty()) takeShades(place, scene->day.shades);
    driftedAt = place.seconds;
    // Joins last, so no frame draws a hole that is half uploaded.
    place.add(*this);
    scene = nullptr;
}

void HolePicture::takeShades(Scenery& place, const std::string& name) {
    const Image read = readPicture(place.world.part<Content>(), "clouds/" + name);
    // An empty picture leaves the ground without shades of clouds; the hole is shown all the same.
    if (read.isEmpty()) return;
    // Repeats, because the drift grows without end and runs past the picture's edge.
    const TexturePointer shades = place.device().texture(read, Filter::Mipmaps, Wrap::Repeat);
    LoadedThing::isCalled(shades.get(), "clouds/" + name);
    groundRenderer->values.set("shades", shades);
}

void HolePicture::showAtOnce(Scenery& place) {
    // Steps through the pauses in one go, so the caller waits for the whole work.
    for (Routine steps = show(place); steps.step();) {
    }
}

// Shades of clouds go with the wind. Another wind changes their way from here on, not where they are.
void HolePicture::driftClouds(Scenery& place) {
    constexpr float perUnit = 40, mostOfSun = 0.4f;  // feet a second; share
    const Properties& values = place.shared;
    const float speed = values.get<float>("_CloudShadowBaseSpeed") +
                        values.get<float>("_CloudShadowWindSensitivity") * values.get<float>("_GlobalWindStrength");
    const Vec4 wind = values.get("_GlobalWindDir", Vec4(1, 0, 0, 0));
    // Adds the way since the last frame: speed 0.5 is 20 feet a second, so 0.1 s with a wind of
    // length 1 moves them by 2 feet. A clock that went back counts as no time.
    cloudDrift += Vec2(wind.x, wind.z) * (speed * perUnit * float(std::max(place.seconds - driftedAt, 0.0)));
    driftedAt = place.seconds;
    // Intensity 0.3 takes 0.24 of the sun; 0.6 would take 0.48 and is held at 0.4.
    const float strength = std::min(values.get<float>("_CloudShadowIntensity") * 0.8f, mostOfSun);
    groundRenderer->values.set("clouds", Vec4(cloudDrift, strength, 1 / values.get("_CloudShadowScale", 1.0f)));
}

void HolePicture::prepare(Scenery& place, const View& view) {
    driftClouds(place);
    place.world.part<WatchedBall>().place = marks.watchedBall;
    // Whatever stands on the ground stands in its shade.
    place.shared.set("groundShade", groundRenderer->values.get<TexturePointer>("shade"));
    place.shared.set("square", groundRenderer->values.get<Vec4>("square"));
    // Both switches must be set before the water prepares itself with them. Low quality goes
    // without the mirror whatever showsMirror says.
    water->isMirrorRenewed = renewsMirror;
    water->hasMirror = showsMirror && place.quality != PictureQuality::low;
    water->prepare(place, view);
}

void HolePicture::draw(Scenery& place, const View& view, DrawList& list) {
    groundRenderer->draw(view, list);
    plants->isSparse = tufts->isSparse = place.quality == PictureQuality::low;
    if (showsPlants) plants->draw(view, marks.watchedBall, list);
    landmarks->draw(view, marks.watchedBall, list);
    tufts->draw(view, marks.watchedBall, Clearing::all(place.world), list);
    water->draw(view, list);
    markRenderer->draw(view, marks, BallTraces::all(place.world), list);
}

// A decal falls on the ground alone: it is drawn again between low and high with the decal's item.
void HolePicture::receive(const View& view, const Vec3& low, const Vec3& high, const DrawItem& decal, DrawList& list) {
    groundRenderer->drawAgain(view, low, high, decal, list);
}

}
