#pragma once
#include "ui/framework/InputLockManager.h"
#include "ui/framework/UIView.h"
#include "ui/framework/lists/SpecialQueue.h"

namespace Qorvane {

// One level of the interface, into which views are loaded: one at a time, or one above the other. It takes them through
// their life, keeps touches away meanwhile and remembers the way back.
//
// The old view is unloaded, the new one loaded, then the old one hidden and the new one shown. When the new one fails
// to load, the old one is loaded again where it stands, with its data and the state that it had saved; only then the
// caller hears of the failure.
class UILayer : public Component {
public:
    // --- set by the blueprint
    bool allowHistory = false;
    bool allowMultipleViews = false;
    std::string defaultViewPath;
    Ref<UIView> defaultView;

    Event<UIView*> onViewBeginLoad, onViewLoaded, onViewShow, onViewDidShow, onViewHide, onViewDidHide,
        onViewBeginUnload, onViewUnloaded;

    // --- loading. Any data makes a new view; without data the one that is kept for this path serves again.
    ViewPromise loadView(UIView* view, const ViewData& data = {}, bool reverseAnimation = false);
    ViewPromise addView(UIView* view, const ViewData& data = {}, bool reverseAnimation = false);
    ViewPromise addView(const std::string& path, const ViewData& data = {}, bool reverseAnimation = false);
    UIView* createViewFromPath(const std::string& path, const ViewData& data = {});  // none when it cannot be made

    // --- showing and hiding
    ViewPromise showView(UIView* view, bool reverseAnimation = false);
    ViewPromise showCurrentView() { return showView(currentView.get()); }
    ViewPromise hideView(UIView* view, bool reverseAnimation = false);
    ViewPromise hideCurrentView();
    void completeShowView(UIView* view);

    // --- unloading
    ViewPromise unloadView(UIView* view);  // without hiding it
    Promise<> unloadAndHideView(UIView* view, bool reverseAnimation = false);
    Promise<> unloadAndHideCurrentView();
    Promise<> unloadAndHideAllViews();
    Promise<> unloadAndHideUIViews(const std::vector<UIView*>& views);
    Promise<std::vector<Ref<UIView>>> unloadAllViews(bool disableAutoHide = false);
    Promise<> hideAndDestroyView(UIView* view, bool reverseAnimation = false);
    void completeUnload(UIView* view);  // the last step: destroys it, or keeps it for the next time

    // --- what is there
    UIView* getCurrentView(bool includeUnloadedView = false) const;
    template <class T>
    T* getView() const {  // of several at a time
        for (auto& view : loadedViews)
            if (T* found = dynamic_cast<T*>(view.get())) return found;
        return nullptr;
    }

    // --- the way back: paths and load data of the views that were loaded, the newest last
    ViewPromise goBack();
    std::vector<std::string>& getHistory() { return viewHistory; }
    std::vector<ViewData>& getLoadDataStack() { return viewLoadDataStack; }
    int getHistoryCount() const { return int(viewHistory.size()); }
    const std::string* getLastViewInHistory() const { return viewHistory.empty() ? nullptr : &viewHistory.back(); }
    void removeLastViewFromHistory();
    void resetLayerHistory();
    // The first of the arrays' elements ends up as the newest but for the entries that they do not reach.
    void setHistory(std::vector<std::string> newHistory, const std::vector<ViewData>& newLoadDataStack = {},
                    const std::vector<ViewData>& newRestoreStateStack = {});

    ~UILayer() override;
    void viewDestroyed(UIView& view);  // by somebody else; nobody waits for it any longer
    void created() override;
    void started() override;
    void destroyed() override;
    static void describe(Fields<UILayer>& f);

private:
    struct Load;
    using LoadPointer = std::shared_ptr<Load>;
    struct Step;

    LoadPointer loadOf(const UIView* view) const;
    bool close(const LoadPointer& load);  // false when it was closed before
    void awaitPrevious(const LoadPointer& load);
    void startLoad(const LoadPointer& load);
    void beginLoad(const LoadPointer& load);
    void finishLoad(const LoadPointer& load);
    void failLoad(const LoadPointer& load, const Failure& failure);
    void cancelLoad(const LoadPointer& load);
    void forget(const LoadPointer& load);
    void restore(Ref<UIView> previous, std::function<void()> tell);
    void finishRestore(const LoadPointer& load);
    LoadPointer successorOf(const UIView* view) const;
    bool passOn(const LoadPointer& load);
    void hideAndComplete(Ref<UIView> view, bool reverse);
    void runQueuedUnload(const ViewPromise& queued, Ref<UIView> view);
    std::optional<ViewPromise> takeQueuedUnload(const UIView* view);

    Step& beginStep(int kind, UIView& view, const char* promiseName);
    Step* stepOf(const ViewPromise& promise);
    void endStep(const ViewPromise& promise);
    void beginShow(Ref<UIView> view, const ViewPromise& promise, bool reverse);
    void beginUnload(Ref<UIView> view, const ViewPromise& promise);
    void makeNewestCurrent();
    Routine inNextFrame(std::function<void()> call);
    InputLock lockFor(const char* prefix, const UIView& view, const ViewPromise& promise) const;

    Ref<UIView> currentView;
    SpecialQueue<Ref<UIView>> loadedViews;  // with several views at a time
    std::vector<std::string> viewHistory;   // also where nobody can go back
    std::vector<ViewData> viewLoadDataStack, viewRestoreStateStack;
    std::map<std::string, Ref<UIView>> loadedViewByName;
    std::vector<LoadPointer> loads;                                    // under way
    std::vector<std::unique_ptr<Step>> steps;                          // shows, hides and unloads under way
    std::vector<std::pair<const UIView*, ViewPromise>> queuedUnloads;  // of views that are still loading
    std::optional<ViewPromise> goingBack;
};

}
