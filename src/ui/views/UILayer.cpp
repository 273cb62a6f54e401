#include "ui/views/UILayer.h"

#include "assets/AssetManager.h"
#include "ui/views/UILayerSteps.h"

// How a layer loads its views.
namespace Game {

const ComponentClass<UILayer> uiLayerClass("UILayer");

UILayer::UILayer() = default;
UILayer::~UILayer() = default;

void UILayer::describe(Fields<UILayer>& f) {
    f.optional("allowHistory", &UILayer::allowHistory);
    f.optional("allowMultipleViews", &UILayer::allowMultipleViews);
    f.optional("defaultViewPath", &UILayer::defaultViewPath);
    f.optional("defaultView", &UILayer::defaultView);
}

// Views that a blueprint places here, such as the pages of a screen with tabs, wait until they are asked for.
void UILayer::created() {
    const bool isPreview = world().part<Blueprints>().isPreview;  // a preview loads nothing and shows the first page
    UIView* shown = isPreview ? defaultView.get() : nullptr;
    for (Node* child : node().children()) {
        UIView* view = child->get<UIView>();
        if (!view || view->layer) continue;
        view->layer = this;
        if (isPreview && !shown) shown = view;
        child->setActive(view == shown);
    }
}

void UILayer::started() {
    if (world().part<Blueprints>().isPreview) {
        if (!defaultViewPath.empty()) createViewFromPath(constructTemplatePath(defaultViewPath));
        return;
    }
    if (!defaultViewPath.empty()) loadView(createViewFromPath(constructTemplatePath(defaultViewPath)));
    if (defaultView) addView(defaultView.get());
}

void UILayer::destroyed() {
    const Failure gone(NonFatalException("Layer " + name() + " is gone"));
    for (auto& load : std::exchange(loads, {})) {
        load->lock.release();
        load->caller.reject(gone);
        if (load->unload) load->unload->resolve();
    }
    while (!steps.empty()) abandon(*steps.front(), gone);
}

UIView* UILayer::createViewFromPath(const std::string& path, const ViewData& data) {
    auto kept = loadedViewByName.find(path);
    if (!data && kept != loadedViewByName.end() && kept->second) {
        UIView& view = *kept->second;
        if (!isLeaving(view)) return &view;
        if (view.loadState == UIView::LoadState::DONE_UNLOADING) {
            view.node().setSiblingIndex(node().children().size() - 1);  // in front, like a new view
            return &view;
        }
    }
    Node* made = makeFromTemplate(world(), path, &node());
    UIView* view = made ? made->get<UIView>() : nullptr;
    if (!made && !world().part<Blueprints>().exists(path))
        tellContentMistake("blueprints/" + path + ".blueprint: is missing");
    if (!view) {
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
    return load(view, data, reverseAnimation ? Way::mirrored : Way::onward);
}

ViewPromise UILayer::load(UIView* view, const ViewData& data, Way way) {
    if (!view) {
        ViewPromise none("NullViewPromise");
        none.reject(std::logic_error("Can't load null view"));
        return none;
    }
    if (view->loadState == UIView::LoadState::LOADING || view->loadState == UIView::LoadState::DONE_LOADING) {
        ViewPromise already(view->name() + "AlreadyLoadedPromise");
        already.resolve(view);
        return already;
    }
    if (LoadPointer same = loadOf(view)) return same->caller;
    if (Step* hide = stepOf(StepKind::hide, view)) {
        if (!view->cache) return ViewPromise::rejected(NonFatalException("View " + view->name() + " is unloading"));
        finishHide(hide->promise);  // the hide ends, and the view comes back at once
    }

    auto load = std::make_shared<Load>(view, data, way, name() + "LoadPromise");
    std::vector<LoadPointer> overtaken = loads;
    loads.push_back(load);
    Ref<UIView> previous = std::exchange(currentView, view);
    if (allowMultipleViews) {
        loadedViews.Enqueue(view);
        startLoad(load);
    } else {
        if (previous && previous->loadState == UIView::LoadState::DONE_LOADING) leaving = previous;
        for (auto& each : overtaken) unloadView(each->view.get());
        proceed();
    }
    return load->caller;
}

// For a layer with one view at a time, does the steps in order: first all running loads finish, then the current view
// is unloaded, then the view that was asked for last is loaded. Called whenever one of these steps is over.
void UILayer::proceed() {
    if (allowMultipleViews || stepOf(StepKind::unload, leaving.get())) return;
    if (std::ranges::any_of(loads, &Load::hasStarted)) return;
    if (loads.empty()) return hideLeaving(false);  // the view that was to follow has been closed

    LoadPointer next = loads.back();
    if (next->way != Way::again && leaving && leaving->loadState == UIView::LoadState::DONE_LOADING)
        unloadView(leaving.get())
            .then(this, [this] { proceed(); })
            .catchError(this, [this, next](const Failure& failure) { failLoad(next, failure); });
    else
        startLoad(next);
}

void UILayer::startLoad(const LoadPointer& load) {
    UIView* view = load->view.get();
    if (!view) return;                    // its end is reported before the frame is over
    if (!InputLockManager::instance()) {  // the interface is ending
        close(load);
        return load->caller.reject(NonFatalException("The interface is not there"));
    }
    load->hasStarted = true;
    if (view->lockOnLoad) load->lock = lockFor("LOAD_VIEW_LOCK_", *view, load->caller);
    view->node().setActive(true);
    if (load->way == Way::again)
        beginLoad(load);
    else
        load->routine = startRoutine(inNextFrame([this, load] { beginLoad(load); }));
}

void UILayer::beginLoad(const LoadPointer& load) {
    load->routine = 0;
    UIView* view = load->view.get();
    if (!view || loadOf(view) != load) return;
    ViewData restoreState;
    bool isStillThere = leaving == view;  // asked for again before the next view has come
    if (isStillThere) leaving = {};
    if (load->way == Way::again) {
        restoreState = view->savedState;
    } else if (view->loadState == UIView::LoadState::LOADING || view->loadState == UIView::LoadState::DONE_LOADING) {
        close(load);  // something else has already loaded it
        load->lock.release();
        load->caller.resolve(view);
        return proceed();
    } else if (isLeaving(*view) && !isStillThere &&
               !(view->loadState == UIView::LoadState::DONE_UNLOADING && view->cache)) {
        return failLoad(load, NonFatalException("View " + view->name() + " is unloading"));
    } else if (load->way != Way::onward && allowHistory && history.size() > 1) {
        const auto before = history.rbegin() + 1;
        if (before->path == view->path) restoreState = before->savedState;
    }
    load->hasBegun = true;
    startRoutine(Load::untilTooLong(this, load));
    view->loadData = load->data;
    detail::attempt(load->step, [&] {
        if (load->way != Way::again) onViewBeginLoad(view);
        view->beginLoad(load->step, load->data, restoreState);
    });
    std::weak_ptr<Load> begun = load;  // the load holds the promise
    load->step
        .then(this,
              [this, begun] {
                  if (LoadPointer load = begun.lock()) finishLoad(load);
              })
        .catchError(this, [this, begun](const Failure& failure) {
            if (LoadPointer load = begun.lock()) failLoad(load, failure);
        });
}

void UILayer::finishLoad(const LoadPointer& load) {
    Ref<UIView> view = load->view;
    if (!view || loadOf(view.get()) != load) return;
    std::vector<HistoryEntry> before = history;
    try {
        if (!load->unload) record(*load);
        keep(*view);
        view->afterLoad();
    } catch (...) {
        history = std::move(before);
        return failLoad(load, Failure::current());
    }
    if (!close(load)) return;
    if (load->unload) return unloadUnseen(load);

    bringBackInside(*view);
    bool isReverse = load->way == Way::mirrored || load->way == Way::back;
    hideLeaving(isReverse);
    if (view && load->way == Way::again && view->isShowing)
        view->show(false), completeShowView(view.get());
    else if (view && (view->autoShowHide || isReverse))
        showView(view.get(), isReverse);
    load->lock.release();
    if (view && load->way != Way::again) onViewLoaded(view.get());
    load->caller.resolve(view);
}

// Unloads at once a view that was closed or overtaken by another one while it was loading. The player cannot go back to
// a view that was overtaken.
void UILayer::unloadUnseen(const LoadPointer& load) {
    Ref<UIView> view = load->view;
    load->lock.release();
    if (load->way == Way::again) leaving = view;  // it stays visible until the next view has come
    load->caller.resolve(view);
    unloadView(view.get()).catchError(this, [view](const Failure&) { return view; }).then(this, [this, load, view] {
        if (leaving != view) completeUnload(view.get());
        load->unload->resolve(view);
        proceed();
    });
}

// The previous view comes back, unless another one is to follow.
void UILayer::failLoad(const LoadPointer& load, const Failure& failure) {
    if (!close(load)) return proceed();
    if (loads.empty() || loads.back()->hasBegun) bringBack();
    giveUp(load, failure);
}

void UILayer::bringBack() {
    if (!leaving) return;
    currentView = leaving;
    if (leaving->loadState == UIView::LoadState::DONE_LOADING)
        leaving = {};  // it could not be unloaded
    else
        loads.push_back(std::make_shared<Load>(leaving.get(), leaving->loadData, Way::again, name() + "LoadPromise"));
}

// Brings back what a layer inside the view showed when the view left.
void UILayer::bringBackInside(const UIView& view) {
    UILayer* nested = view.node().findBelow<UILayer>();
    if (!nested || !nested->loads.empty()) return;
    nested->bringBack();
    nested->proceed();
}

void UILayer::giveUp(const LoadPointer& load, const Failure& failure) {
    if (load->routine) stopRoutine(load->routine);
    if (load->way == Way::again)
        leaving = load->view;
    else
        completeUnload(load->view.get());
    proceed();
    load->lock.release();
    load->caller.reject(NonFatalException(failure.message(), failure));
    if (load->unload) load->unload->resolve(load->view);
}

void UILayer::hideLeaving(bool reverse) {
    Ref<UIView> view = std::exchange(leaving, {});
    if (!view) return;
    view->loadState = UIView::LoadState::UNLOADING;  // also a view that failed to load again
    hideAndDestroyView(view.get(), reverse).ifPossible();
}

UILayer::LoadPointer UILayer::loadOf(const UIView* view) const {
    auto found = std::ranges::find(loads, view, &Load::identity);
    return found == loads.end() ? nullptr : *found;
}
bool UILayer::close(const LoadPointer& load) { return std::erase(loads, load) > 0; }

// Keeps a view for the next time that its path is asked for. An older view with the same path is destroyed.
void UILayer::keep(UIView& view) {
    if (view.path.empty()) return;
    Ref<UIView>& kept = loadedViewByName[view.path];
    if (kept && kept != &view && kept->loadState == UIView::LoadState::DONE_UNLOADING && !loadOf(kept.get()))
        kept->node().destroy();
    kept = view;
}

void UILayer::abandon(const Step& step, const Failure& gone) {
    const ViewPromise promise = step.promise;
    const bool isShow = step.kind == StepKind::show;
    endStep(promise);
    if (!promise.isPending()) return;
    if (isShow)
        promise.reject(gone);
    else
        promise.resolve();  // the view has left, even if something went wrong
}

void UILayer::viewDestroyed(UIView& view) {
    Failure gone(NonFatalException("View " + view.name() + " is gone"));
    if (LoadPointer load = loadOf(&view)) failLoad(load, gone);
    for (auto kind : {StepKind::show, StepKind::hide, StepKind::unload})
        if (Step* step = stepOf(kind, &view)) abandon(*step, gone);
    leaveOthers({});
}

}
