#pragma once
#include "camera/GolfCameraManager.h"
#include "engine/input/Input.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/math/Functions.h"
#include "engine/picture/LineRenderer.h"
#include "play/input/AimingArrow.h"
#include "play/ui/AimingStateUI.h"
#include "play/ui/FullSwingUI.h"
#include "play/ui/MiniGolfUI.h"
#include "play/ui/PuttingUI.h"

namespace Game {

// Plays as somebody does who sees the screen, by touches alone: shoots where the game aims, pulls the ball to the cup and
// lets go when the needle is in the middle; on the green it moves the ball until the line ends in the hole.
class Finger {
public:
    // `frame` steps the game once; it may throw to break a shot off.
    Finger(World& world, std::function<void()> frame) : world(world), frame(std::move(frame)) {}

    void touch(InputKind kind, Vec2 pixels, int pointer = 1) {
        world.part<Input>().push({.kind = kind, .pointer = pointer, .position = pixels});
    }
    void tap(const Element& element) {
        const Vec2 place = pixelsOf(element);
        touch(InputKind::PointerDown, place);
        frame();
        touch(InputKind::PointerUp, place);
        frame();
    }

    // Where a place on the course is seen.
    Vec2 pixelsOf(const Vec3& place) const {
        const Vec3 seen = GolfCameraManager::instance()->CurrentCamera()->toScreen(place);
        return {seen.x, world.part<Scenery>().screenSize().y - seen.y};
    }

    // What there is to do now; false while the game is busy with something else.
    bool canAim() const { return isReady(world.find<AimingStateUI>()); }
    bool canSwing() const { return isReady(world.find<FullSwingUI>()); }
    bool canPutt() const { return isReady(world.find<PuttingUI>()); }
    bool canPuttMiniGolf() const { return isReady(world.find<MiniGolfUI>()); }

    void shoot() { tap(Element::on(world.find<AimingStateUI>()->shootButton->node())); }

    void swing(float pull = FullSwingUI::PULL_BACK_AREA, int framesHeld = 12) {
        auto& meter = *world.find<FullSwingUI>();
        take(meter);
        for (int i = 1; i <= 20; ++i) pullTo({0, -pull * float(i) / 20});
        wait(framesHeld);
        waitForNeedle(meter);
        letGo();
    }

    // False when no way into the hole was to be seen: then it goes at the hole, about as far as it takes.
    bool putt() {
        auto& meter = *world.find<PuttingUI>();
        take(meter);
        const bool isFound = findLine(meter);
        wait(10);  // what was held a tenth of a second before counts
        waitForNeedle(meter);
        letGo();
        return isFound;
    }

    // The parts of a shot: takes the ball, and holds it so many units from where it lay.
    void take(const BallPullUI& meter) {
        const Element& ball =
            Element::on(findBelow(meter.node(), "ball") ? *findBelow(meter.node(), "ball") : meter.node());
        canvas = ball.canvas();
        start = ball.worldRect().center();
        now = canvas->toPixels(start);
        touch(InputKind::PointerDown, now);
        frame();
    }
    void pullTo(Vec2 units) {
        now = canvas->toPixels(start + units);
        touch(InputKind::PointerMove, now);
        frame();
    }
    void waitForNeedle(const BallPullUI& meter) {
        for (float last = needleAngle(meter), now = last;; last = now) {
            frame();
            now = needleAngle(meter);
            if (Needle::isAboutToPassMiddle(last, now)) return;
        }
    }
    void waitForNeedleBeside(const BallPullUI& meter) {
        constexpr float wellBeside = 30;  // degrees
        while (std::abs(needleAngle(meter)) < wellBeside) frame();
    }

