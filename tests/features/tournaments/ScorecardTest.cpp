/*
 * Opens the standings window on its scorecard and compares the texts of its rows with expected
 * lines, in which each text ends with a bar. open() fills the load data with the fixture's
 * tournament and the strokes of the case, shows the window, gathers the rows from the cards below
 * it and closes it again. A test therefore changes the configuration or the display setting before
 * it calls open().
 */
#include "TournamentWindowsFixture.h"
#include "features/tournaments/standings/ScorecardViewController.h"

using namespace Game;

namespace {

struct ScorecardTest : TournamentWindowsFixture {
    // The rows of score and points on both cards.
    std::string open(ScorecardLoadData data) {
        // The fixture's open is a tournament; in here the name means this method, so the field
        // needs its class in front.
        data.userId = "bob", data.tournamentId = "open", data.tournamentConfig = TournamentWindowsFixture::open->config;
        data.divisionConfig = {data.tournamentConfig, DivisionType::Amateur};
        StandingsScorecardLoadData window;
        window.defaultView = PauseLoadData::Option::VIEW_SCORECARD;
        window.tournamentId = "open", window.tournamentConfig = data.tournamentConfig;
        window.scorecardViewLoadData = std::move(data);
        UIView* view = show(standingsScorecardModal, window);
        std::string rows;
        for (Scorecard* card : view->node().findAllBelow<Scorecard>())
            for (ScorecardRow* row : card->node().findAllBelow<ScorecardRow>()) rows += textsIn(row->node()) + "\n";
        view->layer->unloadAndHideView(view);
        run(0.5);
        return rows;
    }
    void showStrokes(bool areShown) { player->user->clientSettings->scorecardParRelative = !areShown; }
};

constexpr const char* head =
    "tournaments.scorecard-hole|1|2|3|4|5|6|7|8|9|tournaments.scorecard-out|\n"
    "tournaments.scorecard-par|4|4|4|4|4|4|4|4|4|36|\n";

}

TEST_F(ScorecardTest, CountsTheHolesThatWerePlayed) {
    // A hole counts only up to the present one and if it has strokes: 5 + 4 + 4 = 13 is +1 against
    // a par of 12, and with present 1 the third hole is left out, 3 + 6 = 9 against 8.
    const struct {
        std::vector<int> strokes;
        int present;
        const char *overPar, *strokesOnly;
    } cases[] = {
        {{5, 4, 4, 0},
         3,
         "tournaments.scorecard-score|+1|E|E|-|-|-|-|-|-|+1|\n",
         "tournaments.scorecard-score|5|4|4|-|-|-|-|-|-|13|\n"},  // the fourth has just begun
        {{3, 6, 4},
         1,
         "tournaments.scorecard-score|-1|+2|-|-|-|-|-|-|-|+1|\n",
         "tournaments.scorecard-score|3|6|-|-|-|-|-|-|-|9|\n"},  // the third is not to be seen
        {{},
         -1,
         "tournaments.scorecard-score|-|-|-|-|-|-|-|-|-|E|\n",
         "tournaments.scorecard-score|-|-|-|-|-|-|-|-|-|0|\n"},
    };
    for (auto& [strokes, present, overPar, strokesOnly] : cases)
        for (bool areStrokes : {false, true}) {
            showStrokes(areStrokes);
            const std::string rows = open({.currentHoleIndex = present, .scorecard = card(strokes)});
            EXPECT_TRUE(rows.starts_with(std::string(head) + (areStrokes ? strokesOnly : overPar))) << rows;
        }
}

TEST_F(ScorecardTest, EighteenHolesAreTwoCardsAndFourAreHalfOfOne) {
    auto& holes = TournamentWindowsFixture::open->config->divisions[0].stages[0].holeInfo;
    // Copied first, because a vector must not insert a range of its own elements: the iterators
    // may become invalid as it grows.
    const auto nine = holes;
    holes.insert(holes.end(), nine.begin(), nine.end());
    std::string rows = open({.currentHoleIndex = 17, .scorecard = card(std::vector(18, 5))});
    EXPECT_NE(rows.find("|10|11|12|13|14|15|16|17|18|tournaments.scorecard-in|"), rows.npos) << rows;
    holes.resize(4);
    rows = open({.currentHoleIndex = 3, .scorecard = card({4, 4, 4, 4})});
    EXPECT_EQ(rows,
              "tournaments.scorecard-hole|1|2|3|4|tournaments.scorecard-out|\ntournaments.scorecard-par|4|4|4|4|16|\n"
              "tournaments.scorecard-score|E|E|E|E|E|\ntournaments.scorecard-points|100|100|100|100|400|\n");
}

TEST_F(ScorecardTest, AllStagesStandInOneRow) {
    auto& config = *TournamentWindowsFixture::open->config;
    config.divisions[0].stages.clear();
    addHoles(2), addHoles(2), addHoles(2);
    const Instant now = TimeUtil::now();
    // One stage is over, one is on and one is still to come, each with two holes of par 4. In the
    // first case that is 9 against 8 and 3 against 4, +1 and -1, so the total is E.
    config.stages = {{now - 3h, now - 2h}, {now - 1h, now + 1h}, {now + 1h, now + 2h}};
    const struct {
        std::vector<int> strokes;
        bool areStrokes;
        const char* row;
    } cases[] = {
        {{4, 5, 3, 0}, false, "tournaments.scorecard-score|+1|-1|-|E|"},  // what is not played yet does not count
        {{4, 5, 3, 3}, true, "tournaments.scorecard-score|9|6|-|15|"},
        {{4, 5}, false, "tournaments.scorecard-score|+1|-|-|+1|"},
        {{}, false, "tournaments.scorecard-score|-|-|-|-|"},
    };
    for (auto& [strokes, areStrokes, row] : cases) {
        showStrokes(areStrokes);
        // With stageIndex -1 the columns are stages in place of holes, and there are no rows for
        // par and points.
        const std::string rows = open({.scorecard = card(strokes), .stageIndex = -1});
        EXPECT_EQ(rows, "tournaments.scorecard-round|1|2|3|\n" + std::string(row) + "\n");
    }
}
