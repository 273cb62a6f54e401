/*
 * Works out what the badge on the golf bag shows and when it counts as seen. Changes to clubs, to
 * settings or to the school lead to one recount, since each of them supplies part of the answer.
 * Clubs ready for an upgrade come first, and the dot for unseen tabs is a fallback.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/UserEvents.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

// The badge on the way to the bag: how many clubs can be upgraded, or a dot until the player has seen the clubs and the
// pins that are open to them.
class GolfBagBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        hear<InventoryClubUpdatedEvent>(this, [this](const InventoryClubUpdatedEvent&) { count(); });
        hear<GlobalSettingsUpdatedEvent>(this, [this](const GlobalSettingsUpdatedEvent&) { count(); });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { count(); });
    }

private:
    void count() {
        const auto& inventory = getService<InventoryServiceApi>();
        // Without a valid inventory service the badge stays as it is.
        if (!inventory.isValid()) return;
        std::vector<std::string> clubs;
        for (auto& [id, club] : player().inventory->clubs)
            if (club && inventory.isInventoryClubUpgradeableAndAffordable(*club)) clubs.push_back(club->clubId);
        setAmountIfNeeded("GolfBagBadge", clubs);
        // A badge that is on already has something to tell, so the dot is considered only when it
        // is off.
        if (node().isActive()) return;
        const auto& seen = player().clientSettings;
        // An unseen tab counts only once it is unlocked, so a locked bag never brings the dot.
        const bool hasNewClubs = !seen->hasViewedClubBag && isUnlockedBySchool(QSchoolUnlock::ClubBag);
        const bool hasNewPins = !seen->hasViewedPinBag && isUnlockedBySchool(QSchoolUnlock::PinBag);
        if (hasNewClubs || hasNewPins) setNew();
    }
    // Showing and hiding the bag both mark the badge as seen; other views are ignored.
    void handleOnViewDidShow(UIView& view) override { handleOnViewHide(view); }
    void handleOnViewHide(UIView& view) override {
        if (view.path == bagInventoryScreen) markSeen(true);
    }
};
const ComponentClass<GolfBagBadgeController> golfBagBadgeClass("GolfBagBadgeController");

}

}
