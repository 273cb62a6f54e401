/*
 * Asks a running game mode for its rulings on score, flag, next ball position, gear and stat
 * category, then plays real shots to check a time limit and a choice of film. The rulings share
 * one round: its constructor enters a hole, stocks the inventory and listens to the gear events,
 * and each helper turns one ruling into a word. Helpers leave their changes behind, such as par
 * and ball position, so each sets up what it needs before it asks. The later tests drive a touch
 * round through simulated time and look at states, analytics events and the recorded story.
 */
#include <gmock/gmock.h>

#include "core/AnalyticsServiceApi.h"
#include "engine/describe/Enumeration.h"
#include "models/HoleResult.h"
#include "physics/shots/ShotDefault.h"
#include "play/SampleMode.h"
#include "play/TouchedRound.h"
#include "play/states/BallFlightState.h"
#include "presentation/effects/Flag.h"

namespace Game {

namespace {

// Asks a running mode about shots and gear, and gives its answers in words.
struct AskedRound : TouchedRound {
    // Written by the two event handlers below and nowhere else, so an answer read from here shows
    // what was published, not what the golfer holds.
    std::string ballInPlay, pinsInPlay;  // as everybody is told

    AskedRound() {
        EXPECT_TRUE(enter(par4));
        // Three kinds of stock: none left, one left, and a quantity of 0 that doesn't matter
        // because the type is unlimited.
        own("used up", RefillType::refillable, 0);
        own("left", RefillType::temporary, 1);
        own("endless", RefillType::unlimited, 0);
        auto& hub = *EventHub::instance();
        hub.subscribe<SelectedGamePlayBallEvent>(&managers, [this](const SelectedGamePlayBallEvent& event) {
            ballInPlay = event.inventoryBall ? event.inventoryBall->ballId : "none";
        });
        hub.subscribe<SelectedGamePlayPinEvent>(&managers, [this](const SelectedGamePlayPinEvent& event) {
            pinsInPlay.clear();
            // An empty id becomes "- ", so the position of each slot stays visible in the answer.
            // An event without a list gives an empty string.
            for (const std::string& id : event.getPinIds().value_or(std::vector<std::string>()))
                pinsInPlay += id.empty() ? "- " : id + " ";
        });
    }
    // Puts a ball and a pin under the same id, with equal quantity and refill type, straight into
    // the player's inventory. An entry that already has this id is replaced.
    void own(const std::string& id, RefillType refillType, int quantity) {
        auto ball = std::make_shared<InventoryBall>(InventoryBall{.ballId = id, .quantity = quantity});
        auto pin = std::make_shared<InventoryPin>(InventoryPin{.pinId = id, .quantity = quantity});
        ball->config = std::make_shared<BallProgressionItem>();
        pin->config = std::make_shared<PinProgressionItem>();
        ball->config->refillType = pin->config->refillType = refillType;
        player->user->inventory->balls[id] = ball;
        player->user->inventory->pins[id] = pin;
    }
    Golfer& golfer() { return *mode()->getGolfer(); }

