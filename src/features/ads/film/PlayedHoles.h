#pragma once
#include <set>

#include "engine/describe/Json.h"
#include "engine/files/Preferences.h"
#include "engine/world/World.h"

namespace Game {

// The holes that were played on this device, such as "heron 4". A part of the world.
class PlayedHoles {
public:
    std::set<std::string> all() const {
        using Holes = std::set<std::string>;
        return engine::World::current().part<engine::Preferences>().record<Holes>(key).value_or(Holes());
    }
    void add(const std::string& hole) {
        auto known = all();
        if (known.insert(hole).second)
            engine::World::current().part<engine::Preferences>().set(key, engine::writeJson(known));
    }

private:
    static constexpr const char* key = "PlayedHoles";
};

}
