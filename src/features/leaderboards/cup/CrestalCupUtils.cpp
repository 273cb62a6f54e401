/*
 * Turns cup data into what the screens show: texts for places, points and averages, paths of
 * badges, the standing in one part of the cup, and the list of entries with the player's totals.
 * The list is put together in a fixed order, the running cup first and then the completed ones
 * from newest to oldest, and getPlayerStats builds on that order. A missing rank or 0 means that
 * the player has no place.
 */
#include "features/leaderboards/cup/CrestalCupUtils.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"

namespace Game {

namespace {

std::string withBand(const std::string& path, std::optional<int> rank) {
    const int place = rank.value_or(0);
    if (place == 1) return path + "_champion";
    // Goes from the narrowest band up, so the first match is the best one: place 7 gives _top10,
    // 11 gives _top25 and 51 falls through to _player. The test for more than 1 keeps 0 and
    // negative ranks out of the first band.
    for (int most : {10, 25, 50})
        if (place > 1 && place <= most) return path + "_top" + std::to_string(most);
    return path + "_player";
}

}

std::string CrestalCupUtils::placementOrdinalFormatter(std::optional<int> placement) {
    if (placement.value_or(0) < 1) return "--";
    const std::string suffix = toOrdinalSuffix(*placement);
    // Suffixes that begin with a dot, and the sign º, are written at normal size; letters are
    // raised.
    const bool isSmall = suffix.starts_with('.') || suffix == "º";
    return numberHabits().beforePlace + std::to_string(*placement) + (isSmall ? suffix : "<sup>" + suffix + "</sup>");
}

std::string CrestalCupUtils::crestalCupPointsFormatter(std::optional<int> points) {
    return toText(points.value_or(0), NumberFormat::Thousands) + " <size=34>" +
           translate("common", "points-abbreviation") + "</size>";
}

std::string CrestalCupUtils::twoDecimals(double number) {
    // Adding a half before the cut rounds to the nearest hundredth: 7.046 becomes 705.
    const auto hundredths = std::int64_t(number * 100 + 0.5);  // no figure of a cup is below 0
    // Adding 100 keeps the leading zero: for 705 the rest is 5, which makes 105 and then "05", so
    // the result is 7.05.
    const std::string part = std::to_string(100 + hundredths % 100).substr(1);
    return toText(hundredths / 100, NumberFormat::Thousands) + numberStyle().decimalPoint + part;
}

std::string CrestalCupUtils::calendarDate(Instant when) {
    // Rounds down to the day without applying a time zone in this step.
    return shortDate(LocalDate(std::chrono::floor<std::chrono::days>(when)));
}

std::string CrestalCupUtils::determineCrestalCupBadgeSprite(std::optional<int> cupRank,
                                                            std::optional<CrestalCupBracket> cupBracket) {
    const std::string medals = "Images/crs-cup-medals/crsCup_medal_";
    // Without a bracket the rank is dropped too, so the path always ends in tin_player.
    if (!cupBracket) return withBand(medals + "tin", std::nullopt);
    return withBand(medals + inLowerCase(enumText(*cupBracket)), cupRank);
}
std::string CrestalCupUtils::determineRoyaleBadgeSprite(std::optional<int> cupRank) {
    return withBand("Images/royale-cup-badges/royaleCup_badge", cupRank);
}
std::string CrestalCupUtils::determineTournamentBadgeSprite(std::optional<int> cupRank) {
    return withBand("Images/tournament-cup-badges/tournamentCup_badge", cupRank);
}

CrestalCupStanding CrestalCupUtils::standingIn(const CrestalCupEntry& cup, CrestalCupType part) {
    if (part == CrestalCupType::BATTLE)
        return {cup.royaleLocalizedCupName(), determineRoyaleBadgeSprite(cup.battleRank), cup.battleRank,
                cup.battleScore};
    if (part == CrestalCupType::TOURNAMENT)
        return {cup.tournamentLocalizedCupName(), determineTournamentBadgeSprite(cup.tournamentRank),
                cup.tournamentRank, cup.tournamentScore};
    // Any type other than battle or tournament is answered with the standing in the whole cup.
    return {cup.overallLocalizedCupName(), determineCrestalCupBadgeSprite(cup.crestalCupRank, cup.bracket),
            cup.crestalCupRank, cup.crestalCupScore};
}

CrestalCupUtils::Entries CrestalCupUtils::filterCrestalCupEntries(const Entries& entries) {
    const Instant now = TimeUtil::now();
    Entries kept;
    for (auto& entry : entries)
        if (entry.endTime > now || std::max({entry.crestalCupRank, entry.battleRank, entry.tournamentRank}) >= 1)
            kept.push_back(entry);
    // Newest first; cups that started at the same time keep the order they came in.
    std::ranges::stable_sort(kept, std::greater(), &CrestalCupEntry::startDate);
    return kept;
}

CrestalCupUtils::Entries CrestalCupUtils::combineActiveAndCompletedEntries(
    const std::optional<CrestalCupEntry>& activeEntry, const Entries& completedEntries) {
    Entries all = filterCrestalCupEntries(completedEntries);
    // Put in after the filter and the sort, so the running cup is first whatever its dates and
    // ranks are.
    if (activeEntry) all.insert(all.begin(), *activeEntry);
    return all;
}
CrestalCupUtils::Entries CrestalCupUtils::allEntriesOf(const std::shared_ptr<const CrestalCupUserData>& cups) {
    // No cup data gives an empty list, so callers need not test for null.
    return cups ? combineActiveAndCompletedEntries(cups->activeEntry, cups->completedEntries) : Entries();
}

CrestalCupPlayerStats CrestalCupUtils::getPlayerStats(const Entries& entries) {
    CrestalCupPlayerStats stats{.totalCups = 0, .bestFinish = 0, .avgFinish = 0.0f};
    // An empty list returns zeros and no bracket, and front() below is not touched.
    if (entries.empty()) return stats;
    // Taken from the first entry, which is the running cup if there is one, so the order of the
    // list matters here.
    stats.bracket = entries.front().bracket;
    const Instant now = TimeUtil::now();
    int sum = 0;
    for (auto& entry : entries) {
        // A running cup has no final rank yet and is left out of the totals; one that ends exactly
        // now is counted.
        if (entry.endTime > now) continue;
        if (sum <= 0 || entry.crestalCupRank < *stats.bestFinish) stats.bestFinish = entry.crestalCupRank;
        sum += entry.crestalCupRank;
        ++*stats.totalCups;
    }
    // Divides as floats, so ranks 4 and 7 average 5.5 and not 5. Without a finished cup the
    // division is skipped and the average stays 0.
    if (*stats.totalCups) stats.avgFinish = float(sum) / float(*stats.totalCups);
    return stats;
}

}
