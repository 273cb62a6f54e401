#include "features/tournaments/server/TournamentEntries.h"

#include <numeric>

#include "account/server/AccountPage.h"
#include "engine/math/ContentHash.h"
#include "features/equipment/MasteryPinCost.h"
#include "features/equipment/server/GearPage.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/matches/MatchUserData.h"
#include "features/news/server/Letters.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/service/ClubBoosts.h"
#include "features/tournaments/service/RewardScale.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr std::string_view roundIdBegins = "tournament-";
constexpr std::size_t mostCompleted = 20;  // entries that a document keeps of tournaments that are over
constexpr std::size_t mostRated = 5;       // of their results in a division, the latest ones
constexpr float amongTheBest = 0.1f, inTheFirstHalf = 0.5f;  // of the field, on average

TournamentUserData& dataOf(ServerCall& call) {
    auto& data = call.player.change<User>().tournamentUserData;
    if (!data) data = std::make_shared<TournamentUserData>();
    call.sideband().tournamentUserData = data;
    return *data;
}

const TournamentEntry* entryOf(ServerPlayer& player, const std::string& tournamentId) {
    const auto& data = player.get<User>().tournamentUserData;
    return data ? data->activeEntries.get(tournamentId) : nullptr;
}

// The row of the player's best round that counts; none without a finished one.
std::optional<TournamentLeaderboard::Entry> rowOf(const TournamentTables::Rows& rows, const std::string& userId) {
    const auto row = std::ranges::find(rows, userId, &TournamentLeaderboard::Entry::userId);
    return row == rows.end() || !row->rank ? std::nullopt : std::optional(*row);
}

int competitorsIn(const TournamentTables::Rows& rows) {
    return int(std::ranges::count_if(rows, [](auto& row) { return row.rank.has_value(); }));
}

// What the place in a stage is worth in the cup; none when the tournament does not count, or the player is in no cup.
std::optional<CrestalCupStats> countForCup(ServerCall& call, const Tournament& tournament, int stage,
                                           const TournamentLeaderboard::Entry& row) {
    std::optional<CrestalCupStats> stats;
    const TournamentConfigItem& config = *tournament.config;
    if (!config.zcPointsEnabled) return stats;
    call.server.tell(call, CupTournamentEnded{.end = config.stages.at(std::size_t(stage)).endTime,
                                              .result = {.tournamentId = tournament.id,
                                                         .name = config.name,
                                                         .displayName = config.displayName,
                                                         .imageUrl = config.imageUrl,
                                                         .stageIndex = stage,
                                                         .numStages = tournament.stages(),
                                                         .rank = *row.rank,
                                                         .tournamentScore = row.getOverallParScore(),
                                                         .tiebreakerPoints = row.getOverallTiebreaker()},
                                              .stats = stats});
    return stats;
}

PlayTournamentCommand::Result refused(const char* why) {
    return {{}, nullptr, ServiceException{"", why, "tournament"}};
}

}

// --- into a round

PlayTournamentCommand::Result TournamentEntries::play(ServerCall& call, const PlayTournamentCommand::Params& wish) {
    const TournamentGroup group{plans.find(wish.tournamentId), wish.division};
    const TournamentFee fee = feeOf(call, tables, group, wish);
    if (fee.refusal) return refused(fee.refusal);
    if (!payFee(call, fee, wish)) return refused("NOT_ENOUGH_CURRENCY");

    auto& terms = call.player.change<TournamentTerms>(wish.tournamentId);
    const int pins = wish.usingMasteryPin
                         ? MasteryPinCost::ofTournament(gameDataOf(server), *group.tournament->division(wish.division))
                         : 0;
    if (wish.usingMasteryPin && takeMasteryPins(call, pins)) terms.usesMasteryPin = true, terms.masteryPins += pins;
    const bool buysBack = terms.buysBackInto == wish.stageIndex;
    if (buysBack) terms.buysBackInto.reset(), tables.letIn(group, wish.stageIndex, call.player.id);
    giveUp(call, wish.tournamentId);
    TournamentRound round{.mode = PlayedIn::Tournament,
                          .eventId = wish.tournamentId,
                          .division = wish.division,
                          .stage = wish.stageIndex};
    round.usesMasteryPin = terms.usesMasteryPin;
    keepGround(server, groundNameOf(wish.tournamentId), group.tournament->end());
    const std::string matchId = RoundReferee::enterRound(call, roundIdBegins, std::move(round));
    const int tier = tierOf(call, wish.tournamentId, wish.division);
    TournamentEntry& entry = dataOf(call).activeEntries[wish.tournamentId];
    entry.tournamentId = wish.tournamentId;
    entry.division = wish.division;
    entry.cohort.tier = tier;
    entry.tournamentInstanceId = entry.cohort.id = group.id();
    entry.activeMatch.emplace();
    entry.activeMatch->matchToken = call.player.get<TournamentRound>(matchId).token;
    entry.activeMatch->stageIndex = wish.stageIndex;
    if (buysBack) entry.eliminatedStageIndex.reset();
    ++entry.stages[wish.stageIndex].roundsStarted;
    keepUp(call, matchId);
    return {group.id(), std::make_shared<MatchInfo>(refereeOf(call, matchId)->info()), {}};
}

