/*
 * Moves the fields of a built element between what the file says and what a named state says.
 * turnTo() only collects goals in `steps`; finish() writes them at once, while moveTo() lets a
 * tween bring them there. Each change keeps in `original` the value that lay beneath it, and
 * undoing goes backwards through the changes. The changes for wide screens use the same records,
 * but follow the screen's shape and not the state entered.
 */
#include "engine/blueprint/States.h"

#include <ranges>

namespace engine {

static const ComponentClass<States> statesClass("States");

// enter() and moveTo() turn this name down; followShape() puts its changes on and takes them off.
static constexpr std::string_view onTablet = "tablet";

using blueprint::BuiltField, blueprint::Value;

// Mixes two values of a type. False for a type that has nothing between two values.
static bool mixInto(const Type& type, void* out, const void* from, const void* to, float t) {
    // The argument only picks T. From 10 to 20 at 0.25 gives 10 + 10 * 0.25 = 12.5.
    auto mixed = [&]<class T>(T) {
        const T &a = *static_cast<const T*>(from), &b = *static_cast<const T*>(to);
        *static_cast<T*>(out) = a + (b - a) * T(t);
        return true;
    };
    if (type.kind == Type::Kind::Real) return type.size == sizeof(float) ? mixed(0.0f) : mixed(0.0);
    if (type.kind != Type::Kind::Record) return false;
    auto& fields = static_cast<const RecordType&>(type).get().fields;
    // all_of stops at the first field that can't be mixed, so `out` may be half written when this
    // is false; callers then leave it unused.
    return !fields.empty() && std::ranges::all_of(fields, [&](const Field& field) {
        return !field.isProperty() && mixInto(field.type(), field.in(out), field.in(from), field.in(to), t);
    });
}
static bool mixInto(Value& out, const Value& from, const Value& to, float t) {
    return mixInto(*out.type, out.place.get(), from.place.get(), to.place.get(), t);
}

static bool isField(const blueprint::Path& path, std::string_view name) {
    return path.steps.size() == 1 && path.steps[0].field == blueprint::nodeRecord().get().field(name);
}

// What it comes to with this share of the state.
Value States::Change::wanted(float share) const {
    // Looked up at each call, so that the text is in the language of the moment. The field has to
    // be a std::string.
    if (text) *static_cast<std::string*>(value.place.get()) = World::current().part<TextSource>().textOf(*text);
    if (share == 1) return value;
    Value part(*value.type);
    if (mixInto(part, original, value, share)) return part;
    // What can't be mixed is all there as soon as the share is above 0: a text shows in full at
    // 0.1.
    return share > 0 ? value : original;
}

bool States::has(std::string_view name) const { return std::ranges::find(states, name, &State::name) != states.end(); }

// The pointers lead into `states` and hold only while its vectors don't change.
std::vector<States::Change*> States::changesOf(std::string_view name) {
    std::vector<Change*> found;
    for (State& state : states)
        if (state.name == name)
            for (Change& change : state.changes) found.push_back(&change);
    return found;
}

// Collects what has to change: back to the file what the old state said, then what the new one says.
void States::turnTo(std::string_view name) {
    // A field still on its way keeps its step, whose `to` is the goal and not the value halfway.
    auto stepAt = [this](const BuiltField& spot) -> Step& {
        for (Step& step : steps)
            if (step.spot.is(spot)) return step;
        return steps.emplace_back(Step{spot, spot.read(), {}, {}});
    };
    // Backwards, as two changes may set one field: from 1 to 2, then to 3, they hold originals 1
    // and 2, and the last one undone must give 1.
    for (Change* change : changesOf(now) | std::views::reverse) stepAt(change->spot).to = change->original;
    now = name;
    for (Change* change : changesOf(now)) {
        Step& step = stepAt(change->spot);
        // Taken from the goal, not from the object: if a move from 0 to 100 is broken off at 40,
        // the next state still notes 0 as the file's value.
        change->original = step.to;
        step.to = change->wanted(share);
    }
}

void States::finish() {
    passage.kill();
    // The list is taken out first, so `steps` is already empty while the writes run.
    for (Step& step : std::exchange(steps, {})) step.spot.write(step.to);
}

bool States::enter(std::string_view name) {
    if (!name.empty() && (name == onTablet || !has(name))) return false;
    if (name != now) turnTo(name);
    // Also when the state is the present one: a move under way then jumps to its end.
    finish();
    return true;
}

Tween States::moveTo(std::string_view name, Seconds duration, Ease ease) {
    if (duration <= Seconds(0) || name == onTablet || (!name.empty() && !has(name))) return enter(name), Tween();
    if (name == now) return passage;
    passage.kill();
    turnTo(name);
    std::erase_if(steps, [](Step& step) {
        // The present value, so a move that breaks off another starts where that one had got to.
        step.from = step.spot.read(), step.between = Value(*step.to.type);
        if (isField(step.spot.path, "rotation")) {
            auto& from = *static_cast<Vec3*>(step.from.place.get());
            // From 350 to 10: -340 / 360 rounds to -1, so the start becomes -10 and the way is 20
            // degrees, not 340.
            from += 360.0f * glm::round((*static_cast<const Vec3*>(step.to.place.get()) - from) /
                                        360.0f);  // the short way round
        }
        bool isSwitchedOff = isField(step.spot.path, "active") && !*static_cast<const bool*>(step.to.place.get());
        // Mixing at 0 is only a test whether the type can be mixed. A switch-off stays in the
        // list; show() passes over it, and the last call writes it.
        if (isSwitchedOff || mixInto(step.between, step.from, step.to, 0)) return false;
        step.spot.write(step.to);
        return true;
    });
    // The tween runs linearly and the ease is applied in show(), so `time` reaches 1 only at the
    // end, whatever the ease does before.
    passage = startTween(this, duration, nullptr, [this, ease](float time) {
                  if (time < 1)
                      show(eased(ease, time));
                  else
                      for (Step& step : std::exchange(steps, {})) step.spot.write(step.to);
              }).ease(Ease::linear);
    return passage;
}

void States::show(float progress) {
    for (Step& step : steps)
        if (mixInto(step.between, step.from, step.to, progress)) step.spot.write(step.between);
}

void States::setWeight(float weight) {
    if (std::exchange(share, weight) == weight) return;
    // Ends a running move at goals worked out with the old share; the loop then writes them anew
    // with the new one.
    finish();
    for (Change* change : changesOf(now)) change->spot.write(change->wanted(share));
}

std::vector<States::Change*> States::textsShown() {
    auto shown = changesOf(now);
    if (isWide) std::ranges::copy(changesOf(onTablet), std::back_inserter(shown));
    std::erase_if(shown, [](Change* change) { return !change->text; });
    return shown;
}

void States::takeBackTexts() {
    auto shown = textsShown();
    // A move left running could write a text in the old language later on.
    if (!shown.empty()) finish();
    for (Change* change : shown | std::views::reverse) change->spot.write(change->original);
}

void States::writeTexts() {
    // Needs takeBackTexts() before it, or the state's old text would be noted as the original.
    for (Change* change : textsShown())
        change->original = change->spot.read(), change->spot.write(change->wanted(share));
}

void States::created() {
    if (!has(onTablet)) return;
    world().part<ScreenShape>().changed.subscribe(this, [this] { followShape(); });
    // The event tells only of later changes, so the present shape is asked for once here.
    followShape();
}

void States::followShape() {
    bool isWideNow = world().part<ScreenShape>().isTablet;
    // Without this check a second call on a wide screen would note the tablet value as the
    // original.
    if (std::exchange(isWide, isWideNow) == isWideNow) return;
    auto changes = changesOf(onTablet);
    if (isWide)
        for (Change* change : changes) change->original = change->spot.read(), change->spot.write(change->wanted(1));
    else
        for (Change* change : changes | std::views::reverse) change->spot.write(change->original);
}

bool setState(const Node& node, std::string_view name) {
    auto* states = node.get<States>();
    return states && states->enter(name);
}

}
