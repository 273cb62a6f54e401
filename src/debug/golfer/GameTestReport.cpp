/*
 * Keeps the rows of a run and turns them into a table, a list of faults and a summary, and also
 * holds the rules by which a row gets its result. GolferOrder::of derives an order from a test,
 * and judge measures the shots against it and fills the row, which then goes to add. The table and
 * the faults are worked out from all rows on each call, so they can be asked for at any time
 * during a run.
 */
#include "debug/golfer/GameTestReport.h"

#include <algorithm>
#include <map>

#include "engine/describe/Enumeration.h"
#include "engine/log/Log.h"
#include "engine/text/PlainText.h"

namespace Game {

void GameTestReport::add(Row row, const std::string& test) {
    std::string line = test + ": ";
    switch (row.result) {
        case Result::Passed: line += "passed with " + row.needed; break;
        case Result::Missed: line += "asked for " + row.asked + ", got " + row.needed; break;
        case Result::Error: line += "ERROR: " + row.error; break;
    }
    logInfo(line);
    // Makes room first, so that `told` never holds more than mostLines. `all` has no such limit,
    // because table and faults need the whole run.
    if (told.size() == mostLines) told.erase(told.begin());
    told.push_back(std::move(line));
    all.push_back(std::move(row));
}

std::vector<std::string> GameTestReport::table(int column) const {
    static constexpr const char* headings[columns] = {"hole", "tee", "pin", "asked", "needed"};
    // The heading comes first, so the text for all[i] stands at i + 1. `column` must be from 0 to
    // columns - 1, as it is not checked.
    std::vector<std::string> texts{headings[column]};
    for (const Row& row : all) {
        // An error hides the strokes or distance that the row may already hold, since a test can
        // still fail after it was judged.
        const std::string needed = row.result == Result::Error    ? "ERROR"
                                   : row.result == Result::Missed ? row.needed + " !"
                                                                  : row.needed;
        const std::string cells[columns] = {row.hole, std::string(enumText(row.tee)), std::string(enumText(row.pin)),
                                            row.asked, needed};
        texts.push_back(cells[column]);
    }
    return texts;
}

std::string GameTestReport::table() const {
    std::vector<std::string> lines(all.size() + 1);
    for (int column = 0; column < columns; ++column) {
        const auto cells = table(column);
        // Thanks to the heading there is always a text to measure. If the longest has 6 letters,
        // the width is 8, and a text of 3 letters gets 5 blanks. The last column gets none.
        const std::size_t width = std::ranges::max(cells, {}, &std::string::size).size() + 2;
        for (std::size_t i = 0; i < lines.size(); ++i) {
            lines[i] += cells[i];
            if (column + 1 < columns) lines[i].resize(lines[i].size() + width - cells[i].size(), ' ');
        }
    }
    std::string text;
    for (const auto& line : lines) text += line + "\n";
    return text;
}

std::vector<std::string> GameTestReport::faults() const {
    std::map<std::pair<std::string, PinType>, std::map<TeeType, int>> ways;  // how often the ball dropped from each tee
    std::vector<std::string> found;
    for (const Row& row : all) {
        if (row.result == Result::Error) {
            const std::string error = row.hole + ", " + std::string(enumText(row.tee)) + " to " +
                                      std::string(enumText(row.pin)) + ": " + row.error;
            // A repeated test can fail in the same way many times, but the same text is listed
            // once.
            if (std::ranges::find(found, error) == found.end()) found.push_back(error);
        } else if (row.isWholeHole) {
            // Adding false still creates an entry with 0, and that is how a tee without success
            // gets into the list below. A tee that was not played has no entry and is not
            // reported. A ball that dropped counts even if the number of strokes was wrong.
            ways[{row.hole, row.pin}][row.tee] += row.isHoled;
        }
    }
    for (auto& [pin, tees] : ways) {
        std::string missed;
        for (auto& [tee, holed] : tees)
            if (!holed) missed += (missed.empty() ? "" : ", ") + std::string(enumText(tee));
        if (!missed.empty())
            found.push_back(pin.first + ": nobody reaches " + std::string(enumText(pin.second)) + " from " + missed);
    }
    return found;
}

std::string GameTestReport::summary() const {
    auto count = [this](Result result) { return int(std::ranges::count(all, result, &Row::result)); };
    return formatted("%d tests: %d passed, %d missed, %d errors", int(all.size()), count(Result::Passed),
                     count(Result::Missed), count(Result::Error));
}

GolferOrder GolferOrder::of(const GameTest& test, const Vec3& ball, const Vec3& cup) {
    // At least 1, because 0 would turn this into an order for a single shot.
    if (const auto* whole = dynamic_cast<const IMultipleShotTest*>(&test))
        return {.strokes = std::max(1, whole->getDesiredStrokes())};
    if (const auto* tie = dynamic_cast<const TieBreakerTest*>(&test))
        return {.target = cup, .least = tie->getMinDistance(), .most = tie->getMaxDistance()};
    constexpr float nearEnough = 10, shareOfWay = 0.05f;
    const auto* fixed = dynamic_cast<const FixedSingleShotLocationTest*>(&test);
    // An end at the origin counts as not given, and the cup is the target instead. Otherwise the
    // shot may miss by a twentieth of its way, but by no less than 10 ft: 100 ft allow 10, and 400
    // ft allow 20.
    if (fixed && fixed->getEndLocation() != Vec3(0)) {
        const Vec3 end = fixed->getEndLocation();
        return {.target = end, .most = std::max(nearEnough, shareOfWay * glm::distance(ball, end))};
    }
    return {.target = cup, .most = glm::distance(ball, cup)};  // any place nearer to the cup than now
}

std::string GolferOrder::text() const {
    return strokes ? std::to_string(strokes) : formatted("%.0f-%.0f ft", least, most);
}

void GolferOrder::judge(const CPUGolferSimToScore::Shots& shots, const Vec3& cup, GameTestReport::Row& row) const {
    const ShotResultsDataModel& last = *shots.back().shotResultsData;
    const int played = int(shots.size());
    row.isHoled = last.isBallInCup;
    bool isAsAsked = false;
    if (strokes) {
        row.needed = (row.isHoled ? "" : "more than ") + std::to_string(played);
        // Too few strokes are a miss as well: a hole played in 3 when 4 were asked for.
        isAsAsked = row.isHoled && played == strokes;
    } else {
        const float gap = glm::distance(row.isHoled ? cup : last.stopPosition, target);
        row.needed = last.isNonPlayable() ? "lost" : formatted("%.1f ft", gap);
        isAsAsked = !last.isNonPlayable() && gap >= least && gap <= most;
    }
    row.result = isAsAsked ? GameTestReport::Result::Passed : GameTestReport::Result::Missed;
}

}
