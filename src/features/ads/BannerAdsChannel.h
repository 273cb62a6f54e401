#pragma once
#include <functional>

#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

// Where the boards on the course stand and what is played there: each mode says it when it loads its hole, and the base
// of all modes takes it back. A part of the world; the boards follow it.
struct BannerAdsChannel {
    std::string name;  // "tournament"; empty: none may stand
    engine::Event<> changed;
    std::function<bool()> areSeen;  // whether there are any now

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
