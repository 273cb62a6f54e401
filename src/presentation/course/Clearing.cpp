/*
 * Keeps a list of the clearings in a world, so that their circles can be gathered at once.
 */
#include "presentation/course/Clearing.h"

namespace Game {

using namespace engine;

static const ComponentClass<Clearing> clearingClass("Clearing");

namespace {
struct AllClearings {
    std::vector<const Clearing*> list;
};
}

void Clearing::created() { world().part<AllClearings>().list.push_back(this); }
void Clearing::destroyed() { std::erase(world().part<AllClearings>().list, this); }

std::vector<Clearing::Circle> Clearing::all(World& world) {
    std::vector<Circle> circles;
    // The scale is taken along the node's x axis only: radius 10 at scale 2 gives 20.
    for (const Clearing* each : world.part<AllClearings>().list)
        circles.push_back({each->node().position(), each->radius * glm::length(Vec3(each->node().worldMatrix()[0]))});
    return circles;
}

}
