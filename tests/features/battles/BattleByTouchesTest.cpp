/*
 * Plays battles by touches on a phone against a server in the same process, and compares what the
 * player sees with what the server has counted. A test enters, waits for its turn, hits or has
 * points given to its balls at the server, and then looks at the results of the stage. Time moves
 * on as the phone is run, so the numbers given to waits are limits in game time. After the game
 * was killed, listen has to be called before the next touch, because the finger belongs to a world
 * of the phone.
 */
#include "BattleByTouches.h"

#include <deque>
#include <thread>

#include "../../LookAway.h"
#include "ToldEvents.h"
#include "core/text/Translation.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/server/BattleMatches.h"
#include "features/battles/server/BattleReferee.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/social/FriendWindows.h"
#include "play/ui/PlacementMeter.h"

using namespace Game;

namespace {

struct TouchedBattle : BattleTest {
    using State = BattleGameModeController::ModeState;

    // The moment comes from the event that opened the current stage, not from a clock of the
    // phone. It needs a running mode whose stage has begun, so it is asked for once the player had
    // a turn.
    Instant endOfStage() {
        const auto session = battle.session();
        return session->getBattleStageEvent<BattleStageInputStartedEvent>(battle.mode()->getCurrentHoleIndex())
            ->inputEndTime;
    }
    // The strokes when a ball is held until so long after the end of the stage.
    int strokesWhenLetGo(Duration afterEnd) {
        // The finger calls this in the middle of the hit, so time runs on while the ball is still
        // held. With -50ms it is let go 50 ms before inputEndTime, with 50ms as long after it.
        battle.finger->beforeLettingGo = [this, afterEnd] {
            phone.runUntil([&] { return server.now() >= endOfStage() + afterEnd; }, 70);
        };
        battle.hit();
        battle.finger->beforeLettingGo = nullptr;
        // Only with the results is it settled whether a late stroke counts.
        phone.runUntil([&] { return battle.mode()->modeState() == State::STAGE_RESULTS; }, 30);
        return battle.mode()->getStrokes();
    }
};

struct BattleOnALine : TouchedBattle, testing::WithParamInterface<LocalLink::Weather> {
    // The weather is set before entering, so joining already goes over this line. If an assertion
    // fails here, googletest does not run the body of the test.
    void SetUp() override {
        phone.link->weather() = GetParam();
        ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    }
};

}

TEST_F(TouchedBattle, IsPlayedStageByStage) {
    const Instant tapped = server.now();
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    ASSERT_TRUE(battle.waitForTurn()) << phone.whatIsThere();
    EXPECT_LT(server.now() - tapped, 40s);
    const auto session = battle.session();
    for (int stage = 0; battle.mode() && !session->isEliminated && stage < 3; ++stage) {
        ASSERT_TRUE(battle.waitForTurn()) << phone.whatIsThere();
        ASSERT_EQ(battle.mode()->getCurrentHoleIndex(), stage);
        const std::string notes = battle.mode()->getDebuggingInfo();
        // Only the first line of the notes is searched, up to the line break.
        EXPECT_NE(notes.substr(0, notes.find('\n')).find("serverId: local"), notes.npos) << notes;
        EXPECT_NE(notes.find("BattleStageInputStartedEvent: stageIndex=" + std::to_string(stage) + " startTime="),
                  notes.npos)
            << notes;
        battle.playStage();
        const int shots = battle.mode()->getStrokes();
        EXPECT_GE(shots, 3);
        ASSERT_TRUE(battle.reaches(State::STAGE_RESULTS));
        const auto row = session->getCurrentStageLBEntry();
        ASSERT_TRUE(row);
        EXPECT_EQ(row->shotCount, shots);
        // What the player has seen on the screen is what the server has counted.
        EXPECT_EQ(session->lastBattleStageRankingUpdatedEvent->points, row->points);
        // Stages 0 and 1 have a cut and stage 2 has none, so nobody is eliminated there. With a
        // cutLine of 10, rank 10 stays and rank 11 is out.
        EXPECT_EQ(session->isEliminated, stage < 2 && row->rank > session->getStageConfig(stage).cutLine);
    }
    EXPECT_TRUE(phone.runUntil([&] { return !battle.mode() || session->getBattleMatchCompletedEvent(); }, 30));
}

