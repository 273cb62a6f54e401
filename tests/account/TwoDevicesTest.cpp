#include "../SecondDevice.h"
#include "features/h2h/MatchScreens.h"
#include "models/User.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

void search(Phone& phone) {
    phone.play("headToHeadButton");
    phone.tap("playFlag", 1);
    EXPECT_TRUE(phone.canTap("backButton")) << phone.whatIsThere();
}
bool isToldToPlayElsewhere(Phone& phone) {
    return phone.runUntil([&] { return phone.shows("system", "duplicateSession"); }, 5);
}

}

// The first device looks for an opponent, waits for a friend, or has no link. Each time it hears that the player now
// plays elsewhere, and one tap takes the game back.
TEST(TwoDevices, TheOneThatComesLaterPlaysOn) {
    Phone other;  // who might still join the search
    for (const bool isCut : {false, true}) {
        SCOPED_TRACE(isCut);
        Phone first({.with = &other});
        search(first);
        if (isCut) first.link->weather().isHanging = true;
        Phone second(sameAccountAs(first));
        EXPECT_EQ(second.user()->id, first.user()->id);
        first.link->weather().isHanging = false;
        EXPECT_TRUE(isToldToPlayElsewhere(first)) << first.whatIsThere();
        search(second);
        second.tap("backButton", 1);
        EXPECT_TRUE(second.shows(tourSelectionScreen)) << second.whatIsThere();

        first.tapText("common", "continue");
        first.reachMenu();
        EXPECT_TRUE(first.canTap("playButton")) << first.whatIsThere();
        EXPECT_TRUE(isToldToPlayElsewhere(second)) << second.whatIsThere();
        search(first);
    }
}