    Vec2 place() const { return now; }      // where it holds the ball
    // To the other side of the ball: held aside, it turns the view.
    void turnAroundInMiniGolf() {
        take(*world.find<MiniGolfUI>());
        const Node& eye = *GolfCameraManager::instance()->CurrentCameraTransform();
        const Vec3 before = eye.forward();
        pullTo({300, -20});
        for (int i = 0; i < 600 && glm::dot(eye.forward(), before) > -0.85f; ++i) frame();
        pullTo({0, 0});
        wait(10);
        letGo();
    }
    // Along a way over the course, with a share of all power.
    void puttMiniGolf(const Vec3& way, float power) {
        take(*world.find<MiniGolfUI>());
        const auto& cameras = *GolfCameraManager::instance();
        const View view = cameras.CurrentCamera()->view();
        const Vec3 ball = cameras.CurrentSequence()->ball->position();
        const Vec2 back = normalized(Vec2(view.toScreen(ball - way * 0.5f) - view.toScreen(ball)));
        constexpr float least = MiniGolfUI::MIN_PULLBACK_MAGNITUDE, most = MiniGolfUI::MAX_PULLBACK_MAGNITUDE;
        const float pull = least + (most - least) * arcSine(power) * 2 / engine::pi;
        for (int i = 1; i <= 10; ++i) pullTo(back * pull * (float(i) / 10));
        wait(10);  // what was held a tenth of a second before counts
        letGo();
    }

    std::function<void()> beforeLettingGo;  // to look, or to disturb
    void letGo() {
        if (beforeLettingGo) beforeLettingGo();
        touch(InputKind::PointerUp, now);
        frame();
    }
    void wait(int frames) {
        while (frames-- > 0) frame();
    }

private:
    static bool isReady(const BaseGameStateUI* view) { return view && view->isShowing && view->doneShowing; }
    static Node* findBelow(const Node& node, std::string_view name) {
        for (Node* child : node.children()) {
            if (child->name() == name) return child;
            if (Node* found = findBelow(*child, name)) return found;
        }
        return nullptr;
    }
    // Degrees from the middle. That of a swing is on the screen, that of a putt lies on the green.
    float needleAngle(const BallPullUI& meter) const {
        const bool isSwing = dynamic_cast<const FullSwingUI*>(&meter);
        const Node* needle =
            isSwing ? findBelow(meter.node(), "needle") : findBelow(world.find<AimingArrow>()->node(), "hand");
        const Vec3 angles = needle->localAngles();
        return std::remainder(isSwing ? angles.z : angles.y, 360.0f);
    }
    Vec2 pixelsOf(const Element& element) const { return element.canvas()->toPixels(element.worldRect().center()); }

    // Turns until the line goes over the cup, and pulls so far that it ends a little behind it.
    bool findLine(const PuttingUI& meter) {
        const Ball& ball = *GolfCameraManager::instance()->CurrentSequence()->ball;
        const Vec3 cup = ball.holePosition - ball.position();
        const float far = glm::length(Vec2(cup.x, cup.z));
        const Vec3 ahead = Vec3(cup.x, 0, cup.z) / far, aside = glm::cross(up, ahead);
        float least = PuttingUI::MIN_PULLBACK_MAGNITUDE, most = PuttingUI::MAX_PULLBACK_MAGNITUDE, turn = 0;
        for (int attempt = 0; attempt < 60; ++attempt) {
            const float pull = (least + most) / 2;
            pullTo(Vec2(std::sin(turn), -std::cos(turn)) * pull);
            wait(2);
            auto* preview = PuttPreviewLineController::current();
            const auto& line = preview->node().findBelow<LineRenderer>()->points();
            if (!preview->isVisible() || line.empty()) {
                least = pull;
                continue;
            }
            if (meter.puttPreviewSimResults == PuttingUI::Preview::WILL_SINK) return true;
            float reach = 0, missedBy = 0;
            for (const Vec3& point : line) {
                const Vec3 way = point - ball.position();
                reach = std::max(reach, glm::dot(way, ahead));
                if (glm::dot(way, ahead) <= far) missedBy = glm::dot(way, aside);
            }
            turn += std::atan(missedBy / std::max(std::min(reach, far), 1.0f)) * 0.8f;
            if (reach < far + 0.8f) least = pull;
            else most = pull;
            if (most - least < 1) least -= 4, most += 4;
        }
        return false;
    }

    World& world;
    std::function<void()> frame;
    const Canvas* canvas = nullptr;
    Vec2 start{0}, now{0};
};

}
