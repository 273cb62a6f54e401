/*
 * Gives testers a battery readout and a screenshot button. BatteryMonitor adds up the time since
 * tracking began and, once in each interval, turns the loss since then into an hourly rate on its
 * label. SimpleScreenshot names a file when asked, waits for the end of the frame in a routine and
 * then writes the picture.
 */
#include "ui/repertoire/ForTesters.h"

#include <cstdlib>

#include "engine/device/Device.h"
#include "engine/files/Folder.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/Image.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"

namespace Game {

const ComponentClass<BatteryMonitor> batteryMonitorClass("BatteryMonitor");
const ComponentClass<SimpleScreenshot> simpleScreenshotClass("SimpleScreenshot");
constexpr float secondsAnHour = 3600;

void BatteryMonitor::started() {
    batteryText = node().get<Label>();
    // checkBattery() uses the label without a test, so the component switches itself off when
    // there is none.
    if (!batteryText) return setEnabled(false);
    tilCheckBattery = updateInterval;
    startingBatteryLevel = Device::current().batteryLevel();
}

void BatteryMonitor::startTracking() {
    startingBatteryLevel = Device::current().batteryLevel();
    secondsTracked = 0;
}

void BatteryMonitor::update() {
    float passed = world().time.delta;
    if (passed <= 0 || updateInterval <= 0) return;
    secondsTracked += passed;
    tilCheckBattery -= passed;
    if (tilCheckBattery > 0) return;
    checkBattery();
    // Adding the interval keeps the rhythm: with 0.5 s, a timer at -0.15 goes on from 0.35. After
    // a frame longer than the interval it may still be negative and then starts afresh, so missed
    // checks are not made up for.
    tilCheckBattery += updateInterval;
    if (tilCheckBattery < 0) tilCheckBattery = updateInterval;
}

void BatteryMonitor::checkBattery() {
    float level = Device::current().batteryLevel();
    if (level < 0) return batteryText->setText("Battery status not supported on device");
    // A fall from 0.80 to 0.75 in 900 seconds is 0.05 / 900 * 3600 = 0.2, shown as 20% an hour and
    // 5 hours from full. The lower bound of one second keeps the division sound right after the
    // start.
    float lost = startingBatteryLevel - level,
          drain = lost / std::max(secondsTracked, 1.0f) * secondsAnHour;  // share of the battery lost in an hour
    auto text = [](const char* format, float value) { return formatted(format, double(value)); };
    // A battery that has not lost charge has no meaningful lifetime, and 1 / drain would be
    // infinite or negative.
    const std::string rate = drain > 0 ? text("%.2f", drain * 100) : "---",
                      lifetime = drain > 0 ? text("%.2f", 1 / drain) : "---";
    batteryText->setText("BATTERY: " + text("%.1f", level * 100) + "% (down " + text("%.1f", lost * 100) +
                         "%) \nDRAIN RATE: " + rate + "% / hr \nLIFETIME FROM FULL: " + lifetime + " hrs");
}

void SimpleScreenshot::describe(Fields<SimpleScreenshot>& f) {
    f("screenshotName", &SimpleScreenshot::screenshotName);
    f("screenshotNumber", &SimpleScreenshot::screenshotNumber);
    f.method("CaptureScreenshot", &SimpleScreenshot::CaptureScreenshot);
}

void SimpleScreenshot::created() {
    const char* home = std::getenv("HOME");
    desktop = home && *home == '/' ? std::filesystem::path(home) / "Desktop" : world().part<DataFolder>().at("");
}

void SimpleScreenshot::CaptureScreenshot() {
    // The number goes up at once, so two requests within one frame get different files.
    startRoutine(capture("Screenshots/" + screenshotName + "_" + std::to_string(screenshotNumber++) + ".png"));
}

// The name is taken by value because the routine outlives the call that started it.
Routine SimpleScreenshot::capture(std::string file) {
    co_await endOfFrame();
    const Image screen = world().part<Graphics>().device().read();
    Folder(desktop).write(file, encodePng(screen));
}

}
