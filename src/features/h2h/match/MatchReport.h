#pragma once
#include <set>

#include "features/h2h/match/ComputerOpponent.h"
#include "features/h2h/match/MatchSides.h"

namespace Game {

// Reports a match of two to analytics. Others look for these names and values, so they have to stay as they are.
class MatchReport {
public:
    MatchReport() = default;
    MatchReport(H2HMatchSessionPointer match, std::string mode);  // which begins now

    Ref<ComputerOpponent> computer;  // none against a person

    void startOfHole(int holeIndex, const Wind& wind, const Ball& ball) const;
    Json::Object endOfShot(int holeIndex, const Ball& ball, int strokes);
    void tie(const MatchSides& sides, int playedHoleIndex) const;
    void forfeit() const;
    void rematch() const;
    void leaving(int strokes) const;
    void thinks(int holeIndex) const;  // the computer golfer begins to
    void thought(const ComputerOpponent::Report& thought, const Vec3& cup) const;
    void diagnostics(const std::string& reason, int holeIndex, int shotIndex) const;
    void enter(std::string_view state, int number);  // for the diagnostics: all that the mode went through

private:
    std::string result() const;  // "win", "lose" or "forfeit"
    Json::Object ofComputer(int holeIndex) const;

    H2HMatchSessionPointer match;
    std::string mode;
    Instant start{};
    int trophiesBefore = 0, pinsBefore = 0;
    std::set<std::string> bagsBefore;
    std::string lieEnd, timeline, timelineInt;
};

}