int TournamentEntries::tierOf(ServerCall& call, const std::string& tournamentId, DivisionType division) {
    if (const TournamentEntry* entry = entryOf(call.player, tournamentId)) return entry->cohort.tier;
    const int tour = highestTourOf(call);
    const auto& data = call.player.get<User>().tournamentUserData;
    const auto* rating = data ? data->ratingData.get(division) : nullptr;
    if (!rating || rating->finalPercentiles.empty()) return tour;
    const auto& results = rating->finalPercentiles;
    const float average = std::accumulate(results.begin(), results.end(), 0.0f) / float(results.size());
    return average <= amongTheBest ? tour + 1 : average > inTheFirstHalf ? std::max(tour - 1, 1) : tour;
}

void TournamentEntries::setResults(ServerCall& call, DivisionType division,
                                   const std::vector<float>& finalPercentiles) {
    const std::size_t old = finalPercentiles.size() - std::min(finalPercentiles.size(), mostRated);
    dataOf(call).ratingData[division].finalPercentiles = {finalPercentiles.begin() + std::ptrdiff_t(old),
                                                          finalPercentiles.end()};
}

// Those who have missed a cut have a place, too.
void TournamentEntries::rate(ServerCall& call, const TournamentGroup& group, const TournamentTables::Rows& rows) {
    const auto placed = rowOf(rows, call.player.id);
    if (!placed) return;
    auto results = dataOf(call).ratingData[group.division].finalPercentiles;
    results.push_back(float(*placed->rank) / float(competitorsIn(rows)));
    setResults(call, group.division, results);
}

const char* TournamentEntries::rejoin(ServerCall& call, const std::string& tournamentId) {
    const auto tournament = plans.find(tournamentId);
    const TournamentEntry* entry = entryOf(call.player, tournamentId);
    const auto stage = tournament ? tournament->stageOn(server.now()) : std::nullopt;
    if (!stage || !entry) return "TOURNAMENT_NOT_OPEN";
    const bool hasPrice = TournamentGroup{tournament, entry->division}.stage(*stage).rebuyPrice.has_value();
    if (!hasPrice || entry->eliminatedStageIndex != *stage - 1) return "NOT_QUALIFIED";
    call.player.change<TournamentTerms>(tournamentId).buysBackInto = stage;
    return nullptr;
}

std::string TournamentEntries::roundUnderWay(ServerPlayer& player, const std::string& tournamentId) const {
    const TournamentEntry* entry = entryOf(player, tournamentId);
    const auto& tickets = player.get<User>().matchUserData;
    const auto* ticket =
        entry && entry->activeMatch && tickets ? tickets->activeMatches.get(entry->activeMatch->matchToken) : nullptr;
    return ticket ? ticket->matchId : "";
}

std::optional<RoundReferee> TournamentEntries::refereeOf(ServerCall& call, const std::string& matchId) {
    if (!matchId.starts_with(roundIdBegins) || !call.player.has<TournamentRound>(matchId)) return std::nullopt;
    const std::string& tournamentId = call.player.get<TournamentRound>(matchId).eventId;
    auto tournament = plans.find(tournamentId);
    if (!tournament) tournament = plans.findCalledOff(tournamentId);  // the client still asks how its round ended
    if (!tournament) return std::nullopt;
    return std::optional<RoundReferee>(std::in_place, call, matchId, tournament->config);
}

// --- what follows from it

