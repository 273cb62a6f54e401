#pragma once
#include "server/GameServer.h"

// Residents who get to know a player. Whom he has met twice, in matches or in his club, asks to be his friend; they
// take his requests, and now and then one challenges him.
namespace Game {

void metResident(ServerCall& call, const std::string& residentId);
void residentAsked(ServerCall& call, const std::string& residentId);    // to be friends; he answers within minutes
void residentRefused(ServerCall& call, const std::string& residentId);  // he never asks again
void welcomeByResidents(ServerCall& call);                              // the player has come in
void forgetResidents(ServerPlayer& player);                             // as if he had met nobody
// What they have done by now, in its order, also while the server slept.
bool isResidentDue(ServerPlayer& player, Instant now);
void catchUpWithResidents(ServerCall& call);
// Whom he has met, the last one first: he would know them on the tee.
std::vector<std::string> residentsMet(ServerPlayer& player);
bool hasResidentFriendWaiting(ServerPlayer& player);  // one has asked him before, or is about to

}
