#pragma once
#include "engine/interface/Group.h"

namespace Game {

using namespace engine;

// A part of the menu bar that slides in from the edge and out again. Out of sight it costs nothing and takes no touch.
class SlidingPart : public Component {
public:
    Vec2 away{0};  // where it waits out of sight, relative to its place
    bool isWanted = false;

    bool isAtRest() const { return share == (isWanted ? 1 : 0); }
    void beginSlide() { from = share, setShare(share); }
    void moveOn(float progress) { setShare(mix(from, isWanted ? 1.0f : 0.0f, progress)); }
    void created() override { setShare(0); }
    static void describe(auto& f) { f("away", &SlidingPart::away); }

private:
    void setShare(float newShare);
    float share = 0, from = 0;  // 1 when it is in its place
};

}
