#pragma once
#include <map>

#include "models/Inventory.h"
#include "physics/ball/Ball.h"
#include "physics/shots/ShotContext.h"

namespace Game {

class GolferBase;

// A club in the bag: the values that a shot needs, and the player's own club that they come from. Both are missing for
// a club type that the player has not put in the bag.
struct Club {
    ClubType clubType{};
    std::shared_ptr<ClubParameters> clubPhysicsParams;
    std::shared_ptr<InventoryClub> inventoryClub;

    const ClubProgressionItem* config() const { return inventoryClub ? inventoryClub->config.get() : nullptr; }
    // Compares by type, then by how the club launches. Below 0 when this one comes first; 1 when there is no other.
    int CompareTo(const Club* other) const;
    friend bool operator<(const Club& a, const Club& b) { return a.CompareTo(&b) < 0; }
    bool Equals(const Club& other) const {
        return clubType == other.clubType && clubPhysicsParams == other.clubPhysicsParams;
    }
    std::string ToString() const;
};

class ClubBag : public Component {
public:
    std::string id;
    std::vector<std::shared_ptr<Club>> clubs;

    static bool IsDriverOrWood(ClubType type) { return type == ClubType::Driver || type == ClubType::Wood; }
    static bool IsIron(ClubType type) {
        return type == ClubType::LongIron || type == ClubType::ShortIron || type == ClubType::RoughIron;
    }
    static bool IsWedge(ClubType type) { return type == ClubType::SandWedge || type == ClubType::Wedge; }
    static bool IsPutter(ClubType type) { return type == ClubType::Putter; }
    int GetHashCode() const;  // the same for the same id and speeds
};

// Makes the bag for a match from the player's selected one. The bag belongs to the golfer and ends with the golfer,
// even when others play with it.
struct ClubFactory {
    static ClubBag& createClubBag(const Inventory& inventory, const GolferBase& golfer);
    static void destroyClubBag(ClubBag* clubBag);
    static std::vector<std::shared_ptr<Club>> fullSetOfClubs();  // one for each tuning, owned by nobody

    // The tunings by set level and type; filled with the first bag. A part of the world.
    using ClubData = std::map<int, std::map<ClubType, ClubInfo>>;
};

// Chooses clubs for a lie and a distance. Clubs without an owner have no distance: they are left out wherever the
// distance counts.
struct ClubFinder {
    static float getCarryDistanceInFeet(const Club& club, const GolferBase& golfer);
    static std::vector<std::shared_ptr<Club>> getClubsForTerrain(const ClubBag& clubBag, TerrainType terrainType);
    // May be none; then the distance is 0.
    static std::shared_ptr<Club> getMaxDistanceClubForTerrainType(const GolferBase& golfer, TerrainType terrainType);
    static float getMaxDistanceForTerrainType(const GolferBase& golfer, TerrainType terrainType);
    // For `dist` feet. Height, loft, draw and locks play no part. Without any usable club the type stays as it was.
    static void getRecommendedClub(const GolferBase& golfer, float dist, float height, float loft, float draw,
                                   TerrainType terrainType, bool lockClub, bool lockSwing, ClubType& clubType,
                                   SwingType& swingType);
};

// A golfer as the physics sees one: a ball, a bag of clubs and the shot being set up. All classes of golfers derive
// from it.
class GolferBase : public Component {
public:
    Ref<Ball> ball;
    Ref<ClubBag> clubBag;
    std::shared_ptr<ShotSetupDataModel> shotSetupData = std::make_shared<ShotSetupDataModel>();

    virtual bool isPutting() const = 0;
    // The value of a club in this golfer's hands: miles per hour, yards, or points. Without a club, that of the
    // selected one.
    virtual float getClubStat(ClubStatType stat, const ClubProgressionItem* club = nullptr) const = 0;
    bool teeShot() const { return shotSetupData->IsTeeShot; }
};

// One candidate or played shot of a computer golfer.
struct BallSimulationShotData {
    std::shared_ptr<ShotContext> shotContext;
    std::shared_ptr<ShotSetupDataModel> shotSetupData;
    std::shared_ptr<BallSimulation> ballSimulation;
    std::shared_ptr<ShotRecorder> shotRecorder;
    std::shared_ptr<ShotResultsDataModel> shotResultsData;
    bool teeShot = false;

    // Takes over what the golfer's ball holds now; the set-up is copied.
    static BallSimulationShotData create(std::shared_ptr<ShotContext> shotContext, const Ball& ball, bool isTeeShot) {
        BallSimulationShotData data{std::move(shotContext), ball.shotSetupData,   ball.ballSimulation,
                                    ball.shotRecorder,      ball.shotResultsData, isTeeShot};
        return data.deepCopy();
    }
    BallSimulationShotData shallowCopy() const { return *this; }
    BallSimulationShotData deepCopy() const {
        BallSimulationShotData copy = *this;
        if (shotSetupData) copy.shotSetupData = std::make_shared<ShotSetupDataModel>(*shotSetupData);
        return copy;
    }
};

}
