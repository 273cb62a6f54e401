#pragma once
#include "features/store/StoreServiceApi.h"
#include "features/store/server/Rewards.h"

namespace Game {

// Something in the store, and what its buyer gets.
struct Good {
    StoreItem item;
    std::vector<Reward> pays;
    std::string run{};  // of an item that is there for a while: purchases count for this time only
};

// Several goods together, for fewer gems than one by one.
struct SpecialOffer {
    enum class TagType { fresh, last };  // another colour for its tag
    std::vector<std::string> goods;      // by storeItemId; "tier-*" stands for the player's highest tour
    int saves = 0;                       // per cent of what they cost singly
    int priority = 0;                    // see StoreItemDefn
    std::string image;                   // on this server: "/images/offers/morning.png"
    Map<std::string, std::string> tag;   // by language: a few words on a small banner
    std::string tagLocKey;               // in place of them: a text of the file "store"
    std::optional<TagType> tagType;
    bool isForceShown = false;            // stays on the shelf between its times, and says when it comes again
    Map<std::string, std::string> title;  // by language; without it, the texts have one for the offer's name
    static void describe(Fields<SpecialOffer>& f);
};
// An offer for a single player, when there is a reason for it.
struct OwnOffer {
    std::string name;
    SpecialOffer offer;
    bool isForNewTour = false;  // the player has just unlocked a tour
    int daysAway = 0;           // or has come back after so many days
    Period lasts;
    static void describe(Fields<OwnOffer>& f);
};

// What is sold, as the files in content/store say. All prices are in gems, except those of gems and of the daily clubs.
class Goods {
public:
    explicit Goods(GameServer& server);  // without items that nobody could buy

    std::vector<Good> always(int tour) const;  // for a player whose highest tour is this one
    Good dailyCoins(int coins, int gems) const;
    // None of a club that is not sold.
    std::optional<Good> dailyClub(const std::string& clubId, int tour) const;
    std::vector<Good> seasonPass() const;  // alone, and with some ranks
    Good specialOffer(const std::string& name, const SpecialOffer& offer, int tour) const;
    // Throws what is wrong with it on any tour.
    void tryOffer(const std::string& name, const SpecialOffer& offer) const;
    const std::vector<OwnOffer>& ownOffers() const { return list.ownOffers; }

private:
    struct List {
        struct Bag {
            BagType type{};
            int gems = 0;
            static void describe(Fields<Bag>& f);
        };
        struct Balls {
            BallName ball;
            int quantity = 0, gems = 0;
            static void describe(Fields<Balls>& f);
        };
        struct Pack {
            int quantity = 0, price = 0;
            std::optional<CourseMasteryTier> tier;  // of course pins: only for players with pins of this one
            static void describe(Fields<Pack>& f);
        };
        struct DailyClub {
            CardType rarity{};
            int coins = 0;   // a card on the first tour; twice as much on each further one
            int perDay = 0;  // cards of all clubs of this rarity
            static void describe(Fields<DailyClub>& f);
        };
        struct Pass {
            std::string name;
            RewardName rewardId;  // what comes with it; empty for nothing
            int gems = 0;
            static void describe(Fields<Pass>& f);
        };
        std::vector<Bag> bags, pinBags;
        std::vector<Balls> balls;
        std::vector<Pack> gems, coins, masteryPins, practicePins, luckyShots, luckyPutts;
        std::vector<DailyClub> dailyClubs;
        std::vector<Pass> seasonPass;
        std::vector<OwnOffer> ownOffers;
        static void describe(Fields<List>& f);
    };

    Goods(GameServer& server, List list) : server(server), list(std::move(list)) {}
    Good bagOf(const char* type, const List::Bag& bag, int tour) const;
    template <class Item>
    void keepUseful(const char* name, std::vector<Item> List::*items);

    GameServer& server;
    List list;
};

}
