/*
 * Answers the challenge commands of players and takes each round from entry to reward. Playing
 * uses up a paid retry or takes a fee, opens a round through RoundReferee and keeps its ticket
 * token in the player's ChallengeEntry, where later calls find the round again. Played holes
 * gather in ChallengeFigures under the match id. Once the round has ended, keepUp hands a
 * completed one to complete, which updates bests, missions, rewards and the board, and then leave
 * clears what belonged to the round.
 */
#include "features/matches/server/MatchPage.h"
#include "features/store/server/EventMoney.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/challenge/ChallengeCommands.h"
#include "features/tournaments/server/ChallengeBoard.h"
#include "features/tournaments/server/ChallengeMissions.h"
#include "features/tournaments/server/RoundReferee.h"
#include "server/ChangeRecord.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"

namespace Game {

namespace {

// Goes to enterRound for new matches, and refereeOf turns away ids that do not begin with it.
constexpr std::string_view challengeIdBegins = "challenge-";
constexpr std::size_t rowsShown = 100;
constexpr Duration longestRound = std::chrono::days(365);  // a player may go on with one whenever they like

// For changes. Code that only looks, such as roundUnderWay, reads User::challenge instead and
// copes with there being none.
ChallengeUserData& challengesOf(ServerCall& call) { return changeRecord(call, &User::challenge); }

PlayChallengeCommand::Result notPlayed(const char* why) { return {nullptr, ServiceException{"", why, "challenge"}}; }

ServiceException unknownChallenge() { return {"", "UNKNOWN_CHALLENGE", "challenge"}; }

// Takes the fee that the player has chosen. An entry for real money was bought in the store before.
bool payEntry(ServerCall& call, const Challenge& challenge, std::optional<CurrencyType> currency) {
    if (challenge.isChallengeFree()) return true;
    // A player who names no currency is taken to mean real money.
    const auto fee =
        std::ranges::find(challenge.entryFees, currency.value_or(CurrencyType::RealMoney), &CurrencyPrice::currency);
    // A currency that the challenge has no fee in is refused, and no other fee is tried.
    if (fee == challenge.entryFees.end()) return false;
    // For real money a token matching the price is used up; any other currency is paid right now.
    return fee->currency == CurrencyType::RealMoney ? useEntryToken(challengesOf(call).realMoneyTokens, fee->price)
                                                    : pay(call, *fee);
}

class ChallengePage : public ServerPage {
public:
    explicit ChallengePage(GameServer& gameServer) : server(gameServer), board(server) {
        server.on<PlayChallengeCommand>(
            [this](ServerCall& call, const PlayChallengeCommand::Params& params) { return play(call, params); });
        server.on<GetChallengeStatsCommand>([this](ServerCall&, const Empty&) {
            GetChallengeStatsCommand::Result result;
            // The ids come from the game data, but a challenge that the board does not accept is
            // left out of the answer.
            for (auto& [id, challenge] : gameDataOf(server).challenges)
                if (const Challenge* known = board.find(id)) result.challengeStats[id] = board.stats(*known);
            return result;
        });
        server.on<GetChallengeLeaderboardCommand>([this](ServerCall&, const ChallengeCommand::Params& params) {
            GetChallengeLeaderboardCommand::Result result;
            if (const Challenge* challenge = board.find(params.challengeId))
                result.entries = board.best(*challenge, rowsShown);
            else
                result.exception = unknownChallenge();
            return result;
        });
        server.on<GetPlayerChallengeLeaderboardEntryCommand>(
            [this](ServerCall& call, const ChallengeCommand::Params& params) {
                GetPlayerChallengeLeaderboardEntryCommand::Result result;
                if (const Challenge* challenge = board.find(params.challengeId))
                    result.leaderboardEntry = board.rowOf(*challenge, call.player.id);
                else
                    result.exception = unknownChallenge();
                return result;
            });
        server.on<GetChallengeHoleShotTakenActionsCommand>(
            [this](ServerCall& call, const GetChallengeHoleShotTakenActionsCommand::Params& params) {
                GetChallengeHoleShotTakenActionsCommand::Result result;
                if (const Challenge* challenge = board.find(params.challengeId)) {
                    // The recordings are looked up for the ground of the player's own round, so
                    // that the featured shots belong to the same ground.
                    const std::string made = groundOf(server, roundUnderWay(call.player, challenge->id)).made;
                    result.shotData = featuredShots(server, *challenge, made, params.holeIndex, params.shotIndex);
                }
                return result;
            });

        server.on<CompleteChallengeDebugCommand>(
            [this](ServerCall& call, const CompleteChallengeDebugCommand::Params& params) {
                // For anyone but a tester this stays null, and the reply is the same empty one.
                const Challenge* challenge = isTester(call) ? board.find(params.challengeId) : nullptr;
                if (challenge) completeAtOnce(call, *challenge, params.score);
                return Empty();
            });

        // The figures are kept under the match id, so a new round starts from zero. The last hole
        // must be in them before keepUp sees the end of the round, because complete reads them
        // there.
        server.hear<HolePlayed>([](ServerCall& call, const HolePlayed& hole) {
            if (hole.on.mode == PlayedIn::Challenge) call.player.change<ChallengeFigures>(hole.on.id).add(hole);
        });
        judgeMatches<RoundReferee>(
            server, [this](ServerCall& call, const std::string& id) { return refereeOf(call, id); },
            [this](ServerCall& call, const RoundReferee& referee) {
                // Another player sees this under the match of their own round in the same
                // challenge; the id is empty for someone without one.
                referee.showToOthers([&](ServerPlayer& other) { return roundUnderWay(other, referee.round.eventId); });
                keepUp(call, referee.id, referee.round);
            });

        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            UnlockedChallengesUpdatedMessage unlocked;
            // All challenges in the game data are announced as unlocked, even closed ones. Whether
            // one can be entered is decided in play.
            for (auto& [id, challenge] : gameDataOf(server).challenges) unlocked.unlockedChallengeIds.insert(id);
            player.push<ChallengeTopic>(std::move(unlocked));
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { board.forget(player.id); });
    }

private:
    // --- into a round

