/*
 * Hands out the one PhysicMaterial for each name under a lock and makes it on first request, so an
 * unknown name gives a new material.
 */
#include "engine/physics/PhysicMaterial.h"

#include <deque>
#include <mutex>

namespace engine {

PhysicMaterial& PhysicMaterial::named(std::string_view name) {
    static std::mutex lock;
    static std::deque<std::unique_ptr<PhysicMaterial>> all;
    std::lock_guard guard(lock);
    for (auto& material : all)
        if (material->name == name) return *material;
    return *all.emplace_back(new PhysicMaterial(std::string(name), int(all.size())));
}

}
