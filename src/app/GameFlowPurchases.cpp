/*
 * Hands payment requests to the store functions and carries their outcome back into the promise
 * the caller waits on. Each request that can take time ends in passOn, which joins the store's
 * promise to the caller's. Where the caller brings no promise, a new one stands in.
 */
#include "app/GameFlowManager.h"
#include "features/store/Spending.h"
#include "features/store/StoreView.h"
#include "models/StoreSection.h"

// The purchases that other code asks the flow manager for. The store carries them out.
namespace Game {

// Copies the outcome of payment into waiting. The caller owns waiting and may have settled it
// already, hence the IfPending calls. The callbacks capture the promise by value and need no
// object to stay alive.
static void passOn(const Promise<>& waiting, const Promise<>& payment) {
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
    // Has to be worked out before the next line, which moves fees away.
    const bool hasEnough = tooDear(fees).empty();
    passOn(attempt, haveEnough(std::move(fees), {std::move(analyticDictionary), openStoreScreen, fromView}));
    if (noCurrencyPromise && !hasEnough) noCurrencyPromise->resolveIfPending();
    return attempt;
}

void GameFlowManager::openOOCModal(std::vector<CurrencyPrice> currenciesInNeed, const Promise<>& oocPromise,
                                   Json::Object analyticDictionary, Ref<StoreView> openStoreScreen,
                                   Ref<UIView> fromView) {
    passOn(oocPromise,
           getMore(std::move(currenciesInNeed), {std::move(analyticDictionary), openStoreScreen, fromView}));
}

void GameFlowManager::openStore(std::optional<StoreSection> startingSection,
                                std::optional<CurrencyPrice> currencyInNeed,
                                std::optional<Promise<>> attemptPurchasePromise, Ref<StoreView> openStoreScreen,
                                Ref<UIView> context, std::string startingSpecialSection) {
    StoreLoadData store{.startingSection = startingSection,
                        .currencyInNeed = currencyInNeed,
                        .fromView = context,
                        .startingSpecialSection = std::move(startingSpecialSection)};
    // Without a caller's promise the outcome goes into a temporary one that nobody else reads.
    passOn(attemptPurchasePromise.value_or(Promise<>()), visitStore(std::move(store), openStoreScreen));
}

}
