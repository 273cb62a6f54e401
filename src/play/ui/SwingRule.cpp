/*
 * Remembers in the preferences that the swing is learned. The presence of the key counts, not its
 * value, so one save is enough.
 */
#include "play/ui/SwingRule.h"

#include "engine/files/Preferences.h"
#include "engine/world/World.h"

namespace Game::SwingRule {

static constexpr const char* knownKey = "SwingLearned";

bool isKnown() { return engine::World::current().part<engine::Preferences>().has(knownKey); }

void learn() {
    if (isKnown()) return;
    auto& kept = engine::World::current().part<engine::Preferences>();
    kept.set(knownKey, std::int64_t(1));
    kept.save();
}

}
