/*
 * Switches groups of targets between numbered states and restyles a progress bar by comparison
 * result. The three managers follow one path: record the new index, mark the active state, fire
 * that state's event, then apply the state to nodes, graphics or messengers. Listeners of the
 * event thus run while the targets still have their earlier look. A request for the current state
 * is normally dropped, and the remembered index decides this. The progress bar has no such
 * requests; it watches its own `State` field in each update.
 */
#include "ui/repertoire/StateManagers.h"

#include "core/Log.h"
#include "engine/interface/Label.h"
#include "engine/random/Random.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<SceneNodeStateManager> sceneNodeStateManagerClass("SceneNodeStateManager");
const ComponentClass<ColorStateManager> colorStateManagerClass("ColorStateManager");
const ComponentClass<BooleanEventStateManager> booleanStateManagerClass("BooleanEventStateManager");
const ComponentClass<ComparisonProgressBar> comparisonBarClass("ComparisonProgressBar");

template <class T>
bool contains(const std::vector<Ref<T>>& list, const Ref<T>& wanted) {
    return std::ranges::find(list, wanted) != list.end();
}
}

int StateSteps::other(int active, std::size_t count) {
    // With fewer than two states there is nothing to choose between, so the answer is 0, even for
    // an empty list.
    if (count < 2) return 0;
    const int step = World::current().part<Random>().between(1, int(count));
    // A negative `active` means that no state is current, and the step alone picks the index.
    // Otherwise the step is counted onwards and wraps at the end: from 2 of 4 states, a step of 3
    // gives 5 % 4 = 1.
    return active < 0 ? step - 1 : (active + step) % int(count);
}

// --- nodes

void SceneNodeStateManager::State::describe(Fields<State>& f) {
    f("stateName", &State::stateName);
    f("allowRefresh", &State::allowRefresh);
    f.optional("enableObjects", &State::enableObjects);
    f.event("onStateActive", &State::onStateActive);
}
void SceneNodeStateManager::describe(Fields<SceneNodeStateManager>& f) {
    f.optional("states", &SceneNodeStateManager::states);
    f.optional("objectsInAllStates", &SceneNodeStateManager::objectsInAllStates);
    f.optional("allSceneNodes", &SceneNodeStateManager::allSceneNodes);
    f.method("GoToState", &SceneNodeStateManager::GoToState);
    f.method("GoToNextState", &SceneNodeStateManager::GoToNextState);
    f.method("GoToPreviousState", &SceneNodeStateManager::GoToPreviousState);
    f.method("GoToRandomState", &SceneNodeStateManager::GoToRandomState);
}

// Without a configured list, the direct children at this moment become the managed nodes. Children
// added later are not picked up.
void SceneNodeStateManager::created() {
    if (allSceneNodes.empty())
        for (Node* child : node().children()) allSceneNodes.emplace_back(child);
}

// A negative index switches all managed nodes off, including those of `objectsInAllStates`. An
// index beyond the list matches no state and leaves just the nodes of `objectsInAllStates` on.
void SceneNodeStateManager::GoToState(int requestedIndex) {
    // `allowRefresh` was stored when the current state was entered, so it tells whether that state
    // may be entered again.
    if (requestedIndex == previousIndex && !allowRefresh) return;
    // Both are set before the event fires, so a listener that asks for the same state again is
    // judged by the new index.
    activeState = previousIndex = requestedIndex;
    const bool isKnown = requestedIndex >= 0 && requestedIndex < int(states.size());
    allowRefresh = isKnown && states[std::size_t(requestedIndex)].allowRefresh;
    for (int i = 0; i < int(states.size()); ++i) {
        states[std::size_t(i)].active = i == requestedIndex;
        if (i == requestedIndex) states[std::size_t(i)].onStateActive();
    }
    // Goes through a copy, because switching a node can run code that changes `allSceneNodes` and
    // would invalidate the iteration.
    for (auto& each : std::vector(allSceneNodes))
        if (each)
            each->setActive(requestedIndex >= 0 &&
                            (contains(objectsInAllStates, each) ||
                             (isKnown && contains(states[std::size_t(requestedIndex)].enableObjects, each))));
}

