#pragma once
#include "../../../tools/shotmaker/HoleWorld.h"
#include "Fingers.h"
#include "engine/random/Random.h"
#include "features/matches/MatchInfo.h"

namespace Game {

// Plays holes as somebody does by touches, without a picture, on the real holes and in the real wind. The golfer swings
// where the game aims, putts along a line that ends in the cup, and lets go beside the needle's middle. A hole takes
// some 20 ms.
class FingerGolf {
public:
    struct Golfer {
        const Fingers& fingers;
        std::shared_ptr<const Inventory> clubs;
        int trophies = 0, needleSpeed = 0;  // percent that the tour's needle is faster
        float windMadeUpFor = 0.5f;         // a share of how far aside it carries the ball
    };
    struct Rest {
        bool isSunk = false, isOutOfPlay = false;
        float feet = 0;  // from the cup
        Vec3 place;
    };

    FingerGolf(const GlobalGameData& data, std::uint64_t seed) : data(data), chance(seed) {}

    // How many strokes it takes until the ball drops; none if it takes more than these.
    std::optional<int> playHole(const MatchHoleInfo& hole, const Golfer& golfer, int mostStrokes);
    Rest playShot(const MatchHoleInfo& hole, const Golfer& golfer);  // the first one
    // Plays a shot from there, in the wind of the stroke.
    Rest playShot(const MatchHoleInfo& hole, const Golfer& golfer, const Vec3& from, int stroke);

private:
    shotmaker::HoleWorld& worldOf(const MatchHoleInfo& hole);

    const GlobalGameData& data;
    Random chance;
    std::map<std::pair<std::string, int>, std::unique_ptr<shotmaker::HoleWorld>> worlds;  // by course and number
};

}
