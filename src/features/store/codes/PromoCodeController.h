#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/TextField.h"
#include "features/store/PromoCodeServiceApi.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Takes a code, shows what it has brought or why it was refused, and waits for the next one. Closes when the code has
// brought only coins or gems, which fly to the wallet.
class PromoCodeController : public UIScreen {
public:
    static constexpr const char* lockKey = "REDEEM_PROMO_CODE_INPUT_LOCK";

    void created() override;
    void paste();
    void submit();
    std::string getClipBoardString() const;
    static void describe(Fields<PromoCodeController>& f);

private:
    void checkInput(const std::string& text);
    void handle(const RedeemPromoCodeResponse& response);
    void handle(const PromoCodeServiceException& refusal) const;
    void handle(const PromoCodeRedeemResult& accepted);
    enum class Told { Nothing, Message };
    void showReward(const PromoCodeRedeemResult& accepted, Told before);

    Ref<TextField> inputField;
    Ref<Button> submitButton;
    std::string promoCode, lastValidEdit;
    std::set<std::string> ownedBefore;  // clubs and balls, when the code was sent
};

}
