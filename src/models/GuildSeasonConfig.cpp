/*
 * Answers questions about a guild season from its configuration: the current phase, the division
 * for a score, and the points for achievements and titles. The methods change nothing in the
 * configuration; the phase depends on the clock as well. The describe functions at the end tie
 * text keys to members.
 */
#include "models/GuildSeasonConfig.h"

#include "core/time/TimeUtil.h"
#include "engine/describe/Fields.h"

namespace Game {

using G = GuildSeasonConfig;

std::optional<int> G::PointsConfig::getAchievementPoints(const std::string& locId, int trophyCount) const {
    auto* found = achievementPoints.get(locId);
    if (!found || found->empty()) return std::nullopt;
    // The method is const and the steps may come in any order, so a copy is sorted.
    auto items = *found;
    std::ranges::stable_sort(items, {}, &AchievementItem::minTrophies);
    // The search starts at the second step, so there is always one before the result, and the
    // first step counts even if it is not reached. With steps at 10, 50 and 100, 60 trophies stop
    // at 100 and get the reward of 50; 5 trophies get that of 10.
    auto beyond = std::ranges::find_if(items.begin() + 1, items.end(),
                                       [trophyCount](auto& item) { return item.minTrophies > trophyCount; });
    return std::prev(beyond)->rewardAmount;
}

GuildSeasonDivision G::BracketConfig::getDivisionForPoints(int points) const {
    GuildSeasonDivision highest = GuildSeasonDivision::TIN;
    // Every bracket is checked, so the order of the map does not matter. With BRONZE at 100 and
    // SILVER at 300, 250 points give BRONZE. TIN remains if no score is reached.
    for (auto& [division, bracket] : brackets)
        if (bracket.playoffScore <= points) highest = std::max(highest, division);
    return highest;
}

GuildSeasonStage G::getCurrentSeasonState() const {
    // The clock is read once so that all comparisons use the same moment. They run from the latest
    // phase back, which needs the dates in ascending order. A phase begins just after its date:
    // exactly at finalsStart it is still PLAYOFFS. Times before seasonStart count as the regular
    // season too.
    const Instant now = TimeUtil::now();
    if (now > seasonEnd) return GuildSeasonStage::END_SEASON;
    if (now > finalsStart) return GuildSeasonStage::FINALS;
    return now > playoffStart ? GuildSeasonStage::PLAYOFFS : GuildSeasonStage::REGULAR_SEASON;
}

GuildSeasonStage G::getPreviousSeasonState() const {
    switch (getCurrentSeasonState()) {
        case GuildSeasonStage::END_SEASON: return GuildSeasonStage::FINALS;
        case GuildSeasonStage::FINALS: return GuildSeasonStage::PLAYOFFS;
        case GuildSeasonStage::PLAYOFFS: return GuildSeasonStage::REGULAR_SEASON;
        default: return GuildSeasonStage::END_SEASON;  // this is the season before
    }
}

int G::getRequiredPointsForTitle(GuildSeasonTitle type) const {
    // Titles other than these three leave the category empty and end at -1. So do a missing
    // threshold table and a category without an entry. Callers must test for -1 before comparing,
    // since any score from zero up would exceed it.
    std::optional<GuildPointsCategory> category;
    if (type == GuildSeasonTitle::FIRST_H2H) category = GuildPointsCategory::H2H;
    if (type == GuildSeasonTitle::FIRST_TOURNAMENT) category = GuildPointsCategory::TOURNAMENT;
    if (type == GuildSeasonTitle::FIRST_BATTLE) category = GuildPointsCategory::BATTLE;
    const int* threshold = category && firstChallengeThresholds ? firstChallengeThresholds->get(*category) : nullptr;
    return threshold ? *threshold : -1;
}

void G::PointsConfig::describe(Fields<PointsConfig>& f) {
    using P = PointsConfig;
    f("guildSeasonId", &P::guildSeasonId), f("tournamentRankPoints", &P::tournamentRankPoints),
        f("battleRankPoints", &P::battleRankPoints), f("h2hPoints", &P::h2hPoints),
        f("achievementPoints", &P::achievementPoints), f("guildBattleBonusPoints", &P::guildBattleBonusPoints);
}
void G::BracketEntry::describe(Fields<BracketEntry>& f) {
    using B = BracketEntry;
    f("playoffCohortSize", &B::playoffCohortSize), f("playoffScore", &B::playoffScore),
        f("finalsCohortSize", &B::finalsCohortSize), f("passiveRewardScore", &B::passiveRewardScore),
        f("botPlayoffMax", &B::botPlayoffMax), f("botPlayoffMin", &B::botPlayoffMin),
        f("botFinalsMax", &B::botFinalsMax), f("botFinalsMin", &B::botFinalsMin), f("maxTrophyRank", &B::maxTrophyRank);
}
void G::GuildSeasonRewardItem::describe(Fields<GuildSeasonRewardItem>& f) {
    using R = GuildSeasonRewardItem;
    // The key "virtual" is a reserved word in C++, so its member is called virtualCnt.
    f("type", &R::type), f("bracket", &R::bracket), f("place", &R::place), f("seasonId", &R::seasonId),
        f("virtual", &R::virtualCnt), f("premium", &R::premium), f("clubBagType", &R::clubBagType),
        f("clubTier", &R::clubTier), f("balls", &R::balls), f("ballPackIds", &R::ballPackIds),
        f("passivePCBonusPct", &R::passivePCBonusPct), f("passiveBonusDuration", &R::passiveBonusDuration);
}

void G::describe(Fields<GuildSeasonConfig>& f) {
    f("guildSeasonId", &G::guildSeasonId), f("seasonStart", &G::seasonStart), f("playoffStart", &G::playoffStart),
        f("finalsStart", &G::finalsStart), f("seasonEnd", &G::seasonEnd), f("activityThreshold", &G::activityThreshold),
        f("maxH2HToursOver", &G::maxH2HToursOver), f("maxBattleDivisionsOver", &G::maxBattleDivisionsOver),
        f("maxTournamentDivisionsOver", &G::maxTournamentDivisionsOver),
        f("firstChallengeThresholds", &G::firstChallengeThresholds), f("pointsConfig", &G::pointsConfig),
        f("bracketConfigs", &G::bracketConfigs), f("activeRewardConfigs", &G::activeRewardConfigs),
        f("passiveRewardConfigs", &G::passiveRewardConfigs);
}

}
