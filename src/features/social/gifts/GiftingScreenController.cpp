/*
 * Shows the gifts waiting for the player and lets them accept one or all, sending one back in the
 * same request. Gift and friend events each store their data and call updateGifts, which does
 * nothing until both are there and otherwise redraws the whole page from them. A timer calls the
 * same method when the next gift falls due, and a change of language calls it too. Both ways of
 * accepting end in one helper, which locks input and reports senders who are no longer friends.
 */
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/social/FriendEvents.h"
#include "features/social/GiftServiceApi.h"
#include "features/social/ProfilePicController.h"
#include "features/social/gifts/FriendSelectorController.h"
#include "ui/lists/ListViewController.h"
#include "ui/localization/LocManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIView.h"

namespace Game {

namespace {

constexpr int longestSender = 14;
// This is markup, so the labels that end in it are set with Marks::Read.
const std::string coinSign = " <sprite name=\"coins\">";

// Takes sender ids, not gifts: a single row passes a list of one, the button for all passes many.
void accept(const std::vector<std::string>& senders) {
    lockedWhile("SEND_GIFT_LOCK", getService<GiftServiceApi>().acceptAndSend(senders))
        .then(tellWhoIsNoFriend)
        .catchError(tellFailure);
    // Does not wait for the answer, so the count is of senders asked for, whatever the result.
    AnalyticsUtils::post("social-flow",
                         {{"CONTEXT", "gift"}, {"FLOW_DIRECTION", "received"}, {"ITEM_COUNT", senders.size()}});
}

// A gift that waits: from whom, and how many coins.
class GiftItem : public ListRow<GiftEntry> {
public:
    void onAcceptAndSend() { accept({value().senderUserId}); }

    static void describe(Fields<GiftItem>& f) {
        f("giftAmountLabel", &GiftItem::giftAmountLabel), f("userNameField", &GiftItem::userNameField);
        f("profileImage", &GiftItem::profileImage);
        f.method("onAcceptAndSend", &GiftItem::onAcceptAndSend);
    }

private:
    void show(const GiftEntry& gift) override {
        giftAmountLabel->setText(std::to_string(gift.coins) + coinSign, Marks::Read);
        showPlayer(*profileImage, userNameField, gift.senderUserId, longestSender);
    }

    Ref<Label> giftAmountLabel, userNameField;
    Ref<ProfilePicController> profileImage;
};
const ComponentClass<GiftItem> giftItemClass("GiftItem");
using GiftList = ListOf<GiftItem>;
const ComponentClass<GiftList> giftListClass("GiftList");

// The page with the gifts on the friends' screen. It opens when the server has sent the gifts and the friends, and
// follows their changes.
class GiftingScreenController : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // The page must not open before both events have come, because onAcceptAndSendAll reads
        // both pointers without checking them.
        addLoadDependency(giftsAreKnown), addLoadDependency(friendsAreKnown);
        hear<UserGiftDataUpdatedEvent>(this, [this](const UserGiftDataUpdatedEvent& event) {
            giftUserData = event.giftUserData;
            // Later events find the promise already settled and merely refresh the page.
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

    void afterLoad() override {
        UIView::afterLoad();
        // The summary is translated when it is built, so it has to be built again when the
        // language changes.
        LocManager::instance()->onLocalizationUpdated.subscribe(this, [this] { updateGifts(); });
        updateGifts();
    }

    // Asks for all gifts, even those that are not due yet: the server leaves these where they are.
    void onAcceptAndSendAll() {
        std::vector<std::string> senders;
        // A pending gift whose sender is no longer a friend is left out here, just as it is in the
        // list.
        for (auto& gift : giftUserData->pendingGifts)
            if (friendData->isFriend(gift.senderUserId)) senders.push_back(gift.senderUserId);
        accept(senders);
    }

    void onSendAndRequest() { openWindow(friendSelectorModal); }

    static void describe(Fields<GiftingScreenController>& f) {
        using G = GiftingScreenController;
        f.inherit<UIView>();
        f("connectedContainer", &G::connectedContainer), f("notConnectedContainer", &G::notConnectedContainer);
        f("noGiftsContainer", &G::noGiftsContainer);
        f("summary", &G::summary), f("rewardSummaryLabel", &G::rewardSummaryLabel);
        f("acceptAndSendAll", &G::acceptAndSendAll), f("gifts", &G::gifts);
        f.method("onAcceptAndSendAll", &G::onAcceptAndSendAll), f.method("onSendAndRequest", &G::onSendAndRequest);
    }

private:
    void updateGifts() {
        // The two events can arrive in either order; the first one ends here and the second draws
        // the page.
        if (!giftUserData || !friendData) return;
        // The time is read once, so that each gift is judged, and the timer set, against the same
        // moment.
        const Instant now = TimeUtil::now();
        std::vector<GiftEntry> waiting;
        std::optional<Instant> nextDue;
        int coins = 0;
        // Sorts the friends' gifts into due and not yet due. With now at 100 s and gifts due at
        // 90, 130 and 160 s, the first is listed and its coins are added, and nextDue ends as 130
        // s.
        for (auto& gift : giftUserData->pendingGifts) {
            if (!friendData->isFriend(gift.senderUserId)) continue;
            // A gift due exactly now counts as waiting. For the first later gift value_or supplies
            // its own time, so the minimum needs no special start.
            if (gift.claimTime > now)
                nextDue = std::min(nextDue.value_or(gift.claimTime), gift.claimTime);
            else
                waiting.push_back(gift), coins += gift.coins;
        }
        gifts->showAll(waiting);
        summary->setActive(!waiting.empty());
        rewardSummaryLabel->setText(
            translate("social", "screen.gifts-available",
                      {{"gifts", std::to_string(waiting.size())}, {"giftedCoins", std::to_string(coins)}}) +
                coinSign,
            Marks::Read);
        noGiftsContainer->setActive(waiting.empty());
        acceptAndSendAll->setInteractable(!waiting.empty());
        // These two depend on having friends, not on gifts: a player with friends and no gifts
        // sees the connected part together with the note that there are none.
        connectedContainer->setActive(!friendData->friends.empty());
        notConnectedContainer->setActive(friendData->friends.empty());
        // Each update replaces the timer, so repeated events do not pile up several. If no gift
        // lies ahead, none is started.
        nextOne.kill();
        // The extra second puts the next look safely past the due time: for a gift due in 30 s it
        // comes after 31 s.
        if (nextDue) nextOne = callLater(this, *nextDue - now + 1s, [this] { updateGifts(); }).onRealTime();
    }

    std::shared_ptr<const GiftUserData> giftUserData;
    std::shared_ptr<const FriendData> friendData;
    Promise<> giftsAreKnown{"gifts"}, friendsAreKnown{"friends"};
    Tween nextOne;  // runs until the next gift is due

    Ref<Node> connectedContainer, notConnectedContainer, noGiftsContainer, summary;
    Ref<Label> rewardSummaryLabel;
    Ref<Button> acceptAndSendAll;
    Ref<GiftList> gifts;
};
const ComponentClass<GiftingScreenController> giftingScreenClass("GiftingScreenController");

}

}
