/*
 * Shows a gift from the news and claims it when the player presses the button. A gift is either a
 * reward message or a message made from a grant, and its type decides both the picture and the way
 * to claim it. afterLoad picks coins, premium or a bag to show. onButtonPress sends each kind
 * through openBag, which opens the bag window with a claim function. The result comes back to end,
 * which closes this window, or to failed, which frees the button for another try.
 */
#include "features/news/inbox/NewsRewardModalController.h"

#include "core/text/Translation.h"
#include "features/news/MessagingServiceApi.h"
#include "features/social/FriendLimits.h"
#include "features/store/RewardIds.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<NewsRewardModalController> newsRewardModalClass("NewsRewardModalController");

// One key for the gifts of each kind, since all of them are opened through openBag.
constexpr const char* lockKey = "CLAIM_SENT_REFERRAL_REWARD_LOCK";

const ViewExample newsRewardExample(newsRewardModal, [] {
    auto gift = std::make_shared<RewardMessageItem>();
    gift->body = "A silver bag, for a month of golf.", gift->rewardId = "reward.clubPack.tier-1.silver";
    gift->rewardType = RewardMessageItem::RewardType::mysteryBag;
    return ViewData(NewsRewardModalController::LoadData{gift});
});

// "reward.clubPack.tier-1.silver" becomes "silver". Without a dot rfind gives npos, and npos + 1
// wraps to 0, so the whole id comes back.
std::string behindLastDot(const std::string& id) { return id.substr(id.rfind('.') + 1); }

}

void NewsRewardModalController::describe(Fields<NewsRewardModalController>& f) {
    using M = NewsRewardModalController;
    f.inherit<UIScreen>();
    f("titleField", &M::titleField), f("buttonTextField", &M::buttonTextField);
    f("rewardContainer", &M::rewardContainer), f("rewardImage", &M::rewardImage);
    f("bagContainer", &M::bagContainer), f("bagImage", &M::bagImage);
    f("coinsSprite", &M::coinsSprite), f("premiumSprite", &M::premiumSprite);
    f.method("onButtonPress", &M::onButtonPress);
}

// Empty both when the grant has no metadata and when the metadata names no bag. The callers differ
// then: afterLoad shows no bag, onButtonPress falls back to a special one.
static std::optional<BagType> bagOf(const AdminRewardMessageItem& gift) {
    const auto& metadata = gift.adminRewardGrant->rewardItem.metadata;
    return metadata ? metadata->bagType : std::nullopt;
}

void NewsRewardModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    const auto* given = data.as<LoadData>();
    // Both the data and the item inside must be there, because afterLoad and onButtonPress use
    // messageItem without asking.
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
    // Off at first; showBag turns it on for the gifts that have a bag.
    bagContainer->setActive(false);
    const auto* gift = itemAs<RewardMessageItem>();
    bool isPremium = gift && gift->rewardType == Type::premium, isCoins = gift && gift->rewardType == Type::coins;
    if (const auto* admin = itemAs<AdminRewardMessageItem>()) {
        const auto& reward = admin->adminRewardGrant->rewardItem;
        // Coins go before premium, as there is one image for both: a grant of 500 coins and 20
        // premium shows the coins. A bag has its own container and can appear beside them.
        isCoins = reward.virtualCoins >= 1, isPremium = !isCoins && reward.premium >= 1;
        if (const auto bag = bagOf(*admin)) showBag(std::string(enumText(*bag)));
    }
    rewardContainer->setActive(isCoins || isPremium);
    if (isCoins || isPremium) rewardImage->setSpriteName(isCoins ? coinsSprite : premiumSprite);
    // The picture's name comes from the end of the reward id here, while the grants below take it
    // from the text of a bag type.
    if (gift && gift->rewardType == Type::mysteryBag) showBag(behindLastDot(gift->rewardId));
    if (const auto* sent = itemAs<SentReferralRewardMessageItem>())
        showBag(std::string(enumText(sent->friendInviteRewardBagType)));
    if (itemAs<AcceptedReferralRewardMessageItem>())
        showBag(std::string(enumText(friendConfig().friendInviteRewardBagType)));
    if (const auto* vip = itemAs<VipRewardMessageItem>())
        showBag(std::string(enumText(getBagTypeFromRewardId(vip->vipRewardGrant->rewardId))));
}

