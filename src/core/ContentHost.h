#pragma once
#include "engine/world/World.h"

namespace Game {

// The address of pictures such as frames, logos and courses. The boot configuration may name another host.
struct ContentHost {
    std::string images = "http://127.0.0.1:8480/images";
};

inline const std::string& imageHost() { return engine::World::current().part<ContentHost>().images; }

}
