/*
 * Takes players into tournament rounds and carries what happens there over to their entry, the
 * tables and the match ticket. play() settles the fee, ends any earlier round and begins a new
 * one. The round itself lies in the player's state and the entry in their record, and the match
 * token ties the two together. keepUp() brings entry and table in line with the round, so it has
 * to follow whatever changes the round. Ends of rounds come through endRound(), except for
 * tournaments that were called off, which leaveCalledOff() clears up itself.
 */
#include "features/tournaments/server/TournamentEntries.h"

#include <numeric>

#include "account/server/AccountPage.h"
#include "features/equipment/MasteryPinRules.h"
#include "features/equipment/server/GearPage.h"
#include "features/matches/server/MatchPage.h"
#include "features/news/server/Letters.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentUserData.h"
#include "server/ChangeRecord.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

// refereeOf() knows tournament rounds by this beginning, so changing it would cut players off from
// rounds already stored.
constexpr std::string_view roundIdBegins = "tournament-";
constexpr std::size_t mostRated = 5;                         // of a player's results in a division, the latest ones
constexpr float amongTheBest = 0.1f, inTheFirstHalf = 0.5f;  // of the field, on average

PlayTournamentCommand::Result refused(const char* why) {
    return {{}, nullptr, ServiceException{"", why, "tournament"}};
}

void spendMasteryPins(ServerCall& call, const TournamentGroup& group) {
    const int pins = MasteryPinCost::ofTournament(gameDataOf(call.server), *group.tournament->division(group.division));
    // If this fails the terms stay as they are, and play() goes on without the pin.
    if (!takeMasteryPins(call, pins)) return;
    auto& terms = call.player.change<TournamentTerms>(group.tournament->id);
    terms.usesMasteryPin = true;
    terms.masteryPins += pins;
}

}

// --- into a round

PlayTournamentCommand::Result TournamentEntries::play(ServerCall& call, const PlayTournamentCommand::Params& wish) {
    const TournamentGroup group{plans.find(wish.tournamentId), wish.division};
    const TournamentFee fee = feeOf(call, tables, group, wish);
    // Refusals and payment come before anything is changed about rounds, so a player who cannot
    // pay keeps the round that is under way.
    if (fee.refusal) return refused(fee.refusal);
    if (!payFee(call, fee, wish)) return refused("NOT_ENOUGH_CURRENCY");
    if (wish.usingMasteryPin) spendMasteryPins(call, group);
    // Set by rejoin(). The wish is used up once the fee is paid, and letting the player in makes
    // up for the missed cut.
    if (call.player.get<TournamentTerms>(wish.tournamentId).buysBackInto == wish.stageIndex) {
        call.player.change<TournamentTerms>(wish.tournamentId).buysBackInto.reset();
        tables.letIn(group, wish.stageIndex, call.player.id);
    }
    // Must come before beginRound, which overwrites the token of the active match; after that the
    // old round could no longer be found through the entry.
    endRound(call, wish.tournamentId, FinalMatchStatus::USER_CANCELLED);
    const std::string matchId = beginRound(call, group, wish.stageIndex);
    keepUp(call, matchId);
    return {group.id(), std::make_shared<MatchInfo>(refereeOf(call, matchId)->info()), {}};
}

std::string TournamentEntries::beginRound(ServerCall& call, const TournamentGroup& group, int stage) {
    const std::string& id = group.tournament->id;
    TournamentRound round{.mode = PlayedIn::Tournament, .eventId = id, .division = group.division, .stage = stage};
    // Read from the terms of the tournament, so pins paid for once also hold for later rounds in
    // it.
    round.usesMasteryPin = call.player.get<TournamentTerms>(id).usesMasteryPin;
    keepGround(server, groundNameOf(id), group.tournament->end());
    plans.keepDivisions(*group.tournament);
    const std::string matchId = RoundReferee::enterRound(call, roundIdBegins, std::move(round));

    // Must be worked out before the next line: the brackets there add an empty entry when there is
    // none, and tierOf would then read the tier from that.
    const int tier = tierOf(call, id, group.division);
    TournamentEntry& entry = changeRecord(call, &User::tournamentUserData).activeEntries[id];
    entry.tournamentId = id;
    entry.division = group.division;
    entry.cohort.tier = tier;
    entry.tournamentInstanceId = entry.cohort.id = group.id();
    // Starts afresh, so the gear noted for an earlier round cannot pass for that of this one.
    entry.activeMatch = TournamentUserData::ActiveMatchData{};
    entry.activeMatch->matchToken = call.player.get<TournamentRound>(matchId).token;
    entry.activeMatch->stageIndex = stage;
    entry.eliminatedStageIndex.reset();  // who has missed a cut is here because they have bought themselves back
    ++entry.stages[stage].roundsStarted;
    return matchId;
}

