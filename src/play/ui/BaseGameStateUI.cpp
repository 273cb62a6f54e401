/*
 * Runs the entry and exit of a state's interface, including an entry that comes before the view
 * has loaded. Such an entry is remembered and carried out by afterLoad, unless an exit cancels it
 * first. Showing and hiding finish later through promises, and the visit count tells a finished
 * hide whether it still applies.
 */
#include "play/ui/BaseGameStateUI.h"

#include "account/UserServiceApi.h"
#include "engine/blueprint/Blueprint.h"
#include "ui/views/UIManager.h"

namespace Game {

Node* instantiateStateUI(const std::string& name, Node* container) {
    World& world = World::current();
    // A failure ends here as a report and a null, which makeStateUI passes on.
    try {
        return &Blueprint::load(world, "Screens/Gameplay/States/" + name)->instantiate(container);
    } catch (...) {
        world.report(Failure::current(), "making " + name);
        return nullptr;
    }
}

void BaseGameStateUI::created() {
    UIView::created();
    animator = node().get<Animator>();
}

void BaseGameStateUI::afterLoad() {
    UIView::afterLoad();
    // With an animator the node stays active, since its "on" parameter does the hiding.
    if (std::exchange(pendingEnterState, false))
        enterNow();
    else if (!animator)
        node().setActive(false);
}

void BaseGameStateUI::enterState(GameState& state) {
    gameState = state;
    isEntered = true;
    if (loadState == LoadState::DONE_LOADING)
        enterNow();
    else
        pendingEnterState = true;
}

// The node is switched on before onEnterState, and the fade times are read after it, so a subclass
// can still set them there.
void BaseGameStateUI::enterNow() {
    ++visit;
    ViewPromise shown("state interface shown");
    shown.then(this, [this](const Ref<UIView>&) { didShow(); });
    setOn(true);
    onEnterState();
    show(shown, false);
}

// After an entry that was still waiting for the load, onExitState runs without onEnterState before
// it.
void BaseGameStateUI::exitState() {
    if (!std::exchange(isEntered, false)) return;
    pendingEnterState = false;
    const std::uint32_t leaving = ++visit;
    ViewPromise hidden("state interface hidden");
    hidden.then(this, [this, leaving](const Ref<UIView>&) {
        // If the exit made the count 2 and a new entry made it 3, the old hide leaves the
        // interface on.
        if (visit == leaving) setOn(false);
    });
    onExitState();
    hide(hidden, false);
}

void BaseGameStateUI::show(const ViewPromise& showPromise, bool reverseAnimation) {
    if (!canvasGroup || fadeInTime == Seconds(0)) return UIView::show(showPromise, reverseAnimation);
    beginShow();
    canvasGroup->fadeTo(1, fadeInTime).onComplete([this, showPromise] { showPromise.resolve(this); });
}
void BaseGameStateUI::hide(const ViewPromise& hidePromise, bool reverseAnimation) {
    if (!canvasGroup || fadeOutTime == Seconds(0)) return UIView::hide(hidePromise, reverseAnimation);
    beginHide();
    canvasGroup->fadeTo(0, fadeOutTime).onComplete([this, hidePromise] { hidePromise.resolve(this); });
}

void BaseGameStateUI::setOn(bool isOn) {
    if (animator)
        animator->setBool(parameterId("on"), isOn);
    else
        node().setActive(isOn);
}

void GameplayLayer::setVisible(bool isVisible) {
    const auto user = playerIfAny();
    // With the setting off, the layer's alpha is left as it is, for showing as well as for hiding.
    if (!user || !user->clientSettings->toggleGameplayUI) return;
    auto* interface = UIManager::instance();
    if (UILayer* layer = interface ? interface->getUILayer(LayerType::Gameplay) : nullptr)
        layer->node().getOrAdd<CanvasGroup>().setAlpha(isVisible ? 1 : 0);
}

}
