/*
 * Each look takes the first window that has finished showing, fatal messages before popups before
 * screens, and restarts the clock and the key count whenever that window is another one than
 * before.
 */
#include "app/UnattendedStart.h"

#include "app/StartupManager.h"
#include "engine/input/Input.h"
#include "ui/views/UIManager.h"

namespace Game {

static constexpr double timePerKey = 0.5, longestWait = 2;  // seconds that a window has stood

static UIView* windowOnShow() {
    auto* interface = UIManager::instance();
    for (LayerType type : {LayerType::FatalMessage, LayerType::Popups, LayerType::Screen}) {
        auto* layer = interface ? interface->getUILayer(type) : nullptr;
        UIView* view = layer ? layer->getCurrentView() : nullptr;
        if (view && view->doneShowing) return view;
    }
    return nullptr;
}

UnattendedStart::State UnattendedStart::look() {
    if (StartupManager::gameReady()) return State::Over;
    World& world = World::current();
    if (UIView* now = windowOnShow(); window.get() != now) window = now, since = world.time.real, keys = 0;
    if (!window) return State::UnderWay;
    const double stood = world.time.real - since;
    if (stood > longestWait) return State::Waiting;
    // Keys go out once a window has stood for more than 0.5, 1 and 1.5 seconds. A fourth would
    // need more than 2, when the line above already answers Waiting.
    if (stood > timePerKey * (keys + 1)) {
        ++keys;
        for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp})
            world.part<Input>().push({.kind = kind, .key = Key::Back});
    }
    return State::UnderWay;
}

}
