/*
 * Plays holes in a small two-player mode built on HoleGameMode, to check what the base does for a
 * mode that extends it. The mode overrides the hooks for loading, golfers, turns and gear, mostly
 * calls the base as well, and notes what happened for the tests to read. A blueprint held in
 * memory lets it be opened like any other gameplay screen. Once loaded, it resets the hole and
 * then circles through pre-aim, aim or putt, and flight until a test leaves or loads another hole.
 */
#include "play/modes/HoleGameMode.h"

#include <gtest/gtest.h>

#include "engine/files/Content.h"
#include "features/equipment/InventoryServiceApi.h"
#include "physics/finders/ShotFinder.h"
#include "physics/ground/Wind.h"
#include "play/TouchedRound.h"
#include "play/input/AimMarks.h"
#include "play/states/AimSwingState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"

namespace Game {

namespace {

// Two players on one hole. Records play the second one, with clubs, ball and trophies of their own.
class Duel final : public HoleGameMode {
public:
    Ref<Golfer> opponent;
    // One entry for each ball announced to the mode, in order, with the wind that applied at that
    // moment.
    std::vector<std::string> heard;
    // Where each golfer's ball last stopped; a later stop overwrites the earlier one. The tests
    // also take the presence of a key as the sign that this ball has come to rest.
    std::map<const Golfer*, Vec3> rests;
    // Counts resets, not requests to load, so a load that fails must leave the first number as it
    // is.
    int holes = 0, exits = 0;