void TournamentEntries::keepUp(ServerCall& call, const std::string& matchId) {
    const TournamentRound& round = call.player.get<TournamentRound>(matchId);
    const TournamentEntry* present = entryOf(call.player, round.eventId);
    if (!present || !present->activeMatch || present->activeMatch->matchToken != round.token) return;  // long over
    const TournamentGroup group{plans.find(round.eventId), round.division};
    if (!group.tournament) return;  // called off just now
    TournamentLeaderboard::Entry row = rowOfCard(call.player.id, round.holes, group.stage(round.stage));
    const Instant begin = group.tournament->config->stages[std::size_t(round.stage)].startTime;
    row.submitIndex = round.holes.empty() ? 0 : int(toSeconds(round.lastHoleAt - begin));
    const bool isFinished = round.end == FinalMatchStatus::COMPLETE;
    const auto& played = tables.players(group, round.stage);
    const auto* rows = played.get(call.player.id);
    const bool keepsUnfinished = round.end == FinalMatchStatus::TIME_EXPIRED && !(rows && rows->best);
    tables.setRunning(group, round.stage, call.player.id,
                      !round.end || keepsUnfinished ? std::optional(row) : std::nullopt);
    if (isFinished) tables.addFinished(group, round.stage, row);

    const bool isGearNew = round.gear && present->activeMatch->consumedBallHoleIndex != round.holeIndex();
    if (!round.end && !isGearNew) return;
    TournamentEntry& entry = dataOf(call).activeEntries[round.eventId];
    if (round.end) {
        // A round that was given up counts as played: the next one is a replay.
        if (round.end != FinalMatchStatus::TIME_EXPIRED) ++entry.stages[round.stage].roundsCompleted;
        entry.activeMatch.reset();
        return closeMatchTicket(call, round.token);
    }
    keepGear(*entry.activeMatch, round);
}

void TournamentEntries::end(ServerCall& call, const std::string& matchId, FinalMatchStatus status) {
    auto referee = refereeOf(call, matchId);
    if (!referee) return;
    referee->end(status);
    keepUp(call, matchId);
}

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
        std::vector<std::string> players;
        for (auto& [id, played] : tables.players(group, stage)) players.push_back(id);
        for (auto& id : players)
            closing(tournament.id, id, [&] {
                ServerPlayer* player = server.findPlayer(id);
                if (player)
                    end(server.callOf(*player), roundUnderWay(*player, tournament.id), FinalMatchStatus::TIME_EXPIRED);
            });
        tables.close(group, stage);
        for (auto& id : players) closing(tournament.id, id, [&] { closeFor(group, stage, id); });
        if (stage + 1 < tournament.stages()) continue;
        for (int earlier = 0; earlier < stage; ++earlier)  // those who missed a cut, or did not play on
            for (auto& [id, played] : tables.players(group, earlier))
                closing(tournament.id, id, [&, id = id] { completeEarlier(group, id); });
    }
}

void TournamentEntries::leaveCalledOff(ServerCall& call) {
    const auto& data = call.player.get<User>().tournamentUserData;
    std::vector<std::string> calledOff;
    if (data)
        for (auto& [id, entry] : data->activeEntries)
            if (plans.isCalledOff(id)) calledOff.push_back(id);
    for (auto& id : calledOff) {
        if (auto referee = refereeOf(call, roundUnderWay(call.player, id))) {
            referee->end(FinalMatchStatus::TIME_EXPIRED);
            closeMatchTicket(call, referee->round.token);
        } else if (const auto& round = entryOf(call.player, id)->activeMatch) {
            closeMatchTicket(call, std::string(round->matchToken));
        }
        if (const auto tournament = plans.findCalledOff(id)) {
            tables.forget({tournament, entryOf(call.player, id)->division}, call.player.id);
            tellCalledOff(call, tournament->config->imageUrl);
        }
        giveFeesBack(call, id);
        dataOf(call).activeEntries.erase(id);
    }
}

void TournamentEntries::completeEarlier(const TournamentGroup& group, const std::string& userId) {
    const std::string& tournamentId = group.tournament->id;
    ServerPlayer* player = server.findPlayer(userId);
    if (!player || !entryOf(*player, tournamentId)) return;
    ServerCall& call = server.callOf(*player);
    TournamentEntry& entry = dataOf(call).activeEntries[tournamentId];
    const bool hasHeard = entry.eliminatedStageIndex.has_value();  // when the cut was made
    if (!hasHeard) addGrant(call, newsOfEnd(call, group, entry), Reward());
    rate(call, group, tables.table(group, std::nullopt));
    complete(call, tournamentId);
}

