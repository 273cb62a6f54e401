#include "Places.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "Borders.h"
#include "engine/math/Functions.h"
#include "presentation/course/TreeMeshes.h"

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

namespace {

// Cameras that see a long shot come down: beyond the place, high above the ground and beside the line.
class FairwayCameras {
public:
    FairwayCameras(const Land& land, const std::vector<Plant>& plants) : land(land), plants(plants) {
        constexpr float drive = 800, second = 690, leastLeft = 150;  // feet that they take, and to the green
        const float length = land.design.way.length();
        for (float along = drive; along < length - leastLeft; along += second) addFor(along);
    }
    std::vector<Vec3> places;

private:
    // One on each side where the sight is free, or the better one.
    void addFor(float along) {
        constexpr float up = 45, furthest = 300, nearest = 200, widest = 80, closest = 50;
        struct Found {
            Vec3 eye;
            int hidden = 1000;
        };
        Found found[2];
        for (int side : {0, 1})
            for (float beyond = nearest; beyond <= furthest; beyond += 20)
                for (float aside = closest; aside <= widest; aside += 10) {
                    const Vec2 place = land.design.way.at({along + beyond, side ? aside : -aside});
                    const Vec3 eye = land.ground(place) + Vec3(0, up, 0);
                    const int hidden = countHidden(eye, along);
                    if (hidden < found[side].hidden) found[side] = {eye, hidden};
                }
        const int least = std::min(found[0].hidden, found[1].hidden);
        for (const Found& camera : found)
            if (camera.hidden == least) places.push_back(camera.eye);
    }

    // Of the places around the landing.
    int countHidden(const Vec3& eye, float along) const {
        int hidden = 0;
        for (float ahead : {-90.0f, -45.0f, 0.0f, 45.0f})
            for (float side : {-40.0f, 0.0f, 40.0f})
                hidden += isHidden(eye, land.ground(land.design.way.at({along + ahead, side})) + Vec3(0, 2, 0));
        return hidden;
    }

    bool isHidden(const Vec3& eye, const Vec3& target) const {
        constexpr float stride = 12, room = 4;  // feet
        const Vec3 way = target - eye;
        const Vec2 flat(way.x, way.z);
        for (float far = stride; far < glm::length(way) - stride; far += stride) {
            const Vec3 at = eye + way * (far / glm::length(way));
            if (land.height({at.x, at.z}) > at.y) return true;
        }
        for (const Plant& plant : plants) {
            if (plant.kind == Plant::Kind::Grove) continue;
            const auto kind = HoleScene::Plant::Kind(plant.kind);
            const Vec2 to(plant.foot.x - eye.x, plant.foot.z - eye.z);
            const float share = std::clamp(glm::dot(to, flat) / glm::dot(flat, flat), 0.0f, 1.0f);
            if (glm::length(to - flat * share) < treeRadius(kind) * plant.scale + room &&
                eye.y + way.y * share < plant.foot.y + treeHeight(kind) * plant.scale + room)
                return true;
        }
        return false;
    }

    const Land& land;
    const std::vector<Plant>& plants;
};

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

// Scenes have places in thousandths of a foot. The server judges by the outlines that are written beside them, and a
// ball on the very edge must not be lost for one of the two only.
static HolePlaces::Outline asInScene(HolePlaces::Outline outline) {
    for (Vec2& point : outline)
        for (float* side : {&point.x, &point.y}) *side = float(std::round(double(*side) * 1000) / 1000);
    return outline;
}

HolePlaces findPlaces(const Survey& survey, const SolidGround& ground, const std::vector<Plant>& plants) {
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
    places.fairwayCameras = FairwayCameras(land, plants).places;
    places.greenCameras = greenCameras(land);
    Borders borders(survey, ground);
    places.outerBoundary = asInScene(borders.outer);
    places.cameraBoundary = asInScene(borders.camera);
    for (auto& hazard : borders.hazards) places.hazards.push_back(asInScene(hazard));
    places.morning = hole.morning;
    for (const auto& landmark : hole.landmarks) {
        Vec3 foot = land.ground(landmark.place);
        foot.y = std::max(foot.y, 0.0f);  // what stands in a lake is measured from its surface
        // Their fronts look back at the tee.
        places.landmarks.push_back({landmark.kind, foot, places.direction + landmark.turn, landmark.scale});
    }
    return places;
}
}
