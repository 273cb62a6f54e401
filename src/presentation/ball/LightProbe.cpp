/*
 * Chooses the colour that the ground under a thing throws back, from the probes a hole names or
 * else from two fixed colours.
 */
#include "presentation/ball/LightProbe.h"

namespace Game {

static const ComponentClass<LightProbe> lightProbeClass("LightProbe");

Color groundLight(const Hole& hole, TerrainType terrain) {
    constexpr Color sand = Color::rgb(0xEED9AE), grass = Color::rgb(0x9DB56C);
    const auto probe = [](const Ref<Node>& node) { return node ? node->get<LightProbe>() : nullptr; };
    const LightProbe *onGrass = probe(hole.HoleLightParams.TerrainProbe),
                     *onSand = probe(hole.HoleLightParams.BunkerProbe);
    const bool isSand = terrain == TerrainType::Bunker;
    if (isSand && onSand) return onSand->color;
    // Sand without its own probe takes the grass probe before the fixed sand colour.
    if (onGrass) return onGrass->color;
    return isSand ? sand : grass;
}

}
