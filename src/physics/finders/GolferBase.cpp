/*
 * Builds a golfer's bag from the clubs selected in the inventory, then picks clubs from it by lie
 * and distance. Creation first puts in a bare club for each type and then gives the selected ones
 * their launch values and owner. The finders read the bag through golfer.clubBag, which creation
 * leaves for the caller to set. Stats come from the golfer in yards and are compared in feet. Bare
 * clubs stay in the bag, so whatever needs a distance checks config() first.
 */
#include "physics/finders/GolferBase.h"

#include <set>

#include "core/Log.h"
#include "engine/world/World.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

static const ComponentClass<ClubBag> clubBagClass("ClubBag");
static const std::set<ClubType> teeClubs{ClubType::Driver, ClubType::Wedge, ClubType::Wood, ClubType::LongIron,
                                         ClubType::ShortIron};
// Also the fallback for a lie that is not green, rough, sand or tee.
static const std::set<ClubType> fairwayClubs{ClubType::Wedge, ClubType::Wood, ClubType::LongIron, ClubType::ShortIron};

int Club::CompareTo(const Club* other) const {
    if (!other) return 1;
    if (clubType != other->clubType) return clubType < other->clubType ? -1 : 1;
    // Of two clubs of one type, the one without launch values comes first (0 - 1 = -1), and two
    // without them are equal (0 - 0 = 0).
    if (!clubPhysicsParams || !other->clubPhysicsParams)
        return int(clubPhysicsParams != nullptr) - int(other->clubPhysicsParams != nullptr);
    return clubPhysicsParams->CompareTo(*other->clubPhysicsParams);
}

std::string Club::ToString() const {
    const auto* owned = config();
    return std::string(enumText(clubType)) + ":" + (owned ? owned->clubId : "<null>") + ":" +
           std::to_string(owned ? owned->level : -1);
}

// Speeds are cut to whole numbers, so 150.2 and 150.9 give the same hash. Clubs without launch
// values add nothing, and the order of the clubs counts. The unsigned type lets the products wrap
// around without undefined behaviour.
int ClubBag::GetHashCode() const {
    std::uint32_t hash = 5381;
    for (unsigned char c : id) hash = hash * 33 ^ c;
    for (const auto& club : clubs)
        if (club->clubPhysicsParams) hash = hash * 397 ^ std::uint32_t(int(club->clubPhysicsParams->speed));
    return int(hash);
}

// Gives an empty list while the settings or their tuning data are absent, so callers can loop over
// it without a check.
static const std::vector<ClubInfo>& clubTunings() {
    static const std::vector<ClubInfo> none;
    const auto* settings = GolfGameSettings::instance();
    return settings && settings->physicsTuningData() ? settings->physicsTuningData()->clubTunings : none;
}

ClubBag& ClubFactory::createClubBag(const Inventory& inventory, const GolferBase& golfer) {
    auto& clubData = World::current().part<ClubData>();
    // Filled only while empty, so later bags reuse it. With two rows for one set level and type,
    // try_emplace keeps the first and the second is only logged.
    if (clubData.empty())
        for (const ClubInfo& row : clubTunings())
            if (!clubData[row.setLevel].try_emplace(row.clubType, row).second)
                LOG_ERROR("two club tunings of set level " + std::to_string(row.setLevel) + " for " +
                          std::string(enumText(row.clubType)));

    // The bag hangs on a child node of the golfer, which owns it; the reference returned is good
    // only as long as that node lives.
    auto& bag = Node::create("UserClubBag", &golfer.node()).add<ClubBag>();
    bag.id = "UserClubBag";
    for (const EnumEntry& type : enumTable<ClubType>())
        bag.clubs.push_back(std::make_shared<Club>(Club{ClubType(type.value), nullptr, nullptr}));
    for (const std::string& clubId : inventory.selectedBag().selectedClubIds) {
        const auto& tunings = clubTunings();
        auto row = std::ranges::find(tunings, clubId, &ClubInfo::id);
        if (row == tunings.end()) LOG_ERROR("Unable to find club " + clubId + " in Clubs sheet");
        auto owned = inventory.clubs.find(clubId);
        const bool isOwned = owned != inventory.clubs.end() && owned->second && owned->second->config;
        // Both lookups are made before the club is skipped, so an id that fails in both places is
        // logged twice. A skipped club leaves its type bare in the bag.
        if (!isOwned) LOG_ERROR("unable to find selectedClubId " + clubId + " in users inventory of clubs");
        if (row == tunings.end() || !isOwned) continue;
        const ClubProgressionItem& config = *owned->second->config;
        auto club = std::ranges::find_if(bag.clubs, [&](const auto& one) { return one->clubType == config.clubType; });
        if (club == bag.clubs.end()) {
            LOG_ERROR("Unable to find club type " + std::to_string(int(config.clubType)));
            // If two selected clubs share a type, the later one replaces the values and the owner
            // of the earlier.
            continue;
        }
        (*club)->clubPhysicsParams = std::make_shared<ClubParameters>(*row);
        (*club)->clubPhysicsParams->speed = golfer.getClubStat(ClubStatType::InitialSpeed, &config);
        (*club)->inventoryClub = owned->second;
    }
    return bag;
}

