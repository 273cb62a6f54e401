#include "Places.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "Borders.h"
#include "Woods.h"
#include "engine/math/Functions.h"

namespace Game::coursemaker {

namespace {

// Aims along the route, from where a short drive ends to the green. A ball runs on: none has water right behind it.
struct Aims {
    std::vector<Vec3> places;
    std::vector<std::size_t> beforeCarries;  // the last of them before water that only a long shot crosses

    explicit Aims(const Land& land) {
        constexpr float first = 360, apart = 90, run = 80, dry = 14, stride = 5;  // feet
        const Way& way = land.design.way;
        auto isOpen = [&](float along) {
            for (float behind = 0; behind <= run; behind += stride)
                if (land.site(way.at({std::min(along + behind, way.length()), 0})).water < dry) return false;
            return true;
        };
        float last = -apart;
        for (float along = std::min(first, way.length()); along < way.length() - apart / 2; along += stride) {
            if (!isOpen(along)) continue;
            const bool isBeforeCarry = !isOpen(along + stride);
            if (along < last + apart && !isBeforeCarry) continue;
            if (isBeforeCarry) beforeCarries.push_back(places.size());
            places.push_back(land.ground(way.at({along, 0})));
            last = along;
        }
        places.push_back(land.ground(way.at({way.length(), 0})));
    }

    // Where curves start, counted as the game does: by the distance to the pin.
    std::vector<int> curveStarts(Vec3 pin) const {
        std::vector<int> starts{0};
        for (std::size_t place : beforeCarries) {
            auto isNearer = [&](const Vec3& other) {
                return glm::distance(other, pin) < glm::distance(places[place], pin);
            };
            starts.push_back(int(std::count_if(places.begin(), places.end(), isNearer)));
        }
        std::sort(starts.begin(), starts.end());
        return starts;
    }
};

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

HolePlaces findPlaces(const Survey& survey, const SolidGround& ground) {
    const Land& land = survey.land;
    const Design& hole = land.design;
    HolePlaces places;
    places.par = hole.par;
    places.sun = sunDirection(hole);
    const Vec2 ahead = hole.way.direction(0);
    places.direction = engine::arcTangent2(ahead.x, ahead.y) * engine::toDegrees;
    for (Vec2 tee : hole.tees) places.tees.push_back(land.ground(tee));
    for (Vec2 pin : hole.pins) places.pins.push_back(land.ground(pin));
    const Aims aims(land);
    places.aimerLocators = aims.places;
    places.aimerCurves = aims.curveStarts(places.pins[0]);
    for (const Vec3& pin : places.pins)
        if (aims.curveStarts(pin) != places.aimerCurves)
            throw std::runtime_error("the order of the aims before a carry must be the same for all pins");
    places.fairwayCameras = fairwayCameras(land);
    places.greenCameras = greenCameras(land);
    Borders borders(survey, ground);
    places.outerBoundary = borders.outer;
    places.cameraBoundary = borders.camera;
    places.hazards = borders.hazards;
    return places;
}
}
