#include "engine/world/Component.h"

// Names that a blueprint may write although nothing is left to do for them: layouts rest by themselves, and every mask
// cuts what is inside.
namespace Game {

using namespace engine;

namespace {

struct UINote : Component {
    std::string notes = "This component shouldn't be removed, it does important stuff.";
    static void describe(Fields<UINote>& f) { f("notes", &UINote::notes); }
};
struct LayoutDisabler : Component {
    static void describe(Fields<LayoutDisabler>&) {}
};
struct RectMask2DWebFix : Component {
    static void describe(Fields<RectMask2DWebFix>&) {}
};
struct AnimateTypesetOffset : Component {
    float faceSpeedX = 0, faceSpeedY = 0;
    static void describe(Fields<AnimateTypesetOffset>& f) {
        f("faceSpeedX", &AnimateTypesetOffset::faceSpeedX), f("faceSpeedY", &AnimateTypesetOffset::faceSpeedY);
    }
};
struct ParticleShapeSpriteSetter : Component {
    static void describe(Fields<ParticleShapeSpriteSetter>&) {}
};

const ComponentClass<UINote> uiNoteClass("UINote");
const ComponentClass<LayoutDisabler> layoutDisablerClass("LayoutDisabler");
const ComponentClass<RectMask2DWebFix> rectMaskWebFixClass("RectMask2DWebFix");
const ComponentClass<AnimateTypesetOffset> animateTypesetOffsetClass("AnimateTypesetOffset");
const ComponentClass<ParticleShapeSpriteSetter> particleShapeSpriteClass("ParticleShapeSpriteSetter");

}

}