    // The par goes into the shared settings before the mode is asked, and stays there until the
    // next question about a score.
    std::string score(int par, int strokes) {
        GolfGameSettings::instance()->currentHolePar = par;
        return std::string(enumText(mode()->determineHoleResult(strokes)));
    }
    // Places the ball at the height of the hole, the given distance along x, and leaves it there.
    // The answer "in" means that the flag is visible.
    std::string flag(float feetToTheHole) {
        golfer().ball->placeBallAtPosition(golfer().ball->holePosition + Vec3(feetToTheHole, 0, 0));
        mode()->setFlagVisibility(&golfer());
        return Flag::current()->IsVisible() ? "in" : "out";
    }
    // Builds a shot that starts 300 ft from the hole and stops 100 ft from it on the same line, so
    // that x alone tells the two places apart. The caller's function then changes the results. It
    // is a plain function pointer, so the lambdas passed in can't capture anything.
    std::string nextFrom(void (*spoil)(ShotResultsDataModel&)) {
        ShotResultsDataModel results;
        results.startPosition = golfer().ball->holePosition + Vec3(300, 0, 0);
        results.stopPosition = golfer().ball->holePosition + Vec3(100, 0, 0);
        spoil(results);
        const auto next = mode()->getBallPositionForNextShot(*golfer().ball, results);
        // Start is recognised by an exactly equal x, and anything else counts as stop. A height of
        // more than 200 ft above the stop is reported too, which would give away a ball placed far
        // above the ground.
        return std::string(next.position.x == results.startPosition.x ? "start" : "stop") +
               (next.hadToRelocateBall ? ", moved" : "") +
               (next.position.y > results.stopPosition.y + 200 ? ", in the air" : "");
    }
    // Runs a frame between the request and the answer, so that the event has time to arrive. The
    // golfer must then hold the very ball that was announced.
    std::string ball(const std::string& id, bool lockedIn) {
        mode()->gear().setCorrectBallAndPublish(id, lockedIn);
        world.frame();
        EXPECT_EQ(golfer().inventoryBall->ballId, ballInPlay);
        return ballInPlay;
    }
    std::string pins(bool lockedIn) {
        // One slot for each case: used up, in stock, empty, not owned and unlimited. Locking in
        // keeps the used-up pin, but the id that nobody owns is still blanked.
        mode()->gear().setCorrectPinAndPublish({{"used up", "left", "", "unknown", "endless"}}, lockedIn);
        world.frame();
        return pinsInPlay;
    }
    std::string record(bool isTeeShot, SwingType swing, const Vec3& end) {
        // A copy, so that the changes to shot, tee flag and swing type don't reach the golfer's
        // own setup.
        auto setup = std::make_shared<ShotSetupDataModel>(*golfer().shotSetupData);
        setup->shot = std::make_shared<ShotDefault>(engine::forward);
        setup->IsTeeShot = isTeeShot;
        setup->shotParameters.swingType = swing;
        BallSimulation flight("asked", end, BallSimConfig::createDefault(), golfer().ball->holePosition, setup);
        // The simulation is never stepped here. Its end is written in by hand, so the ruling
        // depends on this position and not on physics.
        flight.lastState.position = end;
        return std::string(enumText(mode()->determineStatShotType(*setup, flight)));
    }
};

}

TEST(GolfRules, AllModesGetTheSameAnswers) {
    AskedRound round;
    // The second point lies 50000 ft to the side, far off the hole, and serves as the end of a
    // drive that leaves play.
    const Vec3 onGreen = round.golfer().ball->holePosition + Vec3(3, 1, 0), outside = onGreen + Vec3(0, 0, 50000);
    // A braced list is evaluated from left to right, so the questions are put in the order of the
    // rows while the table is being built. Scores beyond the named results come out as plain
    // "Over": 14 on a par 4 is ten over and still "Over_10", 15 is eleven over, and 2 on a par 6
    // is four under.
    const struct {
        const char* question;
        std::string answer, expected;
    } cases[] = {
        {"one stroke on a par 5", round.score(5, 1), "HoleInOne"},
        {"two on a par 5", round.score(5, 2), "DoubleEagle"},
        {"two on a par 6", round.score(6, 2), "Over"},
        {"four on a par 4", round.score(4, 4), "Par"},
        {"seven on a par 4", round.score(4, 7), "Over_3"},
        {"14 on a par 4", round.score(4, 14), "Over_10"},
        {"15 on a par 4", round.score(4, 15), "Over"},
        {"the flag for a putt of 14.9 ft", round.flag(14.9f), "out"},
        {"the flag for a putt of 15.1 ft", round.flag(15.1f), "in"},
        {"after a ball in play", round.nextFrom([](auto&) {}), "stop"},
        {"after one in a cup that has no ground below",
         round.nextFrom([](auto& shot) { shot.isBallInCup = true, shot.stopPosition.x += 50000; }), "stop"},
        {"after one out of bounds", round.nextFrom([](auto& shot) { shot.isOutOfBound = true; }), "start, moved"},
        {"after one in a hazard", round.nextFrom([](auto& shot) { shot.inHazardIndex = 0; }), "start, moved"},
        {"after one on a wrong green", round.nextFrom([](auto& shot) { shot.inNonPlayableGreenIndex = 2; }),
         "start, moved"},
        {"a ball that is left", round.ball("left", false), "left"},
        {"a used-up ball", round.ball("used up", false), "basic"},
        {"a used-up ball that is locked in", round.ball("used up", true), "used up"},
        {"pins, some used up", round.pins(false), "- left - - endless "},
        {"the same, locked in", round.pins(true), "used up left - - endless "},
        {"a drive that stays in play", round.record(true, SwingType::Full, onGreen), "LongestDriveEligible"},
        {"a drive that doesn't", round.record(true, SwingType::Full, outside), "None"},
        {"an approach", round.record(false, SwingType::Full, onGreen), "None"},
        {"a putt", round.record(false, SwingType::Putt, onGreen), "LongestPuttEligible"},
    };
    // The answers already exist by now. A wrong one is reported with its question and the rest are
    // still compared.
    for (auto& [question, answer, expected] : cases) EXPECT_EQ(answer, expected) << question;
}

namespace {

struct TimeOuts : AnalyticsServiceApi {
    int count = 0;
    void postGeneralEventWithDefaultUser(const std::string& name, const AnalyticsParameters&) override {
        // The comparison adds 1 for this event name and 0 for others, so other analytics don't
        // disturb the count.
        count += name == "ballflight-timeout";
    }
};

}

TEST(GolfRules, AFlightThatNeverEndsIsOverAfter35Seconds) {
    TouchedRound round;
    auto told = std::make_shared<TimeOuts>();
    // Registered before the hole is entered, so that it is in place for whatever the round
    // reports.
    ServiceLocator::instance()->registerService<AnalyticsServiceApi>(told);
    ASSERT_TRUE(round.enter(par4));
    ASSERT_TRUE(round.waitForTurn());
    round.finger.shoot();
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canSwing(); }));
    // Playback stands still from the launch on, so the ball can't come to rest and the flight has
    // to be ended by the time limit. It must be subscribed before the swing that launches the
    // ball.
    Ball::events().onBallLaunch.subscribe(&round.managers, [](Ball& ball) { ball.setPlaybackSpeed(0); });
    round.finger.swing();
    ASSERT_TRUE(round.runUntil([&] { return round.inState<BallFlightState>(); }));
    // The two runs stand on either side of the limit: 34.9 s is still flight, 35.1 s is over and
    // reported once.
    round.run(34.9);
    EXPECT_TRUE(round.inState<BallFlightState>());
    EXPECT_EQ(told->count, 0);
    round.run(0.2);
    EXPECT_FALSE(round.inState<BallFlightState>());
    EXPECT_EQ(told->count, 1);
    EXPECT_TRUE(round.waitForTurn()) << "no next shot";
}