// Each second of a stage counts, and so does each ball until as many lie there as are counted.
TEST_F(TouchedBattle, IsQuickAtTheBallAndAsksForNothingToBeat) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    const auto nothing = translate("battle", "ingame-lowest", {{"quantity", "0"}});
    ASSERT_EQ(battle.session()->division.config->topScoreCount, 2);
    for (int ball = 0; ball < 3; ++ball) {
        ASSERT_TRUE(battle.waitForTurn());
        phone.rest(2);
        // Two balls count, so before the first and the second shot there is no score to beat.
        // Before the third there is one, and the text has to change.
        EXPECT_EQ(phone.textOf("lowestShotField") == nothing, ball < 2) << phone.textOf("lowestShotField");
        const double shoots = phone.world.time.real;
        battle.finger->shoot();
        ASSERT_TRUE(phone.runUntil([&] { return battle.finger->canSwing(); }, 5));
        EXPECT_LT(phone.world.time.real - shoots, 0.5);
        // This finishes the shot begun above: canSwing already holds, so the wait for it inside
        // ends at once.
        battle.hit();
    }
}

TEST_F(TouchedBattle, TellsHowCloseABallIsInOneUnit) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    battle.hit();
    ASSERT_TRUE(phone.runUntil([&] { return phone.textOf("shotDistance") != ""; }, 20)) << phone.whatIsThere();
    const std::string onTheCourse = phone.textOf("shotDistance");
    ASSERT_TRUE(battle.reaches(State::STAGE_RESULTS));
    // The whole text is looked for, unit included, so the same distance given in another unit
    // would not be found.
    EXPECT_TRUE(phone.runUntil([&] { return phone.findsText(onTheCourse); }, 10))
        << onTheCourse << ", and in the results: " << phone.textOf("figures");
}

// The next stage would run behind it.
TEST_F(TouchedBattle, TakesAwayAProfileThatWasOpenedOverTheTable) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    battle.hit();
    // A single ball gets twice the points, here 3000, which is meant to carry the player over the
    // cut. Without that there would be no next turn to wait for.
    battle.score(1500);
    ASSERT_TRUE(battle.reaches(State::STAGE_RESULTS));
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("BattleStandingsItem"); }, 10)) << phone.whatIsThere();
    phone.tap("BattleStandingsItem", 2);
    ASSERT_TRUE(phone.shows(userProfileModal)) << phone.whatIsThere();
    EXPECT_TRUE(battle.waitForTurn(40)) << phone.whatIsThere();
    EXPECT_FALSE(phone.shows(userProfileModal));
}

// The player looks on for the rest of the stage, while residents pass them.
TEST_F(TouchedBattle, MovesTheMeterWithTheTable) {
    constexpr std::size_t twoSeconds = 4;  // in steps of half a second
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    int shown = 0, changes = 0;
    Object listener;
    eventBus().Subscribe<PlacementMeter::PlacementMeterUpdateEvent>(
        &listener,
        [&](const PlacementMeter::PlacementMeterUpdateEvent& event) { shown = event.currentRank, ++changes; });
    battle.hit();
    ASSERT_TRUE(battle.waitForTurn());
    BattlePlans plans(server);
    BattleField field(server);
    const auto planned = plans.find(battle.id);
    std::deque<int> lately;
    for (phone.rest(3); server.now() < endOfStage(); phone.rest(0.5)) {
        // The table is worked out anew from the server's match, independently of the events that
        // move the meter.
        const auto table = field.table(*planned, battle.session()->matchInfo->id, battle.atServer(), server.now());
        lately.push_back(table.find(phone.user()->id)->rank.value_or(0));
        // Five samples lie four steps of half a second apart, which makes two seconds. The meter
        // may lag by that much: after the ranks 5, 5, 6, 7, 7 it may show anything from 5 to 7.
        if (lately.size() > twoSeconds + 1) lately.pop_front();
        const auto [best, worst] = std::ranges::minmax(lately);  // a place may have been theirs for a moment only
        if (lately.size() > twoSeconds)
            EXPECT_TRUE(shown >= best && shown <= worst) << shown << " in place of " << lately.back();
    }
    EXPECT_GT(changes, 3);
}

