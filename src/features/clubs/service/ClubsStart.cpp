/*
 * Registers the club and chat services, the "clubs" link and the menu tab for the game. Link and
 * tab both go through openClubs, so the same two conditions hold whichever way a player comes in.
 */
#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "features/clubs/ClubsDivision.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/service/ChatService.h"
#include "features/clubs/service/GuildService.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "ui/localization/LocManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// A player whose division is still too low is told from which one on clubs are open.
static Promise<> openClubs() {
    // Without the unlock nothing opens and nothing is said; the caller just gets a finished
    // promise.
    if (!passesSchool(QSchoolUnlock::CountryClubs)) return Promise<>::resolved();
    // If no division is named the limit becomes 0, which any reached division from 0 up meets.
    const int needed = divisionForClubs().value_or(0);
    // With 3 needed, a player who has reached 2 sees the window and one who has reached 3 goes in.
    // The promise is resolved at once and does not wait for the window to close.
    if (player().leagueUserData->maxDivisionIdReached < needed) {
        openWindow(clubsPopupModal, {.titleText = translate("common", "locked"),
                                     .bodyText = translate("guilds", "locked.body"),
                                     .positiveButtonText = translate("common", "ok"),
                                     .costPreviewText = divisionNameOf(needed)});
        return Promise<>::resolved();
    }
    return FlowManager::instance()->loadFrontEndScreen(clubHouseScreen);
}

const Feature clubsFeature("clubs", [](FeatureStart& game) {
    game.addService<ChatServiceApi, ChatService>();
    game.addService<GuildServiceApi, GuildService>();
    game.links.add("clubs", {"clubs", [](const InAppLinks::Parts&) { return openClubs(); }});
    game.menu.tabs.push_back({.place = MenuEntries::TabPlace::Clubs,
                              .icon = "icons/clubs",
                              .text = "menu.clubs",
                              .screen = clubHouseScreen,
                              .menu = "GUILD",
                              .badge = "ClubsBadgeController",
                              .open = openClubs});
});
}