int TournamentEntries::tierOf(ServerCall& call, const std::string& tournamentId, DivisionType division) {
    // Within a tournament the tier stays fixed, even if the player's tour or rating changes
    // between rounds.
    if (const TournamentEntry* entry = tournamentEntryOf(call.player, tournamentId)) return entry->cohort.tier;
    const int tour = highestTourOf(call);
    const auto& data = call.player.get<User>().tournamentUserData;
    const auto* rating = data ? data->ratingData.get(division) : nullptr;
    if (!rating || rating->finalPercentiles.empty()) return tour;
    const auto& results = rating->finalPercentiles;
    const float average = std::accumulate(results.begin(), results.end(), 0.0f) / float(results.size());
    // Results are shares of the field, so low is good. On tour 3, an average of 0.08 gives tier 4,
    // 0.3 gives 3 and 0.6 gives 2. Tier 1 is the lowest, however poor the results.
    return average <= amongTheBest ? tour + 1 : average > inTheFirstHalf ? std::max(tour - 1, 1) : tour;
}

void TournamentEntries::setResults(ServerCall& call, DivisionType division,
                                   const std::vector<float>& finalPercentiles) {
    // Seven results give 2, so the first two are dropped; three give 0 and all stay. Taking the
    // smaller number first keeps the unsigned subtraction from wrapping round.
    const std::size_t old = finalPercentiles.size() - std::min(finalPercentiles.size(), mostRated);
    changeRecord(call, &User::tournamentUserData).ratingData[division].finalPercentiles = {
        finalPercentiles.begin() + std::ptrdiff_t(old), finalPercentiles.end()};
}

// Returns why it is refused, or null when it is granted. It only notes the wish; the price is
// settled when play() is called.
const char* TournamentEntries::rejoin(ServerCall& call, const std::string& tournamentId) {
    const auto tournament = plans.find(tournamentId);
    const TournamentEntry* entry = tournamentEntryOf(call.player, tournamentId);
    const auto stage = tournament ? tournament->stageOn(server.now()) : std::nullopt;
    if (!stage || !entry || !tournament->division(entry->division)) return "TOURNAMENT_NOT_OPEN";
    const bool hasPrice = TournamentGroup{tournament, entry->division}.stage(*stage).rebuyPrice.has_value();
    // Only the cut just before the open stage can be bought back: with stage 2 open, the player
    // must have gone out after stage 1. An entry without a missed cut is refused as well, since an
    // empty optional equals no number.
    if (!hasPrice || entry->eliminatedStageIndex != *stage - 1) return "NOT_QUALIFIED";
    call.player.change<TournamentTerms>(tournamentId).buysBackInto = stage;
    return nullptr;
}

std::string TournamentEntries::roundUnderWay(ServerPlayer& player, const std::string& tournamentId) {
    const TournamentEntry* entry = tournamentEntryOf(player, tournamentId);
    // The empty string stands for no round; refereeOf() turns it down because it lacks the
    // beginning of a round's id.
    return entry && entry->activeMatch ? matchOfTicket(player, entry->activeMatch->matchToken) : "";
}

std::optional<RoundReferee> TournamentEntries::refereeOf(ServerCall& call, const std::string& matchId) {
    if (!matchId.starts_with(roundIdBegins) || !call.player.has<TournamentRound>(matchId)) return std::nullopt;
    const TournamentRound& round = call.player.get<TournamentRound>(matchId);
    auto tournament = plans.find(round.eventId);
    if (!tournament) tournament = plans.findCalledOff(round.eventId);  // the client still asks how its round ended
    // Without this check RoundReferee would throw as soon as it needed the division.
    if (!tournament || !tournament->division(round.division)) return std::nullopt;
    return std::optional<RoundReferee>(std::in_place, call, matchId, tournament->config);
}

// --- what follows from it

