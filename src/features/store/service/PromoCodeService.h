#pragma once
#include "account/UserServiceApi.h"
#include "features/store/PromoCodeServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// Sends codes, and keeps a record of those that the player has used (User::promoCodes).
class PromoCodeService final : public Object, public PromoCodeServiceApi {
public:
    PromoCodeService();
    Promise<RedeemPromoCodeResponse> redeemPromoCode(const std::string& promoCode) override;

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
};

}
