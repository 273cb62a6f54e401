#pragma once
#include "ui/views/AwaitedLoadData.h"
#include "ui/views/UIManager.h"

namespace Game {

// A screen whose opener waits until it has closed. The back key closes it as its button does. Whatever ends the screen,
// the opener goes on.
//     openAwaited(BlueprintPaths::StandingsModal, LayerType::Screen, StandingsLoadData{...}).then(...)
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

// Opens the screen and gives `closed` back. On the layer of screens it replaces the current screen. One that cannot be
// loaded counts as closed.
Promise<> openUntil(const Promise<>& closed, const std::string& path, LayerType layer, const ViewData& data);

template <std::derived_from<AwaitedLoadData> Data>
Promise<> openAwaited(const std::string& path, LayerType layer, Data data) {
    const Promise<> closed(path + " is open");
    data.hidePromise = closed;
    return openUntil(closed, path, layer, ViewData(std::move(data)));
}

}
