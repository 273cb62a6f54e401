#include "engine/blueprint/States.h"

namespace engine {

static const ComponentClass<States> statesClass("States");

static constexpr std::string_view onTablet = "tablet";

bool States::has(std::string_view name) const { return std::ranges::find(states, name, &State::name) != states.end(); }

void States::apply(State& state) {
    for (Change& change : state.changes) {
        if (!change.target) continue;
        change.original = blueprint::Value(change.path.type());
        getAt(change.object, change.path, change.original.place.get());
        if (change.text) {
            auto& texts = World::current().part<TextSource>().find;
            auto text = texts ? texts(change.text->file, change.text->key) : std::nullopt;
            *static_cast<std::string*>(change.value.place.get()) = text.value_or(change.text->file + "." + change.text->key);
        }
        setAt(change.object, change.path, change.value.place.get());
    }
}

void States::takeBack(State& state) {
    for (auto change = state.changes.rbegin(); change != state.changes.rend(); ++change)
        if (change->target && change->original) setAt(change->object, change->path, change->original.place.get());
}

bool States::enter(std::string_view name) {
    if (!name.empty() && (name == onTablet || !has(name))) return false;
    if (name == now) return true;
    for (State& state : states)
        if (state.name == now) takeBack(state);
    now = name;
    for (State& state : states)
        if (state.name == now) apply(state);
    return true;
}

void States::created() {
    if (!has(onTablet)) return;
    world().part<ScreenShape>().changed.subscribe(this, [this] { followShape(); });
    followShape();
}

void States::followShape() {
    bool isWideNow = world().part<ScreenShape>().isTablet;
    if (std::exchange(isWide, isWideNow) == isWideNow) return;
    for (State& state : states)
        if (state.name == onTablet) isWideNow ? apply(state) : takeBack(state);
}

bool setState(const Node& node, std::string_view name) {
    auto* states = node.get<States>();
    return states && states->enter(name);
}

}