// The word about the end may come while the loading screen closes. Home tells the result, and nothing leads back.
TEST_F(TouchedBattle, IsLeftForGoodInTheMomentInWhichTheTimeIsUp) {
    for (const Duration before : {100ms, 200ms, 300ms}) {
        SCOPED_TRACE(std::to_string(before / 1ms) + " ms before the end");
        ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
        const Instant end = endOfStage();
        // The question is opened early and answered late, so that only the tap on quit falls into
        // the last moments.
        phone.tap("backButton", 1);
        phone.runUntil([&] { return server.now() >= end - before; }, 90);
        phone.tap(translate("common", "quit"), 5);
        EXPECT_FALSE(battle.mode());
        // Windows may lie over the home screen. Each is closed by Back, nine presses at most, and
        // none once the play button can be reached.
        for (int i = 0; i < 9 && !phone.canTap("playButton"); ++i) phone.press(Key::Back), phone.rest(1);
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere();
        phone.rest(300);
    }
}

TEST_P(BattleOnALine, CountsABallThatIsLetGoInTheLastMoment) {
    EXPECT_EQ(strokesWhenLetGo(-50ms), 1);
    // The count on the phone and the one in the table have to agree.
    EXPECT_EQ(battle.session()->getCurrentStageLBEntry()->shotCount, 1);
}
TEST_P(BattleOnALine, LeavesABallWhereItIsBehindTheEnd) {
    EXPECT_EQ(strokesWhenLetGo(50ms), 0);
    EXPECT_TRUE(battle.session()->isEliminated);  // without a shot
}
// On the slow line, a ball let go 50 ms before the end arrives after it, so the time of arrival
// cannot decide. On the last one the phone's clock is a minute ahead, so its reading cannot be
// taken as it is.
INSTANTIATE_TEST_SUITE_P(Lines, BattleOnALine,
                         testing::Values(LocalLink::Weather{.delay = 10ms}, LocalLink::Weather{.delay = 750ms},
                                         LocalLink::Weather{.delay = 10ms, .clockAhead = 1min}));

TEST_F(TouchedBattle, WhoseGameWasKilledIsBackInTheStage) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    battle.hit();
    ASSERT_TRUE(battle.waitForTurn());
    ASSERT_EQ(battle.mode()->getStrokes(), 1);
    phone.killAndStart();
    const Instant back = server.now();
    battle.listen();
    ASSERT_TRUE(phone.runUntil([&] { return battle.isTurn(); }, 20)) << phone.whatIsThere();
    EXPECT_LT(server.now() - back, 20s);
    // The process that counted this stroke is gone, so the number has to be restored, and the next
    // hit makes it two.
    EXPECT_EQ(battle.mode()->getStrokes(), 1);
    battle.hit();
    ASSERT_TRUE(battle.reaches(State::STAGE_RESULTS));
    EXPECT_EQ(battle.session()->getCurrentStageLBEntry()->shotCount, 2);
}

// The prizes are known in time, also to a game that has started anew in the last stage.
TEST_F(TouchedBattle, WhoComesBackForTheLastStageAndWinsIsToldAsAWinner) {
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    constexpr int lastStage = 2;
    for (int stage = 0; stage <= lastStage; ++stage) {
        ASSERT_TRUE(battle.waitForTurn()) << phone.whatIsThere();
        if (stage == lastStage) {
            // The kill comes only when the last stage is being played, so the new process has seen
            // nothing of the two before.
            phone.killAndStart();
            battle.listen();
            ASSERT_TRUE(phone.runUntil([&] { return battle.isTurn(); }, 20)) << phone.whatIsThere();
        }
        battle.hit();
        // One ball at 5000 counts as 10000, to stay above both cuts and to win in the end.
        battle.score(5000);
        ASSERT_TRUE(battle.reaches(State::STAGE_RESULTS));
    }
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("continueButton"); }, 60)) << phone.whatIsThere();
    phone.tap("continueButton", 3);
    ASSERT_TRUE(phone.shows(battleEventEndFlow)) << phone.whatIsThere();
    const std::string told = toldOf(phone, "battle-results");
    EXPECT_NE(told.find("BAG_TO_CLAIM"), told.npos) << told;
}

