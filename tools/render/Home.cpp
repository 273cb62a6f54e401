/*
 * Plays through home as one player on three visits, and takes pictures on the way. Before each
 * start, comesIn is set to what the player's account shall hold on arriving; then windows are
 * pictured and closed, as they would cover home, and the script taps its way on. The steps build
 * on each other, so their order matters.
 */
#include <cstdio>

#include "../../tests/account/SkipTutorial.h"
#include "PicturedBag.h"
#include "PicturedStart.h"
#include "Screen.h"
#include "features/news/server/Letters.h"
#include "features/news/service/MessagingCommands.h"

using namespace engine;
using namespace Game;

namespace {

// With it everything that home has a place for is there.
void tellEverybody(PicturedStart& start) {
    // Pushed as an update from the server, to connected players only, so it has to come after a
    // start. The texts are JSON with one entry for each language.
    auto alert = std::make_shared<AlertMessageItem>();
    alert->id = "alert", alert->channels = {std::string(MessageItem::channel_mainMenu)};
    alert->header = R"({"en": "Tonight", "de": "Heute Nacht", "ja": "今夜"})";
    alert->description =
        R"({"en": "The server rests from 2 to 3 o'clock. What you have won stays yours.",
            "de": "Der Server ruht von 2 bis 3 Uhr. Was du gewonnen hast, bleibt dir.",
            "ja": "サーバーは2時から3時まで休みます。獲得したものはそのまま残ります。"})";
    MessagesUpdatedMessage push;
    push.orderedIds = {alert->id};
    push.updatedMessages[alert->id] = alert;
    for (ServerPlayer* player : start.server.connectedPlayers()) player->push<MessagingTopic>(push);
    // Lets the game run on, so that the message can arrive before a picture is taken.
    start.game->run(3);
}

}

// Home on a player's first, second and hundredth day, and what the player opens from there.
int renderHome(const std::vector<std::string>& words) {
    std::vector<std::string> given = words;
    // The command's own name goes back to the front for readOrder. An order for a window is
    // refused like an unreadable one, with the usage and 2.
    given.insert(given.begin(), "home");
    const auto order = readOrder(given);
    if (!order || order->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    PicturedStart player(*order, StartServer::Players::AreNew);
    auto takeWindows = [&] {
        // Windows may follow one another, so each is pictured, then closed, until no close button
        // is left. The count starts at 1 on every call.
        for (int window = 1; player.canTap("closeButton"); ++window) {
            player.take("window-" + std::to_string(window));
            player.tap("closeButton", 2);
        }
    };
    auto takeModes = [&] {
        player.tap("playButton");
        player.take("modes");
        player.tap("backButton");
    };
    const Instant first = player.server.now();
    player.comesIn = [&](ServerPlayer& who) {
        knowTheGame(who.change<User>());
        bagsOf(who) = {bag(0, BagType::bronze, true, first)};
    };
    player.start("-1");
    player.take("lesson");
    for (const char* step : {"tapBag", "flagButton", "tapBag", "priceButton"}) player.tap(step, 2);
    while (player.canTap("next")) player.tap("next", 2);
    player.take("home");

    // The bag still carries the moment of the first day, not that of this visit.
    player.comesIn = [&](ServerPlayer& who) { bagsOf(who) = {bag(0, BagType::silver, false, first)}; };
    player.start("-2", 30h);
    takeWindows();
    player.take("home");
    tellEverybody(player);
    player.take("alert");
    takeModes();

    constexpr auto later = 99 * 24h;
    player.comesIn = [&](ServerPlayer& who) {
        finishQSchool(player.server, who);
        const Instant now = player.server.now();
        // Three bags with different times: now, 134 minutes ahead and a minute ago, so that home
        // shows them side by side.
        bagsOf(who) = {bag(0, BagType::diamond, true, now), bag(1, BagType::silver, false, now + 134min),
                       bag(2, BagType::gold, false, now - 1min)};
        who.change<User>().globalProgress->virtualCoins = 1'284'500;
        player.server.attempt("a letter", [&] {
            writeLetter(player.server.callOf(who), {.header = "A round at Heron Lake?",
                                                    .description = "Marta K. plays there this evening.",
                                                    .isPlainText = true});
        });
    };
    player.start("-3", later);
    takeWindows();
    player.take("home");
    takeModes();
    while (player.canTap("closeButton")) player.tap("closeButton", 2);  // an offer
    player.tap("IconButton", 2);
    player.take("news");
    player.tap("NewsCard");
    player.take("message");
    return 0;
}
