/*
 * Lets the player watch the featured player finish the hole, with a button to skip the rest. The
 * wait ends by itself only when both the mode and the base state say so; the button stops it at
 * any moment.
 */
#include "features/tournaments/round/TournamentWaitForGameCompleteState.h"

#include "core/text/Translation.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "play/states/WaitForGameCompleteState.h"

namespace Game {

static const ComponentClass<TournamentWaitForGameCompleteState> waitStateClass("TournamentWaitForGameCompleteState");

void TournamentWaitForGameCompleteState::load() {
    // The cast gives null under any other mode, and isWaitComplete then asks the base state alone.
    tournamentGameModeController = dynamic_cast<TournamentGameModeController*>(objectData.get());
    WaitForGameCompleteState::load();
    Button* skip = getWatchModeUI() ? getWatchModeUI()->getMainButton() : nullptr;
    // Subscribed on load and not on entry, because each further entry would add another handler.
    if (skip) skip->onClick.subscribe(this, [this] { stopWait(); });
}

void TournamentWaitForGameCompleteState::onEnterState() {
    constexpr Seconds skipComesWithin{4};
    WaitForGameCompleteState::onEnterState();
    Button* skip = getWatchModeUI() ? getWatchModeUI()->getMainButton() : nullptr;
    if (!skip) return;
    skip->node().setActive(true);
    getWatchModeUI()->getMainButtonText()->setText(translate("game", "watch.skip"));
    auto& group = skip->node().getOrAdd<CanvasGroup>();
    // Starts invisible and fades in over four seconds, anew on every entry.
    group.setAlpha(0);
    group.fadeTo(1, skipComesWithin);
}

bool TournamentWaitForGameCompleteState::isWaitComplete() const {
    const bool isVipComplete = !tournamentGameModeController || tournamentGameModeController->hasVipCompleteHole();
    return isVipComplete && WaitForGameCompleteState::isWaitComplete();
}

}
