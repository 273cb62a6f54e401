#include "features/social/gifts/GiftingScreenController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/social/GiftServiceApi.h"
#include "features/social/ShowPlayer.h"
#include "features/social/gifts/FriendSelectorController.h"
#include "features/social/gifts/NoLongerFriends.h"
#include "ui/localization/LocManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<GiftItem> giftItemClass("GiftItem");
const ComponentClass<GiftList> giftListClass("GiftList");
const ComponentClass<GiftingScreenController> giftingScreenClass("GiftingScreenController");

constexpr int longestSender = 14;
const std::string coinSign = " <sprite name=\"coins\">";

void accept(const std::vector<std::string>& senders) {
    lockedWhile("SEND_GIFT_LOCK", getService<GiftServiceApi>().acceptAndSend(senders))
        .then(tellWhoIsNoFriend)
        .catchError(tellFailure);
    AnalyticsUtils::post("social-flow",
                         {{"CONTEXT", "gift"}, {"FLOW_DIRECTION", "received"}, {"ITEM_COUNT", senders.size()}});
}
}

// --- a gift

void GiftItem::describe(Fields<GiftItem>& f) {
    f("giftAmountLabel", &GiftItem::giftAmountLabel), f("userNameField", &GiftItem::userNameField);
    f("profileImage", &GiftItem::profileImage);
    f.method("onAcceptAndSend", &GiftItem::onAcceptAndSend);
}
void GiftItem::show(const GiftEntry& gift) {
    giftAmountLabel->setText(std::to_string(gift.coins) + coinSign, Marks::Read);
    showPlayer(*profileImage, userNameField, gift.senderUserId, longestSender);
}
void GiftItem::onAcceptAndSend() { accept({value().senderUserId}); }

// --- the page

void GiftingScreenController::describe(Fields<GiftingScreenController>& f) {
    using G = GiftingScreenController;
    f.inherit<UIView>();
    f("connectedContainer", &G::connectedContainer), f("notConnectedContainer", &G::notConnectedContainer);
    f("noGiftsContainer", &G::noGiftsContainer), f("rewardSummaryLabel", &G::rewardSummaryLabel);
    f("acceptAndSendAll", &G::acceptAndSendAll), f("gifts", &G::gifts);
    f.method("onAcceptAndSendAll", &G::onAcceptAndSendAll), f.method("onSendAndRequest", &G::onSendAndRequest);
}

void GiftingScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                        const ViewData& restoreState) {
    addLoadDependency(giftsAreKnown), addLoadDependency(friendsAreKnown);
    hear<UserGiftDataUpdatedEvent>(this, [this](const UserGiftDataUpdatedEvent& event) {
        giftUserData = event.giftUserData;
        giftsAreKnown.resolveIfPending();
        updateGifts();
    });
    hear<FriendDataUpdatedEvent>(this, [this](const FriendDataUpdatedEvent& event) {
        friendData = event.updatedFriendData;
        friendsAreKnown.resolveIfPending();
        updateGifts();
    });
    UIView::beginLoad(loadPromise, data, restoreState);
}

void GiftingScreenController::afterLoad() {
    UIView::afterLoad();
    LocManager::instance()->onLocalizationUpdated.subscribe(this, [this] { updateGifts(); });
    updateGifts();
}

void GiftingScreenController::updateGifts() {
    if (!giftUserData || !friendData) return;
    const Instant now = TimeUtil::now();
    std::vector<GiftEntry> waiting;
    std::optional<Instant> nextDue;
    int coins = 0;
    for (auto& gift : giftUserData->pendingGifts) {
        if (!friendData->isFriend(gift.senderUserId)) continue;
        if (gift.claimTime > now)
            nextDue = std::min(nextDue.value_or(gift.claimTime), gift.claimTime);
        else
            waiting.push_back(gift), coins += gift.coins;
    }
    gifts->showAll(waiting);
    rewardSummaryLabel->setText(waiting.empty() ? translate("social", "screen.gifts-empty")
                                                : translate("social", "screen.gifts-available",
                                                            {{"gifts", std::to_string(waiting.size())},
                                                             {"giftedCoins", std::to_string(coins)}}) +
                                                      coinSign,
                                Marks::Read);
    noGiftsContainer->setActive(waiting.empty());
    acceptAndSendAll->setInteractable(!waiting.empty());
    connectedContainer->setActive(!friendData->friends.empty());
    notConnectedContainer->setActive(friendData->friends.empty());
    nextOne.kill();
    if (nextDue) nextOne = callLater(this, *nextDue - now + 1s, [this] { updateGifts(); }).onRealTime();
}

// Asks for all gifts, even those that are not due yet: the server leaves these where they are.
void GiftingScreenController::onAcceptAndSendAll() {
    std::vector<std::string> senders;
    for (auto& gift : giftUserData->pendingGifts)
        if (friendData->isFriend(gift.senderUserId)) senders.push_back(gift.senderUserId);
    accept(senders);
}

void GiftingScreenController::onSendAndRequest() { openWindow(friendSelectorModal); }

}
