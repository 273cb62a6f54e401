/*
 * Queues windows that screens ask for and opens them one at a time on the popups level.
 * `detail::openOver` adds a request to a component on the UIManager's node, whose `update` drops
 * front requests with a lost screen and then opens the front one when `isFreeForWindow` agrees. A
 * hidden window, a failed load or a lost screen leads to `end`, which settles the promise and
 * makes room for the next request.
 */
#include "ui/views/WindowOver.h"

#include <deque>

#include "core/Failures.h"
#include "engine/interface/Button.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

bool isThere(const UIView* screen) { return screen && screen->isShowing && !isLeaving(*screen); }

// Stands beside the interface, because screens come and go.
class ComingWindows : public Component {
public:
    Promise<> add(UIView& screen, const std::string& path, const ViewData& data) {
        return windows.emplace_back(Window{&screen, path, data, Promise<>("window over " + screen.name())}).closed;
    }
    // Looks at the front request only; one further back whose screen has gone is rejected when it
    // gets to the front.
    void update() override {
        while (!windows.empty() && !isThere(windows.front().screen.get())) end(End::PlayerLeft);
        if (!windows.empty() && !isOpen && isFreeForWindow(*windows.front().screen)) open();
    }
    void destroyed() override {
        while (!windows.empty()) end(End::PlayerLeft);
    }

private:
    struct Window {
        Ref<UIView> screen;
        std::string path;
        ViewData data;
        Promise<> closed;
    };

    enum class End { Closed, PlayerLeft };

    // `isOpen` is set before the load starts, because `view` stays empty until it is done and
    // `update` would otherwise open the same window again.
    void open() {
        isOpen = true;
        auto& popups = *UIManager::instance()->getUILayer(LayerType::Popups);
        popups.onViewDidHide.subscribe(this, [this](UIView* hidden) {
            if (hidden == view.get()) end(End::Closed);
        });
        // The promise tells the callbacks whether their request still exists. If the player leaves
        // during the load, the front may already be another request, so a late view is closed
        // instead of being stored in `view`, and a late failure is ignored.
        const Promise<> closed = windows.front().closed;
        UIManager::instance()
            ->loadViewIntoLayer(windows.front().path, LayerType::Popups, windows.front().data)
            .then(this,
                  [this, closed](const Ref<UIView>& loaded) {
                      if (closed.isPending())
                          view = loaded;
                      else
                          close(loaded);
                  })
            .catchError(this, [this, closed](const Failure&) {
                if (closed.isPending()) end(End::Closed);
            });
    }
    static void close(const Ref<UIView>& window) {
        if (window && !isLeaving(*window)) window->layer->unloadAndHideView(window.get()).ifPossible();
    }
    // Needs a request in the queue. The queue, `view` and the subscription are cleared before the
    // window is closed and the promise settled, so the hide of this window cannot end the next
    // request.
    void end(End how) {
        const Promise<> closed = windows.front().closed;
        windows.pop_front();
        const Ref<UIView> window = std::exchange(view, {});
        if (std::exchange(isOpen, false) && UIManager::instance())
            UIManager::instance()->getUILayer(LayerType::Popups)->onViewDidHide.unsubscribe(this);
        if (how == End::Closed) return closed.resolve();
        close(window);
        closed.reject(NonFatalException("The player has left"));
    }

    std::deque<Window> windows;  // the first one is open, or waits until it can open
    bool isOpen = false;
    Ref<UIView> view;  // the view of the first one, once it has loaded
};
const ComponentClass<ComingWindows> comingWindowsClass("ComingWindows");

}

bool isFreeForWindow(const UIView& screen) {
    const auto* interface = UIManager::instance();
    const auto* locks = InputLockManager::instance();
    if (!interface || !locks || locks->isLocked() || !isThere(&screen)) return false;
    if (screen.layer && screen.layer->getCurrentView() != &screen) return false;
    for (const Button* button : screen.node().findAllBelow<Button>())
        if (button->isWorking()) return false;
    for (LayerType above : {LayerType::Popups, LayerType::FTUE, LayerType::FatalMessage}) {
        const UILayer* layer = interface->getUILayer(above);
        if (layer && layer->getCurrentView(true)) return false;
    }
    return true;
}

Promise<> detail::openOver(UIView& screen, const char* path, const ViewData& data) {
    return UIManager::instance()->node().getOrAdd<ComingWindows>().add(screen, path, data);
}

}
