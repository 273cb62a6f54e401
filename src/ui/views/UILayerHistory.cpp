/*
 * Reports what a layer shows now and keeps its way back in `history`, where the last element is
 * the newest. `goBack` looks up the entry before the newest and loads it as `Way::back`, and
 * `record` then drops the newest entry instead of adding one.
 */
#include "ui/views/UILayerSteps.h"

// What a layer shows now, and its way back.
namespace Game {

UIView* UILayer::getCurrentView(bool includeUnloadedView) const {
    // A view whose load is running or waiting counts as there, even if its state is still that of
    // an earlier unload.
    UIView* view = currentView.get();
    bool isThere = view && (view->loadState <= UIView::LoadState::PENDING_UNLOAD || loadOf(view));
    return isThere || includeUnloadedView ? view : nullptr;
}

ViewPromise UILayer::goBack() {
    // A second call while the newest load is already a way back gets the same promise, so two
    // quick presses go back one step.
    if (!loads.empty())
        return loads.back()->way == Way::back ? loads.back()->caller
                                              : ViewPromise::rejected(NonFatalException("A view is being loaded"));
    if (!allowHistory || history.size() < 2)
        return ViewPromise::rejected(NonFatalException("No more views in history"));
    HistoryEntry before = history.rbegin()[1];
    UIView* view = createViewFromPath(before.path, before.loadData);
    if (view && view->loadState == UIView::LoadState::DONE_LOADING) {  // a kept view that was opened twice in a row
        removeLastViewFromHistory();
        return ViewPromise::resolved(view);
    }
    return load(view, before.loadData, Way::back);
}

// Only views that have loaded change the history, so a failed load leaves it as it was.
void UILayer::record(const Load& load) {
    const std::string& path = load.view->path;
    if (load.way == Way::again) return;
    // With A, B, C, going back to B removes C and leaves A, B. If the entry before the newest has
    // another path by now, the view is added like any other.
    if (load.way == Way::back && history.size() > 1 && history.rbegin()[1].path == path)
        history.pop_back();
    else
        history.push_back({path, allowHistory ? load.data : ViewData(), {}});
}

std::vector<std::string> UILayer::getHistory() const {
    std::vector<std::string> paths;
    for (auto& entry : history) paths.push_back(entry.path);
    return paths;
}
std::vector<ViewData> UILayer::getLoadDataStack() const {
    std::vector<ViewData> data;
    if (allowHistory)
        for (auto& entry : history) data.push_back(entry.loadData);
    return data;
}

void UILayer::removeLastViewFromHistory() {
    if (allowHistory && !history.empty()) history.pop_back();
}

void UILayer::setHistory(const std::vector<std::string>& newHistory, const std::vector<ViewData>& newLoadDataStack,
                         const std::vector<ViewData>& newRestoreStateStack) {
    history.clear();
    for (auto& path : newHistory) history.push_back({path, {}, {}});
    if (!allowHistory) return;
    // For paths A, B, C and data c, b the count is 2: A gets b, B gets c, and C keeps empty data.
    auto fill = [this](const std::vector<ViewData>& given, ViewData HistoryEntry::*member) {
        std::size_t count = std::min(given.size(), history.size());
        for (std::size_t i = 0; i < count; ++i) history[i].*member = given[count - 1 - i];
    };
    fill(newLoadDataStack, &HistoryEntry::loadData);
    fill(newRestoreStateStack, &HistoryEntry::savedState);
}

}
