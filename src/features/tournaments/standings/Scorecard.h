#pragma once
#include <array>

#include "features/matches/MatchInfo.h"
#include "features/tournaments/standings/ScorecardRow.h"
#include "models/TournamentConfig.h"

namespace Game {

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

    static void describe(Fields<Scorecard>& f);

private:
    std::array<ScorecardRow*, 4> rows() const {
        return {firstRow.get(), secondRow.get(), thirdRow.get(), fourthRow.get()};
    }
    Ref<Label> titleField;
    Ref<ScorecardRow> firstRow, secondRow, thirdRow, fourthRow;
    bool isBack = false;  // holes 10 to 18
};

}
