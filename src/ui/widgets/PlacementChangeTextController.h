#pragma once
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// Shows on the label beside it by how many places a player rose or fell.
class PlacementChangeTextController : public Component {
public:
    void setItemDefn(std::optional<int> score = {});
    static void describe(Fields<PlacementChangeTextController>&) {}
};

}
