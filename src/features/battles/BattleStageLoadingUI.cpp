/*
 * Runs the loading screen on three real-time delays: two start when it is shown, one to report
 * that it covers the view and one to bring up the loading visual, and the third holds back the
 * real hiding while the exit animation plays. The opener's promise is settled in one method, which
 * the first delay, hide() and destroyed() share, so whichever comes first does it. The leave
 * button needs both a long wait and a loaded mode, whose back handling it calls.
 */
#include "features/battles/BattleStageLoadingUI.h"

#include "engine/blueprint/States.h"
#include "play/modes/GameModeBaseDriver.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<BattleStageLoadingUI> battleStageLoadingClass("BattleStageLoadingUI");

void BattleStageLoadingUI::describe(Fields<BattleStageLoadingUI>& f) {
    f.inherit<UIScreen>();
    f.optional("logoAnimation", &BattleStageLoadingUI::logoAnimation);
    f.optional("loadingVisual", &BattleStageLoadingUI::loadingVisual);
    f.optional("leaveButton", &BattleStageLoadingUI::leaveButton);
    f.method("onLeave", &BattleStageLoadingUI::onLeave);
}

void BattleStageLoadingUI::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                     const ViewData& restoreState) {
    UIScreen::beginLoad(loadPromise, data, restoreState);
    loadData = data.shared<LoadData>();
    // A fade of no length that is finished at once, so the visual is hidden before the screen
    // appears.
    if (loadingVisual) loadingVisual->fadeTo(0, 0s).finish();
    if (loadData && loadData->leadsToHole) setState(node(), "hole");
}

void BattleStageLoadingUI::didShow() {
    UIScreen::didShow();
    displayPromiseDelay = callLater(this, coveredAfter, [this] { settleShowPromise(); }).onRealTime();
    showLoadingVisualDelay = callLater(this, visualAfter, [this] { showLoadingVisual(); }).onRealTime();
}

void BattleStageLoadingUI::showLoadingVisual() {
    isLong = true;
    if (loadingVisual) loadingVisual->fadeTo(1, visualFade);
}

// The mode that loads, or that waits for the server. None on the way back to the menus, or before there is a mode.
static UIScreen* modeBehind(const std::shared_ptr<BattleStageLoadingUI::LoadData>& data) {
    // Without load data this is false, so the current mode is still looked up.
    const bool leadsToMenu = data && !data->leadsToHole;
    GameModeBaseDriver* mode = leadsToMenu ? nullptr : GameModeManager::getCurrentGameMode();
    return mode && mode->loadState == UIView::LoadState::DONE_LOADING ? mode : nullptr;
}

void BattleStageLoadingUI::update() {
    // Checked on each update, since the mode may finish loading after the wait has already become
    // long.
    if (leaveButton) leaveButton->setActive(isLong && modeBehind(loadData));
}

void BattleStageLoadingUI::onLeave() {
    if (UIScreen* mode = modeBehind(loadData)) mode->onBackButton().ifPossible();
}

void BattleStageLoadingUI::settleShowPromise() {
    if (!loadData || !loadData->showPromise) return;
    // The slot is emptied before the promise is resolved, so a second call, even one made from a
    // continuation, finds nothing left to settle.
    const Promise<> shown = *std::exchange(loadData->showPromise, {});
    shown.resolveIfPending();
}

void BattleStageLoadingUI::hide(const ViewPromise& hidePromise, bool reverseAnimation) {
    UISounds::playSfx("Golf_UI_TransitionSpecialOff");
    setReceivesTouches(false);  // what lies behind can be seen already
    if (logoAnimation) logoAnimation->setTrigger(parameterId("Exit"));
    // Killed, not finished: the loading visual must not come up during the exit.
    showLoadingVisualDelay.kill();
    displayPromiseDelay.finish();
    callLater(this, exitTime, [this, hidePromise, reverseAnimation] {
        UIScreen::hide(hidePromise, reverseAnimation);
    }).onRealTime();
    // A screen hidden 0.4 s after it was shown, before the 1 s delay is over, still tells its
    // opener without waiting for the exit.
    settleShowPromise();
}

// Settles the promise even when the view is destroyed, so that nobody waits for it for ever.
void BattleStageLoadingUI::destroyed() {
    settleShowPromise();
    UIScreen::destroyed();
}

}
