#include "../h2h/EndedHole.h"
#include "../h2h/PhoneInMatch.h"
#include "features/h2h/MatchScreens.h"

using namespace Game;

TEST(Leaderboard, WhoHasWonReadsHowFarThatIsUp) {
    Phone ada, bob({.with = &ada});
    for (Phone* phone : {&ada, &bob}) phone->play("headToHeadButton");
    for (Phone* phone : {&ada, &bob}) phone->tap("playFlag", 0);
    ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty() && matchOf(ada) == matchOf(bob); }, 10));
    ada.rest(8);
    endHole(ada.server, bob.user()->id, 1);
    const auto reads = [](Phone& phone) {
        return phone.runUntil(
            [&] {
                for (const char* on : {"quietButton", "PrimaryButton"})
                    if (phone.canTap(on)) phone.tap(on, 0);
                return phone.textOf("messageText").find(" in the world, ") != std::string::npos;
            },
            60);
    };
    EXPECT_TRUE(reads(ada)) << ada.whatIsThere();
    EXPECT_FALSE(reads(bob)) << "he has lost";
}
