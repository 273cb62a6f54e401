#pragma once
#include "engine/interface/Picture.h"
#include "engine/picture/Camera.h"

namespace Game {

using namespace engine;

class Ball;

// A ball of the course on the interface, where a finger can take it: it looks as the real one does from here, and
// covers it. Without a graphics device it shows what its blueprint says.
class BallPicture : public Picture {
public:
    float least = 0;  // units across, however far the ball is: who is to take it must see it

    void show(const Ball& ball, const Camera& camera);  // drawn now, once
    static void describe(Fields<BallPicture>& f) { f.inherit<Picture>(), f("least", &BallPicture::least); }
};

}
