/*
 * Holds the game data of clubs and balls as plain values with a few questions about them. A club
 * has one item for each level, and weak links lead from it to other levels of the same club. A
 * ball has a single item, whose numbers are multipliers and additions.
 */
#pragma once
#include "models/GameDataVocabulary.h"
#include "models/PhysicsTuningData.h"

namespace Game {

// One level of a golf club.
struct ClubProgressionItem {
    struct MetaData {
        int orderId = 0, foundInTour = 0;
        std::string name;
        static void describe(Fields<MetaData>& f);
    };
    ClubName clubId;
    ClubType clubType{};
    CardType cardType{};
    int level = 0, instances = 0, cost = 0, carryDistance = 0, minCarry = 0, maxCarry = 0, accuracy = 0, topSpin = 0,
        backSpin = 0, curl = 0;
    bool hidden = false;
    float initialSpeed = 0, minSpeed = 0, maxSpeed = 0, ballGuide = 0, needleSpeed = 0;
    MetaData metadata;
    // These are weak so that linked levels do not keep each other alive; the highest level could
    // otherwise even own itself. Lock them and test the result before use.
    std::weak_ptr<ClubProgressionItem> nextLevelClubProgressionItem;  // of the same club; none for the highest level
    std::weak_ptr<ClubProgressionItem> highestLevelClubProgressionItem;

    // Returns a reference to a member in both cases, as `ClubName` is itself a `std::string`; it
    // is valid as long as the item.
    const std::string& getName() const { return metadata.name.empty() ? clubId : metadata.name; }
    std::string getClubTypeName() const;
    static void describe(Fields<ClubProgressionItem>& f);
};

struct BallProgressionItem {
    struct CategoryInfo {
        std::string ballId;  // a key in the text file "ballCategory"
        std::string localizedBallName() const;
        static void describe(auto& f) { f("ballId", &CategoryInfo::ballId); }
    };
    struct MetaData {
        int orderId = 0;
        std::string name, ballUrl;
        bool hidden = false;
        std::vector<CategoryInfo> categories;
        static void describe(Fields<MetaData>& f);
    };
    BallName ballId;
    CardType cardType{};
    RefillType refillType{};
    // Multipliers start at 1 and additions at 0, the values that change nothing.
    float powerMult = 1, accuracyDriftMult = 1, needleSpeed = 0, puttingSweetSpotAdditive = 0,
          swingSweetSpotAdditive = 0, swingNeedleSpeedAdditive = 0, puttNeedleSpeedAdditive = 0,
          overShootNeedleSpeedAdditive = 0;
    int minWindHeight = 0, windResistence = 0, bounceSideSpin = 0;
    Map<TerrainType, float> corMult;
    // Empty means that no date is given, which differs from a date at the clock's zero.
    std::optional<Instant> dateReleased;
    MetaData metadata;

    // Has no fallback to the id, unlike a club's name, so it can be empty.
    const std::string& getName() const { return metadata.name; }
    bool foundInBundles() const { return refillType == RefillType::temporary; }
    static void describe(Fields<BallProgressionItem>& f);
};

}
