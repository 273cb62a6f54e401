#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/ClubsDivision.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/service/ChatService.h"
#include "features/clubs/service/GuildService.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/UserEvents.h"
#include "ui/localization/LocManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

// Stands on the button that leads to the clubs: a dot until the player has been there for the first time.
class ClubsBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        hear<GlobalSettingsUpdatedEvent>(this, [this](const GlobalSettingsUpdatedEvent&) { updateNewLabelStatus(); });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { updateNewLabelStatus(); });
    }

private:
    void updateNewLabelStatus() {
        const bool isNew =
            !player().clientSettings->hasViewedCountryClubs && isUnlockedBySchool(QSchoolUnlock::CountryClubs);
        isNew ? setNew() : setAmount(0);
    }
    void handleOnViewHide(UIView& view) override {
        if (view.path == clubHouseScreen) updateNewLabelStatus();
    }
};
const ComponentClass<ClubsBadgeController> clubsBadgeClass("ClubsBadgeController");

}

// A player whose division is still too low is told from which one on clubs are open.
static Promise<> openClubs() {
    if (!passesSchool(QSchoolUnlock::CountryClubs)) return Promise<>::resolved();
    const int needed = divisionForClubs().value_or(0);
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
