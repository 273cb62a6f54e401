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

std::string lieOf(const Ball& ball, int strokes, bool isTieBreaker);  // where a shot of the player ended

}
}