void TournamentEntries::closeFor(const TournamentGroup& group, int stage, const std::string& userId) {
    ServerPlayer* player = server.findPlayer(userId);
    if (!player || !entryOf(*player, group.tournament->id)) return;
    ServerCall& call = server.callOf(*player);
    TournamentUserData& data = dataOf(call);
    TournamentEntry& entry = data.activeEntries[group.tournament->id];
    entry.stages[stage].processed = true;
    if (stage + 1 < group.tournament->stages()) {
        if (!tables.through(group, stage).contains(userId)) entry.eliminatedStageIndex = stage;
        auto grant = std::make_shared<TournamentStageRewardGrant>();  // pays nothing, only tells how it went
        grant->reason = GrantReason::tournamentStageComplete;
        grant->tournamentId = group.tournament->id, grant->stageIndex = stage;
        if (const auto row = rowOf(tables.table(group, stage), userId))
            grant->crestalCupStats = countForCup(call, *group.tournament, stage, *row);
        addGrant(call, grant, Reward());
        return;
    }
    reward(call, group, entry);
    complete(call, group.tournament->id);
}

void TournamentEntries::complete(ServerCall& call, const std::string& tournamentId) {
    TournamentUserData& data = dataOf(call);
    data.completedEntries.push_back(data.activeEntries[tournamentId]);
    if (data.completedEntries.size() > mostCompleted) data.completedEntries.erase(data.completedEntries.begin());
    data.activeEntries.erase(tournamentId);
    call.player.remove<TournamentTerms>(tournamentId);
}

// Tells a player that the tournament has ended. Those who win nothing hear it, too.
std::shared_ptr<TournamentRewardGrant> TournamentEntries::newsOfEnd(ServerCall& call, const TournamentGroup& group,
                                                                    TournamentEntry& entry) {
    auto grant = std::make_shared<TournamentRewardGrant>();
    grant->reason = GrantReason::tournamentComplete;
    TournamentRewardDefn& news = grant->tournamentRewardDefn;
    news.id = entry.rewardDefnId = std::int64_t(ContentHash().add(group.id()).value() >> 12);  // exact in JSON
    news.tournamentId = group.tournament->id;
    news.imageURL = pictureAddress(call, group.tournament->config->imageUrl);
    return grant;
}

void TournamentEntries::reward(ServerCall& call, const TournamentGroup& group, TournamentEntry& entry) {
    const auto rows = tables.table(group, std::nullopt);
    const auto placed = rowOf(rows, call.player.id);
    const auto grant = newsOfEnd(call, group, entry);
    if (!placed) {
        addGrant(call, grant, Reward());
        return;
    }
    EventEnded ended{
        .on = {.mode = PlayedIn::Tournament, .id = group.tournament->id, .stage = group.tournament->stages() - 1},
        .division = group.division,
        .rank = *placed->rank,
        .competitors = competitorsIn(rows)};
    rate(call, group, rows);
    entry.tiebreaker = placed->getOverallTiebreaker();
    grant->crestalCupStats = countForCup(call, *group.tournament, group.tournament->stages() - 1, *placed);
    TournamentRewardDefn& won = grant->tournamentRewardDefn;
    won.place = ended.rank;

    const auto& division = *group.tournament->division(group.division);
    const auto* tier = division.getRewardForCohortTier(entry.cohort.tier);
    for (auto& stage : division.stages) ended.holes += stage.numHoles();
    ended.bringsClubPoints = group.tournament->config->guildPointsEnabled;
    if (call.player.get<TournamentTerms>(group.tournament->id).usesMasteryPin) ended.boosts = masteryPinBoosts(call);
    BagRewardPreview promised = division.rewardPreview.value_or(BagRewardPreview());
    if (tier) promised = scaledFor(*tier, promised);
    const auto prize = std::ranges::find_if(promised.rewards, [&](auto& row) { return ended.rank <= row.maxRank; });
    Reward pays;
    if (prize != promised.rewards.end()) {
        if (prize->clubDefn) won.clubBagType = prize->clubDefn->bagType, won.clubMulti = prize->clubMulti;
        if (tier) won.rewardTier = *tier;
        pays = Reward(*prize);
        pays.boosts = ended.boosts;
        ended.coins = pays.certainCoins();
    }
    won.rewardBoosts = ended.boosts;
    for (const RewardBoost& boost : clubBoostsOf(division, entry.cohort.tier)) ended.boosts.push_back(boost);
    ended.grantId = addGrant(call, grant, pays);
    server.tell(call, ended);
}

}
