/*
 * Finds recorded rounds that ended with a stroke other than a putt dropping into the cup, and
 * checks that play leaves that moment in time. One test plays the whole round by touches and puts
 * each recorded shot in place of the one the finger made. The other gives the last shot to a
 * watched opponent. Both start their stopwatch when the drop is known and stop it when play has
 * moved on.
 */
#include "../Switches.h"
#include "../physics/course/AllHoles.h"
#include "TouchedRound.h"
#include "play/input/SwingEvents.h"
#include "play/states/BallFlightState.h"
#include "server/RecordedGolf.h"
#include "states/WatchedHole.h"

// A ball that drops from off the green is celebrated, and play goes on by itself, whoever has hit it.
// RECORDED_SHOTS=all ./test ChipIns looks at every one that was recorded.
namespace Game {

namespace {

constexpr double longestLook = 8;  // seconds, from when the ball has dropped

struct ChipIn {
    HoleToTry hole;
    RecordedGolf::Round round;
    std::vector<ReplayShotData> shots;  // it is the last one
    std::string text() const {
        return std::string(hole.course) + " " + std::to_string(hole.hole) + ", round " + std::to_string(round.number);
    }
};

std::vector<ChipIn> chipIns() {
    std::vector<ChipIn> all;
    for (const CourseHole& each : allHoles) {
        const RecordedGolf golf("build/content", each.course, each.number);
        for (auto& round : golf.rounds()) {
            auto shots = golf.shotsOf(round);
            const ReplayShotData& last = shots.back();
            // Here last still refers into shots, so both checks must come before shots is moved
            // away. The round needs at least one shot.
            if (last.shotReplayData->results.isBallInCup &&
                last.shotSetupData->shotParameters.swingType != SwingType::Putt)
                all.push_back({{each.course, each.number, 0}, round, std::move(shots)});
        }
    }
    constexpr std::size_t usually = 9;  // every ninth
    const std::size_t step = switches::recordedShots ? 1 : usually;
    std::vector<ChipIn> some;
    // With 20 found and a step of 9, those at 0, 9 and 18 are kept.
    for (std::size_t i = 0; i < all.size(); i += step) some.push_back(std::move(all[i]));
    World world;
    World::Scope inHand(world);
    // The par was left at 0 above. It is worked out only for the chip-ins that are kept, while a
    // world is in scope.
    for (auto& each : some) each.hole.par = CourseHole{each.hole.course, each.hole.hole}.par();
    return some;
}

// Records keep a shot's direction, but not how steeply its aim rises. An aim uphill lifts the launch: such a shot leaves
// as its flight shows.
std::shared_ptr<ShotSetupDataModel> setupOf(const ReplayShotData& shot) {
    constexpr float roundedBy = 0.1f;  // feet a second
    auto setup = std::make_shared<ShotSetupDataModel>(*shot.shotSetupData);
    const auto launch = shot.shotReplayData->getFirstSnapshot();
    // The setup is a copy, so the record stays as it was. If its impulse is more than 0.1 away
    // from the recorded launch, the launch's own velocity and spin replace it.
    if (glm::distance(setup->getImpulse(), launch->velocity) > roundedBy)
        setup->shot = std::make_shared<ShotImpulseSpin>(launch->velocity, launch->spin);
    return setup;
}

void playFrom(const RecordedGolf::Round& round) {
    auto& settings = *GolfGameSettings::instance();
    // These settings are shared by the whole game, so they have to be set before the hole is
    // entered.
    settings.startingTee = round.tee, settings.startingPin = round.pin;
}

}

TEST(ChipIns, OfOnesOwnDoNotHoldUpPlay) {
    for (const ChipIn& chipIn : chipIns()) {
        SCOPED_TRACE(chipIn.text());
        TouchedRound round;
        playFrom(chipIn.round);
        ASSERT_TRUE(round.enter(chipIn.hole));
        std::size_t next = 0;
        // When the finger lets go, the recorded shot flies.
        eventBus().Subscribe<GolferTookShotEvent>(&round.managers, [&](const GolferTookShotEvent& took) {
            // The finger decides only when a shot goes off; place and setup come from the record.
            // Counting here lets the loop below end once the last shot has flown.
            const ReplayShotData& shot = chipIn.shots[next++];
            took.golfer->ball->placeBallAtPosition(shot.shotReplayData->results.startPosition);
            took.golfer->shotSetupData = setupOf(shot);
        });
        while (next < chipIn.shots.size()) {
            // The ball must not be in the cup while recorded shots are left, or the replay has
            // strayed from its record.
            ASSERT_TRUE(round.waitForTurn() && !round.isHoled());
            if (round.finger.canPutt()) {
                round.finger.putt();
            } else {
                // The turn may already have come to the swing, and then there is nothing to aim.
                if (round.finger.canAim()) round.finger.shoot();
                ASSERT_TRUE(round.runUntil([&] { return round.finger.canSwing(); }));
                round.finger.swing();
            }
            ASSERT_TRUE(round.runUntil([&] { return round.inState<BallFlightState>(); }, 3));
            ASSERT_TRUE(round.runUntil([&] { return !round.mode()->getGolfer()->ball->isBallInMotion(); }));
        }
        ASSERT_TRUE(round.mode()->getGolfer()->ball->shotResultsData->isBallInCup);
        const double dropped = round.world.time.real;
        // The wait goes on far beyond the 8 seconds allowed, so that a failure shows how long it
        // really took.
        EXPECT_TRUE(round.runUntil([&] { return !round.inState<BallFlightState>(); }, 60));
        EXPECT_LT(round.world.time.real - dropped, longestLook) << round.story.back();
    }
}

TEST(ChipIns, OfAnOpponentDoNotHoldUpTheMatch) {
    for (const ChipIn& chipIn : chipIns()) {
        SCOPED_TRACE(chipIn.text());
        CPUGolferSimToScore::Shots shots(1);
        shots[0].shotSetupData = chipIn.shots.back().shotSetupData;
        shots[0].shotRecorder = std::make_shared<ShotRecorder>(0.1f);
        shots[0].shotRecorder->replay = chipIn.shots.back().shotReplayData;
        WatchedHole round(chipIn.hole.course, chipIn.hole.hole, chipIn.hole.par, shots,
                          [&] { playFrom(chipIn.round); });
        round.enter();
        while (!round.told && round.world.time.real < 120) round.frame(3);
        ASSERT_TRUE(round.told);
        const double dropped = round.world.time.real;
        while (!round.done && round.world.time.real < dropped + longestLook) round.frame(3);
        // Compared with 1 and not just with zero, so being done twice fails as well.
        EXPECT_EQ(round.done, 1);
    }
}

}
