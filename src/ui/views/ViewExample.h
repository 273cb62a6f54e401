#pragma once
#include "ui/views/UIManager.h"

namespace Game {

// The data with which a view opens when a developer asks for this view alone, by `render live` or `./play --screen`. It
// stands in the feature that the view belongs to:
//
//     const ViewExample stageExample(stageModal, [] { return ViewData(StageLoadData{.stageId = "heron-3"}); });
//
// A view without an example opens without data: as a popup if its blueprint lies in Modals/, otherwise as a screen.
class ViewExample {
public:
    ViewExample(std::string path, LayerType layer, std::function<ViewData()> data = {});
    template <class Data>
    explicit ViewExample(const Window<Data>& window, std::function<ViewData()> data = {})
        : ViewExample(window.path, window.layer, std::move(data)) {}

    static ViewPromise open(std::string path);
};

// The view that the game begins with instead of its first hole, if one is set before the start.
struct FirstView {
    std::string path;
    std::optional<ViewPromise> opened;  // none until the start has come that far
};

}
