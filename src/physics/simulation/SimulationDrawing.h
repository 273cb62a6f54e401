#pragma once
#include <string>

#include "engine/math/Palette.h"
#include "engine/world/Node.h"

namespace Game {

using namespace engine;

// Shows each step of a simulation under the node "DebugData".
class SimulationDrawing {
public:
    ~SimulationDrawing() { clear(); }
    void frameStart(float elapsed);
    void addLine(std::string name, const Vec3& start, const Vec3& end, const Color& startColor = {},
                 const Color& endColor = {});
    void clear();

private:
    std::vector<Ref<Node>> frames;
};

}
