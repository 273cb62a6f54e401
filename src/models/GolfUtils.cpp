/*
 * Turns raw club, ball, score and money values into what screens show, maps store names to
 * sections and sorts ball lists. These free functions keep nothing between calls except constant
 * tables. An attribute text is built in steps: the enumeration value picks a key, the key is
 * translated, and a formatted number goes in front of it. Enumeration values serve as array
 * indexes and as distances from par here, so their order is part of the logic.
 */
#include "models/GolfUtils.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/describe/Enumeration.h"
#include "models/UserSummary.h"

namespace Game::GolfUtils {

namespace {

// The keys of the file "inventory", in the order of the enumerations.
constexpr std::string_view clubKeys[] = {"power", "accuracy", "top-spin", "back-spin", "draw", "shot-view"};
constexpr std::string_view ballKeys[] = {
    "power",           "wind",      "sidespin",           "needle-speed",     "swing-sweet-spot",
    "putt-sweet-spot", "overshoot", "swing-needle-speed", "putt-needle-speed"};

std::string inventoryText(std::string_view prefix, std::string_view key) {
    return translate("inventory", std::string(prefix) + std::string(key));
}

// The caller chooses the sign and abs drops the number's own, so a value never shows two: '-' with
// -5 gives "-5%".
std::string signedPercent(char sign, float value) { return sign + toCulturalInvariantString(std::abs(value)) + "%"; }
}

const Map<std::string, int>& clubsOrder() {
    static const Map<std::string, int> order{{"Driver", 0},    {"Wood", 1},      {"Irons", 2},  {"LongIron", 3},
                                             {"RoughIron", 4}, {"ShortIron", 5}, {"Wedges", 6}, {"SandWedge", 7},
                                             {"Wedge", 8},     {"Putter", 9}};
    return order;
}

// ShortIron belongs to both lists. Any category other than Irons gets the wedges, so a new
// category needs its own branch. The lists are static, which keeps the returned reference valid.
const std::vector<ClubType>& clubTypesOf(ClubCategory category) {
    static const std::vector<ClubType> irons{ClubType::LongIron, ClubType::RoughIron, ClubType::ShortIron},
        wedges{ClubType::Wedge, ClubType::SandWedge, ClubType::ShortIron};
    return category == ClubCategory::Irons ? irons : wedges;
}

std::string getLabelForClubAttribute(ClubAttributes attribute) {
    return inventoryText("stat.", clubKeys[int(attribute)]);
}
std::string getClubAttributeDefinition(ClubAttributes attribute) {
    // Curl is the exception to the shared keys: its label uses "stat.draw", its definition
    // "stat.def.curl".
    return inventoryText("stat.def.", attribute == ClubAttributes::Curl ? "curl" : clubKeys[int(attribute)]);
}
std::string getLabelForBallAttribute(BallAttributes attribute, bool isPin) {
    // Pins have their own wording only for wind; their other attributes share the texts of the
    // balls.
    if (isPin && attribute == BallAttributes::WindResistence) return translate("pins", "stat.wind-resistance");
    return inventoryText("stat.", ballKeys[int(attribute)]);
}
std::string getBallAttributeDefinition(BallAttributes attribute) {
    return inventoryText("stat.def.", ballKeys[int(attribute)]);
}

// Expects a value that is already a percentage. Zero gets a plus sign in the signed cases.
std::string getBallAttributeFormat(BallAttributes attribute, float value) {
    switch (attribute) {
        case BallAttributes::Power:
        case BallAttributes::SwingSweetSpot:
        case BallAttributes::PuttSweetSpot: return signedPercent(value < 0 ? '-' : '+', value);
        case BallAttributes::WindResistence: return signedPercent(value > 0 ? '-' : '+', value);  // less wind is better
        // The needle speed has no percentage. The empty text tells getLabelFormatForBallAttribute
        // to show the label alone.
        case BallAttributes::NeedleSpeed: return {};
        default: return toCulturalInvariantString(value) + "%";
    }
}

std::string getLabelFormatForBallAttribute(BallAttributes attribute, AttributeDescriptionFormat format, float value) {
    // Power is a multiplier, so 1.05 becomes 5 and is shown as "+5%". From SwingSweetSpot on,
    // values are fractions, so 0.1 becomes 10. Wind, side spin and needle speed pass unchanged.
    // The >= test depends on the order of BallAttributes.
    if (attribute == BallAttributes::Power) value = std::nearbyint(value * 100 - 100);
    else if (attribute >= BallAttributes::SwingSweetSpot) value = std::nearbyint(value * 100);
    const std::string text = getBallAttributeFormat(attribute, value);
    if (format == AttributeDescriptionFormat::SHORT) return text;
    const std::string label = getLabelForBallAttribute(attribute, false);
    if (text.empty()) return label;
    return text + (format == AttributeDescriptionFormat::LONG_NEW_LINE ? "\n" : " ") + label;
}

int GetNeedleSpeedConversion(float needleSpeed) {
    static constexpr std::pair<int, int> steps[] = {{-1, -1}, {23, 0},  {27, 5},  {31, 10}, {34, 15}, {38, 20},
                                                    {42, 25}, {46, 30}, {50, 35}, {54, 40}, {58, 45}};
    // Each threshold is the inclusive upper end of its step, and the first match wins, so the
    // table must stay ascending. A speed of 30 passes 27, stops at 31 and shows 10; 58.5 passes
    // them all and shows 50.
    for (auto [threshold, shown] : steps)
        if (float(threshold) >= needleSpeed) return shown;
    return 50;
}

std::string vec3Str(const Vec3& v) {
    return "(" + toCulturalInvariantString(v.x) + ", " + toCulturalInvariantString(v.y) + ", " +
           toCulturalInvariantString(v.z) + ")";
}

StoreSection getStoreScreenSectionFromItemType(std::string_view type) {
    static const Map<std::string, StoreSection> sections{
        {"dailyClub", StoreSection::DAILY_CLUBS}, {"clubPack", StoreSection::BAGS},
        {"ballPack", StoreSection::BALLS},        {"premiumPack", StoreSection::PREMIUM},
        {"virtualPack", StoreSection::COINS},     {"pinPack", StoreSection::PINS},
        {"masteryPinPack", StoreSection::PINS}};
    const StoreSection* section = sections.get(std::string(type));
    // Types without an entry, unknown ones included, land in the special offers.
    return section ? *section : StoreSection::SPECIAL_OFFER;
}

Map<std::string, StoreSection> storeInternalLinks() {
    return {{"daily_clubs", StoreSection::DAILY_CLUBS},
            {"bags", StoreSection::BAGS},
            {"balls", StoreSection::BALLS},
            {"premium", StoreSection::PREMIUM},
            {"coins", StoreSection::COINS},
            {"special_offer", StoreSection::SPECIAL_OFFER},
            {"crestal_pass", StoreSection::CRESTAL_PASS},
            {"pins", StoreSection::PINS}};
}

std::string formatCurrenyAmount(std::int64_t amount) {
    // The limit applies to the whole text, separators and minus sign included. With commas,
    // 999,999 has 7 characters and stays exact, while 1,000,000 has 9 and is shortened.
    constexpr std::size_t longest = 7;
    std::string whole = toText(amount, NumberFormat::Thousands);
    return whole.size() <= longest ? whole : toBigRounded(amount, NumberFormat::Thousands);
}

// The icon lies beside the picture. Only the last part of the address has an ending: host names have dots too.
std::string getTournamentBadgeUrl(const std::string& url) {
    std::size_t dot = url.rfind('.'), slash = url.rfind('/');
    // "img/cup.png" becomes "img/cup_icon.png". In "pics.v2/cup" the last dot comes before the
    // last slash, so it is no ending and the suffix goes to the end.
    if (dot == url.npos || (slash != url.npos && dot < slash)) return url + "_icon";
    return url.substr(0, dot) + "_icon" + url.substr(dot);
}

HoleResult getHoleResultByParRelative(int parRelative) {
    // Par has the value 5, so -1 gives 4, Birdie. Results below -5 are held at Invalid and those
    // above +10 at Over, which keeps the cast within the enumeration.
    return HoleResult(std::clamp(parRelative + int(HoleResult::Par), int(HoleResult::Invalid), int(HoleResult::Over)));
}
int getParRelativeByHoleResult(HoleResult holeResult) { return int(holeResult) - int(HoleResult::Par); }

std::string getHoleResultText(HoleResult holeResult) {
    static constexpr std::string_view keys[] = {"hole-in-one", "dbl-eagle", "eagle", "birdie", "par", "bogey"};
    // Over covers everything from 11 above par, so no exact number could be shown for it.
    if (holeResult == HoleResult::Over) return {};
    // HoleInOne has the value 1, hence the index minus one. DoubleBogey and up have no word of
    // their own and show their distance from par, such as 2.
    if (holeResult >= HoleResult::HoleInOne && holeResult <= HoleResult::Bogey)
        return translate("game", "hole.result." + std::string(keys[int(holeResult) - 1]));
    return translate("game", "hole.result.over", {{"value", std::to_string(getParRelativeByHoleResult(holeResult))}});
}

// Further clubs in the list do no harm, but a single missing type gives false.
bool hasAllClubsForCategory(ClubCategory category, std::span<const ClubType> clubTypes) {
    return std::ranges::all_of(clubTypesOf(category),
                               [&](ClubType type) { return std::ranges::find(clubTypes, type) != clubTypes.end(); });
}

int RoundToNearestHundred(float value) {
    // Working on the absolute value makes halves round away from zero: 250 gives 300 and -250
    // gives -300. The integer division then cuts to full hundreds, so 49 ends as 0.
    int size = int(std::nearbyint(std::abs(value)));
    size = (size + 50) / 100 * 100;
    return value < 0 ? -size : size;
}

void sortBallCollectionList(std::vector<std::shared_ptr<BallProgressionItem>>& balls,
                            const Map<std::string, GameplayStats>& ballStats,
                            const Map<std::string, int>& ballsAcquired, bool isAscending, BallCollectionSortType sort) {
    using Ball = std::shared_ptr<BallProgressionItem>;
    // The other direction swaps the operands instead of reversing the list, so balls with equal
    // keys keep their previous order either way.
    auto by = [&](auto key, bool smallestFirst) {
        std::ranges::stable_sort(
            balls, [&](const Ball& a, const Ball& b) { return smallestFirst ? key(*a) < key(*b) : key(*b) < key(*a); });
    };
    // A ball without statistics stands behind those with some, and one that is not owned behind it.
    auto stat = [&](auto member) {
        by([&, member](const BallProgressionItem& ball) -> float {
            // The lambda names float as its result because this return and the next one would
            // otherwise deduce different types.
            if (auto* stats = ballStats.get(ball.ballId)) return float(stats->*member);
            return ballsAcquired.contains(ball.ballId) ? 0 : -1;
        }, !isAscending);
    };
    // For statistics and ball properties isAscending is negated, so true puts the largest value
    // first. For dates and names true puts the smallest first.
    switch (sort) {
        case BallCollectionSortType::ALBATROSS: return stat(&GameplayStats::albatrosses);
        case BallCollectionSortType::BIRDIE: return stat(&GameplayStats::birdies);
        case BallCollectionSortType::EAGLE: return stat(&GameplayStats::eagles);
        case BallCollectionSortType::HOLE_IN_ONE: return stat(&GameplayStats::holeInOnes);
        case BallCollectionSortType::LONGEST_DRIVE: return stat(&GameplayStats::longestDrive);
        case BallCollectionSortType::LONGEST_PUTT: return stat(&GameplayStats::longestPutt);
        case BallCollectionSortType::POWER: return by([](auto& ball) { return ball.powerMult; }, !isAscending);
        case BallCollectionSortType::SIDESPIN: return by([](auto& ball) { return ball.bounceSideSpin; }, !isAscending);
        case BallCollectionSortType::WIND: return by([](auto& ball) { return ball.windResistence; }, !isAscending);
        case BallCollectionSortType::DATE_LAUNCHED:
            // A ball without a release date counts as the oldest: first if isAscending is true,
            // last if not.
            return by([](auto& ball) { return ball.dateReleased.value_or(Instant::min()); }, isAscending);
        // BALL_NAME has no case of its own and is handled here.
        default: return by([](auto& ball) { return std::string_view(ball.getName()); }, isAscending);
    }
}
}
