/*
 * Checks that the switch for shot arcs is offered in a battle, writes its state to the user's
 * client settings and takes it from there when the view is built anew. In a single player mode it
 * stays hidden.
 */
#include "play/ui/ShotArcToggle.h"

#include <gtest/gtest.h>

#include "account/OnePlayer.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Canvas.h"
#include "play/PlayedHole.h"
#include "play/SampleMode.h"

namespace Game {

TEST(ShotArcToggle, HidesTheArcsOfABattleForGood) {
    PlayedHole game;
    auto player = std::make_shared<OnePlayer>();
    auto& settings = player->user->clientSettings = std::make_shared<GlobalSettings>();
    ServiceLocator::instance()->registerService<UserServiceApi>(player);
    SampleMode mode(GameModeKind::Battle);
    Node& canvas = Node::create("canvas");
    canvas.add<Canvas>();
    auto make = [&]() -> ShotArcToggle& {
        Node& view = Blueprint::load(game.world, "Screens/Gameplay/States/AimSwingStateUI")->instantiate(&canvas);
        // The search has to include inactive nodes, since the switch of the last check is hidden
        // and would otherwise not be found.
        return *view.findBelow<ShotArcToggle>(Inactive::Include);
    };
    ShotArcToggle& shown = make();
    EXPECT_TRUE(shown.node().isActive());
    Toggle& toggle = *shown.node().findBelow<Toggle>(Inactive::Include);
    EXPECT_TRUE(toggle.isOn()) << "arcs are shown";
    toggle.setOn(false);
    EXPECT_FALSE(settings->showShotArcs);
    EXPECT_FALSE(make().node().findBelow<Toggle>(Inactive::Include)->isOn()) << "next time, too";
    // The first mode still exists here; the new view goes by the one made last.
    SampleMode practice(GameModeKind::SinglePlayer);
    EXPECT_FALSE(make().node().isActive());
}

}
