#include "features/replay/service/OngoingSteps.h"

#include <cstring>

#include "engine/world/World.h"

namespace Game {

static constexpr double interval = 0.1;  // seconds between two steps of a kind

// Compares all members but the time. What is told in every frame consists of numbers.
static bool areSame(const Type& type, const void* a, const void* b) {
    if (type.kind != Type::Kind::Record) return std::memcmp(a, b, type.size) == 0;
    return std::ranges::all_of(static_cast<const RecordType&>(type).get().fields, [&](const Field& field) {
        return field.name == "time" || areSame(field.type(), field.in(a), field.in(b));
    });
}

void OngoingSteps::take(const Step& step) {
    const double now = World::current().time.real;
    const std::type_index type = typeid(*step);
    auto kind = std::ranges::find(kinds, type, &Kind::type);
    if (kind == kinds.end()) {
        const Type& members = engine::detail::familyOf<ReplayUserAction>()->of(typeid(*step))->type();
        kind = kinds.insert(kind, {type, &members, now - interval});
    }
    const auto whole = [](const Step& each) { return dynamic_cast<const void*>(each.get()); };
    const bool isOngoing = kind->latest && step->pace() == Pace::Ongoing;
    if (isOngoing && areSame(*kind->members, whole(step), whole(kind->latest))) return;
    if (kind->isWaiting) step->add(*kind->latest);
    const bool isDue = now - kind->recordedAt >= interval;
    if (!isDue && std::ranges::none_of(kinds, &Kind::isWaiting))
        handingOn = callLater(this, Seconds(interval), [this] { handOnAll(); }).onRealTime();
    kind->latest = step;
    kind->isWaiting = true;
    if (isDue) handOn(*kind);
}

// A step that waits still holds: a newer one would have taken its place.
void OngoingSteps::handOn(Kind& kind) {
    if (!std::exchange(kind.isWaiting, false)) return;
    kind.recordedAt = World::current().time.real;
    record(kind.latest);
}

void OngoingSteps::handOnAll() {
    handingOn.kill();
    for (Kind& kind : kinds) handOn(kind);
}

void OngoingSteps::interrupt() {
    handOnAll();
    for (Kind& kind : kinds) kind.latest = nullptr;  // from here on the same step may mean something else
}

void OngoingSteps::clear() {
    handingOn.kill();
    kinds.clear();
}

}
