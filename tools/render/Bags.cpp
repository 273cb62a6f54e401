/*
 * Plays through the life of a bag in a running game with its own server and takes a picture at
 * each stage. Each start sets the bags that the player has on coming in. After that the taps have
 * to keep their order, since they work on the screen that the steps before them opened. A last
 * start shows a locked, an unlocking and a ready bag together.
 */
#include <cstdio>

#include "PicturedBag.h"
#include "PicturedStart.h"
#include "Screen.h"

#include "features/store/MysteryBoxUserData.h"
#include "models/User.h"

#include "../../tests/account/SkipTutorial.h"

using namespace engine;
using namespace Game;

// The first bag of a new player, from home to its last card; then bags in all states.
int renderBags(const std::vector<std::string>& words) {
    std::vector<std::string> given = words;
    given.insert(given.begin(), "bags");
    const auto order = readOrder(given);
    // The comma makes this return 2 once the usage is printed.
    if (!order || order->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    using Bags = std::vector<std::shared_ptr<MysteryBoxEntry>>;
    auto comeIn = [](PicturedStart& player, const std::string& name, Bags bags) {
        // The function keeps its own copy of the bags, as it is stored in the player and outlives
        // this call.
        player.comesIn = [bags](ServerPlayer& who) { knowTheGame(who.change<User>()), bagsOf(who) = bags; };
        player.start(name);
    };
    {
        PicturedStart late(*order, StartServer::Players::AreNew);  // stayed away until the wait was over
        comeIn(late, "", {bag(0, BagType::bronze, false, late.server.now() - 1min)});
        late.album->take("0-ready");
    }
    PicturedStart player(*order, StartServer::Players::AreNew);
    auto start = [&](const std::string& name, Bags bags) { comeIn(player, name, std::move(bags)); };
    start("", {bag(0, BagType::bronze, true, player.server.now())});
    player.album->take("1-locked");
    player.tap("tapBag");
    player.album->take("2-start");
    player.tap("flagButton", 2);
    player.album->take("3-unlocking");
    player.tap("tapBag");
    player.album->take("4-speedup");
    player.tap("priceButton");
    player.album->take("5-bag");
    // The short time catches the card while it turns; the 1.5 below let it finish for the next
    // picture.
    player.tap("next", 0.55f);
    player.album->take("6-turning");
    player.game->run(1.5f);
    player.album->take("7-card");
    player.tap("next", 2);
    player.album->take("8-next");
    player.tap("QuietButton", 2);
    player.album->take("9-all");
    player.tap("next", 0.6f);
    player.album->take("10-home");

    // Read once, so that the times of all three bags count from the same moment.
    const Instant now = player.server.now();
    start("-states", {bag(0, BagType::diamond, true, now), bag(1, BagType::silver, false, now + 134min),
                      bag(2, BagType::gold, false, now - 1min)});
    player.album->take("home");
    player.tap("bagButton");
    player.album->take("another");
    return 0;
}
