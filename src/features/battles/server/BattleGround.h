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

    struct Place {
        float feetToPin = 0;
        std::vector<Shot> shots;
    };

    // Read once, then kept. `made`: what tools make of the content. Without recorded shots there are no places.
    static const BattleGround& of(const std::string& made, const std::string& course, int hole);

    // In the order of content/shots.
    const std::vector<BattleConfig::ShotDefn>& places() const { return starts; }
    const Place& from(std::size_t place) const;  // read at the first call
    // Without a wind, the ball flies as it was recorded: in calm air.
    ReplayShotData recordOf(const Shot& shot, const std::optional<MatchWindInfo>& wind = {}) const;

    BattleGround(const std::string& made, const std::string& course, int hole);

private:
    const std::string made, course;
    const int hole;
    // Kept, because their file is only open while it is read: there is one for each release.
    std::vector<RecordedGolf::Shot> recorded;
    std::vector<BattleConfig::ShotDefn> starts;
    mutable std::vector<Place> known;
};

}
