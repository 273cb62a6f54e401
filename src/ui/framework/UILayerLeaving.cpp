/*
 * Runs the shows, hides and unloads of a layer's views. Each is a Step in the shared list steps,
 * found again by its promise, so a late callback can tell whether its step still exists. A view
 * normally leaves in three stages: unloadView saves its state and lets it unload, hideView plays
 * its exit, and completeUnload destroys it or keeps it for its path. Views may throw, vanish or be
 * asked to leave in the middle of this, so Refs and states are checked again after calls into
 * them.
 */
#include "ui/framework/UILayerSteps.h"

// How views of a layer appear and go.
namespace Qorvane {

namespace {
Promise<> allEnded(std::vector<Promise<>> parts) { return allOf(std::move(parts)); }
}

// The call is taken by value, so the routine owns it while it waits.
Routine UILayer::inNextFrame(std::function<void()> call) {
    co_await nextFrame();
    call();
}

InputLock UILayer::lockFor(const char* prefix, const UIView& view, const ViewPromise& promise) const {
    return InputLock(prefix + name() + "_" + view.name() + std::to_string(promise.id()), false);
}

// The header only declares Step, so it cannot name Kind and passes an int. The reference outlasts
// growth of the list because each Step lies on the heap, but it ends with endStep.
UILayer::Step& UILayer::beginStep(int kind, UIView& view, const char* promiseName) {
    steps.push_back(std::make_unique<Step>(Step{Step::Kind(kind), &view, ViewPromise(name() + promiseName), 0, {}}));
    return *steps.back();
}
UILayer::Step* UILayer::stepOf(const ViewPromise& promise) {
    for (auto& step : steps)
        if (step->promise == promise) return step.get();
    return nullptr;
}
// Stops a routine that still waits and drops the Step together with its lock. A promise without a
// step is ignored, so calling this twice does no harm.
void UILayer::endStep(const ViewPromise& promise) {
    std::erase_if(steps, [&](auto& step) {
        if (!(step->promise == promise)) return false;
        if (step->routine) stopRoutine(step->routine);
        return true;
    });
}

// --- showing

ViewPromise UILayer::showView(UIView* view, bool reverseAnimation) {
    if (!view) return ViewPromise::rejected(NonFatalException("No view to show"));
    // A show that still waits for its frame is shared. Once it has begun, routine is 0 and another
    // call makes a step of its own.
    for (auto& step : steps)
        if (step->view == view && step->kind == Step::Kind::Show && step->routine) return step->promise;
    // A kept view was switched off when it left, so it has to be switched on again.
    view->node().setActive(true);
    Step& step = beginStep(int(Step::Kind::Show), *view, "ShowPromise");
    ViewPromise promise = step.promise;
    promise
        .then(this,
              [this, promise, view = Ref(view)] {
                  // The step ends first, so listeners to the finished show no longer find it. A
                  // view that began to leave meanwhile is not announced as shown.
                  endStep(promise);
                  if (view && !isLeaving(*view)) completeShowView(view.get());
              })
        .catchError(this, [this, promise](const Failure&) { endStep(promise); });
    step.routine = startRoutine(inNextFrame(
        [this, promise, view = Ref(view), reverseAnimation] { beginShow(view, promise, reverseAnimation); }));
    return promise;
}

void UILayer::beginShow(Ref<UIView> view, const ViewPromise& promise, bool reverse) {
    Step* step = stepOf(promise);
    if (!step) return;
    // The wait is over. endStep must not stop the routine that is running this very call, and it
    // can be reached from here when the promise settles at once.
    step->routine = 0;
    // A cached view that finished unloading may be shown again; other views that are leaving are
    // refused.
    bool isKept = view && view->cache && view->loadState == UIView::LoadState::DONE_UNLOADING;
    if (!view || (isLeaving(*view) && !isKept))
        return promise.reject(NonFatalException("The view left before it was shown"));
    if (view->lockOnLoad) step->lock = lockFor("SHOW_VIEW_LOCK_", *view, promise);
    // The view settles a promise of its own, and the caller's follows it. An exception from the
    // view or from a listener rejects shown, so the step still ends.
    ViewPromise shown;
    detail::attempt(shown, [&] {
        view->show(shown, reverse);
        onViewShow(view.get());
    });
    promise.follow(shown);
}

void UILayer::completeShowView(UIView* view) {
    if (!view || view->doneShowing) return;
    view->didShow();
    onViewDidShow(view);
}

// --- hiding

ViewPromise UILayer::hideView(UIView* view, bool reverseAnimation) {
    // Without a lock manager the exit is skipped, yet the promise resolves, so hideAndDestroyView
    // still gets to completeUnload.
    if (!view || !InputLockManager::instance()) return ViewPromise::resolved(view);
    Step& step = beginStep(int(Step::Kind::Hide), *view, "HidePromise");
    ViewPromise promise = step.promise, hidden;
    if (view->lockOnLoad) step.lock = lockFor("HIDE_VIEW_LOCK_", *view, promise);
    detail::attempt(hidden, [&] {
        view->hide(hidden, reverseAnimation);
        onViewHide(view);
    });
    hidden
        .then(this,
              [this, promise, view = Ref(view)] {
                  if (!stepOf(promise)) return;  // the view is gone
                  if (view) view->didHide();
                  // The Ref is tested anew after each call, as didHide or a listener may have
                  // destroyed the view.
                  if (view) onViewDidHide(view.get());
                  endStep(promise);
                  if (view) view->node().setActive(false);
                  // Resolved last, so whoever waits finds the step ended and the node switched
                  // off.
                  promise.resolve(view);
              })
        .catchError(this, [this, promise](const Failure& failure) {
            endStep(promise);
            if (promise.isPending()) promise.reject(failure);
        });
    return promise;
}

ViewPromise UILayer::hideCurrentView() {
    if (!currentView) return ViewPromise::rejected(NonFatalException("No view to hide"));
    return hideView(currentView.get());
}

// Whatever its hide comes to, the view does not stay.
void UILayer::hideAndComplete(Ref<UIView> view, bool reverse) {
    if (!view || view->loadState == UIView::LoadState::DONE_UNLOADING) return;
    auto complete = [this, view] { completeUnload(view.get()); };
    // The catchError turns a failed hide into an ordinary result, so complete runs either way.
    hideView(view.get(), reverse).catchError(this, [view](const Failure&) { return view; }).then(this, complete);
}

// Unlike in hideAndComplete, a failed hide reaches the caller and the view is not completed.
// Despite the name, a cached view can survive this, as completeUnload decides.
Promise<> UILayer::hideAndDestroyView(UIView* view, bool reverseAnimation) {
    return hideView(view, reverseAnimation).then(this, [this](const Ref<UIView>& hidden) {
        completeUnload(hidden.get());
    });
}

// --- unloading

ViewPromise UILayer::unloadView(UIView* view) {
    if (!view) return ViewPromise::resolved();
    Ref<UIView> leaving = view;
    // Rejecting a show runs handlers that may erase steps, hence the walk from the back and the
    // new check of i. A show that has begun only loses its lock; one that still waits for its
    // frame is rejected.
    for (std::size_t i = steps.size(); i-- > 0;) {
        if (i >= steps.size() || steps[i]->view != view || steps[i]->kind != Step::Kind::Show) continue;
        steps[i]->lock.release();
        ViewPromise show = steps[i]->promise;
        if (steps[i]->routine) show.reject(NonFatalException("View " + view->name() + " left before it was shown"));
    }
    LoadPointer load = loadOf(view);
    if (load && !load->hasBegun) cancelLoad(load);
    // Cancelling the load may have destroyed the view, so it must not be touched before this
    // check.
    if (!leaving) return ViewPromise::resolved();

    switch (view->loadState) {
        case UIView::LoadState::NONE:
        case UIView::LoadState::DONE_UNLOADING: return ViewPromise::resolved(view);
        case UIView::LoadState::PENDING_UNLOAD:
        case UIView::LoadState::UNLOADING:
            return ViewPromise::rejected(NonFatalException("View " + view->name() + " already unloading"));
        case UIView::LoadState::LOADING:
            // A load that has begun is not interrupted: the unload is queued, and repeated calls
            // get the same promise. Without a Load there is nothing to wait for.
            if (!load) break;
            for (auto& [queued, promise] : queuedUnloads)
                if (queued == view) return promise;
            return queuedUnloads.emplace_back(view, ViewPromise(name() + "UnloadPromise")).second;
        case UIView::LoadState::DONE_LOADING: break;
    }

    // Set before the nested layer is emptied, so that a second unloadView in the meantime is
    // rejected instead of starting another unload.
    view->loadState = UIView::LoadState::PENDING_UNLOAD;
    ViewPromise promise = beginStep(int(Step::Kind::Unload), *view, "UnloadPromise").promise;
    // Views of a nested layer go first; this one begins only after they have all unloaded.
    if (UILayer* nested = view->node().findBelow<UILayer>()) {
        nested->unloadAllViews()
            .then(this, [this, leaving, promise] { beginUnload(leaving, promise); })
            .catchError(this, [promise](const Failure& failure) {
                if (promise.isPending()) promise.reject(failure);
            });
    } else {
        beginUnload(leaving, promise);
    }
    return promise.then(this, [this, leaving] {
        // Removal has to come before makeNewestCurrent, which changes nothing while the current
        // view is still in the list. The view itself is not hidden or destroyed yet.
        if (allowMultipleViews && loadedViews.Remove(leaving) && (!currentView || currentView == leaving))
            makeNewestCurrent();
        return leaving;
    });
}

void UILayer::beginUnload(Ref<UIView> view, const ViewPromise& promise) {
    // The step may have been dropped while a nested layer was unloading.
    if (!stepOf(promise)) return;
    ViewPromise unloaded;
    detail::attempt(unloaded, [&] {
        // The state is taken before the view starts to unload. With history it also goes onto the
        // stack.
        view->savedState = view->saveState();
        if (allowHistory) viewRestoreStateStack.push_back(*view->savedState);
        view->beginUnload(unloaded);
        if (view) onViewBeginUnload(view.get());
    });
    unloaded
        .then(this,
              [this, promise](const Ref<UIView>& view) {
                  endStep(promise);
                  if (promise.isPending()) promise.resolve(view);
              })
        .catchError(this, [this, promise](const Failure& failure) {
            endStep(promise);
            if (promise.isPending()) promise.reject(failure);
        });
}

void UILayer::makeNewestCurrent() {
    if (currentView && loadedViews.Contains(currentView)) return;
    currentView = {};
    // The last existing view in the list wins: with A, B left, B becomes current.
    for (auto& view : loadedViews)
        if (view) currentView = view;
}

std::optional<ViewPromise> UILayer::takeQueuedUnload(const UIView* view) {
    auto found = std::ranges::find(queuedUnloads, view, &std::pair<const UIView*, ViewPromise>::first);
    if (found == queuedUnloads.end()) return std::nullopt;
    ViewPromise promise = found->second;
    queuedUnloads.erase(found);
    return promise;
}

// One that is being replaced stays where it is until the next one has come, or has failed.
void UILayer::runQueuedUnload(const ViewPromise& queued, Ref<UIView> view) {
    // A failed unload counts as ended too: the queued promise is resolved in both cases.
    unloadView(view.get()).catchError(this, [view](const Failure&) { return view; }).then(this, [this, queued, view] {
        if (view && !successorOf(view.get())) completeUnload(view.get());
        queued.resolve(view);
    });
}

void UILayer::completeUnload(UIView* view) {
    if (!view) return;
    // The Ref shows whether afterUnload destroyed the view, which the plain pointer cannot.
    Ref<UIView> completed = view;
    view->afterUnload();
    if (!completed) return;
    if (currentView == view) currentView = {};
    auto kept = loadedViewByName.find(view->path);
    // Several views can share a path, but the map holds one of them. Another is destroyed even
    // with cache on, unless its path is empty.
    bool isFound = kept != loadedViewByName.end() && kept->second == view;
    if (view->cache && (isFound || view->path.empty())) {
        view->node().setActive(false);
    } else {
        // The entry goes before the node, so the path does not lead to a destroyed view.
        if (isFound) loadedViewByName.erase(kept);
        view->node().destroy();
    }
    onViewUnloaded(view);  // its memory lasts until the end of the frame
}

Promise<> UILayer::unloadAndHideView(UIView* view, bool reverseAnimation) {
    if (!view || view->loadState == UIView::LoadState::DONE_UNLOADING) return Promise<>::resolved();
    Ref<UIView> leaving = view;
    return unloadView(view).then(this, [this, leaving, reverseAnimation] {
        // A queued unload may have completed the view already in runQueuedUnload; then nothing is
        // left to hide.
        if (!leaving || leaving->loadState == UIView::LoadState::DONE_UNLOADING) return Promise<>::resolved();
        return hideAndDestroyView(leaving.get(), reverseAnimation);
    });
}

Promise<> UILayer::unloadAndHideCurrentView() {
    if (!currentView) return Promise<>::rejected(NonFatalException("No view to hide"));
    return unloadAndHideView(currentView.get());
}

Promise<> UILayer::unloadAndHideUIViews(const std::vector<UIView*>& views) {
    std::vector<Promise<>> ends;
    // All pointers become Refs before the first unload, because one view's leaving may destroy
    // another in the list.
    for (Ref<UIView> view : std::vector<Ref<UIView>>(views.begin(), views.end()))
        if (view) ends.push_back(unloadAndHideView(view.get()));
    return allEnded(std::move(ends));
}

Promise<> UILayer::unloadAndHideAllViews() {
    // Gathered first, because unloading takes views out of loadedViews.
    std::vector<UIView*> staying;
    auto add = [&](const Ref<UIView>& view) {
        if (view && !isLeaving(*view)) staying.push_back(view.get());
    };
    if (allowMultipleViews && loadedViews.Count() > 0)
        std::ranges::for_each(loadedViews, add);
    else
        add(currentView);
    return unloadAndHideUIViews(staying);
}

Promise<std::vector<Ref<UIView>>> UILayer::unloadAllViews(bool disableAutoHide) {
    // Only unloads: hiding and completing the returned views is left to the caller.
    std::vector<Ref<UIView>> staying;
    if (allowMultipleViews && loadedViews.Count() > 0)
        staying.assign(loadedViews.begin(), loadedViews.end());
    else
        staying.push_back(currentView);
    std::vector<ViewPromise> unloads;
    for (auto& view : staying) {
        if (!view || isLeaving(*view)) continue;
        if (disableAutoHide && allowMultipleViews) view->autoShowHide = false;
        unloads.push_back(unloadView(view.get()));
    }
    return allOf(unloads);
}

}
