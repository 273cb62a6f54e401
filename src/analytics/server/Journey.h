#pragma once
#include "server/GameServer.h"

namespace Game {

// All that is told of a person, from whichever service: a player, or a device on which nobody has signed in yet.
// Each thing has a name, its time, the service and a value.
void addToJourney(GameServer& server, const std::string& person, const std::string& service, const std::string& name,
                  Json value = {});
// As they come in a batch of a device, each with a time of its own.
void addToJourney(GameServer& server, const std::string& person, const std::string& device, Json::List events);
// Somebody without a name has become a player: what he did is the player's.
void joinJourneys(GameServer& server, const std::string& person, const std::string& player);

std::vector<Json> journeyOf(GameServer& server, const std::string& person);  // in the order of time
void forgetJourney(GameServer& server, const std::string& person);
void forgetOldJourneys(GameServer& server);

// How many people have reached each step of the tutorial and of their first day, the most first.
std::vector<std::pair<std::size_t, std::string>> reachedSteps(GameServer& server);

}
