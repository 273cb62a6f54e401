#pragma once
#include "features/battles/BattleServiceApi.h"

// What a player wants to know about a battle before entering it.
namespace Game {

// What a battle is to the player at this moment, in one of its divisions.
enum class BattleEventState {
    NONE,
    UPCOMING,  // not open yet, or the player is in another division of it
    JOINABLE,
    JOINED_WAITING_FOR_START,  // the player's place is the lobby
    JOINED,                    // it runs; the player is in it, or already out
    IN_PROGRESS,               // it runs without the player
    OVER
};
BattleEventState stateOf(const BattleDivision& division);
bool isOutOfReach(const BattleDivision& division);  // the player's leagues do not open it yet
bool isOutOf(const BattleConfig& battle);           // the player has been put out of it

// Mostly texts in the player's language.
namespace BattleFacts {

std::string holes(const BattleDivision& division);
std::string wind(const BattleDivision& division);
std::string needle(const BattleDivision& division);         // how much faster than usual it runs
std::string scoring(const BattleConfig& battle);            // "Your best 2 shots count"
std::string fee(const BattleDivision& division);            // with the picture of what it is paid in
std::string fewerAndFewer(const BattleDivision& division);  // "24 › 12 › 5 › 1"
std::string untilStart(const BattleConfig& battle);         // "04:35"; "2h 14m" when it is far away
Instant end(const BattleConfig& battle);                    // at the latest
std::string wayThere(const BattleDivision& division);       // for a division out of reach: the league that opens it

}

}
