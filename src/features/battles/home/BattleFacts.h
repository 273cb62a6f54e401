#pragma once
#include "features/battles/BattleServiceApi.h"

// What a player wants to know of a battle before he enters it.
namespace Game {

// What it is to him at this moment, in one of its divisions.
enum class BattleEventState {
    NONE,
    UPCOMING,  // nobody can enter it yet, or he is in another division of it
    JOINABLE,
    JOINED_WAITING_FOR_START,  // the lobby is his place
    JOINED,                    // it runs, and he plays in it or has been put out
    IN_PROGRESS,               // without him
    OVER
};
BattleEventState stateOf(const BattleDivision& division);
bool isOutOfReach(const BattleDivision& division);  // his leagues have not brought him there yet
bool isOutOf(const BattleConfig& battle);           // he has been put out of it

// In his language.
namespace BattleFacts {

std::string holes(const BattleDivision& division);
std::string wind(const BattleDivision& division);
std::string needle(const BattleDivision& division);         // how much faster than usual it runs
std::string scoring(const BattleConfig& battle);            // "Your best 2 shots count"
std::string fee(const BattleDivision& division);            // with the picture of what it is paid in
std::string fewerAndFewer(const BattleDivision& division);  // "24 › 12 › 5 › 1"
std::string untilStart(const BattleConfig& battle);         // "04:35"; "2h 14m" when it is far away
std::string wayThere(const BattleDivision& division);       // to one that is out of reach: its first league

}

}
