/*
 * Keeps reminders that lie in the future, and hands over those that have come due together with
 * lines from outside.
 */
#include "engine/device/Reminders.h"

#include "engine/world/World.h"

namespace engine {

void Reminders::add(Reminder reminder) {
    if (reminder.when > world.clock().utc()) waiting.push_back(std::move(reminder));
}

std::vector<Reminders::Reminder> Reminders::takeDue() {
    const Instant now = world.clock().utc();
    // The due ones end up last, in the order they were added, so they can be copied and cut off as
    // one range.
    const auto due = std::ranges::stable_partition(waiting, [now](auto& each) { return each.when > now; });
    std::vector<Reminder> taken(due.begin(), due.end());
    waiting.erase(due.begin(), due.end());
    if (!fromOutside) return taken;
    World::Scope scope(world);
    for (auto& line : fromOutside()) taken.push_back({.when = now, .type = "OUTSIDE", .text = std::move(line)});
    return taken;
}

}
