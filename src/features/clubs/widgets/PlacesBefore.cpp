/*
 * Compares each place of a table with the one saved earlier, marks who rose or fell, and saves the
 * new places.
 */
#include "features/clubs/widgets/PlacesBefore.h"

#include "engine/files/Preferences.h"
#include "engine/world/World.h"

namespace Game {

void PlacesBefore::mark(const std::string& kind, const std::string& table, const std::vector<Place>& places) {
    const std::string key = "clubPlaces." + kind;
    auto& preferences = World::current().part<Preferences>();
    // Read once for each kind, before the write below replaces the record, so later calls compare
    // with the same old places.
    if (!before.contains(kind)) before[kind] = preferences.record<Kept>(key).value_or(Kept());
    const Kept& old = before[kind];
    Kept now{.table = table};
    for (const Place& place : places) {
        now.ranks[place.id] = place.rank;
        const int* rank = old.table == table ? old.ranks.get(place.id) : nullptr;
        // From 5 to 3 is a rise, from 3 to 5 a fall.
        place.hasRisen = rank && *rank != place.rank ? std::optional(place.rank < *rank) : std::nullopt;
    }
    preferences.set(key, writeJson(now));
    preferences.save();
}

}
