/*
 * Leads a purchase from the question through payment to delivery, and words the message if it
 * fails. `purchase` makes one Way that all steps share; the confirmed question leads to `pay`, and
 * that to `buy`. A failure goes back to the question through `tryAgain` while it is still open,
 * and otherwise ends in `giveUp`. The caller holds `done`, which is resolved only in `buy`.
 * LatestWays, kept in the World, decides which of several purchases of one item may show its
 * answer.
 */
#include "features/store/Purchase.h"

#include "account/UserServiceApi.h"
#include "app/FatalMessageManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/store/LateBag.h"
#include "features/store/Spending.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/StoreView.h"
#include "features/store/shop/ConfirmPurchaseModalController.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

// One purchase on its way. The callbacks of each step keep it alive; when the buyer is destroyed, they go, and
// this goes with them, unless it is paid by then.
struct Way {
    Object* buyer;  // alive in each callback that the buyer owns
    PurchaseOrder order;
    CurrencyPrice cost;
    std::shared_ptr<ConfirmPurchaseLoadData> question = std::make_shared<ConfirmPurchaseLoadData>();
    Ref<ConfirmPurchaseModalController> modal;  // none once it is closed
    Promise<Purchased> done{"purchase"};
    std::set<std::string> owned;

    // A question that is just leaving counts as closed, so that no step enables its button or
    // plays an animation on it.
    bool isAsking() const { return modal && !isLeaving(*modal); }
    void giveUp() const { done.rejectIfPending(NonFatalException("nothing was bought")); }
};
using WayPointer = std::shared_ptr<Way>;

// Players may go on without waiting, and buy the same once more. That is paid once, and both ways get the answer: only
// the latest one shows it.
struct LatestWays {
    // The pointers are only compared, never followed, so an entry may stay behind after its Way
    // has gone.
    std::map<std::string, const Way*> byItem;
};
bool isLatest(const Way& way) { return World::current().part<LatestWays>().byItem[way.order.item->id] == &way; }

void pay(const WayPointer& way);

void awaitAnswer(const WayPointer& way) {
    way->question->promise.then(way->buyer, [way] { pay(way); }).catchError(way->buyer, [way](const Failure&) {
        way->giveUp();
    });
}

void tryAgain(const WayPointer& way) {
    // Without an open question there is nothing to press again, so the purchase ends here. That
    // also covers the items that never had one.
    if (!way->isAsking()) return way->giveUp();
    // A promise settles only once, so another answer needs a new one. It is put in place before
    // the button works again.
    way->question->promise = Promise<>("purchase confirmed");
    way->modal->enableButton();
    awaitAnswer(way);
}

// For home, when the buyer has gone before the answer came.
OpenMysteryRewardsLoadData bagOf(const Way& way, const PurchaseItemCommand::Result& result) {
    const StoreItemDefn& item = *way.order.item;
    OpenMysteryRewardsLoadData bag{.mysteryBagType = item.metadata->bagType,
                                   .storeItemType = item.storeItemType,
                                   .previousUserClubAndBallIds = way.owned,
                                   .locationOpened = way.order.location,
                                   .rewardSource = way.order.location,
                                   .bagImageUrl = item.metadata->bagImage};
    if (result.rewardedItem) bag.rewardedItems = {*result.rewardedItem};
    return bag;
}

void buy(const WayPointer& way) {
    // Taken before the request goes out: whatever is missing from this set afterwards is new.
    way->owned = player().inventory->getExistingClubAndBallIds();
    World::current().part<LatestWays>().byItem[way->order.item->id] = way.get();
    auto lock = std::make_shared<InputLock>("PURCHASE_LOCK");
    const auto answer =
        getService<StoreServiceApi>().purchaseItem(*way->order.item, way->cost.currency, way->cost.price);
    // Once this function returns, the callback alone owns the lock. It is released on success and
    // on failure, and if the buyer goes first, it goes with the callback.
    answer.finally(way->buyer, [lock] { lock->release(); }).catchError(way->buyer, [way](const Failure& failure) {
        if (!isLatest(*way)) return way->giveUp();
        // Emptying `modal` also makes `isAsking` false. So `tryAgain` below gives up for such an
        // item, even if the order says TriesAgain.
        if (isNoLongerSold(failure) && way->isAsking()) std::exchange(way->modal, nullptr)->dismiss();
        showTransactionError(failure);
        if (way->order.afterFailure == PurchaseOrder::AfterFailure::TriesAgain)
            tryAgain(way);
        else
            way->giveUp();
    });
    // Unlike the failure above, this is not bound to the buyer: the item is paid for by now, so
    // the result has to be dealt with even if the buyer is gone.
    answer
        .then(detached([way, asker = Asker(way->buyer)](const PurchaseItemCommand::Result& result) {
            // `bagOf` copies `owned`, so it has to run before the set is moved into the result
            // below.
            if (!isLatest(*way) || !asker.shows(bagOf(*way, result))) return way->giveUp();
            const Promise<> hasFlown("purchase animation");
            const Ref<ConfirmPurchaseModalController> modal = way->isAsking() ? way->modal : nullptr;
            // Resolved before the animation starts, so that the receiver can show the item and
            // wait for `hasFlown`. Without a question there is no animation, and `hasFlown` is
            // resolved at once so that nobody waits for it in vain.
            way->done.resolve(Purchased{result.rewardedItem.value_or(RewardedItem()), std::move(way->owned), hasFlown});
            if (modal)
                modal->playAnimationAndDismiss(hasFlown);
            else
                hasFlown.resolve();
        }))
        .orTold();
}

