/*
 * Saves the finished frame as a numbered PNG. A request fixes the file name, then a routine waits
 * for the end of the frame, reads the screen and writes the file below `desktop`.
 */
#include "ui/repertoire/SimpleScreenshot.h"

#include <cstdlib>

#include "engine/files/Folder.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/Image.h"
#include "engine/world/World.h"

namespace Game {

static const ComponentClass<SimpleScreenshot> simpleScreenshotClass("SimpleScreenshot");

void SimpleScreenshot::describe(Fields<SimpleScreenshot>& f) {
    f("screenshotName", &SimpleScreenshot::screenshotName);
    f("screenshotNumber", &SimpleScreenshot::screenshotNumber);
    f.method("CaptureScreenshot", &SimpleScreenshot::CaptureScreenshot);
}

void SimpleScreenshot::created() {
    const char* home = std::getenv("HOME");
    // A missing or relative HOME leads to the data folder instead.
    desktop = home && *home == '/' ? std::filesystem::path(home) / "Desktop" : world().part<DataFolder>().at("");
}

void SimpleScreenshot::CaptureScreenshot() {
    // The number rises with the request, so two requests in one frame get `_1` and `_2`.
    startRoutine(capture("Screenshots/" + screenshotName + "_" + std::to_string(screenshotNumber++) + ".png"));
}

Routine SimpleScreenshot::capture(std::string file) {
    co_await endOfFrame();
    const Image screen = world().part<Graphics>().device().read();
    Folder(desktop).write(file, encodePng(screen));
}

}