// --- colours

void ColorStateManager::Item::describe(Fields<Item>& f) {
    f.optional("graphic", &Item::graphic);
    f("color", &Item::color);
    f("tweenDelay", &Item::tweenDelay);
    f("tweenDuration", &Item::tweenDuration);
    f("isGreyed", &Item::isGreyed);
}
void ColorStateManager::State::describe(Fields<State>& f) {
    f("stateName", &State::stateName);
    f("graphics", &State::graphics);
    f.event("onStateEnter", &State::onStateEnter);
}
void ColorStateManager::describe(Fields<ColorStateManager>& f) {
    f("activeState", &ColorStateManager::activeState);
    f.optional("states", &ColorStateManager::states);
    f.method("SnapToState", &ColorStateManager::SnapToState);
    f.method("TweenToState", &ColorStateManager::TweenToState);
    f.method("SnapToNextState", &ColorStateManager::SnapToNextState);
    f.method("TweenToNextState", &ColorStateManager::TweenToNextState);
    f.method("SnapToPreviousState", &ColorStateManager::SnapToPreviousState);
    f.method("TweenToPreviousState", &ColorStateManager::TweenToPreviousState);
    f.method("TweenToRandomState", &ColorStateManager::TweenToRandomState);
    f.method("KillTweens", &ColorStateManager::KillTweens);
}

void ColorStateManager::enabled() {
    // Forgets the last index, since `goTo` would otherwise drop the request for the same state and
    // leave the colours as they are.
    previousIndex = -1;
    goTo(activeState, How::AtOnce);
}
void ColorStateManager::KillTweens() {
    // The list is emptied before the first tween is killed, so no dead tweens stay in it.
    for (Tween& each : std::exchange(tweenList, {})) each.kill();
}

void ColorStateManager::goTo(int index, How how) {
    if (index < 0 || index == previousIndex) return;
    // Has to come before new tweens start, or an old one would go on writing to the same graphic.
    // New tweens begin at the colour the graphic has at that moment.
    KillTweens();
    activeState = previousIndex = index;
    for (int i = 0; i < int(states.size()); ++i) {
        State& state = states[std::size_t(i)];
        state.active = i == index;
        if (i != index) continue;
        state.onStateEnter();
        for (const Item& item : state.graphics) {
            if (!item.graphic) continue;
            Graphic& graphic = *item.graphic;
            // Kept by the tween beyond this pass of the loop. It refers to the graphic itself and
            // not to `item`.
            auto paint = [&graphic](const Color& color) {
                if (auto* label = dynamic_cast<Label*>(&graphic))
                    label->setColor(color);
                else
                    graphic.setColor(color);
            };
            // Greying takes effect at once, even when the colour is tweened or delayed.
            graphic.setGreyed(item.isGreyed);
            // Without a duration the colour is set right away and `tweenDelay` has no effect.
            if (how == How::AtOnce || item.tweenDuration <= 0)
                paint(item.color);
            else
                tweenList.push_back(tween(&graphic, graphic.color(), item.color, Seconds(item.tweenDuration), paint)
                                        .delay(Seconds(item.tweenDelay)));
        }
    }
}

// --- messengers

void BooleanEventStateManager::State::describe(Fields<State>& f) {
    f("stateName", &State::stateName);
    f("allowRefresh", &State::allowRefresh);
    f.optional("BooleanEventMessengers", &State::BooleanEventMessengers);
    f.event("onStateActive", &State::onStateActive);
}
void BooleanEventStateManager::describe(Fields<BooleanEventStateManager>& f) {
    f.optional("states", &BooleanEventStateManager::states);
    f.optional("messengersInAllStates", &BooleanEventStateManager::messengersInAllStates);
    f.optional("allMessengers", &BooleanEventStateManager::allMessengers);
    f.method("GoToState", &BooleanEventStateManager::GoToState);
    f.method("GoToNextState", &BooleanEventStateManager::GoToNextState);
    f.method("GoToPreviousState", &BooleanEventStateManager::GoToPreviousState);
    f.method("GoToActiveState", &BooleanEventStateManager::GoToActiveState);
}

