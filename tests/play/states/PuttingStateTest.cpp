/*
 * Checks putting, from the arithmetic of accuracy up to whole putts played by finger. Two tests
 * call PuttingState directly, with trophies and club accuracy set by hand. The others place the
 * ball near the cup, wait until the finger can putt, then pull, time the needle and let go. They
 * read the outcome from the round's launches and resting places, the arrow, the preview line or
 * the ball's simulation.
 */
#include "play/states/PuttingState.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "physics/simulation/BallSimulation.h"
#include "play/TouchedRound.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/SwingEvents.h"
#include "presentation/effects/GenericPSEffect.h"

namespace Game {

// With the ball that many feet from the cup, on the side of the tee.
static void stand(TouchedRound& round, float feet) {
    const Ball& ball = *round.mode()->getGolfer()->ball;
    const Vec3 way = ball.position() - ball.holePosition;
    // The height is dropped before normalising, so the feet are counted on the level even where
    // the ground slopes. The ball must not stand right over the cup already, or no direction is
    // left.
    round.mode()->placeGolferAtPosition(ball.holePosition + normalized(Vec3(way.x, 0, way.z)) * feet);
}

TEST(PuttingState, BeginnersPuttStraightWithinAWiderZone) {
    TouchedRound round;
    ASSERT_TRUE(round.enter(par3));
    // The trophies stand on both sides of each step: 19 still has the zone of 0, and 20 has the
    // next narrower one. At 200 nothing is forgiven any more.
    const struct {
        int trophies;
        float zone;
    } cases[] = {{0, 0.2f},   {19, 0.2f},   {20, 0.13f},  {49, 0.13f}, {50, 0.08f},
                 {99, 0.08f}, {100, 0.04f}, {199, 0.04f}, {200, 0}};
    for (auto& [trophies, zone] : cases) {
        round.player->user->h2hUserData->getTourEntry(1).trophies = trophies;
        // Each case gets a state of its own, so the tutorial mode switched on at the end of one
        // does not reach the next.
        auto& state = GameStateManager::instance()->createGameState<PuttingState>(round.mode());
        EXPECT_FLOAT_EQ(state.getDeadZoneInfo(0, 0).width, zone) << trophies;
        EXPECT_FLOAT_EQ(state.getDeadZoneInfo(0, 0.1f).width, zone + 0.1f) << "the ball's own comes on top";
        EXPECT_EQ(state.getAdjustedAccuracyMod(zone), 0) << trophies;
        // What lies beyond the zone is stretched over the rest of the scale. With a zone of 0.2,
        // an accuracy of -0.21 becomes -0.01 / 0.8 = -0.0125, while 1 stays 1.
        EXPECT_NEAR(state.getAdjustedAccuracyMod(-zone - 0.01f), -0.01f / (1 - zone), 1e-4f) << trophies;
        EXPECT_FLOAT_EQ(state.getAdjustedAccuracyMod(1), 1);
        state.setTutorialMode(true);
        // The tutorial gives the widest zone whatever the trophies, even at 200, where it was 0 a
        // moment ago.
        EXPECT_FLOAT_EQ(state.getDeadZoneInfo(0, 0).width, 0.2f);
    }
}

// As a better club does with a swing. Far beside the middle no putter helps.
TEST(PuttingState, ABetterPutterNarrowsAPuttThatIsOff) {
    TouchedRound round;
    ASSERT_TRUE(round.enter(par3));
    Golfer& player = *round.mode()->getGolfer();
    round.player->user->h2hUserData->getTourEntry(1).trophies = 1000;  // nothing is forgiven
    ShotSetupManager::instance()->handleClubChange(player, ClubType::Putter);
    auto& state = GameStateManager::instance()->createGameState<PuttingState>(round.mode());
    state.setGolfer(player);
    auto& putter = *player.selectedClub->inventoryClub->config;
    const int beginners = putter.accuracy;
    // The miss goes in through handleAccuracyChange(). The launch itself gets zeros, so the push
    // that is returned stems from the first call.
    auto pushPull = [&](int accuracy, float off) {
        putter.accuracy = accuracy;
        state.handleAccuracyChange(off, 0, 0);
        state.launchBall(0, 0, 0);
        return player.shotSetupData->playerParameters.pushPull;
    };
    for (float off : {0.1f, -0.24f, 0.6f, 1.0f}) {
        EXPECT_EQ(pushPull(beginners, off), off * 10) << "as ever";
        // The comparison of two truths covers both sides: a putter of 92 must shrink the push for
        // 0.1, -0.24 and 0.6, and must not for 1.
        EXPECT_EQ(std::abs(pushPull(92, off)) < std::abs(off * 10), std::abs(off) < 1) << off;
    }
    // The push of 2.4 is cut to about 0.65, as (6.5 - 4.968) / (6.5 - 0.81) = 1.532 / 5.69 is
    // about 0.269.
    EXPECT_NEAR(pushPull(92, 0.24f), 2.4f * (6.5f - 0.92f * 5.4f) / (6.5f - 0.15f * 5.4f), 1e-4f);
    putter.accuracy = beginners;  // others share it
}

// A player who has seen where the ball lies takes it before the interface is there, and is pulling already when it
// comes.
TEST(PuttingState, AFingerThatComesEarlyHasTheBall) {
    for (const int early : {20, 4, 0}) {  // frames
        SCOPED_TRACE(early);
        TouchedRound round;
        ASSERT_TRUE(round.enter(par3));
        const Golfer& player = *round.mode()->getGolfer();
        stand(round, 12);
        // A rehearsal: it counts the frames from placing the ball until a putt is possible. The
        // ball is then placed anew at the same distance, so the same count and the same pixels
        // hold for the real try, and the finger can come down `early` frames before the end of the
        // count.
        int comesAfter = 0;
        while (!round.finger.canPutt()) round.finger.wait(1), ++comesAfter;
        const Vec2 ball = round.finger.pixelsOf(player.ball->position());
        stand(round, 12);
        round.finger.wait(comesAfter - early);
        round.finger.touch(InputKind::PointerDown, ball);
        // Forty moves of 8 pixels make 320. A finger that is 20 frames early is about halfway
        // through them when the interface comes, and one that is 0 frames early has it from the
        // start.
        for (int i = 1; i <= 40; ++i) {
            round.finger.touch(InputKind::PointerMove, ball + Vec2(0, 8.0f * float(i)));
            round.finger.wait(1);
        }
        round.finger.wait(10);
        round.finger.touch(InputKind::PointerUp, ball + Vec2(0, 320));
        round.finger.wait(2);
        EXPECT_EQ(round.launches, 1);
    }
}

// The needle stays where the ball was let go, on an arc whose colour says how good that was.
TEST(PuttingState, APuttTellsHowWellItWasLetGo) {
    TouchedRound round;
    ASSERT_TRUE(round.enter(par3));
    const Golfer& player = *round.mode()->getGolfer();
    std::set<std::string> colors;
    for (bool isCentred : {true, false}) {
        stand(round, 30);
        ASSERT_TRUE(round.runUntil([&] { return round.finger.canPutt(); }));
        const PuttingUI& meter = *round.world.find<PuttingUI>();
        round.finger.take(meter);
        // pullTo() counts a pull back as negative y, whereas the raw pixels of the test above
        // count it as positive.
        round.finger.pullTo({0, -400});
        isCentred ? round.finger.waitForNeedle(meter) : round.finger.waitForNeedleBeside(meter);
        // Both putts are played in one round and the launches add up, so each is measured against
        // the count just before it.
        const int before = round.launches;
        round.finger.letGo();
        round.finger.wait(2);
        ASSERT_EQ(round.launches, before + 1);
        const AimingArrow& arrow = *player.aimingArrow;
        const float stopped = arrow.stoppedAt();
        EXPECT_TRUE(arrow.node().isActiveInTree());
        EXPECT_EQ(std::abs(stopped) < 0.2f, isCentred) << stopped;
        // Each pass adds the colour of its arc. The set ends with two entries only if the centred
        // putt and the other one looked different.
        colors.insert(hexText(Finger::findBelow(arrow.node(), "band")->get<LineRenderer>()->colors.at(0)));
        // Counted from the two frames after the release, the arrow must still stand at 0.4 seconds
        // with its needle unmoved, and be gone at 0.6.
        round.run(0.4);
        EXPECT_TRUE(arrow.node().isActiveInTree());
        EXPECT_EQ(arrow.stoppedAt(), stopped);
        round.run(0.2);
        EXPECT_FALSE(arrow.node().isActiveInTree());
    }
    EXPECT_EQ(colors.size(), 2u);
}

// Sparks say that the ball drops. A line that is too hard is so much darker that nobody needs its colour. It is seen
// while the finger rests, however quickly it came there.
TEST(PuttingState, ALineThatIsTooHardLooksUnlikeOneThatDrops) {
    using enum PuttingUI::Preview;
    struct SmallScreen final : Device {
        Screen screen() const override { return {.width = 180, .height = 320}; }
    };
    // The device and the picture have the same size, so a position from pixelsOf() can be used as
    // it is to look up a pixel in what read() returns.
    const auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 180, .height = 320});
    TouchedRound round(std::make_shared<SmallScreen>(), device);
    ASSERT_TRUE(round.enter(par3));
    stand(round, 5);
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canPutt(); }));
    const PuttingUI& meter = *round.world.find<PuttingUI>();
    const auto& preview = *PuttPreviewLineController::current();
    round.finger.take(meter);
    auto lightAt = [&](float pull, PuttingUI::Preview wanted) {  // as contrast counts it
        round.finger.pullTo({0, -pull});
        // The pull is held for a while before anything is read, because the preview's result is
        // expected for a resting finger.
        round.run(1.2);
        EXPECT_EQ(meter.puttPreviewSimResults, wanted);
        EXPECT_EQ(preview.puttBeamEffect->isPlaying(), wanted == WILL_SINK);
        round.finger.waitForNeedleBeside(meter);  // it lies over the line
        const Vec2 begin = round.finger.pixelsOf(preview.node().get<LineRenderer>()->points().at(1));
        const Image picture = device->read();
        const std::uint8_t* seen = picture.at(int(begin.x), int(begin.y));
        const Vec4 color = inLight(Color{seen[0] / 255.0f, seen[1] / 255.0f, seen[2] / 255.0f, 1});
        // This is relative luminance as the web's contrast rules define it: weighted linear light
        // plus 0.05. The quotient of two such values is their contrast ratio, which the last check
        // wants above 3 to 1.
        return glm::dot(Vec3(color), Vec3(0.2126f, 0.7152f, 0.0722f)) + 0.05f;
    };
    // The declarations run from left to right with the same finger still down, so the pull is
    // first 400 and is then eased to 300.
    const float isTooHard = lightAt(400, OVERSHOOT), drops = lightAt(300, WILL_SINK);
    EXPECT_GT(drops / isTooHard, 3);
}

