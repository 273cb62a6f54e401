/*
 * Fires lists of blueprint events after delays, by a count of clicks or by a state. The first
 * three components queue their calls in DelayedActionDispatcher with themselves as the key, and
 * cancel by that key when destroyed, because the queued calls hold this. BooleanEventMessenger
 * keeps its own tweens instead and kills them at a change of state. Queued calls find their entry
 * by index, so the lists must not shrink while calls are waiting.
 */
#include "ui/repertoire/EventMessengers.h"

#include "ui/widgets/messengers/DelayedActionDispatcher.h"

namespace Game {

const ComponentClass<EventMessenger> eventMessengerClass("EventMessenger");
const ComponentClass<EnableDisableMessenger> enableDisableMessengerClass("EnableDisableMessenger");
const ComponentClass<CascadeEventMessenger> cascadeMessengerClass("CascadeEventMessenger");
const ComponentClass<ClicksRequiredEventMessenger> clicksMessengerClass("ClicksRequiredEventMessenger");
const ComponentClass<BooleanEventMessenger> booleanMessengerClass("BooleanEventMessenger");

void EventMessenger::Messages::describe(Fields<Messages>& f) {
    f("groupName", &Messages::groupName);
    f("delayTime", &Messages::delayTime);
    f.event("sendOnEnable", &Messages::sendOnEnable);
}
// All delays count from this call, not from one group to the next: delays of 1 and 3 fire 1 and 3
// seconds after it. Calls that still wait from before are not cancelled.
void EventMessenger::SendMessages() {
    for (std::size_t i = 0; i < events.size(); ++i)
        DelayedActionDispatcher::start(
            this, [this, i] { events[i].sendOnEnable(); }, events[i].delayTime);
}
void EventMessenger::destroyed() { DelayedActionDispatcher::cancel(this); }

// --- with its node

void EnableDisableMessenger::EnableEventGroup::describe(Fields<EnableEventGroup>& f) {
    f("groupName", &EnableEventGroup::groupName);
    f("delayTime", &EnableEventGroup::delayTime);
    f.event("sendOnEnable", &EnableEventGroup::sendOnEnable);
}
void EnableDisableMessenger::describe(Fields<EnableDisableMessenger>& f) {
    f("enableMessages", &EnableDisableMessenger::enableMessages);
    f("disableMessages", &EnableDisableMessenger::disableMessages);
    f.method("FireEnableMessages", &EnableDisableMessenger::FireEnableMessages);
    f.method("FireDisableMessages", &EnableDisableMessenger::FireDisableMessages);
}
void EnableDisableMessenger::FireEnableMessages() {
    for (std::size_t i = 0; i < enableMessages.size(); ++i)
        DelayedActionDispatcher::start(
            this, [this, i] { enableMessages[i].sendOnEnable(); }, enableMessages[i].delayTime);
}
void EnableDisableMessenger::FireDisableMessages() {
    // Drops enable messages that are still waiting, so that none of them fires after the disable
    // messages.
    DelayedActionDispatcher::cancel(this);
    for (std::size_t i = 0; i < disableMessages.size(); ++i)
        DelayedActionDispatcher::start(
            this, [this, i] { disableMessages[i].sendOnDisable(); }, 0);
}
void EnableDisableMessenger::disabled() {
    // Comes before the events, so nothing queued follows them. Messages that FireDisableMessages
    // has queued and that still wait are dropped as well, and the loop fires those events
    // directly.
    DelayedActionDispatcher::cancel(this);
    for (auto& group : disableMessages) group.sendOnDisable();
}
void EnableDisableMessenger::destroyed() { DelayedActionDispatcher::cancel(this); }

// --- one after the other

void CascadeEventMessenger::describe(Fields<CascadeEventMessenger>& f) {
    f("initialDelay", &CascadeEventMessenger::initialDelay);
    f("delayIncrement", &CascadeEventMessenger::delayIncrement);
    f("elements", &CascadeEventMessenger::elements);
    f("disableEvent", &CascadeEventMessenger::disableEvent);
    f.method("SendEvents", &CascadeEventMessenger::SendEvents);
    f.method("DisableWithoutNotification", &CascadeEventMessenger::DisableWithoutNotification);
}
void CascadeEventMessenger::enabled() {
    if (initialDelay > 0)
        DelayedActionDispatcher::start(
            this, [this] { SendEvents(); }, initialDelay);
    else
        SendEvents();
}
// Gives each active element the next place in time. With an increment of 0.2 and the second of
// three elements inactive, the first fires after 0.2 s and the third after 0.4 s. An initialDelay
// is added in front of that. Whether a guide object is active is asked here, not when its event
// fires.
void CascadeEventMessenger::SendEvents() {
    float delay = delayIncrement;
    for (std::size_t i = 0; i < elements.size(); ++i) {
        if (!elements[i].guideObject || !elements[i].guideObject->isActive()) continue;
        DelayedActionDispatcher::start(
            this, [this, i] { elements[i].onGuideObjectActive(); }, delay);
        delay += delayIncrement;
    }
}
void CascadeEventMessenger::DisableWithoutNotification() {
    // Has to be set before the component is switched off, as disabled() reads it there and clears
    // it again.
    disableWithoutNotification = true;
    setEnabled(false);
}
void CascadeEventMessenger::disabled() {
    DelayedActionDispatcher::cancel(this);
    if (!std::exchange(disableWithoutNotification, false)) disableEvent.onDisable();
}
void CascadeEventMessenger::destroyed() { DelayedActionDispatcher::cancel(this); }

// --- after a number of clicks

void ClicksRequiredEventMessenger::describe(Fields<ClicksRequiredEventMessenger>& f) {
    f("clicksRequired", &ClicksRequiredEventMessenger::clicksRequired);
    f("autoReset", &ClicksRequiredEventMessenger::autoReset);
    f.event("onFirstClick", &ClicksRequiredEventMessenger::onFirstClick);
    f.event("onSubsequentClick", &ClicksRequiredEventMessenger::onSubsequentClick);
    f.event("onRequiredClicks", &ClicksRequiredEventMessenger::onRequiredClicks);
    f.method("OnClick", &ClicksRequiredEventMessenger::OnClick);
    f.method("Reset", &ClicksRequiredEventMessenger::Reset);
    f.method("SetRequiredClicks", &ClicksRequiredEventMessenger::SetRequiredClicks);
}
// With 3 clicks required, the first fires onFirstClick, the second onSubsequentClick and the third
// onRequiredClicks. Further clicks do nothing, or start again at the first with autoReset. When 1
// is required, that click fires only onRequiredClicks.
void ClicksRequiredEventMessenger::OnClick() {
    if (clicksReceived >= clicksRequired && !autoReset) return;
    const bool isFirst = clicksReceived == 0;
    if (++clicksReceived != clicksRequired) return (isFirst ? onFirstClick : onSubsequentClick)();
    onRequiredClicks();
    if (autoReset) clicksReceived = 0;
}

// --- on and off

void BooleanEventMessenger::describe(Fields<BooleanEventMessenger>& f) {
    f("isTrue", &BooleanEventMessenger::isTrue);
    f("allowRefresh", &BooleanEventMessenger::allowRefresh);
    f("trueEvents", &BooleanEventMessenger::trueEvents);
    f("falseEvents", &BooleanEventMessenger::falseEvents);
    f.optional("childMessengers", &BooleanEventMessenger::childMessengers);
    f.method("InvokeEvents", &BooleanEventMessenger::InvokeEvents);
    f.method("InvokeTrueEvents", &BooleanEventMessenger::InvokeTrueEvents);
    f.method("InvokeFalseEvents", &BooleanEventMessenger::InvokeFalseEvents);
    f.method("Cleanup", &BooleanEventMessenger::Cleanup);
}
void BooleanEventMessenger::InvokeEvents(bool state) {
    // Returns before the children are reached, so they do not hear of a repeated state either. As
    // isTrue starts as false, a first call with false does nothing unless the blueprint says
    // otherwise.
    if (state == isTrue && !allowRefresh) return;
    Cleanup();
    // Stored before any event fires, so a listener that reads isTrue finds the new state.
    isTrue = state;
    // Refers to a member list, so the delayed calls can use it after this method has returned, as
    // long as the component lives.
    auto& groups = state ? trueEvents : falseEvents;
    for (std::size_t i = 0; i < groups.size(); ++i) {
        if (groups[i].delayTime == 0)
            groups[i].onInvoke();
        else
            delayTweens.push_back(
                callLater(this, Seconds(groups[i].delayTime), [&groups, i] { groups[i].onInvoke(); }).onRealTime());
    }
    // The children follow after the events without delay, but do not wait for the delayed ones.
    // Each child applies its own isTrue and allowRefresh.
    for (auto& child : childMessengers)
        if (child) child->InvokeEvents(state);
}
void BooleanEventMessenger::Cleanup() {
    // The member list is emptied first and the loop runs over the old tweens. Those of the child
    // messengers are not touched.
    for (Tween& each : std::exchange(delayTweens, {})) each.kill();
}

}
