#pragma once
#include "engine/interface/Group.h"

namespace Game {

using namespace engine;

// Stands on the lock screen. When touches have been kept away for some seconds, the server may not answer at all. Then
// this says what the player waits for, and lets them go on without waiting. What the server was asked still happens when
// it answers.
class LongWait : public Component {
public:
    Ref<Node> content;  // shown then

    // Ends what the player waits for: views that load, else whatever else keeps touches away.
    enum class Ended { Nothing, Loads, Locks };
    Ended end();
    void goOn() { end(); }

    void update() override;
    static void describe(auto& f) {
        f("content", &LongWait::content);
        f.method("goOn", &LongWait::goOn);
    }

private:
    bool isLong() const;
    float waited = 0;  // seconds for which the lock screen has shown that something is going on
};

// The views that load now, as far as they may wait for the server (`world.part<LoadsUnderWay>()`).
struct LoadsUnderWay {
    int count = 0;
    int timesCalledOff = 0;
};

}
