#pragma once
#include <string>
#include <vector>

#include "models/GameDataVocabulary.h"

namespace Game {

// What came of each test of a run, and what that says about the holes.
class GameTestReport {
public:
    enum class Result {
        Passed,
        Missed,  // the ball did something else than was asked
        Error,   // something is broken: the hole, the ball or the golfer
    };
    struct Row {
        std::string hole;  // "heron 4"
        TeeType tee{};
        PinType pin{};
        std::string asked, needed;  // strokes, or feet from where the ball should come to rest
        Result result = Result::Error;
        bool isWholeHole = false;  // and not a single shot
        bool isHoled = false;
        std::string error;
    };

    void add(Row row, const std::string& test);  // with the test's own line
    const std::vector<Row>& rows() const { return all; }
    const std::vector<std::string>& lines() const { return told; }  // the latest ones

    static constexpr int columns = 5;
    std::vector<std::string> table(int column) const;  // with its heading; below it a line for each test
    std::string table() const;                         // all of it, for a typeface whose letters are as wide
    // What is wrong: pins that no ball has reached, and errors. Empty when all holes can be played.
    std::vector<std::string> faults() const;
    std::string summary() const;

private:
    static constexpr std::size_t mostLines = 200;  // a test may be repeated for ever
    std::vector<Row> all;
    std::vector<std::string> told;
};

}
