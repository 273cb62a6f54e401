#pragma once
#include "engine/world/Layer.h"
#include "models/PhysicsTuningData.h"

namespace Game {

// What each kind of ground counts as, for scores and texts.
struct TerrainUtils {
    static engine::LayerMask terrainLayerMask();
    static bool isGrass(TerrainType terrain);
    static bool isSand(TerrainType terrain);
    static bool isRough(TerrainType terrain);
    static bool isGreen(TerrainType terrain);
    static bool isFairway(TerrainType terrain);
    static bool isApproach(TerrainType startingTerrain, TerrainType endingTerrain);
    static bool isLongestDriveTerrain(TerrainType terrain);
};

}