void TournamentEntries::keepUp(ServerCall& call, const std::string& matchId) {
    const TournamentRound& round = call.player.get<TournamentRound>(matchId);
    const TournamentEntry* present = tournamentEntryOf(call.player, round.eventId);
    // A late action in an older round must not touch the entry, which belongs to a newer round by
    // then.
    if (!present || !present->activeMatch || present->activeMatch->matchToken != round.token) return;  // long over
    const TournamentGroup group{plans.find(round.eventId), round.division};
    if (!group.tournament || !group.tournament->division(round.division)) return;  // called off just now
    updateTable(call, group, round);

    // True once per hole, when gear has been taken but not yet noted. Other shots change the table
    // only and leave the player's record alone.
    const bool isGearNew = round.gear && present->activeMatch->consumedBallHoleIndex != round.holeIndex();
    if (!round.end && !isGearNew) return;
    TournamentEntry& entry = changeRecord(call, &User::tournamentUserData).activeEntries[round.eventId];
    if (!round.end) return keepGear(*entry.activeMatch, round);
    // A round that was given up counts as played: the next one is a replay.
    if (round.end != FinalMatchStatus::TIME_EXPIRED) ++entry.stages[round.stage].roundsCompleted;
    // From here on the check of the token above stops any further call for this round, so it is
    // not counted as completed twice.
    entry.activeMatch.reset();
    closeMatchTicket(call, round.token);
}

// The row of a round that time has ended stays, if it is all that the player has.
void TournamentEntries::updateTable(ServerCall& call, const TournamentGroup& group, const TournamentRound& round) {
    const std::string& userId = call.player.id;
    TournamentLeaderboard::Entry row = rowOfCard(userId, round.holes, group.stage(round.stage));
    const Instant begin = group.tournament->config->stages[std::size_t(round.stage)].startTime;
    // Seconds from the start of the stage to the last finished hole: ten minutes in gives 600.
    // Without a finished hole there is no such time, so it is 0.
    row.submitIndex = round.holes.empty() ? 0 : int(toSeconds(round.lastHoleAt - begin));
    const auto* played = tables.players(group, round.stage).get(userId);
    const bool isAllThereIs = round.end == FinalMatchStatus::TIME_EXPIRED && !(played && played->best);
    // The running row goes once the round is over, with the one exception above. A completed round
    // comes back as a finished row in the next line, while one given up leaves none.
    tables.setRunning(group, round.stage, userId, !round.end || isAllThereIs ? std::optional(row) : std::nullopt);
    if (round.end == FinalMatchStatus::COMPLETE) tables.addFinished(group, round.stage, row);
}

// Returns false when there was no round to end.
bool TournamentEntries::endRound(ServerCall& call, const std::string& tournamentId, FinalMatchStatus status) {
    const std::string matchId = roundUnderWay(call.player, tournamentId);
    auto referee = refereeOf(call, matchId);
    if (!referee) return false;
    referee->end(status);
    keepUp(call, matchId);
    return true;
}

void TournamentEntries::leaveCalledOff(ServerCall& call) {
    plans.catchUp();  // who is in one that has just ended gets its result
    const auto& data = call.player.get<User>().tournamentUserData;
    // Collected first, because the loop below erases from the very map that is walked through
    // here.
    std::vector<std::string> lost;
    if (data)
        for (auto& [id, entry] : data->activeEntries)
            if (plans.isLost(id, entry.division)) lost.push_back(id);
    for (auto& id : lost) {
        // A copy, since the entry is still needed while the round is ended and the record changes.
        const TournamentEntry entry = *tournamentEntryOf(call.player, id);
        // keepUp() does nothing once the tournament or its division can no longer be found, so the
        // ticket and the row in the table are cleared separately below.
        if (auto referee = refereeOf(call, roundUnderWay(call.player, id)))
            referee->end(FinalMatchStatus::TIME_EXPIRED);
        if (entry.activeMatch) closeMatchTicket(call, entry.activeMatch->matchToken);
        if (const auto tournament = plans.findCalledOff(id)) {
            tables.forget({tournament, entry.division}, call.player.id);
            tellCalledOff(call, tournament->config->imageUrl);
        } else {
            tellCalledOff(call);
        }
        giveFeesBack(call, id);
        changeRecord(call, &User::tournamentUserData).activeEntries.erase(id);
    }
}

}
