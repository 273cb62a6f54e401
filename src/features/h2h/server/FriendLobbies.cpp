/*
 * Carries challenges between friends, and from residents to players, up to a match or a refusal.
 * open() and challengeFrom() store a FriendLobby in the shared state, join() notes who has come
 * in, and begin() hands both entrants to the matchmaker. Without a match, a lobby ends in close(),
 * which tells the guest and refuses whoever waits in it, while stepOut() frees only the guest's
 * place. goOn() has to be called again and again, since it ends what has waited too long and lets
 * residents answer. The pauses between challenges, in resting and tooSoon, belong to this object
 * and not to the shared state.
 */
#include "features/h2h/server/FriendLobbies.h"

#include "analytics/server/PushedLines.h"
#include "features/h2h/TourRules.h"
#include "features/matches/MatchCommands.h"
#include "features/social/server/Friends.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/SocialPage.h"
#include "models/GlobalGameData.h"
#include "net/services/server/Maintenance.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr Duration hostReturns = 30s;                       // a lost connection does not end a challenge at once
constexpr Duration longestWait = std::chrono::minutes(10);  // the host's game gives up after nine
constexpr Duration residentWaits = std::chrono::minutes(9);
// A challenge covers whatever the guest is doing, so it does not come again at once.
constexpr Duration restsAfterNo = std::chrono::minutes(1);
constexpr Duration choosesTour = std::chrono::minutes(1);  // the host, after a look at the list of friends
constexpr float soonestAnswer = 5, latestAnswer = 20;      // seconds, of a resident
constexpr const char *cancelled = "CANCELLED_MATCH_REQUEST", *rejected = "REJECTED_MATCH_REQUEST";

// Kept beside the lobbies in the shared state, so the numbering goes on for as long as they do.
// Ids that open() gives out without a lobby count too.
struct FriendLobbyCount {
    int opened = 0;
    static void describe(Fields<FriendLobbyCount>& f) { f("opened", &FriendLobbyCount::opened); }
};

}

FriendLobbies::FriendLobbies(GameServer& server, Matchmaker& matchmaker) : server(server), matchmaker(matchmaker) {
    server.on<InitiateFriendMatchCommand>([this](ServerCall& call, const Challenge& challenge) {
        return InitiateFriendMatchCommand::Result{open(call, challenge)};
    });
    server.on<RejectUserLobbyInviteCommand>(
        [this](ServerCall& call, const RejectUserLobbyInviteCommand::Params& params) {
            decline(call, params.userLobbyId);
            return Empty();
        });
    // The guest's own copy stays new, so that the guest can accept it later.
    server.on<DeferMatchInviteCommand>([this](ServerCall& call, const DeferMatchInviteCommand::Params& params) {
        const FriendLobby* lobby = find(params.userLobbyId);
        // Only the guest of this lobby can put it off. For others, and for a lobby that has ended,
        // nothing changes.
        if (!lobby || lobby->guestId != call.player.id) return Empty();
        change(params.userLobbyId).guestDoes = params.gameState;
        tellHost(params.userLobbyId);
        return Empty();
    });
    // invite() does nothing while the guest is not on the server, so open challenges are sent
    // again at login.
    server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
        for (auto& id : ids())
            if (find(id)->guestId == player.id) invite(id);
    });
    server.hear<ResidentChallenges>(
        [this](ServerCall& call, const ResidentChallenges& deed) { challengeFrom(deed.residentId, call); });
}

// The pointer leads into the shared state and must not be used once the lobby is removed. begin()
// and close() therefore work on a copy.
const FriendLobby* FriendLobbies::find(const std::string& id) {
    return server.shared().has<FriendLobby>(id) ? &server.shared().get<FriendLobby>(id) : nullptr;
}

// --- what the guest sees

