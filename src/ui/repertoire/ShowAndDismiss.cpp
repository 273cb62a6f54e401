/*
 * Shows and dismisses elements in three ways. The fade waits for events of the nearest layer above
 * it, the two dismissers ask the input for a touch in each update, and the canvases are switched
 * off by a routine that can be stopped while it waits.
 */
#include "ui/repertoire/ShowAndDismiss.h"

#include "engine/input/Input.h"
#include "engine/tween/Tween.h"
#include "ui/views/UILayer.h"

namespace Game {

const ComponentClass<FadeOnShow> fadeOnShowClass("FadeOnShow");
const ComponentClass<DismissOnClick> dismissOnClickClass("DismissOnClick");
const ComponentClass<DismissOnClickUp> dismissOnClickUpClass("DismissOnClickUp");
const ComponentClass<NewVisibilityManager> newVisibilityManagerClass("NewVisibilityManager");
const ComponentClass<LayoutDisablerIgnore> layoutDisablerIgnoreClass("LayoutDisablerIgnore");
constexpr Seconds fadeTime = 0.3s;

void FadeOnShow::started() {
    canvasGroup = node().getOrAdd<CanvasGroup>();
    canvasGroup->setAlpha(0);
    UIView* view = node().findAbove<UIView>();
    while (view && !view->layer) view = view->parentView.get();  // a panel is shown with its screen
    // Without a layer above there is no event to wait for, so the element shows at once.
    if (!view) return canvasGroup->setAlpha(1);
    UILayer* layer = view->layer.get();
    layer->onViewDidShow.subscribe(this, [this, layer](UIView*) {
        layer->onViewDidShow.unsubscribe(this);
        canvasTween = canvasGroup->fadeTo(1, fadeTime);
    });
    layer->onViewHide.subscribe(this, [this, layer](UIView*) {
        layer->onViewHide.unsubscribe(this);
        canvasTween.kill();
        canvasGroup->setAlpha(0);
    });
}

static constexpr Seconds dismissDelay = 0.1s;

void DismissOnClick::update() {
    if (!world().part<Input>().isAnyDown()) return;
    callLater(this, dismissDelay, [this] {
        // Each frame of a touch queues its own call; those that come due after the element is
        // switched off do nothing.
        if (node().isActiveInTree()) onDismiss();
    }).onRealTime();
}

void DismissOnClickUp::update() {
    bool isDown = world().part<Input>().isAnyDown();
    // `exchange` stores the new state and gives the old one, so this holds just in the frame where
    // down turns to up.
    if (std::exchange(pressed, isDown) && !isDown) onDismiss();
}

Routine NewVisibilityManager::waitAndDisable() {
    co_await wait(Seconds(disableCanvasesDelayTime));
    switchCanvases(false);
}

void NewVisibilityManager::stopCanvasDisableStepperIfExists() {
    // The id is cleared as it is used, so a second call stops nothing.
    if (disableCanvasesStepper) stopRoutine(std::exchange(disableCanvasesStepper, 0));
}

}
