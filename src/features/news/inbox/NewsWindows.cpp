/*
 * Drives two modal windows: one shows a news message in full, the other shows a gift and claims
 * it. Both take their message in beginLoad and reject the load without one, so the later steps
 * read it unchecked. The news window reports the message by id while it loads and posts its
 * analytics when it starts to unload. The gift window judges by the message's dynamic type which
 * picture to show and how to claim. Its claim is a callback handed to openBag, which goes either
 * to the reward service with a grant or to the messaging service with the message id.
 */
#include "features/news/inbox/NewsWindows.h"

#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "features/news/MessagingServiceApi.h"
#include "features/news/motd/ShownMessages.h"
#include "features/social/FriendLimits.h"
#include "features/store/RewardIds.h"
#include "net/services/BuildSettings.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<NewsModalController> newsModalClass("NewsModalController");
const ComponentClass<NewsRewardModalController> newsRewardModalClass("NewsRewardModalController");

const ViewExample newsExample(newsModal, [] {
    auto item = std::make_shared<NewsMessageItem>();
    item->id = "example", item->header = "How the wind counts", item->link = "bag";
    item->imageURL = World::current().part<BuildSettings>().contentUrl + "/images/news/wind.png";
    item->body =
        "High shots stay longer in the wind than low ones. Backspin keeps the ball from running on.\n\n"
        "A ball for windy days holds its line better, whatever the club.";
    // Handed over as a pointer to the base type, the one that beginLoad asks for.
    return ViewData(std::shared_ptr<MessageItem>(item));
});

// Goes with each opening from the gift window, whatever kind of gift is in it.
constexpr const char* lockKey = "CLAIM_SENT_REFERRAL_REWARD_LOCK";

const ViewExample newsRewardExample(newsRewardModal, [] {
    auto gift = std::make_shared<RewardMessageItem>();
    // The last part of the id, "silver", is what afterLoad cuts out to pick the picture of the
    // bag.
    gift->body = "A silver bag, for a month of golf.", gift->rewardId = "reward.clubPack.tier-1.silver";
    gift->rewardType = RewardMessageItem::RewardType::mysteryBag;
    return ViewData(NewsRewardModalController::LoadData{gift});
});

// What has been granted to this player alone. Other gifts are for everybody, and are claimed by the message.
struct GrantedGift {
    // Shared, so that the claim callback made in onButtonPress can hold the grant by itself.
    std::shared_ptr<const RewardGrant> grant;
    std::optional<BagType> bag;  // none: it is no bag
    const char* source;          // for analytics
};

// Both afterLoad and onButtonPress ask here, so the bag shown and the claim sent rest on the same
// reading of the message. An empty result means that the gift has no grant and must be claimed by
// message id.
std::optional<GrantedGift> grantedGiftOf(const MessageItem& item) {
    if (const auto* admin = dynamic_cast<const AdminRewardMessageItem*>(&item)) {
        const auto& metadata = admin->adminRewardGrant->rewardItem.metadata;
        // Without metadata the gift counts as no bag. It can still be claimed, and then opens as
        // BagType::special.
        return GrantedGift{admin->adminRewardGrant, metadata ? metadata->bagType : std::nullopt, "adminReward"};
    }
    if (const auto* sent = dynamic_cast<const SentReferralRewardMessageItem*>(&item))
        return GrantedGift{sent->sentReferralRewardGrant, sent->friendInviteRewardBagType, "sentReferralReward"};
    // The bag type comes from the friend settings at the time of the call, not from the message as
    // in the case above.
    if (const auto* accepted = dynamic_cast<const AcceptedReferralRewardMessageItem*>(&item))
        return GrantedGift{accepted->acceptedReferralRewardGrant, friendConfig().friendInviteRewardBagType,
                           "acceptedReferralReward"};
    if (const auto* vip = dynamic_cast<const VipRewardMessageItem*>(&item))
        return GrantedGift{vip->vipRewardGrant, getBagTypeFromRewardId(vip->vipRewardGrant->rewardId),
                           "vipMatchResultReward"};
    return std::nullopt;
}

// Claims a single grant and repacks the answer as a GrantRewardsResponse, the type that
// claimNewsRewardItem also yields, so that openBag can treat both ways of claiming alike.
Promise<GrantRewardsResponse> claim(const RewardGrant& grant) {
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants({grant.grantId}, grant.reason)
        .then([](const std::vector<ClaimedRewardGrant>& claimed) {
            // Only rewardedItems is filled in; the rest of the response keeps its defaults.
            GrantRewardsResponse given;
            for (auto& each : claimed) given.rewardedItems.push_back(each.rewardedItem);
            return given;
        });
}

}

