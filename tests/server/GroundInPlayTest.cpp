/*
 * Checks that a battle and a lucky shot keep to the holes the phone had loaded before the host
 * changed them. The battle is entered first and plays three stages across the release, with the
 * server's count of shots compared after each. The lucky shot only begins once the release is out,
 * and its ball must still reach one target at the server.
 */
#include "../features/battles/BattleByTouches.h"
#include "KeptGround.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/screens/MiniGamesScreenController.h"

using namespace Game;

TEST_F(ChangedHoles, ABattleCountsAllBallsOnItsOwn) {
    const int before = released();
    BattleByTouches battle(*phone);
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone->whatIsThere();
    changeAllHoles();
    const auto session = battle.session();
    for (int stage = 0; stage < 3; ++stage) {
        ASSERT_TRUE(battle.waitForTurn()) << phone->whatIsThere();
        EXPECT_EQ(loaded(), before);
        battle.hit();
        // A reference into the server's own record, so that the wait below sees the ball arrive.
        const auto& balls = battle.atServer().find(phone->user()->id)->balls;
        ASSERT_TRUE(phone->runUntil([&] { return !balls.empty(); }, 20));
        battle.score(5'000);  // so that the player goes on
        battle.playStage();
        // Read once the stage is played out, since the entry on the leaderboard must have the
        // final count.
        const int shots = battle.mode()->getStrokes();
        EXPECT_GE(shots, 3);
        using State = BattleGameModeController::ModeState;
        ASSERT_TRUE(phone->runUntil([&] { return battle.mode()->modeState() == State::STAGE_RESULTS; }, 120));
        ASSERT_TRUE(session->getCurrentStageLBEntry());
        EXPECT_EQ(session->getCurrentStageLBEntry()->shotCount, shots) << "in stage " << stage;
    }
    // Had no release come during the stages, the checks of loaded() would prove nothing.
    EXPECT_GT(released(), before);
}

TEST_F(ChangedHoles, ALuckyShotLandsInTheRingsOfItsDay) {
    const int before = released();
    changeAllHoles();
    ASSERT_TRUE(phone->runUntil([&] { return released() > before; }, 200));
    phone->play("MiniGamesCard");
    for (auto* game : phone->world.findAll<MiniGameListItem>())
        if (game->miniGame == MiniGames::LUCKY_SHOT) game->onPlayBtn();
    phone->rest(15);
    phone->tap("playButton", 3);
    Finger finger{phone->world, [this] { phone->frame(); }};
    ASSERT_TRUE(phone->runUntil([&] { return finger.canAim(); }, 30)) << phone->whatIsThere();
    EXPECT_EQ(loaded(), before);
    finger.shoot();
    ASSERT_TRUE(phone->runUntil([&] { return finger.canSwing(); }));
    finger.swing();
    const auto hits = [&] { return phone->onServer().get<User>().luckyShotUserData->targetIndexesAchieved.size(); };
    EXPECT_TRUE(phone->runUntil([&] { return hits() == 1; }, 30)) << phone->whatIsThere();
}
