#pragma once
#include <chrono>

#include "camera/GolfCameraManager.h"
#include "engine/input/Input.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/math/Functions.h"
#include "engine/picture/LineRenderer.h"
#include "play/input/AimingArrow.h"
#include "play/states/MiniGolfState.h"
#include "play/ui/AimingStateUI.h"
#include "play/ui/FullSwingUI.h"
#include "play/ui/PuttingUI.h"

namespace Game {

// How long the game works on its next frame, in seconds: without what a test does between two of them.
inline double stepTimed(World& world) {
    const auto begin = std::chrono::steady_clock::now();
    world.frame();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

// Plays by touches alone, as somebody does who sees the screen: shoots where the game aims, pulls the ball to the cup
// and lets go when the needle is in the middle; on the green it moves the ball until the line ends in the hole.
class Finger {
public:
    // `frame` steps the game once; it may throw to break a shot off.
    Finger(World& world, std::function<void()> frame) : world(world), stepGame(std::move(frame)) {}

    void touch(InputKind kind, Vec2 pixels, int pointer = 1);
    void tap(const Element& element);

    // Where a place on the course is seen.
    Vec2 pixelsOf(const Vec3& place) const;

    // What there is to do now; false while the game is busy with something else.
    bool canAim() const { return isReady(world.find<AimingStateUI>()); }
    bool canSwing() const { return isReady(world.find<FullSwingUI>()); }
    bool canPutt() const { return isReady(world.find<PuttingUI>()); }
    bool canPuttMiniGolf() const { return isReady(world.find<MiniGolfUI>()); }

    bool canPlay() const { return canAim() || canSwing() || canPutt(); }
    bool play();  // whichever of them it is; false when it is none
    // Goes on with `act` until that is true, and stops in that very frame, also in the middle of a pull. False when it
    // takes longer, in seconds of real time.
    bool until(const std::function<bool()>& isTrue, double atMost, const std::function<void()>& act);

    void shoot() { tap(Element::on(world.find<AimingStateUI>()->shootButton->node())); }

    void swing(float pull = FullSwingUI::PULL_BACK_AREA, int framesHeld = 12);

    // Putts. False if no way into the hole was to be seen: then the ball goes at the hole, about as far as it takes.
    bool putt();

    // The parts of a shot: takes the ball, and holds it so many units from where it lay.
    void take(const BallPullUI& meter);
    void pullTo(Vec2 units);
    void waitForNeedle(const BallPullUI& meter);
    void waitForNeedleBeside(const BallPullUI& meter);

    Vec2 place() const { return now; }  // where it holds the ball
    // Holds the ball aside, which turns the view, until it looks the other way.
    void turnAroundInMiniGolf();
    // Putts along a way over the course, with a share of all power.
    void puttMiniGolf(const Vec3& way, float power);

    static Node* findBelow(const Node& node, std::string_view name);
    // Degrees from the middle. That of a swing is on the screen, that of a putt lies on the green.
    float needleAngle(const BallPullUI& meter) const;

    std::function<void()> beforeLettingGo;  // to look, or to disturb
    void letGo();
    void wait(int frames);

private:
    static bool isReady(const BaseGameStateUI* view) { return view && view->isShowing && view->doneShowing; }
    Vec2 pixelsOf(const Element& element) const { return element.canvas()->toPixels(element.worldRect().center()); }

    // Turns until the line goes over the cup, and pulls so far that it ends a little behind it.
    bool findLine(const PuttingUI& meter);

    void frame() {
        stepGame();
        if (afterFrame) afterFrame();
    }

    World& world;
    std::function<void()> stepGame, afterFrame;
    const Canvas* canvas = nullptr;
    Vec2 start{0}, now{0};
};

}
