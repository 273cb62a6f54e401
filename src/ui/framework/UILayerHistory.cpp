/*
 * Tells which view counts as current and keeps the way back: paths, load data and saved states,
 * newest last. goBack reloads the second newest entry through addView and then trims the paths,
 * while the other methods edit the stacks without loading anything.
 */
#include "ui/framework/UILayerSteps.h"

// What a layer shows, and the way back.
namespace Qorvane {

UIView* UILayer::getCurrentView(bool includeUnloadedView) const {
    // The comparison leans on the order of the LoadState values.
    UIView* view = currentView.get();
    bool isThere = view && (view->loadState <= UIView::LoadState::PENDING_UNLOAD);
    return isThere || includeUnloadedView ? view : nullptr;
}

ViewPromise UILayer::goBack() {
    if (goingBack && goingBack->isPending()) return *goingBack;
    std::size_t count = viewHistory.size();
    if (!loads.empty()) return ViewPromise::rejected(NonFatalException("A view is being loaded"));
    if (count < 2 || viewLoadDataStack.size() < 2)
        return ViewPromise::rejected(NonFatalException("No more views in history"));
    ViewData current = viewLoadDataStack.back(), older = viewLoadDataStack.rbegin()[1];
    // Both entries come off because the load pushes the older one again: a, b, c becomes a, then
    // a, b.
    viewLoadDataStack.resize(viewLoadDataStack.size() - 2);
    // With count 3, the paths A, B, C become A, B, C, B once B has loaded; erasing the two in
    // front of the last leaves A, B.
    ViewPromise back = addView(std::string(viewHistory[count - 2]), older, true)
                           .then(this,
                                 [this, count](const Ref<UIView>& view) {
                                     // The load has put the path at the end once more.
                                     if (viewHistory.size() > count)
                                         viewHistory.erase(viewHistory.begin() + std::ptrdiff_t(count) - 2,
                                                           viewHistory.begin() + std::ptrdiff_t(count));
                                     return view;
                                 })
                           .catchError(this, [this, current, older](const Failure& failure) {
                               viewLoadDataStack.push_back(older);
                               viewLoadDataStack.push_back(current);
                               return ViewPromise::rejected(failure);
                           });
    // A second call meanwhile shares this promise, which settles after the repairs above.
    goingBack = back;
    return back;
}

void UILayer::removeLastViewFromHistory() {
    if (!allowHistory || viewHistory.empty()) return;
    if (!viewLoadDataStack.empty()) viewLoadDataStack.pop_back();
    if (!viewRestoreStateStack.empty()) viewRestoreStateStack.pop_back();
    viewHistory.pop_back();
}

void UILayer::resetLayerHistory() {
    viewHistory.clear();
    viewLoadDataStack.clear();
    viewRestoreStateStack.clear();
}

void UILayer::setHistory(std::vector<std::string> newHistory, const std::vector<ViewData>& newLoadDataStack,
                         const std::vector<ViewData>& newRestoreStateStack) {
    // The paths come first, since rebuilt cuts and pads to their number.
    viewHistory = std::move(newHistory);
    auto rebuilt = [&](const std::vector<ViewData>& given) {
        std::vector<ViewData> stack(given.begin(),
                                    given.begin() + std::ptrdiff_t(std::min(given.size(), viewHistory.size())));
        // Three paths with the data x, y, z, w lose w and get z, y, x.
        std::ranges::reverse(stack);
        stack.resize(viewHistory.size());
        return stack;
    };
    viewLoadDataStack = rebuilt(newLoadDataStack);
    viewRestoreStateStack = rebuilt(newRestoreStateStack);
}

}
