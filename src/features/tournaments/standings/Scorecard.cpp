/*
 * Fills the card that shows a player's strokes. Scorecard turns hole data into the texts of four
 * rows and adds up their totals, while ScorecardRow puts texts and marks into its cells. The last
 * column of a row is kept for the total and is left out of every loop over holes.
 */
#include "features/tournaments/standings/Scorecard.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

static const ComponentClass<ScorecardRow> scorecardRowClass("ScorecardRow");

// Writes every hole cell, so that texts and marks of an earlier card are cleared. Scores with
// marks must therefore be written after this call.
void ScorecardRow::setData(const std::vector<std::string>& values) {
    for (std::size_t i = 0; i < holeColumns(); ++i) write(int(i), i < values.size() ? values[i] : "", "");
}

void ScorecardRow::setFinalColumn(const std::string& text) { columns.back().text->setText(text); }

void ScorecardRow::setColumnCount(int newColumnCount) {
    for (std::size_t i = 0; i < holeColumns(); ++i)
        columns[i].text->node().parent()->setActive(int(i) < newColumnCount);
}

void ScorecardRow::markColumn(int index) {
    const char *marked = isHead ? "presentHead" : "present", *plain = isHead ? "head" : "";
    for (std::size_t i = 0; i < holeColumns(); ++i) setState(cell(i), int(i) == index ? marked : plain);
}

void ScorecardRow::setColumnScore(int index, int score, int par, bool holeComplete) {
    // An unfinished hole counts as level with par and so gets no mark.
    const int overPar = holeComplete ? score - par : 0;
    const std::string_view marks[] = {"twoRings", "ring", "", "box", "twoBoxes"};
    // The difference is held between -2 and 2 and moved up by 2 to give an index. A 3 on a par 5
    // gives 0, two rings; a 9 on a par 4 is held at 2 and gives 4, two boxes.
    write(index, std::to_string(score), marks[std::clamp(overPar, -2, 2) + 2]);
}
void ScorecardRow::setColumnScoreParRelative(int index, const std::string& score) { write(index, score, ""); }

void ScorecardRow::write(int index, const std::string& text, std::string_view mark) {
    if (index < 0 || index >= int(holeColumns())) return;
    const Column& column = columns[std::size_t(index)];
    column.text->setText(text);
    setState(*column.mark, mark);
}

static const ComponentClass<Scorecard> scorecardClass("Scorecard");

void Scorecard::setData(const std::string& scorecardTitle, const std::vector<HoleData>& holeScoreData,
                        bool parRelative) {
    node().setActive(!holeScoreData.empty());
    titleField->setText(scorecardTitle);
    const int holes = int(holeScoreData.size());
    std::vector<std::string> numbers, pars, points;
    int wholePar = 0, playedPar = 0, strokes = 0, allPoints = 0, present = -1;
    // Each hole starts as a dash, which the loop replaces where there is a score.
    thirdRow->setData(std::vector<std::string>(holeScoreData.size(), "-"));
    for (int i = 0; i < holes; ++i) {
        const auto& [result, info, isPresent] = holeScoreData[std::size_t(i)];
        numbers.push_back(std::to_string(i + (isBack ? 10 : 1)));
        pars.push_back(std::to_string(info.par));
        // An empty text is added even for an unplayed hole, to keep the points in line with their
        // columns.
        points.emplace_back();
        wholePar += info.par;
        if (isPresent) present = i;
        // Holes without strokes are left out of playedPar. After 13 strokes on three par 4 holes
        // the total is thus one over par, however many holes are still to come.
        if (!result || !result->strokes) continue;
        playedPar += info.par, strokes += result->strokes, allPoints += result->tiebreaker;
        points.back() = toText(result->tiebreaker, NumberFormat::Thousands);
        if (parRelative)
            thirdRow->setColumnScoreParRelative(i, toParText(result->strokes - info.par));
        else
            thirdRow->setColumnScore(i, result->strokes, info.par, result->holeCompleted);
    }
    firstRow->setData(numbers);
    secondRow->setData(pars);
    fourthRow->setData(points);
    firstRow->setFinalColumn(translate("tournaments", isBack ? "scorecard-in" : "scorecard-out"));
    secondRow->setFinalColumn(std::to_string(wholePar));
    thirdRow->setFinalColumn(parRelative ? toParText(strokes - playedPar) : std::to_string(strokes));
    fourthRow->setFinalColumn(toText(allPoints, NumberFormat::Thousands));
    // With no present hole the index is -1, which matches no column and sets them all back to
    // plain.
    for (ScorecardRow* row : rows()) row->setColumnCount(holes), row->markColumn(present);
}

void Scorecard::setOverallData(const std::string& scorecardTitle, const std::vector<std::string>& roundScores,
                               const std::string& allRounds) {
    titleField->setText(scorecardTitle);
    std::vector<std::string> numbers;
    for (std::size_t i = 0; i < roundScores.size(); ++i) numbers.push_back(std::to_string(i + 1));
    // All four rows get the same width, though texts are written to just the first and third; the
    // state set at the end tells the node which form it has.
    for (ScorecardRow* row : rows()) row->setColumnCount(int(roundScores.size()));
    firstRow->setData(numbers);
    thirdRow->setData(roundScores);
    thirdRow->setFinalColumn(allRounds);
    setState(node(), "overall");
}

}
