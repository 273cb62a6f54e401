/*
 * Turns a short list of timed eye and look positions into an animation clip, and works out such a
 * list for a hole from the way on which it is played. makeHoleFilm builds the nodes, fills in the
 * moments and calls make(), which samples placeBetween about once a frame and hands the clip to
 * the ClipPlayer on the same node. Later changes to the moments show up once make() runs again.
 */
#include "camera/CameraFilm.h"

#include "camera/CameraGround.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/math/Functions.h"

namespace Game {

static const ComponentClass<CameraFilm> cameraFilm("CameraFilm");

// A smooth way through all of the moments, at rest at both ends.
template <class Part>
static Vec3 placeBetween(const std::vector<CameraFilm::Moment>& moments, std::size_t i, float share, Part part) {
    const Vec3 &from = moments[i].*part, &to = moments[i + 1].*part;
    const float length = moments[i + 1].time - moments[i].time;
    // A middle moment is passed in the direction from the moment before it to the one after. The
    // factor scales that to this segment: with times 0, 1 and 3 the second moment gets a third of
    // it in the first segment and two thirds in the next, so the speed per second agrees on both
    // sides.
    auto speed = [&](std::size_t at) {
        if (at == 0 || at + 1 == moments.size()) return Vec3(0);
        return (moments[at + 1].*part - moments[at - 1].*part) *
               (length / (moments[at + 1].time - moments[at - 1].time));
    };
    const float t = share, t2 = t * t, t3 = t2 * t;
    return from * (2 * t3 - 3 * t2 + 1) + speed(i) * (t3 - 2 * t2 + t) + to * (3 * t2 - 2 * t3) +
           speed(i + 1) * (t3 - t2);
}

void CameraFilm::make() {
    constexpr float step = 1 / 60.0f;  // seconds between the values of the clip: a frame
    auto* player = node().get<ClipPlayer>();
    // With a part missing or fewer than two moments, the player keeps what it has.
    if (!player || node().children().empty() || moments.size() < 2) return;
    const std::string eye = node().children().front()->name();
    Clip clip;
    clip.name = name();
    clip.length = moments.back().time;
    clip.tracks = {{eye, Clip::Track::What::position, false, {}, {}},
                   {eye, Clip::Track::What::rotation, false, {}, {}}};
    for (std::size_t i = 0; i + 1 < moments.size(); ++i) {
        const float length = moments[i + 1].time - moments[i].time;
        // 0.04 seconds hold 2.4 frames and give two steps of 0.02; a segment shorter than a frame
        // still gets one.
        const int steps = std::max(int(length / step), 1);
        // One segment ends where the next starts, so later ones skip k = 0; otherwise the tracks
        // would hold that time twice.
        for (int k = i == 0 ? 0 : 1; k <= steps; ++k) {
            const float share = float(k) / float(steps);
            const Vec3 place = placeBetween(moments, i, share, &Moment::eye),
                       look = placeBetween(moments, i, share, &Moment::look);
            const Quat turn = lookRotation(look - place);
            for (auto& track : clip.tracks) track.times.push_back(moments[i].time + length * share);
            clip.tracks[0].values.push_back(Vec4(place, 0));
            clip.tracks[1].values.push_back({turn.x, turn.y, turn.z, turn.w});
        }
    }
    player->setClip(std::make_shared<Clip>(std::move(clip)));
}

// So many feet along the way, or beyond its end.
static Vec3 along(const std::vector<Vec3>& way, float feet) {
    for (std::size_t i = 1; i < way.size(); ++i) {
        const float step = glm::distance(way[i - 1], way[i]);
        // The last piece also takes what lies beyond it: on pieces of 100 and 200 feet, 350 feet
        // leave 250 for the second, 1.25 times its length. Two equal points would divide by zero,
        // hence the check of `step`.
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
    // make() names its tracks after the first child, so this node has to exist before it runs.
    Node::create("eye", &film);
    auto& player = film.add<ClipPlayer>();
    player.playsWhenEnabled = false;
    player.stop();
    auto& moments = film.add<CameraFilm>();
    for (int i = 0; i <= steps; ++i) {
        const float share = float(i) / steps;
        // Flattened, because the height comes from the lerp below. With `end` at 420 the five eyes
        // stand 90, 172.5, 255, 337.5 and 420 feet along the way, and 40 to 100 feet above the
        // pin.
        const Vec3 way = projectOnPlane(along(wayBack, lerp(nearest, end, share)) - pin, up);
        Vec3 eye = pin + rotation(lerp(aside, 0, share), up) * way + up * lerp(lowest, highest, share);
        if (const auto ground = CameraGround::below(eye)) eye.y = std::max(eye.y, ground->y + room);
        // Ten lifts of 15 feet at most; after that the eye is taken even if the flag is still
        // hidden.
        for (int lift = 0; lift < 10 && CameraGround::hides(eye, flag); ++lift) eye.y += room / 2;
        moments.moments.push_back({float(i), eye, flag});
    }
    moments.make();
    return &player;
}

}
