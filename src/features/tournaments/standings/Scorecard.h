#pragma once
#include <array>

#include "engine/interface/Label.h"
#include "features/matches/MatchInfo.h"
#include "models/TournamentConfig.h"

namespace Game {

using namespace engine;

// A row of a scorecard: a cell for each hole or round, and the total at its end.
class ScorecardRow : public Component {
public:
    void setData(const std::vector<std::string>& values);  // those beyond the last cell are left out
    void setFinalColumn(const std::string& text);
    void setColumnCount(int newColumnCount);  // the other cells go, the total stays
    void markColumn(int index);               // the hole that was played last, or none

    // Marks the score as golfers do: a ring below par and a box above it, and two of them from the second stroke on.
    void setColumnScore(int index, int score, int par, bool holeComplete);
    void setColumnScoreParRelative(int index, const std::string& score);

    static void describe(auto& f) {
        f("columns", &ScorecardRow::columns);
        f.optional("isHead", &ScorecardRow::isHead);
    }

private:
    struct Column {
        Ref<Label> text;
        Ref<Node> mark;  // around the score
        static void describe(auto& f) {
            f("text", &Column::text);
            f("mark", &Column::mark);
        }
    };
    void write(int index, const std::string& text, std::string_view mark);
    std::size_t holeColumns() const { return columns.size() - 1; }
    Node& cell(std::size_t index) const { return *columns[index].text->node().parent(); }
    std::vector<Column> columns;
    bool isHead = false;  // it shows the holes' numbers
};

// Nine holes of one player on a card: numbers, par, score and points. Or all rounds of the player, in one row.
class Scorecard : public Component {
public:
    struct HoleData {
        const MatchScorecard::HoleScore* holeResult = nullptr;  // none before the hole is played
        TournamentConfigItem::HoleInfo holeInfo;
        bool isPresent = false;  // the hole that was played last
    };

    // Without holes there is no card to see.
    void setData(const std::string& scorecardTitle, const std::vector<HoleData>& holeScoreData, bool parRelative);
    void setOverallData(const std::string& scorecardTitle, const std::vector<std::string>& roundScores,
                        const std::string& allRounds);

    static void describe(auto& f) {
        f("titleField", &Scorecard::titleField);
        f("firstRow", &Scorecard::firstRow);
        f("secondRow", &Scorecard::secondRow);
        f("thirdRow", &Scorecard::thirdRow);
        f("fourthRow", &Scorecard::fourthRow);
        f.optional("isBack", &Scorecard::isBack);
    }

private:
    std::array<ScorecardRow*, 4> rows() const {
        return {firstRow.get(), secondRow.get(), thirdRow.get(), fourthRow.get()};
    }
    Ref<Label> titleField;
    Ref<ScorecardRow> firstRow, secondRow, thirdRow, fourthRow;
    bool isBack = false;  // holes 10 to 18
};

}
