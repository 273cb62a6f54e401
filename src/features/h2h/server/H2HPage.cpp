/*
 * Takes the clients' requests for matches of two to the matchmaker, the friends' lobbies, the
 * rematches and the referee, and keeps all of them going by a timer. A join first ends the
 * player's search and then goes one of three ways: to a rematch, a friend's lobby or a new search.
 * Four times a second goOn() looks after lobbies, matches and matchmaker. It makes up for time in
 * which the server stood still, with the first look after a start treating stored matches by the
 * instant last noted in H2HSearches.
 */
#include "features/clubs/server/ChatPage.h"
#include "features/h2h/MatchDebugOptions.h"
#include "features/h2h/TourRules.h"
#include "features/h2h/server/FriendLobbies.h"
#include "features/h2h/server/H2HReferee.h"
#include "features/h2h/server/Rematches.h"
#include "features/h2h/service/H2HTopic.h"
#include "features/matches/server/MatchPage.h"
#include "features/social/SocialUserData.h"
#include "models/GlobalGameData.h"
#include "models/User.h"
#include "net/services/server/Maintenance.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration step = 250ms;       // between two looks at what is due
constexpr Duration longestPause = 3s;  // between them; after a longer one the server has slept, or its clock has leapt
constexpr Duration notesTheTime = 10s;
// The host may end the server for a repair. Until it runs again nobody can come back, so the match waits for that long.
constexpr Duration longestRepair = 1h;

// --- what testers change

SetTourValueCommand::Result setTour(ServerCall& call, const SetTourValueCommand::Params& values) {
    User& user = call.player.change<User>();
    if (!user.h2hUserData) user.h2hUserData = std::make_shared<H2HUserData>();
    // A number below 1 means tour 1. A tour that the game data does not have changes nothing.
    const int tour = std::max(values.tour, 1);
    if (isTester(call) && gameDataOf(call.server).h2hConfig.contains(tour)) {
        if (values.resetAll) user.h2hUserData->entries.clear();
        TourEntry& entry = user.h2hUserData->getTourEntry(tour);
        // maxTrophies is set along with the count, so a lower value brings both down: -5 gives 0
        // for each.
        if (values.trophies) entry.trophies = entry.maxTrophies = std::max(*values.trophies, 0);
    }
    return {user.h2hUserData};
}

SetH2HMatchDebugOptionsCommand::Result steerResident(ServerCall& call,
                                                     const SetH2HMatchDebugOptionsCommand::Params& wanted) {
    const auto refused = [](const char* why) {
        return SetH2HMatchDebugOptionsCommand::Result{false, ServiceException{why, "INVALID_DATA", "h2h"}};
    };
    if (!isTester(call)) return refused("Only for testers");
    if (!isInMatch(call.server, wanted.matchId, call.player.id)) return refused("There is no such match");
    H2HMatch& match = call.server.shared().change<H2HMatch>(wanted.matchId);
    if (std::ranges::none_of(match.sides, &H2HSide::isResident)) return refused("The opponent is a person");
    // Holing out can only be switched on and then stays on for this match, while slow play flips
    // with each request for it.
    match.residentHolesOut |= wanted.forceCpuHoleOut;
    match.residentPlaysSlowly ^= wanted.toggleSlowPlay;
    return {match.residentPlaysSlowly, {}};
}

// --- the page