// Without a configured list, gathers the messengers of all states and the common ones. Duplicates
// are left out, so a messenger shared by several states is told once per switch.
void BooleanEventStateManager::created() {
    if (!allMessengers.empty()) return;
    auto add = [this](const std::vector<Ref<BooleanEventMessenger>>& more) {
        for (auto& each : more)
            if (!contains(allMessengers, each)) allMessengers.push_back(each);
    };
    for (const State& state : states) add(state.BooleanEventMessengers);
    add(messengersInAllStates);
}

void BooleanEventStateManager::enabled() {
    if (activeState >= 0) GoToState(activeState);
}

// An index beyond the list is logged and changes nothing. A negative one leaves the current state:
// no state is marked active, no state event fires, and all messengers are told false, the common
// ones too.
void BooleanEventStateManager::GoToState(int requestedStateIndex) {
    if (requestedStateIndex >= int(states.size())) return LOG_ERROR(node().path() + " has no such state");
    if (activeState < 0 && requestedStateIndex < 0) return;
    // Points into `states`, so that list has to keep its size until the messengers have been told.
    State* state = requestedStateIndex < 0 ? nullptr : &states[std::size_t(requestedStateIndex)];
    if (state && requestedStateIndex == activeState && !state->allowRefresh) return;
    activeState = requestedStateIndex;
    for (State& each : states) each.active = &each == state;
    if (state) state->onStateActive();
    // Messengers outside the new state are called as well, with false. The copy keeps the loop
    // valid if one of them changes `allMessengers`.
    for (auto& messenger : std::vector(allMessengers))
        if (messenger)
            messenger->InvokeEvents(state && (contains(state->BooleanEventMessengers, messenger) ||
                                              contains(messengersInAllStates, messenger)));
}

void BooleanEventStateManager::GoToActiveState() {
    const int now = activeState;
    if (now < 0) return;
    // Steps the index aside so that `GoToState` doesn't take the request for a repeat, and the
    // state runs again even without `allowRefresh`. For state 0 the index becomes -1, which still
    // passes because the requested index isn't negative.
    activeState = now - 1;
    GoToState(now);
}

// --- better or worse

void ComparisonProgressBar::describe(Fields<ComparisonProgressBar>& f) {
    f.optional("TargetFillImage", &ComparisonProgressBar::TargetFillImage);
    f("State", &ComparisonProgressBar::State);
    f("NormalFill", &ComparisonProgressBar::NormalFill);
    f("BetterFill", &ComparisonProgressBar::BetterFill);
    f("WorseFill", &ComparisonProgressBar::WorseFill);
    f("NormalColor", &ComparisonProgressBar::NormalColor);
    f("BetterColor", &ComparisonProgressBar::BetterColor);
    f("WorseColor", &ComparisonProgressBar::WorseColor);
}
void ComparisonProgressBar::update() {
    // Stores the new state while comparing with the old one, so each change restyles the bar once.
    if (std::exchange(lastState, State) != State) SwitchState();
}
void ComparisonProgressBar::SwitchState() {
    if (!TargetFillImage) return;
    // Both arrays are indexed by the number of `State`, so their order has to stay that of its
    // values: normal, better, worse.
    const PictureName* fills[] = {&NormalFill, &BetterFill, &WorseFill};
    const Color colors[] = {NormalColor, BetterColor, WorseColor};
    // A named picture takes precedence and leaves the colour untouched; the colour is used only
    // when the state has no picture name.
    if (const PictureName& fill = *fills[int(State)]; !fill.path.empty())
        TargetFillImage->setSpriteName(fill);
    else
        TargetFillImage->setColor(colors[int(State)]);
}

}
