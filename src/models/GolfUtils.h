/*
 * Declares the enumerations for equipment, store and scores together with the helpers that turn
 * them into texts, numbers and sort orders. Several enumerations are used by their numeric value,
 * so entries cannot be moved or inserted without adapting the code that indexes or compares them.
 */
#pragma once
#include <span>

#include "engine/math/Vector.h"
#include "models/Equipment.h"

namespace Game {

enum class ClubAttributes { Power, Accuracy, TopSpin, BackSpin, Curl, ShotView };
// The values index the table of text keys. Those from SwingSweetSpot on are also treated as
// fractions when a label is formatted, so a new entry's position decides how its value is scaled.
enum class BallAttributes {
    Power,
    WindResistence,
    BounceSideSpin,
    NeedleSpeed,
    SwingSweetSpot,
    PuttSweetSpot,
    Overshoot,
    SwingSpeed,
    PuttSpeed
};
enum class StoreSection { DAILY_CLUBS, BAGS, BALLS, PREMIUM, COINS, SPECIAL_OFFER, CRESTAL_PASS, PINS };
enum class AttributeDescriptionFormat { SHORT, LONG, LONG_NEW_LINE };
// The distance from par is the value minus Par, which is 5: Eagle is 3 and gives -2, Over_10 is 15
// and gives 10.
enum class HoleResult {
    Invalid,
    HoleInOne,
    DoubleEagle,
    Eagle,
    Birdie,
    Par,
    Bogey,
    DoubleBogey,
    Over_3,
    Over_4,
    Over_5,
    Over_6,
    Over_7,
    Over_8,
    Over_9,
    Over_10,
    Over,
};

struct GameplayStats;

// Small golf helpers for screens, modes and the physics.
namespace GolfUtils {

enum class BallCollectionSortType {
    ALBATROSS,
    BALL_NAME,
    BIRDIE,
    EAGLE,
    HOLE_IN_ONE,
    LONGEST_DRIVE,
    LONGEST_PUTT,
    DATE_LAUNCHED,
    POWER,
    SIDESPIN,
    WIND
};
enum class ClubCategory { Irons, Wedges };

const Map<std::string, int>& clubsOrder();  // where a club type or category stands in lists
const std::vector<ClubType>& clubTypesOf(ClubCategory category);

std::string getLabelForClubAttribute(ClubAttributes attribute);
std::string getClubAttributeDefinition(ClubAttributes attribute);
std::string getLabelForBallAttribute(BallAttributes attribute, bool isPin);
std::string getBallAttributeDefinition(BallAttributes attribute);
// Takes the finished percentage, whereas getLabelFormatForBallAttribute takes the raw value and
// converts it first.
std::string getBallAttributeFormat(BallAttributes attribute, float value);  // "+5%"
std::string getLabelFormatForBallAttribute(BallAttributes attribute, AttributeDescriptionFormat format, float value);

int GetNeedleSpeedConversion(float needleSpeed);  // as it is shown: in steps of 5, up to 50
std::string vec3Str(const Vec3& v);
StoreSection getStoreScreenSectionFromItemType(std::string_view type);
// Returns a new map on every call, so a caller that looks up often should keep it.
Map<std::string, StoreSection> storeInternalLinks();
std::string formatCurrenyAmount(std::int64_t amount);
std::string getTournamentBadgeUrl(const std::string& tournamentImageUrl);
HoleResult getHoleResultByParRelative(int parRelative);
int getParRelativeByHoleResult(HoleResult holeResult);
std::string getHoleResultText(HoleResult holeResult);
bool hasAllClubsForCategory(ClubCategory category, std::span<const ClubType> clubTypes);
int RoundToNearestHundred(float value);

// Sorts the list in place and dereferences its entries, so none may be null. The acquired balls
// matter only for the statistics, where they separate owned balls from others.
void sortBallCollectionList(std::vector<std::shared_ptr<BallProgressionItem>>& balls,
                            const Map<std::string, GameplayStats>& ballStats,
                            const Map<std::string, int>& ballsAcquired, bool isAscending, BallCollectionSortType sort);
}

}
