/*
 * Leads the player through the pages after a hole, one press at a time, and then lets the round go
 * on. Entry works out the division and whether this was the round's last hole; titles, button
 * label and page order all depend on these two. Each page gets its data afresh from the state when
 * it is shown, so the state's data and tournamentInfo must be set before entry. The last press
 * completes the state, and pins are told of beside the pages without holding them up.
 */
#include "features/tournaments/round/TournamentHoleCompleteStateUI.h"

#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/tournaments/standings/ChallengeStandings.h"
#include "features/tournaments/standings/PlayersDivision.h"
#include "play/modes/GameModeManager.h"
#include "play/ui/GolfTextUtil.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/views/UILayer.h"

namespace Game {

static const ComponentClass<TournamentHoleCompleteStateUI> holeCompleteUIClass("TournamentHoleCompleteStateUI");
void TournamentHoleCompleteStateUI::describe(Fields<TournamentHoleCompleteStateUI>& f) {
    using View = TournamentHoleCompleteStateUI;
    f.inherit<BaseGameStateUI>();
    f("tournamentHeader", &View::tournamentHeader), f("subViews", &View::subViews);
    f("scorecardView", &View::scorecardView), f("standingsView", &View::standingsView);
    f("roundCompleteView", &View::roundCompleteView), f("standingsFrameTitle", &View::standingsFrameTitle);
    f("roundCompleteFrameTitle", &View::roundCompleteFrameTitle), f("roundStrokes", &View::roundStrokes);
    f("continueLabel", &View::continueLabel);
    f("continueButton", &View::continueButton);
    f.method("onContinue", &View::onContinue);
}

// Only stores the values. They reach the screen when the standings page is loaded next, so a
// standings page that is already open does not change.
void TournamentHoleCompleteStateUI::setForcedData(ForcedStandings standings, std::string userId) {
    forced = std::move(standings);
    forcedUser = std::move(userId);
}

void TournamentHoleCompleteStateUI::onEnterState() {
    const auto& config = state().tournamentInfo->config;
    const auto& data = state().completeStateData;
    divisionConfig = playersDivision(config, data.division);
    // The stage index is checked first, since an index beyond the stages must not reach the
    // vector. Holes count from 0: in a stage of 9 holes the last has index 8, and 9 == 8 + 1
    // holds. Without a known division no hole counts as the last one.
    lastHoleOfRound = divisionConfig && data.stageIndex < int(divisionConfig->stages.size()) &&
                      divisionConfig->stages[std::size_t(data.stageIndex)].numHoles() == state().currentHoleIndex + 1;
    // The last press of the previous hole left the button disabled, and the same view serves
    // again.
    continueButton->setInteractable(true);
    continueButton->node().setActive(!GameModeManager::isReplayGameMode());  // those who watch have nothing to press
    isTurning = false;
    tournamentHeader->showTournament(config);
    if (state().tournamentInfo->connectedChallenge) {
        tournamentHeader->showStatus("");
        // In a challenge the table is worked out here from the card just played, and replaces
        // whatever setForcedData has left. In a tournament, forced stays as it is.
        forced = standingsOfChallenge(*state().tournamentInfo, state().currentHoleIndex, PresentHole::Counts,
                                      data.matchScorecard);
    } else {
        tournamentHeader->countDown();
    }
    showTitles();
    // Comes after divisionConfig, lastHoleOfRound and forced have been set, because the page data
    // and the label are made from them. It also sets isTurning again, so the reset above has to
    // stand before it.
    showPage(Page::Scorecard);
    if (state().showPinResults) displayPinNotifications();
}

void TournamentHoleCompleteStateUI::onExitState() { subViews->unloadAndHideAllViews().ifPossible(); }

void TournamentHoleCompleteStateUI::showTitles() {
    const auto& config = *state().tournamentInfo->config;
    // In a tournament others may still play for hours; in a challenge nobody else changes the table.
    const bool isFinal = state().tournamentInfo->connectedChallenge ? lastHoleOfRound : config.hasEnded();
    standingsFrameTitle->setText(translate("tournaments", isFinal ? "division-final-standings" : "division-standings",
                                           {{"division", divisionConfig ? divisionConfig->getName() : ""}}));
    // Stages count from 0 in the data and from 1 in the title: stageIndex 1 is shown as 2. A
    // tournament with a single stage gets a title without a number.
    roundCompleteFrameTitle->setText(
        config.isMultiStage() ? translate("tournaments", "roundComplete.title-multi",
                                          {{"stage", std::to_string(state().completeStateData.stageIndex + 1)}})
                              : translate("tournaments", "roundComplete.title"));
    showRound();
}

void TournamentHoleCompleteStateUI::showRound() {
    const ScorecardLoadData card = scorecardData();
    // Without a division, or with a stage it does not have, there is no par to compare with, and
    // the label keeps its text.
    if (!divisionConfig || card.stageIndex >= int(divisionConfig->stages.size())) return;
    int par = 0;
    // Par is summed over all holes of the stage, while the strokes are those on the card so far.
    // The two belong together only once the round is complete: after holes of par 4, 3 and 5, the
    // strokes are set against 12.
    for (const auto& hole : divisionConfig->stages[std::size_t(card.stageIndex)].holeInfo) par += hole.par;
    roundStrokes->setText(GolfTextUtil::getStrokesText(card.scorecard.getTotalStrokes(), par));
}

// --- the pages

ScorecardLoadData TournamentHoleCompleteStateUI::scorecardData() const {
    const auto& data = state().completeStateData;
    // A player without a card, or a match without a scorecard, gets an empty card below, so the
    // page can still be loaded.
    const auto* card = data.matchScorecard ? data.matchScorecard->playerScorecards.get(data.localUserId) : nullptr;
    return {.currentHoleIndex = state().currentHoleIndex,
            .userId = data.localUserId,
            .scorecard = card ? *card : MatchScorecard::PlayerScorecard(),
            .divisionConfig = divisionConfig,
            .stageIndex = data.stageIndex,
            .tournamentConfig = state().tournamentInfo->config,
            .tournamentId = state().tournamentInfo->id};
}

// forced may be empty here, in a tournament where setForcedData has not been called.
TournamentStandingsLoadData TournamentHoleCompleteStateUI::standingsData() const {
    return {.tournamentId = state().tournamentInfo->id,
            .tournamentConfig = state().tournamentInfo->config,
            .isLastHole = lastHoleOfRound,
            .isHoleComplete = true,
            .forced = forced,
            .userId = forcedUser,
            .currentHoleIndex = state().currentHoleIndex};
}

void TournamentHoleCompleteStateUI::showPage(Page newPage) {
    page = newPage;
    // The last page depends on the hole: the standings after an ordinary one, RoundComplete after
    // the round's last. Only the first case promises a next hole on the button; after the last
    // hole each page says just "continue".
    const bool isLast = page == Page::RoundComplete || (page == Page::Standings && !lastHoleOfRound);
    continueLabel->setText(isLast && !lastHoleOfRound ? translate("game", "next-hole")
                                                      : translate("common", "continue"));
    // Set before the load is started, because finally below clears it, whether the page came or
    // not. Until then onContinue ignores presses.
    isTurning = true;
    ViewPromise shown;
    switch (page) {
        case Page::Scorecard: shown = subViews->loadView(scorecardView.get(), scorecardData()); break;
        case Page::Standings: shown = subViews->loadView(standingsView.get(), standingsData()); break;
        case Page::RoundComplete:
            shown = subViews->loadView(roundCompleteView.get(), {});
            GameSoundManager::play(SoundClipTypes::Golf_UI_Tournament_RoundComplete);
            break;
    }
    // If a page cannot be shown, the next press leads past it.
    shown.finally(this, [this] { isTurning = false; }).catchError([](const Failure&) { return Ref<UIView>(); });
}

// After an ordinary hole the way is Scorecard, Standings, done. After the last hole of a
// tournament it is Scorecard, RoundComplete, done, and after the last hole of a challenge
// Scorecard, Standings, RoundComplete, done.
void TournamentHoleCompleteStateUI::onContinue() {
    if (isTurning) return;  // a second press must not skip what nobody has seen yet
    // Behind the last hole, the tournament's own screen opens with the table.
    const bool isTableNext = lastHoleOfRound && !state().tournamentInfo->connectedChallenge;
    if (page == Page::Scorecard) return showPage(isTableNext ? Page::RoundComplete : Page::Standings);
    if (page == Page::Standings && lastHoleOfRound) return showPage(Page::RoundComplete);
    // The button is shut before the state is told, so that a further press cannot complete it
    // twice. onEnterState opens it again.
    continueButton->setInteractable(false);
    state().raiseStateComplete();
}

// --- what the player's pins have brought. The round goes on even when that cannot be shown.

void TournamentHoleCompleteStateUI::displayPinNotifications() try {
    const auto& data = state().completeStateData;
    auto& pins = getService<PinServiceApi>();
    // The results arrive later, when this method has long returned. The catch below therefore
    // takes only what is thrown right here, such as by a service lookup; a request that fails
    // later ends in ifPossible.
    pins.getPropPinResults(data.matchId, state().currentHoleIndex, data.stageIndex)
        .then(this, [&pins](const std::vector<PropPinResult>& results) { pins.showPropConclusion(results); })
        .ifPossible();
    // A course pin raises what the place wins, which nobody knows yet.
    if (lastHoleOfRound && data.masteryPinTier)
        getService<CourseMasteryServiceApi>().displayMasteryPinConsumed({.tier = *data.masteryPinTier});
} catch (...) {
    reportFailure(Failure::current());
}

}