// A finger jerks as it lifts: what counts is what it held a tenth of a second before.
TEST(PuttingState, APuttKeepsWhatTheFingerHeldBeforeItJerked) {
    // Plays a whole putt in a fresh round and returns the places where the ball came to rest, so
    // that two runs can be compared exactly.
    auto putt = [](bool jerks) {
        TouchedRound round;
        EXPECT_TRUE(round.enter(par3));
        stand(round, 12);
        EXPECT_TRUE(round.runUntil([&] { return round.finger.canPutt(); }));
        round.finger.beforeLettingGo = [&] {
            for (int i = 1; i <= 4; ++i) {
                // The steps grow: (9, 12) is 15 pixels long, so the first move goes 15 pixels from
                // where the finger is and the fourth goes 60. Both runs wait the same four frames,
                // which leaves the jerk as the only difference.
                if (jerks) round.finger.touch(InputKind::PointerMove, round.finger.place() + Vec2(-9, -12) * float(i));
                round.finger.wait(1);
            }
        };
        round.finger.putt();
        round.runUntil([&] { return !round.rests.empty(); });
        return round.rests;
    };
    const auto held = putt(false);
    // Without this check two putts that never came to rest would pass as equal, since both lists
    // would be empty.
    EXPECT_EQ(held.size(), 1u);
    EXPECT_EQ(putt(true), held);
}