    PlayChallengeCommand::Result play(ServerCall& call, const PlayChallengeCommand::Params& wish) {
        const Challenge* challenge = board.find(wish.challengeId);
        // Comes before anything is paid or given up, so a refusal here changes nothing.
        if (!challenge || !isOpen(*challenge)) return notPlayed("CHALLENGE_NOT_OPEN");
        const std::string running = roundUnderWay(call.player, wish.challengeId);
        if (!running.empty()) {
            const TournamentRound& round = call.player.get<TournamentRound>(running);
            // As long as there is neither a hole nor a shot, the same round is handed back, with
            // no fee and no retry used.
            const bool isUntouched = round.holes.empty() && round.shots.empty();
            if (isUntouched) return {infoOf(call, running), {}};  // the player has pressed twice
        }
        const auto& before = call.player.get<User>().challenge;
        const auto* known = before ? before->entries.get(wish.challengeId) : nullptr;
        const int left = known ? known->retriesRemaining : 0;
        // Only a player without retries pays. This has to come before giveUp: when the payment
        // fails, the round under way is still there to go on with.
        if (left == 0 && !payEntry(call, *challenge, wish.currencyType)) return notPlayed("NOT_ENOUGH_CURRENCY");
        if (!running.empty()) giveUp(call, running);

        const auto division = challenge->challengeTournament.tournamentConfig->divisions.at(0).divisionType;
        // The ground and the entry below both need this id, so the round is entered first.
        const std::string matchId = RoundReferee::enterRound(
            call, challengeIdBegins, {.mode = PlayedIn::Challenge, .eventId = challenge->id, .division = division});
        keepGround(server, matchId, server.now() + longestRound);
        ChallengeEntry& entry = challengesOf(call).entries[challenge->id];
        // This round uses one attempt. With 3 attempts per purchase, a paid entry leaves 2, the
        // next round 1 and the one after it 0, and then a fee is due again. A purchase is worth at
        // least one attempt, even if the data says 0.
        entry.retriesRemaining = (left > 0 ? left : std::max(challenge->attemptsPerPurchase, 1)) - 1;
        // Starts afresh, so that nothing noted about the gear of an earlier round carries over.
        entry.activeMatch = TournamentUserData::ActiveMatchData{};
        entry.activeMatch->matchToken = call.player.get<TournamentRound>(matchId).token;
        return {infoOf(call, matchId), {}};
    }

