/*
 * Remembers example data by blueprint path, for opening one view alone: constructing a ViewExample
 * stores an entry, and `open` looks it up.
 */
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

constexpr std::string_view blueprintFolder = "Blueprints/";

struct Example {
    LayerType layer = LayerType::Screen;
    std::function<ViewData()> data;
};
// The map is made on first use, so constants in other files can register before `main`, whatever
// order they are constructed in.
std::map<std::string, Example>& examples() {
    static std::map<std::string, Example> all;
    return all;
}

std::string withFolder(std::string path) {
    return path.starts_with(blueprintFolder) ? path : std::string(blueprintFolder) + path;
}

}

ViewExample::ViewExample(std::string path, LayerType layer, std::function<ViewData()> data) {
    examples()[withFolder(std::move(path))] = {layer, std::move(data)};
}

ViewPromise ViewExample::open(std::string path) {
    path = withFolder(std::move(path));
    auto found = examples().find(path);
    if (found != examples().end())
        return UIManager::instance()->loadViewIntoLayer(path, found->second.layer,
                                                        found->second.data ? found->second.data() : ViewData());
    // `withFolder` has put a slash in front by now: "Modals/A" has become "Blueprints/Modals/A",
    // so it counts as a modal.
    const bool isModal = path.find("/Modals/") != path.npos;
    return UIManager::instance()->loadViewIntoLayer(path, isModal ? LayerType::Popups : LayerType::Screen);
}

}
