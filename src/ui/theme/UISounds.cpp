/*
 * Forwards sound requests by name to the functions held by the current World, if set.
 */
#include "ui/theme/UISounds.h"

namespace Game {

void UISounds::playSfx(std::string_view clipType) {
    if (auto& play = engine::World::current().part<UISounds>().play) play(clipType);
}

void UISounds::stopSfx(std::string_view clipType) {
    if (auto& stop = engine::World::current().part<UISounds>().stop) stop(clipType);
}

}
