#pragma once
#include "features/matches/MatchSession.h"
#include "physics/ground/Wind.h"

// What all kinds of matches report to analytics. Others look for these names and values, so they have to stay as they
// are.
namespace Game {

class Ball;

namespace MatchAnalytics {

// Where both have a name, the value of `other` counts.
Json::Object joined(Json::Object one, const Json::Object& other);
std::string withCapital(std::string name);
Json::Object hole();  // the one being played, and from where
Json::Object startOfHole(const MatchSession& match, const std::string& mode, const Wind& wind);

double durationOf(const MatchSession& match, int holeIndex);  // seconds, or -1 when it has not been played through
// Adds the opponent's division, which the opponent's summary has. Without an id, the opponent is a computer golfer,
// whose division is -1.
void postWithDivision(const std::string& name, Json::Object told, const std::string& opponentId);

std::string lieOf(const Ball& ball, int strokes, bool isTieBreaker);  // where a shot of the player ended

}
}
