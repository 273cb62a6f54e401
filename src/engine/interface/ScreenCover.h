#pragma once
#include "engine/interface/Element.h"

namespace engine {

// On the ground of a screen, which fills its parent: reaches over what the interface leaves free on screens that are
// longer or wider than it can be.
class ScreenCover final : public Component {
public:
    void lateUpdate() override;
    static void describe(Fields<ScreenCover>&) {}

private:
    Vec2 beyond{0};  // on each side
};

}
