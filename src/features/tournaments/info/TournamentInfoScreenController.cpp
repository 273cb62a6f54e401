/*
 * Loads one tournament into the screen and keeps it up to date. beginLoad() checks the data,
 * settles the division and gathers what the screen waits for; afterLoad() then fills the widgets
 * and starts listening to events, which lead to refresh() or, for a new schedule, to
 * followSchedule(). What is drawn depends on tournamentInfo, selectedDivision and
 * selectedStageIndex, so whatever changes one of them calls refresh() and updateDivisionInfo()
 * afterwards. selectedDivision is tied to the config it was built from, and has to be replaced
 * together with tournamentInfo.
 */
#include "features/tournaments/info/TournamentInfoScreenController.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/InTime.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/Blueprint.h"
#include "features/matches/MatchServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/tournaments/info/TournamentFacts.h"
#include "features/tournaments/rewards/RulesRewardsController.h"
#include "net/PeriodicPing.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/UIUtil.h"

// What the screen shows, and how the player chooses division and stage. TournamentInfoActions.cpp has the buttons.
namespace Game {

static const ComponentClass<TournamentInfoScreenController> tournamentInfoScreenClass("TournamentInfoScreenController");

// Binds widgets and handlers by name. The methods below dereference the widget references without
// a check, so a new one needs its entry here before beginLoad() can use it.
void TournamentInfoScreenController::describe(Fields<TournamentInfoScreenController>& f) {
    using S = TournamentInfoScreenController;
    f.inherit<MenuScreen>();
    f("tournamentImage", &S::tournamentImage), f("nameLabel", &S::nameLabel), f("rulesLabel", &S::rulesLabel);
    f("infoLabel", &S::infoLabel), f("timeLabel", &S::timeLabel), f("progressLabel", &S::progressLabel);
    f("stageLabel", &S::stageLabel), f("payVerb", &S::payVerb), f("payTicketVerb", &S::payTicketVerb);
    f("continueLabel", &S::continueLabel), f("restartLabel", &S::restartLabel);
    f("progressContainer", &S::progressContainer);
    f("cupSign", &S::cupSign), f("divisionRow", &S::divisionRow), f("stageRow", &S::stageRow);
    f("downloadPart", &S::downloadPart), f("backButton", &S::backButton), f("actionRow", &S::actionRow),
        f("divisionDropdown", &S::divisionDropdown);
    f("previousButton", &S::previousButton), f("forwardButton", &S::forwardButton);
    f("continueButton", &S::continueButton), f("restartButton", &S::restartButton);
    f("standingsButton", &S::standingsButton), f("priceButton", &S::priceButton);
    f("spectateButton", &S::spectateButton), f("spectateLabel", &S::spectateLabel);
    f("sponsorshipButton", &S::sponsorshipButton), f("downloadBar", &S::downloadBar), f("details", &S::details);
    f.method("onContinueButton", &S::onContinueButton);
    f.method("onPriceButton", &S::onPriceButton), f.method("onSponsorshipButton", &S::onSponsorshipButton);
    f.method("onRestartButton", &S::onRestartButton), f.method("onStandingsButton", &S::onStandingsButton);
    f.method("onSpectateButton", &S::onSpectateButton);
    f.method("onRulesRewards", &S::onRulesRewards), f.method("onLeaders", &S::onLeaders);
    f.method("onForwardButton", &S::onForwardButton), f.method("onPreviousButton", &S::onPreviousButton);
}

// --- coming and going

void TournamentInfoScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    const auto* given = data.as<TournamentInfoLoadData>();
    // Refuses incomplete data before any member is touched. The rest of the screen relies on this:
    // chooseDivision() takes divisions.front() without asking whether there is one.
    if (!given || !given->tournamentInfo || !given->tournamentInfo->config ||
        given->tournamentInfo->config->divisions.empty())
        throw NonFatalException("There is no tournament to show");
    // A copy of its own, because didShow() clears the saved flag in it.
    loadData = *given;
    tournamentInfo = loadData.tournamentInfo;
    // Has to be set before chooseDivision() and findRound(), which both use it.
    tournamentService = &getService<TournamentServiceApi>();
    const auto& config = *tournamentInfo->config;
    if (!config.rewardTableHash.empty())  // there is something to win
        addLoadDependency(tournamentService->getTournamentRewardsAndUpdateConfigIfNeeded(tournamentInfo->id));
    // The rewards may be listed under another tournament. That table is asked for only when the
    // schedule knows the tournament it belongs to.
    if (const std::string table = config.metadata ? config.metadata->rewardTableTournamentId : "";
        !table.empty() && tournamentService->getTournamentFromUnfilteredSchedule(table))
        addLoadDependency(tournamentService->getTournamentRewardsAndUpdateConfigIfNeeded(table));
    if (!config.imageUrl.empty()) addLoadDependency(inTime(tournamentImage->setImageUrl(config.imageUrl)));
    nameLabel->setText(localizedText(config.displayName));
    rulesLabel->setText(config.localizedRules());
    chooseDivision();
    findRound();
    road.setup(tournamentInfo, *downloadBar, *downloadPart);
    road.changed.subscribe(this, [this] { showButtons(); });
    prize.changed.subscribe(this, [this] { refresh(); });
    roundToWatch.setup(*spectateButton, *spectateLabel, *downloadBar, *downloadPart);
    MenuScreen::beginLoad(loadPromise, data, restoreState);
}