void NewsModalController::describe(Fields<NewsModalController>& f) {
    using M = NewsModalController;
    f.inherit<UIScreen>();
    f("titleField", &M::titleField), f("bodyField", &M::bodyField), f("buttonTextField", &M::buttonTextField);
    f("buttonSceneNode", &M::buttonSceneNode), f("picture", &M::picture), f("messageImage", &M::messageImage);
    f.method("onButtonPress", &M::onButtonPress);
}

void NewsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                    const ViewData& restoreState) {
    messageItem = data.shared<MessageItem>();
    if (!messageItem) return loadPromise.reject(NonFatalException("There is nothing to read"));
    // Reported as a load dependency, registered before the base class begins its load. The wait
    // for the answer is bounded by longestWait.
    addLoadDependency(inTime(getService<MessagingServiceApi>().updateMessagingState({messageItem->id}), longestWait));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void NewsModalController::afterLoad() {
    UIScreen::afterLoad();
    // Start of the display time. A window loaded at 100 and closed at 112.5 reports 12.5 seconds.
    shownSince = world().time.real;
    titleField->setText(messageItem->localizedHeader());
    bodyField->setText(messageItem->localizedBody());
    // With no text of its own the message leaves the label as it was.
    if (!messageItem->modalButtonText.empty()) buttonTextField->setText(messageItem->localizedModalButtonText());
    // An empty link is not tested for here, because a press then simply closes the window.
    buttonSceneNode->setActive(!isSoldOut(messageItem->link, "no_button"));
    // Hidden until the image has arrived. It stays hidden when there is no URL, or when loading
    // ends without a sprite, so no empty frame is seen.
    picture->setActive(false);
    if (!messageItem->imageURL.empty())
        messageImage->setImageUrl(messageItem->imageURL)
            .then(this, [this] { picture->setActive(messageImage->image->sprite() != nullptr); })
            .ifPossible();
}

// Links may be written in small or capital letters: InAppLinks reads them alike.
void NewsModalController::onButtonPress() {
    // Set before the link is followed and not taken back if that fails, so a later close is still
    // reported as "Select".
    mainButtonPressed = true;
    if (messageItem->link.empty()) return dismiss();
    FlowManager::instance()
        ->loadHyperlink(messageItem->link)
        .then(this, [this] { dismiss(); })
        .catchError(tellFailure);  // then the window stays
}

void NewsModalController::beginUnload(const ViewPromise& unloadPromise) {
    // Posted as unloading begins: the display time ends here, and whether the button was pressed
    // is already known.
    sendInterstitialAnalyticsData();
    UIScreen::beginUnload(unloadPromise);
}

void NewsModalController::sendInterstitialAnalyticsData() const {
    const auto known = [](const std::string& text) { return text.empty() ? std::string("unknown") : text; };
    // The same event as for the messages of the day; MESSAGE_TIME tells the two apart. The header
    // is sent as "unknown" on purpose of the format only, whatever the message holds, and the slot
    // is -1 because this window has no carousel.
    AnalyticsUtils::post("message-of-the-day", {{"MESSAGE_TIME", "News Modal"},
                                                {"MESSAGE_HEADER", "unknown"},
                                                {"MESSAGE_ID", known(messageItem->id)},
                                                {"MESSAGE_BODY", known(messageItem->localizedBody())},
                                                {"ACTION", mainButtonPressed ? "Select" : "Dismiss"},
                                                {"image", known(messageItem->imageURL)},
                                                {"slot", -1},
                                                {"DISPLAY_TIME", toText(seconds(world().time.real - shownSince))}});
}

// --- a gift

void NewsRewardModalController::describe(Fields<NewsRewardModalController>& f) {
    using M = NewsRewardModalController;
    f.inherit<UIScreen>();
    f("titleField", &M::titleField), f("buttonTextField", &M::buttonTextField);
    f("rewardContainer", &M::rewardContainer), f("rewardImage", &M::rewardImage);
    f("bagContainer", &M::bagContainer), f("bagImage", &M::bagImage);
    f("coinsSprite", &M::coinsSprite), f("premiumSprite", &M::premiumSprite);
    f.method("onButtonPress", &M::onButtonPress);
}

void NewsRewardModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    const auto* given = data.as<LoadData>();
    // The wrapper and the message inside it can each be absent, and either case ends the load
    // before the base class starts it.
    if (!given || !given->messageItem) return loadPromise.reject(NonFatalException("There is no gift to show"));
    messageItem = given->messageItem;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void NewsRewardModalController::afterLoad() {
    using Type = RewardMessageItem::RewardType;
    UIScreen::afterLoad();
    titleField->setText(messageItem->localizedBody());
    buttonTextField->setText(messageItem->modalButtonText.empty() ? translate("common", "collect")
                                                                  : messageItem->localizedModalButtonText());
    // Off by default; showBag turns it on again, so this has to come before both calls below.
    bagContainer->setActive(false);
    const auto* gift = dynamic_cast<const RewardMessageItem*>(messageItem.get());
    bool isPremium = gift && gift->rewardType == Type::premium, isCoins = gift && gift->rewardType == Type::coins;
    if (const auto* admin = dynamic_cast<const AdminRewardMessageItem*>(messageItem.get())) {
        const auto& reward = admin->adminRewardGrant->rewardItem;
        // For an admin gift the amounts decide, and coins go before premium: 500 coins with 20
        // premium show the coins, 0 with 20 show premium, and 0 with 0 hide the container.
        isCoins = reward.virtualCoins >= 1, isPremium = !isCoins && reward.premium >= 1;
    }
    rewardContainer->setActive(isCoins || isPremium);
    if (isCoins || isPremium) rewardImage->setSpriteName(isCoins ? coinsSprite : premiumSprite);
    const auto granted = grantedGiftOf(*messageItem);
    if (granted && granted->bag) showBag(std::string(enumText(*granted->bag)));
    // Takes what follows the last dot: "reward.clubPack.tier-1.silver" gives "silver", and so the
    // picture "mysteryBag_silver". An id without a dot is used whole, since npos + 1 wraps to 0.
    if (gift && gift->rewardType == Type::mysteryBag) showBag(gift->rewardId.substr(gift->rewardId.rfind('.') + 1));
}

void NewsRewardModalController::showBag(const std::string& bag) {
    bagContainer->setActive(true);
    bagImage->setResourceImageDefaultOnFail("Images/bags/mysteryBag_" + bag);
}

// --- claiming it

void NewsRewardModalController::onButtonPress() {
    // The first press sets the flag and goes on; further presses stop here while the claim is
    // under way. Only a failed claim clears it, so one gift is not claimed twice by quick tapping.
    if (std::exchange(isClaimed, true)) return;
    if (const auto granted = grantedGiftOf(*messageItem))
        return openBag(granted->bag.value_or(BagType::special), "news-menu", granted->source,
                       [grant = granted->grant] { return claim(*grant); });
    const auto* gift = dynamic_cast<const RewardMessageItem*>(messageItem.get());
    const bool isBag = gift && gift->rewardType == RewardMessageItem::RewardType::mysteryBag;
    constexpr const char* place = "news";  // for analytics
    openBag(isBag ? getBagTypeFromRewardId(gift->rewardId) : BagType::special, place, place,
            [id = messageItem->id] { return getService<MessagingServiceApi>().claimNewsRewardItem(id); });
}

// Nothing is claimed here directly: the callback goes to BagOpening together with the data for the
// window of opened bags. The outcome comes back in three ways: opened, not opened, or failed. The
// first two close this window, and only a failure keeps it for another try.
void NewsRewardModalController::openBag(BagType type, const char* location, const char* source,
                                        const std::function<Promise<GrantRewardsResponse>()>& claim) {
    OpenMysteryRewardsLoadData window;
    window.mysteryBagType = type;
    window.locationOpened = location, window.rewardSource = source;
    opening.open(lockKey, std::move(window), claim)
        .then(this,
              [this](bool isOpen) {
                  dismiss();  // the gift may have ended while this window was open
                  // False is no failure but a gift that is no longer to be had, so the player gets
                  // an explanation and no second attempt.
                  if (!isOpen)
                      UIManager::instance()->openGenericPopup(translate("common", "sorry"),
                                                              translate("news", "gift-over"));
              })
        .catchError(this, [this](const Failure& failure) {
            isClaimed = false;  // the player may try again
            tellFailure(failure);
        });
}

}
