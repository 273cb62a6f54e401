#pragma once
#include "engine/describe/Type.h"
#include "engine/files/Content.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/Mesh.h"

namespace engine {

class World;

// A mesh that can be drawn. Shared by all renderers that show it; its copy for the graphics system is made at first
// use.
class Model {
public:
    explicit Model(Mesh mesh) : mesh(std::move(mesh)) {}
    Mesh mesh;
    // After a change of the mesh by its maker: tracks in the sand, draped lines. Fine each frame.
    void changed() { mesh.measure(), isOld = true; }
    const Geometry& geometry(GraphicsDevice& device) const;  // inputs 0 to 6: see SurfaceShader

private:
    mutable GeometryPointer made;
    mutable BufferPointer points, corners;
    mutable bool isOld = true;
};
using ModelPointer = std::shared_ptr<const Model>;

// As blueprints write a mesh: "flag/pole" is the first mesh of meshes/flag/pole.glb, "flag/all/pole" may also be the
// mesh "pole" of meshes/flag/all.glb. Some simple ones are always there, all of size 1 and standing on their node:
// "shapes/ball" (around the node; "shapes/large-ball" is round from nearby, too), "shapes/box", "shapes/rod",
// "shapes/plane" (facing up), "shapes/cloth" (hanging from it, to the right).
using MeshName = PathOf<Model>;

// All meshes of a game (`world.part<Models>()`), kept until the game ends or `forget` is called.
class Models {
public:
    explicit Models(World& world) : world(world) {}
    bool exists(const std::string& path) const;
    ModelPointer find(const std::string& path);  // none, and logged once, when it is missing or damaged
    void forget() { models.clear(); }            // those in use stay with their users

private:
    ModelPointer load(const std::string& path) const;
    World& world;
    std::unordered_map<std::string, ModelPointer> models;
};

Mesh shapeMesh(std::string_view name);  // "ball", "box", "rod", "plane", "cloth"; empty for others

}