// Chooses the division of the player's entry. Without an entry, it is the highest division that the player may enter,
// or the first one when all are too high.
void TournamentInfoScreenController::chooseDivision() {
    const auto& config = tournamentInfo->config;
    if (const auto entry = tournamentService->getActiveUserTournamentEntry(tournamentInfo->id))
        selectedDivision = {config, entry->division};
    // The result is empty when the config has no division of the wanted type, so an entry whose
    // division is not in the config falls through to the choice by eligibility.
    if (selectedDivision) return;
    const DivisionType highest = tournamentService->getMaxEligibleDivision();
    selectedDivision = {config, highest};
    if (selectedDivision) return;
    // Reached when the config lacks the highest eligible division itself. The loop keeps the last
    // match, so it counts on divisions being listed from low to high: with types 1, 2 and 4 and a
    // highest of 3, it ends at 2. With a highest of 0 nothing matches, and the first division
    // stays.
    DivisionType chosen = config->divisions.front().divisionType;
    for (const auto& division : config->divisions)
        if (division.divisionType <= highest) chosen = division.divisionType;
    selectedDivision = {config, chosen};
}

// Asks for the round under way, to say how it stands. The screen opens even when the server does not answer.
void TournamentInfoScreenController::findRound() {
    constexpr Seconds patience{2};  // less than a layer waits for a view, also on the way back
    const auto entry = tournamentService->getActiveUserTournamentEntry(tournamentInfo->id);
    if (!entry || !entry->activeMatch) return;
    // Stands for the answer or the end of patience, whichever comes first, and resolveIfPending()
    // lets the other one pass without effect. An answer in time is stored in matchInfo before this
    // resolves, so it is there when loading goes on. A later one is still stored, and shows at the
    // next updateTimerUI().
    const Promise<> asked("the round under way");
    addLoadDependency(asked);
    callLater(this, patience, [asked] { asked.resolveIfPending(); }).onRealTime();
    getService<MatchServiceApi>()
        .getMatchInfoByToken(entry->activeMatch->matchToken)
        .then(this, [this](const auto& found) { matchInfo = found; })
        .ifPossible()
        .finally(detached([asked] { asked.resolveIfPending(); }));
}

void TournamentInfoScreenController::afterLoad() {
    MenuScreen::afterLoad();
    (void)world().part<Blueprints>().readAhead({standingsScorecardModal, tournamentEnterModal, tournamentRulesRewards});
    setupDivisions();
    stageRow->setActive(tournamentInfo->config->isMultiStage());
    // currentState starts as NONE, so this has to run before the check for COLLECT_REWARDS below.
    refresh();
    hear<PeriodicPingEvent>(this, [this](const auto&) { refresh(); });
    hear<TournamentUserDataUpdatedEvent>(this, [this](const auto&) { refresh(); });
    hear<TournamentScheduleUpdatedEvent>(this, [this](const auto&) { followSchedule(); });
    const auto entry = tournamentService->getActiveUserTournamentEntry(tournamentInfo->id);
    const int active = tournamentInfo->config->getActiveStageIndex();
    // Players who have completed a round of the active stage see the standings straight away,
    // unless a prize is waiting, which goes first.
    if (entry && entry->getStageRoundsCompleted(active) > 0 && currentState != State::COLLECT_REWARDS)
        onStandingsButton();
    if (!entry && tournamentInfo->isDivisionFull(selectedDivision->divisionType))
        showNotice(translate("tournaments", "hub.division-full"));
}

void TournamentInfoScreenController::didShow() {
    MenuScreen::didShow();
    bringBackChallenges();
    // Clearing the flag while reading it keeps the notice from coming again when the screen is
    // shown another time.
    if (std::exchange(loadData.saved, false)) showNotice(translate("tournaments", "message-round-saved"));
}

