/*
 * Sorts terrain types into overlapping groups by looking them up in short fixed lists. The wider
 * questions build on the narrower ones: a type added to isGreen also changes isApproach and
 * isLongestDriveTerrain.
 */
#include "physics/ground/TerrainUtils.h"

#include "physics/ground/GolfGameLayers.h"

namespace Game {

static bool isOneOf(TerrainType terrain, std::initializer_list<TerrainType> kinds) {
    return std::find(kinds.begin(), kinds.end(), terrain) != kinds.end();
}

using enum TerrainType;

engine::LayerMask TerrainUtils::terrainLayerMask() { return GolfGameLayers::terrain(); }
bool TerrainUtils::isGrass(TerrainType t) {
    return isOneOf(t, {Tee, Fairway, Fringe, RoughShallow, RoughDeep, Green, GreenLynx});
}
bool TerrainUtils::isSand(TerrainType t) { return isOneOf(t, {Sand, Bunker}); }
bool TerrainUtils::isRough(TerrainType t) { return isOneOf(t, {RoughShallow, RoughDeep}); }
bool TerrainUtils::isGreen(TerrainType t) { return isOneOf(t, {Green, GreenLynx}); }
bool TerrainUtils::isFairway(TerrainType t) { return isOneOf(t, {Fairway, FairwayLynx}); }
// From Fairway to Green this holds, from Green to GreenLynx it does not: a shot that starts on a
// green never counts.
bool TerrainUtils::isApproach(TerrainType start, TerrainType end) {
    return !isGreen(start) && (end == Tee || isGreen(end));
}
bool TerrainUtils::isLongestDriveTerrain(TerrainType t) { return isFairway(t) || t == Fringe || isGreen(t); }

}
