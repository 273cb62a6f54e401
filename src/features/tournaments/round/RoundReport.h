#pragma once
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

class Ball;

// What analytics are told of a round. Their names and values are looked for by others.
class RoundReport {
public:
    RoundReport() = default;
    RoundReport(TournamentMatchSessionPointer match, TournamentInfoPointer tournament)
        : match(std::move(match)), tournament(std::move(tournament)) {}

    int tieBreakerScore = 0;  // that the last shot has brought

    void startOfHole(const std::string& mode, const Wind& wind) const;
    Json::Object endOfShot(const Ball& ball, int strokes, int holeIndex, bool isPractice);
    void end(const std::string& mode, bool isTimedOut) const;

private:
    TournamentMatchSessionPointer match;
    TournamentInfoPointer tournament;
    std::string lieStart = "tee";
};

}
