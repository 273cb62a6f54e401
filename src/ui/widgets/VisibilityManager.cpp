/*
 * Turns parts of the interface off while they are hidden, in two ways: a count switches canvases
 * and cameras, and a disabler switches the components below its node. The states of an animator
 * drive both. Leaving the off state turns the components on and raises the count, and entering it
 * does the reverse. The states look for their helpers on the animator's node and pass over those
 * that are absent.
 */
#include "ui/widgets/VisibilityManager.h"

#include "engine/interface/Button.h"
#include "engine/interface/Group.h"
#include "engine/interface/ScrollView.h"
#include "ui/widgets/AnimatorParameterSetter.h"
#include "ui/widgets/messengers/DelayedActionDispatcher.h"

namespace Game {

void VisibilityCount::describe(Fields<VisibilityCount>& f) {
    f.optional("disableCanvasesWhenOff", &VisibilityCount::disableCanvasesWhenOff);
    f.optional("disableCamerasWhenOff", &VisibilityCount::disableCamerasWhenOff);
    f.optional("events", &VisibilityCount::events);
    f.optional("disableCanvasesDelayTime", &VisibilityCount::disableCanvasesDelayTime);
    f.method("IncrementVisible", &VisibilityCount::IncrementVisible);
    f.method("DecrementVisible", &VisibilityCount::DecrementVisible);
    f.method("setCamerasCanvasesAndComponentsEnabled", &VisibilityCount::setCamerasCanvasesAndComponentsEnabled);
    f.method("setCanvasesEnabled", &VisibilityCount::setCanvasesEnabled);
    f.method("setCamerasEnabled", &VisibilityCount::setCamerasEnabled);
}

// Each call switches the parts on again and fires `onShow`, not just the one that leaves zero.
void VisibilityCount::IncrementVisible() { setVisible(visible + 1); }

void VisibilityCount::DecrementVisible() {
    if (visible > 1)
        --visible;
    else
        setVisible(0);
}

// The event comes last, so its listeners see the new count and cameras that are already switched.
// Canvases that go off may still be waiting then.
void VisibilityCount::setVisible(int count) {
    visible = count;
    setCamerasCanvasesAndComponentsEnabled(visible > 0);
    (visible > 0 ? events.onShow : events.onHidden)();
}

void VisibilityCount::setCamerasCanvasesAndComponentsEnabled(bool enabled) {
    setCanvasesEnabled(enabled);
    setCamerasEnabled(enabled);
}

void VisibilityCount::setCanvasesEnabled(bool enabled) {
    // Without canvases there is nothing to wait for, so no delayed action is started or cancelled.
    if (disableCanvasesWhenOff.empty()) return;
    // Otherwise a wait begun by the last hiding could end after the canvases are shown again and
    // switch them off.
    stopCanvasDisableStepperIfExists();
    enabled ? switchCanvases(true) : disableCanvasesLater();
}

void VisibilityCount::switchCanvases(bool enabled) {
    for (auto& canvas : disableCanvasesWhenOff)
        if (canvas) canvas->setEnabled(enabled);
}

void VisibilityCount::setCamerasEnabled(bool enabled) {
    for (auto& camera : disableCamerasWhenOff)
        if (camera) camera->setEnabled(enabled);
}

namespace {
const ComponentClass<VisibilityManager> visibilityManagerClass("VisibilityManager");
const ComponentClass<UIComponentDisablerIgnore> disablerIgnoreClass("UIComponentDisablerIgnore");
const ComponentClass<UIComponentDisabler> disablerClass("UIComponentDisabler");
const ComponentClass<UIComponentDisablerMessenger> disablerMessengerClass("UIComponentDisablerMessenger");
const ComponentClass<OffStateBehaviour> offStateClass("OffStateBehaviour");
const ComponentClass<VisibilityZeroBehaviour> visibilityZeroClass("VisibilityZeroBehaviour");

// True if the component is of at least one of the kinds, derived classes included.
template <class... Kinds>
bool isOneOf(Component& component) {
    return (dynamic_cast<Kinds*>(&component) || ...);
}
}

void VisibilityManager::describe(Fields<VisibilityManager>& f) {
    f.inherit<VisibilityCount>();
    f.method("SwitchOn", &VisibilityManager::SwitchOn);
    f.method("SwitchOff", &VisibilityManager::SwitchOff);
}
// The action is started under `this`, the same key that `cancel` gets below. The canvases stay on
// for `disableCanvasesDelayTime`, which is 2.5 seconds unless it is set otherwise.
void VisibilityManager::disableCanvasesLater() {
    DelayedActionDispatcher::start(
        this, [this] { switchCanvases(false); }, disableCanvasesDelayTime);
}
void VisibilityManager::stopCanvasDisableStepperIfExists() { DelayedActionDispatcher::cancel(this); }

// --- components that are off while they are hidden

void UIComponentDisabler::describe(Fields<UIComponentDisabler>& f) {
    f.optional("allowPopulationOnlyOnce", &UIComponentDisabler::allowPopulationOnlyOnce);
    f.method("populateComponents", &UIComponentDisabler::populateComponents);
    f.method("disableComponentsRoutine", &UIComponentDisabler::disableComponentsRoutine);
    f.method("enableComponents", &UIComponentDisabler::enableComponents);
}

// With `allowPopulationOnlyOnce` the first list is kept, and parts added later stay out of it.
// Without it each call collects anew. A direct call of `populateComponents` does not count as the
// first.
void UIComponentDisabler::populateComponentOnce() {
    if (hasPopulated && allowPopulationOnlyOnce) return;
    populateComponents();
    hasPopulated = true;
}

// Call it while the parts are on. `collect` takes only enabled ones, so after `setAll(false)` the
// new list would lack the parts just switched off, and `enableComponents` would no longer reach
// them.
void UIComponentDisabler::populateComponents() {
    components.clear();
    collect(node());
}

// Walks down the tree and gathers the parts to switch. One that is already disabled is left out,
// so `enableComponents` does not turn on what was off before.
void UIComponentDisabler::collect(Node& from) {
    const auto* ignore = from.get<UIComponentDisablerIgnore>();
    if (!ignore)
        for (auto& part : from.components())
            if (part->isAlive() && part->isEnabled() &&
                isOneOf<IDisableUIWhenInvisible, Graphic, Pressable, ScrollView, Mask>(*part))
                components.emplace_back(part.get());
    // The ignore mark alone leaves out only the parts of its own node, and the walk goes on below.
    // With `includeChildren` the whole branch is left out.
    if (ignore && ignore->includeChildren) return;
    for (Node* child : from.children())
        if (child->isActive()) collect(*child);
}

void UIComponentDisabler::setAll(bool enabled) {
    for (auto& component : components)
        if (component) component->setEnabled(enabled);
}

Routine UIComponentDisabler::disableComponents() {
    // The wait leaves time to change one's mind: if `enableComponents` is called before the next
    // frame, the parts never go off.
    co_await nextFrame();
    setAll(false);
}
void UIComponentDisabler::disableComponentsRoutine() { startRoutine(disableComponents()); }
void UIComponentDisabler::enableComponents() {
    // A waiting `disableComponents` has to be stopped first, or it would switch the parts off
    // again a frame later. This also ends any other routine of this component.
    stopAllRoutines();
    setAll(true);
}

// The disabler may be left out. Both methods then do nothing, so the animator states need not
// check for it.
void UIComponentDisablerMessenger::describe(Fields<UIComponentDisablerMessenger>& f) {
    f.optional("uiComponentDisabler", &UIComponentDisablerMessenger::uiComponentDisabler);
    f.method("OnEnableComponents", &UIComponentDisablerMessenger::OnEnableComponents);
    f.method("OnDisableComponents", &UIComponentDisablerMessenger::OnDisableComponents);
}
void UIComponentDisablerMessenger::OnEnableComponents() {
    if (uiComponentDisabler) uiComponentDisabler->enableComponents();
}
void UIComponentDisablerMessenger::OnDisableComponents() {
    if (uiComponentDisabler) uiComponentDisabler->disableComponentsRoutine();
}

// --- in the states of an animator

void OffStateBehaviour::stateEntered(Animator& animator) {
    auto* setter = animator.node().get<AnimatorParameterSetter>();
    if (setter) setter->OnDisableComponents();
    if (auto* messenger = animator.node().get<UIComponentDisablerMessenger>()) messenger->OnDisableComponents();
    // Until the state has been left once, it has not raised the count and so must not lower it.
    // Entering at the start leaves 0, leaving makes it 1, and entering again brings it back to 0.
    if (!firstEntry && setter && setter->visibilityManager) setter->visibilityManager->DecrementVisible();
}
void OffStateBehaviour::stateLeft(Animator& animator) {
    firstEntry = false;
    auto* setter = animator.node().get<AnimatorParameterSetter>();
    if (setter) setter->OnEnableComponents();
    if (auto* messenger = animator.node().get<UIComponentDisablerMessenger>()) messenger->OnEnableComponents();
    // The count rises last, so `onShow` fires when the messenger's disabler has already switched
    // its components on.
    if (setter && setter->visibilityManager) setter->visibilityManager->IncrementVisible();
}

void VisibilityZeroBehaviour::stateEntered(Animator& animator) {
    // Kept for `stateLeft`, which switches the same manager back on without another search.
    visibilityManager = animator.node().get<VisibilityManager>();
    // Goes past the count: `getVisible` stays as it was and no event fires. Cameras go off at
    // once, canvases after their usual wait.
    if (visibilityManager) visibilityManager->setCamerasCanvasesAndComponentsEnabled(false);
}
void VisibilityZeroBehaviour::stateLeft(Animator&) {
    if (visibilityManager) visibilityManager->setCamerasCanvasesAndComponentsEnabled(true);
}

}
