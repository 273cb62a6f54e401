/*
 * Runs the server's side of tournament rounds, from the request to play until a stage closes. A
 * round lives in three places that must agree: the TournamentRound record, the player's
 * TournamentEntry with its active match, and the running and finished rows of the leaderboard
 * tables. RoundReferee changes the first, and keepUp carries the result over to the other two, so
 * it has to run after each change of a round. Closing a stage ends the open rounds first, then the
 * tables, then the players' entries.
 */
#include "features/tournaments/service/TournamentEntryPage.h"

#include "features/store/RewardPage.h"
#include "models/FeatureRecords.h"

namespace Game {

namespace {

constexpr std::string_view roundIdBegins = "tournament-";
constexpr std::size_t mostCompleted = 20;  // entries that a document keeps of tournaments that are over

// Gives the tournament data for writing: it goes through change<User>, creates the block at the
// first use and puts it into the sideband of the call. Code that only reads takes entryOf instead,
// so that nothing is marked as changed or sent without need.
TournamentUserData& dataOf(ServerCall& call) {
    auto& data = call.player.change<User>().tournamentUserData;
    if (!data) data = std::make_shared<TournamentUserData>();
    call.sideband().tournamentUserData = data;
    return *data;
}

// Null both for a player without tournament data and for one who has no active entry in this
// tournament, so callers need one check only.
const TournamentEntry* entryOf(ServerPlayer& player, const std::string& tournamentId) {
    const auto& data = player.get<User>().tournamentUserData;
    return data ? data->activeEntries.get(tournamentId) : nullptr;
}

PlayTournamentCommand::Result refused(const char* why) { return {{}, nullptr, ServiceException{"", why, "tournament"}}; }

}

// --- into a round

PlayTournamentCommand::Result TournamentEntries::play(ServerCall& call, const PlayTournamentCommand::Params& wish) {
    const TournamentGroup group{plans.find(wish.tournamentId), wish.division};
    // An unknown tournament leaves group.tournament null. It has to be tested before the division
    // is looked up, and the next line relies on a division being found only when there is a
    // tournament.
    const auto* division = group.tournament ? group.tournament->division(wish.division) : nullptr;
    if (!division || !group.tournament->isOn(wish.stageIndex, server.now())) return refused("TOURNAMENT_NOT_OPEN");
    const TournamentEntry* known = entryOf(call.player, wish.tournamentId);
    if (known && known->division != wish.division) return refused("OTHER_DIVISION");
    const auto* stage = known ? known->stages.get(wish.stageIndex) : nullptr;
    const int begun = stage ? stage->roundsStarted : 0;
    // The caller must name the number of rounds already begun in this stage, 0 for the first.
    // After two rounds only replayNumber 2 passes, so a repeated request that still says 1 starts
    // nothing.
    if (wish.replayNumber != begun) return refused("OUT_OF_DATE");
    // The first round is no replay. With maxReplays 2 the counts 0, 1 and 2 pass, which makes
    // three rounds, and 3 is refused.
    if (begun > division->maxReplays) return refused("NO_REPLAY_LEFT");

    // Comes after all the refusals, so a refused request leaves the old round as it was. It must
    // precede the new round because the entry has room for one active match, and keepUp can settle
    // the old one only while its token is still there.
    giveUp(call, wish.tournamentId);
    const std::string matchId = RoundReferee::begin(call, roundIdBegins,
                                                    {.mode = PlayedIn::Tournament,
                                                     .eventId = wish.tournamentId,
                                                     .division = wish.division,
                                                     .stage = wish.stageIndex,
                                                     .usesMasteryPin = wish.usingMasteryPin});
    // The subscript creates the entry in the first round and finds the existing one, with its
    // counts for each stage, in later ones.
    TournamentEntry& entry = dataOf(call).activeEntries[wish.tournamentId];
    entry.tournamentId = wish.tournamentId;
    entry.division = wish.division;
    entry.tournamentInstanceId = entry.cohort.id = group.id();
    entry.activeMatch.emplace();
    entry.activeMatch->matchToken = call.player.get<TournamentRound>(matchId).token;
    entry.activeMatch->stageIndex = wish.stageIndex;
    ++entry.stages[wish.stageIndex].roundsStarted;
    // Needs the active match set above: keepUp returns at once when the token in the entry is not
    // that of the round. Here it puts the first row, still without holes, into the running table.
    keepUp(call, matchId);
    return {group.id(), std::make_shared<MatchInfo>(refereeOf(call, matchId)->info()), {}};
}

// Goes from the entry to the token of its active match, and from there to the ticket that knows
// the match ID. If a link is missing the result is empty, which giveUp and end take as no round.
std::string TournamentEntries::roundUnderWay(ServerPlayer& player, const std::string& tournamentId) const {
    const TournamentEntry* entry = entryOf(player, tournamentId);
    const auto& tickets = player.get<User>().matchUserData;
    const auto* ticket = entry && entry->activeMatch && tickets
                             ? tickets->activeMatches.get(entry->activeMatch->matchToken)
                             : nullptr;
    return ticket ? ticket->matchId : "";
}

// Gives nothing for an ID without the tournament prefix, a round this player does not have, or a
// tournament that is no longer in the plans. The empty ID from roundUnderWay fails at the prefix.
std::optional<RoundReferee> TournamentEntries::refereeOf(ServerCall& call, const std::string& matchId) {
    if (!matchId.starts_with(roundIdBegins) || !call.player.has<TournamentRound>(matchId)) return std::nullopt;
    const auto tournament = plans.find(call.player.get<TournamentRound>(matchId).eventId);
    if (!tournament) return std::nullopt;
    return std::optional<RoundReferee>(std::in_place, call, matchId, tournament->config);
}

// --- what follows from it

void TournamentEntries::keepUp(ServerCall& call, const std::string& matchId) {
    const TournamentRound& round = call.player.get<TournamentRound>(matchId);
    const TournamentEntry* present = entryOf(call.player, round.eventId);
    if (!present || !present->activeMatch || present->activeMatch->matchToken != round.token) return;  // long over
    const TournamentGroup group{plans.find(round.eventId), round.division};
    TournamentLeaderboard::Entry row = rowOfCard(call.player.id, round.holes, group.stage(round.stage));
    const Instant begin = group.tournament->config->stages[std::size_t(round.stage)].startTime;
    // Seconds from the start of the stage to the last hole: a hole finished 90 seconds after the
    // start gives 90. Without holes there is no such time, so it stays 0.
    row.submitIndex = round.holes.empty() ? 0 : int(toSeconds(round.lastHoleAt - begin));
    const bool isFinished = round.end == FinalMatchStatus::COMPLETE;
    const auto& played = tables.players(group, round.stage);
    const auto* rows = played.get(call.player.id);
    // A round cut off by the end of the stage still counts if the player has no best row yet. Its
    // row then stays as the running one, whereas a round that was given up leaves none.
    const bool keepsUnfinished = round.end == FinalMatchStatus::TIME_EXPIRED && !(rows && rows->best);
    tables.setRunning(group, round.stage, call.player.id,
                      !round.end || keepsUnfinished ? std::optional(row) : std::nullopt);
    if (isFinished) tables.addFinished(group, round.stage, row);

    // Gear is recorded once for each hole. If hole 2 is recorded and the round is at hole 3 it is
    // new; a second call at hole 3 finds it recorded and returns before dataOf marks the user as
    // changed.
    const bool isGearNew = round.gear && present->activeMatch->consumedBallHoleIndex != round.holeIndex();
    if (!round.end && !isGearNew) return;
    TournamentEntry& entry = dataOf(call).activeEntries[round.eventId];
    if (round.end) {
        // One that he has given up is played as well: the next one is a replay.
        if (round.end != FinalMatchStatus::TIME_EXPIRED) ++entry.stages[round.stage].roundsCompleted;
        entry.activeMatch.reset();
        return closeMatchTicket(call, round.token);
    }
    auto& match = *entry.activeMatch;
    match.consumedBallHoleIndex = match.consumedPinsHoleIndex = round.holeIndex();
    match.consumedBallAttempt = round.attempt;
    match.consumedBallId = round.gear->ballId;
    match.consumedPinIds = round.gear->pinIds;
}

void TournamentEntries::end(ServerCall& call, const std::string& matchId, FinalMatchStatus status) {
    auto referee = refereeOf(call, matchId);
    if (!referee) return;
    // The referee has to set the end status first, because keepUp reads it from the round to
    // choose between the tables.
    referee->end(status);
    keepUp(call, matchId);
}

// Returns whether there was a round to end. The cancelled round still raises roundsCompleted in
// keepUp.
bool TournamentEntries::giveUp(ServerCall& call, const std::string& tournamentId) {
    const std::string matchId = roundUnderWay(call.player, tournamentId);
    if (matchId.empty()) return false;
    end(call, matchId, FinalMatchStatus::USER_CANCELLED);
    return true;
}

// --- the end

void TournamentEntries::close(const Tournament& tournament, int stage) {
    for (auto& division : tournament.config->divisions) {
        const TournamentGroup group{plans.find(tournament.id), division.divisionType};
        // The IDs are collected beforehand because ending a round changes these same tables
        // through keepUp, which must not happen while they are being walked.
        std::vector<std::string> players;
        for (auto& [id, played] : tables.players(group, stage)) players.push_back(id);
        for (auto& id : players)
            if (ServerPlayer* player = server.findPlayer(id)) {
                ServerCall& call = server.callOf(*player);
                end(call, roundUnderWay(*player, tournament.id), FinalMatchStatus::TIME_EXPIRED);
            }
        // The rounds must have ended by now, so that rows of rounds that ran out of time are in
        // the table when it closes.
        tables.close(group, stage);
        for (auto& id : players) closeFor(group, stage, id);
    }
}

void TournamentEntries::closeFor(const TournamentGroup& group, int stage, const std::string& userId) {
    ServerPlayer* player = server.findPlayer(userId);
    if (!player || !entryOf(*player, group.tournament->id)) return;
    TournamentUserData& data = dataOf(server.callOf(*player));
    TournamentEntry& entry = data.activeEntries[group.tournament->id];
    entry.stages[stage].processed = true;
    // Only the last stage finishes the entry. With three stages, 0 and 1 return here and 2 goes
    // on.
    if (stage + 1 < group.tournament->stages()) return;
    // Copied before the erase below, since entry refers to the element in activeEntries that is
    // removed there. The oldest one is at the front, so a 21st pushes out the first.
    data.completedEntries.push_back(entry);
    if (data.completedEntries.size() > mostCompleted) data.completedEntries.erase(data.completedEntries.begin());
    data.activeEntries.erase(group.tournament->id);
}

}