std::shared_ptr<UserLobby> FriendLobbies::shown(const std::string& id) const {
    // Reads the stored lobby, so whoever wants to show its last state has to call this before
    // removing it.
    const FriendLobby& lobby = server.shared().get<FriendLobby>(id);
    auto shown = std::make_shared<FriendMatchLobby>();
    shown->id = id;
    shown->creatorUserId = shown->friendUserId = lobby.hostId;
    shown->createTime = lobby.since;
    shown->matchConfigId = lobby.matchConfigId;
    if (!lobby.guestDoes.empty()) shown->gameStates[lobby.guestId] = lobby.guestDoes;
    return shown;
}

void FriendLobbies::tell(const std::string& userId, std::shared_ptr<UserLobby> lobby) {
    ServerPlayer* player = server.findPlayer(userId);
    if (!player) return;
    UserLobbyUpdatedMessage message;
    message.userLobby = std::move(lobby);
    player->push<MatchTopic>(std::move(message));
}

void FriendLobbies::tellHost(const std::string& id) {
    const FriendLobby& lobby = *find(id);
    const auto now = shown(id);
    // Only the host's copy names the host's request, and only after the host has come in. The
    // guest's copy from invite() goes without it.
    if (lobby.host) now->matchTokens[lobby.hostId] = lobby.host->requestId;
    tell(lobby.hostId, now);
}

// Comes before the host's request is refused, and says why it is.
void FriendLobbies::tellDeclined(const std::string& hostId, const std::string& guestId, const std::string& id) {
    // Built from the arguments alone, because join() also sends it for a challenge that came too
    // soon and never had a lobby.
    const auto declined = std::make_shared<FriendMatchLobby>();
    declined->id = id, declined->creatorUserId = hostId;
    declined->rejectedUserIds = {guestId}, declined->locked = true;
    tell(hostId, declined);
}

void FriendLobbies::invite(const std::string& id) {
    ServerPlayer* guest = server.findPlayer(find(id)->guestId);
    if (!guest) return;
    UserLobbyInvitesReceivedMessage message;
    message.userLobbies = {shown(id)};
    guest->push<MatchTopic>(std::move(message));
}

// --- from the challenge to the match

std::string FriendLobbies::newId() {
    return "lobby-" + std::to_string(++server.shared().change<FriendLobbyCount>().opened);
}

std::string FriendLobbies::add(FriendLobby lobby) {
    // The host's id and the guest are looked up first, because the lobby is moved into the shared
    // state below and its strings are then no longer to be relied on.
    const std::string id = newId(), hostId = lobby.hostId;
    ServerPlayer* guest = server.findPlayer(lobby.guestId);
    server.shared().change<FriendLobby>(id) = std::move(lobby);
    invite(id);
    // The lobby stands all the same: the guest hears of it at login.
    if (!guest) return id;
    const Resident* resident = findResident(server, hostId);
    pushLine(server, *guest, PushedLine::Challenge,
             resident ? resident->name : server.player(hostId).get<User>().username);
    return id;
}

bool FriendLobbies::isPossible(ServerCall& host, const Challenge& challenge) {
    const auto tour = tourOfMatch(gameDataOf(server), challenge.matchConfigId);
    if (!tour || !tour->friendChallengeEnabled) return false;
    if (!isTourOpen(gameDataOf(server), *tour, host.player.get<User>())) return false;
    // Stars invite their friends, but cannot be challenged.
    if (isStar(challenge.friendUserId) || !areFriends(server, host.player.id, challenge.friendUserId)) return false;
    // When two friends challenge each other, the first challenge counts. The other one is refused, and its host then
    // sees the first.
    return std::ranges::none_of(ids(), [&](auto& id) {
        return find(id)->hostId == challenge.friendUserId && find(id)->guestId == host.player.id;
    });
}

