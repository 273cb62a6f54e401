/*
 * Asks the player things through modals and turns the answers into promises, saved settings or
 * further windows. The rating flow runs through ask() twice: the first modal decides whether the
 * second opens, and the answers decide whether the player is asked again. Account verification
 * picks a window from the status the auth service reports and hands it the promise that the caller
 * receives. The payment methods at the end pass their work to the store and link its result to the
 * caller's promise with passOn.
 */
#include "account/AuthServiceApi.h"
#include "account/UserServiceApi.h"
#include "app/GameFlowManager.h"
#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Enumeration.h"
#include "features/news/WebPages.h"
#include "features/store/Spending.h"
#include "features/store/StoreView.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "models/StoreSection.h"
#include "ui/modals/AskInWindow.h"

// The questions to the player that several screens need, and the purchases that other code asks the flow manager for.
namespace Game {

// The two questions that lead to a rating: whether the player likes the game, and whether they want to say so in the
// store.
enum class PreRateUsChoice { YES, NO };
// A "no" here ends the rating flow for good, and a "yes" opens the second question. The handlers
// are registered in describe under string names, so a renamed method needs its registration
// changed too.
class PreRateUsModalController : public ChoiceModal<PreRateUsChoice> {
public:
    void OnYes() { answer(ChoiceType::YES); }
    void OnNo() { answer(ChoiceType::NO); }
    static void describe(Fields<PreRateUsModalController>& f) {
        f.inherit<UIScreen>();
        f.method("OnYes", &PreRateUsModalController::OnYes);
        f.method("OnNo", &PreRateUsModalController::OnNo);
    }
};

enum class RateUsChoice { NO_THANKS, MAYBE_LATER, RATE_NOW };
// Offers three answers, of which MAYBE_LATER is the one that leaves the player open to being asked
// again.
class RateUsModalController : public ChoiceModal<RateUsChoice> {
public:
    void rateNow() {
        // The page is opened before the answer is given, because the answer sets off the rest of
        // the flow in showRateUsModalIfAllowed.
        openPageOfSetting("androidRateUsURL");
        answer(ChoiceType::RATE_NOW);
    }
    void maybeLater() { answer(ChoiceType::MAYBE_LATER); }
    void noThanks() { answer(ChoiceType::NO_THANKS); }
    static void describe(Fields<RateUsModalController>& f) {
        f.inherit<UIScreen>();
        f.method("rateNow", &RateUsModalController::rateNow);
        f.method("maybeLater", &RateUsModalController::maybeLater);
        f.method("noThanks", &RateUsModalController::noThanks);
    }
};

namespace {

const ComponentClass<PreRateUsModalController> preRateUsModalClass("PreRateUsModalController");
const ComponentClass<RateUsModalController> rateUsModalClass("RateUsModalController");
constexpr Window<PreRateUsModalController::LoadData> preRateUsModal{"Blueprints/Modals/PreRateUsModal"};
constexpr Window<RateUsModalController::LoadData> rateUsModal{"Blueprints/Modals/RateUsModal"};

// Used when the game data has no number for "rateUsCooldownInHours".
constexpr int usualRateUsPause = 24;  // hours until the player may be asked again

// Asks a question with a modal whose data is only a promise. If the modal does not open, the promise is rejected.
template <class Modal>
Promise<typename Modal::ChoiceType> ask(const Window<typename Modal::LoadData>& window) {
    typename Modal::LoadData question;
    // The promise is copied out before question is moved into the window. The copy refers to the
    // same result, so an answer given in the modal settles what the caller holds.
    const auto answer = question.onClosePromise;
    loadWindow(window, std::move(question)).catchError(detached([answer](const Failure& failure) {
        answer.reject(failure);
    }));
    return answer;
}

// Maps a status to a key in the "auth" translations. The result is a string literal, so it stays
// valid and must not be freed.
const char* errorTextOf(const AccountVerificationStatus* status) {
    using enum AccountVerificationCode;
    // A null status is treated as UNKNOWN, which has no case of its own and so falls to the
    // default text. A new status code does the same until it gets a case here.
    switch (status ? status->statusCode : UNKNOWN) {
        case MAX_SMS_SEND_ATTEMPTS: return "verification.status.max-sms-attempts";
        case MAX_CODE_ATTEMPTS: return "verification.status.max-code-attempts";
        case INCORRECT_CODE: return "verification.status.incorrect-code";
        case VERIFICATION_NOT_STARTED_OR_EXPIRED: return "verification.status.expired";
        case VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER: return "verification.status.in-progress";
        case INVALID_PHONE_NUMBER: return "verification.status.invalid-number";
        case PHONE_NUMBER_NOT_FOUND: return "verification.status.unknown-number";
        case USER_ALREADY_VERIFIED: return "verification.status.own-number";
        default: return "verification.status.default";
    }
}

}

// Nobody is asked where the game data does not say where to rate it. The pause counts from the question, whether it was
// answered or not. After it, only players who chose "maybe later" are asked again.
Promise<> GameFlowManager::showRateUsModalIfAllowed() {
    const auto settings = player().clientSettings;
    const Instant now = TimeUtil::gameTimeNow();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The early exits give a resolved promise, so a caller cannot tell "not asked" from "asked and
    // finished".
    if (!gameData || !gameData->getSetting("androidRateUsURL")) return Promise<>::resolved();
    // The end of the pause still belongs to it: with a pause of 24 hours, a player asked at 10:00
    // is not asked at 10:00 the next day, but may be just after.
    if (!settings || settings->dontShowRateUs || (settings->rateUsCooldown && now <= *settings->rateUsCooldown))
        return Promise<>::resolved();
    AnalyticsUtils::post("rate-prompt-show");
    // The pause is set and sent off before the modal opens, so closing the game in the middle of
    // the question does not bring it back at once.
    settings->rateUsCooldown =
        now + std::chrono::hours(numberSetting(*gameData, "rateUsCooldownInHours", usualRateUsPause));
    getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
    // Used by both questions. It captures the settings pointer by value, because the answers come
    // after this method has returned.
    const auto neverAgain = [settings] {
        settings->dontShowRateUs = true;
        getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
    };
    return ask<PreRateUsModalController>(preRateUsModal)
        .then(this,
              [this, neverAgain](PreRateUsModalController::ChoiceType likesIt) {
                  // A player who does not like the game is not sent on to the rating question.
                  if (likesIt == PreRateUsModalController::ChoiceType::NO) {
                      neverAgain();
                      return Promise<>::resolved();
                  }
                  return ask<RateUsModalController>(rateUsModal)
                      .then(this, [neverAgain](RateUsModalController::ChoiceType choice) {
                          // Posted for the second question only; a "no" to the first leaves just
                          // the "rate-prompt-show" event.
                          AnalyticsUtils::post("rate-prompt-response", {{"RATING", std::string(enumText(choice))}});
                          // RATE_NOW and NO_THANKS both end the asking. MAYBE_LATER changes
                          // nothing here, so the pause saved above decides when the next question
                          // may come.
                          if (choice != RateUsModalController::ChoiceType::MAYBE_LATER) neverAgain();
                      });
              })
        .ifPossible();
}

Promise<> GameFlowManager::verifyAccountAuthentication() {
    // Shared by all the branches below: it is either resolved at once or handed to the window that
    // opens, which then has to settle it.
    Promise<> verified("account verification");
    const AccountVerificationPointer status = getService<AuthServiceApi>().getUserAccountVerificationStatus();
    // Kept as a function because it runs either at once or after the player's "yes". The copies of
    // status and verified keep both usable by then.
    const auto start = [status, verified] {
        openWindow(startAccountVerification, {.status = status, .promise = verified});
    };
    // The order matters: a verified account needs no window, and a verification that waits for
    // completion is taken up before a new one is offered.
    if (status->isVerified()) {
        verified.resolve();
    } else if (status->requiresCompleteAccountVerification()) {
        openWindow(completeAccountVerification, {.status = status, .promise = verified});
    } else if (status->requiresRecoveryCompleteAccountVerification()) {
        // Opens the same window as the branch above, with recoverAccount telling it that an
        // account is being recovered.
        openWindow(completeAccountVerification, {.status = status, .promise = verified, .recoverAccount = true});
    } else if (alreadyAskedToVerifyAccountThisSession) {
        // The player has agreed once in this session, so the explaining popup is left out.
        start();
    } else {
        auto modal = std::make_shared<GenericModalData>(translate("auth", "verification.required-title"),
                                                        translate("auth", "verification.required-body"), true);
        modal->addButton("no", translate("common", "cancel"), ActionType::REJECT);
        modal->addButton("yes", translate("common", "verify"));
        const auto answered = [this, start](const std::optional<std::string>& answer) {
            // The answer is the name given to addButton, or empty if there is none. Anything but
            // "yes" leaves the flag unset, so the next call explains again.
            if (answer != "yes") return;
            alreadyAskedToVerifyAccountThisSession = true;
            start();
        };
        UIManager::instance()->openGenericPopup(modal).then(this, answered);
    }
    return verified;
}

void GameFlowManager::showAccountVerificationError(const AccountVerificationStatus* status) {
    UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("auth", errorTextOf(status)), true,
                                            SoundClipTypes::popupEnterNegative);
}

