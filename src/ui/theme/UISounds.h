#pragma once
#include <functional>
#include <string_view>

#include "engine/world/World.h"
#include "ui/theme/SoundClipTypes.h"

namespace Game {

// Lets widgets play sounds, by the name of the sound's clip type. The sound manager puts its functions here; without it
// widgets are silent.
struct UISounds {
    std::function<void(std::string_view clipType)> play;
    std::function<void(std::string_view clipType)> stop;  // wherever it is playing

    static void playSfx(std::string_view clipType) {
        if (auto& play = engine::World::current().part<UISounds>().play) play(clipType);
    }
    static void stopSfx(std::string_view clipType) {
        if (auto& stop = engine::World::current().part<UISounds>().stop) stop(clipType);
    }
};

}
