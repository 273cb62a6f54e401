#pragma once
#include "engine/time/Time.h"

namespace engine {

class World;

// How much the interface moves (`world.part<MotionSetting>()`). For players who get dizzy, and say so here or in their
// device's settings, nothing travels, grows or turns: it is there at once, and what comes or goes only fades, in 120
// ms.
class MotionSetting {
public:
    static constexpr Seconds reducedFade{0.12};

    explicit MotionSetting(World& world);
    bool isReduced() const;
    void setReduced(bool isReduced);  // kept on the device

    // How long a change may take: of opacity and colour, or of place, size and angle.
    Seconds ofFade(Seconds usual) const { return usual > Seconds(0) && isReduced() ? reducedFade : usual; }
    Seconds ofMove(Seconds usual) const { return isReduced() ? Seconds(0) : usual; }

private:
    World& world;
    bool reduced = false;
};

}
