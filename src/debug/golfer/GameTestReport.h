#pragma once
#include <string>
#include <vector>

#include "debug/golfer/GameTest.h"
#include "models/GameDataVocabulary.h"
#include "play/computer/CPUGolferSim.h"

namespace Game {

// Collects the result of each test in a run, and finds out what that says about the holes.
class GameTestReport {
public:
    enum class Result {
        Passed,
        Missed,  // the ball did not do what was asked
        Error,   // something is broken: the hole, the ball or the golfer
    };
    struct Row {
        std::string hole;  // "heron 4"
        TeeType tee{};
        PinType pin{};
        std::string asked, needed;  // not just a single shot
        Result result = Result::Error;
        bool isWholeHole = false;  // and not a single shot
        bool isHoled = false;
        std::string error;
    };

    void add(Row row, const std::string& test);  // `test`: the test as a line
    const std::vector<Row>& rows() const { return all; }
    const std::vector<std::string>& lines() const { return told; }  // only the latest lines

    static constexpr int columns = 5;
    // The heading, then a line for each test.
    std::vector<std::string> table(int column) const;
    std::string table() const;  // all columns, for a typeface with equally wide letters
    // Lists what is wrong: pins that no ball has reached, and errors. Empty if all holes can be played.
    std::vector<std::string> faults() const;
    std::string summary() const;

private:
    static constexpr std::size_t mostLines = 200;  // a test may be repeated for ever
    std::vector<Row> all;
    std::vector<std::string> told;
};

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
