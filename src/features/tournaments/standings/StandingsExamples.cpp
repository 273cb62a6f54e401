/*
 * Offers three example windows filled with made-up data, so that the standings, the card and the
 * entry window can be looked at without playing. One tournament is built first, then a table and a
 * card are put around it in a single window, and the caller picks the page that it opens on. The
 * data is built inside lambdas, so the clock and the account service are read when a lambda runs.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/entry/TournamentEnterModalController.h"
#include "ui/views/ViewExample.h"

// An example for looking at these windows on their own: a round after seven holes.
namespace Game {

namespace {

// One division with one stage of nine holes, par 36 in all. The stage began seven hours ago and
// ends in five, so the present lies inside it.
std::shared_ptr<const TournamentConfigItem> exampleTournament() {
    auto config = std::make_shared<TournamentConfigItem>();
    config->displayName = "The Heron Nine";
    config->stages = {{TimeUtil::now() - std::chrono::hours(7), TimeUtil::now() + std::chrono::hours(5)}};
    auto& holes = config->divisions.emplace_back().stages.emplace_back().holeInfo;
    for (int par : {4, 3, 5, 4, 4, 3, 4, 5, 4}) {
        auto& hole = holes.emplace_back();
        // The size is read after the hole was added, so the numbers run from 1 to 9.
        hole.course = "heron", hole.hole = int(holes.size()), hole.par = par;
    }
    return config;
}

ForcedStandings exampleStandings() {
    ForcedStandings standings;
    for (int rank = 1; rank <= 60; ++rank) {
        auto& row = standings.leaderboard.entries.emplace_back();
        // Row 41 gets the id of the signed-in player, far enough down the list that the view has
        // to scroll to it.
        row.userId =
            rank == 41 ? getService<UserServiceApi>().getUserId().value_or("") : "player-0" + std::to_string(rank * 7);
        // The division drops the remainder: ranks 1 to 5 get -5, rank 41 gets 1 and rank 60 gets
        // 5.
        row.rank = rank, row.parScore = rank / 6 - 5, row.tiebreaker = 1500 - rank * 17;
        row.thruHole = rank % 9 + 1, row.roundFinal = rank % 3 == 0 && rank != 41;
    }
    return standings;
}

StandingsScorecardLoadData exampleWindow(PauseLoadData::Option page) {
    StandingsScorecardLoadData window{.defaultView = page, .tournamentId = "heron-nine"};
    window.tournamentConfig = exampleTournament();
    window.forced = exampleStandings();
    // The index counts from 0, so 6 is the seventh hole, the last of the seven scores below.
    ScorecardLoadData card{.currentHoleIndex = 6, .userId = getService<UserServiceApi>().getUserId().value_or("")};
    for (int strokes : {4, 2, 5, 3, 6, 3, 4})
        card.scorecard.holeScores.push_back({.strokes = strokes, .tiebreaker = 40 * strokes, .holeCompleted = true});
    card.tournamentConfig = window.tournamentConfig;
    card.divisionConfig = {window.tournamentConfig, DivisionType::Amateur};
    window.scorecardViewLoadData = card;
    return window;
}

const ViewExample standingsExample(standingsScorecardModal,
                                   [] { return ViewData(exampleWindow(PauseLoadData::Option::VIEW_STANDINGS)); });
const ViewExample cardExample(tournamentRoundStandingsScorecardModal,
                              [] { return ViewData(exampleWindow(PauseLoadData::Option::VIEW_SCORECARD)); });
const ViewExample entryExample(tournamentEnterModal, [] {
    return ViewData(TournamentEnterModalController::LoadData{.division = {exampleTournament(), DivisionType::Amateur},
                                                             .fee = CurrencyPrice{250, CurrencyType::Virtual},
                                                             .askForMasteryPin = true});
});

}

}
