/*
 * Checks that the pills show the page's own texts until a user service is registered, and then
 * follow the player's progress.
 */
#include "account/OnePlayer.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Label.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

TEST_F(WidgetFixture, PillsFollowThePlayersWallet) {
    Node& frame = build("Node  at=fill\n  ScreenFrame  coins=\"12\" gems=\"3\"\n");
    auto texts = [&] {
        run(0.05);
        std::string all;
        for (auto* label : frame.findAllBelow<Label>())
            if (!label->text().empty()) all += label->text() + " ";
        return all;
    };
    EXPECT_EQ(texts(), "12 3 ");
    auto player = std::make_shared<OnePlayer>();
    player->user->globalProgress = std::make_shared<GlobalProgress>();
    player->user->globalProgress->virtualCoins = 6500;
    player->user->globalProgress->premium = 86;
    Node::create("services").add<ServiceLocator>().registerService<UserServiceApi>(player);
    EXPECT_EQ(texts(), "6,500 86 ");
    // The figure is changed in place without telling anyone, and a zero has to replace the old
    // text like other amounts.
    player->user->globalProgress->virtualCoins = 0;
    EXPECT_EQ(texts(), "0 86 ");
}
