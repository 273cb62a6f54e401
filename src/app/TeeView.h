#pragma once
#include "engine/picture/Camera.h"

namespace Game {

using namespace engine;

class Hole;
class HolePicture;

// The way from the tee to the flag, for as long as nobody plays.
class TeeView : public Component {
public:
    Ref<Camera> view;
    Ref<Node> tee, ball, flag, cloth;

    void show(const Hole& hole, HolePicture& picture);

    static void describe(Fields<TeeView>& f);
};

}
