/*
 * Switches an animator on for a parameter change and off again when it has come to rest. The
 * setters of the base go through `later`, which starts a routine that enables the animator, waits
 * and then makes the change. In the other direction, AnimatorDisablerBehaviour asks the setter on
 * the animator's node, which starts a countdown to the switch-off. `disableRoutine` links the two:
 * a new change cancels a countdown that is running.
 */
#include "ui/widgets/AnimatorParameterSetter.h"

#include "engine/world/World.h"

namespace Game {

const ComponentClass<AnimatorParameterSetter> parameterSetterClass("AnimatorParameterSetter");
const ComponentClass<AnimatorParameterSetterChildBinder> childBinderClass("AnimatorParameterSetterChildBinder");
const ComponentClass<AnimatorDisablerBehaviour> animatorDisablerClass("AnimatorDisablerBehaviour");

bool AnimationPropertyUtil::doesAnimatorHaveProperty(const Animator& animator, std::string_view name) {
    const auto all = animator.parameters();
    return std::ranges::find(all, name) != all.end();
}

// --- parameters, which are set with a delay

void AnimatorParameterBase::describe(Fields<AnimatorParameterBase>& f) {
    f.optional("animator", &AnimatorParameterBase::animator);
    f.optional("waitFrames", &AnimatorParameterBase::waitFrames);
    f.method("DisableAnimator", &AnimatorParameterBase::DisableAnimator);
}

void AnimatorParameterBase::setTrigger(ParameterId id) {
    later([id](Animator& animator) { animator.setTrigger(id); });
}
void AnimatorParameterBase::setBool(ParameterId id, bool value) {
    later([id, value](Animator& animator) { animator.setBool(id, value); });
}
// The name becomes an id right away, because the change runs frames later, when the text behind
// the string_view may be gone.
void AnimatorParameterBase::setInteger(std::string_view name, int value) {
    later([id = parameterId(name), value](Animator& animator) { animator.setInteger(id, value); });
}
void AnimatorParameterBase::setFloat(std::string_view name, float value) {
    later([id = parameterId(name), value](Animator& animator) { animator.setFloat(id, value); });
}

void AnimatorParameterBase::later(std::function<void(Animator&)> change) {
    if (node().isActiveInTree()) startRoutine(enableThenChange(std::move(change)));
}

// `change` is taken by value so that it lives in the coroutine across the waits; a reference would
// dangle. A change asked for in frame 10 enables the animator at the end of frame 10 and is made
// at the end of frame 11.
Routine AnimatorParameterBase::enableThenChange(std::function<void(Animator&)> change) {
    // Without this, a countdown could run out between the two waits and switch the animator off
    // before the change.
    stopRoutine(std::exchange(disableRoutine, 0));
    co_await endOfFrame();
    if (animator) animator->setEnabled(true);
    co_await endOfFrame();
    // Tested again, since the animator or the node's active state may have changed during the
    // waits.
    if (animator && node().isActiveInTree()) change(*animator);
}

// A second request restarts the countdown instead of adding another one.
void AnimatorParameterBase::DisableAnimator() {
    stopRoutine(std::exchange(disableRoutine, 0));
    if (node().isActiveInTree()) disableRoutine = startRoutine(disableAfterWait(waitFrames));
}

// Works on its own copy of the count, so a later change of `waitFrames` does not affect a
// countdown under way. With 0 or less it does not wait at all.
Routine AnimatorParameterBase::disableAfterWait(int frames) {
    for (; frames > 0; --frames) co_await nextFrame();
    if (animator && node().isActiveInTree()) animator->setEnabled(false);
}

// --- the setter

void AnimatorParameterSetter::describe(Fields<AnimatorParameterSetter>& f) {
    f.inherit<AnimatorParameterBase>();
    f.event("OnTriggerSet", &AnimatorParameterSetter::OnTriggerSet);
    f.event("OnBoolTrue", &AnimatorParameterSetter::OnBoolTrue);
    f.event("OnBoolFalse", &AnimatorParameterSetter::OnBoolFalse);
    f.optional("visibilityManager", &AnimatorParameterSetter::visibilityManager);
    f.optional("uiComponentDisabler", &AnimatorParameterSetter::uiComponentDisabler);
    f.optional("doNotDisableAnimator", &AnimatorParameterSetter::doNotDisableAnimator);
    f.optional("parameterToSet", &AnimatorParameterSetter::parameterToSet);
    // The cast picks the overload that takes a name, since SetTrigger also exists for ids.
    f.method("SetTrigger",
             static_cast<void (AnimatorParameterSetter::*)(const std::string&)>(&AnimatorParameterSetter::SetTrigger));
    f.method("SetBoolTrue", &AnimatorParameterSetter::SetBoolTrue);
    f.method("SetBoolFalse", &AnimatorParameterSetter::SetBoolFalse);
    f.method("ToggleBool", &AnimatorParameterSetter::ToggleBool);
    f.method("ChangeIntByValue", &AnimatorParameterSetter::ChangeIntByValue);
    f.method("SetFloatValue", &AnimatorParameterSetter::SetFloatValue);
    f.method("SetIntValue", &AnimatorParameterSetter::SetIntValue);
    f.method("SetParameterName", &AnimatorParameterSetter::SetParameterName);
    f.method("RequestDisableAnimator", &AnimatorParameterSetter::RequestDisableAnimator);
    f.method("OnDisableComponents", &AnimatorParameterSetter::OnDisableComponents);
    f.method("OnEnableComponents", &AnimatorParameterSetter::OnEnableComponents);
}

void AnimatorParameterSetter::created() {
    if (animator) animator->keepsState = true;  // needed because it is switched off and on all the time
}

void AnimatorParameterSetter::SetTrigger(const std::string& name) {
    setTrigger(name);
    OnTriggerSet(name);
}
// An id cannot be turned back into a name, so the listeners get its number as decimal text.
void AnimatorParameterSetter::SetTrigger(ParameterId id) {
    setTrigger(id);
    OnTriggerSet(std::to_string(std::uint32_t(id)));
}
// Of the ways to set a bool, those that come through here fire the events; the overload for ids
// and ToggleBool go straight to `setBool`.
void AnimatorParameterSetter::SetBool(const std::string& name, bool value) {
    setBool(name, value);
    (value ? OnBoolTrue : OnBoolFalse)(name);
}
void AnimatorParameterSetter::SetParameterName(const std::string& name) {
    if (!name.empty()) parameterToSet = name;
}

void AnimatorParameterSetter::Hookup() {
    animator = node().getOrAdd<Animator>();
    visibilityManager = world().find<VisibilityManager>();
}

// `doNotDisableAnimator` holds back this request only; a direct call of DisableAnimator does not
// look at it.
void AnimatorParameterSetter::RequestDisableAnimator() {
    if (!doNotDisableAnimator) DisableAnimator();
}
void AnimatorParameterSetter::OnDisableComponents() {
    if (!uiComponentDisabler) return;
    stopRoutine(componentDisablerRoutine);
    componentDisablerRoutine = startRoutine(uiComponentDisabler->disableComponents());
}
void AnimatorParameterSetter::OnEnableComponents() {
    if (!uiComponentDisabler) return;
    // The routine is stopped first, or its remaining steps could disable components after they
    // have been enabled.
    stopRoutine(std::exchange(componentDisablerRoutine, 0));
    uiComponentDisabler->enableComponents();
}

// --- its companions

void AnimatorParameterSetterChildBinder::created() {
    if (!animatorParameterSetter) return;
    // If no animator is found, the setter keeps the one it has.
    if (Animator* found = node().findBelow<Animator>(Inactive::Include)) animatorParameterSetter->SetAnimator(found);
}

void AnimatorDisablerBehaviour::stateEntered(Animator& animator) {
    if (auto* setter = animator.node().get<AnimatorParameterSetter>()) setter->RequestDisableAnimator();
}

}
