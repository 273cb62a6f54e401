/*
 * Lets the player type or paste a promo code, sends it and shows the answer. The text is cleaned
 * at every change, and submit remembers the code and the clubs and balls owned before it asks the
 * server. The answer then goes through the handle overloads, which tell a refusal, thank for a
 * referral, or lead to showReward. A bag is described by bagOf from what was remembered at
 * sending, not from what the player owns by then.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/device/Device.h"
#include "engine/interface/Button.h"
#include "engine/interface/TextField.h"
#include "engine/text/Letters.h"
#include "features/social/FriendLimits.h"
#include "features/store/BagOpening.h"
#include "features/store/LateBag.h"
#include "features/store/PromoCodeServiceApi.h"
#include "features/store/RewardIds.h"
#include "features/store/RewardSums.h"
#include "features/store/boxes/WalletFlight.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {

void thank(const std::string& title, const std::string& body) {
    (void)UIManager::instance()->openGenericPopup(title, body);
}
void warn(const std::string& title, const std::string& body) {
    (void)UIManager::instance()->openGenericPopup(title, body, true, SoundClipTypes::popupEnterNegative);
}
// The key is the stem of two texts: "promo-error-expired" gives "promo-error-expired-title" and
// "promo-error-expired-body".
void refuse(const std::string& key, const Replacements& replacements = {}) {
    warn(translate("common", key + "-title"), translate("common", key + "-body", replacements));
}
void refuseAny() { warn(translate("common", "alert"), translate("common", "promo-error-redeeming-code")); }

struct Refusal {
    std::string_view errorCode, key;
};
// Pairs the server's error codes with the stems of their texts. A code that is not listed gets the
// general message of refuseAny, so a new entry needs both of its texts.
constexpr Refusal refusals[] = {
    {"UNKNOWN_PROMO_CODE", "promo-error-invalid-code"},
    {"CODE_NOT_ACTIVE_FOR_DATE", "promo-error-expired"},
    {"JOINED_BEFORE_PROMO_START", "promo-error-new-user-only"},
    {"MAX_ACCOUNT_AGE_EXCEEDED", "promo-error-new-user-too-late"},
    {"INVALID_PLATFORM", "promo-error-wrong-platform"},
    {"CATEGORY_CONFLICT", "promo-error-cat-conflict"},
    {"COOLDOWN_TIMER_NOT_EXPIRED", "promo-error-cooldown"},
    {"MAX_USER_CLAIMS_REACHED", "promo-error-max-user-claims"},
    {"MAX_TOTAL_CLAIMS_REACHED", "promo-error-max-total-claims"},
};

// The time until the player may use the code again. Throws if the player has never used it.
std::string timeRemaining(const PromoCodeConfig& config) {
    const auto& history = player().promoCodes;
    if (!history || !config.redemptionRules || !config.redemptionRules->cooldownTime)
        throw std::runtime_error("no cooldown is known of " + config.id);
    // A last claim at 10:00 with a cooldown of 24 hours, asked about at 20:00, leaves 14 hours.
    // The lookup with at throws if this code has no entry in the history.
    const Instant again =
        history->claimHistory.at(config.id).lastClaimed + config.redemptionRules->cooldownTime->duration();
    return TimeUtilFormatter::timeRemainingFormatApproximation(again - TimeUtil::now());
}

std::string mostClaims(const PromoCodeConfig& config) {
    int all = 0;
    // Tiers of 100, no number and 50 give 150, as a tier without a number adds nothing.
    for (auto& tier : config.rewardTiers) all += tier.numAvailable.value_or(0);
    return std::to_string(all);
}

void refuseReferral(const ServiceException& refusal, const std::string& typed) {
    const std::string& why = refusal.errorCode;
    // This refusal is passed over without any message.
    if (why == "VERIFICATION_NOT_STARTED_OR_EXPIRED") return;
    if (why == "MAX_ACCOUNT_AGE_EXCEEDED") return refuse("referral-code-error-new-user-expired");
    if (why == "PREVIOUS_SOCIAL_REFERRAL") return refuse("referral-code-error-already-accepted-referral");
    // All other reasons are worded by the friend code's own helper, which also gets the text that
    // was typed.
    warn(translate("friends", "connect-error-title"), whyFriendCodeFailed(refusal, typed));
}

OpenMysteryRewardsLoadData bagOf(const std::vector<RewardedItem>& items, const std::string& code,
                                 const std::set<std::string>& ownedBefore) {
    // The list must not be empty, because its first item decides the type of the bag; both callers
    // check that. All items are added up into a single reward.
    return {.mysteryBagType = getBagTypeFromRewardId(items.front().id),
            .rewardedItems = {sumOf(items)},
            .previousUserClubAndBallIds = ownedBefore,
            .locationOpened = "promo_code_zone",
            .rewardSource = "promo_code_" + code};
}

// Takes a code, shows what it has brought or why it was refused, and waits for the next one. Closes when the code has
// brought only coins or gems, which fly to the wallet.
class PromoCodeController : public UIScreen {
public:
    static constexpr const char* lockKey = "REDEEM_PROMO_CODE_INPUT_LOCK";

    void created() override {
        UIScreen::created();
        inputField->onValueChanged.subscribe(this, [this](const std::string& text) { checkInput(text); });
        // The subscription tells only of changes, so the text that is there at the start is
        // checked by hand. This also sets the button's first state.
        checkInput(inputField->text());
    }
    void didShow() override { UIScreen::didShow(), inputField->focus(); }

    void paste() {
        // An empty clipboard leaves the typed text as it is.
        if (const std::string copied = getClipBoardString(); !copied.empty())
            inputField->setText(withoutBlanksAround(copied));
    }

    void submit() {
        promoCode = inputField->text();
        AnalyticsUtils::post("enter-menu", {{"MENU", "Promo Zone"}});
        // Taken before the request, so that clubs and balls which the code brings are not counted
        // as owned already.
        ownedBefore = player().inventory->getExistingClubAndBallIds();
        // A code that is sent again without waiting counts once, and is answered twice.
        lockedWhile(lockKey, getService<PromoCodeServiceApi>().redeemPromoCode(promoCode))
            .then(detached(
                [asker = Asker(this), code = promoCode, owned = ownedBefore](const RedeemPromoCodeResponse& response) {
                    // This step has its own copies of the code and the owned set, so a later
                    // submit that overwrites the members does not change its bag. It hands the
                    // response on unchanged to the next step.
                    const auto& accepted = response.promoCodeResult;
                    if (accepted && !accepted->rewardedItems.empty())
                        asker.shows(bagOf(accepted->rewardedItems, code, owned));
                    return response;
                }))
            .then(this,
                  [this, time = ++timesSent](const RedeemPromoCodeResponse& response) {
                      // The number is fixed when the code is sent. After a second submit timesSent
                      // is 2, so the answer to number 1 is not handled and one code does not show
                      // its result twice.
                      if (time == timesSent) handle(response);
                  })
            .catchError(this, [] { refuseAny(); });
    }

    std::string getClipBoardString() const { return world().settings().device->clipboard(); }

    static void describe(Fields<PromoCodeController>& f) {
        f.inherit<UIScreen>();
        f("inputField", &PromoCodeController::inputField), f("submitButton", &PromoCodeController::submitButton);
        f.method("paste", &PromoCodeController::paste), f.method("submit", &PromoCodeController::submit);
    }

private:
    void checkInput(const std::string& text) {
        // The cleaned text is written back only if it differs, and silently, since a change of the
        // text leads back here. A text of nothing but blanks becomes empty and turns the button
        // off.
        lastValidEdit = withoutBlanksAround(narrow(text));
        if (lastValidEdit != text) inputField->setTextSilently(lastValidEdit);
        submitButton->setInteractable(!lastValidEdit.empty());
    }

    void handle(const RedeemPromoCodeResponse& response) {
        // Errors are looked at before results, and an answer with none of the four parts does
        // nothing. The field is emptied only on success, so a refused code stays there to be
        // corrected.
        if (response.promoCodeError) return handle(*response.promoCodeError);
        if (response.referralCodeError) return refuseReferral(*response.referralCodeError, promoCode);
        if (response.referralCodeResult) {
            inputField->setText("");
            thank(translate("promos", "referral-code-accepted-title"),
                  translate("promos", "referral-code-accepted-body"));
        } else if (response.promoCodeResult) {
            inputField->setText("");
            handle(*response.promoCodeResult);
        }
    }

    void handle(const PromoCodeServiceException& refusal) const {
        const PromoCodeConfig config = refusal.promoCodeConfig.value_or(PromoCodeConfig{.id = "UNKNOWN"});
        // Posted before the lookup, so refusals that the table does not know are counted too.
        // Without a config the code is named UNKNOWN.
        AnalyticsUtils::post("Promo_Failed", {{"HOW", refusal.errorCode}, {"WHAT", config.id}});
        const auto* known = std::ranges::find(refusals, std::string_view(refusal.errorCode), &Refusal::errorCode);
        if (known == std::end(refusals)) return refuseAny();
        Replacements replacements;
        // Only these two texts have a gap to fill. If timeRemaining throws, the error leaves this
        // method and ends in the catchError of submit, which shows the general message.
        if (known->errorCode == "COOLDOWN_TIMER_NOT_EXPIRED")
            replacements = {{"time_remaining", timeRemaining(config)}};
        if (known->errorCode == "MAX_TOTAL_CLAIMS_REACHED") replacements = {{"max_allowed", mostClaims(config)}};
        refuse(std::string(known->key), replacements);
    }

    void handle(const PromoCodeRedeemResult& accepted) {
        // Without a message of its own the reward is shown directly; otherwise it waits for the
        // popup's promise.
        if (accepted.locId.empty()) return showReward(accepted, Told::Nothing);
        UIManager::instance()
            ->openGenericPopup(translate("common", "promo-code-accepted-title"), translate("common", accepted.locId))
            .then(this, [this, accepted] { showReward(accepted, Told::Message); });
    }

    enum class Told { Nothing, Message };

    // The second argument prevents double thanks: a code that brings nothing gets the general text
    // only if no message was shown before.
    void showReward(const PromoCodeRedeemResult& accepted, Told before) {
        if (accepted.rewardedItems.empty()) {
            if (before == Told::Nothing)
                thank(translate("common", "promo-code-accepted-title"),
                      translate("common", "promo-code-accepted-body"));
            return;
        }
        // The sum of all items is tested, so one item that needs a window is enough to keep this
        // one open.
        if (isForWallet(sumOf(accepted.rewardedItems))) dismiss();  // the wallet lies behind this window
        showBag(bagOf(accepted.rewardedItems, promoCode, ownedBefore));
    }

    Ref<TextField> inputField;
    Ref<Button> submitButton;
    std::string promoCode, lastValidEdit;
    int timesSent = 0;
    std::set<std::string> ownedBefore;  // clubs and balls, when the code was sent
};
const ComponentClass<PromoCodeController> promoCodeClass("PromoCodeController");

}

}
