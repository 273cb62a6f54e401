#pragma once
#include "engine/picture/Material.h"
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// How a ball's design looks. Its blueprint is "Blueprints/GolfBalls/", the ball's id and "/ball".
struct BallBlueprintData {
    MaterialName material;
    bool useCustomMesh = false;  // that of the blueprint; else all balls have the same

    static void describe(auto& f) {
        f("material", &BallBlueprintData::material);
        f("useCustomMesh", &BallBlueprintData::useCustomMesh);
    }
};

class BallBlueprintDataContainer : public Component {
public:
    BallBlueprintData Data;
    static void describe(auto& f) { f.optional("Data", &BallBlueprintDataContainer::Data); }
};
inline const ComponentClass<BallBlueprintDataContainer> ballBlueprintDataContainer("BallBlueprintDataContainer");

}
