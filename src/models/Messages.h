/*
 * Holds the news, rewards and offers that the game shows to a player, as records whose describe
 * lists name the fields exchanged with the server. Messages and offers are two separate families,
 * joined in MOTDMessageItem: its afterRead turns the contextual offer into an interstitial item.
 * Four further messages are constructed from reward grants and keep a shared pointer to their
 * grant. Texts are stored as they came; the localized methods translate them on each call.
 */
#pragma once
#include "models/RewardGrants.h"
#include "models/StoreItemDefn.h"

namespace Game {

// An offer that is shown between two screens. The player can buy it at once, or go to the store.
struct InterstitialItem {
    // MOTDMessageItem::afterRead gives this number to the offers it makes; a newly constructed
    // offer has version 0.
    static constexpr int supportedVersion = 1;
    std::string interstitialId, imageUrl, description;
    int order = 0, version = 0;
    virtual ~InterstitialItem() = default;
    bool hasImage() const { return !imageUrl.empty(); }
    std::string localizedDescription() const;
    std::string getLocalizedImageUrl(const std::string& language) const;  // puts the language in place of "{lang}"
    std::string localizedImageUrl() const;
    // Takes the English picture whatever language the player has chosen.
    std::string englishImageUrl() const { return getLocalizedImageUrl("en"); }
    static void describe(auto& f) {
        using I = InterstitialItem;
        f("interstitialId", &I::interstitialId), f("imageUrl", &I::imageUrl), f("order", &I::order),
            f("version", &I::version), f("description", &I::description);
    }
};
struct PurchaseableInterstitialItem : InterstitialItem {
    std::string storeItemId;
    // Stays unset in an offer that is made from a message of the day.
    std::optional<Instant> expirationTime;
    static void describe(auto& f) {
        // This describe hides the one of the base, so it must call it, or the inherited fields
        // would be left out. The other subtypes with their own list do the same.
        InterstitialItem::describe(f);
        f("storeItemId", &PurchaseableInterstitialItem::storeItemId),
            f("expirationTime", &PurchaseableInterstitialItem::expirationTime);
    }
};
// Adds no data: the type alone says that the item is bought at once. A message of the day selects
// it with the coType "BuyNowInterstitialItem".
struct BuyNowInterstitialItem : PurchaseableInterstitialItem {};
struct GotoStoreInterstitialItem : PurchaseableInterstitialItem {
    // Not part of the inherited describe list; for a message of the day, afterRead copies it from
    // modalButtonText.
    std::string buttonText;
    std::string localizedButtonText() const;
};

// An entry of the news and messages.
struct MessageItem {
    // The texts are not spelled like the constants, as "Tour Select" for channel_tourSelect shows,
    // so compare with the constants and do not derive one from the other.
    static constexpr std::string_view channel_iOS = "iOS", channel_android = "Android", channel_battle = "Battle",
                                      channel_mainMenu = "Main Menu", channel_tourSelect = "Tour Select",
                                      channel_bootFlow = "Boot Flow", channel_tournament_hub = "Tournament Hub",
                                      channel_tournament_hub_vip = "Tournament Hub VIP";
    std::string id, name, iconURL, header, description, body, imageURL, webViewURL, modalButtonText;
    GameLink link;
    std::optional<Instant> purgeTime;
    Instant startDate{};
    bool showPurgeTime = false, unlimitedViews = false, disableSound = false;
    std::vector<std::string> channels, users;
    int order = 0, updateVersion = 0;

