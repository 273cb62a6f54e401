/*
 * Registers component types that hold at most some data, so that blueprints naming them can still
 * be read. Their describe() functions take in the fields a blueprint may carry, and no behaviour
 * is attached to the values. One type differs: it inherits a working switcher and makes it
 * available under a second name. The types are local to this source file, so the registered names
 * are the way to reach them.
 */
#include "ui/widgets/UIMaterialSwitcher.h"

// Component names that a blueprint may use although they do nothing: layouts rest by themselves, every mask cuts what
// is inside, and moving pictures need no shader of their own.
namespace Game {

using namespace engine;

namespace {

struct UINote : Component {
    std::string notes = "This component shouldn't be removed, it does important stuff.";
    static void describe(Fields<UINote>& f) { f("notes", &UINote::notes); }
};
struct RtxColorSetter : Component {
    int bs = 0;
    // Optional, so a blueprint may leave it out and the value stays 0.
    static void describe(Fields<RtxColorSetter>& f) { f.optional("bs", &RtxColorSetter::bs); }
};
struct LayoutDisabler : Component {
    static void describe(Fields<LayoutDisabler>&) {}
};
struct RectMask2DWebFix : Component {
    static void describe(Fields<RectMask2DWebFix>&) {}
};
// Both speeds are taken in, but there is no update() here that would move anything by them.
struct AnimateTypesetOffset : Component {
    float faceSpeedX = 0, faceSpeedY = 0;
    static void describe(Fields<AnimateTypesetOffset>& f) {
        f("faceSpeedX", &AnimateTypesetOffset::faceSpeedX), f("faceSpeedY", &AnimateTypesetOffset::faceSpeedY);
    }
};
struct ParticleShapeSpriteSetter : Component {
    static void describe(Fields<ParticleShapeSpriteSetter>&) {}
};
struct BasePooledUIShaderAnimationController : Component {
    enum class OptimizationHandling { optimizeWhenPossible, forceOptimal, forceNotOptimal };
    // The default is written out because the enum's zero value would be optimizeWhenPossible.
    OptimizationHandling optimizationHandling = OptimizationHandling::forceNotOptimal;
    bool forceAnimatedShader = false;
    static void describe(Fields<BasePooledUIShaderAnimationController>& f) {
        f("optimizationHandling", &BasePooledUIShaderAnimationController::optimizationHandling);
        f("forceAnimatedShader", &BasePooledUIShaderAnimationController::forceAnimatedShader);
    }
};
struct MultiTransformCopyData : Component {
    // Not a component, so it has no registration below. Its own describe() lets the entries of the
    // list be read field by field.
    struct CachedTransformProperties {
        // Scale starts at 1, because a scale of 0 would shrink an element to nothing.
        Vec3 localPosition{0}, localRotation{0}, localScale{1};
        static void describe(Fields<CachedTransformProperties>& f) {
            f("localPosition", &CachedTransformProperties::localPosition);
            f("localRotation", &CachedTransformProperties::localRotation);
            f("localScale", &CachedTransformProperties::localScale);
        }
    };
    std::vector<CachedTransformProperties> cachedTransformProperties;
    static void describe(Fields<MultiTransformCopyData>& f) {
        f("cachedTransformProperties", &MultiTransformCopyData::cachedTransformProperties);
    }
};

struct NewUIMaterialSwitcher : UIMaterialSwitcher {  // another name for the same
    // Passes on the fields of the base, so that both names accept the same blueprint data.
    static void describe(Fields<NewUIMaterialSwitcher>& f) { f.inherit<UIMaterialSwitcher>(); }
};

// The strings are what blueprints refer to. A type can be renamed freely, but a changed string no
// longer matches the blueprints that use it.
const ComponentClass<UINote> uiNoteClass("UINote");
const ComponentClass<RtxColorSetter> rtxColorSetterClass("RtxColorSetter");
const ComponentClass<LayoutDisabler> layoutDisablerClass("LayoutDisabler");
const ComponentClass<RectMask2DWebFix> rectMaskWebFixClass("RectMask2DWebFix");
const ComponentClass<AnimateTypesetOffset> animateTypesetOffsetClass("AnimateTypesetOffset");
const ComponentClass<ParticleShapeSpriteSetter> particleShapeSpriteClass("ParticleShapeSpriteSetter");
const ComponentClass<BasePooledUIShaderAnimationController> pooledAnimationClass(
    "BasePooledUIShaderAnimationController");
const ComponentClass<NewUIMaterialSwitcher> newUiMaterialSwitcherClass("NewUIMaterialSwitcher");
const ComponentClass<MultiTransformCopyData> multiTransformCopyDataClass("MultiTransformCopyData");
}

}
