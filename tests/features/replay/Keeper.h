/*
 * Plays a tournament round by touches and keeps a shot while its ball is still in the air, the
 * only time keepNextShot taps for it. It returns when the next turn has come or the round is over,
 * so it can be called again; openList leaves the round first.
 */
#pragma once
#include "../tournaments/round/RoundByTouches.h"
#include "KeptShot.h"
#include "features/replay/list/ReplayScreenController.h"

namespace Game {

inline bool isFlying() {
    const auto* mode = GolfGameModeBaseDriver::running();
    return mode && mode->getGolfer() && mode->getGolfer()->ball->isBallInMotion();
}

// A player in a round of a tournament, who keeps the shot that they play next.
struct Keeper {
    Phone phone;
    // Has to stay below phone, which it is built with.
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
    void goHome() { goHome(phone, round); }
    // Static, so that a test with its own phone and round can use it without a Keeper.
    static void goHome(Phone& phone, RoundByTouches& round) {
        if (round.mode()) round.mode()->goBackToTournamentInfo();
        phone.runUntil([&round] { return !round.mode(); }, 20);
        phone.rest(2);
        phone.press(Key::Back);
        while (!phone.canTap("playButton")) phone.press(Key::Back);
    }
    void openList() {
        goHome();
        phone.tap("replaysButton");
        ASSERT_TRUE(phone.shows(replayScreen)) << phone.whatIsThere();
    }
};

}