    // A missing time sets no limit on its side. The opening moment itself is still too early,
    // while the closing moment is still in time.
    bool isOpen(const Challenge& challenge) const {
        const auto& data = challenge.metadata;
        const bool hasBegun = !data || !data->availableTime || server.now() > *data->availableTime;
        return hasBegun && (!challenge.closeTime || server.now() <= *challenge.closeTime);
    }

    // Call it only with a challenge match of this player, because the referee is used without
    // asking whether there is one.
    std::shared_ptr<MatchInfo> infoOf(ServerCall& call, const std::string& matchId) {
        return std::make_shared<MatchInfo>(refereeOf(call, matchId)->info());
    }

    // The match of the player's present round; empty without one.
    static std::string roundUnderWay(ServerPlayer& player, const std::string& challengeId) {
        const auto& data = player.get<User>().challenge;
        const auto* entry = data ? data->entries.get(challengeId) : nullptr;
        // The entry holds only the ticket's token, which is turned into the match id here.
        return entry && entry->activeMatch ? matchOfTicket(player, entry->activeMatch->matchToken) : "";
    }

    // None when the round is another player's, or not one of a challenge.
    std::optional<RoundReferee> refereeOf(ServerCall& call, const std::string& matchId) {
        // The player must be known to have the round before the next line reads it.
        if (!matchId.starts_with(challengeIdBegins) || !call.player.has<TournamentRound>(matchId)) return std::nullopt;
        const Challenge* challenge = board.find(call.player.get<TournamentRound>(matchId).eventId);
        if (!challenge) return std::nullopt;
        // Builds the referee in its place inside the optional, with no temporary one to move or
        // copy.
        return std::optional<RoundReferee>(std::in_place, call, matchId,
                                           challenge->challengeTournament.tournamentConfig);
    }

    // --- what follows from it

    void keepUp(ServerCall& call, const std::string& matchId, const TournamentRound& round) {
        if (!round.end) {
            // The entry is there because play made it when the round began.
            const auto& match = call.player.get<User>().challenge->entries.at(round.eventId).activeMatch;
            // Looks before it writes: the record is opened for a change only when the hole noted
            // in it is not the present one.
            const bool isGearNew = round.gear && match && match->consumedBallHoleIndex != round.holeIndex();
            if (isGearNew) keepGear(*challengesOf(call).entries[round.eventId].activeMatch, round);
            return;
        }
        ChallengeEntry& entry = challengesOf(call).entries[round.eventId];
        // A round that ended in any other way earns no score and no missions, but still has to be
        // left.
        if (round.end == FinalMatchStatus::COMPLETE) {
            MatchScorecard::PlayerScorecard card;
            card.holeScores = round.holes;
            // The challenge is there, since refereeOf found it for this round. This must run
            // before leave, which removes the figures.
            complete(call, *board.find(round.eventId), card, call.player.get<ChallengeFigures>(matchId), entry);
        }
        leave(call, matchId, round, entry);
    }

    // Ends a round in favour of a new one. The scorecards and missions stay as they were, as
    // complete is not called.
    void giveUp(ServerCall& call, const std::string& matchId) {
        auto referee = refereeOf(call, matchId);
        referee->end(FinalMatchStatus::USER_CANCELLED);
        leave(call, matchId, referee->round, challengesOf(call).entries[referee->round.eventId]);
    }

