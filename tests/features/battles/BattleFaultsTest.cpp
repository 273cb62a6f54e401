/*
 * Disturbs a battle at its delicate moments and checks where the player ends up: in the lobby, on
 * the way in, between two stages, at the standings and at the end. The tests act by touches on one
 * phone, but reach behind it to alter the server's entry, the session's stages or the link. Most
 * of them first enter and wait for a turn, because the mode and its session exist only from then
 * on. Getting home means that the battle home screen shows and its flag can be tapped again.
 */
#include "../../LookAway.h"
#include "../progression/MissionVisit.h"
#include "BattleByTouches.h"
#include "core/text/Translation.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/progression/missions/MissionNotices.h"
#include "features/replay/GameModeEvents.h"
#include "ui/views/UIManager.h"

// What goes wrong on the way into a battle and out of it.
using namespace Game;

namespace {

struct BattleFaults : BattleTest {
    // Keeps the phone's world current for the whole test, so that services, event bus and managers
    // asked for here are those of this phone.
    World::Scope inHand{phone.world};

    bool isHome() {
        return phone.shows(battleHomeScreen) && phone.runUntil([&] { return phone.canTap("flag"); }, 5);
    }
    // The session gives its stages out as const. The cast changes the very config it holds, not a
    // copy, so a test that alters a stage puts the old value back.
    BattleConfig::StageConfig& stage(int index) {
        return const_cast<BattleConfig::StageConfig&>(battle.session()->getStageConfig(index));
    }
};

}

TEST_F(BattleFaults, TheLobbyTriesAgainUntilThePlayerIsIn) {
    phone.play("BattleWidget");
    phone.tap("flag", 3);
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    const std::string id = phone.onServer().get<User>().battleUserData->activeEntries.begin()->first;
    ASSERT_TRUE(phone.runUntil(
        [&] { return getService<BattleServiceApi>().getActiveUserBattleEntry(id)->activeMatch.has_value(); }));
    // The server knows nothing of the player's match for some seconds.
    auto& entry = phone.user()->battleUserData->activeEntries[id];
    // The entry keeps its id and start time but loses its match, while the full one waits in
    // begun. The start time is read before the exchange replaces the entry.
    const BattleEntry begun = std::exchange(entry, {.battleId = id, .startTime = entry.startTime});
    phone.rest(6);
    EXPECT_FALSE(battle.mode());
    phone.user()->battleUserData->activeEntries[id] = begun;
    EXPECT_TRUE(phone.runUntil([&] { return battle.mode(); }, 15)) << phone.whatIsThere();
}

// The battle goes on for minutes.
TEST_F(BattleFaults, TheLobbyLetsGoWhoeverWasCutWhileAway) {
    phone.play("BattleWidget");
    phone.tap("flag", 3);
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    // No shot is taken in the meantime, so the way on has to be the standings and not the match.
    lookAway(phone, 150);
    const std::string standings = translate("common", "button-standings");
    EXPECT_TRUE(phone.runUntil([&] { return phone.canTap(standings); }, 15)) << phone.whatIsThere();
}

TEST_F(BattleFaults, TwoTapsLeadIntoTheBattleOnce) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    battle.mode()->exitMode();
    ASSERT_TRUE(phone.runUntil([&] { return !battle.mode(); }, 20) && isHome()) << phone.whatIsThere();
    // Counting starts after the first visit is over, so only the way back in is counted.
    int begun = 0;
    Object listener;
    eventBus().Subscribe<GameModeStartedEvent>(&listener, [&](const GameModeStartedEvent&) { ++begun; });
    // No rest is asked for between the taps, so the second comes before the first has led far. The
    // flag may be gone by then, hence the question.
    phone.tap("flag", 0);
    if (phone.canTap("flag")) phone.tap("flag", 0);
    EXPECT_TRUE(phone.runUntil([&] { return battle.mode(); }, 20) && battle.waitForTurn()) << phone.whatIsThere();
    EXPECT_EQ(begun, 1);
}

