#pragma once

namespace Game {

// What a shot onto the green or into the cup earns by itself. It decides where scores are equal.
struct TiebreakerPoints {
    int minPoints = 0, maxPoints = 0, holeOutGir = 0, holeInOne = 0;
    static void describe(auto& f) {
        f("minPoints", &TiebreakerPoints::minPoints), f("maxPoints", &TiebreakerPoints::maxPoints);
        f("holeOutGir", &TiebreakerPoints::holeOutGir), f("holeInOne", &TiebreakerPoints::holeInOne);
    }
};

}
