#include "features/tournaments/standings/Scorecard.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

static const ComponentClass<Scorecard> scorecardClass("Scorecard");

void Scorecard::describe(Fields<Scorecard>& f) {
    f("titleField", &Scorecard::titleField);
    f("firstRow", &Scorecard::firstRow);
    f("secondRow", &Scorecard::secondRow);
    f("thirdRow", &Scorecard::thirdRow);
    f("fourthRow", &Scorecard::fourthRow);
    f.optional("isBack", &Scorecard::isBack);
}

void Scorecard::setData(const std::string& scorecardTitle, const std::vector<HoleData>& holeScoreData,
                        bool parRelative) {
    node().setActive(!holeScoreData.empty());
    titleField->setText(scorecardTitle);
    const int holes = int(holeScoreData.size());
    std::vector<std::string> numbers, pars, points;
    int wholePar = 0, playedPar = 0, strokes = 0, allPoints = 0, present = -1;
    thirdRow->setData(std::vector<std::string>(holeScoreData.size(), "-"));
    for (int i = 0; i < holes; ++i) {
        const auto& [result, info, isPresent] = holeScoreData[std::size_t(i)];
        numbers.push_back(std::to_string(i + (isBack ? 10 : 1)));
        pars.push_back(std::to_string(info.par));
        points.emplace_back();
        wholePar += info.par;
        if (isPresent) present = i;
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
    for (ScorecardRow* row : rows()) row->setColumnCount(holes), row->markColumn(present);
}

void Scorecard::setOverallData(const std::string& scorecardTitle, const std::vector<std::string>& roundScores,
                               const std::string& allRounds) {
    titleField->setText(scorecardTitle);
    std::vector<std::string> numbers;
    for (std::size_t i = 0; i < roundScores.size(); ++i) numbers.push_back(std::to_string(i + 1));
    for (ScorecardRow* row : rows()) row->setColumnCount(int(roundScores.size()));
    firstRow->setData(numbers);
    thirdRow->setData(roundScores);
    thirdRow->setFinalColumn(allRounds);
    setState(node(), "overall");
}

}