TEST_F(BattleFaults, AHoleThatCannotBeLoadedLeadsHome) {
    constexpr int noSuchHole = 99;
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    battle.hit(), battle.score(1500);
    // Stage 1 is the second one. It is spoilt while the first is still being played, so the
    // trouble comes only when the mode moves on, and the 1500 points are there to carry the player
    // that far.
    const int second = std::exchange(stage(1).holeInfo.hole, noSuchHole);
    // The message is put together only if the wait fails, and then the mode still exists.
    ASSERT_TRUE(phone.runUntil([&] { return !battle.mode(); }, 120)) << battle.mode()->getDebuggingInfo();
    // Closes up to three notices that may lie over the home screen, and stops as soon as the flag
    // is free.
    for (int i = 0; i < 3 && !phone.canTap("flag"); ++i)
        if (phone.canTap("OK")) phone.tap("OK");
    EXPECT_TRUE(isHome()) << phone.whatIsThere();

    // The player comes back. The first hole that the mode needs is missing, so it does not begin.
    phone.tap("flag", 10);
    EXPECT_FALSE(battle.mode());
    EXPECT_TRUE(phone.canTap("playButton") || phone.canTap("flag")) << phone.whatIsThere();
    stage(1).holeInfo.hole = second;
}

TEST_F(BattleFaults, StandingsWithoutAnAnswerLeadHome) {
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    // The player takes no shot, and is out.
    ASSERT_TRUE(phone.runUntil([&] { return battle.session()->isEliminated; }, 120));
    battle.mode()->exitMode();
    ASSERT_TRUE(phone.runUntil([&] { return !battle.mode(); }, 20) && isHome()) << phone.whatIsThere();
    phone.link->weather().isHanging = true;
    phone.tap(translate("common", "button-standings"), 2);
    // Two seconds after the tap the standings still wait, so the flag is out of reach. After 14
    // more they must have given up.
    EXPECT_FALSE(phone.canTap("flag"));
    phone.rest(14);
    EXPECT_TRUE(isHome()) << phone.whatIsThere();
    phone.link->weather().isHanging = false;
}

// The table's button and the mode itself lead on at the same moment.
TEST_F(BattleFaults, TheEndComesOnce) {
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    int opened = 0;
    Object listener;
    UIManager::instance()->getUILayer(LayerType::Screen)->onViewBeginLoad.subscribe(&listener, [&](UIView* view) {
        // Adds one for each load of the end's view that begins, so a second opening shows even if
        // it covers the first.
        opened += view->path == battleEventEndFlow;
    });
    // Looks every half second, 150 seconds at most.
    for (int i = 0; i < 300 && !phone.canTap("continueButton"); ++i) phone.rest(0.5);
    phone.tap("continueButton", 0);
    // Long enough for the mode to lead on by itself as well, which would make the count 2.
    phone.rest(25);
    EXPECT_EQ(opened, 1);
    EXPECT_TRUE(phone.shows(battleEventEndFlow)) << phone.whatIsThere();
}

// The notice of a mission would cover the word that says who is out.
TEST_F(BattleFaults, MissionsAreToldAfterTheBattle) {
    const auto isTold = [] {
        // Null while no notice is up.
        const UIView* notice = UIManager::instance()->getUILayer(LayerType::Notification)->getCurrentView();
        return notice && notice->path == missionsNotificationModal;
    };
    GolfFTUEManager::instance()->debugMarkAllStepsComplete();
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    // The progress is made while the mode runs. The notice must hold back for these five seconds,
    // yet not be lost: leaving the mode brings it.
    phone.asServer(
        [](ServerCall& call) { does(call, "CasesOpened"), does(call, "GreensHit"), does(call, "HolesFinished"); });
    EXPECT_FALSE(phone.runUntil(isTold, 5));
    battle.mode()->exitMode();
    EXPECT_TRUE(phone.runUntil(isTold, 30)) << phone.whatIsThere();
}
