#pragma once
#include "engine/world/Component.h"
#include "engine/world/Node.h"

namespace engine {
class ClipPlayer;
}

namespace Game {

using namespace engine;

// A film over a hole, written down as a few moments: where the eye is then, and what it looks at. Feet and seconds, in
// the space of its node. Gives it to the ClipPlayer beside it, which moves the first node inside:
//     ClipPlayer  playsWhenEnabled=false
//       + CameraFilm
//         moments  time=0 eye=0,40,60 look=0,30,80
//         moments  time=4 eye=0,36,0 look=0,30,80
//       Node eye
class CameraFilm final : public Component {
public:
    struct Moment {
        float time = 0;
        Vec3 eye{0}, look{0};
        static void describe(auto& f) {
            f("time", &Moment::time);
            f("eye", &Moment::eye);
            f("look", &Moment::look);
        }
    };
    std::vector<Moment> moments;  // in order

    static void describe(auto& f) { f.optional("moments", &CameraFilm::moments); }

    void make();  // the clip, once more after the moments have changed

private:
    void created() override { make(); }
};

// The film of a hole that has none of its own: from the green back along the way on which it is played, rising, with
// the flag in the middle. `wayBack` leads from the pin to the tee. On a node inside `hole`, whose ground it stays
// above.
ClipPlayer* makeHoleFilm(Node& hole, const std::vector<Vec3>& wayBack);

}