    virtual ~MessageItem() = default;
    std::string localizedHeader() const;
    std::string localizedDescription() const;
    std::string localizedBody() const;
    std::string localizedModalButtonText() const;
    // False only if the message has both a body and a link. A body without a link, a link without
    // a body, and neither of them all give true.
    bool supportsModal() const { return body.empty() || link.empty(); }
    // A message with a new revision counts as a new message.
    friend bool operator==(const MessageItem& a, const MessageItem& b) {
        // Nothing else is compared, not even the concrete type: with id "a", versions 0 and 1
        // differ, but a news message and an alert with the same id and version are equal.
        return a.id == b.id && a.updateVersion == b.updateVersion;
    }
    static void describe(auto& f) {
        using M = MessageItem;
        f("id", &M::id), f("name", &M::name), f("purgeTime", &M::purgeTime), f("startDate", &M::startDate),
            f("showPurgeTime", &M::showPurgeTime), f("channels", &M::channels), f("unlimitedViews", &M::unlimitedViews),
            f("users", &M::users), f("iconURL", &M::iconURL), f("header", &M::header),
            f("description", &M::description), f("body", &M::body), f("imageURL", &M::imageURL),
            f("webViewURL", &M::webViewURL), f("disableSound", &M::disableSound), f("link", &M::link),
            f("modalButtonText", &M::modalButtonText), f("order", &M::order), f("updateVersion", &M::updateVersion);
    }
};
struct MOTDMessageItem : MessageItem {  // the message of the day
    // The short form of an offer as the server sends it. The field coType holds the name of the
    // interstitial type to make.
    struct ContextualOffer {
        std::string coType, eligibilityRules;
        OfferName storeItemId;
        // Not in the describe list: afterRead makes it, and it is null before that or if coType is
        // not one of the two known names.
        std::shared_ptr<PurchaseableInterstitialItem> interstitialItem;
        static void describe(auto& f) {
            f("coType", &ContextualOffer::coType), f("eligibilityRules", &ContextualOffer::eligibilityRules),
                f("storeItemId", &ContextualOffer::storeItemId);
        }
    };
    int cooldownInMin = 0;
    bool mustSee = false;
    std::optional<ContextualOffer> contextualOffer;
    // Call it after all fields are read, since it copies the id, picture, order and texts into the
    // offer. Later changes to the message do not reach that copy. Without a contextual offer it
    // does nothing.
    void afterRead();
    static void describe(auto& f) {
        using M = MOTDMessageItem;
        MessageItem::describe(f);
        f("cooldownInMin", &M::cooldownInMin), f("mustSee", &M::mustSee), f("contextualOffer", &M::contextualOffer);
    }
};
// Alerts and news have the plain message's fields; only their type tells them apart.
struct AlertMessageItem : MessageItem {};
struct NewsMessageItem : MessageItem {};
struct RewardMessageItem : MessageItem {
    enum class RewardType { coins, premium, mysteryBag };
    RewardName rewardId;
    // Starts as coins, the first of the enumerators.
    RewardType rewardType{};
    static void describe(auto& f) {
        MessageItem::describe(f), f("rewardId", &RewardMessageItem::rewardId),
            f("rewardType", &RewardMessageItem::rewardType);
    }
};
struct EventMessageItem : MessageItem {
    std::string toasterImage;
    EventName linkedId;
    static void describe(auto& f) {
        MessageItem::describe(f), f("toasterImage", &EventMessageItem::toasterImage),
            f("linkedId", &EventMessageItem::linkedId);
    }
};

// A declaration is enough here, because the constructors take a reference. Messages.cpp includes
// the full definition.
struct GlobalGameData;

// A message that the client makes from a grant that waits to be claimed. It is shown and collected like other messages.
// `gameData` is needed for the icon.
struct AdminRewardMessageItem : MessageItem {
    // As with the other three, the grant must not be null, and a grant without a time makes the
    // constructor throw std::invalid_argument. The texts are translated at this moment and stored.
    AdminRewardMessageItem(std::shared_ptr<AdminRewardGrant> grant, const GlobalGameData& gameData);
    std::shared_ptr<AdminRewardGrant> adminRewardGrant;
};
struct SentReferralRewardMessageItem : MessageItem {
    SentReferralRewardMessageItem(std::shared_ptr<SentReferralRewardGrant> grant, const GlobalGameData& gameData);
    std::shared_ptr<SentReferralRewardGrant> sentReferralRewardGrant;
    // Copied from the friend configuration while constructing, so later game data does not change
    // it.
    BagType friendInviteRewardBagType{};
};
// The body depends on the placement in the grant: one text for a won match, another for the rest.
struct VipRewardMessageItem : MessageItem {
    VipRewardMessageItem(std::shared_ptr<VipRewardGrant> grant, const GlobalGameData& gameData);
    std::shared_ptr<VipRewardGrant> vipRewardGrant;
};
struct AcceptedReferralRewardMessageItem : MessageItem {
    AcceptedReferralRewardMessageItem(std::shared_ptr<AcceptedReferralRewardGrant> grant,
                                      const GlobalGameData& gameData);
    std::shared_ptr<AcceptedReferralRewardGrant> acceptedReferralRewardGrant;
};

// A message to a single player.
struct UserMessageItem {
    // Has no base in common with MessageItem: no channels, revision or localized methods, and no
    // place in a list of those messages.
    std::string id, name, iconURL, header, description;
    Instant timestamp{};
    bool isPlainText = false;
    static void describe(auto& f) {
        using M = UserMessageItem;
        f("id", &M::id), f("name", &M::name), f("timestamp", &M::timestamp), f("iconURL", &M::iconURL),
            f("header", &M::header), f("description", &M::description), f("isPlainText", &M::isPlainText);
    }
};

struct BannerConfig {
    struct BannerData {
        std::string imageUrl, linkUrl;
        static void describe(auto& f) { f("imageUrl", &BannerData::imageUrl), f("linkUrl", &BannerData::linkUrl); }
    };
    // Picture and link for each division, found by the division's number.
    Map<int, BannerData> divisions;
    static void describe(auto& f) { f("divisions", &BannerConfig::divisions); }
};

}
