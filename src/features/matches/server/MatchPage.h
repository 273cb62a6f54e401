#pragma once
#include "features/matches/MatchEvents.h"
#include "features/matches/MatchUserData.h"
#include "models/User.h"
#include "server/GameServer.h"

// The way from clients to the page whose match it is, and back. A match belongs to the page that made up its id.
// Clients use the same commands for all matches; a page lets its referees answer (MatchReferee.h).
namespace Game {

using SentMatchEvents = std::vector<std::shared_ptr<MatchEvent>>;

// A player asks what the match is like.
struct MatchAsked {
    const std::string& matchId;
    std::optional<MatchInfo>& info;  // none: there is no such match, or the player is not in it
};
// A player listens from now on. After a restart of the game, the player's client does so again.
struct MatchFollowed {
    const std::string& matchId;
    SentMatchEvents& events;  // those that the player gets at once
};
// A player no longer listens. After the match's last event, that means that the player has read it.
struct MatchLeft {
    const std::string& matchId;
};
// A player has done something. The action is the player's own, or that of a computer golfer whom the player's client
// plays. In that case `userId` names the computer golfer, and the page checks that it is one.
struct MatchActed {
    const std::shared_ptr<UserMatchAction>& action;
};

// A player as the others see them, with a copy of the player's bag. The trophies by tour come from the player's
// document.
MatchPlayerInfo matchPlayerOf(ServerPlayer& player, bool usesMasteryPin);
void takeStanding(MatchPlayerInfo& info, const Map<int, TourEntry>& entries);

// The list of matches in the player's document.
void openMatchTicket(ServerCall& call, MatchTicket ticket);
void closeMatchTicket(ServerCall& call, const std::string& token);

// Whether the present run of the player's client listens. It may be cut off at the moment: then it hears everything
// later.
bool isListening(ServerPlayer& player, const std::string& matchId);
// Sends the events in one message to each of these players who listens. Others, such as computer golfers, are left out.
void tellMatch(GameServer& server, const std::string& matchId, const std::vector<std::string>& userIds,
               const SentMatchEvents& events);

// The id of the match to which a ticket in the player's document leads; empty when it is over.
inline std::string matchOfTicket(ServerPlayer& player, const std::string& token) {
    const auto& tickets = player.get<User>().matchUserData;
    const MatchTicket* ticket = tickets ? tickets->activeMatches.get(token) : nullptr;
    return ticket ? ticket->matchId : "";
}

}
