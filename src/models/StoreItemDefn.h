#pragma once
#include "models/Rewards.h"

namespace Game {

// One offer of the store.
struct StoreItemDefn {
    enum class ItemType {
        Clubs,
        Balls,
        Virtual,
        Premium,
        Tickets,
        Bag,
        LuckyShots,
        LuckyPutts,
        RewardSeasonPoints,
        Pins,
        PinPack,
        MasteryPins,
        SpecialPins,
        H2HTickets,
        TournamentTickets,
        ChallengeTickets,
    };
    struct ItemInfo {
        ItemType itemType{};
        std::string ballId, pinId;
        int quantity = 0, tour = 0;
        BagType bagType{};
        SpecialPin specialPinType{};
        static void describe(Fields<ItemInfo>& f);
    };
    struct MetaData {
        std::vector<ItemInfo> items;
        std::string category, image, tagType, tagLocKey, tagValue, filter, forceShow, title, desc, ballId, bagImage,
            confirmImage, lockedMastery;
        int quantity = 0, tour = 0, badgeValue = 0, priority = 0;  // a special offer has a priority of 1 or more
        BagType bagType{};
        bool hidden = false;
        bool origHidden = false;  // the server's value; the store may hide or show the offer for a while
        static void describe(Fields<MetaData>& f);
    };

    std::string id, storeItemId, storeItemType, rewardId;
    std::vector<CurrencyPrice> costs;
    std::optional<MetaData> metadata;
    std::optional<RewardInstance> rewardInstance;
    std::optional<Instant> expirationDT;
    int purchaseLimit = 0;

    virtual ~StoreItemDefn() = default;
    bool isRealMoneyItem() const;
    // The id under which purchases of this offer are counted.
    virtual const std::string& getPurchaseLimitItemId() const { return storeItemId; }

    void afterRead() {
        if (metadata) metadata->origHidden = metadata->hidden;
    }
    static void describe(Fields<StoreItemDefn>& f);
};

struct DailyClubStoreItemDefn : StoreItemDefn {
    std::string clubId;
    CardType cardType{};
    const std::string& getPurchaseLimitItemId() const override { return clubId; }
    static void describe(Fields<DailyClubStoreItemDefn>& f);
};

}
