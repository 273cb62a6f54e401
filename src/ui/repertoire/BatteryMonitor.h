#pragma once
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// For testers: shows on the label beside it how full the battery is and how fast it empties.
class BatteryMonitor : public Component {
public:
    float updateInterval = 0.5f;  // seconds
    void startTracking();         // starts to measure now

    void started() override;
    void update() override;
    static void describe(Fields<BatteryMonitor>& f);

private:
    void checkBattery();
    Ref<Label> batteryText;
    float tilCheckBattery = 0.25f, startingBatteryLevel = 1, secondsTracked = 0;
};

}
