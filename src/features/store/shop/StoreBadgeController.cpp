#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/store/StoreServiceApi.h"
#include "models/User.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

// On the way to the store: how many offers are new that end again. Packs of pins are none.
class StoreBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        hear<StoreUserItemsUpdatedEvent>(this, [this](const StoreUserItemsUpdatedEvent&) { count(); });
    }

private:
    void count() {
        const auto user = getService<UserServiceApi>().getUser();
        if (!user || !user->store) return;
        std::vector<std::string> offers;
        for (auto& item : user->store->timedStoreItems)
            if (item && item->storeItemType != StoreItemType::PIN_PACK &&
                item->storeItemType != StoreItemType::MASTERY_PIN_PACK)
                offers.push_back(item->id);
        setAmountIfNeeded("StoreBadge", offers);
    }
    void handleOnViewDidShow(UIView& view) override { handleOnViewHide(view); }
    void handleOnViewHide(UIView& view) override {
        if (view.path == BlueprintPaths::StoreScreen) markSeen(true);
    }
};
const ComponentClass<StoreBadgeController> storeBadgeClass("StoreBadgeController");

}

}
