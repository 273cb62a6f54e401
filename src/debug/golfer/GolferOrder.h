#pragma once
#include "debug/golfer/GameTest.h"
#include "debug/golfer/GameTestReport.h"
#include "play/computer/CPUGolferSimToScore.h"

namespace Game {

// What a test asks of the golfer: to play a hole in so many strokes, or one shot that ends between two distances from
// the target.
struct GolferOrder {
    int strokes = 0;  // 0: one shot
    Vec3 target{0};
    float least = 0, most = 0;  // feet

    static GolferOrder of(const GameTest& test, const Vec3& ball, const Vec3& cup);
    std::string text() const;
    // Notes what these shots have done, and whether that is what was asked. There is at least one.
    void judge(const CPUGolferSimToScore::Shots& shots, const Vec3& cup, GameTestReport::Row& row) const;
};

}