// On slopes and from every side, pulled as gently or as hard as can be. From a foot it may be let go at any moment.
TEST(PuttingState, ATapInDropsHoweverTheBallWasPulled) {
    for (const HoleToTry& hole : {par3, HoleToTry{"heron", 3, 3}}) {
        TouchedRound round;
        ASSERT_TRUE(round.enter(hole) && round.waitForTurn());
        int flights = 0;
        eventBus().Subscribe<GolfersBallSimCompleteEvent>(&round.managers, [&](const auto&) { ++flights; });
        const Ball& ball = *round.mode()->getGolfer()->ball;
        const Vec3 cup = ball.holePosition;
        // Plays one putt and tells whether it was holed. It also returns false if no putt becomes
        // possible or no simulation completes, so a run that hangs fails the test as a miss does.
        auto drops = [&](float feet, float turn, float pull, bool isCentred) {
            // The turn starts at +z and goes towards +x: 0 puts the ball at (0, 0, feet) from the
            // cup, and 90 degrees at (feet, 0, 0).
            round.mode()->placeGolferAtPosition(cup + Vec3(sine(turn), 0, cosine(turn)) * feet);
            round.run(0.1);
            if (!round.runUntil([&] { return round.finger.canPutt(); })) return false;
            const PuttingUI& meter = *round.world.find<PuttingUI>();
            round.finger.take(meter);
            round.finger.pullTo({0, -pull});
            round.finger.wait(12);  // what was held a tenth of a second before counts
            isCentred ? round.finger.waitForNeedle(meter) : round.finger.waitForNeedleBeside(meter);
            // The round is shared by all putts on a hole, so only a simulation that completes
            // after this point belongs to this one.
            const int before = flights;
            round.finger.letGo();
            return round.runUntil([&] { return flights > before; }) && ball.ballSimulation->isSunk();
        };
        for (const float feet : {0.9f, 2.0f, 3.0f})
            for (const float angle : {0.0f, 90.0f, 180.0f, 270.0f})
                for (const float pull : {PuttingUI::MIN_PULLBACK_MAGNITUDE + 35, PuttingUI::MAX_PULLBACK_MAGNITUDE}) {
                    SCOPED_TRACE(std::string(hole.course) + ": " + std::to_string(feet) + " feet, " +
                                 std::to_string(angle) + " degrees, pulled by " + std::to_string(pull));
                    EXPECT_TRUE(drops(feet, angle * degrees, pull, true));
                    // Only the 0.9 feet get here, which makes eight putts beside the middle on
                    // each hole, from four sides with two pulls. From 2 and 3 feet the needle has
                    // to be centred.
                    if (feet < 1) EXPECT_TRUE(drops(feet, angle * degrees, pull, false)) << "beside the middle";
                }
    }
}

