#pragma once
#include "server/GameServer.h"

namespace Game {

// Adds an event to a person's journey, whichever service it comes from. The person is a player, or a device on which
// nobody has signed in yet. Each event has a name, a time, the service and a value.
void addToJourney(GameServer& server, const std::string& person, const std::string& service, const std::string& name,
                  Json value = {});
// Adds the events of a device's batch, each with a time of its own.
void addToJourney(GameServer& server, const std::string& person, const std::string& device, Json::List events);
// Call this when an unknown person has become a player. Everything that they did then belongs to the player.
void joinJourneys(GameServer& server, const std::string& person, const std::string& player);

std::vector<Json> journeyOf(GameServer& server, const std::string& person);  // sorted by time
void forgetJourney(GameServer& server, const std::string& person);
void forgetOldJourneys(GameServer& server);

// How many people have reached each step of the tutorial and of their first day, the highest number first.
std::vector<std::pair<std::size_t, std::string>> reachedSteps(GameServer& server);

}
