#include "features/store/service/PromoCodeService.h"

#include "core/services/ServiceLocator.h"
#include "features/store/service/StoreCommands.h"

namespace Game {

PromoCodeService::PromoCodeService()
    : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = users.getUser();
        if (!user || !event.sidebandData || !event.sidebandData->updatedPromoCodeEntries) return;
        for (auto& entry : *event.sidebandData->updatedPromoCodeEntries)
            user->promoCodes->claimHistory[entry.codeId] = entry;
    });
}

Promise<RedeemPromoCodeResponse> PromoCodeService::redeemPromoCode(const std::string& promoCode) {
    return connection.runCommand<RedeemPromoCodeCommand>({promoCode});
}

}
