#pragma once
#include <string>
#include <string_view>

namespace engine {

// What a collider is made of. There is one for each name, it never goes away, and any thread may hold it.
class PhysicMaterial {
public:
    const std::string name;
    const int number;  // counts from 0: an index for tables about materials
    // For rolling bodies: the part of the speed that comes back from a hit, and the grip.
    float bounciness = 0;
    float friction = 0.6f;

    static PhysicMaterial& named(std::string_view name);

    PhysicMaterial(const PhysicMaterial&) = delete;

private:
    PhysicMaterial(std::string name, int number) : name(std::move(name)), number(number) {}
};

}
