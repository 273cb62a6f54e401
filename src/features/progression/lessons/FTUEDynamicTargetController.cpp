#include "features/progression/lessons/FTUEDynamicTargetController.h"

#include "features/progression/GolfFTUEManager.h"

namespace Game {

static const ComponentClass<FTUEDynamicTargetController> dynamicTargetClass("FTUEDynamicTargetController");
static const ComponentClass<FTUEDismissWhenComplete> dismissWhenCompleteClass("FTUEDismissWhenComplete");

void FTUEDynamicTargetController::describe(Fields<FTUEDynamicTargetController>& f) {
    f.inherit<UIScreen>();
    f.optional("targetRect", &FTUEDynamicTargetController::targetRect);
    f("spotlight", &FTUEDynamicTargetController::spotlight);
}

void FTUEDynamicTargetController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    if (const auto* given = data.as<FTUETarget>(); given && !targetRect) targetRect = given->target;
    hasTarget = bool(targetRect);
    spotlight->spotlightOnRect(targetRect.get());
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void FTUEDynamicTargetController::update() {
    if (hasTarget && !(targetRect && targetRect->node().isActiveInTree())) dismiss();
}

void FTUEDynamicTargetController::beginUnload(const ViewPromise& unloadPromise) {
    hasTarget = false;
    targetRect = {};
    spotlight->spotlightOnRect(nullptr);
    UIScreen::beginUnload(unloadPromise);
}

void FTUEDismissWhenComplete::describe(Fields<FTUEDismissWhenComplete>& f) {
    f("ftueStepId", &FTUEDismissWhenComplete::ftueStepId);
}

void FTUEDismissWhenComplete::created() {
    if (auto* lessons = GolfFTUEManager::instance())
        lessons->onTutorialStepComplete.subscribe(this,
                                                  [this](const FTUEStep& step) { isOver |= step.id == ftueStepId; });
}

// A lesson may be over before its view has loaded. The view is then closed as soon as possible.
void FTUEDismissWhenComplete::update() {
    if (!isOver) return;
    auto* view = node().findAbove<UIView>();
    if (!view || !view->layer || view->loadState != UIView::LoadState::DONE_LOADING) return;
    isOver = false;
    view->layer->unloadAndHideView(view);
}

}
