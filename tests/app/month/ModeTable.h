#pragma once
#include "MonthPlayer.h"

namespace Game {

// What each mode brings an average golfer of its tour or division: coins a minute, fees taken off. This golfer wins
// every second match, comes as far in battles as players do on average, and takes each place of a tournament equally
// often.
struct ModeRow {
    int tour = 0, fee = 0;
    double match = 0;               // with the bag that a winner gets
    double matchWithFullSlots = 0;  // with what the winner gets instead
    double freeRound = 0;           // The Heron Nine, once in each
    double round = 0, cup = 0;      // for a fee
    double battle = 0, starBattle = 0;
    std::string text() const;
};
std::vector<ModeRow> modeTable(MonthPlayer& player);  // the tours, each with the division of its number

}
