/*
 * Starts fades on the UIManager and turns their end into promises. A flag in the world remembers
 * that the cameras asked for the black, so that undo lifts only their own and not one from other
 * code.
 */
#include "camera/CameraFade.h"

#include "ui/views/UIManager.h"

namespace Game {

namespace {

struct DarkenedByCameras {
    bool isTrue = false;
};

Routine settleAfter(Tween fade, Promise<> done) {
    while (fade.isActive()) co_await nextFrame();
    done.resolve();
}

Promise<> endOf(Tween fade) {
    Promise<> done("camera fade");
    UIManager::instance()->startRoutine(settleAfter(std::move(fade), done));
    return done;
}

}

Promise<> CameraFade::fadeToBlack() {
    UIManager* ui = UIManager::instance();
    if (!ui || ui->getFadeOpacity() >= 1) return Promise<>::resolved();
    World::current().part<DarkenedByCameras>().isTrue = true;
    return endOf(ui->fadeToBlack(false, FADE_TIME));
}

Promise<> CameraFade::fadeFromBlack(From from) {
    // Cleared before any return, so a later undo does not fade a second time.
    const bool isDarkening = std::exchange(World::current().part<DarkenedByCameras>().isTrue, false);
    UIManager* ui = UIManager::instance();
    if (!ui) return Promise<>::resolved();
    // Runs before the opacity is tested, otherwise a clear screen would count as finished.
    if (from == From::black) ui->fadeToBlack(true);
    if (ui->getFadeOpacity() <= 0) {
        if (isDarkening) ui->fadeFromBlack(0);  // in its first frame the way to black does not show yet
        return Promise<>::resolved();
    }
    return endOf(ui->fadeFromBlack(FADE_TIME));
}

void CameraFade::undo() {
    if (World::current().part<DarkenedByCameras>().isTrue) fadeFromBlack();
}

}
