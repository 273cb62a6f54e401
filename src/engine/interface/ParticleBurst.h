#pragma once
#include "engine/interface/Graphic.h"

namespace engine {

// Paper that flies out of the middle of its element, turns, falls and fades: for rewards. Costs nothing while it rests.
class ParticleBurst final : public Graphic {
public:
    ParticleBurst() { catchesTouches = false; }

    int count = 40;
    float reach = 420;      // units that they fly
    float size = 22;        // units
    float duration = 1.1f;  // seconds of real time
    Event<> onEnd;

    void play();
    void stop();
    bool isPlaying() const { return time >= 0; }

    void build(QuadList& out) override;
    static void describe(Fields<ParticleBurst>& f);

private:
    void update() override;
    float time = -1;  // since the start; below 0 at rest
    std::uint64_t seed = 1;
};

}