std::string FriendLobbies::open(ServerCall& host, const Challenge& challenge) {
    const std::string& hostId = host.player.id;
    // The same challenge once more, to the same friend on the same tour, gets the lobby that is
    // there already, with its age and the guest's answer unchanged.
    for (auto& id : ids()) {
        const FriendLobby& lobby = *find(id);
        const bool isSame = lobby.hostId == hostId && lobby.guestId == challenge.friendUserId &&
                            lobby.matchConfigId == challenge.matchConfigId;
        if (!isSame) continue;
        // A request from the first time would otherwise stay in the lobby. It is refused and the
        // place emptied, until join() brings the new one.
        if (lobby.host) matchmaker.refuse(*std::exchange(change(id).host, std::nullopt), cancelled);
        return id;
    }
    // A different challenge replaces the host's former ones. leave() does not call rest(), so a
    // change of tour with the same friend is not held up by this.
    leave(hostId);
    const auto rests = resting.find({hostId, challenge.friendUserId});
    const bool isTooSoon = rests != resting.end() && server.now() < rests->second;
    if (!isTooSoon && isPossible(host, challenge))
        return add({.hostId = hostId,
                    .guestId = challenge.friendUserId,
                    .matchConfigId = challenge.matchConfigId,
                    .since = server.now(),
                    .guestDoes = {}});
    // An id without a lobby: join() finds nothing under it and refuses the host. When it was too
    // soon, the id is remembered, so that join() can first tell the host who declined.
    const std::string id = newId();
    if (isTooSoon) tooSoon[hostId] = {id, challenge.friendUserId};
    return id;
}

void FriendLobbies::join(ServerCall& call, const std::string& id, const H2HEntrant& entrant) {
    const std::string& userId = call.player.id;
    const FriendLobby* lobby = find(id);
    if (!lobby || (lobby->hostId != userId && lobby->guestId != userId)) {
        const auto soon = tooSoon.find(userId);
        // Only the host's latest such attempt is remembered, so the id has to match. It is told
        // once and then forgotten.
        if (soon != tooSoon.end() && soon->second.lobbyId == id) {
            tellDeclined(userId, soon->second.guestId, id);
            tooSoon.erase(soon);
        }
        return matchmaker.refuse(entrant, rejected);
    }
    const auto tour = tourOfMatch(gameDataOf(server), lobby->matchConfigId);
    // The fee is only looked up, to see that this tour has one for the entrant's currency. Nothing
    // is taken here.
    const auto fee = tour ? feeOf(*tour, entrant.currency, Opponents::Friends) : std::nullopt;
    if (!fee) return matchmaker.refuse(entrant, "INVALID_DATA");
    FriendLobby& joined = change(id);
    if (joined.hostId == userId)
        joined.host = entrant;
    else
        joined.guest = entrant;
    // Whoever comes second begins the match, host or guest. After the first, the host is sent the
    // new state, also when it is the guest who came.
    if (joined.host && joined.guest)
        begin(id);
    else
        tellHost(id);
}

void FriendLobbies::begin(const std::string& id) {
    // A copy, because the lobby is removed before the matchmaker gets the entrants. Whatever the
    // start sets off can then no longer find this lobby and close it or begin it again.
    const FriendLobby lobby = *find(id);
    server.shared().remove<FriendLobby>(id);
    const auto tour = tourOfMatch(gameDataOf(server), lobby.matchConfigId);  // none if it was taken out meanwhile
    const auto opponents = isStar(lobby.hostId) ? Opponents::StarsGuest : Opponents::Friends;
    if (tour && matchmaker.begin(*tour, {*lobby.host, *lobby.guest}, opponents)) return;
    matchmaker.refuse(*lobby.host, rejected);  // a player who could not pay has been told so
    matchmaker.refuse(*lobby.guest, rejected);
}

// --- out of it

// After a challenge was declined or withdrawn, the host may not repeat it for a while.
void FriendLobbies::rest(const FriendLobby& over) {
    // Pauses that are over are cleared out with each new one, or the map would keep every pair
    // that ever had one. The limit itself counts as over, here as in open(): after a refusal at
    // 12:00:00, a challenge at 12:01:00 goes through.
    std::erase_if(resting, [this](auto& each) { return each.second <= server.now(); });
    resting[{over.hostId, over.guestId}] = server.now() + restsAfterNo;
}

