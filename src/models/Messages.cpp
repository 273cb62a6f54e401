/*
 * Gives messages and offers their texts in the player's language, and builds two things on this
 * side: the offer inside a message of the day, and the messages for grants that wait to be
 * claimed. The offer is made in afterRead, once the message's own fields are filled. A grant
 * message first stores its grant, then lets fillFromGrant set the fields common to all four kinds,
 * and last sets its own texts.
 */
#include "models/Messages.h"

#include "core/text/Translation.h"
#include "engine/describe/Fields.h"
#include "models/GlobalGameData.h"

namespace Game {

// The messages made from grants are not in this list, as the client constructs them itself.
static const SubtypesOf<MessageItem, MOTDMessageItem, AlertMessageItem, NewsMessageItem, RewardMessageItem,
                        EventMessageItem>
    messages;
static const SubtypesOf<InterstitialItem, BuyNowInterstitialItem, GotoStoreInterstitialItem> interstitials;

std::string InterstitialItem::localizedDescription() const { return localizedText(description); }
std::string InterstitialItem::getLocalizedImageUrl(const std::string& language) const {
    constexpr std::string_view placeholder = "{lang}";
    std::string url = imageUrl;
    // Continues behind the inserted language, so inserted text is not searched again. With "en",
    // "a/{lang}/b_{lang}.png" is changed at 2, searched on from 4, and ends as "a/en/b_en.png". An
    // address without the placeholder comes back unchanged.
    for (std::size_t at = 0; (at = url.find(placeholder, at)) != url.npos; at += language.size())
        url.replace(at, placeholder.size(), language);
    return url;
}
std::string InterstitialItem::localizedImageUrl() const {
    return getLocalizedImageUrl(World::current().part<Translation>().language);
}
std::string GotoStoreInterstitialItem::localizedButtonText() const { return localizedText(buttonText); }

std::string MessageItem::localizedHeader() const { return localizedText(header); }
std::string MessageItem::localizedDescription() const { return localizedText(description); }
std::string MessageItem::localizedBody() const { return localizedText(body); }
std::string MessageItem::localizedModalButtonText() const { return localizedText(modalButtonText); }

void MOTDMessageItem::afterRead() {
    if (!contextualOffer) return;
    std::shared_ptr<PurchaseableInterstitialItem> offer;
    if (contextualOffer->coType == "BuyNowInterstitialItem") offer = std::make_shared<BuyNowInterstitialItem>();
    if (contextualOffer->coType == "GotoStoreInterstitialItem") {
        auto store = std::make_shared<GotoStoreInterstitialItem>();
        // Copied untranslated; localizedButtonText translates it when it is shown.
        store->buttonText = modalButtonText;
        offer = store;
    }
    // For any other coType this stores null, which also drops an offer from an earlier call.
    contextualOffer->interstitialItem = offer;
    if (!offer) return;
    // The offer is made here and not read, so it would otherwise keep version 0.
    offer->version = InterstitialItem::supportedVersion;
    offer->interstitialId = id;
    offer->storeItemId = contextualOffer->storeItemId;
    offer->imageUrl = imageURL;
    offer->order = order;
    offer->description = description;
}

static void fillFromGrant(MessageItem& item, const RewardGrant& grant, const GlobalGameData& gameData) {
    // The start date is taken from the grant time, so a grant without one cannot become a message.
    // The exception leaves the constructor, and no message exists.
    if (!grant.grantTime) throw std::invalid_argument("a reward message needs the time of its grant");
    item.id = std::to_string(grant.grantId);
    item.startDate = *grant.grantTime;
    item.modalButtonText = translate("common", "collect");
    item.iconURL = gameData.getSetting("adminRewardIconUrl").value_or("");
}

AdminRewardMessageItem::AdminRewardMessageItem(std::shared_ptr<AdminRewardGrant> grant, const GlobalGameData& gameData)
    : adminRewardGrant(std::move(grant)) {
    // Uses the member, because the parameter is empty after the move. The grant must not be null.
    fillFromGrant(*this, *adminRewardGrant, gameData);
    header = translate("news", "adminGrant-header");
    description = translate("news", "adminGrant-desc");
    body = adminRewardGrant->messageBody;
}

SentReferralRewardMessageItem::SentReferralRewardMessageItem(std::shared_ptr<SentReferralRewardGrant> grant,
                                                             const GlobalGameData& gameData)
    : sentReferralRewardGrant(std::move(grant)) {
    fillFromGrant(*this, *sentReferralRewardGrant, gameData);
    header = translate("friends", "reward-header");
    description = translate("common", "retrieving");
    body = translate("friends", "reward-body");
    // Without a friend configuration the bag type keeps its zero value.
    if (gameData.friendConfig) friendInviteRewardBagType = gameData.friendConfig->friendInviteRewardBagType;
}

VipRewardMessageItem::VipRewardMessageItem(std::shared_ptr<VipRewardGrant> grant, const GlobalGameData& gameData)
    : vipRewardGrant(std::move(grant)) {
    fillFromGrant(*this, *vipRewardGrant, gameData);
    // Any placement other than WON gets the text for a lost match.
    bool isWon = vipRewardGrant->placementType == h2HRewardsDefn::PlacementType::WON;
    header = translate("rewards", "vip.match-header");
    description = translate("rewards", "vip.match-description");
    body = translate("rewards", isWon ? "vip.match-won-body" : "vip.match-lost-body");
}

AcceptedReferralRewardMessageItem::AcceptedReferralRewardMessageItem(std::shared_ptr<AcceptedReferralRewardGrant> grant,
                                                                     const GlobalGameData& gameData)
    : acceptedReferralRewardGrant(std::move(grant)) {
    fillFromGrant(*this, *acceptedReferralRewardGrant, gameData);
    header = translate("friends", "reward-header");
    description = translate("friends", "reward-accepted-description");
    body = translate("friends", "reward-accepted-body");
}

}
