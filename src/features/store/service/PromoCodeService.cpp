/*
 * Redeems promo codes through the connection and hands the server's answer straight to the caller.
 * The claim history changes on a separate path: entries that come with a sideband are written into
 * the current user's document.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/store/PromoCodeServiceApi.h"
#include "features/store/service/StoreCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

// Sends codes, and keeps a record of those that the player has used (User::promoCodes).
class PromoCodeService final : public Object, public PromoCodeServiceApi {
public:
    PromoCodeService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            const auto user = users.getUser();
            // Entries that arrive while there is no user are dropped.
            if (!user || !event.sidebandData || !event.sidebandData->updatedPromoCodeEntries) return;
            // The codeId is the key, so a newer entry for the same code replaces the older one and
            // codes that are not mentioned stay.
            for (auto& entry : *event.sidebandData->updatedPromoCodeEntries)
                user->promoCodes->claimHistory[entry.codeId] = entry;
        });
    }

    Promise<RedeemPromoCodeResponse> redeemPromoCode(const std::string& promoCode) override {
        return connection.runCommand<RedeemPromoCodeCommand>({promoCode});
    }

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
};

}

std::shared_ptr<PromoCodeServiceApi> makePromoCodeService() { return std::make_shared<PromoCodeService>(); }

}
