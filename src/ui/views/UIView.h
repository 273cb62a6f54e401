#pragma once
#include "engine/interface/Group.h"
#include "engine/object/Event.h"
#include "ui/views/ViewData.h"

namespace Game {

using namespace engine;

class UILayer;
class UIView;
using ViewPromise = Promise<Ref<UIView>>;

// The base of every screen, modal, panel and in-match interface. Its layer calls these methods, in this order:
//     beginLoad, afterLoad, show, didShow ... saveState, beginUnload, hide, didHide, afterUnload
// A step that gets a promise is over when that promise is settled, not when the method returns. Views inside a view
// load and unload with it. Overrides call the base unless a line here says otherwise.
class UIView : public Component {
public:
    enum class LoadState { NONE, LOADING, DONE_LOADING, PENDING_UNLOAD, UNLOADING, DONE_UNLOADING };

    // --- set by the blueprint
    bool autoShowHide = true;  // shown as soon as it has loaded
    bool cache = false;        // kept for the next time when it leaves
    bool lockOnLoad = true;    // no touches while it loads, appears or leaves
    bool doNotControlCanvasGroup = false;
    Event<> onShow, onHide;

    // --- set by its layer
    std::string path;  // of its blueprint
    Ref<UILayer> layer;

    bool isShowing = false;    // from the start of its show to the start of its hide
    bool doneShowing = false;  // the show is over
    LoadState loadState = LoadState::NONE;
    Ref<UIView> parentView;        // known before a child's `created`
    Ref<CanvasGroup> canvasGroup;  // of its own node

    virtual Promise<> loadChildren(const ViewData& data, const ViewData& restoreState);
    // `restoreState` is the result of saveState when the player comes back to this view. An override either calls the
    // base or settles `loadPromise` itself.
    virtual void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState);
    virtual void afterLoad();
    virtual void beginShow();
    virtual void show(bool reverseAnimation);
    virtual void show(const ViewPromise& showPromise, bool reverseAnimation);
    virtual void didShow() { doneShowing = true; }
    virtual void beginHide();
    virtual void hide(bool reverseAnimation);  // leaves the opacity as it is
    virtual void hide(const ViewPromise& hidePromise, bool reverseAnimation);
    virtual void didHide() {}
    virtual Promise<> unloadChildren();
    virtual void beginUnload(const ViewPromise& unloadPromise);  // release subscriptions, timers and tweens here
    virtual ViewData saveState() { return {}; }
    virtual void afterUnload();

    // The load waits for this promise too. Call it before the base's beginLoad.
    void addLoadDependency(Promise<> dependency) { loadDependencies.push_back(std::move(dependency)); }
    template <class T>
    requires(!std::is_void_v<T>) void addLoadDependency(const Promise<T>& dependency) {
        addLoadDependency(dependency.then([](const T&) {}));
    }

    void created() override;
    void destroyed() override;
    static void describe(Fields<UIView>& f);

protected:
    void setAlpha(float alpha);
    void setReceivesTouches(bool receives);
    std::vector<Ref<UIView>> childViews;

private:
    friend class UILayer;
    bool isValidChild(const UIView& candidate) const;
    Routine loadChild(Ref<UIView> child, ViewPromise promise, ViewData data, ViewData restoreState);
    void leaveOut(const Ref<UIView>& child);
    void startHiding();

    std::vector<Promise<>> loadDependencies;
    std::vector<RoutineId> childLoads;  // they begin in the next frame
    // Used by its layer: the data that it was loaded with, and what it saved when it began to leave.
    ViewData loadData, savedState;
};

namespace detail {
// An exception that the view throws rejects the promise of its step.
template <class F>
void attempt(const ViewPromise& step, F call) {
    try {
        call();
    } catch (...) {
        step.rejectIfPending(Failure::current());
    }
}
}

inline bool isLeaving(const UIView& view) { return view.loadState >= UIView::LoadState::PENDING_UNLOAD; }

// The class name of a view on a layer, such as "SplashController", for code that may not know the class. Empty for
// none.
inline std::string classOf(const UIView* view) {
    const ComponentInfo* known = view ? findComponentClass(typeid(*view)) : nullptr;
    return known ? known->name : "";
}

}
