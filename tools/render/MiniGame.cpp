/*
 * Plays one mini game from the list to the last shot and takes a picture at each stage.
 * renderMiniGame() goes through the steps in a fixed order: a free shot that goes in, the bag it
 * wins, then a paid shot that misses. Meanwhile Moments looks on in each frame and takes what
 * passes by itself, such as the flight. Both use one album, and what it has already taken also
 * tells them how far the game has come.
 */
#include <cstdio>

#include "Order.h"
#include "PictureAlbum.h"
#include "Played.h"

#include "../../tests/features/minigames/play/MiniGameVisit.h"
#include "engine/text/PlainText.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/TappedState.h"

using namespace engine;
using namespace Game;

namespace {

// Mini golf changes its lane each day.
int dayOfLane(int lane) {
    constexpr int lanes = int(std::size(MiniGameVisit::intoTheCup));
    const auto today = std::chrono::floor<std::chrono::days>(ManualClock().utc()).time_since_epoch().count();
    // Days from today until the lane is on, from 0 to lanes - 1. With 4 lanes, on day 10, lane 1
    // gives -10, whose remainder is -2; adding 4 makes it 2, and day 12 is indeed one of lane 1.
    // Without the addition the result could be negative.
    return int(((lane - 1 - today) % lanes + lanes) % lanes);
}

// Takes what comes by itself at the moment in which there is most to see.
class Moments {
public:
    Moments(MiniGameVisit& visit, PictureAlbum& album, double every) : visit(visit), album(album), every(every) {}

    // Has to be called once for each frame, since the counters below are in frames.
    void look() {
        const double time = visit.start.world.time.real;
        if (every > 0 && time >= due) {
            // Counted from this picture and not from when it was due: at 3.02 with 0.5 between
            // them, the next is due at 3.52. The first call takes one at once.
            due = time + every;
            // Zeros in front keep the files in order of time: 3 seconds become "003.0".
            album.take(formatted("%05.1f", time));
        }
        auto* states = GameStateManager::instance();
        GameState* state = states && visit.mode() ? states->getCurrentState() : nullptr;
        // 0 in the first frame of a state, then one more in each frame that it lasts. The old
        // pointer is only compared, so its state may be gone by now.
        inState = std::exchange(last, state) == state ? inState + 1 : 0;
        if (dynamic_cast<IntroFlybyState*>(state) && inState == 230) album.take("film");
        if (dynamic_cast<PreAimState*>(state) && inState == 40) album.take("start");
        // The bag is pictured only after the first shot, so without it this is the shot that went
        // in, and with it the one that missed.
        if (dynamic_cast<PostShotState*>(state) && inState == 50) album.take(album.has("bag") ? "missed" : "won");
        if (!dynamic_cast<BallFlightState*>(state)) return;
        const bool isMoving = visit.ball().isBallInMotion();
        // One of the two counters is 0 at any time: moving counts from the start of the motion,
        // resting from its end. Testing for one exact number gives one picture for each motion or
        // rest.
        moving = isMoving ? moving + 1 : 0;
        resting = isMoving ? 0 : resting + 1;
        if (moving == (visit.game == MiniGames::MINI_GOLF ? 45 : 150)) album.take("flight");
        if (moving == 0 && resting == 30) album.take("rest");
        if (moving == 0 && resting == 150) album.take("celebration");
    }

private:
    MiniGameVisit& visit;
    PictureAlbum& album;
    const double every;  // seconds between the pictures of a film; 0 makes none
    double due = 0;
    GameState* last = nullptr;
    int inState = 0, moving = 0, resting = 0;  // frames
};

// Ends the whole run with an exception. A condition with runUntil() in it first plays on until it
// holds or time is up.
void require(bool isTrue, const char* what) {
    if (!isTrue) throw std::runtime_error(std::string("there is no ") + what);
}

// Waits for the popup, then goes through its pages one by one. It returns when the game can go on,
// ready for the next shot.
void openBag(MiniGameVisit& visit, PictureAlbum& album) {
    require(visit.runUntil([&] { return visit.start.shown(LayerType::Popups) && visit.start.isFree(); }), "bag");
    visit.run(0.7f);
    album.take("bag");
    visit.start.press(LayerType::Popups, "next");
    visit.run(1.5f);
    album.take("card");
    visit.start.press(LayerType::Popups, "QuietButton");
    visit.run(2);
    album.take("all");
    require(visit.goesOn(), "way on");
}

// Starts a turn, asks to leave and then stays: the shot that follows needs the game to be still
// open.
void askToLeave(MiniGameVisit& visit, PictureAlbum& album) {
    visit.start.press(LayerType::Screen, "playButton");
    require(visit.runUntil([&] { return visit.finger.canAim() || visit.finger.canPuttMiniGolf(); }), "turn");
    visit.run(1);
    album.take("aim");
    visit.start.press(LayerType::Gameplay, "exitButton");
    visit.run(1);
    album.take("question");
    visit.start.press(LayerType::Popups, "flagButton");
    visit.run(1);
}

}

