#pragma once
#include "camera/GolfCameraSequence.h"

namespace engine {
class ClipPlayer;
}

namespace Game {

// Plays the film that flies over the hole: a clip that moves the first node inside the film's own. Done at its end; at
// once on a hole without one.
class AnimatorCameraSequence final : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override;
    void cancelSequence() override;
    void Shutdown() override { stop(); }  // a film that is broken off, too
    void lateUpdate() override;

private:
    void stop();
    Ref<ClipPlayer> film;
    Ref<Node> eye;
};

}
