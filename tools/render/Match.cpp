/*
 * Plays three matches in a row against a server in the same process and takes pictures on the way.
 * MatchAlbum holds the server, the game, the finger and the album; its methods wait for a state of
 * the match, act, and take a picture. The finger plays the first match, while the later ones are
 * decided on the server with endHole(). Each step starts from the screen that the one before it
 * left, so their order counts.
 */
#include <cstdio>

#include "Order.h"
#include "PictureAlbum.h"
#include "Screen.h"

#include "../../tests/app/GameStart.h"
#include "../../tests/features/h2h/EndedHole.h"
#include "../../tests/play/Finger.h"
#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/TapPlace.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "models/User.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/UIManager.h"

using namespace engine;
using namespace Game;

// Asked anew each time, since the mode changes between menu and match. Null when there is no mode
// or another one runs.
static H2HSimultaneousGameModeController* match() {
    return dynamic_cast<H2HSimultaneousGameModeController*>(GameModeManager::getCurrentGameMode());
}

namespace {

using State = H2HSimultaneousGameModeController::ModeState;

struct MatchAlbum {
    explicit MatchAlbum(const Order& order)
        : game(server, disk.part<DataFolder>().at("player"), std::make_shared<PictureDevice>(order)) {
        game.world.part<Graphics>().use(std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
            .width = order.width, .height = order.height, .window = GraphicsDevice::Settings::Window::Hidden}));
        // Made once the graphics device is in use, because the album takes that device away
        // between pictures and gives it back. It comes before begin(), so the start of the game
        // isn't drawn either.
        album.emplace(game.world, order.picture);
        for (int hole : {1, 3, 4}) server.addHole("whisper", hole);  // those of the first tour
        server.restart();
        game.begin();
        if (!game.reachesTheMenu()) throw std::runtime_error("the menu does not come");
        // The key by which matchPlayedBy() and endHole() find this player's match on the server.
        playerId = getService<UserServiceApi>().getUser()->id;
    }
    void tap(const char* name) {
        const auto place = placeToTap(game.world, name);
        if (!place) throw std::runtime_error(std::string("nothing to tap is called ") + name);
        // The wait after each touch keeps press and release out of the same frame.
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp})
            finger.touch(kind, *place), finger.wait(2);
    }
    // False while there is no match, so waitFor() can also begin before the match does.
    bool isIn(State state) const { return match() && match()->modeState() == state; }
    void waitFor(State state) {
        if (!game.runUntil([&] { return isIn(state); })) throw std::runtime_error("the match does not go on");
    }
    // The ball of the first golfer who isn't the player's own. Needs a running match with a second
    // golfer in it.
    Ball& rivalsBall() {
        const auto golfers = game.world.findAll<Golfer>(true);
        return *(*std::ranges::find_if(golfers, [](auto* each) { return each != match()->getGolfer(); }))->ball;
    }
    // If the rival doesn't shoot within the limit, this goes on without a picture and without an
    // error.
    void takeRivalsFlight(const char* name) {
        if (!game.runUntil([&] { return rivalsBall().isBallInMotion(); }, 35)) return;
        game.run(0.7f);
        album->take(name);
    }
    // Each tap needs the window that the one before it opened. The last one closes the settings
    // again, so that the finger can reach the game for the first shot.
    void talk() {
        tap("chatButton"), game.run(1);
        album->take("chat");
        tap("emojiBlueprint"), game.run(1.5f);
        album->take("said");
        tap("settingsButton"), game.run(1);
        album->take("forfeit");
        tap("closeButton"), game.run(0.5f);
    }
    // The resident waits until the player has holed out, and then plays on alone.
    void play() {
        game.run(1);
        album->take("aim");
        talk();
        H2HMatch& onServer = *matchPlayedBy(*server.server, playerId);
        // An hour ahead on the server's clock, so the resident doesn't shoot while the player is
        // still busy.
        onServer.residentShootsAt = server.server->now() + 1h;
        // Called before each release, but the album takes a name only once: what is kept is the
        // first swing and the first putt.
        finger.beforeLettingGo = [this] { album->take(finger.canPutt() ? "putt" : "swing"); };
        const double latest = game.world.time.game + 300;
        while (!isIn(State::WATCHING_OPPONENT) && !isIn(State::MATCH_RESULTS)) {
            if (game.world.time.game > latest) throw std::runtime_error("the match does not go on");
            finger.wait(1);
            if (!match() || !finger.canPlay()) continue;
            finger.play();
        }
        finger.beforeLettingGo = nullptr;
        // The shot is due in 4 seconds and the picture is taken after 3, so "watching" still shows
        // the rival before it. The flight comes next.
        onServer.residentShootsAt = server.server->now() + 4s;
        game.run(3);  // until it is light again
        album->take("watching");
        takeRivalsFlight("watching-flight");
    }
    // Once more against the same resident. It ends before anybody has shot.
    void playAgain() {
        // On the second call "price" and "asked" are already taken, so only the taps and waits are
        // repeated.
        tap("nextButton"), game.run(1);
        album->take("price");
        tap("priceButton"), game.run(0.3f);
        album->take("asked");
        waitFor(State::PLAY_SHOT);
        game.run(2);
    }
    // strokesMore is the player's result against the rival's: 1 loses the hole, 0 ties it, -1 wins
    // it. Only for a hole that ends the match, since this waits for the results.
    void end(int strokesMore, const char* picture) {
        endHole(*server.server, playerId, strokesMore);
        waitFor(State::MATCH_RESULTS);
        game.run(6);
        album->take(picture);
    }

    // The order of these fields counts: the game is built from the disk and the server, and the
    // finger from the game's world.
    World disk;
    StartServer server;
    GameStart game;
    std::optional<PictureAlbum> album;
    // Keeps a pointer to this MatchAlbum, which therefore has to stay where it was built.
    Finger finger{game.world, [this] { game.world.frame(); }};
    std::string playerId;
};

}

