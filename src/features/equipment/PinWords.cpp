/*
 * Turns the data of stat pins and prop pins into translated text. `wordsOf` picks the club or the
 * ball side of a stat pin and combines the stat's label, the amount and the gear named by
 * `clubsOf` or `ballsOf`. `descriptionOf` lists the game modes of a prop pin and shortens its
 * tours with `runsOf`. The helpers share no state apart from constant tables.
 */
#include "features/equipment/PinWords.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GearAttributes.h"

namespace Game {

namespace {

using GameMode = PropPinProgressionItem::GameModeRequired;

std::string joined(const std::vector<std::string>& parts, const char* between) {
    std::string all;
    for (auto& part : parts) all += (all.empty() ? "" : between) + part;
    return all;
}

enum class ClubCategory { Irons, Wedges };

const std::vector<ClubType>& clubTypesOf(ClubCategory category) {
    // `ShortIron` belongs to both categories, so a pin for `LongIron` and the three wedge types
    // yields the words for `LongIron` and `Wedges`, without `ShortIron` beside them.
    static const std::vector<ClubType> irons{ClubType::LongIron, ClubType::RoughIron, ClubType::ShortIron},
        wedges{ClubType::Wedge, ClubType::SandWedge, ClubType::ShortIron};
    return category == ClubCategory::Irons ? irons : wedges;
}

bool hasAllClubsForCategory(ClubCategory category, const std::vector<ClubType>& clubTypes) {
    return std::ranges::all_of(clubTypesOf(category),
                               [&](ClubType type) { return std::ranges::find(clubTypes, type) != clubTypes.end(); });
}

// Where a club type or category stands in lists.
const Map<std::string, int>& clubsOrder() {
    static const Map<std::string, int> order{{"Driver", 0},    {"Wood", 1},      {"Irons", 2},  {"LongIron", 3},
                                             {"RoughIron", 4}, {"ShortIron", 5}, {"Wedges", 6}, {"SandWedge", 7},
                                             {"Wedge", 8},     {"Putter", 9}};
    return order;
}

// All irons and all wedges have a word of their own.
std::string clubsOf(const StatPinProgressionItem& pin) {
    if (pin.clubTypesAffected.empty()) return translate("pins", "all-clubs");
    std::vector<std::pair<int, std::string>> words;
    std::set<ClubType> covered;
    auto add = [&words](std::string_view name, const char* prefix) {
        // A name absent from the table takes the number of words so far as its place.
        const int place = clubsOrder().valueOr(std::string(name), int(words.size()));
        words.emplace_back(place, translate("inventory", prefix + inLowerCase(name)));
    };
    for (auto category : {ClubCategory::Irons, ClubCategory::Wedges}) {
        if (!hasAllClubsForCategory(category, pin.clubTypesAffected)) continue;
        add(enumText(category), "club.category-");
        for (ClubType type : clubTypesOf(category)) covered.insert(type);
    }
    // `insert` reports false for a type that a category has covered or that came before, so each
    // type is named once. `Driver` with the three irons gives the irons at place 2 and then the
    // driver at 0, which the sort below puts in front.
    for (ClubType type : pin.clubTypesAffected)
        if (covered.insert(type).second) add(enumText(type), "club.type.plural-");
    std::ranges::stable_sort(words, {}, &std::pair<int, std::string>::first);
    std::vector<std::string> texts;
    for (auto& [place, text] : words) texts.push_back(text);
    return joined(texts, " + ");
}

std::string ballsOf(const StatPinProgressionItem& pin) {
    // Only the first entry is compared with "all", whatever its case; an empty list means the
    // same.
    if (pin.ballsAffected.empty() || inLowerCase(pin.ballsAffected.front()) == "all")
        return translate("pins", "all-balls");
    const auto released = getService<InventoryServiceApi>().getReleasedBallProgressionItemList();
    std::vector<std::string> names;
    // An id that isn't among the released balls is left out, so the result can be empty.
    for (auto& ballId : pin.ballsAffected)
        if (const auto* ball = released.get(ballId)) names.push_back((*ball)->getName());
    return joined(names, "/");
}

// "1-3/5" for 1, 2, 3 and 5.
std::string runsOf(std::vector<int> numbers) {
    std::ranges::sort(numbers);
    std::vector<std::string> runs;
    for (std::size_t first = 0, next; first < numbers.size(); first = next) {
        // `<=` lets duplicates pass: 1, 2, 2, 3, 5 gives a run from 1 to 3, which stops before 5
        // because 5 > 3 + 1.
        for (next = first + 1; next < numbers.size() && numbers[next] <= numbers[next - 1] + 1;) ++next;
        const int from = numbers[first], to = numbers[next - 1];
        runs.push_back(std::to_string(from) + (to > from ? "-" + std::to_string(to) : ""));
    }
    return joined(runs, "/");
}

}

StatPinWords wordsOf(const StatPinProgressionItem& pin) {
    // If both modifiers are set, the club side wins; with neither, both texts stay empty.
    const bool isClub = pin.clubModifier != ClubStatType::None;
    if (!isClub && pin.ballModifier == BallStatType::None) return {};
    std::string stat;
    if (isClub) {
        // A modifier that is set but has no single attribute is worded as all stats.
        const auto attribute = attributeOf(pin.clubModifier);
        stat = attribute ? getLabelForClubAttribute(*attribute) : translate("pins", "all-club-stats");
    } else {
        const auto attribute = attributeOf(pin.ballModifier);
        stat = attribute ? getLabelForBallAttribute(*attribute, true) : translate("pins", "all-ball-stats");
    }
    const std::string amount = isClub ? pin.getClubStatModifierString() : pin.getBallStatModifierString();
    return {.gear = isClub ? clubsOf(pin) : ballsOf(pin),
            .description = translate("pins", isClub ? "stat-description-club" : "stat-description-ball",
                                     {{"statType", stat}, {"statAmt", amount}})};
}

// Matches come last in the list, because their tours follow it.
std::string descriptionOf(const PropPinProgressionItem& pin) {
    std::vector<std::string> modes;
    std::string tours;
    auto add = [&modes](GameMode mode) {
        modes.push_back(translate("pins", "game-mode." + std::string(enumText(mode))));
    };
    for (GameMode mode : pin.gameModesAllowed)
        if (mode != GameMode::H2H) add(mode);
    if (std::ranges::find(pin.gameModesAllowed, GameMode::H2H) != pin.gameModesAllowed.end()) {
        add(GameMode::H2H);
        // Tours are filled in only when matches are allowed and the pin names some; otherwise the
        // placeholder gets an empty text.
        if (!pin.toursAllowed.empty()) tours = translate("pins", "prop.tours", {{"val", runsOf(pin.toursAllowed)}});
    }
    return translate(
        "pins", "prop.desc." + std::string(enumText(pin.pinMission)) + "-" + std::string(enumText(pin.increaseType)),
        {{"gameModes", joined(modes, "/")}, {"tours", tours}});
}

}
