/*
 * Fades the picture to black and back, and leads a camera from one view to another over time. Both
 * report their end through promises: a fade is watched frame by frame by a routine on the
 * UIManager, a move resolves from its tween. The world remembers whether a camera asked for the
 * black, so that undo() lifts just that one. CameraTransitions holds one pending promise, which
 * also tells whether a move is running.
 */
#include "camera/CameraTransitions.h"

#include "core/Failures.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

struct DarkenedByCameras {
    bool isTrue = false;
};

// Waits for the tween to be inactive rather than for its completion, so the promise also resolves
// when the fade is cut short.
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
    // Cleared before the early returns, so that a later undo() does not act on a black that has
    // been dealt with.
    const bool isDarkening = std::exchange(World::current().part<DarkenedByCameras>().isTrue, false);
    UIManager* ui = UIManager::instance();
    if (!ui) return Promise<>::resolved();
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

// Backwards over the ball, which comes into the picture before the move ends.
static CameraPose straightBack(const CameraPose& from, const CameraPose& to, const Vec3& ball, float t) {
    // Fast at first, then slowing: at half the time three quarters of the way are done.
    const float far = 1 - (1 - t) * (1 - t);
    return {mix(from.position, to.position, far), glm::slerp(from.rotation, to.rotation, far),
            mix(from.field, to.field, far), ball};
}

Promise<> CameraTransitions::lead(const CameraPose& from, const CameraPose& to, const Vec3& around, float aspect,
                                  float seconds, Show show) {
    // Rejects the promise of the move before, and has to come before `arrival` takes the new one.
    kill();
    const Promise<> promise("camera transition");
    arrival = promise;
    // A bow around what lies behind the eye would sweep through the woods.
    const bool isBehind = glm::dot(from.rotation * forward, around - from.position) < 0;
    // The side is judged once, from the starting view, so the path does not change its kind on the
    // way. At the end `to` itself is shown, free of rounding.
    auto step = [from, to, around, aspect, show, isBehind](float t) {
        if (t >= 1) return show(to);
        show(isBehind ? straightBack(from, to, around, t) : between(from, to, around, aspect, t));
    };
    // A listener that hears of the arrival may begin the next move.
    auto arrive = [this] {
        // Emptied before resolving: a move begun by the listener would otherwise find the old
        // promise still pending, and kill() would reject it.
        if (auto over = std::exchange(arrival, std::nullopt)) over->resolve();
    };
    move = tween(&owner, 0.0f, 1.0f, Seconds(seconds), std::move(step)).ease(Ease::inOutSine).onComplete(arrive);
    return promise;
}

void CameraTransitions::kill() {
    move.kill();
    if (auto over = std::exchange(arrival, std::nullopt))
        over->reject(NonFatalException("a camera move was called off"));
}

}
