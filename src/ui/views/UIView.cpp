/*
 * Takes a view and the views nested in it through loading, showing, hiding and unloading.
 * beginLoad starts the children and resolves its promise when they, the pictures and the other
 * dependencies are done. afterLoad then marks the view as loaded and shows the children that have
 * autoShowHide. beginUnload and afterUnload go down the same tree, and loadState records the
 * stage. A child that fails to load is left out, while a failing dependency of the view itself
 * rejects its load.
 */
#include "ui/views/UIView.h"

#include "core/CrashManager.h"
#include "core/events/Hear.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Pictures.h"
#include "ui/localization/LocManager.h"
#include "ui/views/UILayer.h"
#include "ui/views/UIScreen.h"

namespace Game {

const ComponentClass<UIView> uiViewClass("UIView");

static Promise<> whateverComesOf(const std::vector<ViewPromise>& steps, const std::string& name) {
    std::vector<Promise<>> ended;
    for (auto& step : steps) ended.push_back(step.then([](const Ref<UIView>&) {}).ifPossible());
    Promise<> all(name);
    all.follow(allOf(ended));
    return all;
}

void UIView::describe(Fields<UIView>& f) {
    f.optional("autoShowHide", &UIView::autoShowHide);
    f.optional("cache", &UIView::cache);
    f.optional("lockOnLoad", &UIView::lockOnLoad);
    f.optional("doNotControlCanvasGroup", &UIView::doNotControlCanvasGroup);
    f.event("onShow", &UIView::onShow);
    f.event("onHide", &UIView::onHide);
}

void UIView::created() {
    if (Node* above = node().parent()) parentView = above->findAbove<UIView>();
    if (!doNotControlCanvasGroup) canvasGroup = node().get<CanvasGroup>();
    if (world().part<Blueprints>().isPreview) return;  // a preview shows the view as it is
    // Not beginHide, whose UIScreen override would announce the hide of a screen that was never
    // shown.
    startHiding();
    setAlpha(0);
}

void UIView::destroyed() {
    if (layer) layer->viewDestroyed(*this);
}

// Ends the view's subscriptions to events and texts. They begin when a view loads and must end with it, because the view
// may load again.
static void stopHearing(const UIView& view) {
    if (auto* hub = EventHub::instance()) hub->unsubscribe(&view);
    if (EventBusRef::instance()) eventBus().Unsubscribe(&view);
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.unsubscribe(&view);
}

void UIView::setAlpha(float alpha) {
    if (canvasGroup && !doNotControlCanvasGroup) canvasGroup->setAlpha(alpha);
}
void UIView::setReceivesTouches(bool receives) {
    if (canvasGroup && !doNotControlCanvasGroup) canvasGroup->blocksRaycasts = receives;
}

// Only the nearest view above loads a child. If a panel holds a row and the row holds an icon, the
// icon's parentView is the row, so the panel refuses the icon and the row loads it. Screens are
// refused too, and a view that is already LOADING is not started twice.
bool UIView::isValidChild(const UIView& candidate) const {
    return &candidate != this && candidate.loadState != LoadState::LOADING && candidate.parentView == this &&
           !dynamic_cast<const UIScreen*>(&candidate) && candidate.node().parent() != node().parent() &&
           (!candidate.layer || candidate.layer == layer);
}

Promise<> UIView::loadChildren(const ViewData& data, const ViewData& restoreState) {
    childViews.clear();
    for (UIView* candidate : node().findAllBelow<UIView>(Inactive::Include))
        if (isValidChild(*candidate)) childViews.emplace_back(candidate);
    std::vector<ViewPromise> loads;
    for (auto& child : childViews) {
        ViewPromise& load = loads.emplace_back(child->name());
        load.catchError(this, [this, child](const Failure& failure) {
            CrashManager::logNonFatalHandledException(failure);
            leaveOut(child);
            return child;
        });
        child->node().setActive(true);
        child->loadState = LoadState::LOADING;
        childLoads.push_back(startRoutine(loadChild(child, load, data, restoreState)));
    }
    return whateverComesOf(loads, name() + "ChildrenLoadPromise");
}

// The parameters are taken by value because the routine outlives the loop that starts it;
// references could dangle after the wait.
Routine UIView::loadChild(Ref<UIView> child, ViewPromise promise, ViewData data, ViewData restoreState) {
    // The wait also lets loadChildren finish its loop over childViews before a failing child is
    // erased from that list.
    co_await nextFrame();
    detail::attempt(promise, [&] {
        if (!child) throw std::runtime_error("A child view is gone before it was loaded");
        child->beginLoad(promise, data, restoreState);
    });
}

// The view goes on without a child that fails to load.
void UIView::leaveOut(const Ref<UIView>& child) {
    // child must not refer to an element of childViews, because erasing moves the elements. The
    // failure handler passes its own copy.
    std::erase(childViews, child);
    if (!child) return;
    child->afterUnload();
    // The next load finds the child again, since the search includes inactive nodes, and tries
    // once more.
    child->node().setActive(false);
}

void UIView::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData&) {
    // A view may come here when its server has answered at last, and its layer has long gone on without it.
    if (!loadPromise.isPending()) return void(allOf(std::exchange(loadDependencies, {})).ifPossible());
    loadState = LoadState::LOADING;
    // Whatever was put into loadDependencies before this call is waited for as well.
    loadDependencies.push_back(loadChildren(data, {}));
    loadDependencies.push_back(world().part<Pictures>().allRead());  // the view is shown complete with its pictures
    allOf(std::exchange(loadDependencies, {}))                       // a failure must not fail the next load too
        .then(this, [this, loadPromise] { loadPromise.resolveIfPending(this); })
        .catchError(this, [loadPromise](const Failure& failure) { loadPromise.rejectIfPending(failure); });
}