// From the choice of a tour to the results of the match, against the opponent that the server finds; then one that is
// lost, and one that ends in a tie after all tie-breakers.
int renderMatch(const std::vector<std::string>& words) {
    std::vector<std::string> given = words;
    // readOrder() takes the first word as the blueprint, so "match" fills that place and FILE.png
    // alone is enough.
    given.insert(given.begin(), "match");
    const auto order = readOrder(given);
    if (!order || order->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    MatchAlbum album(*order);
    UIManager::instance()->loadViewIntoLayer(BlueprintPaths::TourSelectionScreen, LayerType::Screen);
    album.game.run(2);
    album.album->take("tours");
    album.tap("playFlag"), album.game.run(1.5f);
    album.album->take("search");
    album.game.run(4.2f);
    album.album->take("found");
    album.waitFor(State::PLAY_SHOT);
    album.play();
    // play() can also end while the rival is still playing. Then the server closes the hole with
    // one stroke fewer for the player, so that "won" is true.
    if (!album.isIn(State::MATCH_RESULTS)) endHole(*album.server.server, album.playerId, -1);
    album.waitFor(State::MATCH_RESULTS);
    album.game.run(3.6f);
    // The rewards come one after another: the pictures are about 3.6, 4.5 and 5.4 seconds after
    // the results appear.
    for (const char* arrives : {"coins", "pin", "bag"}) album.album->take(arrives), album.game.run(0.9f);
    album.game.run(2);
    album.album->take("won");

    album.playAgain();
    album.takeRivalsFlight("rival");
    album.end(1, "lost");
    album.playAgain();
    // Not end(), because a tie here leads to another hole and not to the results.
    endHole(*album.server.server, album.playerId, 0);
    album.waitFor(State::SHOW_TIE_RESULTS);
    album.game.run(2.5f);
    album.album->take("another-hole");
    album.waitFor(State::PLAY_SHOT);
    album.game.run(1);
    album.album->take("tie-breaker");
    // Moves both sides on to the last hole, so that the next tie ends the match instead of leading
    // to one more tie-breaker.
    for (H2HSide& side : matchPlayedBy(*album.server.server, album.playerId)->sides)
        side.awaited.holeIndex = 4;  // the last one
    album.end(0, "tied");
    return 0;
}
