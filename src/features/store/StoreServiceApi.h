#pragma once
#include "core/events/EventHub.h"
#include "models/StoreItemDefn.h"
#include "net/commands/ClientCommand.h"

namespace Game {

namespace StoreItemType {
inline constexpr const char *PREMIUM_PACK = "premiumPack", *VIRTUAL_PACK = "virtualPack", *BALL_PACK = "ballPack",
                            *CLUB_PACK = "clubPack", *DAILY_CLUB = "dailyClub", *SPECIAL_OFFER = "specialOffer",
                            *LUCKY_SHOT = "luckyShots", *MINI_GOLF = "miniGolf", *REWARD_SEASON = "rewardSeason",
                            *PIN_PACK = "pinPack", *MASTERY_PIN_PACK = "masteryPinPack",
                            *SPECIAL_PIN_PACK = "specialPinPack";
}

using StoreItem = std::shared_ptr<StoreItemDefn>;
using StoreItems = std::vector<StoreItem>;

// When an offer comes that lies on the shelf already; none for what can be bought now.
inline std::optional<Instant> comesAt(const StoreItemDefn& item) {
    return item.metadata ? readInstant(item.metadata->forceShow) : std::nullopt;
}

// Course pins can have a price for each tier. Those of another tier than the player's own are not for them.
bool isForOtherTier(const StoreItemDefn& pins, CourseMasteryTier own);

// What the store offers has changed. A new subscriber gets the present list. One purchase can send
// up to three of these.
struct StoreUserItemsUpdatedEvent : EventHubEvent {
    StoreItems storeItems;  // the service's own items: changes that a screen makes to them are seen by everybody
};

// Why a purchase did not happen. Nothing was paid then. The cause holds the server's own error code.
struct StoreException : std::runtime_error {
    enum class ErrorCode {
        INVALID_ITEM,             // is not sold any more, or not at this price
        UNABLE_TO_FULFILL,        // the player cannot pay, or has bought it as often as allowed
        PURCHASES_NOT_AVAILABLE,  // anything else
    };
    explicit StoreException(ErrorCode errorCode, Failure cause = {})
        : runtime_error(std::string(enumText(errorCode))), errorCode(errorCode), cause(std::move(cause)) {}
    ErrorCode errorCode;
    Failure cause;
};

struct PurchaseItemCommand : ClientCommand {
    struct Params {
        std::string itemId, currency;  // StoreItemDefn::id; the name of the CurrencyType in small letters
        float price = 0;
        static void describe(auto& f) {
            f("itemId", &Params::itemId), f("currency", &Params::currency), f("price", &Params::price);
        }
    };
    struct Result {
        std::optional<RewardedItem> rewardedItem;
        StoreItems storeItems;  // the whole new list; empty if there is none
        std::string errorCode;  // empty if it was bought
        static void describe(auto& f) {
            f("rewardedItem", &Result::rewardedItem), f("storeItems", &Result::storeItems);
            f("errorCode", &Result::errorCode);
        }
    };
};

// What this player can buy, and the purchases. Items are found by `storeItemId`, but the server is sent an item's `id`.
class StoreServiceApi {
public:
    virtual ~StoreServiceApi() = default;
    virtual StoreItem getItemDefn(const std::string& storeItemId) const = 0;  // none if it can't be bought now
    // The types are those of StoreItemType.
    virtual StoreItems getItemsByStoreType(const std::string& storeItemType) const = 0;
    virtual const StoreItems& getStoreItems() const = 0;  // empty before the login
    virtual bool isBallCurrentlyPurchasable(const std::string& ballId) const = 0;
    virtual bool isBallInASpecialOffer(const std::string& ballId) const = 0;

    // `price` is the one that the player has seen. Rejected with a StoreException. When it resolves, the player already
    // owns what was bought.
    virtual Promise<PurchaseItemCommand::Result> purchaseItem(const std::string& itemId, CurrencyType currency,
                                                              float price) = 0;
    virtual Promise<PurchaseItemCommand::Result> purchaseItem(const StoreItemDefn& storeItemDefn, CurrencyType currency,
                                                              float price) = 0;

    virtual StoreItems getBallOptionItems(const std::string& ballId) const = 0;  // the packs of one ball

    // Hidden items that the store shows all the same, until the game ends.
    virtual void addForceShowHiddenListItem(const std::string& storeItemId) = 0;
    virtual const std::vector<std::string>& getForceShowHiddenListItems() const = 0;
    virtual void deleteForceShowHiddenItem(const std::string& storeItemId) = 0;
};
std::shared_ptr<StoreServiceApi> makeStoreService();

}
