#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector.h"

namespace engine {

// How nodes move over some seconds: a bird's wings, a golfer's swing. Nodes are found by their names below the
// player's.
struct Clip {
    struct Track {
        enum class What { position, rotation, scale };
        std::string node;
        What what = What::position;
        bool jumps = false;         // from one value to the next, with nothing between
        std::vector<float> times;   // ascending
        std::vector<Vec4> values;   // a rotation as x, y, z, w
        Vec4 at(float time) const;  // before the first and after the last time it stays
    };
    std::string name;
    float length = 0;  // seconds
    std::vector<Track> tracks;
};
using ClipPointer = std::shared_ptr<const Clip>;

// All clips of a binary glTF file, in our world's axes. Throws std::runtime_error when the file is damaged. From any
// thread.
std::vector<Clip> readClips(std::string_view glb);

}
