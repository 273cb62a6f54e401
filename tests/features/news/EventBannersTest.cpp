#include "Phone.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/tournaments/TournamentWindows.h"

using namespace Game;

// What stands above the lists leads to the event that it names, or says when that begins.
TEST(EventBanners, LeadToWhatTheyAnnounce) {
    Phone phone;
    phone.play("TournamentWidget");
    phone.tap("Nine holes, free to enter", 2);
    ASSERT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.findsText("The Heron Nine")) << phone.whatIsThere();

    phone.killAndStart();  // at the full hour; the battle can be entered from twenty past on
    phone.reachMenu();
    phone.play("BattleWidget");
    phone.tap("A Star Battle every hour", 2);
    EXPECT_TRUE(phone.shows("battle", "alert-not-started-title")) << phone.whatIsThere();
    phone.killAndStart(std::chrono::minutes(24));
    phone.reachMenu();
    phone.play("BattleWidget");
    phone.tap("A Star Battle every hour", 2);
    EXPECT_TRUE(phone.shows(battleEnterModal)) << phone.whatIsThere();
}
