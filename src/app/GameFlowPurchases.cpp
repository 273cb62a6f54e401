#include "account/UserServiceApi.h"
#include "app/GameFlowManager.h"
#include "assets/BlueprintPaths.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/store/OpenStore.h"
#include "features/store/OutOfCurrency.h"
#include "features/store/StoreView.h"
#include "models/StoreSection.h"

// The way from a price that the player cannot pay to the store and back.
namespace Game {

namespace {

// Whatever has been closed or has failed meanwhile: who waits hears of it once.
void settle(const Promise<>& promise) {
    if (promise.isPending()) promise.resolve();
}
void settle(const Promise<>& promise, const Failure& failure) {
    if (promise.isPending()) promise.reject(failure);
}

// Tickets cannot be bought: the text says where they are won.
std::string ticketsMissingText(const CurrencyPrice& tickets) {
    const char* where = "";
    switch (tickets.currency) {
        case CurrencyType::SponsorshipTicketsH2H: where = "-h2h"; break;
        case CurrencyType::SponsorshipTicketsBattle: where = "-battle"; break;
        case CurrencyType::SponsorshipTicketsTournament: where = "-tournament"; break;
        case CurrencyType::SponsorshipTicketsChallenge: where = "-challenge"; break;
        default: break;
    }
    return translate("common", std::string("insufficient-funds-sponsorship") + where + ".body",
                     {{"quantity", toText(std::llround(tickets.price), NumberFormat::Thousands)}});
}

}

std::vector<CurrencyPrice> GameFlowManager::getCurrencyInNeed(const std::vector<CurrencyPrice>& fees) const {
    const auto& users = getService<UserServiceApi>();
    std::vector<CurrencyPrice> inNeed = fees;
    std::erase_if(inNeed, [&](const CurrencyPrice& fee) {
        return fee.currency == CurrencyType::RealMoney || double(fee.price) <= double(users.getCurrency(fee.currency));
    });
    return inNeed;
}

Promise<> GameFlowManager::attemptDeductCurrency(std::vector<CurrencyPrice> fees, Json::Object analyticDictionary,
                                                 Ref<StoreView> openStoreScreen,
                                                 std::optional<Promise<>> attemptPurchasePromise, Ref<UIView> fromView,
                                                 std::optional<Promise<>> noCurrencyPromise) {
    const Promise<> attempt = attemptPurchasePromise.value_or(Promise<>("purchase attempt"));
    auto inNeed = getCurrencyInNeed(fees);
    if (inNeed.empty()) return settle(attempt), attempt;

    const Promise<> hasMore("out of currency");
    openOOCModal(std::move(inNeed), hasMore, analyticDictionary, openStoreScreen, fromView);
    hasMore
        .then(this,  // he may have bought too little, or have two prices to pay
              [this, fees = std::move(fees), analyticDictionary = std::move(analyticDictionary), openStoreScreen,
               attempt] { attemptDeductCurrency(fees, analyticDictionary, openStoreScreen, attempt, {}, {}); })
        .catchError(this, [attempt](const Failure& failure) { settle(attempt, failure); });
    if (noCurrencyPromise) settle(*noCurrencyPromise);
    return attempt;
}

void GameFlowManager::openOOCModal(std::vector<CurrencyPrice> currenciesInNeed, const Promise<>& oocPromise,
                                   Json::Object analyticDictionary, Ref<StoreView> openStoreScreen,
                                   Ref<UIView> fromView) {
    if (!currenciesInNeed.empty() && currenciesInNeed[0].isTypeOfTicket()) {
        auto message = std::make_shared<GenericModalData>(translate("common", "insufficient-funds-sponsorship.title"),
                                                          ticketsMissingText(currenciesInNeed[0]), true);
        message->addButton("ok", translate("common", "ok"));
        UIManager::instance()->openGenericPopup(message).then(
            this, [oocPromise](const std::optional<std::string>&) {
                settle(oocPromise, NonFatalException("cancelled"));
            });
        return;
    }
    OutOfCurrencyLoadData question;
    question.currenciesInNeed = std::move(currenciesInNeed);
    question.analyticDictionary = std::move(analyticDictionary);
    question.currencyToPurchasePromise
        .then(this,
              [this, oocPromise, openStoreScreen, fromView](const CurrencyPrice& wanted) {
                  openStore(
                      wanted.currency == CurrencyType::Premium ? StoreSection::PREMIUM : StoreSection::COINS, wanted,
                      oocPromise, openStoreScreen, fromView, {});
              })
        .catchError(this, [oocPromise](const Failure& failure) { settle(oocPromise, failure); });
    UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::OOCModal, LayerType::Popups, std::move(question))
        .catchError(this, [oocPromise](const Failure& failure) { settle(oocPromise, failure); });
}

void GameFlowManager::openStore(std::optional<StoreSection> startingSection,
                                std::optional<CurrencyPrice> currencyInNeed,
                                std::optional<Promise<>> attemptPurchasePromise, Ref<StoreView> openStoreScreen,
                                Ref<UIView> context, std::string startingSpecialSection) {
    if (openStoreScreen) {  // what is bought there from now on has its own way
        if (startingSection) openStoreScreen->gotoSection(*startingSection).catchError([](const Failure&) {});
        return;
    }
    StoreLoadData store;
    store.startingSection = startingSection;
    store.currencyInNeed = currencyInNeed;
    store.fromView = context;
    store.startingSpecialSection = std::move(startingSpecialSection);
    const Promise<std::shared_ptr<StoreItemDefn>> purchase("purchase in the store");
    store.purchasePromise = purchase;
    const Promise<> attempt = attemptPurchasePromise.value_or(Promise<>("purchase attempt"));
    const auto giveUp = [attempt](const Failure& failure) { settle(attempt, failure); };
    purchase.then(this, [attempt](const std::shared_ptr<StoreItemDefn>&) { settle(attempt); }).catchError(this, giveUp);
    UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::StoreScreen, LayerType::Popups, std::move(store))
        .catchError(this, giveUp);
}

}
