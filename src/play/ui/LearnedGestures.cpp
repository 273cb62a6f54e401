/*
 * Stores one preference per gesture, named after it, whose mere presence means learned; the value
 * 1 is never read here.
 */
#include "play/ui/LearnedGestures.h"

#include "engine/describe/Enumeration.h"
#include "engine/files/Preferences.h"
#include "engine/world/World.h"

namespace Game {

static engine::Preferences& kept() { return engine::World::current().part<engine::Preferences>(); }
static std::string keyOf(Gesture gesture) { return std::string(engine::enumText(gesture)) + "Learned"; }

bool isLearned(Gesture gesture) { return kept().has(keyOf(gesture)); }

void learn(Gesture gesture) {
    // A repeat costs neither a write nor a save.
    if (isLearned(gesture)) return;
    kept().set(keyOf(gesture), std::int64_t(1));
    kept().save();
}

}