void FriendLobbies::close(const std::string& id, const char* why) {
    // Copy and last view are made while the lobby still exists, and the requests are refused once
    // it is gone. The reason given is for the host. A guest who is in always gets the rejection.
    const FriendLobby lobby = *find(id);
    const auto withdrawn = shown(id);
    withdrawn->locked = true;
    tell(lobby.guestId, withdrawn);
    server.shared().remove<FriendLobby>(id);
    if (lobby.host) matchmaker.refuse(*lobby.host, why);
    if (lobby.guest) matchmaker.refuse(*lobby.guest, rejected);
}

void FriendLobbies::decline(ServerCall& call, const std::string& id) {
    const FriendLobby* lobby = find(id);
    if (lobby && lobby->hostId == call.player.id) return close(id, cancelled);  // the host has gone on without it
    if (!lobby || lobby->guestId != call.player.id) return;
    // No pause follows when the host withdraws above, only when the guest declines. The pointer is
    // used up to here and in the next line, since close() removes what it leads to.
    rest(*lobby);
    tellDeclined(lobby->hostId, lobby->guestId, id);
    close(id, rejected);
}

// Needs a guest who has come in, for the optional is read without a test: cancel() and leave()
// look first. The lobby stays open, and join() can fill the place again.
void FriendLobbies::stepOut(const std::string& id) {
    matchmaker.refuse(*std::exchange(change(id).guest, std::nullopt), cancelled);
}

bool FriendLobbies::cancel(const std::string& userId) {
    for (auto& id : ids()) {
        const FriendLobby& lobby = *find(id);
        // Both are worked out before anything changes the lobby. A guest who was invited but has
        // not come in does not count as waiting here.
        const bool isHost = lobby.hostId == userId, isGuest = lobby.guestId == userId && lobby.guest;
        if (!isHost && !isGuest) continue;
        rest(lobby);
        // Emptying the guest's place first gives the two different answers: the guest's request is
        // cancelled, and close() then has only the host's to reject.
        if (isGuest) stepOut(id);
        close(id, isHost ? cancelled : rejected);
        return true;
    }
    return false;
}

void FriendLobbies::leave(const std::string& userId) {
    // ids() returns a copy of the names, so lobbies can be removed while the loop runs. Unlike
    // cancel(), this goes through all of them and starts no pause.
    for (auto& id : ids()) {
        const FriendLobby& lobby = *find(id);
        if (lobby.hostId == userId)
            close(id, cancelled);
        else if (lobby.guestId == userId && lobby.guest)
            stepOut(id);
    }
}

void FriendLobbies::forget(const std::string& userId) {
    leave(userId);
    // After leave(), what is left are lobbies to which this player was invited. Their hosts would
    // wait for somebody who no longer comes.
    for (auto& id : ids())
        if (find(id)->guestId == userId) close(id, rejected);
}

// --- time

void FriendLobbies::goOn() {
    for (auto& id : ids())
        server.later({}, [this, id] {  // each in a call of its own
            // The names were gathered earlier, and a call before this one may have ended the
            // lobby.
            if (find(id)) goOn(id);
        });
}

void FriendLobbies::goOn(const std::string& id) {
    const FriendLobby& lobby = *find(id);
    if (!areFriends(server, lobby.hostId, lobby.guestId)) return close(id, rejected);
    const Duration age = server.now() - lobby.since;
    ServerPlayer* host = server.findPlayer(lobby.hostId);
    // A host who is no player is a resident, who has no connection to watch. Such a challenge ends
    // after nine minutes, or sooner if the two are already in a match together.
    if (!host) {
        if (age >= residentWaits || arePlaying(lobby.hostId, lobby.guestId)) close(id, cancelled);
        return;
    }
    // True only when the note is out of date: connected with an instant set, or away without one.
    // So the first moment of an absence is kept, and a return clears it. Lost at 0 s, back at 20 s
    // and lost again at 25 s, the host has until 55 s.
    if (host->isConnected() == lobby.hostAwaySince.has_value())
        change(id).hostAwaySince = host->isConnected() ? std::nullopt : std::optional(server.now());
    const bool isClosed = server.shared().get<Maintenance>().isClosedTo(lobby.hostId);
    if (isClosed || age >= longestWait || (lobby.hostAwaySince && server.now() - *lobby.hostAwaySince >= hostReturns))
        return close(id, cancelled);
    // A resident answers only when the host is in, because begin() needs both entrants.
    if (lobby.host && findResident(server, lobby.guestId)) goOnForResident(id);
}

