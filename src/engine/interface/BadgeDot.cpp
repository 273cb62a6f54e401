#include "engine/interface/Label.h"

namespace engine {

namespace {

// On the face of a badge: while its text is empty it is no more than a dot.
struct BadgeDot final : Component {
    void lateUpdate() override {
        constexpr float ofDot = 2.0f / 3;
        const Vec3 scale(!label || label->isEmpty() ? ofDot : 1);
        if (node().localScale() != scale) node().setLocalScale(scale);
    }
    static void describe(Fields<BadgeDot>& f) { f.optional("label", &BadgeDot::label); }

    Ref<Label> label;
};
const ComponentClass<BadgeDot> badgeDotClass("BadgeDot");

}

}
