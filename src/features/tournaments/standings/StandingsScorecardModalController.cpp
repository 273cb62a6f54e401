/*
 * Shows either a table of standings or one player's card inside a common frame with header, title,
 * close button and prizes. Loading copies the given data, finds the player's entry and the
 * tournament's config, and fills the frame. Showing comes after that, because the inner view is
 * handed the config that loading has stored. When the window has closed, it resolves the promise
 * that its opener may have passed in. Example windows with made-up data stand at the end.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/store/PrizeRow.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/entry/TournamentEnterModalController.h"
#include "features/tournaments/standings/PlayersDivision.h"
#include "features/tournaments/standings/TournamentHeaderController.h"
#include "ui/views/UILayer.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

namespace Game {

// The standings of a tournament or one player's card, over the round or a screen of the menus. It closes by its button
// and by the device's key, wherever it was opened.
class StandingsScorecardModalController final : public UIScreen {
public:
    // The returned promise is already resolved, so the caller does not wait for the window to be
    // gone.
    Promise<> onBackButton() override {
        dismiss();
        return Promise<>::resolved();
    }

    // Data of another type leaves loadData as it was. The search and the filling of the frame form
    // one dependency, so a failure in either of them fails it.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* given = data.as<StandingsScorecardLoadData>()) loadData = *given;
        addLoadDependency(findTournament().then(this, [this](const Config& config) { return showTournament(config); }));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void beginShow() override {
        UIScreen::beginShow();
        // Asking for the card is not enough: without the card's own data the standings are loaded.
        const bool isCard =
            loadData.defaultView == PauseLoadData::Option::VIEW_SCORECARD && loadData.scorecardViewLoadData;
        if (isCard)
            subViews->loadView(scorecardView.get(), *loadData.scorecardViewLoadData);
        else
            subViews->loadView(standingsView.get(), getStandingsData());
        // The exchange empties the callback before it is called, so showing the window a second
        // time does not claim the prize again.
        if (const auto collect = std::exchange(loadData.collect, nullptr))
            prizes->collect("CLAIM_TOURNAMENT_PRIZE", collect());
    }

    // The promise is optional, and it may have been settled before the window closes.
    void closed() override {
        if (loadData.hidePromise) loadData.hidePromise->resolveIfPending();
    }

    static void describe(Fields<StandingsScorecardModalController>& f) {
        using Window = StandingsScorecardModalController;
        f.inherit<UIScreen>();
        f("header", &Window::header), f("standingsFrameTitle", &Window::standingsFrameTitle);
        f("closeButton", &Window::closeButton), f("prizes", &Window::prizes);
        f("subViews", &Window::subViews), f("scorecardView", &Window::scorecardView);
        f("standingsView", &Window::standingsView);
    }

private:
    using Config = std::shared_ptr<const TournamentConfigItem>;

    // Stores the entry first, because showTournament reads it once the config is there. A config
    // given by the opener goes with an entry of either kind; otherwise tournamentComplete decides
    // between the completed and the active one.
    Promise<Config> findTournament() {
        auto& service = getService<TournamentServiceApi>();
        const std::string& id = loadData.tournamentId;
        tournamentEntry = loadData.tournamentConfig     ? service.getUserTournamentEntry(id)
                          : loadData.tournamentComplete ? service.getCompletedUserTournamentEntry(id)
                                                        : service.getActiveUserTournamentEntry(id);
        // With a given config the entry may be missing, as in the examples below. The service is
        // asked for a config only when there is an entry.
        if (loadData.tournamentConfig) return Promise<Config>::resolved(loadData.tournamentConfig);
        if (!tournamentEntry)
            return Promise<Config>::rejected(NonFatalException("The player has no entry in the tournament " + id));
        return service.getTournamentConfig(id).then(
            [](const TournamentServiceApi::Config& config) { return Config(config); });
    }

    // Runs as a step of the load, so the exception thrown here rejects the promise that the load
    // waits for. The config is stored only after a division was found.
    Promise<> showTournament(const Config& config) {
        const auto division = playersDivision(config, tournamentEntry);
        if (!division) throw NonFatalException("There is no tournament " + loadData.tournamentId);
        tournamentConfig = config;
        // A finished stage takes precedence over a finished tournament. With tournamentComplete
        // alone the title speaks of final standings and the status of completion; with
        // tournamentStageComplete, alone or with the other, the status tells about the round; with
        // neither, the header counts down.
        const bool isOver = loadData.tournamentComplete || loadData.tournamentStageComplete;
        const bool isFinal = loadData.tournamentComplete && !loadData.tournamentStageComplete;
        const bool isCard = loadData.defaultView == PauseLoadData::Option::VIEW_SCORECARD;
        standingsFrameTitle->setText(isCard ? translate("tournaments", "scorecard-title")
                                            : translate("tournaments",
                                                        isFinal ? "division-final-standings" : "division-standings",
                                                        {{"division", division->getName()}}));
        // During play the button is hidden, but onBackButton still closes the window.
        closeButton->setActive(isOver);
        header->node().setActive(!loadData.forceHideHeaderAndButtons);
        // A hidden header needs no picture and no countdown, so this step ends at once.
        if (loadData.forceHideHeaderAndButtons) return Promise<>::resolved();
        // This has to come before countDown, which shows no time until the header has its config.
        // The texts are set without waiting for the picture; only the returned promise waits.
        const Promise<> pictured = header->showTournament(config, loadData.tournamentImageUrl);
        if (isOver)
            header->showStatus(isFinal ? translate("tournaments", "complete") : statusOfRound());
        else
            header->countDown();
        return pictured;
    }

    // Whether the player advanced can be told only with both a stage and an entry. If either is
    // missing, the text just says that the round is complete.
    std::string statusOfRound() const {
        const auto& stage = loadData.defaultStageViewing;
        if (!stage || !tournamentEntry) return translate("tournaments", "complete-round");
        return translate("tournaments", tournamentEntry->hasMissedCut(*stage) ? "missed-cutline" : "status-advanced");
    }

    // An unset defaultStageViewing is passed on unset, which leaves the choice of stage to the
    // standings view.
    TournamentStandingsLoadData getStandingsData() const {
        return {.tournamentId = loadData.tournamentId,
                .tournamentConfig = tournamentConfig,
                .defaultStageViewing = loadData.defaultStageViewing,
                .forced = loadData.forced,
                .currentHoleIndex = loadData.currentHoleIndex};
    }

    StandingsScorecardLoadData loadData;
    // Set by findTournament, and empty if the player has no entry but the opener gave a config.
    std::optional<TournamentEntry> tournamentEntry;
    // Null until showTournament has accepted the config.
    Config tournamentConfig;

    Ref<TournamentHeaderController> header;
    Ref<Label> standingsFrameTitle;
    Ref<Node> closeButton;  // a flag, where the window is a step on the player's way
    Ref<PrizeRow> prizes;
    Ref<UILayer> subViews;
    Ref<UIView> scorecardView, standingsView;
};
static const ComponentClass<StandingsScorecardModalController> standingsScorecardClass(
    "StandingsScorecardModalController");

// An example for looking at these windows on their own: a round after seven holes.
namespace {

// The stage has five hours left when this is built, so the header has a time to count down.
std::shared_ptr<const TournamentConfigItem> exampleTournament() {
    auto config = std::make_shared<TournamentConfigItem>();
    config->displayName = "The Heron Nine";
    config->stages = {{TimeUtil::now() - std::chrono::hours(7), TimeUtil::now() + std::chrono::hours(5)}};
    auto& holes = config->divisions.emplace_back().stages.emplace_back().holeInfo;
    for (int par : {4, 3, 5, 4, 4, 3, 4, 5, 4}) {
        auto& hole = holes.emplace_back();
        hole.course = "heron", hole.hole = int(holes.size()), hole.par = par;
    }
    return config;
}

// Sixty rows in order of rank. Given as forced standings, they are shown by the standings view in
// place of a table from the service.
ForcedStandings exampleStandings() {
    ForcedStandings standings;
    for (int rank = 1; rank <= 60; ++rank) {
        auto& row = standings.leaderboard.entries.emplace_back();
        // If nobody is signed in, this row has an empty id. Another row, such as rank 3, is called
        // player-021.
        row.userId =
            rank == 41 ? getService<UserServiceApi>().getUserId().value_or("") : "player-0" + std::to_string(rank * 7);
        // Score and tiebreaker both get worse down the list: rank 41 has a score of 1 and a
        // tiebreaker of 803.
        row.rank = rank, row.parScore = rank / 6 - 5, row.tiebreaker = 1500 - rank * 17;
        // The holes played go round from 1 to 9: rank 8 has played 9, rank 9 has played 1.
        row.thruHole = rank % 9 + 1, row.roundFinal = rank % 3 == 0 && rank != 41;
    }
    return standings;
}

StandingsScorecardLoadData exampleWindow(PauseLoadData::Option page) {
    StandingsScorecardLoadData window{.defaultView = page, .tournamentId = "heron-nine"};
    window.tournamentConfig = exampleTournament();
    window.forced = exampleStandings();
    ScorecardLoadData card{.currentHoleIndex = 6, .userId = getService<UserServiceApi>().getUserId().value_or("")};
    // Seven holes in 27 strokes, which is also their par, with results on both sides of it: 2 on a
    // par 3 and 6 on a par 4.
    for (int strokes : {4, 2, 5, 3, 6, 3, 4})
        card.scorecard.holeScores.push_back({.strokes = strokes, .tiebreaker = 40 * strokes, .holeCompleted = true});
    card.tournamentConfig = window.tournamentConfig;
    card.divisionConfig = {window.tournamentConfig, DivisionType::Amateur};
    // The window takes a copy, so the card has to be complete by now.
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
