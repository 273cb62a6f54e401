#pragma once
#include <string>

#include "engine/time/Time.h"
#include "features/social/server/Residents.h"
#include "server/GameServer.h"

// Residents who get to know a player. A resident whom the player has met twice, in matches or in the club, asks to be
// friends. Residents also accept the player's requests, and now and then one of them challenges the player.
namespace Game {

void metResident(ServerCall& call, const std::string& residentId);
void residentAsked(ServerCall& call, const std::string& residentId);  // to be friends; answered within minutes
// The player has refused the resident, who never asks again.
void residentRefused(ServerCall& call, const std::string& residentId);
void welcomeByResidents(ServerCall& call);   // the player has come in
void forgetResidents(ServerPlayer& player);  // as if the player had met nobody
// Carry out what residents have planned up to now, in the order of its time, even if the server was not running then.
bool isResidentDue(ServerPlayer& player, Instant now);
void catchUpWithResidents(ServerCall& call);
// The residents whom the player has met and would know on the tee, the latest one first; none whom they have refused.
std::vector<std::string> residentsMet(ServerPlayer& player);
// One in four of those who are online plays a round of a tournament, and takes up no challenge until then. Friends see it.
std::optional<Instant> inTournamentUntil(const Resident& resident, Instant when);
bool hasRefusedResident(ServerPlayer& player, const std::string& residentId);

// What residents do with a player, told in that player's call like the deeds of players. Residents do all this by
// themselves. These are for code that wants one of them to do something now, such as a test:
//     server.tell(call, ResidentAsksToBeFriends{residentId});
struct ResidentComesOnline {  // even outside of their hours
    std::string residentId;
    engine::Duration stays = std::chrono::hours(1);
};
struct ResidentAsksToBeFriends {
    std::string residentId;
};
struct ResidentSendsGift {  // it can be claimed at once
    std::string residentId;
};
struct ResidentChallenges {  // to a match, on a tour that the player can pay
    std::string residentId;
};

}
