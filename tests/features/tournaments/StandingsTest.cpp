/*
 * Opens the standings window over tables that the tests fill by hand and compares its rows as
 * text, each text followed by a bar. Three finished players stand in table 0 from the start; a
 * test adds players, entries or stages, then calls openTable() and reads what is shown. Where a
 * test shows a changed state by opening the window again, it leaves the old one with backButton
 * first.
 */
#include "TournamentWindowsFixture.h"
#include "features/tournaments/standings/TournamentStandingsController.h"

using namespace Game;

namespace {

struct StandingsTest : TournamentWindowsFixture {
    StandingsTest() { tournaments->tables[0].entries = {row("bob", 1, -3), row("cyd", 2, 0), row("dan", 3, 2)}; }
    UIView* openTable(StandingsScorecardLoadData window = {}) {
        window.tournamentId = "open";
        return show(standingsScorecardModal, window);
    }
    // Lines such as the cut are read as rows, too, so they shift the places of those below.
    std::vector<std::string> rows() {
        std::vector<std::string> all;
        for (auto* row : named("rows").findAllBelow<TournamentStandingsItem>()) all.push_back(textsIn(row->node()));
        return all;
    }
    using Rows = std::vector<std::string>;
};

}

TEST_F(StandingsTest, ShowPlacesAndScoresInTheServersOrder) {
    auto& table = tournaments->tables[0].entries;
    table.push_back(row("ada", 12, 4, false));
    // Without a rank, eve has a dash in place of each figure.
    table.push_back({.userId = "eve"});
    table[0].tiebreaker = 1240;
    openTable();
    EXPECT_EQ(rows(), (Rows{"1st|bob|F|-3|1,240|", "2nd|cyd|F|E|0|", "3rd|dan|F|+2|0|",
                            "12th|ada|battle.item-started|4|+4|0|", "-|eve|-|-|-|"}));
}

// A player who tries again stands there twice: with the best round, also above the list, and with the present one.
TEST_F(StandingsTest, TheBestRoundStaysInSightWhileThePlayerTriesAgain) {
    auto& table = tournaments->tables[0].entries;
    table.insert(table.begin() + 1, row("ada", 2, -1));
    table.push_back(row("ada", 4, 3, false));
    entry().stages[0] = {.roundsStarted = 1, .roundsCompleted = 1};
    openTable();
    EXPECT_FALSE(has("bestRankItem"));
    press("backButton");
    // More rounds started than completed is what brings the best round into view; with 1 and 1 it
    // was absent.
    entry().stages[0].roundsStarted = 2;
    openTable();
    EXPECT_EQ(textsIn(named("bestRankItem")), "2nd|ada|tournaments.best-round|F|-1|0|");
    press("bestRankItem");
    EXPECT_TRUE(has("frontScorecard")) << "it leads to the card, as each row does";
}

TEST_F(StandingsTest, LinesStandBehindThePlacesThatGoOn) {
    auto next = std::make_shared<TournamentInfo>(TournamentInfo{.id = "final"});
    next->config = std::make_shared<TournamentConfigItem>();
    auto rule = std::make_shared<TournamentConfigItem::TournamentFinishesRule>();
    rule->tournamentIds = {"open"};
    next->config->entryRequirements = {rule};
    tournaments->schedule.push_back(next);
    auto& config = *open->config;
    const Instant now = TimeUtil::now();
    config.stages = {{now - 1h, now + 1h}, {now + 1h, now + 2h}};
    addHoles(9);
    // A cut line of 2 stands behind two players, at index 2. One of 3 would have nobody behind it
    // and is left out. With a cut at 1 and two ranks that go on, the second line is at 2 + 1 = 3,
    // because the first takes a row itself.
    const struct {
        int cutLine, lastRank, cutAt, nextAt;
    } cases[] = {
        {0, 0, -1, -1}, {2, 0, 2, -1}, {3, 1, -1, 1}, {1, 2, 1, 3}, {1, 3, 1, -1},
    };
    for (auto& [cutLine, lastRank, cutAt, nextAt] : cases) {
        config.divisions[0].stages[0].cutLine = cutLine;
        rule->maxFinalRank = lastRank;
        openTable();
        const Rows shown = rows();
        auto placeOf = [&](const char* text) {
            const auto found = std::ranges::find(shown, text);
            return found == shown.end() ? -1 : int(found - shown.begin());
        };
        EXPECT_EQ(placeOf("tournaments.standings-cutline|"), cutAt) << cutLine << " " << lastRank;
        EXPECT_EQ(placeOf("tournaments.standings-cutline-daisy|"), nextAt) << cutLine << " " << lastRank;
        press("backButton");
    }
}

// Until the server has drawn the cut line, nobody stands in the next stage.
TEST_F(StandingsTest, TheNextStageWaitsForTheCut) {
    const Instant now = TimeUtil::now();
    open->config->stages = {{now - 2h, now - 1h}, {now - 1h, now + 1h}};
    addHoles(9);
    entry().stages[0] = {.roundsStarted = 1, .roundsCompleted = 1};
    // Stage 1 is asked for, but while stage 0 is unprocessed only table 0 is loaded.
    openTable({.defaultStageViewing = 1});
    EXPECT_EQ(tournaments->done, Rows{"table 0"});
    entry().stages[0].processed = true;
    // The window is not opened again: it asks for table 1 by itself when it hears of the change.
    tournaments->entriesChanged.publish({});
    run(0.5);
    EXPECT_EQ(tournaments->done, (Rows{"table 0", "table 1"}));
}

TEST_F(StandingsTest, AMissingTableSaysSoAndCanBeLeft) {
    tournaments->areTablesAway = true;
    openTable();
    EXPECT_TRUE(has("noStandings"));
    press("backButton");
    EXPECT_FALSE(ui.getUILayer(LayerType::Popups)->getCurrentView());
}
