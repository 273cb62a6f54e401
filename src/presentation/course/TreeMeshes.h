#pragma once
#include <cstdint>
#include <vector>

#include "presentation/course/HoleScene.h"

namespace Game {

// Trees as a bent trunk and a few shelves: domes with flat bottoms, lit on top and cool below. Made by code, in four
// levels of detail. A card has the same shelves as half ellipses that turn to the eye, in real triangles.
enum class TreeDetail { Close, Near, Middle, Card };

struct TreeVertex {
    Vec3 place;      // of a card: the middle of the shelf's bottom
    Vec3 normal;     // of a card: to the right, up, and towards the eye
    Vec2 corner{0};  // of a card: from that middle to the right and up, feet
    float inShelf;   // 0 at its bottom to 1 at its top
    float inTree;    // 0 at the foot to 1
    float tone;      // 0..1, its own for each shelf
    float isLeaf;
};

struct TreeMesh {
    std::vector<TreeVertex> points;
    std::vector<std::uint16_t> corners;
};

TreeMesh treeMesh(HoleScene::Plant::Kind kind, TreeDetail detail);
float treeHeight(HoleScene::Plant::Kind kind);  // feet
float treeRadius(HoleScene::Plant::Kind kind);

}