// It is that of the last place in the round.
TEST_F(TouchedBattle, TellsOfAPrizeAlsoWithoutAShotAfterTheCut) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    // The points lead over the first cut. No shot follows in the second stage, so the player is
    // cut there, and the wait is long enough for both.
    battle.hit(), battle.score(1500);
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("continueButton"); }, 200)) << phone.whatIsThere();
    const auto prize = phone.onServer().get<User>().rewards->rewardsToClaim.back();
    EXPECT_GT(prize->rewardItem.virtualCoins, 0);
    EXPECT_FALSE(phone.shows("battle", "round-result-no-prize")) << phone.whatIsThere();
}

TEST_F(TouchedBattle, ShowsWhoWasAwayTheRoundInWhichTheyWereCut) {
    constexpr float untilFinal = 200;
    for (const int round : {1, 2}) {
        SCOPED_TRACE("round " + std::to_string(round));
        ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
        // Without a shot the player is cut in round 1. For round 2 they first need points to get
        // past that cut, and are away afterwards.
        if (round == 2) battle.hit(), battle.score(1500);
        lookAway(phone, untilFinal);
        const std::string title = translate("battle", "round-result-title-normal", {{"num", std::to_string(round)}});
        const auto isShown = [&] {
            return phone.textOf("titleField") == title && phone.findsText(phone.user()->username);
        };
        EXPECT_TRUE(phone.runUntil(isShown, 20)) << phone.whatIsThere();  // the end of the battle soon follows
        // A new start clears away the windows of this battle before the next round enters another.
        phone.killAndStart();
        battle.listen();
    }
}

TEST_F(TouchedBattle, ShowsOthersBallsFromAServerByItself) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    int seen = 0;
    Object listener;
    eventBus().Subscribe<GameUserMatchActionEvent>(&listener, [&](const GameUserMatchActionEvent&) { ++seen; });
    // Read before the thread starts, because it asks the phone's session and mode.
    const Instant end = endOfStage();
    // On its own thread there is no game whose clock or texts it could use.
    std::thread([&] {
        // The server goes through the rest of the stage in steps of 100 ms. The thread is joined
        // at once, so this one does not touch the server meanwhile.
        for (Instant now = server.now(); now < end; now += 100ms) server.step(now);
    }).join();
    // The phone stood still until now and takes in here what the server has sent.
    phone.rest();
    EXPECT_GT(seen, 5);
}

TEST_F(TouchedBattle, ThatIsNotThereLeavesTheGameStanding) {
    // No battle was joined, so the mode finds no match to play. It has to close by itself and
    // leave the game fit to enter a real one.
    FlowManager::instance()->loadGameMode(battleGameMode);
    // The condition never holds, so this runs for the full 5 seconds.
    phone.runUntil([] { return false; }, 5);
    EXPECT_FALSE(battle.mode());
    EXPECT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
}

TEST_F(TouchedBattle, ThatIsCalledOffLetsEverybodyGo) {
    using enum BattleGameModeController::ModeState;
    for (const State state : {STAGE_INTRO, READY_GO, STAGE_ACTIVE, TIMES_UP}) {  // then this one is out, without a shot
        SCOPED_TRACE(enumText(state));
        ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
        ASSERT_TRUE(battle.reaches(state));
        phone.asServer([&](ServerCall& call) { call.server.tell(call, BattleCalledOff{battle.id}); });
        ASSERT_TRUE(phone.findsText(translate("battle", "alert-cancelled"))) << phone.whatIsThere();
        phone.tap("OK", 3);
        EXPECT_TRUE(phone.runUntil([&] { return !battle.mode(); }, 20)) << phone.whatIsThere();
        // The entry has to be gone as well, as the next pass joins a battle again.
        EXPECT_FALSE(getService<BattleServiceApi>().getUserBattleEntry(battle.id));
    }
}
