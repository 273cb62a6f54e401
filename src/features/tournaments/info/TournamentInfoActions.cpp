/*
 * Decides what the screen of a tournament offers at the moment and carries out what its buttons
 * ask for. refresh drives it all: it settles the stage, lets the prize look for a grant, derives
 * the state from both, and then sets the buttons. Steps that should happen once, such as opening a
 * window, hang on a change of state, while the buttons are set anew every time. The button
 * handlers pass the work on to the prize, the road into a round, or the windows.
 */
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/tournaments/entry/RoundPreparation.h"
#include "features/tournaments/hub/HubList.h"
#include "features/tournaments/info/TournamentInfoScreenController.h"
#include "features/tournaments/rewards/RulesRewardsController.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

// What the player can do on the screen of a tournament.
namespace Game {

void TournamentInfoScreenController::refresh() {
    const auto& config = *tournamentInfo->config;
    const int active = config.getActiveStageIndex();
    // The bool adds 1 in the pause between two stages, and 0 while a stage runs or after the
    // tournament.
    const int next = active + (config.hasStageEnded(active) && !config.hasEnded());
    // The new stage is stored before the tab is selected, so the call that comes back finds no
    // difference and goes on.
    if (std::exchange(nextStageIndex, next) != next) return setSelectedStageTab(next);  // it comes back here
    updateTimerUI();
    // This has to precede stateNow, which asks whether a prize is there.
    prize.look(*tournamentInfo, finalTable);
    // The state is stored first, and enterState runs only when it differs from the last one.
    if (const State now = stateNow(); std::exchange(currentState, now) != now) enterState(now);
    showButtons();
    if (currentState == State::STARTED && !road.isUnderWay())
        roundToWatch.show(*tournamentInfo);
    else
        roundToWatch.hide();
}

// A waiting prize outranks everything else, even a tournament that could still be played. NONE is
// left for a tournament that has started and is neither playable nor past its active stage.
TournamentInfoScreenController::State TournamentInfoScreenController::stateNow() const {
    const auto& config = *tournamentInfo->config;
    if (prize.isThere()) return State::COLLECT_REWARDS;
    if (!config.hasStarted()) return State::OPEN_NOT_STARTED;
    if (config.isPlayable()) return State::STARTED;
    return config.hasStageEnded(config.getActiveStageIndex()) ? State::ENDED : State::NONE;
}

void TournamentInfoScreenController::enterState(State state) {
    constexpr Duration justNow = 1min;
    // With an end at 12:00:00 this still holds at 12:00:59 but not at 12:01:00. Players who come
    // later get no notice that time is up.
    const bool isNews = TimeUtil::gameTimeNow() < tournamentInfo->config->getEndTime() + justNow;
    if (state == State::COLLECT_REWARDS && isNews && !loadData.hasReadEnd)
        openWindow(tournamentTimesUpModal,
                   {.imageUrl = tournamentInfo->config->imageUrl, .tournamentId = tournamentInfo->id});
    if (state == State::ENDED) closeEntryWindows();
}

// Closes the windows in which the player could still enter the round that is over. Then the result is shown once,
// unless the player looks at something else.
void TournamentInfoScreenController::closeEntryWindows() {
    UILayer* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    std::vector<UIView*> windows;
    // The window may be a different one or none at all; then the list stays empty and nothing is
    // closed.
    if (UIView* window = popups->getCurrentView())
        if (window->path == tournamentEnterModal || window->path == restartModal || window->path == genericModal)
            windows.push_back(window);
    popups->unloadAndHideUIViews(windows).ifPossible().then(this, [this, popups] {
        const bool isPlayer = tournamentService->getUserTournamentEntry(tournamentInfo->id).has_value();
        // Checked after the closing, since by then the player may have left the screen or opened
        // another window.
        if (isPlayer && isShowing && !popups->getCurrentView()) onStandingsButton();
    });
}

// As long as something waits to be collected, there is no way back.
Promise<> TournamentInfoScreenController::onBackButton() {
    return backButton->isActive() ? MenuScreen::onBackButton() : Promise<>::resolved();
}

// --- buttons

void TournamentInfoScreenController::showButtons() {
    const auto& config = *tournamentInfo->config;
    const int active = config.getActiveStageIndex();
    const bool hasPlayed = tournamentService->getUserTournamentEntry(tournamentInfo->id).has_value();
    standingsButton->setInteractable(hasPlayed);
    // The choice of division is open until the player has an entry, and only during the first
    // stage.
    divisionRow->setActive(!hasPlayed && active == 0 && !config.hasStageEnded(active) && config.divisions.size() > 1);
    // After a failed attempt to collect, the way back opens, so that the player is not stuck on
    // this screen.
    backButton->setActive(currentState != State::COLLECT_REWARDS || prize.hasFailed());
    // All are hidden first, so each branch below has to show just what it needs. While the road
    // into a round is under way, none of them comes back.
    for (Node* each : {&continueButton->node(), &restartButton->node(), actionRow.get()}) each->setActive(false);
    if (road.isUnderWay()) return;
    if (currentState == State::COLLECT_REWARDS) {
        continueButton->node().setActive(true);
        // The button stays visible while collecting but cannot be pressed again.
        continueButton->setInteractable(!prize.isBeingCollected());
        continueLabel->setText(translate("common", "button-collect-rewards"));
    } else {
        showOffer();
    }
}

// The flag button is for what costs nothing. Everything else has a button with its price. Players who have not qualified
// read how to.
void TournamentInfoScreenController::showOffer() {
    const RoundOffer offer = RoundOffer::of(*tournamentInfo, selectedDivision);
    using enum RoundOffer::Kind;
    // A player shut out in this way sees the flag button as a notice: it cannot be pressed, and
    // the row with the price stays hidden.
    const bool isShutOut = offer.kind == Enter && offer.refusal == RoundOffer::Refusal::NotQualified;
    const char* flagText = nullptr;
    switch (offer.kind) {
        case Nothing:
        case Replay: break;
        case Soon: flagText = "alert-starting-soon"; break;
        case Processing: flagText = "stage-processing"; break;
        case Continue: flagText = "continue-round"; break;
        case BuyBack:
        // With a price there is no flag text, which hides the flag button, and the row with the
        // price takes its place.
        case Enter: flagText = offer.price ? nullptr : "play-round"; break;
    }
    continueButton->node().setActive(flagText || isShutOut);
    continueButton->setInteractable(offer.kind != Soon && offer.kind != Processing && !isShutOut);
    if (isShutOut)
        continueLabel->setText(conditionOf(*tournamentInfo));
    else if (flagText)
        continueLabel->setText(translate("tournaments", flagText));
    actionRow->setActive(offer.price && !isShutOut && (offer.kind == BuyBack || offer.kind == Enter));
    // Without a price the old figures remain on the button, but its row is hidden by then.
    if (offer.price) {
        showEntryPrice(*priceButton, *offer.price);
        priceButton->node().getOrAdd<Button>().setInteractable(canBePaid(*offer.price));
    }
    for (Label* verb : {payVerb.get(), payTicketVerb.get()})
        verb->setText(translate("battle", offer.kind == BuyBack ? "item-resume" : "item-join"));
    sponsorshipButton->node().setActive(offer.tickets.has_value());
    if (offer.tickets) sponsorshipButton->setCosts({*offer.tickets});
    // Having replays left is not enough: there must also be a round under way or a finished one to
    // follow. After 1 replay of 3 the label gets next 2 and max 3.
    restartButton->node().setActive(offer.canReplay() && (offer.kind == Continue || offer.kind == Replay));
    // A round under way is started over; a finished one is followed by another.
    restartLabel->setText(offer.kind == Continue ? translate("tournaments", "restart")
                                                 : translate("tournaments", "message-replays",
                                                             {{"next", std::to_string(offer.replays + 1)},
                                                              {"max", std::to_string(offer.mostReplays)}}));
}

void TournamentInfoScreenController::onSpectateButton() { roundToWatch.watch(tournamentInfo); }

// One button serves two ends, so the state that refresh stored decides what a press means.
void TournamentInfoScreenController::onContinueButton() {
    if (currentState == State::COLLECT_REWARDS)
        prize.collect();
    else
        road.enter(selectedDivision, EntryRoad::Payment::Usual);
}

void TournamentInfoScreenController::onStandingsButton() {
    const UIView* open = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    // A second press, or the call after closing the entry windows, must not stack the same window
    // twice.
    if (open && open->path == standingsScorecardModal) return;
    StandingsScorecardLoadData window;
    window.hidePromise.emplace("the standings");
    // Only a table opened after the end counts as the final one. refresh passes it on to the
    // prize, which holds back a grant that pays nothing until then.
    if (tournamentInfo->config->hasEnded()) finalTable = window.hidePromise;
    window.tournamentId = tournamentInfo->id;
    window.tournamentConfig = tournamentInfo->config;
    window.forceHideHeaderAndButtons = true;
    loadWindow(standingsScorecardModal, window)
        .catchError(detached([closed = *window.hidePromise](const Failure& failure) {
            closed.resolveIfPending();  // what follows the final table waits only for one that is open
            tellFailure(failure);
        }));
}

// The rules are shown for the division that is selected now, which need not be one the player has
// entered.
void TournamentInfoScreenController::onRulesRewards() {
    openWindow(tournamentRulesRewards, {tournamentInfo->id, tournamentInfo->config, selectedDivision});
}
void TournamentInfoScreenController::onLeaders() { openWindow(tournamentLeadersModal); }

}