    using HoleGameMode::loadHole;
    // Counts and does not call the base, so the mode is still there for the test to question
    // afterwards.
    void exitMode() override { ++exits; }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // The base comes first. The extra handlers do nothing, but they belong to the same owner
        // and include the event that handleNewBall receives, so the gear test also covers a mode
        // with listeners of its own.
        HoleGameMode::beginLoad(loadPromise, data, restoreState);
        // A mode may also listen to what everybody hears.
        EventHub::instance()->subscribe<SelectedGamePlayBallEvent>(this, [](const SelectedGamePlayBallEvent&) {});
        EventHub::instance()->subscribe<InventoryBallSelectedEvent>(this, [](const InventoryBallSelectedEvent&) {});
    }
    void makeGolfers() override {
        // The base makes the local golfer first, which is why the opponent is expected to have
        // index 1.
        HoleGameMode::makeGolfers();
        Inventory inventory = PlayedHole::beginnersBag();
        // The bag below names its ball by id, so the inventory has to contain that ball before the
        // golfer is made.
        inventory.balls["heavy"] = std::make_shared<InventoryBall>(InventoryBall{.ballId = "heavy"});
        // Takes just the first of the beginner's selected clubs, so the test can expect exactly
        // one club with an inventory entry behind it.
        InventoryBag bag{.selectedClubIds = {*inventory.bags[0].selectedClubIds.begin()}, .selectedBallId = "heavy"};
        opponent = makeGolfer(inventory, bag, 500);
        opponent->ingamePlayerType = InGamePlayerType::REMOTE;
    }
    void afterLoad() override {
        HoleGameMode::afterLoad();
        // The hole is set up before the mode reports that it can be shown.
        reset();
        raiseReadyToShow();
    }
    // Begins the hole from the tee, after a load or when a test asks for it. Wind and gear are
    // ready and the balls are on the tee before the first turn starts, because starting a turn
    // sets up the shot.
    void reset() override {
        ++holes;
        shotNumber = 0;
        // A new wind of 10 mph for each hole. The log of balls relies on this number: a ball
        // without resistance shows 10, one with 50 shows 5.
        wind.emplace();
        wind->setAngle(90, courseMgr->CurrentHole->GetNorth());
        wind->setSpeed(10);
        gear().beginHole();
        placeFlag();
        for (auto& each : getGolfers()) each->placeBallOnTee(startingTee(), each == golfer);
        gotoPreAimState();
    }
    void gotoPreAimState() override {
        // Each turn gets its shot setup before the base enters the state, whether the turn follows
        // a reset or a finished shot.
        setupShot(Lie::given);
        HoleGameMode::gotoPreAimState();
    }

protected:
    // States are told apart by address. Pre-aim leads to aiming or putting, either of these to the
    // flight, and whatever else ends leads back to pre-aim. There is no branch for a finished
    // hole, so turns go on until the test stops them.
    void handleGameStateDone(GameState& state) override {
        if (&state == preAimState.get()) return gotoAimSwingOrPuttingState();
        if (&state == aimSwingState.get() || &state == puttingState.get()) return gotoBallFlightState();
        gotoPreAimState();
    }
    void handleOnBallStopped(Golfer& player) override {
        // Noted before the base goes on, so it is the place where the ball stopped, whatever the
        // base does with the ball next.
        rests[&player] = player.ball->position();
        HoleGameMode::handleOnBallStopped(player);
    }
    // Checks that the golfer already holds the ball when the mode hears of it, then logs it, for
    // example as "calm, locked in, 5 mph". The cast to int cuts off fractions of the speed.
    void handleNewBall(const SelectedGamePlayBallEvent& event) override {
        const std::string held = golfer->inventoryBall->ballId;
        EXPECT_EQ(held, event.inventoryBall->ballId);
        heard.push_back(held + (event.lockedIn ? ", locked in, " : ", ") +
                        std::to_string(int(golfer->shotSetupData->wind->speed)) + " mph");
    }
};

// Ties the class to the name that the blueprint text below uses.
const ComponentClass<Duel> duelClass("Duel");

// Serves a screen that consists of the mode alone, for paths that end in its file name. For other
// paths it has nothing.
struct DuelBlueprint final : ContentSource {
    std::optional<std::string> read(std::string_view path) const override {
        return exists(path) ? std::optional<std::string>("Duel  at=fill\n") : std::nullopt;
    }
    bool exists(std::string_view path) const override { return path.ends_with("/Duel.blueprint"); }
};

struct DuelRound : TouchedRound {
    DuelRound() { world.part<Content>().add(std::make_shared<DuelBlueprint>()); }
    // Opens the duel in place of the inherited enter. The hole is chosen first, because the mode
    // loads what the settings name. The result is false if the wait fails or the view doesn't
    // resolve.
    bool enter(const HoleToTry& hole) {
        choose(hole);
        auto opened = UIManager::instance()->loadViewIntoLayer("Blueprints/Screens/Gameplay/Duel", LayerType::Gameplay);
        return runUntil([&] { return !opened.isPending(); }) && opened.isResolved();
    }
    // Changes the settings and nothing else. A running mode keeps its hole until loadHole is
    // called.
    void choose(const HoleToTry& hole) {
        auto& settings = *GolfGameSettings::instance();
        settings.currentCourseAssetName = hole.course;
        settings.currentHoleNumber = hole.hole;
        settings.currentHolePar = hole.par;
    }
    // To be called after a successful enter: the cast throws if the current mode is of another
    // type.
    Duel& duel() { return dynamic_cast<Duel&>(*GameModeManager::getCurrentGameMode()); }
    // A failed ASSERT returns from this helper and not from the test that called it, so the test
    // goes on.
    void shootFromTheTee() {
        ASSERT_TRUE(runUntil([&] { return finger.canAim(); }));
        finger.shoot();
        ASSERT_TRUE(runUntil([&] { return finger.canSwing(); }));
        finger.swing();
    }
};

}

TEST(HoleGameMode, TwoPlayAHoleOneOfThemByRecords) {
    DuelRound round;
    ASSERT_TRUE(round.enter(par4));
    Duel& duel = round.duel();
    Golfer &local = *duel.getGolfer(), &opponent = *duel.opponent;
    EXPECT_EQ(opponent.playerIndex, 1);
    EXPECT_EQ(opponent.totalMaxTrophies, 500);
    EXPECT_EQ(opponent.inventoryBall->ballId, "heavy");
    EXPECT_EQ(std::ranges::count_if(opponent.clubBag->clubs, [](auto& club) { return bool(club->inventoryClub); }), 1);
    EXPECT_EQ(opponent.ball->holePosition, local.ball->holePosition);

    round.shootFromTheTee();
    ASSERT_TRUE(round.runUntil([&] { return duel.rests.contains(&local); }));
    // Waits for the player's next turn, so that the opponent's ball flies while the player is
    // aiming.
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
    // The player's last shot now flies for the opponent, while the player aims.
    auto setup = std::make_shared<ShotSetupDataModel>(*local.ball->shotSetupData);
    opponent.ball->launchFromReplayData(setup, local.ball->shotRecorder->replay);
    ASSERT_TRUE(round.runUntil([&] { return duel.rests.contains(&opponent); }));
    // The replay must end within 0.1 ft of where the live shot stopped, and the opponent's stop
    // must not take the turn from the player.
    EXPECT_LT(glm::distance(duel.rests[&opponent], duel.rests[&local]), 0.1f);
    EXPECT_TRUE(round.finger.canAim());
    round.leave();
    round.run(1);
    EXPECT_TRUE(round.world.findAll<Golfer>(true).empty());
}

