#pragma once
#include "features/matches/MatchEvents.h"
#include "features/matches/MatchUserData.h"
#include "models/User.h"
#include "server/GameServer.h"

// The way from clients to the page whose match it is, and back. A match belongs to the page that made up its id.
// Clients ask by the same commands for all of them; a page lets its referees answer (MatchReferee.h).
namespace Game {

using SentMatchEvents = std::vector<std::shared_ptr<MatchEvent>>;

// A player wants to know what the match is like.
struct MatchAsked {
    const std::string& matchId;
    std::optional<MatchInfo>& info;  // none: there is no such match, or it is not his
};
// A player listens from now on. Whoever was killed and has come back does so again.
struct MatchFollowed {
    const std::string& matchId;
    SentMatchEvents& events;  // that he gets at once
};
// A player no longer listens. After a match's last event that says that he has read it.
struct MatchLeft {
    const std::string& matchId;
};
// A player has done something. It is his own action, or a computer golfer's, whom his client plays: `userId` then names
// that one, and the page looks whether he is one.
struct MatchActed {
    const std::shared_ptr<UserMatchAction>& action;
};

// A player as the others see him, with a copy of his bag. His trophies by tour stand in his document.
MatchPlayerInfo matchPlayerOf(ServerPlayer& player, bool usesMasteryPin);
void takeStanding(MatchPlayerInfo& info, const Map<int, TourEntry>& entries);

// The list of matches in the player's document.
void openMatchTicket(ServerCall& call, MatchTicket ticket);
void closeMatchTicket(ServerCall& call, const std::string& token);

// Whether the player's present run of the client listens. It may be cut off at the moment: then it hears all later.
bool isListening(ServerPlayer& player, const std::string& matchId);
// Goes out in one message to each of these players who listens; others, such as computer golfers, are left out.
void tellMatch(GameServer& server, const std::string& matchId, const std::vector<std::string>& userIds,
               const SentMatchEvents& events);

}
