#include <gtest/gtest.h>

#include "engine/picture/WindowLoop.h"
#include "play/TouchedRound.h"
#include "play/ui/BallPullUI.h"

// A finger that does the same at the same time plays the same shot, however often the game looks.
namespace Game {

namespace {

struct Pulled {
    Vec2 to;             // units from the ball, within 0.4 s
    Vec2 slip;           // units a second from then on: no finger is still
    double released;     // seconds after it came
    double rest = 0.05;  // seconds from the press to the first movement
};

Vec2 placeAt(const Pulled& pull, double time) {
    constexpr double there = 0.45;
    return pull.to * float(std::clamp((time - pull.rest) / (there - pull.rest), 0.0, 1.0)) +
           pull.slip * float(std::max(time - there, 0.0));
}

// At 125 events a second, which come with the next frame.
void play(TouchedRound& round, const Node& meter, const Pulled& pull, int framesPerSecond) {
    constexpr double eventTime = 0.008, came = 0.003;
    const Element& ball = meter.findBelow<BallPicture>()->element();
    const Canvas& canvas = *ball.canvas();
    const Vec2 start = ball.worldRect().center();
    double now = 0, next = came;
    for (bool isDown = false; next <= pull.released;) {
        now += 1.0 / framesPerSecond;
        for (; next <= std::min(now, pull.released); next += eventTime) {
            const bool isLast = next + eventTime > pull.released;
            const double time = isLast ? pull.released : next;
            if (time > now) break;
            const InputKind kind = isLast   ? InputKind::PointerUp
                                   : isDown ? InputKind::PointerMove
                                            : InputKind::PointerDown;
            isDown = true;
            round.world.part<Input>().push({.kind = kind,
                                            .pointer = 1,
                                            .position = canvas.toPixels(start + placeAt(pull, time)),
                                            .age = float(now - time)});
        }
        round.world.frame(1 / float(framesPerSecond));
    }
}

struct Shot {
    PlayerParameters player;
    Vec3 aim{0}, rest{0};
};

Shot shotAt(int framesPerSecond, const Pulled& pull, bool isPutt) {
    TouchedRound round;
    EXPECT_TRUE(round.enter(par3) && round.waitForTurn());
    if (isPutt)
        for (int shots = 0; shots < 5 && !round.finger.canPutt(); ++shots) round.playShot();
    else
        round.finger.shoot();
    EXPECT_TRUE(round.runUntil([&] { return isPutt ? round.finger.canPutt() : round.finger.canSwing(); }));
    const int launches = round.launches;
    const std::size_t rests = round.rests.size();
    if (isPutt)
        play(round, round.world.find<PuttingUI>()->node(), pull, framesPerSecond);
    else
        play(round, round.world.find<FullSwingUI>()->node(), pull, framesPerSecond);
    const ShotSetupDataModel& setup = *round.mode()->getGolfer()->shotSetupData;
    Shot shot{setup.playerParameters, setup.aimPosition};
    EXPECT_TRUE(round.runUntil([&] { return round.rests.size() > rests; }));
    EXPECT_EQ(round.launches, launches + 1);
    if (round.rests.size() > rests) shot.rest = round.rests.back();
    return shot;
}

}

TEST(SameFinger, PlaysTheSameShotAtAnyFrameRate) {
    const struct {
        const char* what;
        bool isPutt;
        Pulled pull;
    } cases[] = {{"a swing", false, {{0, -500}, {-40, -20}, 1.2317}},
                 {"a weak one with curl", false, {{60, -400}, {30, 25}, 0.9741}},
                 {"a swing without resting first", false, {{0, -480}, {-40, -20}, 1.1317, 0}},
                 {"a putt", true, {{20, -260}, {10, -20}, 1.1093}}};
    for (auto& [what, isPutt, pull] : cases) {
        SCOPED_TRACE(what);
        const Shot expected = shotAt(60, pull, isPutt);
        for (int framesPerSecond : {7, 13, 20, 30, 144}) {
            SCOPED_TRACE(framesPerSecond);
            const Shot shot = shotAt(framesPerSecond, pull, isPutt);
            EXPECT_NEAR(shot.player.power, expected.player.power, 0.01f * expected.player.power);
            EXPECT_NEAR(shot.player.curl, expected.player.curl, 0.01f * PlayerParameters::CURL_MAX);
            EXPECT_LT(glm::distance(shot.aim, expected.aim), 0.1f);
            if (framesPerSecond < 12) continue;  // the needle is another matter: see below
            EXPECT_NEAR(shot.player.pushPull, expected.player.pushPull, 0.01f * PlayerParameters::PUSH_PULL_MAX);
            EXPECT_LT(glm::distance(shot.rest, expected.rest), isPutt ? 0.3f : 6.0f);
        }
    }
}

// At seven pictures a second the eye sees one needle after the other, not one that moves. Where drawing takes all the
// time, a picture is not seen before the next one begins. That also holds for a single long frame among short ones.
TEST(SameFinger, PlaysTheNeedleThatWasSeen) {
    constexpr float frame = 1 / 7.0f, shortFrame = 1 / 60.0f;
    const struct {
        const char* what;
        float before;  // how long the frames before the last one take
        bool isSlowToDraw;
    } kinds[] = {{"all long", frame, false},
                 {"all long and slow to draw", frame, true},
                 {"one long", shortFrame, false},
                 {"one long and slow to draw", shortFrame, true}};
    for (const bool isPutt : {false, true})
        for (const auto& [what, before, isSlowToDraw] : kinds)
            for (const float age : {0.1f, 0.9f}) {  // of a frame, when the finger lifts
                SCOPED_TRACE(std::string(isPutt ? "putt, " : "swing, ") + what + ", " + std::to_string(age));
                TouchedRound round;
                ASSERT_TRUE(round.enter(par3) && round.waitForTurn());
                Finger& finger = round.finger;
                if (isPutt) {
                    const Ball& ball = *round.mode()->getGolfer()->ball;
                    round.mode()->placeGolferAtPosition(ball.holePosition + Vec3(0, 0, 12));
                } else {
                    finger.shoot();
                }
                ASSERT_TRUE(round.runUntil([&] { return isPutt ? finger.canPutt() : finger.canSwing(); }));
                const BallPullUI& meter = isPutt ? static_cast<BallPullUI&>(*round.world.find<PuttingUI>())
                                                 : *round.world.find<FullSwingUI>();
                finger.take(meter);
                finger.pullTo({0, -400});
                round.world.part<WindowFrame>().took = isSlowToDraw ? frame : 0;  // as the window measures it
                std::vector<float> drawn;
                for (int i = 0; i < 9; ++i) round.world.frame(before), drawn.push_back(finger.needleAngle(meter));
                round.world.part<Input>().push(
                    {.kind = InputKind::PointerUp, .pointer = 1, .position = finger.place(), .age = age * frame});
                round.world.frame(frame);
                EXPECT_NEAR(finger.needleAngle(meter), drawn[drawn.size() - (isSlowToDraw ? 2 : 1)], 0.1f);
            }
}

}
