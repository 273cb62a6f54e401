#pragma once
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// By how many places somebody rose or fell, on the label beside it.
class PlacementChangeTextController : public Component {
public:
    void setItemDefn(std::optional<int> score = {});
    static void describe(Fields<PlacementChangeTextController>&) {}
};

}
