/*
 * Puts into words where the player stands in one stage of a tournament, and how long it is until
 * the next stage starts or the present one ends. The standing is settled in order: an awaited cut
 * silences everything, then come the player's own rounds in the current stage, then the cut and
 * the order of the stages. Nothing is stored between calls, and the times are measured from the
 * game clock, so a caller has to ask again to keep them current.
 */
#include "features/tournaments/info/RoundStatus.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/matches/MatchInfo.h"
#include "features/tournaments/entry/RoundOffer.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

namespace {

using Kind = RoundStatus::Kind;

std::string tell(std::string_view key, const Replacements& values = {}) {
    return translate("tournaments", key, values);
}

// Strokes and par are summed over the same number of holes: 12 strokes where par is 11 give a
// score of 1. The plain text stands in when there is no card, no hole counted yet, or no such
// division or stage.
std::string scoreSoFar(const TournamentInfo& tournament, const TournamentEntry& entry, const MatchInfo& round) {
    const std::string user = getService<UserServiceApi>().getUserId().value_or("");
    const auto* card = round.scorecard ? round.scorecard->playerScorecards.get(user) : nullptr;
    // Without a card this stays 0, and the check below then returns before card is used.
    const int hole = card ? round.scorecard->getCurrentHoleIndex(user) : 0;
    const DivisionOf<TournamentConfigItem> division(tournament.config, entry.division);
    const std::size_t stage = std::size_t(tournament.config->getActiveStageIndex());
    if (hole < 1 || !division || stage >= division->stages.size()) return tell("round-in-progress");
    const int score = card->getStrokesOfHoles(hole) - division->stages[stage].getParOfHoles(hole);
    return tell("round-in-progress-info", {{"score", toParText(score)}, {"index", std::to_string(hole)}});
}

// Stages are indices here. After a missed cut with current 2, stages 2 and 1 read as missed; stage
// 0 reads as advanced if a round was completed there, and stage 3 as starting if the entry has no
// record of it.
Kind statusInLaterStages(const CutState& cut, const std::optional<TournamentEntry>& entry, int current, int viewed) {
    if (cut.isMissed) {
        const auto* stage = entry ? entry->stages.get(viewed) : nullptr;
        const bool isUnfinished = stage && stage->roundsCompleted == 0;
        if (isUnfinished || current == viewed || current == viewed + 1) return Kind::MISSED_CUT;
    }
    return current == viewed ? Kind::NONE : viewed < current ? Kind::ADVANCED : Kind::STARTS;
}

}

RoundStatus RoundStatus::of(const TournamentInfo& tournament, int viewedStage, const MatchInfo* roundUnderWay) {
    const auto& config = *tournament.config;
    const int active = config.getActiveStageIndex();
    // Between two stages the coming one already counts as current: when stage 0 has ended and the
    // tournament goes on, this is 1.
    const int current = config.hasStageEnded(active) && !config.hasEnded() ? active + 1 : active;
    const CutState cut = CutState::of(tournament);
    const auto entry = getService<TournamentServiceApi>().getUserTournamentEntry(tournament.id);
    if (cut.isAwaited) return {};
    if (entry && current == viewedStage && tournament.hasEntered(viewedStage)) {
        if (roundUnderWay && entry->activeMatch)
            return {Kind::IN_PROGRESS, scoreSoFar(tournament, *entry, *roundUnderWay)};
        if (!entry->getStageRoundsCompleted(current)) return {};
        const RoundOffer next = RoundOffer::of(tournament, {tournament.config, entry->division});
        // That no replay is left matters only while rounds can be played; afterwards the number of
        // completed rounds is told instead.
        if (config.isPlayable() && !next.canReplay()) return {Kind::COMPLETED, tell("exceeded-replay-alert-body")};
        return {Kind::COMPLETED, tell("rounds-completed", {{"quantity", std::to_string(entry->getRoundsCompleted())}})};
    }
    if (!config.isMultiStage()) return {};
    switch (const Kind kind = statusInLaterStages(cut, entry, current, viewedStage)) {
        case Kind::MISSED_CUT: return {kind, tell("missed-cutline")};
        case Kind::ADVANCED: return {kind, tell("status-advanced")};
        case Kind::STARTS: {
            const Duration left = config.getStageStartTime(viewedStage) - TimeUtil::gameTimeNow();
            return {kind, tell("status-starts", {{"time", TimeUtilFormatter::timeRemainingFormat(left)}})};
        }
        default: return {};
    }
}

// The order of the checks matters: not started, playable, all over, and what remains is the pause
// between two stages. In the pause after the first of 3 stages the text gets current 2 and total
// 3.
StageCountdown StageCountdown::of(const TournamentConfigItem& config) {
    const int active = config.getActiveStageIndex(), stages = int(config.stages.size());
    auto until = [&](const char* key, int stage, Instant when) {
        const std::string which = std::string(key) + (config.isMultiStage() ? "-multi-stage" : "");
        return StageCountdown{tell(which, {{"current", std::to_string(stage + 1)}, {"total", std::to_string(stages)}}),
                              std::max(when - TimeUtil::gameTimeNow(), Duration(0))};
    };
    if (!config.hasStarted()) return until("starts", active, config.getStageStartTime(active));
    if (config.isPlayable()) return until("ends", active, config.getStageEndTime(active));
    // No stage follows, so left keeps its zero.
    if (active + 1 >= stages) return {tell("ended")};
    return until("starts", active + 1, config.getStageStartTime(active + 1));
}

}
