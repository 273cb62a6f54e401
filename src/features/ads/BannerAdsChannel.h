#pragma once
#include <functional>

#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

// Tells the boards on the course what is played there. Each mode sets this when it loads its hole, and the base class
// of all modes takes it back. A part of the world; the boards follow it.
struct BannerAdsChannel {
    std::string name;  // "tournament"; empty: no boards are allowed
    engine::Event<> changed;
    std::function<bool()> areSeen;  // whether there are boards now

    static void set(const std::string& channel) {
        auto& present = engine::World::current().part<BannerAdsChannel>();
        present.name = channel;
        present.changed();
    }
    static bool hasAds() {
        const auto& present = engine::World::current().part<BannerAdsChannel>();
        return present.areSeen && present.areSeen();
    }
};

}
