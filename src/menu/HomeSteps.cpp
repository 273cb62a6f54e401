/*
 * Tells whether the main menu is free, and waits for a step there without letting a silent one
 * hold up the others.
 */
#include "menu/HomeSteps.h"

#include "engine/world/World.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

static constexpr double longestSilence = 3;  // seconds

UIView* openHome() {
    // Gives none, too, while there is no UIManager or no screen layer.
    const auto* interface = UIManager::instance();
    const UILayer* screens = interface ? interface->getUILayer(LayerType::Screen) : nullptr;
    UIView* screen = screens ? screens->getCurrentView() : nullptr;
    return screen && screen->path == mainMenuScreen && isFreeForWindow(*screen) ? screen : nullptr;
}

Routine untilOver(Promise<> step) {
    const auto& time = World::current().time;
    for (double since = time.real; step.isPending(); co_await nextFrame()) {
        // A covered home restarts the count, so time spent in a window is no silence.
        if (!openHome()) since = time.real;
        if (time.real - since > longestSilence) co_return;
    }
    co_await step;
}

}
