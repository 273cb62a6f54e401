/*
 * Registers the testers' button groups at the start, and a step that puts the menu's own button on
 * the debug layer. With testers off, neither happens.
 */
#include "app/FeatureStart.h"
#include "debug/DebugButtons.h"
#include "engine/blueprint/Blueprint.h"
#include "ui/views/UIManager.h"

namespace Game {

const Feature testersFeature("testers", [](FeatureStart& game) {
    if (!game.testers.areOn) return;
    addAccountButtons(game.testers);
    addWalletButtons(game.testers);
    addRoundButtons(game.testers);
    addHoleButtons(game.testers);
    // `UIManager` is looked up when the step runs, not here.
    game.steps.behindTheMenu.push_back([] {
        auto& level = *UIManager::instance()->getUILayer(LayerType::Debug);
        Blueprint::load(World::current(), "Blueprints/Components/DebugHudButton")->instantiate(&level.node());
    });
});

}
