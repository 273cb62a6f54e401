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

}