TEST(GolfRules, InABattleNobodyWaitsForALongDriveToComeDown) {
    TouchedRound round;
    ASSERT_TRUE(round.enter(par5));
    // Plays one tee shot under the given kind of mode and returns the story entry that follows the
    // tee film. The same hole is begun again for each kind.
    auto filmAfterTheTee = [&](GameModeKind kind) {
        round.mode()->reset();
        round.run(1);  // the interface of before goes
        EXPECT_TRUE(round.waitForTurn());
        // A named local, so it lives until the lambda returns and covers the whole shot.
        SampleMode mode(kind);
        // Without this, the search below would find the tee film of the previous shot.
        round.story.clear();
        round.playShot();
        auto tee = std::ranges::find(round.story, "film tee");
        // The distance is 0 if there was no tee film and 1 if nothing came after it. Both give
        // "nothing" instead of a read past the end.
        return round.story.end() - tee < 2 ? "nothing" : *(tee + 1);
    };
    // Each replay kind must film like its live counterpart: the tournaments go on to the fairway,
    // the battles straight to the descent.
    EXPECT_EQ(filmAfterTheTee(GameModeKind::Tournament), "film fairway");
    EXPECT_EQ(filmAfterTheTee(GameModeKind::ReplayTournament), "film fairway");
    EXPECT_EQ(filmAfterTheTee(GameModeKind::Battle), "film descent");
    EXPECT_EQ(filmAfterTheTee(GameModeKind::ReplayBattle), "film descent");
}

}
