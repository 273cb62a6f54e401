/*
 * Declares the service that redeems a code, and the answer it gives. One call serves both promo
 * codes and friends' codes, so the answer has a result and an error for each kind, and the caller
 * looks for the one that is set.
 */
#pragma once
#include "core/Failures.h"
#include "engine/async/Promise.h"
#include "models/PromoCodes.h"
#include "ui/views/Window.h"

namespace Game {

struct PromoCodeServiceException : ServiceException {
    std::optional<PromoCodeConfig> promoCodeConfig;  // none for an unknown code
    static void describe(Fields<PromoCodeServiceException>& f) {
        f.inherit<ServiceException>();
        f("promoCodeConfig", &PromoCodeServiceException::promoCodeConfig);
    }
};
struct ReferralCodeResult {
    std::string referrerUserId;
    // Can be none even though the friend's code has a result, so check it before reading.
    std::optional<RewardedItem> rewardedItem;
    static void describe(auto& f) {
        f("referrerUserId", &ReferralCodeResult::referrerUserId);
        f("rewardedItem", &ReferralCodeResult::rewardedItem);
    }
};

// Exactly one of these is set.
struct RedeemPromoCodeResponse {
    // Errors travel inside the answer, too: a promise that resolves does not by itself mean that
    // the code was accepted.
    std::optional<PromoCodeRedeemResult> promoCodeResult;
    std::optional<PromoCodeServiceException> promoCodeError;
    std::optional<ReferralCodeResult> referralCodeResult;  // the code is a friend's
    std::optional<ServiceException> referralCodeError;
    static void describe(auto& f) {
        using R = RedeemPromoCodeResponse;
        f("promoCodeResult", &R::promoCodeResult), f("promoCodeError", &R::promoCodeError);
        f("referralCodeResult", &R::referralCodeResult), f("referralCodeError", &R::referralCodeError);
    }
};

class PromoCodeServiceApi {
public:
    virtual ~PromoCodeServiceApi() = default;
    virtual Promise<RedeemPromoCodeResponse> redeemPromoCode(const std::string& promoCode) = 0;
};
std::shared_ptr<PromoCodeServiceApi> makePromoCodeService();

inline constexpr Window<> promoCodeScreen{"Blueprints/Modals/PromoCodeModal/PromoCodeModal"};

}
