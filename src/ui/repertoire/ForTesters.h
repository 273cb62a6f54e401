#pragma once
#include <filesystem>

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
    static void describe(auto& f) { f.optional("updateInterval", &BatteryMonitor::updateInterval); }

private:
    void checkBattery();
    Ref<Label> batteryText;
    float tilCheckBattery = 0.25f, startingBatteryLevel = 1, secondsTracked = 0;
};

// For a tester's button: numbered pictures of the screen, in "Screenshots" on the desktop.
class SimpleScreenshot : public Component {
public:
    std::string screenshotName = "screenshot";
    int screenshotNumber = 1;       // number of the next picture
    std::filesystem::path desktop;  // the player's own desktop unless code names another folder
    void CaptureScreenshot();       // takes the screen as it is at the end of this frame
    void created() override;
    static void describe(Fields<SimpleScreenshot>& f);

private:
    Routine capture(std::string file);
};

}
