/*
 * Two phones on one server play a match that the test ends on the server, and only the winner may
 * then read at home about the climb in the world ranking.
 */
#include "../h2h/EndedHole.h"
#include "../h2h/PhoneInMatch.h"
#include "ui/views/FlowManager.h"

using namespace Game;

TEST(Leaderboard, WhoHasWonReadsAtHomeHowFarThatIsUp) {
    Phone ada, bob({.with = &ada});
    for (Phone* phone : {&ada, &bob}) phone->play("headToHeadButton");
    // Both tap without a rest in between, so that they search at the same time and find each
    // other.
    for (Phone* phone : {&ada, &bob}) phone->tap("playFlag", 0);
    ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty() && matchOf(ada) == matchOf(bob); }, 10));
    ada.rest(8);
    endHole(ada.server, bob.user()->id, 1);
    const auto reads = [](Phone& phone) {
        EXPECT_TRUE(phone.runUntil([&] { return phone.canTap("quietButton"); }, 30)) << phone.whatIsThere();
        const auto isThere = [&] { return phone.textOf("messageText").find(" in the world, ") != std::string::npos; };
        // Each round first waits 3 seconds to see that the message stays away from this screen,
        // then goes one screen back.
        for (int i = 0; i < 8 && !phone.shows(mainMenuScreen); ++i) {
            EXPECT_FALSE(phone.runUntil(isThere, 3)) << "it would lie on what is there";
            phone.press(Key::Back);
        }
        return phone.runUntil(isThere, 30);
    };
    EXPECT_TRUE(reads(ada)) << ada.whatIsThere();
    EXPECT_FALSE(reads(bob)) << "he has lost";
}
