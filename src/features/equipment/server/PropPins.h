#pragma once
#include "features/equipment/PinServiceApi.h"
#include "features/progression/Deeds.h"
#include "models/Pins.h"
#include "server/GameServer.h"

// What prop pins pay: the pins with a task, such as a birdie. Tournaments and challenges pay with each hole, as soon as
// HolePlayed is told. A match of two pays at its end, for each pin's best result of all its holes:
//
//     MatchPay pays{.coins = share, .trophies = trophies, .mostTrophies = room};
//     payPins(call, played, pays);  // before MatchPlayed is told, so that it tells the sums
//
// A result says what was paid. So a pin that has paid nothing has no boost.
namespace Game {

struct MatchPay {
    int coins = 0, trophies = 0;
    int mostTrophies = 0;  // as many as the tour still has room for
};

// Adds what the pins pay. Points for the season and the club are given at once.
void payPins(ServerCall& call, const MatchPlayed& match, MatchPay& pays);

// The results of the latest plays are kept, one for each prop pin that was in use. A match has one for all its holes.
std::vector<PropPinResult> propPinResults(const ServerCall& call, const std::string& playId, int stage, int holeIndex);

// --- for GearPage

// Whether the pin can pay there at all; otherwise none is used up. `tour` is the one whose trophies are played for, or 0.
bool canPay(const ServerCall& call, const PropPinProgressionItem& pin, const Occasion& on, int tour);
// The pins that are in use from now on, until the next hole of a round uses up others.
void wearPins(ServerCall& call, const Occasion& on, const std::vector<std::string>& pinIds);

}
