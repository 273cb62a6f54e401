#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreWindows.h"
#include "models/User.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

// Packs of pins do not count as new, and neither does anything that the player cannot see in the store yet.
bool isNews(const std::string& storeItemType) {
    if (storeItemType == StoreItemType::PIN_PACK || storeItemType == StoreItemType::MASTERY_PIN_PACK) return false;
    if (storeItemType == StoreItemType::SPECIAL_OFFER) return isUnlockedBySchool(QSchoolUnlock::StoreSpecialOffers);
    if (storeItemType == StoreItemType::CLUB_PACK) return isUnlockedBySchool(QSchoolUnlock::StoreClubBags);
    if (storeItemType == StoreItemType::SPECIAL_PIN_PACK) return isUnlockedBySchool(QSchoolUnlock::StorePinsSection);
    return storeItemType != StoreItemType::DAILY_CLUB || isUnlockedBySchool(QSchoolUnlock::StoreDailyClubs);
}

// The badge on the way to the store: how many new offers there are that will end again.
class StoreBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        hear<StoreUserItemsUpdatedEvent>(this, [this](const StoreUserItemsUpdatedEvent&) { count(); });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { count(); });
    }

private:
    void count() {
        std::vector<std::string> offers;
        for (auto& item : player().store->timedStoreItems)
            if (item && isNews(item->storeItemType)) offers.push_back(item->id);
        setAmountIfNeeded("StoreBadge", offers);
    }
    void handleOnViewDidShow(UIView& view) override { handleOnViewHide(view); }
    void handleOnViewHide(UIView& view) override {
        if (view.path == storeScreen) markSeen(true);
    }
};
const ComponentClass<StoreBadgeController> storeBadgeClass("StoreBadgeController");

}

}
