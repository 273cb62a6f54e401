#pragma once
#include "engine/interface/Element.h"

namespace engine {

// Fills the parts of the screen that no notch, rounded corner or bar covers. The column stays as wide as a phone in the
// middle of wider screens. With `keepsPlace` the element stays where its own keys put it, further in by what is
// covered.
class SafeArea final : public Component {
public:
    bool keepsColumn = true, keepsPlace = false;
    Edges margin;  // within what is left

    static void describe(Fields<SafeArea>& f);
    void created() override { ownMargin = Element::on(node()).margin(); }
    void enabled() override { lastCanvas = Vec2(0); }
    void lateUpdate() override;

private:
    Vec2 lastCanvas{0};
    Edges lastSafe, ownMargin;
};

// On the ground of a screen, which fills its parent: reaches over what the interface leaves free on screens that are
// longer or wider than it can be.
class ScreenCover final : public Component {
public:
    float reach = 1;  // to the sides, as a multiple of what is free there: more brings a picture nearer
    float shape = 0;  // width / height of a picture whose top is seen: on a wide screen it goes on below the lower edge

    void created() override { ownMargin = Element::on(node()).margin(); }
    void lateUpdate() override;
    static void describe(auto& f) {
        f.optional("reach", &ScreenCover::reach), f.optional("shape", &ScreenCover::shape);
    }

private:
    Vec2 beyond{0};   // on each side
    Edges ownMargin;  // where nothing is free
};

}
