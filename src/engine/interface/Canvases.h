#pragma once
#include "engine/object/Object.h"

namespace engine {

class Canvas;
class World;

// The canvases of a world, drawn one over the other at the end of each frame.
class Canvases {
public:
    explicit Canvases(World& world);
    std::vector<Canvas*> inOrder() const;  // those that are active, the last one on top

    std::vector<Canvas*> all;

private:
    void drawAll();

    World& world;
    Object owner;
};

}
