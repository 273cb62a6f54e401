/*
 * Raises and lowers the lock screen as the list of locks changes. A change calls `locksChanged`,
 * which can only raise the screen; `update` then counts the seconds, brings in the visual and
 * lowers the screen, while `removeAllLocks` lowers it at once. The screen is left alone until its
 * view has loaded.
 */
#include "ui/views/InputLockManager.h"

#include "engine/interface/Face.h"

namespace Game {

const ComponentClass<InputLockController> inputLockControllerClass("InputLockController");
const ComponentClass<InputLockManager> inputLockManagerClass("InputLockManager");

constexpr double lockDotTime = 0.4;  // seconds for which each dot is the brightest

void InputLockController::describe(Fields<InputLockController>& f) {
    f.inherit<UIScreen>();
    f("lockVisual", &InputLockController::lockVisual);
}

void InputLockController::activateLockScreen() {
    show(false);
    isLocked = true;
}

void InputLockController::fadeVisual(float alpha) {
    anim.finish();
    if (lockVisual) anim = lockVisual->fadeTo(alpha, Seconds(animationLength));
}

void InputLockController::showLockVisual() {
    fadeVisual(1);
    isLockVisible = true;
}

void InputLockController::hide(bool reverseAnimation) {
    UIScreen::hide(reverseAnimation);
    isLocked = isLockVisible = false;
    fadeVisual(0);
}

void InputLockController::update() {
    if (!isLockVisible || !lockVisual) return;
    // At 1.0 s, 1.0 / 0.4 is cut to 2, so dots 2, 5, 8 and so on are bright. The index runs on
    // across the groups.
    int bright = int(world().time.real / lockDotTime) % 3, index = 0;
    for (Node* group : lockVisual->node().children())
        for (Face* dot : group->findAllBelow<Face>()) dot->setAlpha(index++ % 3 == bright ? 1 : 0.4f);
}

void InputLockController::destroyed() {
    UIScreen::destroyed();
    anim.kill();
    isLocked = isLockVisible = false;
}

void InputLockManager::describe(Fields<InputLockManager>& f) {
    f.optional("showVisualWaitTime", &InputLockManager::showVisualWaitTime);
    f.optional("visualHoldTime", &InputLockManager::visualHoldTime);
    f.optional("inputLockView", &InputLockManager::inputLockView);
}

void InputLockManager::created() {
    SceneBehaviourSingleton::created();
    locks().changed.subscribe(this, [this] { locksChanged(); });
}

// The lock screen goes up at once but only comes down in `update`, so that no touch gets through when a lock is given
// back and taken again.
void InputLockManager::locksChanged() {
    if (!isInitialized || !inputLockView || !locks().isLocked()) return;
    // A clock that still runs is kept, so a lock taken while the screen is held up continues the
    // old count.
    if (!lockElapsedSeconds) lockElapsedSeconds = 0.0f;
    if (!inputLockView->isLocked) inputLockView->activateLockScreen();
}

void InputLockManager::unlockScreen() {
    inputLockView->hide(false);
    lockElapsedSeconds.reset();
}

void InputLockManager::removeAllLocks() {
    // Read before the list is emptied, as it would be false afterwards.
    bool wasLocked = isLocked();
    locks().removeAll();
    if (wasLocked && inputLockView) unlockScreen();
}

void InputLockManager::update() {
    if (!inputLockView) return;
    if (!isInitialized) {
        if (inputLockView->loadState != UIView::LoadState::DONE_LOADING) return;
        // Set before the call, because `locksChanged` does nothing without it. The call picks up
        // locks taken while the view was loading.
        isInitialized = true;
        locksChanged();
        return;
    }
    if (lockElapsedSeconds) *lockElapsedSeconds += world().time.delta;
    // With 0.2 and 0.8, a visual shown at 0.2 s keeps the screen up until 1.0 s, even if the lock
    // ends at 0.5 s.
    bool isHeldUp =
        inputLockView->isLockVisible && lockElapsedSeconds && *lockElapsedSeconds < showVisualWaitTime + visualHoldTime;
    if (!locks().isLocked()) {
        if (inputLockView->isLocked && !isHeldUp) unlockScreen();
    } else if (!inputLockView->isLockVisible && lockElapsedSeconds >= showVisualWaitTime &&
               std::ranges::any_of(locks().held(), &InputLocks::Held::showVisual)) {
        inputLockView->showLockVisual();
    }
}

InputLock::InputLock(std::string key, bool showVisual, LockedBy by)
    : manager(InputLockManager::instance()), lockKey(std::move(key)) {
    if (manager) manager->addLock(lockKey, showVisual, by);
}

void InputLock::release() {
    if (manager) manager->removeLock(lockKey);
    // A second release, such as the destructor's, then cannot remove a key that someone else has
    // taken since.
    manager = {};
}

}