// If the player has too little and the store lies below, the question closes so that the store can be seen.
void pay(const WayPointer& way) {
    const PurchaseOrder& order = way->order;
    // With the question gone, a `spend` that fails finds nothing to ask again, and `tryAgain`
    // rejects the purchase. If no store lies below, the question stays open and its button is
    // enabled again.
    if (order.openStoreScreen && way->isAsking() && isTooDear(way->cost)) std::exchange(way->modal, nullptr)->dismiss();
    spend(way->buyer, way->cost,
          {.on = order.item->storeItemId,
           .type = order.itemType,
           .where = order.location,
           .openStore = order.openStoreScreen,
           .fromView = order.fromView})
        .then(way->buyer, [way] { buy(way); })
        .catchError(way->buyer, [way] { tryAgain(way); });
}

// The other types have windows of their own, which ask already.
bool needsQuestion(const std::string& storeItemType) {
    return storeItemType != StoreItemType::BALL_PACK && storeItemType != StoreItemType::DAILY_CLUB;
}

}

Promise<Purchased> purchase(Object* buyer, PurchaseOrder order) {
    const auto way = std::make_shared<Way>(Way{.buyer = buyer, .order = std::move(order)});
    const StoreItemDefn& item = *way->order.item;
    // An item without a price cannot be bought. The caller gets a promise that is rejected
    // already.
    if (item.costs.empty()) {
        showTransactionError();
        way->giveUp();
        return way->done;
    }
    way->cost = item.costs[0];
    // `modal` stays none on this path, so a failed payment ends the purchase at once instead of
    // asking again.
    if (!needsQuestion(item.storeItemType)) {
        pay(way);
        return way->done;
    }
    way->question->cost = way->cost;
    way->question->storeItemDefn = way->order.item;
    StoreUIUtil::confirmPurchase(way->question)
        .catchError(buyer,
                    [way](const Failure& failure) {
                        showTransactionError(failure);
                        way->giveUp();
                    })
        .then(buyer, [way](const Ref<ConfirmPurchaseModalController>& modal) {
            // Has to be set before the answer is awaited, since `pay` and `tryAgain` ask the Way
            // whether its question is still open.
            way->modal = modal;
            awaitAnswer(way);
        });
    return way->done;
}

namespace {

struct Texts {
    const char *title, *body;
};

Texts textsOf(const Failure& failure) {
    // Codes that the switch does not list drop out of it and get the default text, like failures
    // that are no StoreException.
    if (const auto* error = failure.as<StoreException>()) switch (error->errorCode) {
            using enum StoreException::ErrorCode;
            case UNABLE_TO_FULFILL:
                return {"transaction-cancelled-notfull-title", "transaction-cancelled-notfull-body"};
            case INVALID_ITEM: return {"transaction-cancelled-not-avail-title", "transaction-cancelled-not-avail-body"};
            case PURCHASES_NOT_AVAILABLE: return {"transaction-error.title", "transaction-error.purchases-not-avail"};
        }
    return {"transaction-error.title", "transaction-error.default"};
}

}

bool isNoLongerSold(const Failure& failure) {
    const auto* error = failure.as<StoreException>();
    return error && error->errorCode == StoreException::ErrorCode::INVALID_ITEM;
}

void showTransactionError(const Failure& failure) {
    const auto* fatal = FatalMessageManager::instance();
    if (wasCalledOff(failure) || (fatal && fatal->busy())) return;
    const Texts texts = textsOf(failure);
    (void)UIManager::instance()->openGenericPopup(translate("store", texts.title), translate("store", texts.body));
}

}
