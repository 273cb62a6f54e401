#pragma once
#include "ui/views/UIManager.h"
#include "ui/views/ViewData.h"

namespace Game {

// A screen whose opener waits until it has closed. The back key closes it as its button does. Whatever ends the screen,
// the opener goes on.
//     openAwaited(standingsModal, {...}).then(...)
class AwaitedScreen : public UIScreen {
public:
    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;
    static void describe(Fields<AwaitedScreen>& f) { f.inherit<UIScreen>(); }

protected:
    std::optional<Promise<>> hidePromise;  // may be handed on to a screen that is opened in its place
    void end();
};

namespace detail {
Promise<> openUntil(const Promise<>& closed, const char* path, LayerType layer, const ViewData& data);
}

// Opens the screen and resolves when it has closed. On the layer of screens it replaces the current screen. One that
// cannot be loaded counts as closed.
template <class Data, OpensWindow<Data> Given = RecordOf<Data>>
Promise<> openAwaited(const Window<Data>& window, Given data) {
    if (!data.hidePromise) data.hidePromise = Promise<>(std::string(window.path) + " is open");
    return detail::openUntil(*data.hidePromise, window.path, window.layer, ViewData(data));
}

}
