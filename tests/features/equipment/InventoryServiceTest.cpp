#include "account/UserServiceApi.h"
#include "features/equipment/InventoryEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "net/LocalGame.h"

using namespace Game;

TEST(InventoryService, AChosenBallLiesInTheBag) {
    LocalGame game;
    game.signInAs("Ada");
    getService<UserServiceApi>().loginUser({});
    game.run(1);
    const auto user = getService<UserServiceApi>().getUser();
    for (Inventory* inventory : {user->inventory.get(), game.player().change<User>().inventory.get()})
        inventory->balls["breeze"] = std::make_shared<InventoryBall>(InventoryBall{.ballId = "breeze", .quantity = 2});
    std::string heard;
    EventHub::instance()->subscribe<InventoryBallSelectedEvent>(&game.listener, [&](const auto& event) {
        heard += event.inventoryBall ? event.inventoryBall->ballId : "none";
    });

    const auto bag = getService<InventoryServiceApi>().selectBall("breeze", "spinAdjust");
    EXPECT_EQ(user->inventory->selectedBag().selectedBallId, "basic") << "nobody has answered yet";
    game.run(1);
    ASSERT_TRUE(bag.isResolved()) << game.report();
    EXPECT_EQ(bag.value().selectedBallId, "breeze");
    EXPECT_EQ(heard, "breeze");
    EXPECT_EQ(game.player().get<User>().inventory->selectedBag().selectedBallId, "breeze");
}