void ClubFactory::destroyClubBag(ClubBag* clubBag) {
    if (clubBag) clubBag->node().destroy();
}

std::vector<std::shared_ptr<Club>> ClubFactory::fullSetOfClubs() {
    std::vector<std::shared_ptr<Club>> clubs;
    for (const ClubInfo& row : clubTunings())
        clubs.push_back(std::make_shared<Club>(Club{row.clubType, std::make_shared<ClubParameters>(row), nullptr}));
    return clubs;
}

// Pass a club that has an owner: without one, getClubStat is given null and answers for the
// selected club instead. 200 yards come back as 600 feet.
float ClubFinder::getCarryDistanceInFeet(const Club& club, const GolferBase& golfer) {
    return golfer.getClubStat(ClubStatType::CarryDistance, club.config()) * GolfPhysicsUtils::YARDS_TO_FEET;
}

std::vector<std::shared_ptr<Club>> ClubFinder::getClubsForTerrain(const ClubBag& clubBag, TerrainType terrainType) {
    // Clubs are matched by type alone, so the result can hold bare ones without an owner.
    std::set<ClubType> usable = fairwayClubs;
    if (TerrainUtils::isGreen(terrainType))
        usable = {ClubType::Putter};
    else if (TerrainUtils::isRough(terrainType))
        usable = {ClubType::RoughIron};
    else if (TerrainUtils::isSand(terrainType))
        usable = {ClubType::SandWedge};
    else if (terrainType == TerrainType::Tee)
        usable = teeClubs;
    std::vector<std::shared_ptr<Club>> clubs;
    for (const auto& club : clubBag.clubs)
        if (usable.contains(club->clubType)) clubs.push_back(club);
    return clubs;
}

std::shared_ptr<Club> ClubFinder::getMaxDistanceClubForTerrainType(const GolferBase& golfer, TerrainType terrainType) {
    std::shared_ptr<Club> longest;
    for (const auto& club : getClubsForTerrain(*golfer.clubBag, terrainType)) {
        if (!club->config()) continue;
        // Only a strictly longer carry replaces the club found so far, so the first in bag order
        // wins a tie.
        if (!longest || getCarryDistanceInFeet(*club, golfer) > getCarryDistanceInFeet(*longest, golfer))
            longest = club;
    }
    return longest;
}

float ClubFinder::getMaxDistanceForTerrainType(const GolferBase& golfer, TerrainType terrainType) {
    auto club = getMaxDistanceClubForTerrainType(golfer, terrainType);
    return club ? getCarryDistanceInFeet(*club, golfer) : 0;
}

void ClubFinder::getRecommendedClub(const GolferBase& golfer, float dist, float, float, float, TerrainType terrainType,
                                    bool, bool, ClubType& clubType, SwingType& swingType) {
    const bool isGreen = TerrainUtils::isGreen(terrainType);
    swingType = isGreen ? SwingType::Putt : SwingType::Full;
    // On green, rough and sand the type follows from the lie alone; neither the distance nor what
    // the bag holds is looked at.
    if (isGreen) return void(clubType = ClubType::Putter);
    if (TerrainUtils::isRough(terrainType)) return void(clubType = ClubType::RoughIron);
    if (TerrainUtils::isSand(terrainType)) return void(clubType = ClubType::SandWedge);
    const auto& usable = terrainType == TerrainType::Tee ? teeClubs : fairwayClubs;
    std::vector<std::pair<float, ClubType>> carries;  // feet
    for (const auto& club : golfer.clubBag->clubs)
        if (club->config() && usable.contains(club->config()->clubType))
            carries.emplace_back(getCarryDistanceInFeet(*club, golfer), club->config()->clubType);
    // The swing type has been set by now, even when the club type is left as it was.
    if (carries.empty()) return;
    std::ranges::stable_sort(carries, {}, &std::pair<float, ClubType>::first);
    // Takes the shortest club that still reaches. With carries of 300, 450 and 600 feet, a
    // distance of 400 gives the 450 club, and 700 gives the 600 one, the longest there is.
    auto found = std::ranges::find_if(carries, [dist](const auto& carry) { return carry.first >= dist; });
    clubType = found == carries.end() ? carries.back().second : found->second;
}

}
