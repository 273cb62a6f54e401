#pragma once
#include "ui/lists/Queue.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIView.h"

namespace Game {

// One level of the interface, into which views are loaded: one at a time, or one above the other. The layer loads,
// shows, hides and unloads them, keeps touches away meanwhile and remembers the way back.
//
// With one at a time, the old view is unloaded, the new one loaded, then the old one hidden and the new one shown. When
// the new one fails to load, the old one is loaded again in its place, with its data and the state that it had saved.
// When several views are asked for quickly, the last one stays. Every promise is settled, whatever happens.
//
// Views that a blueprint places right inside it, such as the pages of a screen with tabs, wait until `loadView` asks
// for them. With `cache` they can be loaded again. When the screen around them comes back, so does the page that it
// showed.
class UILayer : public Component {
public:
    // --- set by the blueprint
    bool allowHistory = false;
    bool allowMultipleViews = false;
    std::string defaultViewPath;
    Ref<UIView> defaultView;

    Event<UIView*> onViewBeginLoad, onViewLoaded, onViewShow, onViewDidShow, onViewHide, onViewDidHide,
        onViewBeginUnload, onViewUnloaded;

    // --- loading. With data this always makes a new view; without data it uses the one that was kept for this path.
    ViewPromise loadView(UIView* view, const ViewData& data = {}, bool reverseAnimation = false);
    ViewPromise addView(UIView* view, const ViewData& data = {}, bool reverseAnimation = false);
    ViewPromise addView(const std::string& path, const ViewData& data = {}, bool reverseAnimation = false);
    UIView* createViewFromPath(const std::string& path, const ViewData& data = {});  // none if it cannot be made

    // --- showing and hiding
    ViewPromise showView(UIView* view, bool reverseAnimation = false);
    ViewPromise showCurrentView() { return showView(currentView.get()); }
    ViewPromise hideView(UIView* view, bool reverseAnimation = false);
    ViewPromise hideCurrentView();
    void completeShowView(UIView* view);

    // --- unloading
    ViewPromise unloadView(UIView* view);  // without hiding it; if it is loading, as soon as it has loaded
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
    T* getView() const {  // for a layer with several views at a time
        for (auto& view : loadedViews)
            if (T* found = dynamic_cast<T*>(view.get())) return found;
        return nullptr;
    }

    // --- the way back; the newest entry is the last one
    ViewPromise goBack();
    std::vector<std::string> getHistory() const;
    std::vector<ViewData> getLoadDataStack() const;
    int getHistoryCount() const { return int(history.size()); }
    const std::string* getLastViewInHistory() const { return history.empty() ? nullptr : &history.back().path; }
    void removeLastViewFromHistory();
    void resetLayerHistory() { history.clear(); }
    // `newHistory` begins with the oldest path, but the arrays of data begin with the newest entry. If there are fewer
    // data than paths, the newest paths get none.
    void setHistory(const std::vector<std::string>& newHistory, const std::vector<ViewData>& newLoadDataStack = {},
                    const std::vector<ViewData>& newRestoreStateStack = {});

    UILayer();
    ~UILayer() override;
    void viewDestroyed(UIView& view);  // by other code; nobody waits for it any longer
    void created() override;
    void started() override;
    void destroyed() override;
    static void describe(Fields<UILayer>& f);

protected:
    static const ViewData& dataOf(const UIView& view) { return view.loadData; }  // what the view was opened with

private:
    struct Load;
    struct Step;
    using LoadPointer = std::shared_ptr<Load>;
    enum class Way { onward, mirrored, back, again };  // how a view comes; again: back, as the next view failed
    enum class StepKind { show, hide, unload };
    struct HistoryEntry {
        std::string path;
        ViewData loadData, savedState;  // only kept where players can go back
    };

    ViewPromise load(UIView* view, const ViewData& data, Way way);
    void proceed();
    void startLoad(const LoadPointer& load);
    void beginLoad(const LoadPointer& load);
    void finishLoad(const LoadPointer& load);
    void failLoad(const LoadPointer& load, const Failure& failure);
    void bringBack();
    static void bringBackInside(const UIView& view);
    void giveUp(const LoadPointer& load, const Failure& failure);
    void unloadUnseen(const LoadPointer& load);
    void record(const Load& load);
    void keep(UIView& view);
    LoadPointer loadOf(const UIView* view) const;
    bool close(const LoadPointer& load);  // false if it was closed before

    ViewPromise beginStep(StepKind kind, UIView& view, const char* promiseName);
    Step* stepOf(const ViewPromise& promise) const;
    Step* stepOf(StepKind kind, const UIView* view) const;
    void endStep(const ViewPromise& promise);
    void abandon(const Step& step, const Failure& gone);
    void beginShow(const ViewPromise& promise, bool reverse);
    void stopShow(const UIView& view);
    void finishHide(ViewPromise promise);  // by value, because the step that holds it ends meanwhile
    void beginUnload(const ViewPromise& promise);
    void hideLeaving(bool reverse);
    std::vector<UIView*> stayingViews() const;
    void leaveOthers(const Ref<UIView>& view);
    Routine inNextFrame(std::function<void()> call);
    InputLock lockFor(const char* prefix, const UIView& view, const ViewPromise& promise) const;

    Ref<UIView> currentView;                // the view that was loaded last, or is to be loaded
    Ref<UIView> leaving;                    // with one view at a time: stays visible until the next one has loaded
    SpecialQueue<Ref<UIView>> loadedViews;  // with several views at a time
    std::map<std::string, Ref<UIView>> loadedViewByName;
    std::vector<HistoryEntry> history;  // all views that were loaded, even if nobody can go back
    std::vector<LoadPointer> loads;     // running or waiting, in the order in which they were asked for
    std::vector<std::unique_ptr<Step>> steps;
};

}
