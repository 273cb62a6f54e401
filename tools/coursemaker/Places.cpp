#include "Places.h"

#include <algorithm>
#include <cmath>

#include "Borders.h"
#include "Woods.h"
#include "engine/math/Functions.h"

namespace Game::coursemaker {

// Aims along the route, out of the water, from where a short drive ends to the green.
static std::vector<Vec3> aimerLocators(const Land& land) {
    constexpr float first = 360, apart = 90, dry = 14;  // feet
    const Way& way = land.design.way;
    std::vector<Vec3> locators;
    for (float along = std::min(first, way.length()); along < way.length() - apart / 2; along += apart) {
        const Vec2 place = way.at({along, 0});
        if (land.site(place).water > dry) locators.push_back(land.ground(place));
    }
    locators.push_back(land.ground(way.at({way.length(), 0})));
    return locators;
}

static std::vector<Vec3> fairwayCameras(const Land& land) {
    constexpr float apart = 260, beside = 74, above = 15;
    const Way& way = land.design.way;
    std::vector<Vec3> cameras;
    float side = float(-land.design.goldenSide);
    for (float along = 420; along < way.length() - 100; along += apart, side = -side) {
        Way::Place place{along, side * beside};
        if (land.site(way.at(place)).water < 10) place.side = -place.side;
        cameras.push_back(land.ground(way.at(place)) + Vec3(0, above, 0));
    }
    return cameras;
}

static std::vector<Vec3> greenCameras(const Land& land) {
    constexpr int count = 8;
    constexpr float away = 78, above = 13;
    std::vector<Vec3> cameras;
    for (int i = 0; i < count; ++i) {
        const float turn = 2 * engine::pi * float(i) / count;
        const Vec2 place = land.design.green.centre() + Vec2(engine::sine(turn), engine::cosine(turn)) * away;
        Vec3 camera = land.ground(place);
        camera.y = std::max(camera.y, land.design.greenHeight - 4) + above;  // over water, too, it sees the green
        cameras.push_back(camera);
    }
    return cameras;
}

HolePlaces findPlaces(const Survey& survey) {
    const Land& land = survey.land;
    const Design& hole = land.design;
    HolePlaces places;
    places.par = hole.par;
    places.sun = sunDirection(hole);
    const Vec2 ahead = hole.way.direction(0);
    places.direction = engine::arcTangent2(ahead.x, ahead.y) * engine::toDegrees;
    for (Vec2 tee : hole.tees) places.tees.push_back(land.ground(tee));
    for (Vec2 pin : hole.pins) places.pins.push_back(land.ground(pin));
    places.aimerLocators = aimerLocators(land);
    places.fairwayCameras = fairwayCameras(land);
    places.greenCameras = greenCameras(land);
    Borders borders(survey);
    places.outerBoundary = borders.outer;
    places.cameraBoundary = borders.camera;
    places.hazards = borders.hazards;
    return places;
}

}
