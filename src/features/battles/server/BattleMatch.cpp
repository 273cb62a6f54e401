/*
 * Names the fields of a battle match for the shared state and works out the times of a stage. A
 * BattleClock is made from stageStart and the configuration whenever it is needed and is not
 * stored. Moving stageStart therefore moves all the later instants with it.
 */
#include "features/battles/server/BattleMatch.h"

namespace Game {

void BattleBall::describe(Fields<BattleBall>& f) {
    f("points", &BattleBall::points), f("feet", &BattleBall::feet), f("isHoled", &BattleBall::isHoled);
    f("restsAt", &BattleBall::restsAt), f("aimSwingTime", &BattleBall::aimSwingTime);
}
void BattlePlayer::describe(Fields<BattlePlayer>& f) {
    // Brings in the fields of the base, which would otherwise be missing from the description.
    f.inherit<MatchPlayer>();
    f("balls", &BattlePlayer::balls), f("place", &BattlePlayer::place), f("ballId", &BattlePlayer::ballId);
}
void BattleMatch::describe(Fields<BattleMatch>& f) {
    using M = BattleMatch;
    f("battle", &M::battleId), f("division", &M::division), f("players", &M::players), f("residents", &M::residents);
    f("skills", &M::skills), f("star", &M::star);
    f("stage", &M::stage), f("stageStart", &M::stageStart), f("isInputTold", &M::isInputTold);
    f("resultsAt", &M::resultsAt), f("isStageCompleteTold", &M::isStageCompleteTold), f("complete", &M::complete);
    f("isOver", &M::isOver);
}
// Null for somebody who does not play here; the pointer is good until `players` changes.
BattlePlayer* BattleMatch::find(const std::string& userId) {
    const auto found = std::ranges::find(players, userId, &BattlePlayer::userId);
    return found == players.end() ? nullptr : &*found;
}

// --- the clock

static constexpr Duration loadsFirst = 5s;  // time to load the mode with the first hole
static constexpr Duration untilInputIsTold = 6s, untilWindow = 11s, untilResults = 5s, longestWait = 7s;

// With a round of 30 seconds, stage 0 tells input 11 seconds after its start, opens at 16, closes
// at 46, and has results at 51 or at the latest at 58. Later stages do all this 5 seconds sooner.
BattleClock::BattleClock(const BattleMatch& match, const BattleConfig& config) {
    const Instant start = match.stageStart + (match.stage == 0 ? loadsFirst : Duration());
    inputTold = start + untilInputIsTold;
    windowOpens = start + untilWindow;
    // at() throws for a stage that the configuration does not have, so `stage` must be within it.
    windowCloses = windowOpens + std::chrono::seconds(config.stages.at(std::size_t(match.stage)).secondsPerRound);
    results = windowCloses + untilResults;
    latestResults = results + longestWait;
}

}
