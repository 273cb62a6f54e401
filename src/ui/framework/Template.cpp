/*
 * Makes a node from the blueprint at a path; a failure is reported to the world and gives null.
 */
#include "ui/framework/Template.h"

namespace Qorvane {

Node* makeFromTemplate(World& world, const std::string& path, Node* parent) {
    try {
        return &Blueprint::load(world, path)->instantiate(parent);
    } catch (...) {
        world.report(Failure::current(), path);
        return nullptr;
    }
}

std::string constructTemplatePath(World&, const std::string& path) { return path; }

}
