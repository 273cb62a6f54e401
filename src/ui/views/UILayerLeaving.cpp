/*
 * Takes views through three kinds of step: show, hide and unload. A step is an entry in `steps`
 * with its own promise, and the code looks it up again by that promise before going on, so a step
 * that has ended meanwhile is passed over. A show begins in the next frame, while a hide begins at
 * once and first stops a show of the same view. `unloadAndHideView` chains the rest: the unload
 * saves the state, the hide follows, and `completeUnload` destroys the view or keeps it.
 */
#include "engine/interface/Canvas.h"
#include "engine/interface/PointerInput.h"
#include "ui/views/UILayerSteps.h"

// How a layer shows, hides and unloads its views.
namespace Game {

// Ends writing in a text field that the new view covers, because the player could no longer see what they write.
static void leaveFieldBehind(const UIView& view) {
    PointerInput& input = view.world().part<PointerInput>();
    const Component* writing = input.focus();
    const Element* field = writing ? Element::of(writing->node()) : nullptr;
    const Canvas* canvas = field ? field->canvas() : nullptr;
    // A field inside the new view itself keeps the focus.
    if (!canvas || field->node().isInside(view.node())) return;
    // Whichever comes first among the nodes under the centre of the field decides: the field keeps
    // the focus, the view takes it away.
    for (const Node* node : input.nodesAt(canvas->toPixels(field->worldRect().center()))) {
        if (node->isInside(field->node())) return;
        if (node->isInside(view.node())) return input.setFocus(nullptr);
    }
}

// `call` is taken by value, because a coroutine keeps its own copy of it across the wait. A
// reference could dangle by the next frame.
Routine UILayer::inNextFrame(std::function<void()> call) {
    co_await nextFrame();
    call();
}

InputLock UILayer::lockFor(const char* prefix, const UIView& view, const ViewPromise& promise) const {
    return InputLock(prefix + name() + "_" + view.name() + std::to_string(promise.id()), false);
}

ViewPromise UILayer::beginStep(StepKind kind, UIView& view, const char* promiseName) {
    // `identity` repeats the pointer, so that `stepOf` still finds the step after `view` has been
    // emptied, as `finishHide` does.
    steps.push_back(std::make_unique<Step>(Step{kind, &view, &view, ViewPromise(name() + promiseName), 0, {}}));
    return steps.back()->promise;
}
UILayer::Step* UILayer::stepOf(const ViewPromise& promise) const {
    auto found = std::ranges::find_if(steps, [&](auto& step) { return step->promise == promise; });
    return found == steps.end() ? nullptr : found->get();
}
UILayer::Step* UILayer::stepOf(StepKind kind, const UIView* view) const {
    auto found = std::ranges::find_if(steps, [&](auto& step) { return step->kind == kind && step->identity == view; });
    return found == steps.end() ? nullptr : found->get();
}
// Does nothing for a step that has ended already, so several handlers may call it for one promise.
// The lock of the step goes with it.
void UILayer::endStep(const ViewPromise& promise) {
    Step* step = stepOf(promise);
    if (!step) return;
    if (step->routine) stopRoutine(step->routine);
    std::erase_if(steps, [step](auto& each) { return each.get() == step; });
}

// --- showing

ViewPromise UILayer::showView(UIView* view, bool reverseAnimation) {
    if (!view) return ViewPromise::rejected(NonFatalException("No view to show"));
    // Asking again while a show waits or runs gives the same promise, and the direction of the
    // first call stays.
    if (Step* same = stepOf(StepKind::show, view)) return same->promise;
    view->node().setActive(true);
    ViewPromise promise = beginStep(StepKind::show, *view, "ShowPromise");
    promise
        .then(this,
              [this, promise, view = Ref(view)] {
                  endStep(promise);
                  bool isHiding = stepOf(StepKind::hide, view.get());  // the hide has cut the show short
                  if (view && !isLeaving(*view) && !isHiding) completeShowView(view.get());
              })
        .catchError(this, [this, promise](const Failure&) { endStep(promise); });
    stepOf(promise)->routine =
        startRoutine(inNextFrame([this, promise, reverseAnimation] { beginShow(promise, reverseAnimation); }));
    return promise;
}

void UILayer::beginShow(const ViewPromise& promise, bool reverse) {
    Step* step = stepOf(promise);
    if (!step) return;
    // Zero marks the show as begun. `stopShow` relies on it to tell a waiting show, which it
    // rejects, from a running one, and `endStep` then has no routine to stop.
    step->routine = 0;
    UIView* view = step->view.get();
    // A cached view that has finished unloading may be shown again, although other leaving views
    // are refused here.
    bool isKept = view && view->cache && view->loadState == UIView::LoadState::DONE_UNLOADING;
    if (!view || (isLeaving(*view) && !isKept))
        return promise.reject(NonFatalException("The view left before it was shown"));
    if (view->lockOnLoad) step->lock = lockFor("SHOW_VIEW_LOCK_", *view, promise);
    ViewPromise shown;
    detail::attempt(shown, [&] {
        view->show(shown, reverse);
        leaveFieldBehind(*view);
        onViewShow(view);
    });
    promise.follow(shown);
}

// A show that has not begun yet never will.
void UILayer::stopShow(const UIView& view) {
    // A running show only loses its lock here, and its promise is left to the view. The promise of
    // a waiting one is copied before it is rejected, because the rejection leads to `endStep`,
    // which destroys the step that holds it.
    Step* show = stepOf(StepKind::show, &view);
    if (!show) return;
    show->lock.release();
    if (show->routine)
        ViewPromise(show->promise).reject(NonFatalException("View " + view.name() + " left before it was shown"));
}

void UILayer::completeShowView(UIView* view) {
    // Guards against telling the view and the listeners twice that the same showing is complete.
    if (!view || view->doneShowing) return;
    view->didShow();
    onViewDidShow(view);
}

// --- hiding

ViewPromise UILayer::hideView(UIView* view, bool reverseAnimation) {
    // Without an input lock manager the hide counts as done at once: no step begins, and the view
    // is neither told nor made inactive.
    if (!view || !InputLockManager::instance()) return ViewPromise::resolved(view);
    if (Step* same = stepOf(StepKind::hide, view)) return same->promise;
    stopShow(*view);
    ViewPromise promise = beginStep(StepKind::hide, *view, "HidePromise"), hidden;
    if (view->lockOnLoad) stepOf(promise)->lock = lockFor("HIDE_VIEW_LOCK_", *view, promise);
    detail::attempt(hidden, [&] {
        view->hide(hidden, reverseAnimation);
        onViewHide(view);
    });
    // `hidden` belongs to the view and `promise` to the caller. The caller hears of success only
    // after `finishHide` has done its work. After a failure the node stays active.
    hidden.then(this, [this, promise] { finishHide(promise); })
        .catchError(this, [this, promise](const Failure& failure) {
            endStep(promise);
            promise.rejectIfPending(failure);
        });
    return promise;
}

void UILayer::finishHide(ViewPromise promise) {
    Step* step = stepOf(promise);
    // Emptying the step's view makes a second entry return below. The step itself stays in the
    // list until `didHide` and the listeners are through, so a `hideView` from one of them gets
    // this promise instead of starting another hide.
    Ref<UIView> view = step ? std::exchange(step->view, {}) : Ref<UIView>();
    if (!view) return;  // the view is gone, or this runs already
    view->didHide();
    // Checked again, since `didHide` is the view's own code and may have destroyed it.
    if (view) onViewDidHide(view.get());
    endStep(promise);
    // If the view was asked to show again during its hide, its node must stay active for that
    // show.
    bool isShownAgain = stepOf(StepKind::show, view.get());
    if (view && !isShownAgain) view->node().setActive(false);
    promise.resolveIfPending(view);
}

ViewPromise UILayer::hideCurrentView() {
    if (!currentView) return ViewPromise::rejected(NonFatalException("No view to hide"));
    return hideView(currentView.get());
}

// The view goes, even when its hide fails.
Promise<> UILayer::hideAndDestroyView(UIView* view, bool reverseAnimation) {
    return hideView(view, reverseAnimation)
        .finally(this, [this, hidden = Ref(view)] { completeUnload(hidden.get()); })
        .then([](const Ref<UIView>&) {});
}

// --- unloading

ViewPromise UILayer::unloadView(UIView* view) {
    if (!view) return ViewPromise::resolved();
    Ref<UIView> unloaded = view;
    stopShow(*view);
    // A load that has begun cannot simply be dropped, so the wish is noted in the load and
    // repeated calls share its promise. A load that has not begun is closed, its caller gets a
    // failure, and the unload counts as done.
    if (LoadPointer load = loadOf(view)) {
        if (load->hasBegun) {
            if (!load->unload) load->unload.emplace(name() + "UnloadPromise");
            return *load->unload;
        }
        close(load);
        giveUp(load, NonFatalException("View " + view->name() + " was closed before it was loaded"));
        return ViewPromise::resolved(unloaded);
    }
    // Nothing is left to do for a view that never loaded or has finished unloading.
    if (!unloaded || view->loadState == UIView::LoadState::NONE || view->loadState == UIView::LoadState::DONE_UNLOADING)
        return ViewPromise::resolved(unloaded);
    // Unlike a second show or hide, a second unload is rejected instead of sharing the first
    // promise. `unloadAndHideView` has to allow for this.
    if (isLeaving(*view))
        return ViewPromise::rejected(NonFatalException("View " + view->name() + " already unloading"));

    // Set before a nested layer is emptied, because this view's own unload may have to wait for
    // that.
    view->loadState = UIView::LoadState::PENDING_UNLOAD;
    ViewPromise promise = beginStep(StepKind::unload, *view, "UnloadPromise");
    // The pages inside go first, and this view begins its unload once they are done. If one of
    // them fails, this view goes back to `DONE_LOADING` and its pages are brought back.
    if (UILayer* nested = view->node().findBelow<UILayer>()) {
        auto emptied = nested->unloadAllViews();
        // Remembered in case this view comes back.
        if (!nested->allowMultipleViews && !nested->leaving) nested->leaving = nested->currentView;
        emptied.then(this, [this, promise] { beginUnload(promise); })
            .catchError(this, [this, promise, unloaded](const Failure& failure) {
                endStep(promise);
                if (unloaded) {  // the view stays, even if it was closed before it could be seen
                    unloaded->loadState = UIView::LoadState::DONE_LOADING;
                    bringBackInside(*unloaded);
                    if (unloaded->autoShowHide) showView(unloaded.get());
                }
                promise.rejectIfPending(failure);
            });
    } else {
        beginUnload(promise);
    }
    return promise.then(this, [this, unloaded] {
        leaveOthers(unloaded);
        return unloaded;
    });
}

void UILayer::beginUnload(const ViewPromise& promise) {
    Step* step = stepOf(promise);
    Ref<UIView> view = step ? step->view : Ref<UIView>();
    if (!view) return;
    ViewPromise unloaded;
    detail::attempt(unloaded, [&] {
        // The state is read before the view begins to unload. It also goes into the newest history
        // entry, but only if that entry has this path, so that another view's state is not
        // overwritten.
        view->savedState = view->saveState();
        if (allowHistory && !history.empty() && history.back().path == view->path)
            history.back().savedState = view->savedState;
        view->beginUnload(unloaded);
        if (view) onViewBeginUnload(view.get());
    });
    unloaded
        .then(this,
              [this, promise](const Ref<UIView>& view) {
                  endStep(promise);
                  promise.resolveIfPending(view);
              })
        .catchError(this, [this, promise](const Failure& failure) {
            endStep(promise);
            promise.rejectIfPending(failure);
        });
}

// On a layer with several views at a time, the newest of the remaining views becomes the current one.
void UILayer::leaveOthers(const Ref<UIView>& view) {
    if (!allowMultipleViews) return;
    // Repeats until nothing is removed, because the queue may hold the same view more than once.
    while (loadedViews.Remove(view)) {
    }
    if (currentView && loadedViews.Contains(currentView)) return;
    currentView = {};
    // The last view that still exists wins: with A, B, C loaded and C leaving, the loop ends on B.
    for (auto& each : loadedViews)
        if (each) currentView = each;
}

void UILayer::completeUnload(UIView* view) {
    if (!view) return;
    // Tells whether `afterUnload` has destroyed the view, in which case the raw pointer must not
    // be used any more.
    Ref<UIView> completed = view;
    view->afterUnload();
    if (!completed) return;
    // A view that is already being loaded again stays the current one.
    if (currentView == view && !loadOf(view)) currentView = {};
    leaveOthers(completed);
    // Another view may be registered under the same path by now. Its entry is left alone, and this
    // view is then destroyed even with `cache`, unless its path is empty.
    auto kept = loadedViewByName.find(view->path);
    bool isFound = kept != loadedViewByName.end() && kept->second == view;
    if (view->cache && (isFound || view->path.empty())) {
        view->isShowing = view->doneShowing = false;  // also when its hide has failed
        view->node().setActive(false);
    } else {
        if (isFound) loadedViewByName.erase(kept);
        view->node().destroy();
    }
    onViewUnloaded(view);  // a destroyed view stays in memory until the end of the frame
}

Promise<> UILayer::unloadAndHideView(UIView* view, bool reverseAnimation) {
    if (!view || view->loadState == UIView::LoadState::DONE_UNLOADING) return Promise<>::resolved();
    // Read before `unloadView` changes the state. If the view was leaving already, the rejection
    // means that an earlier call is at work, and this one must not hide the view under it.
    bool isLeavingAlready = isLeaving(*view);
    auto hide = [this, view = Ref(view), reverseAnimation] {
        // Asked again when the unload has ended, as the view may be gone or finished by then.
        bool isToHide = view && view->loadState != UIView::LoadState::DONE_UNLOADING;
        return isToHide ? hideAndDestroyView(view.get(), reverseAnimation) : Promise<>::resolved();
    };
    return unloadView(view)
        .then(this, hide)
        .catchError(this, [hide, isLeavingAlready, view = Ref(view)](const Failure& failure) {
            if (!isLeavingAlready && view && isLeaving(*view)) hide();  // it goes, even though something went wrong
            return Promise<>::rejected(failure);
        });
}

Promise<> UILayer::unloadAndHideCurrentView() {
    if (!currentView) return Promise<>::rejected(NonFatalException("No view to hide"));
    return unloadAndHideView(currentView.get());
}

Promise<> UILayer::unloadAndHideUIViews(const std::vector<UIView*>& views) {
    std::vector<Promise<>> ends;
    // Holds references instead of the raw pointers, because unloading one view can run code that
    // destroys a later one in the list.
    for (Ref<UIView> view : std::vector<Ref<UIView>>(views.begin(), views.end()))
        if (view) ends.push_back(unloadAndHideView(view.get()));
    return allOf(ends);
}

Promise<> UILayer::unloadAndHideAllViews() { return unloadAndHideUIViews(stayingViews()); }

Promise<std::vector<Ref<UIView>>> UILayer::unloadAllViews(bool disableAutoHide) {
    std::vector<ViewPromise> unloads;
    for (Ref<UIView> view : stayingViews()) {
        if (!view) continue;
        // The flag is changed on the view itself and is not set back here. On a layer with one
        // view at a time the argument has no effect.
        if (disableAutoHide && allowMultipleViews) view->autoShowHide = false;
        unloads.push_back(unloadView(view.get()));
    }
    return allOf(unloads);
}

std::vector<UIView*> UILayer::stayingViews() const {
    std::vector<Ref<UIView>> views{currentView};
    if (allowMultipleViews) views.assign(loadedViews.begin(), loadedViews.end());
    std::vector<UIView*> staying;
    // A leaving view is left out unless a load for it is running or waiting, since that load must
    // be stopped too.
    for (auto& view : views)
        if (view && (!isLeaving(*view) || loadOf(view.get()))) staying.push_back(view.get());
    return staying;
}

}
