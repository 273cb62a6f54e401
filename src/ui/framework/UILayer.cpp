/*
 * Loads views into a layer and lets a new one replace the current one. Each load has a record in
 * `loads`: loadView adds it, awaitPrevious waits until the previous view has left, startLoad locks
 * input and waits a frame, beginLoad calls the view, and finishLoad, failLoad or cancelLoad ends
 * it. Ending begins with `close`, and callbacks that come later see that the record is gone. With
 * allowHistory, load data and saved states lie on two stacks that each way of ending has to leave
 * in order.
 */
#include "ui/framework/UILayer.h"

#include "ui/framework/Template.h"
#include "ui/framework/UILayerSteps.h"

namespace Qorvane {

namespace {
const ComponentClass<UILayer> uiLayerClass("UILayer");
}

UILayer::~UILayer() = default;

void UILayer::describe(Fields<UILayer>& f) {
    f.optional("allowHistory", &UILayer::allowHistory);
    f.optional("allowMultipleViews", &UILayer::allowMultipleViews);
    f.optional("defaultViewPath", &UILayer::defaultViewPath);
    f.optional("defaultView", &UILayer::defaultView);
}

void UILayer::created() {
    if (node().findAbove<UIView>()) return;  // inside a view: that one loads what stands here
    for (Node* child : node().children()) {
        // Only active children are taken over, and hidden until somebody loads them.
        UIView* view = child->isActive() ? child->get<UIView>() : nullptr;
        if (!view || view->layer) continue;
        view->layer = this;
        child->setActive(false);
    }
}

void UILayer::started() {
    if (!defaultViewPath.empty()) loadView(createViewFromPath(constructTemplatePath(defaultViewPath)));
    // If both defaults are set, this one replaces the one from the path, unless several views are
    // allowed.
    if (defaultView) addView(defaultView.get());
}

void UILayer::destroyed() {
    // Callbacks still to come look for their load with loadOf, find none and return.
    loads.clear();  // and their locks
    steps.clear();
}

// --- loading

UIView* UILayer::createViewFromPath(const std::string& path, const ViewData& data) {
    auto kept = loadedViewByName.find(path);
    // Only a call without data gets a kept view back. One that is still on its way out is passed
    // over, and a new one is made beside it.
    if (!data && kept != loadedViewByName.end() && kept->second) {
        UIView& view = *kept->second;
        if (!isLeaving(view)) return &view;
        if (view.loadState == UIView::LoadState::DONE_UNLOADING) {
            view.node().setSiblingIndex(node().children().size() - 1);  // in front, like a new one
            return &view;
        }
    }
    Node* made = makeFromTemplate(world(), path, &node());
    UIView* view = made ? made->get<UIView>() : nullptr;
    if (!view) {
        // A blueprint without a UIView at its root is of no use here, so its node doesn't stay
        // behind.
        if (made) made->destroy();
        return nullptr;
    }
    view->path = path;
    view->layer = this;
    return view;
}

ViewPromise UILayer::addView(const std::string& path, const ViewData& data, bool reverseAnimation) {
    return loadView(createViewFromPath(path, data), data, reverseAnimation);
}

ViewPromise UILayer::addView(UIView* view, const ViewData& data, bool reverseAnimation) {
    if (view) {
        if (view->node().parent() != &node()) view->node().setParent(&node());
        view->layer = this;
    }
    return loadView(view, data, reverseAnimation);
}

ViewPromise UILayer::loadView(UIView* view, const ViewData& data, bool reverseAnimation) {
    if (!view) {
        ViewPromise none("NullViewPromise");
        none.reject(std::runtime_error("Can't load null view"));
        return none;
    }
    if (view->loadState == UIView::LoadState::LOADING || view->loadState == UIView::LoadState::DONE_LOADING) {
        ViewPromise already(view->name() + "AlreadyLoadedPromise");
        already.resolve(view);
        // The view is not loaded again, so the data of this call is not used.
        return already;
    }
    // A second call during the load shares the first one's promise.
    if (LoadPointer same = loadOf(view)) return same->caller;

    auto load = std::make_shared<Load>();
    load->view = view;
    // The bare pointer serves only for comparing, as `view` is empty once the view is gone.
    load->identity = view;
    load->data = data;
    load->reverse = reverseAnimation;
    load->caller = ViewPromise(name() + "LoadPromise");
    loads.push_back(load);
    ViewPromise caller = load->caller;

    Ref<UIView> previous = currentView;
    // Current from now on, long before it is loaded: the next loadView finds it as its previous
    // view.
    currentView = view;
    if (allowMultipleViews) loadedViews.Enqueue(view);
    // A view that was kept looks unloaded until its next load begins.
    bool replaces =
        previous && !allowMultipleViews && previous != view && (!isLeaving(*previous) || loadOf(previous.get()));
    if (!replaces) return startLoad(load), caller;
    // Has to stand before unloadView, since passOn finds this load by its previous view. If A is
    // shown, B waits for A and C is opened, B's load is cancelled and hands A and the wait for it
    // to this one.
    load->previous = previous;
    load->previousIdentity = previous.get();
    ViewPromise unload = unloadView(previous.get());
    if (!load->leaving)
        load->leaving = unload;  // unless one that was to come in between has passed on what it waited for
    awaitPrevious(load);
    return caller;
}

void UILayer::awaitPrevious(const LoadPointer& load) {
    ViewPromise awaited = *load->leaving;
    awaited
        .then(this,
              [this, load, awaited] {
                  // The load may have been closed while it waited.
                  if (loadOf(load->identity) != load) return;
                  // passOn may have put another promise here meanwhile; then that one is awaited
                  // too.
                  if (awaited == *load->leaving)
                      startLoad(load);
                  else
                      awaitPrevious(load);
              })
        .catchError(this, [this, load](const Failure& failure) { failLoad(load, failure); });
}

void UILayer::startLoad(const LoadPointer& load) {
    UIView* view = load->view.get();
    if (!view) return failLoad(load, std::runtime_error("The view is gone before it was loaded"));
    if (!InputLockManager::instance()) {  // the interface ends
        close(load);
        return load->caller.reject(NonFatalException("The interface is not there"));
    }
    // Asked after the previous view has left, since its saved state then lies above the one this
    // view may want back.
    load->hasSavedPrevious = load->previous && load->previous->savedState;
    if (view->lockOnLoad) load->lock = lockFor("LOAD_VIEW_LOCK_", *view, load->caller);
    view->node().setActive(true);
    // Kept so that cancelLoad can stop it before the load begins.
    load->routine = startRoutine(inNextFrame([this, load] { beginLoad(load); }));
}

void UILayer::beginLoad(const LoadPointer& load) {
    load->routine = 0;
    UIView* view = load->view.get();
    if (loadOf(load->identity) != load) return;
    if (!view) return failLoad(load, std::runtime_error("The view is gone before it was loaded"));
    if (view->loadState == UIView::LoadState::LOADING || view->loadState == UIView::LoadState::DONE_LOADING) {
        close(load);  // by somebody else
        load->lock.release();
        // The previous view has left for this one, so it is still put away although nothing is
        // loaded here.
        hideAndComplete(load->previous, load->reverse);
        return load->caller.resolve(view);
    }
    // A view that has finished unloading can be loaded again only if it is cached.
    if (isLeaving(*view) && !(view->loadState == UIView::LoadState::DONE_UNLOADING && view->cache))
        return failLoad(load, NonFatalException("View " + view->name() + " is unloading"));

    // From here on the view's end is told through `step`, see viewDestroyed.
    load->hasBegun = true;
    ViewData restoreState;
    if (allowHistory) {
        viewLoadDataStack.push_back(load->data);
        load->hasPushedData = true;
        std::size_t above = load->hasSavedPrevious ? 1 : 0;
        // With the states [A, B], where B is the view just left, going back to A skips one and
        // takes A's. If the previous view saved none, the top one is taken. A stack too short
        // gives an empty state.
        if (load->reverse && viewRestoreStateStack.size() > above) restoreState = viewRestoreStateStack.rbegin()[above];
    }
    view->loadData = load->data;
    view->savedState.reset();
    detail::attempt(load->step, [&] {
        onViewBeginLoad(view);
        view->beginLoad(load->step, load->data, restoreState);
    });
    load->step.then(this, [this, load] { finishLoad(load); }).catchError(this, [this, load](const Failure& failure) {
        failLoad(load, failure);
    });
}

void UILayer::finishLoad(const LoadPointer& load) {
    Ref<UIView> view = load->view;
    if (loadOf(load->identity) != load) return;
    if (!view) return failLoad(load, std::runtime_error("The view is gone while it was loaded"));

    viewHistory.push_back(view->path);
    if (!view->path.empty()) {
        // One view is kept for each path. An older one is destroyed only if it has fully left and
        // no load of it is waiting.
        Ref<UIView>& kept = loadedViewByName[view->path];
        if (kept && kept != view && kept->loadState == UIView::LoadState::DONE_UNLOADING && !loadOf(kept.get()))
            kept->node().destroy();
        kept = view;
    }
    try {
        view->afterLoad();
    } catch (...) {
        // afterLoad sees the path in the history already, so a failure has to take it out again.
        viewHistory.pop_back();
        return failLoad(load, Failure::current());
    }
    // Closed before anything else is told, so that a listener that calls this layer finds the load
    // ended.
    close(load);
    InputLock lock = std::move(load->lock);
    if (allowHistory && load->reverse)  // the states of the view that was left and of this one
        for (int i = load->hasSavedPrevious ? 2 : 1; i > 0 && !viewRestoreStateStack.empty(); --i)
            viewRestoreStateStack.pop_back();
    // An unload asked for during the load has waited until now. The view is then not shown, and
    // leaves after the caller has heard of the load.
    std::optional<ViewPromise> queued = takeQueuedUnload(load->identity);
    hideAndComplete(load->previous, load->reverse);
    // Checked again, because hiding the previous view may have run code that destroyed this one.
    if (view && (view->autoShowHide || load->reverse) && !queued) showView(view.get(), load->reverse);
    lock.release();
    if (!queued && view) onViewLoaded(view.get());
    load->caller.resolve(view);
    if (queued) runQueuedUnload(*queued, view);
}

// --- when a load does not come to its end

// The caller hears of it when the previous view is there again.
void UILayer::failLoad(const LoadPointer& load, const Failure& failure) {
    if (!close(load)) {
        if (load->caller.isPending()) load->caller.reject(failure);  // a listener threw after it had ended
        return;
    }
    UIView* view = load->view.get();
    std::optional<ViewPromise> queued = takeQueuedUnload(load->identity);
    Ref<UIView> previous = load->previous;
    // The previous view doesn't come back if a later load has taken it over or another view is
    // current by now.
    if (passOn(load) || (currentView && currentView != view)) previous = {};
    forget(load);
    auto tell = [load, failure, queued] {
        load->lock.release();
        load->caller.reject(NonFatalException(failure.message(), failure));
        // The view is taken away by `forget`, so whoever asked to unload it has what they wanted.
        if (queued) queued->resolve(load->view);
    };
    restore(previous, tell);
}

// Somebody closed the view, or opened another one, before its load had begun.
void UILayer::cancelLoad(const LoadPointer& load) {
    if (!close(load)) return;
    // Otherwise the routine would still come in the next frame for a load that has ended.
    if (load->routine) stopRoutine(load->routine);
    std::string title = load->view ? load->view->name() : "";
    Ref<UIView> previous = load->previous;
    // Unlike in failLoad, the previous view isn't brought back: it is put away once it has left.
    // With a successor, that one does this.
    if (!passOn(load) && previous && load->leaving)
        load->leaving->then(this, [this, previous] { hideAndComplete(previous, false); })
            .catchError([](const Failure&) {});
    forget(load);
    load->lock.release();
    load->caller.reject(NonFatalException("View " + title + " was closed before it was loaded"));
}

// Takes away what a load without success has left.
void UILayer::forget(const LoadPointer& load) {
    auto& data = viewLoadDataStack;
    if (load->hasPushedData)
        if (auto own = std::find(data.rbegin(), data.rend(), load->data); own != data.rend())
            data.erase(std::next(own).base());
    if (allowMultipleViews) loadedViews.Remove(load->view);
    completeUnload(load->view.get());
    if (allowMultipleViews) makeNewestCurrent();
}

// Loads the view again that was unloaded already and still stands there.
void UILayer::restore(Ref<UIView> previous, std::function<void()> tell) {
    if (!previous || previous->loadState == UIView::LoadState::DONE_UNLOADING) return tell();
    currentView = previous;
    if (previous->loadState == UIView::LoadState::PENDING_UNLOAD) {  // it has not even begun
        // Taking back the mark is enough, as nothing of the view has been unloaded.
        previous->loadState = UIView::LoadState::DONE_LOADING;
        return tell();
    }
    std::optional<ViewData> state = std::exchange(previous->savedState, std::nullopt);
    // The state goes back to the view, so its entry on the stack must go too, or a later return
    // would take it for another view's.
    if (allowHistory && state && !viewRestoreStateStack.empty()) viewRestoreStateStack.pop_back();
    auto load = std::make_shared<Load>();
    load->view = previous;
    load->identity = previous.get();
    // This load skips beginLoad, so it adds nothing to the history or the data stack.
    load->hasBegun = true;
    loads.push_back(load);
    detail::attempt(load->step,
                    [&] { previous->beginLoad(load->step, previous->loadData, state.value_or(ViewData())); });
    load->step
        .then(this,
              [this, load, tell] {
                  if (!close(load)) return;
                  // `tell` has to run also when the view is gone, since the failed load's caller
                  // and lock wait for it.
                  Ref<UIView> view = load->view;
                  if (view) view->afterLoad();
                  if (view && view->isShowing)
                      view->show(false);
                  else if (view && view->autoShowHide)
                      showView(view.get());
                  std::optional<ViewPromise> queued = takeQueuedUnload(load->identity);
                  tell();
                  if (queued) runQueuedUnload(*queued, view);
              })
        .catchError(this, [this, load, tell](const Failure&) {
            close(load);
            std::optional<ViewPromise> queued = takeQueuedUnload(load->identity);
            passOn(load);
            // The view could not be brought back, so it is put away, and the caller still hears of
            // its own failure.
            hideAndComplete(load->view, false);
            tell();
            if (queued) queued->resolve(load->view);
        });
}

UILayer::LoadPointer UILayer::successorOf(const UIView* view) const {
    for (auto& load : loads)
        if (view && load->previousIdentity == view) return load;
    return nullptr;
}

// A view that another one is about to replace leaves its own predecessor to that one.
bool UILayer::passOn(const LoadPointer& load) {
    LoadPointer successor = successorOf(load->identity);
    if (!successor) return false;
    successor->previous = load->previous;
    successor->previousIdentity = load->previousIdentity;
    // The successor must wait for the view that is really leaving, not for this one that never
    // came.
    if (load->leaving) successor->leaving = load->leaving;
    return true;
}

UILayer::LoadPointer UILayer::loadOf(const UIView* view) const {
    for (auto& load : loads)
        if (load->identity == view) return load;
    return nullptr;
}
// True only for the first who ends a load; failLoad and cancelLoad rely on it to clean up once.
bool UILayer::close(const LoadPointer& load) { return std::erase(loads, load) > 0; }

void UILayer::viewDestroyed(UIView& view) {
    Failure gone(NonFatalException("View " + view.name() + " is gone"));
    if (LoadPointer load = loadOf(&view)) {
        // Rejecting the step leads to the handler of whoever began it, either failLoad or the one
        // in `restore`. Before that nobody listens to the step, so failLoad is called directly.
        if (load->hasBegun && load->step.isPending())
            load->step.reject(gone);
        else
            failLoad(load, gone);
    }
    // Gathered first, because ending a step may change `steps` while it is walked through.
    std::vector<std::pair<ViewPromise, bool>> open;
    for (auto& step : steps)
        if (step->view == &view) open.emplace_back(step->promise, step->kind == Step::Kind::Show);
    for (auto& [promise, isShow] : open) {
        endStep(promise);
        if (!promise.isPending()) continue;
        if (isShow)
            promise.reject(gone);
        else
            promise.resolve();  // it has left, if not as it should
    }
    // The reference to the destroyed view is empty by now, so the empty entry is the one to
    // remove.
    if (allowMultipleViews && loadedViews.Remove({}) && !currentView) makeNewestCurrent();
}

}