// The name becomes the end of the path: "silver" leads to "Images/bags/mysteryBag_silver".
void NewsRewardModalController::showBag(const std::string& bag) {
    bagContainer->setActive(true);
    (void)bagImage->setResourceImageDefaultOnFail("Images/bags/mysteryBag_" + bag);
}

// --- claiming it

void NewsRewardModalController::onButtonPress() {
    // Only the first press goes on, so a quick second tap cannot start another claim. failed sets
    // the flag back.
    if (std::exchange(isClaimed, true)) return;
    if (const auto* admin = itemAs<AdminRewardMessageItem>()) {
        openGrantedBag(bagOf(*admin).value_or(BagType::special), "adminReward", admin->adminRewardGrant->grantId,
                       GrantReason::adminGrant);
    } else if (const auto* sent = itemAs<SentReferralRewardMessageItem>()) {
        openGrantedBag(sent->friendInviteRewardBagType, "sentReferralReward", sent->sentReferralRewardGrant->grantId,
                       GrantReason::sentReferralBonus);
    } else if (const auto* accepted = itemAs<AcceptedReferralRewardMessageItem>()) {
        openGrantedBag(friendConfig().friendInviteRewardBagType, "acceptedReferralReward",
                       accepted->acceptedReferralRewardGrant->grantId, GrantReason::acceptedReferralBonus);
    } else if (const auto* vip = itemAs<VipRewardMessageItem>()) {
        openGrantedBag(getBagTypeFromRewardId(vip->vipRewardGrant->rewardId), "vipMatchResultReward",
                       vip->vipRewardGrant->grantId, GrantReason::vipMatchResult);
    } else {
        const auto* gift = itemAs<RewardMessageItem>();
        const bool isBag = gift && gift->rewardType == RewardMessageItem::RewardType::mysteryBag;
        constexpr const char* place = "news";  // for analytics
        // What is not a bag, such as coins, is opened as a special bag too. The id is copied into
        // the function, which therefore does not need this window when it runs.
        openBag(isBag ? getBagTypeFromRewardId(gift->rewardId) : BagType::special, place, place,
                [id = messageItem->id] { return getService<MessagingServiceApi>().claimNewsRewardItem(id); });
    }
}

// A gift may have ended while its window was open.
void NewsRewardModalController::end(Came came) {
    // The window closes in either case; the popup is added only when nothing came.
    dismiss();
    if (came == Came::Nothing)
        UIManager::instance()->openGenericPopup(translate("common", "sorry"), translate("news", "gift-over"));
}

// The player may try again.
void NewsRewardModalController::failed(const Failure& failure) {
    // Without this the button would stay dead after the first failure.
    isClaimed = false;
    tellFailure(failure);
}

void NewsRewardModalController::openGrantedBag(BagType type, const char* source, std::int64_t grantId,
                                               GrantReason reason) {
    // Claims a single grant by id and reason. The answer is a list of claimed grants, so their
    // items are moved into a GrantRewardsResponse, the form that openBag expects from each claim.
    openBag(type, "news-menu", source, [grantId, reason] {
        return getService<RewardServiceApi>()
            .claimGlobalRewardGrants({grantId}, reason)
            .then([](const std::vector<ClaimedRewardGrant>& claimed) {
                GrantRewardsResponse given;
                for (auto& grant : claimed) given.rewardedItems.push_back(grant.rewardedItem);
                return given;
            });
    });
}

void NewsRewardModalController::openBag(BagType type, const char* location, const char* source,
                                        const std::function<Promise<GrantRewardsResponse>()>& claim) {
    OpenMysteryRewardsLoadData window;
    window.mysteryBagType = type;
    window.locationOpened = location, window.rewardSource = source;
    // A false result is not a failure: it leads to end with Came::Nothing and closes the window,
    // while a failure leaves it open.
    opening.open(lockKey, std::move(window), claim)
        .then(this, [this](bool isOpen) { end(isOpen ? Came::Gift : Came::Nothing); })
        .catchError(this, [this](const Failure& failure) { failed(failure); });
}

}