    // Takes back what play set up for the round: figures, ground, active match and ticket.
    // Retries, best scores and missions stay in the entry.
    static void leave(ServerCall& call, const std::string& matchId, const TournamentRound& round,
                      ChallengeEntry& entry) {
        call.player.remove<ChallengeFigures>(matchId);
        leaveGround(call.server, matchId);
        entry.activeMatch.reset();
        closeMatchTicket(call, round.token);
    }

    // For testers: as if the player had finished a round with this score against par.
    void completeAtOnce(ServerCall& call, const Challenge& challenge, int score) {
        const auto& holes = challenge.challengeTournament.tournamentConfig->divisions.at(0).stages.at(0).holeInfo;
        MatchScorecard::PlayerScorecard card;
        ChallengeFigures figures;
        for (std::size_t i = 0; i < holes.size(); ++i) {
            HolePlayed hole;
            hole.on = {.mode = PlayedIn::Challenge, .id = challenge.id};
            hole.on.par = holes[i].par;
            // Gives each hole its share of what is left. A score of 5 over 18 holes adds nothing
            // until five holes remain, and then one stroke to each. The cast keeps the division
            // signed, which scores under par need.
            hole.strokes = std::max(1, hole.on.par + score / int(holes.size() - i));
            // Takes off what the hole really got, so a share cut short by the minimum of one
            // stroke passes on to later holes.
            score -= hole.score();
            figures.add(hole);
            card.holeScores.push_back({.strokes = hole.strokes, .holeCompleted = true});
        }
        complete(call, challenge, card, figures, challengesOf(call).entries[challenge.id]);
    }

    void complete(ServerCall& call, const Challenge& challenge, const MatchScorecard::PlayerScorecard& card,
                  const ChallengeFigures& figures, ChallengeEntry& entry) {
        const std::string& userId = call.player.id;
        // The first finished round is the best one without a comparison.
        if (!entry.bestScorecard ||
            isBetterRound(rowOfRound(challenge, userId, card), rowOfRound(challenge, userId, *entry.bestScorecard)))
            entry.bestScorecard = card;
        entry.latestScorecard = card;
        ++entry.timesCompleted;

        for (const ChallengeMission& mission : challenge.missions) {
            const float value = figures.of(mission.missionType);
            const auto* before = entry.missionStats.get(mission.missionId);
            const bool isBest = !before || isBetterFor(mission.missionType, value, before->bestValue);
            // Must be read before the next line, which overwrites the entry that before points to.
            const float best = isBest ? value : before->bestValue;
            entry.missionStats[mission.missionId] = {best, value};
            // This round alone has to meet the requirement, and a mission already in the list is
            // not rewarded again.
            if (!fulfils(mission, value) || std::ranges::count(entry.missionsCompleted, mission.missionId)) continue;
            entry.missionsCompleted.push_back(mission.missionId);
            reward(call, challenge, mission);
        }
        // Comes after the loop, so that missions completed just now count. Comparing sizes is
        // enough because the loop adds an id only once.
        board.add(challenge, userId, card, entry.missionsCompleted.size() == challenge.missions.size());
    }

    static void reward(ServerCall& call, const Challenge& challenge, const ChallengeMission& mission) {
        const auto* item = gameDataOf(call.server).rewards.get(mission.rewardId);
        auto grant = std::make_shared<ChallengeRewardGrant>();
        grant->reason = GrantReason::challengeComplete;
        grant->challengeRewardDefn.challengeId = challenge.id;
        grant->challengeRewardDefn.missionId = mission.missionId;
        // With an unknown reward id the grant still goes out, naming the mission but with an empty
        // reward.
        if (item) grant->rewardItem = *item;
        addGrant(call, grant, item ? Reward(*item) : Reward());
    }

    // Has to stand before board: members are set up in this order, and the board is built from
    // this one.
    GameServer& server;
    ChallengeBoard board;
};
const ServerPageClass<ChallengePage> challengePage;

}

}
