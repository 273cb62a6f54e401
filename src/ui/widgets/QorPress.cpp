/*
 * Gives a control its press feedback: a node shrinks on press, eases back on release, or returns
 * at once when the press is cut short. Sounds, greying and touch blocking are passed on to
 * helpers. The isShrunk flag and pressTween tie the scale steps together, so a release without a
 * shrink does nothing.
 */
#include "ui/widgets/QorPress.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

void QorControlOptions::describe(Fields<QorControlOptions>& f) {
    f.optional("tweenOnPress", &QorControlOptions::tweenOnPress);
    f.optional("uiMaterialSwitcher", &QorControlOptions::uiMaterialSwitcher);
    f.optional("audioStateManager", &QorControlOptions::audioStateManager);
    f.optional("optionalTweenTarget", &QorControlOptions::optionalTweenTarget);
    f.optional("pointerLocationVisual", &QorControlOptions::pointerLocationVisual);
    f.optional("disableOnClick", &QorControlOptions::disableOnClick);
}

Node& QorPress::target(Component& control) const {
    return options.optionalTweenTarget ? *options.optionalTweenTarget : control.node();
}

void QorPress::shrink(Component& control, const PointerEvent& event) {
    // Reduced motion skips only the scaling; the sound and the pointer visual still answer the
    // press.
    if (options.tweenOnPress && !control.world().part<MotionSetting>().isReduced()) {
        pressTween.kill();
        target(control).setLocalScale(pressedScale);
        isShrunk = true;
    }
    sound(PlayStates::press);
    if (options.pointerLocationVisual) options.pointerLocationVisual->setPosition(Vec3(event.point, 0));
}

void QorPress::springBack(Component& control) {
    // The flag decides, not the options, so a node that did shrink still comes back if the
    // settings change during the press.
    if (!std::exchange(isShrunk, false)) return;
    pressTween.kill();
    Node& shrunk = target(control);
    // The scale before the press is not remembered: the node starts from its current scale and
    // ends at 1.
    pressTween = tween(&shrunk, shrunk.localScale(), Vec3(1), Seconds(releaseTweenDuration),
                       [&shrunk](const Vec3& scale) { shrunk.setLocalScale(scale); })
                     .ease(Ease::outQuint)
                     .onRealTime();
}

void QorPress::standUp(Component& control) {
    // A release clears isShrunk while its tween may still be running, so both are checked.
    if (!isShrunk && !pressTween.isActive()) return;
    pressTween.kill();
    isShrunk = false;
    target(control).setLocalScale(Vec3(1));
}

void QorPress::sound(PlayStates moment) const {
    if (options.audioStateManager) options.audioStateManager->PlayState(moment);
}
void QorPress::grey(bool isGrey) const {
    if (options.uiMaterialSwitcher) options.uiMaterialSwitcher->SwitchMaterial(isGrey);
}

void QorPress::takeTouches(Component& control, bool areTaken) {
    // The group is looked up or added on first use, then kept for later calls.
    if (!canvasGroup) canvasGroup = control.node().getOrAdd<CanvasGroup>();
    canvasGroup->blocksRaycasts = areTaken;
}

}
