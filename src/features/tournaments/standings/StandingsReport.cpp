/*
 * Sends one analytics event that describes a player's row at the end of a round and compares it
 * with an earlier one. Entry, rank, earlier row and divisions may be missing, and each has a
 * fallback, so the event is posted in those cases too.
 */
#include "features/tournaments/standings/StandingsReport.h"

#include "analytics/AnalyticsUtils.h"
#include "core/AnalyticsServiceApi.h"
#include "core/time/TimeUtil.h"

namespace Game {

void tellEndOfRound(const std::string& tournamentId, const TournamentConfigItem& config,
                    const std::optional<TournamentEntry>& activeEntry, const TournamentLeaderboard::Entry& row,
                    const TournamentLeaderboard::Entry* previous) {
    // A lower score is better but a higher tiebreaker is. Going from -2 to -3 counts as improved,
    // while an equal value does not. Without an earlier row both count as improved.
    const int score = row.getOverallParScore(), points = row.getOverallTiebreaker();
    // Without an entry, or with one that has no stages, the event reports one stage.
    const bool hasStages = activeEntry && activeEntry->stages.size() > 0;
    // The number of holes is taken from the first stage of the first division, and is 0 if there
    // is none.
    const auto* firstDivision = config.divisions.empty() ? nullptr : &config.divisions.front();
    AnalyticsUtils::post(
        "tournament",
        {{"CONTEXT", "tournament_leaderboard_update"},
         {"TOURNAMENT_ID", tournamentId},
         {"TOURNAMENT_INSTANCE_ID", activeEntry ? activeEntry->tournamentInstanceId : "unknown"},
         {"TIME_REMAINING", TimeUtilFormatter::timeRemainingFormat(config.getEndTime() - TimeUtil::gameTimeNow())},
         {"PLAYER_DIVISION", AnalyticsUtils::getPlayerCurrentDivisionName()},
         {"PLAYER_RANK", row.rank ? Json(*row.rank) : Json()},
         {"TOURNAMENT_COHORT", activeEntry ? activeEntry->cohort.id : "unknown"},
         {"PLAYER_SCORE", score},
         {"TIEBREAKER_SCORE", points},
         {"SCORE_IMPROVED", !previous || score < previous->getOverallParScore()},
         {"TIEBREAKER_SCORE_IMPROVED", !previous || points > previous->getOverallTiebreaker()},
         {"HOLES_PLAYED", row.thruHole},
         {"TOTAL_HOLES", firstDivision && !firstDivision->stages.empty() ? firstDivision->stages[0].numHoles() : 0},
         {"TOTAL_STAGES", hasStages ? int(activeEntry->stages.size()) : 1},
         {"CURRENT_STAGE", config.getActiveStageIndex()}});
}

}
