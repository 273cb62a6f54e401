/*
 * Links an animator's states and parameters to the rest of a blueprint. When a state is entered,
 * StateEnteredReporterBehaviour looks for a reporter on the animator's node. The reporter follows
 * its redirections and hands the state's name to the messengers on the direct children of the last
 * one, which schedule their events with DelayedActionDispatcher. Each messenger is itself the key
 * for its events, so a new batch or its destruction cancels what still waits. Other components set
 * layer weights or parameters, and those that poll act only on a change.
 */
#include "ui/repertoire/AnimatorStates.h"

#include "engine/random/Random.h"
#include "engine/world/World.h"
#include "ui/widgets/messengers/DelayedActionDispatcher.h"

namespace Game {

const ComponentClass<DisableAnimatorBehaviour> disableAnimatorClass("DisableAnimatorBehaviour");
const ComponentClass<AnimatorLayerWeightSetter> layerWeightSetterClass("AnimatorLayerWeightSetter");
const ComponentClass<AnimatorLayerWeightToggle> layerWeightToggleClass("AnimatorLayerWeightToggle");
const ComponentClass<StateEnteredMessenger> stateEnteredMessengerClass("StateEnteredMessenger");
const ComponentClass<StateEnteredReporter> stateEnteredReporterClass("StateEnteredReporter");
const ComponentClass<StateEnteredReporterBehaviour> stateEnteredReporterBehaviourClass("StateEnteredReporterBehaviour");
const ComponentClass<OnStateEnteredIntRandomizer> intRandomizerClass("OnStateEnteredIntRandomizer");
const ComponentClass<OscillateAnimatorFloat> oscillateFloatClass("OscillateAnimatorFloat");

void AnimatorLayerWeightSetter::describe(Fields<AnimatorLayerWeightSetter>& f) {
    f.inherit<AnimatorParameterBase>();
    f("setLayerNamed", &AnimatorLayerWeightSetter::setLayerNamed);
    f("watchIntNamed", &AnimatorLayerWeightSetter::watchIntNamed);
    f("setWeightWhenIntIs", &AnimatorLayerWeightSetter::setWeightWhenIntIs);
}
// The layer has full weight at the one matching value and none at others: with setWeightWhenIntIs
// 2, a change from 2 to 3 sets 0.
void AnimatorLayerWeightSetter::SetLayerWeight() {
    if (animator) animator->setLayerWeight(setLayerNamed, getInteger(watchIntNamed) == setWeightWhenIntIs ? 1 : 0);
}
void AnimatorLayerWeightSetter::started() {
    // Remembered here so that the first update() does not take the starting value for a change.
    lastIntValue = getInteger(watchIntNamed);
    SetLayerWeight();
}
void AnimatorLayerWeightSetter::update() {
    // Only the integer is watched. A new setWeightWhenIntIs or setLayerNamed waits for its next
    // change, unless SetLayerWeight() is called.
    if (const int now = getInteger(watchIntNamed); std::exchange(lastIntValue, now) != now) SetLayerWeight();
}

// Gets 1 when the component is enabled and 0 when it is disabled, so a weight that a layer had
// before is not restored.
void AnimatorLayerWeightToggle::setWeights(float weight) {
    if (!animator) return;
    for (auto& layer : layerNames) animator->setLayerWeight(layer, weight);
}

void StateEnteredMessenger::MessageGroup::describe(Fields<MessageGroup>& f) {
    f("GroupName", &MessageGroup::GroupName);
    f("DelayTime", &MessageGroup::DelayTime);
    f.event("Messages", &MessageGroup::Messages);
}
void StateEnteredMessenger::describe(Fields<StateEnteredMessenger>& f) {
    f("activeStates", &StateEnteredMessenger::activeStates);
    f("stateEnteredMessages", &StateEnteredMessenger::stateEnteredMessages);
    f("stateExitedMessages", &StateEnteredMessenger::stateExitedMessages);
    f.method("StateChanged", &StateEnteredMessenger::StateChanged);
    f.method("ForceEnterState", &StateEnteredMessenger::ForceEnterState);
    f.method("SendStateEnteredMessages", &StateEnteredMessenger::SendStateEnteredMessages);
    f.method("SendStateExitedMessages", &StateEnteredMessenger::SendStateExitedMessages);
}
// Drops a repeat of the last state, so that its waiting events are not cancelled and scheduled
// anew. ForceEnterState() goes round this check and leaves lastState as it was.
void StateEnteredMessenger::StateChanged(const std::string& newState) {
    if (newState == lastState) return;
    lastState = newState;
    CheckStateNames(newState);
}
// A name outside activeStates sends the exit messages even if the state before was outside too:
// with activeStates won, both idle and then lost send them. With an empty list nothing is sent,
// and waiting events stay.
void StateEnteredMessenger::CheckStateNames(const std::string& newState) {
    if (activeStates.empty()) return;
    const bool isEntered = std::ranges::find(activeStates, newState) != activeStates.end();
    send(isEntered ? stateEnteredMessages : stateExitedMessages);
}
void StateEnteredMessenger::send(std::vector<MessageGroup>& groups) {
    // Has to come before the loop, since the new events are started under the same key and would
    // be cancelled with the old ones.
    DelayedActionDispatcher::cancel(this);
    // A waiting action refers to the group in the list, so the list must not be resized or
    // replaced until the events have fired or been cancelled.
    for (MessageGroup& group : groups)
        DelayedActionDispatcher::start(
            this, [&group] { group.Messages(); }, group.DelayTime);
}
// Waiting actions refer to groups that die with this component.
void StateEnteredMessenger::destroyed() { DelayedActionDispatcher::cancel(this); }

void StateEnteredReporter::describe(Fields<StateEnteredReporter>& f) {
    f("currentState", &StateEnteredReporter::currentState);
    f.optional("reportInsteadTo", &StateEnteredReporter::reportInsteadTo);
    f.method("StateChanged", &StateEnteredReporter::StateChanged);
}
// Each reporter on the way records the state, but only the children of the last one hear of it. If
// A redirects to B, messengers under A get nothing.
void StateEnteredReporter::StateChanged(const std::string& newState) {
    constexpr int longestChain = 16;  // so that a chain that leads back to itself ends
    StateEnteredReporter* last = this;
    last->currentState = newState;
    for (int i = 0; i < longestChain && last->reportInsteadTo; ++i)
        last = &*last->reportInsteadTo, last->currentState = newState;
    const auto below = last->node().children();
    // Walks a copy, so that the loop does not depend on the node's own list if a messenger changes
    // the children meanwhile.
    for (Node* child : std::vector(below.begin(), below.end()))
        if (auto* messenger = child->get<StateEnteredMessenger>()) messenger->StateChanged(newState);
}

void StateEnteredReporterBehaviour::describe(Fields<StateEnteredReporterBehaviour>& f) {
    f.inherit<AnimatorBehaviour>();
    f("stateName", &StateEnteredReporterBehaviour::stateName);
}
// The reporter has to be on the animator's own node; without one, nothing is reported.
void StateEnteredReporterBehaviour::stateEntered(Animator& animator) {
    if (auto* reporter = animator.node().get<StateEnteredReporter>())
        reporter->StateChanged(stateName.empty() ? state : stateName);
}

void OnStateEnteredIntRandomizer::describe(Fields<OnStateEnteredIntRandomizer>& f) {
    f.inherit<AnimatorBehaviour>();
    f("minValue", &OnStateEnteredIntRandomizer::minValue);
    f("maxValue", &OnStateEnteredIntRandomizer::maxValue);
    f("intName", &OnStateEnteredIntRandomizer::intName);
}
void OnStateEnteredIntRandomizer::stateEntered(Animator& animator) {
    // The previous value is left out only if it lies in the range and the range has another to
    // offer. With minValue equal to maxValue the same number has to come again.
    const bool leavesOneOut = previousValue >= minValue && previousValue <= maxValue && minValue < maxValue;
    // The upper bound is exclusive. For 1 to 3 after a 2, this draws 1 or 2, and the step below
    // moves the 2 up to 3, so each remaining number has one draw.
    int value = world().part<Random>().between(minValue, maxValue + (leavesOneOut ? 0 : 1));
    if (leavesOneOut && value >= previousValue) ++value;
    previousValue = value;
    animator.setInteger(parameterId(intName), value);
}

void OscillateAnimatorFloat::describe(Fields<OscillateAnimatorFloat>& f) {
    f.inherit<AnimatorParameterBase>();
    f("oscillate", &OscillateAnimatorFloat::oscillate);
    f("minValue", &OscillateAnimatorFloat::minValue);
    f("maxValue", &OscillateAnimatorFloat::maxValue);
    f("seconds", &OscillateAnimatorFloat::seconds);
    f("floatName", &OscillateAnimatorFloat::floatName);
}
void OscillateAnimatorFloat::update() {
    // The exchange comes first so that switching off is remembered too; otherwise the next
    // switching on would go unseen.
    if (std::exchange(lastOscillate, oscillate) == oscillate || !oscillate) return;
    const float wave = std::sin(float(world().time.game) * 3.3333f * seconds);
    // Maps the wave from -1 to 1 onto the range: with 2 and 6, a wave of 0 gives 4 and a wave of 1
    // gives 6.
    setFloat(floatName, minValue + (maxValue - minValue) * (1 + wave) / 2);
}

}
