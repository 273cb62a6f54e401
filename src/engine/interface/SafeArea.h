#pragma once
#include "engine/interface/Element.h"

namespace engine {

// Keeps its element out of the parts of the screen that a notch, a rounded corner or a bar covers. The column stays as wide
// as a phone in the middle of wider screens.
class SafeArea final : public Component {
public:
    bool keepsColumn = true;
    Edges margin;  // within what is left

    static void describe(Fields<SafeArea>& f);
    void created() override { Element::on(node()); }
    void enabled() override { lastCanvas = Vec2(0); }
    void lateUpdate() override;

private:
    Vec2 lastCanvas{0};
    Edges lastSafe;
};

}