void FriendLobbies::goOnForResident(const std::string& id) {
    const Instant now = server.now();
    if (!presenceOf(server, find(id)->guestId).connected) return;
    if (find(id)->residentActsAt && now < *find(id)->residentActsAt) return;
    FriendLobby& lobby = change(id);
    // Only a round that the host could see in the list comes first.
    const auto busyUntil = inTournamentUntil(*findResident(server, lobby.guestId), lobby.since - choosesTour);
    // Goes through one step at a time, over several looks. A resident in a tournament says so once
    // and waits until it ends. Another one draws a delay, say 8 seconds, and comes in at the first
    // look after it. As guestDoes and residentActsAt both stay set, the busy one comes in after
    // the round without drawing a delay as well.
    if (lobby.guestDoes.empty() && busyUntil && now < *busyUntil) {
        lobby.guestDoes = inTournament;
        lobby.residentActsAt = busyUntil;
        tellHost(id);
    } else if (!lobby.residentActsAt) {
        lobby.residentActsAt = now + seconds(server.random.between(soonestAnswer, latestAnswer));
    } else {
        lobby.guest = H2HEntrant{.userId = lobby.guestId};
        begin(id);
    }
}

// --- residents' challenges

void FriendLobbies::challengeFrom(const std::string& residentId, ServerCall& guest) {
    const std::string& id = guest.player.id;
    const H2HConfigItem* tour = highestTourFor(guest.player.get<User>(), residentId);
    if (!tour || !findResident(server, residentId) || arePlaying(residentId, id)) return;
    for (auto& lobby : ids())  // one challenge at a time is enough
        if (find(lobby)->guestId == id || find(lobby)->hostId == id) return;
    // The host's place is filled from the start, since a resident sends no request. The guest's
    // join() is then enough to begin the match.
    add({.hostId = residentId,
         .guestId = id,
         .matchConfigId = tour->matchConfigId,
         .since = server.now(),
         .guestDoes = {},
         .host = H2HEntrant{.userId = residentId}});
}

// On which the player can take up the resident's challenge. A star's guests pay nothing.
const H2HConfigItem* FriendLobbies::highestTourFor(const User& guest, const std::string& residentId) const {
    if (!guest.h2hUserData || !guest.globalProgress) return nullptr;
    const H2HConfigItem* highest = nullptr;
    for (auto& [number, tour] : gameDataOf(server).h2hConfig) {
        // Having exactly the cost is enough: with 500 coins a tour for 500 counts, and one for 501
        // does not.
        const bool canPay = isStar(residentId) || guest.globalProgress->virtualCoins >= tour->friendChallengeCoinCost;
        const bool isOpen = tour->friendChallengeEnabled && canPay && isTourOpen(gameDataOf(server), *tour, guest);
        // Compared by the tour's own number and not by its place in the map. The pointer belongs
        // to the game data, so the caller copies what it needs from it.
        if (isOpen && (!highest || tour->tour > highest->tour)) highest = tour.get();
    }
    return highest;
}

// Against each other, in a match or at its results.
bool FriendLobbies::arePlaying(const std::string& residentId, const std::string& guestId) const {
    return std::ranges::any_of(matchesOf(server, guestId),
                               [&](auto& match) { return isInMatch(server, match, residentId); });
}

bool FriendLobbies::isStar(const std::string& userId) const {
    const Resident* resident = findResident(server, userId);
    // The member hides the free function of the same name, so the namespace has to be given to
    // reach it.
    return resident && Game::isStar(server, *resident);
}

}
