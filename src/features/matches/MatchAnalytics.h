#pragma once
#include "features/matches/MatchSession.h"
#include "physics/ground/Wind.h"

// What analytics are told of every kind of match. Their names and values are looked for by others.
namespace Game {

class Ball;

namespace MatchAnalytics {

Json::Object joined(Json::Object one, const Json::Object& other);  // which wins
Json::Object hole();                                               // that is played, and from where
Json::Object startOfHole(const MatchSession& match, const std::string& mode, const Wind& wind);

double durationOf(const MatchSession& match, int holeIndex);  // seconds, or -1 when it has not been played through
// With the opponent's division, which his summary has; without an id he is a computer golfer, whose is -1.
void postWithDivision(const std::string& name, Json::Object told, const std::string& opponentId);

std::string lieOf(const Ball& ball, int strokes, bool isTieBreaker);  // where a shot of the player ended

}
}
