#pragma once
#include "engine/interface/Element.h"

namespace engine {

// On the ground of a screen, which fills its parent: reaches over what the interface leaves free on screens that are
// longer or wider than it can be.
class ScreenCover final : public Component {
public:
    float reach = 1;  // to the sides, as a multiple of what is free there: more brings a picture nearer
    float shape = 0;  // width / height of a picture whose top is seen: on a wide screen it goes on below the lower edge

    void lateUpdate() override;
    static void describe(Fields<ScreenCover>& f);

private:
    Vec2 beyond{0};  // on each side
};

}
