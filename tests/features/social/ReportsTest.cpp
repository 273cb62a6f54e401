/*
 * Sends reports about golfers through the phone's own window, then reads what the server kept and
 * what the collector's page tells. Both tests go through report(), which fills in the window and
 * taps its button, so what they check has gone the whole way from touch to server. The first
 * compares a refused report with a taken one on the same phone. The second changes a player's name
 * between the report and the reading of the page.
 */
#include "../../Phone.h"
#include "../../analytics/CollectorPages.h"
#include "../clubs/ClubOnPhones.h"
#include "features/clubs/server/ResidentClubs.h"
#include "features/social/reports/ReportUserModalController.h"
#include "features/social/server/ReportPage.h"
#include "features/social/server/Residents.h"
#include "server/GameServer.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// Opens the window, says what it is about and sends it.
void report(Phone& phone, const ReportUserLoadData& what) {
    loadWindow(reportUserModal, what).ifPossible();
    phone.rest();
    phone.write("note", "Not nice");
    const auto windows = phone.world.findAll<ReportUserModalController>();
    // A failed ASSERT leaves only this helper, not the test that called it; the button is then
    // never tapped.
    ASSERT_EQ(windows.size(), 1u);
    // The toggle has to be on before the tap. It is found by its parent's name, so other toggles
    // in the window stay as they are.
    for (Toggle* toggle : windows.front()->node().findAllBelow<Toggle>())
        if (toggle->node().parent()->name() == "acknowledgement") toggle->setOn(true);
    phone.tap("submitButton", 7);
}

}

// One that was taken is kept with what it is about. One that was refused stays open as it is, and says so.
TEST(Reports, AreKeptOrSaidToHaveFailed) {
    Phone ada;
    const Resident& somebody = *residents(ada.server, "a test", ada.server.now(), 1).front();
    const std::string& resident = somebody.id;
    const ReportUserContext line{"A mean line.", "", 7};
    report(ada, {"nobody-at-all", {ReportedArea::CHAT}, line});
    EXPECT_TRUE(ada.shows(reportUserModal)) << ada.whatIsThere();
    EXPECT_EQ(ada.textOf("note"), "Not nice");
    ada.tap("closeButton", 3);

    report(ada, {resident, {ReportedArea::CHAT}, line});
    EXPECT_FALSE(ada.canTap("submitButton")) << ada.whatIsThere();
    // The refused report has used up no number: the first one kept is "1", and there is no "2".
    const auto& kept = ada.server.shared().get<ContentReport>("1");
    EXPECT_EQ(kept.report.flaggedUserId, resident);
    EXPECT_EQ(kept.report.notes, "Not nice");
    ASSERT_TRUE(kept.report.context);
    EXPECT_NE(kept.report.context->find("A mean line."), std::string::npos);
    EXPECT_FALSE(ada.server.shared().has<ContentReport>("2"));
    const std::string page = askCollector(ada, {.url = "reports"}).body;
    EXPECT_NE(page.find(somebody.name + " (made up, can't be suspended)"), page.npos) << page;
}

// The host reads them later, when the name may be another one.
TEST(Reports, SayWhatTheNameAndTheClubWere) {
    Phone bob;
    const std::string club = joinBestClub(bob);
    Phone ada({.with = &bob});
    bob.asServer([](ServerCall& call) { call.player.change<User>().username = "Mean Name"; });
    report(ada, {bob.user()->id, {ReportedArea::PLAYER_NAME, ReportedArea::GUILD_NAME}});
    bob.asServer([](ServerCall& call) { call.player.change<User>().username = "Good Name"; });
    const std::string page = askCollector(ada, {.url = "reports"}).body;
    // Both names must be there: the one at the time of the report and the one that the player has
    // now.
    for (auto& told : {std::string("Mean Name"), std::string("Good Name"), findClub(ada.server, club)->name,
                       bob.onServer().get<User>().profilePicURL})
        EXPECT_NE(page.find(told), page.npos) << told << " is not in " << page;
}