void UIView::afterLoad() {
    loadState = LoadState::DONE_LOADING;
    loadDependencies.clear();
    // Works on a copy, because a child's code may change childViews. The child is checked a second
    // time since it can be destroyed during its own afterLoad.
    for (auto& child : std::vector(childViews)) {
        if (child) child->afterLoad();
        if (child && child->autoShowHide) child->show(false);
    }
}

void UIView::beginShow() {
    isShowing = true;
    setReceivesTouches(true);
    onShow();
}
void UIView::show(bool) {
    beginShow();
    setAlpha(1);
}
void UIView::show(const ViewPromise& showPromise, bool) {
    beginShow();
    setAlpha(1);
    showPromise.resolve(this);
}

void UIView::startHiding() {
    isShowing = doneShowing = false;
    setReceivesTouches(false);
    onHide();
}
void UIView::beginHide() { startHiding(); }
void UIView::hide(bool) { beginHide(); }
void UIView::hide(const ViewPromise& hidePromise, bool) {
    beginHide();
    setAlpha(0);
    hidePromise.resolve(this);
}

Promise<> UIView::unloadChildren() {
    std::vector<ViewPromise> unloads;
    for (auto& child : std::vector(childViews)) {
        if (!child) continue;
        ViewPromise& unload = unloads.emplace_back(child->name());
        detail::attempt(unload, [&] { child->beginUnload(unload); });
    }
    return whateverComesOf(unloads, name() + "ChildrenUnloadPromise");
}

void UIView::beginUnload(const ViewPromise& unloadPromise) {
    // Set first, so that dismiss on a screen no longer starts another unload.
    loadState = LoadState::UNLOADING;
    stopHearing(*this);
    unloadChildren().then(this, [this, unloadPromise] { unloadPromise.resolveIfPending(this); });
}

void UIView::afterUnload() {
    loadState = LoadState::DONE_UNLOADING;
    stopHearing(*this);  // also if the view never came to its unload
    // A load still waiting for its frame would otherwise start a child of a view that has already
    // been unloaded.
    for (RoutineId load : std::exchange(childLoads, {})) stopRoutine(load);  // if the view failed at once
    for (auto& child : std::vector(childViews))
        if (child) child->afterUnload();
}

}
