#pragma once
#include "engine/interface/Graphic.h"

namespace Game {

using namespace engine;

// Stays over the hole's flag wherever the player looks from. Its icon is switched off while the flag is out of sight.
class FlagIconController : public Component {
public:
    float flagYOffset = 9;  // feet above the foot of the flag

    void lateUpdate() override;
    static void describe(Fields<FlagIconController>& f);

private:
    bool isBehindFigures() const;
    Ref<Graphic> flagIcon;
};

}