// Matches of two: what clients ask, and what is due. Matchmaker.h brings two players together, FriendLobbies.h two
// friends, H2HReferee.h judges their match, and Rematches.h has what comes after it.
class H2HPage : public ServerPage {
public:
    explicit H2HPage(GameServer& gameServer) : server(gameServer) {
        // Only a player of the match gets a referee for it. It is built inside the optional, from
        // the server and the match's id.
        judgeMatches<H2HReferee>(server, [this](ServerCall& call, const std::string& matchId) {
            return isInMatch(server, matchId, call.player.id)
                       ? std::optional<H2HReferee>(std::in_place, server, matchId)
                       : std::nullopt;
        });
        server.hear<ChatEntered>([this](ServerCall& call, const ChatEntered& entry) {
            // Only ever adds a yes, so that a permission already given by another listener stays.
            entry.isAllowed |= isInMatch(server, entry.channelId, call.player.id);
        });
        server.hear<MatchUnderWayAsked>([this](ServerCall& call, const MatchUnderWayAsked& asked) {
            for (auto& id : matchesOf(server, call.player.id)) asked.isUnderWay |= !isOver(id);
        });
        server.receive<JoinH2HMatchRequest>(
            [this](ServerCall& call, const JoinH2HMatchRequest& request) { join(call, request); },
            [](ServerPlayer& player, const JoinH2HMatchRequest& request, const ServiceException& why) {
                JoinH2HMatchResponse response;
                response.requestId = request.id;
                response.exception = why;
                player.push<H2HTopic>(std::move(response));
            });
        server.receive<CancelH2HMatchRequest>([this](ServerCall& call, const CancelH2HMatchRequest&) {
            // The search is called off in any case. Rematches are asked only when the player
            // waited in no lobby.
            matchmaker.callOff(call.player.id);
            if (!lobbies.cancel(call.player.id)) rematches.callOff(call.player.id);
        });
        server.receive<RejectH2HRematchMatchRequest>(
            [this](ServerCall& call, const RejectH2HRematchMatchRequest& request) {
                // Asked in this order because isOver() reads the stored match, which has to exist.
                // A match still being played cannot be left this way.
                if (isInMatch(server, request.matchId, call.player.id) && isOver(request.matchId))
                    rematches.leaveResults(request.matchId, call.player.id);
            });
        server.on<SetTourValueCommand>(setTour);
        server.on<SetH2HMatchDebugOptionsCommand>(steerResident);
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) { begins(player); });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) {
            matchmaker.stop(player.id);
            lobbies.forget(player.id);
            rematches.leaveMatches(player.id);
            forgetResults(player);
        });
        server.every(step, [this] { goOn(); });
    }

