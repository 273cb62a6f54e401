#pragma once
#include "engine/interface/Picture.h"
#include "engine/picture/Camera.h"

namespace Game {

using namespace engine;

class Ball;

// A picture of the ball on the interface, where a finger can take it. It looks as the real ball does from here, and
// covers it. Without a graphics device it shows what its blueprint says.
class BallPicture : public Picture {
public:
    float least = 0;  // units across, however far away the ball is: the player must be able to see it

    void show(const Ball& ball, const Camera& camera);  // draws it now, once
    static void describe(Fields<BallPicture>& f) { f.inherit<Picture>(), f("least", &BallPicture::least); }
};

}
