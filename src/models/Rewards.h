/*
 * Defines the plain records for rewards: packs of cards, bags, the reward as promised, the reward
 * as received, and the preview of an event by rank. RewardItem, RewardedItem and RewardInstance
 * share their amounts through the base RewardAmounts and add what is particular to them. Promised
 * rewards name packs by id, while received ones hold the cards themselves with their counts. Small
 * records describe their members in a template right here, and the larger ones leave it to the
 * source file, which includes the full definition of Fields. Numbers start at zero, and
 * std::optional marks parts that may be absent.
 */
#pragma once
#include "engine/describe/Json.h"
#include "models/Currencies.h"
#include "models/GameDataVocabulary.h"

// The records of rewards, whether promised, previewed or claimed.
namespace Game {

// A number of cards for one club. BallCardPack and PinCardPack have the same shape but their own
// name types, so that the kinds cannot be mixed up.
struct ClubCardPack {
    ClubName club;
    std::int64_t count = 0;
    // As a template, this body is compiled only where it is used, with the type of f known by
    // then.
    static void describe(auto& f) { f("club", &ClubCardPack::club), f("count", &ClubCardPack::count); }
};
struct BallCardPack {
    BallName ball;
    std::int64_t count = 0;
    static void describe(auto& f) { f("ball", &BallCardPack::ball), f("count", &BallCardPack::count); }
};
struct PinCardPack {
    PinName pin;
    std::int64_t count = 0;
    static void describe(auto& f) { f("pin", &PinCardPack::pin), f("count", &PinCardPack::count); }
};

// Raises one value of a reward, by an amount or by a percentage.
struct RewardBoost {
    // The first enumerator is also the default of a RewardBoost, so a boost without a type is Flat
    // and applies to SeasonPoints. Reordering either enum changes these defaults.
    enum class IncreaseType { Flat, Percentage };
    enum class RewardTypes { SeasonPoints, GuildPoints, Trophies, Virtual };
    int amount = 0;
    IncreaseType increaseType{};
    RewardTypes rewardType{};
    static void describe(auto& f) {
        f("amount", &RewardBoost::amount), f("increaseType", &RewardBoost::increaseType),
            f("rewardType", &RewardBoost::rewardType);
    }
};

// A reward as it is defined or promised.
struct RewardItem : RewardAmounts {
    // The bounds of an amount that is not fixed. Nothing here checks that min is at most max.
    struct Range {
        int min = 0, max = 0;
        static void describe(auto& f) { f("min", &Range::min), f("max", &Range::max); }
    };
    struct BallInfo {
        PossibleBall ballId;
        // Empty if no quantity was given, which differs from a quantity of 0.
        std::optional<int> quantity;
        int percentChance = 0;
        static void describe(auto& f) {
            f("ballId", &BallInfo::ballId), f("quantity", &BallInfo::quantity),
                f("percentChance", &BallInfo::percentChance);
        }
    };
    struct BagImage {
        std::string image;
        std::optional<bool> disablePreviewImage;
        static void describe(auto& f) {
            f("image", &BagImage::image), f("disablePreviewImage", &BagImage::disablePreviewImage);
        }
    };
    struct MetaData {
        // A currency can have a range, an amount, both or neither. Check that the optional has a
        // value before reading it.
        std::optional<Range> virtualRange, premiumRange;
        std::optional<BallInfo> ballChance;
        std::optional<int> virtualAmount, premiumAmount;
        std::optional<BagImage> bagImage;
        std::optional<BagType> bagType;
        static void describe(Fields<MetaData>& f);
    };
    std::string id;
    // Each pack id counts as one reward in getNumberOfRewards, duplicates included. The entries of
    // unlocks are not counted.
    std::vector<std::string> clubPackIds, ballPackIds, pinPackIds, unlocks;
    // Any positive number of stage unlocks counts as a single reward, and ticketCapacity does not
    // count at all.
    int rewardSeasonStageUnlocks = 0, ticketCapacity = 0;
    std::optional<MetaData> metadata;

