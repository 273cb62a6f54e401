#pragma once
#include "features/matches/MatchSession.h"

namespace Game {

// What an event of a match says, for the support: its time, its kind and its figures.
std::string textOf(const MatchEvent& event, const MatchSession& match);

}