private:
    bool isOver(const std::string& matchId) { return server.shared().get<H2HMatch>(matchId).endedAt.has_value(); }

    void join(ServerCall& call, const JoinH2HMatchRequest& request) {
        const H2HEntrant entrant{call.player.id, request.id, request.currencyType, request.usingMasteryPin};
        matchmaker.callOff(call.player.id);
        // A rematch refers to the match just played, so this way returns before any
        // leaveMatches().
        if (request.matchIdForRematch) return rematches.ask(call, *request.matchIdForRematch, entrant);
        if (request.userLobbyId) {
            rematches.leaveMatches(call.player.id);
            return lobbies.join(call, *request.userLobbyId, entrant);
        }
        lobbies.leave(call.player.id);
        const auto tour = tourOfMatch(gameDataOf(server), request.matchConfigId.value_or(""));
        const auto fee = tour ? feeOf(*tour, entrant.currency, Opponents::Found) : std::nullopt;
        if (!fee) return matchmaker.refuse(entrant, "INVALID_DATA");
        if (!isTourOpen(gameDataOf(server), *tour, call.player.get<User>()))
            return matchmaker.refuse(entrant, "FEATURE_LOCKED");
        if (!Matchmaker::canPay(call, *fee)) return matchmaker.refuse(entrant, "NOT_ENOUGH_CURRENCY");
        // Comes after all the checks, so that a refused player stays in the match whose results
        // are on the screen.
        rematches.leaveMatches(call.player.id);
        matchmaker.search(*tour, entrant);
    }

    // The player's client has started anew: it looks for no opponent, and shows only results that the player has not
    // seen.
    void begins(ServerPlayer& player) {
        matchmaker.callOff(player.id);
        lobbies.leave(player.id);
        for (auto& id : matchesOf(server, player.id)) {
            if (H2HReferee(server, id).callOffIfBroken()) continue;
            // The side is used without a test, because matchesOf() names only matches in which
            // this player has one.
            if (server.shared().change<H2HMatch>(id).sideOf(player.id)->hasReadTheEnd)
                rematches.leaveResults(id, player.id);
        }
        const auto& standing = player.get<User>().h2hUserData;
        if (!standing || !standing->activeMatch) return;
        // A copy, because closeMatch() resets the active match that holds this string.
        const std::string token = standing->activeMatch->matchToken;
        if (!isInMatch(server, matchOfTicket(player, token), player.id)) closeMatch(server.callOf(player), token);
    }

    // Both friends count how they stand, so the player's own record names all others who do.
    void forgetResults(ServerPlayer& gone) {
        const auto own = gone.get<User>().friendChallenge;
        if (!own) return;
        for (auto& [friendId, stats] : own->stats)
            if (ServerPlayer* other = server.findPlayer(friendId))
                if (auto& theirs = other->change<User>().friendChallenge) theirs->stats.erase(gone.id);
    }

    // --- time

    void goOn() {
        const Instant before = std::exchange(lastLook, server.now());
        // At the first look there is no earlier one, and the difference would be the whole time
        // since the clock's beginning. wake() deals with the time before the start, so no gap is
        // counted twice.
        const Duration pause = before == Instant() ? Duration() : server.now() - before;
        lobbies.goOn();
        const auto ids = server.shared().names<H2HMatch>();
        // Read before it is noted anew below, because wake() needs the instant from before the
        // sleep.
        const Instant lastSeen = server.shared().get<H2HSearches>().lastSeen;
        if (!std::exchange(hasWoken, true))
            for (auto& id : ids) wake(id, lastSeen);
        const bool isSetBack = lastSeen > server.now();
        // Noted every ten seconds and not at each look, which spares changes to the shared state.
        // If the clock was set back, the difference is below zero, and without the first condition
        // nothing would be noted until the clock had caught up.
        if (!ids.empty() && (isSetBack || server.now() - lastSeen >= notesTheTime))
            server.shared().change<H2HSearches>().lastSeen = server.now();
        for (auto& id : ids)
            server.later({}, [this, id, pause] { goOn(id, pause); });  // if one fails, the others go on
        matchmaker.goOn();
    }
    void goOn(const std::string& id, Duration pause) {
        // This runs in a later call, and the match may have been removed since the ids were
        // gathered.
        if (!server.shared().has<H2HMatch>(id)) return;
        H2HReferee referee(server, id);
        if (referee.callOffIfBroken()) return;
        // With a limit of 3 seconds, a pause of 5 moves the match along by the full 5, and one of
        // 2 is left as it is.
        if (pause > longestPause) referee.moveAlong(pause);  // nobody loses time in which they could not play
        if (referee.isOver())
            rematches.goOn(id);
        else
            referee.goOn();
    }

    // The server runs again. After a longer sleep, players count as away since it was last running.
    void wake(const std::string& id, Instant lastSeen) {
        H2HMatch& match = server.shared().change<H2HMatch>(id);
        match.isInterrupted = !match.endedAt;
        const Duration slept = server.now() - lastSeen;  // below 0 if a clock was wrong: nobody waits until then
        // After 20 minutes the match is moved along by 20 minutes. After two hours both sides
        // count as away since lastSeen, except one that was noted as away already, which keeps its
        // own instant.
        if (slept > longestRepair)
            for (H2HSide& side : match.sides) side.awaySince = side.awaySince.value_or(lastSeen);
        else
            H2HReferee(server, id).moveAlong(slept);
    }

    GameServer& server;
    // Has to stand before the two below, which are given a reference to it: members are built in
    // this order and destroyed in the reverse one.
    Matchmaker matchmaker{server};
    Rematches rematches{server, matchmaker};
    FriendLobbies lobbies{server, matchmaker};
    bool hasWoken = false;
    Instant lastLook{};
};
const ServerPageClass<H2HPage> h2hPage;

}

}
