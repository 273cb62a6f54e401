#pragma once
#include "engine/picture/VirtualCamera.h"

namespace Game {

using namespace engine;

// While effects with a camera of their own play, the picture is theirs: the first one takes it from the game's camera,
// the last one gives back what was taken. A part of the world.
class EffectView : public Object {
public:
    void show(VirtualCamera& camera);
    void end(VirtualCamera* camera);  // none when it has been destroyed

private:
    static constexpr int shown = 30, resting = 5;  // priorities
    static constexpr float blendTime = 0.5f;       // seconds

    std::vector<Ref<VirtualCamera>> playing;
    float blendTimeBefore = 0;
    Ref<Camera> cameraBefore;
};

}