int renderMiniGame(const std::vector<std::string>& words) {
    const auto order = readOrder(words);
    int lane = 0;
    // "lane3" gives 3. Any other word leaves isGolf false, and then only "lucky" is accepted.
    const bool isGolf = order && std::sscanf(order->blueprint.c_str(), "lane%d", &lane) == 1;
    if (!order || order->isWindow() || (!isGolf && order->blueprint != "lucky"))
        return std::fprintf(stderr,
                            "usage: render minigame lucky|lane1|lane2|lane3|lane4 FILE.png [--size 1080x1920] "
                            "[--language en] [--film 0.5]\n"),
               2;
    MiniGameServer offered;
    MiniGameVisit visit(
        offered.server, isGolf ? MiniGames::MINI_GOLF : MiniGames::LUCKY_SHOT, isGolf ? dayOfLane(lane) : 0,
        std::make_shared<PictureDevice>(*order),
        std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
            .width = order->width, .height = order->height, .window = GraphicsDevice::Settings::Window::Hidden}));
    PictureAlbum album(visit.start.world, order->picture);
    Moments moments(visit, album, order->every);
    // Set before the list opens, so that Moments also sees the film and the start.
    visit.inEachFrame = [&] { moments.look(); };

    require(visit.openList(), "list");
    visit.run(1);
    album.take("list");
    visit.choose();
    require(visit.runUntil([&] { return visit.isBetweenShots(); }), "play screen");
    visit.run(1);
    album.take("free");
    // One shot of each kind: the free one wins the bag, the paid one misses, and "empty" then
    // shows the screen with none left.
    visit.shotsOnServer().freeShotsRemaining = 1;  // heard of with the next shot
    visit.shotsOnServer().paidShotsRemaining = 1;

    askToLeave(visit, album);
    visit.finger.beforeLettingGo = [&] { album.take("swing"); };
    if (isGolf) {
        // Angle and speed that hole out from the tee and to the pin that this visit was given. The
        // finger takes the speed as a share of the hardest putt.
        const auto& [angle, speed] =
            MiniGameVisit::intoTheCup[visit.lane()][visit.golfState().assignedTee][visit.golfState().assignedPin];
        visit.finger.puttMiniGolf(rotation(angle, up) * forward, speed / MiniGameVisit::hardest);
    } else {
        require(visit.launch(), "shot");
    }
    openBag(visit, album);
    visit.run(2.5f);
    album.take("paid");

    if (isGolf)
        require(visit.putt(0.35f, 0), "second putt");
    else
        require(visit.launch(visit.ball().holePosition + Vec3(70, 0, -30)), "second shot");
    auto* interface = UIManager::instance();
    // Moments takes "missed" during these frames, so the album itself tells when the miss has been
    // shown.
    require(visit.runUntil([&] { return album.has("missed"); }), "miss");
    // This popup may stay away, so there is no require() around the wait. Mini golf doesn't wait
    // for it.
    if (!isGolf && visit.runUntil([&] { return interface->getUILayer(LayerType::Popups)->getCurrentView(); }, 10)) {
        visit.run(1);
        album.take("pretext");
    }
    require(visit.goesOn(), "way on");
    visit.run(1);
    album.take("empty");
    return 0;
}