TEST(HoleGameMode, TellsOfNewGearOnceTheGolferHasIt) {
    DuelRound round;
    auto& balls = round.player->user->inventory->balls;
    auto& calm = balls["calm"] = std::make_shared<InventoryBall>(InventoryBall{.ballId = "calm", .quantity = 1});
    Published<InventoryBallSelectedEvent> picked;
    ASSERT_TRUE(round.enter(par4));
    calm->config = std::make_shared<BallProgressionItem>();
    // Half of the wind is held off: 10 mph becomes the 5 mph expected in the log.
    calm->config->windResistence = 50;
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
    picked.publish({.inventoryBall = calm});
    round.run(0.5);
    round.shootFromTheTee();
    ASSERT_TRUE(round.runUntil([&] { return round.launches > 0; }));
    auto& plain = balls["plain"] = std::make_shared<InventoryBall>(InventoryBall{.ballId = "plain", .quantity = 1});
    plain->config = std::make_shared<BallProgressionItem>();
    // The pick goes into the bag as well, since the event alone must change nothing once the hole
    // has been played on. The reset then begins with this ball.
    round.player->user->inventory->selectedBag().selectedBallId = "plain";
    picked.publish({.inventoryBall = plain});  // too late for this hole
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim() || round.finger.canPutt(); }));
    round.duel().reset();
    round.run(0.5);
    // In order: the hole begins, the pick before the first shot, the lock when that shot is
    // played, and the new hole. The late pick leaves no entry of its own.
    EXPECT_EQ(round.duel().heard,
              (std::vector<std::string>{"basic, 10 mph", "calm, 5 mph", "calm, locked in, 5 mph", "plain, 10 mph"}));
}

TEST(HoleGameMode, BeginsAnewOnAnotherHoleAndLeavesWhenThereIsNone) {
    DuelRound round;
    ASSERT_TRUE(round.enter(par4));
    Duel& duel = round.duel();
    EXPECT_EQ(duel.holes, 1);
    round.shootFromTheTee();
    ASSERT_TRUE(round.runUntil([&] { return round.launches > 0; }));
    round.choose(par3);  // while the ball is in the air
    duel.loadHole();
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim() && duel.holes > 1; }));
    // Leaves time for anything remaining from the interrupted flight to show itself; the count of
    // holes must stay at 2.
    round.run(2);
    EXPECT_EQ(duel.holes, 2);
    EXPECT_EQ(CourseManager::instance()->CurrentHole->node().name(), "Hole03");
    EXPECT_EQ(duel.exits, 0);

    // The course has no hole 77, so the mode must exit once and not begin a hole.
    round.choose({"whisper", 77, 4});
    duel.loadHole();
    EXPECT_TRUE(round.runUntil([&] { return duel.exits == 1; }));
    EXPECT_EQ(duel.holes, 2);
}

TEST(HoleGameMode, BeginsInTheFrameInWhichTheLastOneIsLeft) {
    DuelRound round;
    ASSERT_TRUE(round.enter(par4));
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
    round.leave();
    // The test runs no time after leaving, so the new round starts while the old one may still be
    // going away. What follows shows that the new course manager and aim marks survive that.
    ASSERT_TRUE(round.enter(par4));
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
    ASSERT_TRUE(CourseManager::instance());
    const TargetAimer& target = *TargetAimer::current();
    const Vec3 before = target.Position(), ball = round.duel().getGolfer()->ball->position();
    // Converts the place to pixels with the view of this moment and runs a frame so that the touch
    // is handled.
    auto touch = [&](InputKind kind, const Vec3& place) {
        round.finger.touch(kind, round.finger.pixelsOf(place));
        round.world.frame();
    };
    // Four fifths of the way from the ball to the old aim, put on the ground.
    const Vec3 nearer = computePositionOnGround(ball + (before - ball) * 0.8f);
    touch(InputKind::PointerDown, before);
    touch(InputKind::PointerMove, nearer);
    touch(InputKind::PointerUp, nearer);
    EXPECT_LT(glm::distance(target.Position(), nearer), 5) << "the aim follows the finger";
}

}
