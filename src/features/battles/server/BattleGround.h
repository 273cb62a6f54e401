#pragma once
#include "models/BattleConfig.h"
#include "server/RecordedGolf.h"

namespace Game {

// The places of a hole from which battles are played, and the shots that were recorded there ahead of time.
class BattleGround {
public:
    struct Shot {
        RecordedGolf::Shot recorded;
        float seconds = 0;  // until the ball lies still
        bool isOnGreen = false, isHoled = false;
        float feetToInnerLip = 0;
    };

    // What was recorded from one place.
    struct Recordings {
        float feetToPin = 0;
        std::vector<Shot> shots;
    };

    // Read once, then kept. `made`: what tools make of the content. Without recorded shots there are no places.
    static const BattleGround& of(const std::string& made, const std::string& course, int hole);

    // In the order of content/shots.
    const std::vector<BattleConfig::ShotDefn>& places() const { return starts; }
    const Recordings& from(std::size_t place) const;  // read at the first call
    // Without a wind, the ball flies as it was recorded: in calm air.
    ReplayShotData recordOf(const Shot& shot, const std::optional<MatchWindInfo>& wind = {}) const;

private:
    BattleGround(const std::string& made, const std::string& course, int hole);

    const std::string made, course;
    const int hole;
    // Only the list is kept. Its file is opened for each reading, since every release has its own.
    std::vector<RecordedGolf::Shot> recorded;
    std::vector<BattleConfig::ShotDefn> starts;
    mutable std::vector<Recordings> known;  // for each place
};

}
