/*
 * Answers what a touched material means to the simulation and caches it by the material's number,
 * so its name is examined once. Colliders without a material share the first slot, which gets the
 * default terrain and keeps its initial type. Growing the deque at its end leaves references
 * handed out earlier valid.
 */
#include "physics/simulation/ContactSurface.h"

#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

const ContactSurface& ContactSurfaces::of(const PhysicMaterial* material) {
    std::size_t index = material ? std::size_t(material->number) + 1 : 0;
    if (index >= surfaces.size()) surfaces.resize(index + 1);
    ContactSurface& surface = surfaces[index];
    if (surface.isKnown) return surface;
    surface.isKnown = true;
    surface.terrain =
        tuning && material ? &tuning->getTerrainFromMaterial(material->name) : &PhysicsTuning::defaultTerrain();
    if (!material) return surface;
    surface.type = GolfPhysicsUtils::GetTerrainType(material->name, TerrainType::Tee);
    surface.isWater = material->name.find("Water") != std::string::npos;
    surface.isGreen = material->name.starts_with("Green");
    using enum TerrainType;
    surface.isSmooth = surface.type != Concrete && surface.type != Trunk && surface.type != Foliage &&
                       surface.type != Water && surface.type != FlagPin;
    return surface;
}

}
