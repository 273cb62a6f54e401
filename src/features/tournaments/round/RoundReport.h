#pragma once
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

class Ball;

// What analytics hear of a round. Others search for these names and values, so they have to stay the same.
class RoundReport {
public:
    RoundReport() = default;
    RoundReport(TournamentMatchSessionPointer match, TournamentInfoPointer tournament)
        : match(std::move(match)), tournament(std::move(tournament)) {}

    int tieBreakerScore = 0;  // of the last shot

    void startOfHole(const std::string& mode, const Wind& wind) const;
    Json::Object endOfShot(const Ball& ball, int strokes, int holeIndex, bool isPractice);
    void end(const std::string& mode, bool isTimedOut) const;

private:
    TournamentMatchSessionPointer match;
    TournamentInfoPointer tournament;
    std::string lieStart = "tee";
};

}
