#include "camera/CameraFilm.h"

#include "engine/animation/ClipPlayer.h"

namespace Game {

static const ComponentClass<CameraFilm> cameraFilm("CameraFilm");

void CameraFilm::Moment::describe(Fields<Moment>& f) {
    f("time", &Moment::time);
    f("eye", &Moment::eye);
    f("look", &Moment::look);
}

// A smooth way through all of the moments, at rest at both ends.
template <class Part>
static Vec3 placeBetween(const std::vector<CameraFilm::Moment>& moments, std::size_t i, float share, Part part) {
    const Vec3 &from = moments[i].*part, &to = moments[i + 1].*part;
    const float length = moments[i + 1].time - moments[i].time;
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
    if (!player || node().children().empty() || moments.size() < 2) return;
    const std::string eye = node().children().front()->name();
    Clip clip;
    clip.name = name();
    clip.length = moments.back().time;
    clip.tracks = {{eye, Clip::Track::What::position, false, {}, {}},
                   {eye, Clip::Track::What::rotation, false, {}, {}}};
    for (std::size_t i = 0; i + 1 < moments.size(); ++i) {
        const float length = moments[i + 1].time - moments[i].time;
        const int steps = std::max(int(length / step), 1);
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

}