    int getNumberOfRewards() const;  // number of different rewards, for the layout of rows; without challenge tickets
    static void describe(Fields<RewardItem>& f);
};

// What the player has received from a claim.
struct RewardedItem : RewardAmounts {
    std::string id;
    std::vector<ClubCardPack> clubCardPacks;
    std::vector<BallCardPack> ballCardPacks;
    std::vector<PinCardPack> pinCardPacks;
    // Free-form values by name. Each entry raises getNumberOfRewards by one, so an attribute that
    // is no reward would still take a place in the count.
    Map<std::string, Json> attributes;

    // Unlike the count of RewardItem, this one leaves challenge tickets in and adds each
    // attribute.
    int getNumberOfRewards() const;
    static void describe(Fields<RewardedItem>& f);
};

// The reward of an achievement or a store item.
struct RewardInstance : RewardAmounts {
    struct Attributes {
        std::optional<BagType> bagType;
        static void describe(auto& f) { f("bagType", &Attributes::bagType); }
    };
    std::string id;
    int trophies = 0, practiceTickets = 0;
    std::vector<ClubCardPack> clubCardPacks;
    std::vector<BallCardPack> ballCardPacks;
    std::vector<PinCardPack> pinCardPacks;
    // Typed here, unlike the free-form map in RewardedItem, and able to carry only a bag type.
    std::optional<Attributes> attributes;
    static void describe(Fields<RewardInstance>& f);
};

struct BagReward {
    BagType bagType{};
    int tier = 0, numCueCards = 0;
    static void describe(auto& f) {
        f("bagType", &BagReward::bagType), f("tier", &BagReward::tier), f("numCueCards", &BagReward::numCueCards);
    }
};

// How many cards of each rarity are in a bag of a given type and tier.
struct MysteryBagDistribution {
    std::string id;
    BagType bagType{};
    int tier = 0, numCommon = 0, numRare = 0, numEpic = 0;
    static void describe(Fields<MysteryBagDistribution>& f);
};

// The rewards that an event may give, by final rank.
struct BagRewardPreview {
    struct Amount {
        std::string id;  // the id of a ball or a pin
        int amount = 0;
        static void describe(auto& f) { f("id", &Amount::id), f("amount", &Amount::amount); }
    };
    struct BallDefn {
        std::vector<Amount> balls;
        static void describe(auto& f) { f("balls", &BallDefn::balls); }
    };
    struct PinDefn {
        std::vector<Amount> pins;
        std::vector<std::string> pinPackIds;
        static void describe(auto& f) { f("pins", &PinDefn::pins), f("pinPackIds", &PinDefn::pinPackIds); }
    };
    struct RewardDefn {
        // clubMulti multiplies the cards of clubDefn, and 0 there means that no factor was given.
        int maxRank = 0, coins = 0, premium = 0, clubMulti = 0, masteryPins = 0;
        // Without it, the three card counts below are 0.
        std::optional<MysteryBagDistribution> clubDefn;
        std::optional<BallDefn> ballDefn;
        std::optional<PinDefn> pinDefn;
        Map<SpecialPin, int> specialPins;

        // The three getters differ only in the member pointer that they pass to cards, so the rule
        // for the factor is kept in one place.
        int getNumCommon() const { return cards(&MysteryBagDistribution::numCommon); }
        int getNumRare() const { return cards(&MysteryBagDistribution::numRare); }
        int getNumEpic() const { return cards(&MysteryBagDistribution::numEpic); }
        static void describe(Fields<RewardDefn>& f);

    private:
        // Reads the count that the member pointer selects and multiplies it by clubMulti, with 0
        // taken as 1. For numRare = 4 a clubMulti of 3 gives 12, and a clubMulti of 0 gives 4
        // instead of wiping the cards out.
        int cards(int MysteryBagDistribution::*kind) const {
            return clubDefn ? (*clubDefn).*kind * (clubMulti ? clubMulti : 1) : 0;
        }
    };
    std::int64_t id = 0;
    std::vector<RewardDefn> rewards;

    bool hasCoins() const;  // true if one of the rewards has coins
    static void describe(auto& f) { f("id", &BagRewardPreview::id), f("rewards", &BagRewardPreview::rewards); }
};

struct ProgressiveRewardTrack {
    std::string id, requirements;
    std::vector<RewardName> rewardIds;
    static void describe(Fields<ProgressiveRewardTrack>& f);
};

}
