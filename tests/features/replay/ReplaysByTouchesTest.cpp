#include "../tournaments/round/RoundByTouches.h"
#include "KeptShot.h"
#include "features/replay/record/ReplayUserActions.h"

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
        phone.tap("ReplaysButton");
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
