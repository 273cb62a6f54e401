#include "../tournaments/round/RoundByTouches.h"
#include "KeptShot.h"
#include "features/replay/play/ReplayShotGameModeController.h"

using namespace Game;

namespace {

bool isFlying() {
    const auto* mode = GolfGameModeBaseDriver::running();
    return mode && mode->getGolfer() && mode->getGolfer()->ball->isBallInMotion();
}

// Somebody in a round of a tournament, who keeps the shot that he plays next.
struct Keeper {
    Phone phone;
    RoundByTouches round{phone};
    Keeper() {
        phone.reachMenu();
        EXPECT_TRUE(round.enter());
    }
    void keepNextShot() {
        ASSERT_TRUE(round.waitForTurn()) << phone.whatIsThere();
        round.hit();
        ASSERT_TRUE(phone.runUntil(isFlying, 10));
        phone.tap("keepButton");
        EXPECT_TRUE(phone.shows("replay", "game.saved-expository")) << phone.whatIsThere();
        ASSERT_TRUE(phone.runUntil([this] { return round.isTurn() || !round.mode(); }, 60));
    }
    void openList() {
        if (round.mode()) round.mode()->goBackToTournamentInfo();
        phone.runUntil([this] { return !round.mode(); }, 20);
        phone.rest(2);
        phone.press(Key::Back);
        while (!phone.canTap("playButton")) phone.press(Key::Back);
        phone.tap("replaysButton");
        ASSERT_TRUE(phone.shows(BlueprintPaths::ReplayScreen)) << phone.whatIsThere();
    }
};

}

TEST(ReplaysByTouches, AKeptShotIsFoundNamedMarkedAndDeleted) {
    Keeper ada;
    Phone& phone = ada.phone;
    ada.keepNextShot();
    const auto kept = keptShots(phone);
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_TRUE(kept[0]->isCompatible);
    EXPECT_EQ(phone.user()->clientSettings->unseenReplays, std::vector{kept[0]->replayId});
    const auto shot = keptShot(phone, kept[0]->replayId);
    ASSERT_TRUE(shot && shot->isDataValid());
    EXPECT_LT(shot->userActions.size(), 200u);
    for (std::size_t i = 1; i < shot->userActions.size(); ++i)
        EXPECT_LE(shot->userActions[i - 1]->time, shot->userActions[i]->time) << i;

    ada.openList();
    EXPECT_TRUE(phone.findsText(kept[0]->replayShotName)) << phone.whatIsThere();
    EXPECT_EQ(phone.textOf("replayQuantityLabel"), "1/30");
    phone.tap("editButton");
    ASSERT_TRUE(phone.shows(BlueprintPaths::ReplayRenameModal));
    phone.write("renameInputField", "The long one");
    phone.tapText("replay", "rename.confirm");
    EXPECT_TRUE(phone.findsText("The long one")) << phone.whatIsThere();
    phone.tap("favoriteButton");
    const auto now = keptShots(phone);
    ASSERT_EQ(now.size(), 1u);
    EXPECT_EQ(now[0]->replayShotName, "The long one");
    EXPECT_TRUE(now[0]->isFavorite);

    phone.tap("selectAll");
    phone.tap("deleteButton");
    phone.tapText("replay", "delete");
    EXPECT_TRUE(phone.findsText("replay.none") || phone.shows("replay", "none")) << phone.whatIsThere();
    EXPECT_TRUE(keptShots(phone).empty());
}

// Twice the same, and once more after he has left in the middle: each time the ball rests where it did.
TEST(ReplaysByTouches, AKeptShotIsSeenAgain) {
    Keeper ada;
    Phone& phone = ada.phone;
    ada.keepNextShot();
    const auto kept = keptShots(phone);
    ASSERT_EQ(kept.size(), 1u);
    const auto shot = keptShot(phone, kept[0]->replayId);
    ada.openList();
    phone.tap(kept[0]->replayShotName);
    using State = ReplayShotGameModeController::ReplayModeState;
    auto mode = [] { return dynamic_cast<ReplayShotGameModeController*>(GameModeManager::getCurrentGameMode()); };
    auto isIn = [&](State state) { return mode() && mode()->modeState() == state; };
    ASSERT_TRUE(phone.runUntil([&] { return isIn(State::INTRO); }, 30)) << phone.whatIsThere();
    EXPECT_TRUE(phone.user()->clientSettings->unseenReplays.empty());

    std::vector<std::string> log;
    for (int time = 0; time < 2; ++time) {
        phone.tap("watchButton");
        ASSERT_TRUE(phone.runUntil([&] { return isIn(State::PLAYING_SHOT); }, 60)) << phone.whatIsThere();
        ASSERT_TRUE(phone.runUntil([] { return !isFlying(); }, 40));
        const Vec3 rest = mode()->getGolfer()->ball->position();
        EXPECT_LT(glm::distance(rest, shot->shotReplayData->lastSnapshot().position), 0.1f);
        ASSERT_TRUE(phone.runUntil([&] { return isIn(State::INTRO); }, 30));
        if (time > 0) EXPECT_EQ(mode()->playedActions(), log);
        log = mode()->playedActions();
        phone.rest(1);
    }
    EXPECT_EQ(log.back(), "TakeShot");
    phone.tap("watchButton", 6);
    phone.press(Key::Back);
    ASSERT_TRUE(phone.runUntil([&] { return isIn(State::INTRO); }, 5));
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(BlueprintPaths::ReplayScreen)) << phone.whatIsThere();
    EXPECT_FALSE(mode());
}

// The same with a putt of a match.
TEST(ReplaysByTouches, APuttOfAMatchIsSeenAgain) {
    Phone phone;
    phone.reachMenu();
    phone.play("headToHeadButton");
    phone.tap("playFlag", 0);
    Finger finger(phone.world, [&] { phone.frame(); });
    ASSERT_TRUE(finger.until([&] { return finger.canPutt(); }, 300, [&] { finger.play() || (phone.frame(), false); }));
    finger.putt();
    ASSERT_TRUE(phone.runUntil(isFlying, 10));
    phone.tap("keepButton");
    std::vector<std::shared_ptr<ReplayShotSummary>> kept;  // after what is shown of the end
    for (int i = 0; i < 20 && kept.empty(); ++i) phone.rest(1), kept = keptShots(phone);
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(kept[0]->gameModeType, GameModeType::H2H);
    const auto shot = keptShot(phone, kept[0]->replayId);
    ASSERT_TRUE(shot && shot->isDataValid());
    FlowManager::instance()->loadFrontEndScreen(BlueprintPaths::ReplayScreen);
    ASSERT_TRUE(phone.shows(BlueprintPaths::ReplayScreen)) << phone.whatIsThere();
    phone.tap(kept[0]->replayShotName);
    phone.tap("watchButton");
    ASSERT_TRUE(phone.runUntil(isFlying, 60)) << phone.whatIsThere();
    ASSERT_TRUE(phone.runUntil([] { return !isFlying(); }, 40));
    EXPECT_LT(glm::distance(GolfGameModeBaseDriver::running()->getGolfer()->ball->position(),
                            shot->shotReplayData->lastSnapshot().position),
              0.1f);
}
