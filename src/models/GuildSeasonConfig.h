/*
 * Holds the configuration of one guild season as plain data, with a few queries on top. Points
 * settings lead from results to season points, brackets lead from points to a division, and the
 * reward maps are keyed by that division. The describe functions written as templates have to stay
 * in the header, while those taking a concrete Fields type are defined in the source file.
 */
#pragma once
#include "models/Rewards.h"

namespace Game {

// Ordered from lowest to highest: getDivisionForPoints starts at TIN and picks the greater value,
// so a new division must go in at its rank.
enum class GuildSeasonDivision { TIN, BRONZE, SILVER, GOLD, PLATINUM, DIAMOND };
enum class GuildSeasonBonusDivision { NONE, D, C, B, A };
// Only the three FIRST titles can have a points threshold; the HIGHEST ones give -1 in
// getRequiredPointsForTitle.
enum class GuildSeasonTitle {
    FIRST_H2H,
    HIGHEST_H2H,
    FIRST_TOURNAMENT,
    HIGHEST_TOURNAMENT,
    FIRST_BATTLE,
    HIGHEST_BATTLE
};
enum class GuildSeasonStage { REGULAR_SEASON, PLAYOFFS, FINALS, END_SEASON };
enum class GuildSeasonRewardType { PLAYOFFS, FINALS, SEASON_FINISH };
enum class GuildPointsCategory { TOURNAMENT, BATTLE, H2H, LUCKY_SHOT, CRESTAL_CUP, MISSION };

// A season of the clubs that players form: its phases, how points are earned, and its rewards.
struct GuildSeasonConfig {
    struct RankPointMap {
        int minRank = 0;
        std::optional<int> maxRank;  // none: all ranks from here on
        int seasonPoints = 0;
        static void describe(auto& f) {
            f("minRank", &RankPointMap::minRank), f("maxRank", &RankPointMap::maxRank),
                f("seasonPoints", &RankPointMap::seasonPoints);
        }
    };
    struct H2HPointMap {
        int loss = 0, tieLoss = 0, tieWin = 0, win = 0;
        static void describe(auto& f) {
            f("loss", &H2HPointMap::loss), f("tieLoss", &H2HPointMap::tieLoss), f("tieWin", &H2HPointMap::tieWin),
                f("win", &H2HPointMap::win);
        }
    };
    // One step of an achievement. The steps need not be sorted, but if several have the same
    // minTrophies and it is reached, the last of them in the list counts.
    struct AchievementItem {
        int rewardAmount = 0, minTrophies = 0;
        static void describe(auto& f) {
            f("rewardAmount", &AchievementItem::rewardAmount), f("minTrophies", &AchievementItem::minTrophies);
        }
    };
    struct PointsConfig {
        std::string guildSeasonId;
        Map<DivisionType, std::vector<RankPointMap>> tournamentRankPoints, battleRankPoints;
        Map<int, H2HPointMap> h2hPoints;
        Map<std::string, std::vector<AchievementItem>> achievementPoints;
        std::vector<RankPointMap> guildBattleBonusPoints;

        // The points of the highest step that this number of trophies reaches, or of the first step. None if the
        // achievement gives no points.
        std::optional<int> getAchievementPoints(const std::string& locId, int trophyCount) const;
        static void describe(Fields<PointsConfig>& f);
    };
    struct BracketEntry {
        // playoffScore is the least number of points for the division, and reaching it exactly is
        // enough.
        int playoffCohortSize = 0, playoffScore = 0, finalsCohortSize = 0, passiveRewardScore = 0;
        int botPlayoffMax = 0, botPlayoffMin = 0, botFinalsMax = 0, botFinalsMin = 0, maxTrophyRank = 0;
        static void describe(Fields<BracketEntry>& f);
    };
    struct BracketConfig {
        Map<GuildSeasonDivision, BracketEntry> brackets;
        // Gives TIN when no bracket is reached, even if the map has no entry for TIN.
        GuildSeasonDivision getDivisionForPoints(int points) const;
        static void describe(auto& f) { f("brackets", &BracketConfig::brackets); }
    };
    struct GuildSeasonRewardItem {
        GuildSeasonRewardType type{};
        GuildSeasonDivision bracket{};
        int place = 0, virtualCnt = 0, premium = 0, clubTier = 0, passivePCBonusPct = 0;
        std::string seasonId;
        BagType clubBagType{};
        std::vector<BagRewardPreview::Amount> balls;
        std::vector<std::string> ballPackIds;
        std::optional<Period> passiveBonusDuration;
        static void describe(Fields<GuildSeasonRewardItem>& f);
    };

    std::string guildSeasonId;
    // These must ascend from playoffStart to seasonEnd, because getCurrentSeasonState tests the
    // latest one first and stops at the first that has passed.
    Instant seasonStart{}, playoffStart{}, finalsStart{}, seasonEnd{};
    int activityThreshold = 0, maxH2HToursOver = 0, maxBattleDivisionsOver = 0, maxTournamentDivisionsOver = 0;
    // Both the whole table and single categories may be missing; either way the title has no
    // threshold.
    std::optional<Map<GuildPointsCategory, int>> firstChallengeThresholds;
    PointsConfig pointsConfig;
    BracketConfig bracketConfigs;
    // Looked up in three steps: division, then reward type, then a number. Passive rewards below
    // need only the division, as there is one for each.
    Map<GuildSeasonDivision, Map<GuildSeasonRewardType, Map<int, GuildSeasonRewardItem>>> activeRewardConfigs;
    Map<GuildSeasonDivision, GuildSeasonRewardItem> passiveRewardConfigs;

    GuildSeasonStage getCurrentSeasonState() const;
    // Derived from the current phase, not from a stored one. During the regular season it gives
    // END_SEASON, meaning the end of the season before.
    GuildSeasonStage getPreviousSeasonState() const;
    int getRequiredPointsForTitle(GuildSeasonTitle type) const;  // -1 if the title is not won by points
    static void describe(Fields<GuildSeasonConfig>& f);
};

}
