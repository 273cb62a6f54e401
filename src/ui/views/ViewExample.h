#pragma once
#include "ui/views/UIManager.h"

namespace Game {

// What a view is opened with when a developer asks for it alone, by `render live` or `./play --screen`. It lies in the
// feature of the view:
//
//     const ViewExample stageExample("Screens/Stages/StageScreen", LayerType::Screen,
//                                    [] { return ViewData(StageData{.title = "Heron Lake"}); });
//
// A view without one opens without data: what lies in Modals/ among the popups, all else as a screen.
class ViewExample {
public:
    ViewExample(std::string path, LayerType layer, std::function<ViewData()> data);

    static ViewPromise open(std::string path);
};

// Where the game begins instead of its first hole, when somebody sets it before the start.
struct FirstView {
    std::string path;
    std::optional<ViewPromise> opened;  // none before the start has come that far
};

}