// Shows what has changed meanwhile, such as a cup that has ended, or an entry that a season pass opens.
void TournamentInfoScreenController::followSchedule() {
    const auto scheduled = tournamentService->getTournamentFromUnfilteredSchedule(tournamentInfo->id);
    // Pointers are compared, so a new object counts as a change even if its contents are equal.
    // While the player is on the way into a round, the tournament is left as it is; a later
    // schedule event makes the comparison again.
    if (!scheduled || scheduled == tournamentInfo || !scheduled->config || road.isUnderWay()) return;
    // Looks for the chosen division in the new config before anything is replaced. If it is gone,
    // the screen keeps the old tournament and division, which still match each other.
    const DivisionOf<TournamentConfigItem> division(scheduled->config, selectedDivision->divisionType);
    if (!division) return;
    tournamentInfo = scheduled, selectedDivision = division;
    road.setup(tournamentInfo, *downloadBar, *downloadPart);
    refresh();
    updateDivisionInfo();
    // A fresh config can arrive without its rewards. The facts have been drawn by now, and are
    // drawn again once the rewards are there.
    if (scheduled->config->rewardTableHash.empty() || scheduled->config->hasRewardsDefined()) return;
    tournamentService->getTournamentRewardsAndUpdateConfigIfNeeded(tournamentInfo->id)
        .then(this, [this](const auto&) { updateDivisionInfo(); })
        .ifPossible();
}

// --- division and stage

void TournamentInfoScreenController::setupDivisions() {
    const auto& divisions = tournamentInfo->config->divisions;
    std::vector<std::string> names;
    int chosen = 0;
    for (const auto& division : divisions) {
        // The number of names so far is the index of this division: for the third one, two names
        // are in the list and chosen becomes 2.
        if (division.divisionType == selectedDivision->divisionType) chosen = int(names.size());
        names.push_back(translate("tournaments", "label-division-info", {{"division", division.getName()}}));
    }
    divisionDropdown->setOptions(names, chosen);
    // Subscribed after the options are set, so that filling the list cannot count as a choice by
    // the player.
    divisionDropdown->onValueChanged.subscribe(this, [this](int index) { handleDivisionSelected(index); });
}

void TournamentInfoScreenController::handleDivisionSelected(int index) {
    const auto& config = tournamentInfo->config;
    // The index is checked against the present config, as followSchedule() may have replaced the
    // one that the options were made from.
    if (index < 0 || index >= std::ssize(config->divisions)) return;
    selectedDivision = {config, config->divisions[std::size_t(index)].divisionType};
    refresh();
    updateDivisionInfo();
}

void TournamentInfoScreenController::setSelectedStageTab(int index) {
    // Callers may step past either end. With three stages, index 3 becomes 2, the label says 3 and
    // the forward button is off. Without stages, last is -1 and the inner max keeps the upper
    // bound at 0, since std::clamp needs bounds in order; both buttons are then off.
    const int last = int(tournamentInfo->config->stages.size()) - 1;
    selectedStageIndex = std::clamp(index, 0, std::max(last, 0));
    stageLabel->setText(translate("tournaments", "round-label", {{"index", std::to_string(selectedStageIndex + 1)}}));
    previousButton->setInteractable(selectedStageIndex > 0);
    forwardButton->setInteractable(selectedStageIndex < last);
    refresh();
    updateDivisionInfo();
}

// --- what there is to know

void TournamentInfoScreenController::updateTimerUI() {
    const StageCountdown next = StageCountdown::of(*tournamentInfo->config);
    infoLabel->setText(next.text);
    timeLabel->node().setActive(next.left > Duration(0));
    timeLabel->setText(TimeUtilFormatter::timeRemainingFormat(next.left));
    // matchInfo is null when no round is under way or its answer has not come. An empty text then
    // hides the whole container and not just the label.
    const RoundStatus status = RoundStatus::of(*tournamentInfo, selectedStageIndex, matchInfo.get());
    progressContainer->setActive(!status.text.empty());
    progressLabel->setText(status.text);
}

void TournamentInfoScreenController::updateDivisionInfo() {
    const auto& config = *tournamentInfo->config;
    cupSign->show(config.zcPointsEnabled, config.getStageEndTime(selectedStageIndex));
    const auto facts = factsOf(*tournamentInfo, selectedDivision, selectedStageIndex);
    fillPlaces(details, facts,
               [](TournamentDetailItem& place, const auto& fact) { place.setupItem(fact, Seconds(4), true); });
}

}