// --- purchases: the store carries them out

static void passOn(const Promise<>& waiting, const Promise<>& payment) {
    // Joins the two promises in one direction: settling waiting elsewhere does not stop the
    // payment. A waiting promise that is already settled keeps its first result.
    payment.then(detached([waiting] { waiting.resolveIfPending(); }))
        .catchError(detached([waiting](const Failure& failure) { waiting.rejectIfPending(failure); }));
}

std::vector<CurrencyPrice> GameFlowManager::getCurrencyInNeed(const std::vector<CurrencyPrice>& fees) const {
    return tooDear(fees);
}

Promise<> GameFlowManager::attemptDeductCurrency(std::vector<CurrencyPrice> fees, Json::Object analyticDictionary,
                                                 Ref<StoreView> openStoreScreen,
                                                 std::optional<Promise<>> attemptPurchasePromise, Ref<UIView> fromView,
                                                 std::optional<Promise<>> noCurrencyPromise) {
    const Promise<> attempt = attemptPurchasePromise.value_or(Promise<>("purchase attempt"));
    // Read before fees is moved into haveEnough; afterwards the list could no longer be relied on.
    const bool hasEnough = tooDear(fees).empty();
    passOn(attempt, haveEnough(std::move(fees), {std::move(analyticDictionary), openStoreScreen, fromView}));
    // Resolved, not rejected, to report a shortage. The attempt itself can still succeed later,
    // for instance when the player gets the missing currency, so callers must not take this as its
    // end.
    if (noCurrencyPromise && !hasEnough) noCurrencyPromise->resolveIfPending();
    return attempt;
}

void GameFlowManager::openOOCModal(std::vector<CurrencyPrice> currenciesInNeed, const Promise<>& oocPromise,
                                   Json::Object analyticDictionary, Ref<StoreView> openStoreScreen,
                                   Ref<UIView> fromView) {
    // oocPromise takes over the outcome of getMore, so the caller learns there whether the player
    // got the currency.
    passOn(oocPromise,
           getMore(std::move(currenciesInNeed), {std::move(analyticDictionary), openStoreScreen, fromView}));
}

void GameFlowManager::openStore(std::optional<StoreSection> startingSection,
                                std::optional<CurrencyPrice> currencyInNeed,
                                std::optional<Promise<>> attemptPurchasePromise, Ref<StoreView> openStoreScreen,
                                Ref<UIView> context, std::string startingSpecialSection) {
    // Designated initializers have to follow the order in which StoreLoadData declares its fields.
    StoreLoadData store{.startingSection = startingSection,
                        .currencyInNeed = currencyInNeed,
                        .fromView = context,
                        .startingSpecialSection = std::move(startingSpecialSection)};
    passOn(attemptPurchasePromise.value_or(Promise<>()), visitStore(std::move(store), openStoreScreen));
}

}
