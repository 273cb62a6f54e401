/*
 * Keeps an opener waiting on one shared promise. openUntil starts the load and returns the
 * promise, beginLoad takes it from the data, and closed resolves it through end.
 */
#include "ui/views/AwaitedScreen.h"

#include "ui/views/FlowManager.h"

namespace Game {

void AwaitedScreen::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    if (const auto* opened = data.as<AwaitedLoadData>()) hidePromise = opened->hidePromise;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

Promise<> AwaitedScreen::onBackButton() {
    dismiss();
    // Resolves at once, apart from hidePromise, which waits for closed.
    return Promise<>::resolved();
}

void AwaitedScreen::end() {
    // Emptied before resolving, so that a second end, or code that the promise wakes, finds
    // nothing left to resolve.
    const auto promise = std::exchange(hidePromise, std::nullopt);
    if (promise) promise->resolveIfPending();
}
void AwaitedScreen::closed() {
    if (UIManager::instance()) end();  // when the whole game ends, no opener goes on
}

Promise<> detail::openUntil(const Promise<>& closed, const char* path, LayerType layer, const ViewData& data) {
    const auto failed = [closed](const Failure&) { closed.resolveIfPending(); };
    if (layer == LayerType::Screen && FlowManager::instance())
        FlowManager::instance()->loadFrontEndScreen({path, data}).catchError(detached(failed));
    else
        UIManager::instance()
            ->loadViewIntoLayer(path, layer, data)
            .then([](const Ref<UIView>&) {})
            .catchError(detached(failed));
    return closed;
}

}
