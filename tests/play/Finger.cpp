/*
 * Turns shots into pointer events that are pushed into the world's Input, and steps the game so
 * that it sees them one after the other. A pull runs through take, pullTo, a wait and letGo. take
 * has to come first: it sets the canvas and the resting place from which pullTo reckons. The steps
 * go through frame(), and there until() can break off whatever is going on.
 */
#include "Finger.h"

namespace Game {

void Finger::touch(InputKind kind, Vec2 pixels, int pointer) {
    world.part<Input>().push({.kind = kind, .pointer = pointer, .position = pixels});
}

void Finger::tap(const Element& element) {
    const Vec2 place = pixelsOf(element);
    // touch just queues the event, so a frame runs before the release; otherwise both would reach
    // the game in the same frame.
    touch(InputKind::PointerDown, place);
    frame();
    touch(InputKind::PointerUp, place);
    frame();
}

Vec2 Finger::pixelsOf(const Vec3& place) const {
    const Vec3 seen = GolfCameraManager::instance()->CurrentCamera()->toScreen(place);
    // Turns y over, since touches count it from the other edge: on a screen 1920 high, 500 becomes
    // 1420.
    return {seen.x, world.part<Scenery>().screenSize().y - seen.y};
}

bool Finger::play() {
    if (canPutt())
        (void)putt();
    else if (canAim())
        shoot();
    else if (canSwing())
        swing();
    else
        return false;
    return true;
}

bool Finger::until(const std::function<bool()>& isTrue, double atMost, const std::function<void()>& act) {
    struct Enough {};
    const double end = world.time.real + atMost;
    // Asked after every frame, deep inside `act`. The exception skips the rest of it, even a
    // letGo, so the pointer may still be down afterwards. An `act` that steps no frame would not
    // be stopped.
    afterFrame = [&] {
        if (isTrue() || world.time.real > end) throw Enough();
    };
    try {
        for (;;) act();
    } catch (const Enough&) {
    }
    afterFrame = nullptr;
    return isTrue();
}

void Finger::swing(float pull, int framesHeld) {
    auto& meter = *world.find<FullSwingUI>();
    take(meter);
    for (int i = 1; i <= 20; ++i) pullTo({0, -pull * float(i) / 20});
    wait(framesHeld);
    waitForNeedle(meter);
    letGo();
}

bool Finger::putt() {
    auto& meter = *world.find<PuttingUI>();
    take(meter);
    const bool isFound = findLine(meter);
    wait(10);  // what was held a tenth of a second before counts
    waitForNeedle(meter);
    letGo();
    return isFound;
}

void Finger::take(const BallPullUI& meter) {
    const Element& ball =
        Element::on(findBelow(meter.node(), "ball") ? *findBelow(meter.node(), "ball") : meter.node());
    canvas = ball.canvas();
    // Kept in canvas units as the fixed origin of the pull: pullTo adds to this and not to the
    // last place, so {0, 0} brings the ball back.
    start = ball.worldRect().center();
    now = canvas->toPixels(start);
    touch(InputKind::PointerDown, now);
    frame();
}

void Finger::pullTo(Vec2 units) {
    now = canvas->toPixels(start + units);
    touch(InputKind::PointerMove, now);
    frame();
}

// Or until the meter goes, since the player's time is up or the match is over.
void Finger::waitForNeedle(const BallPullUI& meter) {
    const Ref<const BallPullUI> shown(&meter);
    for (float last = needleAngle(meter), now = last;; last = now) {
        frame();
        // The frame may have destroyed the view, so the Ref is asked before the plain reference is
        // used again.
        if (!shown || !meter.node().isActiveInTree()) return;
        now = needleAngle(meter);
        if (Needle::isAboutToPassMiddle(last, now)) return;
    }
}

void Finger::waitForNeedleBeside(const BallPullUI& meter) {
    constexpr float wellBeside = 30;  // degrees
    while (std::abs(needleAngle(meter)) < wellBeside) frame();
}

void Finger::turnAroundInMiniGolf() {
    take(*world.find<MiniGolfUI>());
    const Node& eye = *GolfCameraManager::instance()->CurrentCameraTransform();
    const Vec3 before = eye.forward();
    pullTo({300, -20});
    // The dot product is the cosine of the turn, so -0.85 is reached at about 148 degrees; 600
    // frames are the limit.
    for (int i = 0; i < 600 && glm::dot(eye.forward(), before) > -0.85f; ++i) frame();
    pullTo({0, 0});
    wait(10);
    letGo();
}

void Finger::puttMiniGolf(const Vec3& way, float power) {
    take(*world.find<MiniGolfUI>());
    const auto& cameras = *GolfCameraManager::instance();
    const View view = cameras.CurrentCamera()->view();
    const Vec3 ball = cameras.CurrentSequence()->ball->position();
    // The pull goes against the way as the screen shows it: from the ball to a point half a unit
    // behind it, with the length taken out.
    const Vec2 back = normalized(Vec2(view.toScreen(ball - way * 0.5f) - view.toScreen(ball)));
    constexpr float least = MiniGolfUI::MIN_PULLBACK_MAGNITUDE, most = MiniGolfUI::MAX_PULLBACK_MAGNITUDE;
    // Power is taken as the sine of the pull's share of its range, hence the arcsine: half power
    // needs a third of the range, full power all of it.
    const float pull = least + (most - least) * arcSine(power) * 2 / engine::pi;
    for (int i = 1; i <= 10; ++i) pullTo(back * pull * (float(i) / 10));
    wait(10);  // what was held a tenth of a second before counts
    letGo();
}

void Finger::letGo() {
    // Runs while the ball is still held, before the release is queued.
    if (beforeLettingGo) beforeLettingGo();
    touch(InputKind::PointerUp, now);
    frame();
}

void Finger::wait(int frames) {
    while (frames-- > 0) frame();
}

Node* Finger::findBelow(const Node& node, std::string_view name) {
    for (Node* child : node.children()) {
        if (child->name() == name) return child;
        if (Node* found = findBelow(*child, name)) return found;
    }
    return nullptr;
}

float Finger::needleAngle(const BallPullUI& meter) const {
    // The needle of a swing hangs below its meter, that of a putt is the hand of the aiming arrow
    // elsewhere in the world.
    const bool isSwing = dynamic_cast<const FullSwingUI*>(&meter);
    const auto* arrow = isSwing ? nullptr : world.find<AimingArrow>();
    const Node* needle = isSwing ? findBelow(meter.node(), "needle")
                         : arrow ? findBelow(arrow->node(), "hand")
                                 : nullptr;
    if (!needle) return 0;  // a game that is disturbed has hidden it
    const Vec3 angles = needle->localAngles();
    // Brings the angle to -180 to 180, so that 350 counts as -10.
    return std::remainder(isSwing ? angles.z : angles.y, 360.0f);
}

bool Finger::findLine(const PuttingUI& meter) {
    const Ball& ball = *GolfCameraManager::instance()->CurrentSequence()->ball;
    const Vec3 cup = ball.holePosition - ball.position();
    const float far = glm::length(Vec2(cup.x, cup.z));
    const Vec3 ahead = Vec3(cup.x, 0, cup.z) / far, aside = glm::cross(up, ahead);
    // Halves the range of the pull again and again, while the direction is corrected beside it
    // from the same preview line.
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
            // Ends up as the sideways miss at the last point that is not beyond the cup.
            if (glm::dot(way, ahead) <= far) missedBy = glm::dot(way, aside);
        }
        // Corrects four fifths of the angle: a miss of 1 at a distance of 10 turns by about 0.08
        // radians.
        turn += std::atan(missedBy / std::max(std::min(reach, far), 1.0f)) * 0.8f;
        // The line should end 0.8 behind the cup: with the cup 10 away, a reach of 10.5 is too
        // weak and 10.9 too strong.
        if (reach < far + 0.8f)
            least = pull;
        else
            most = pull;
        // The turn has changed since these bounds were found, so a range that closed without a hit
        // is opened again: 50 to 50.5 becomes 46 to 54.5.
        if (most - least < 1) least -= 4, most += 4;
    }
    return false;
}

}
