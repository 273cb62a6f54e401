/*
 * Turns the leaderboard of the stage in view into rows for the list. Each entry becomes a row,
 * then the dividing lines go in between, the player's best round is shown above the list, and the
 * list is scrolled to the player before it receives the rows. The end of a round is reported to
 * analytics on the way. That report compares with previousScore, which showing the best round
 * overwrites, so it has to come first.
 */
#include "analytics/AnalyticsUtils.h"
#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/tournaments/standings/TournamentStandingsController.h"

// The rows of a table.
namespace Game {

// Tells analytics how a round has ended: the player's new row, and the best one before it, if there was one.
static void tellEndOfRound(const std::string& tournamentId, const TournamentConfigItem& config,
                           const std::optional<TournamentEntry>& activeEntry, const TournamentLeaderboard::Entry& row,
                           const TournamentLeaderboard::Entry* previous) {
    // A lower score is better, but more tiebreaker points are: going from -3 to -5 improves the
    // score, going from 120 to 100 points does not improve the tiebreaker. Without an earlier row
    // both count as improved.
    const int score = row.getOverallParScore(), points = row.getOverallTiebreaker();
    const bool hasStages = activeEntry && activeEntry->stages.size() > 0;
    // Stays null if the config has no divisions; the number of holes is then sent as 0.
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

// The leaderboard of stageViewing must be in the map already, because at() throws if it is
// missing.
void TournamentStandingsController::updateLeaderboardRows() {
    const auto& leaderboard = allLeaderboards.at(stageViewing);
    noStandings->setActive(false);
    Rows rows;
    std::shared_ptr<TournamentStandingsItemData> finalRow, runningRow;
    for (const auto& entry : leaderboard->entries) {
        // The pointer leads to one entry but shares ownership of the whole leaderboard, so the
        // rows stay valid if the map gets a newer table.
        const auto& row = rows.emplace_back(rowOf({leaderboard, &entry}));
        if (row->isUserRow) (entry.roundFinal ? finalRow : runningRow) = row;
    }
    // The flag is exchanged last, so it is used up only when there is a final row on the last
    // hole. Later updates of the table then send nothing.
    if (finalRow && loadData.isLastHole && !std::exchange(hasToldEnd, true))
        tellEndOfRound(loadData.tournamentId, config(), activeTournamentEntry, *finalRow->entry,
                       previousScore ? previousScore->entry.get() : nullptr);
    insertCutLine(rows);
    insertNextTournamentLine(rows);
    showBestRound(finalRow.get());
    // The round under way comes first; the finished one serves only if there is no other.
    positionList(runningRow ? runningRow : finalRow);
    // Gives the rows away, so whatever adds or reads rows must come before.
    scrollRect->node().findBelow<TournamentStandingsList>(Inactive::Include)->setData(std::move(rows));
}

std::shared_ptr<TournamentStandingsItemData> TournamentStandingsController::rowOf(
    std::shared_ptr<const TournamentLeaderboard::Entry> entry) const {
    auto row = std::make_shared<TournamentStandingsItemData>(TournamentStandingsItemData::playerRow);
    row->isUserRow = entry->userId == loadData.userId;
    row->rank = entry->rank.value_or(TournamentStandingsItemData::noRank);
    // Moves the pointer out, so the user and rank have to be read above.
    row->entry = std::move(entry);
    row->tournamentComplete = completedTournamentEntry.has_value();
    row->divisionConfig = divisionConfig;
    row->stageIndex = stageViewing;
    row->tournamentConfigItem = loadData.tournamentConfig;
    row->tournamentId = loadData.tournamentId;
    row->currentHoleIndex = loadData.currentHoleIndex;
    return row;
}

// Draws a line below the last row that has this rank or a better one: several may share a rank, and a player who tries
// again has two rows.
void TournamentStandingsController::insertLine(Rows& rows, int lastRank, std::string_view key) const {
    // With ranks 1, 2, 2, 4 and a last rank of 2, this finds the row ranked 4, and the line goes
    // above it. Lines already inserted have rank -1 and are passed over, so a second line at the
    // same place lands below the first.
    const auto beyond = std::ranges::find_if(rows, [lastRank](const auto& row) { return row->rank > lastRank; });
    // Nothing is drawn for a place below 1, nor when no row lies beyond it: a line at the very end
    // would divide nothing.
    if (lastRank < 1 || beyond == rows.end()) return;
    auto line = std::make_shared<TournamentStandingsItemData>(TournamentStandingsItemData::dividerRow);
    line->dividerTitle = translate("tournaments", key);
    rows.insert(beyond, std::move(line));
}

void TournamentStandingsController::insertCutLine(Rows& rows) const {
    if (!config().isMultiStage() || !divisionConfig) return;
    // A negative index turns into a huge number here and fails the range check below, so no line
    // is drawn.
    const std::size_t stage = std::size_t(stageViewing == allStages ? currentActiveStageIndex() : stageViewing);
    if (stage < divisionConfig->stages.size())
        insertLine(rows, divisionConfig->stages[stage].cutLine, "standings-cutline");
}

// Draws a line below the last place that may enter the tournament that this one leads to.
void TournamentStandingsController::insertNextTournamentLine(Rows& rows) const {
    // Stops at the first rule about final ranks, even if insertLine then draws nothing for it.
    for (const auto& next : tournamentService->getTournamentsUnlockedBy(loadData.tournamentId))
        for (const auto& requirement : next->config->entryRequirements)
            if (const auto* rule = dynamic_cast<const TournamentConfigItem::TournamentFinishesRule*>(requirement.get()))
                return insertLine(rows, rule->maxFinalRank, "standings-cutline-daisy");
}

// Shows the player's best round above the list, while the player tries to do better.
void TournamentStandingsController::showBestRound(const TournamentStandingsItemData* finalRow) {
    const int stage = currentActiveStageIndex();
    const auto& entry = activeTournamentEntry;
    // Takes a finished round in the active stage and a replay there. With several stages, that
    // stage must also be the one in view.
    const bool triesAgain = entry && entry->getStageRoundsCompleted(stage) > 0 && entry->getStageReplays(stage) > 0 &&
                            (!config().isMultiStage() || stageViewing == stage);
    const bool isShown = finalRow && (loadData.forced || triesAgain);
    bestRankItem->node().setActive(isShown);
    // Shows a clone, since the original row belongs to the list, and keeps it for comparison with
    // the next final row. When nothing is shown, the earlier one stays.
    if (isShown) bestRankItem->Setup(previousScore = finalRow->clone());
}

void TournamentStandingsController::positionList(const std::shared_ptr<TournamentStandingsItemData>& row) {
    static constexpr Seconds fadeTime{0.24};
    // Only the first call scrolls, so later updates leave the list where the player has moved it.
    if (std::exchange(isPositioned, true)) return;
    // Without a row of the player there is nowhere to scroll to, but the list must still be faded
    // in.
    if (!row) {
        scrollGroup->fadeTo(1, fadeTime);
        return;
    }
    Promise<> listPositionedPromise("the list at the player's row");
    // The list appears only once it is in position, so the jump to the player's row is not seen.
    listPositionedPromise.then(this, [this] { scrollGroup->fadeTo(1, fadeTime); });
    scrollToUserInList->init(*scrollRect, row, listPositionedPromise);
}

}
