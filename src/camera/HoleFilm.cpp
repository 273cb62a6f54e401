/*
 * Builds a camera film for a hole from nothing but its way: five moments, a second apart, whose
 * eye draws back from the pin while it climbs and swings in behind the line of play. `along` gives
 * each place on the way, the ground queries then lift it, and `make` is called once the list is
 * full.
 */
#include "camera/HoleFilm.h"

#include "camera/CameraFilm.h"
#include "camera/CameraGround.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/math/Functions.h"

namespace Game {

// So many feet along the way, or beyond its end.
static Vec3 along(const std::vector<Vec3>& way, float feet) {
    for (std::size_t i = 1; i < way.size(); ++i) {
        const float step = glm::distance(way[i - 1], way[i]);
        // The last stretch also serves for what lies beyond it: on a way of 300 feet, 350 gives a
        // place 50 feet behind the tee.
        if (feet <= step || i + 1 == way.size())
            return step > 0 ? way[i - 1] + (way[i] - way[i - 1]) * (feet / step) : way[i];
        feet -= step;
    }
    return way.back();
}

ClipPlayer* makeHoleFilm(Node& hole, const std::vector<Vec3>& wayBack) {
    constexpr float nearest = 90, farthest = 420, behindTee = 50;  // feet from the pin; from the tee
    // Feet above the pin; `room` is above the ground.
    constexpr float lowest = 40, highest = 100, room = 30;
    constexpr float aside = 25;  // degrees around the flag, at the beginning
    constexpr int steps = 4;     // a second each
    if (wayBack.size() < 2) return nullptr;
    const Vec3 pin = wayBack.front(), flag = pin + up * 3.0f;
    float whole = behindTee;
    for (std::size_t i = 1; i < wayBack.size(); ++i) whole += glm::distance(wayBack[i - 1], wayBack[i]);
    const float end = std::min(whole, farthest);

    Node& film = Node::create("film", &hole);
    Node::create("eye", &film);
    auto& player = film.add<ClipPlayer>();
    player.playsWhenEnabled = false;
    player.stop();
    auto& moments = film.add<CameraFilm>();
    // With that way the eyes stand 90, 155, 220, 285 and 350 feet back, turned by 25 degrees down
    // to 0.
    for (int i = 0; i <= steps; ++i) {
        const float share = float(i) / steps;
        const Vec3 way = projectOnPlane(along(wayBack, lerp(nearest, end, share)) - pin, up);
        Vec3 eye = pin + rotation(lerp(aside, 0, share), up) * way + up * lerp(lowest, highest, share);
        if (const auto ground = CameraGround::below(eye)) eye.y = std::max(eye.y, ground->y + room);
        // Gives up after 150 feet, even if the flag is still hidden.
        for (int lift = 0; lift < 10 && CameraGround::hides(eye, flag); ++lift) eye.y += room / 2;
        moments.moments.push_back({float(i), eye, flag});
    }
    moments.make();
    return &player;
}

}
