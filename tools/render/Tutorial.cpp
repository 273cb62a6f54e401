/*
 * Lets a newcomer play the tutorial against a server in the same process, and takes pictures until
 * the menu is reached. A film takes them at even intervals; otherwise each change of what the
 * player sees leads to one, numbered in order.
 */
#include <cstdio>

#include "Order.h"
#include "PictureAlbum.h"
#include "Screen.h"

#include "../../tests/features/tutorial/Newcomer.h"
#include "engine/text/PlainText.h"
#include "features/progression/FtueServiceApi.h"
#include "models/User.h"
#include "server/GameServer.h"

using namespace engine;
using namespace Game;

namespace {

// What the player has before them: it changes with each step that they take, and with each mistake.
std::string sight(const Newcomer& player) {
    // The text is only compared, never shown. It starts with the number of the moment, so it is
    // never empty and the first look counts as a change.
    const Ball* ball = Newcomer::ball();
    std::string all = std::to_string(int(player.now())) + player.box() + (player.hasResult() ? "result" : "");
    if (ball) all += ball->isBallInMotion() ? "rolls" : "";
    return all + (Newcomer::isBallInCup() ? "holed" : "");
}

}

int renderTutorial(const std::vector<std::string>& words) {
    std::vector<std::string> given = words;
    given.insert(given.begin(), "tutorial");
    const auto wanted = readOrder(given);
    if (!wanted || wanted->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    const Order& order = *wanted;
    World disk;  // has the folder of a new player, which ends with it
    GameServer server;
    // The former function is copied into the new one before it is replaced, so this calls that one
    // and not itself. The stage is erased each time a client is identified.
    server.identify = [&server, known = server.identify](const HttpHeaders& client) {
        const auto id = known(client);  // the last screen comes only before a player's first match
        if (id) server.player(*id).change<User>().ftueStages.erase(FtueServiceApi::H2H_STAGE_COMPLETE);
        return id;
    };
    Newcomer player(server, disk.part<DataFolder>().at("player"), std::make_shared<PictureDevice>(order));
    World& world = player.start.world;
    world.part<Graphics>().use(std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
        .width = order.width, .height = order.height, .window = GraphicsDevice::Settings::Window::Hidden}));
    PictureAlbum album(world, order.picture);
    player.begin();
    const bool isFilm = order.every > 0;
    if (!isFilm) player.beClumsy();
    constexpr double longest = 300, untilAllIsSeen = 0.4;  // seconds
    std::string last;
    double due = 0;
    int number = 0;
    const bool isOver = player.playsUntil(
        [&] {
            const double time = world.time.real;
            // Each change puts the picture off again: after changes at 12.0 and 12.3 seconds, it
            // is taken at about 12.7.
            if (std::string now = sight(player); !isFilm && now != last)
                last = std::move(now), due = time + untilAllIsSeen;
            if (time >= due) {
                album.take(isFilm ? formatted("%05.1f", time) : formatted("%02d", ++number));
                // Without a film, nothing more is due until the next change.
                due = isFilm ? time + order.every : longest;
            }
            return player.now() == Newcomer::Moment::Menu;
        },
        longest);
    if (!isOver) throw std::runtime_error("the tutorial does not end");
    album.take("menu");
    return 0;
}