TEST(PuttingState, APullThatIsTooShortShowsWhereTo) {
    TouchedRound round;
    ASSERT_TRUE(round.enter(par3));
    round.mode()->placeGolferAtPosition(round.mode()->getGolfer()->ball->holePosition + Vec3(0, 0, 2));
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canPutt(); }));
    const PuttingUI& meter = *round.world.find<PuttingUI>();
    const Node& ring = *Finger::findBelow(meter.node(), "releaseHereGroup");
    // The ring must stay hidden while nothing has been tried, even after a second of waiting.
    round.run(1);
    EXPECT_FALSE(ring.isActive());
    round.finger.take(meter);
    // A pull of 60 is below the minimum, so letting go launches nothing and brings up the ring
    // instead.
    round.finger.pullTo({0, -60});
    round.finger.letGo();
    round.run(1);
    EXPECT_EQ(round.launches, 0);
    EXPECT_TRUE(ring.isActive());
    // The ring hangs at a negative y, so the sign is turned to get the length of pull that it
    // suggests. Following it exactly must hide the ring and then hole the putt from 2 feet.
    const float way = -Element::of(ring)->anchoredPosition().y;
    EXPECT_GT(way, PuttingUI::MIN_PULLBACK_MAGNITUDE);
    round.finger.take(meter);
    round.finger.pullTo({0, -way});
    EXPECT_FALSE(ring.isActive());
    round.finger.waitForNeedle(meter);
    round.finger.letGo();
    round.waitForTurn();
    EXPECT_TRUE(round.isHoled());
}

}
