/*
 * Plays a twelve-second camera flight over one hole, with a countdown and, if the script says so,
 * a reward at the end. play() loads the hole, open() starts the clock once the picture is there,
 * update() counts the time, and end() moves on to Waiting or Ended. A film with a reward stays in
 * Waiting until showReward() is called. Leaving ends in destroyed(), which gives the game its
 * touches and its camera back.
 */
#include "features/ads/film/FilmPlayer.h"

#include <cmath>

#include "camera/CameraFilm.h"
#include "core/text/Translation.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/files/Content.h"
#include "engine/input/Input.h"
#include "engine/text/PlainText.h"
#include "presentation/effects/Flag.h"
#include "ui/views/InputLockManager.h"

namespace Game {

static const ComponentClass<FilmPlayer> filmPlayerClass("FilmPlayer");

static constexpr const char* filmLock = "FILM";
static constexpr double longestBringing = 10;  // seconds; then this hole cannot be shown

void FilmPlayer::describe(Fields<FilmPlayer>& f) {
    using M = FilmPlayer;
    f("scenery", &M::scenery), f("eye", &M::eye), f("ringFill", &M::ringFill), f("secondsLeft", &M::secondsLeft);
    f("word", &M::word), f("course", &M::course), f("line", &M::line), f("tick", &M::tick);
    f("question", &M::question), f("stage", &M::stage);
    f.method("close", &M::close), f.method("goOn", &M::goOn), f.method("leave", &M::leave);
    f.method("openLink", &M::openLink);
}

void FilmPlayer::created() {
    world().part<Input>().happened.subscribe(this, [this](const InputEvent& event) {
        if (event.key != Key::Back || event.kind != InputKind::KeyUp) return;
        isAsking ? goOn() : close();
    });
}

void FilmPlayer::play(const Script& wanted) {
    script = wanted;
    course->setText(script.title);
    line->setText(script.line);
    word->setText(script.hasReward ? translate("film", "reward-follows") : "");
    begunAt = world().time.real;
    world().part<InputLocks>().add(filmLock, false);  // nothing below gets touches; the back key is the film's
    showTime();
    auto& content = world().part<Content>();
    const std::string path = "courses/" + script.course + "/hole-" + formatted("%02d", script.hole);
    // This can raise onFailed before play() returns, so listeners must be subscribed first.
    if (!content.exists(path + ".json")) return onFailed("there is no " + path);
    // Without a graphics device there is no picture to wait for: the film opens at once, without a
    // flight, and just counts down.
    if (!world().part<Graphics>().hasDevice()) return open();
    places = std::make_shared<Places>();
    scenery->onShown.subscribe(this, [this](HolePicture& picture) {
        makeFlight(picture);
        open();
    });
    // The loader holds its own share of places and not the player, so the points it writes have a
    // home even if the player goes first.
    scenery->show(path, [&content, path, places = places](int points) {
        HoleScene scene = HoleScene::load(content, path, points);
        places->wayBack = {scene.pins.front()};
        // Runs from the pin back to the tee and leaves out the route's last point: a route of r0,
        // r1, r2 gives pin, r1, r0, tee. An empty route gives pin and tee, but the hole needs at
        // least one of each.
        for (std::size_t i = scene.route.size(); i-- > 0;)
            if (i + 1 < scene.route.size()) places->wayBack.push_back(scene.route[i]);
        places->wayBack.push_back(scene.tees.back());
        return scene;
    });
}

void FilmPlayer::open() {
    // A picture that comes after the player has gone finds another state and opens nothing.
    if (state != State::Bringing) return;
    state = State::Playing;
    stage->setActive(true);
    onOpened();
}

// Makes the flight that each hole also has in play, but three times as long, and clear of ground and trees.
void FilmPlayer::makeFlight(HolePicture& picture) {
    constexpr float room = 60;  // feet above the ground; trees are lower
    picture.marks.cup = places->wayBack.front();
    auto& flag = *Blueprint::load(world(), "GolfAssets/Courses/Common/Flag")->instantiate(&scenery->node()).get<Flag>();
    flag.placeAtPosition(places->wayBack.front());
    Wind breeze;
    breeze.dir = Vec3(1, 0, 0);
    breeze.setSpeed(4);
    flag.setWind(breeze);
    ClipPlayer* player = makeHoleFilm(scenery->node(), places->wayBack);
    if (!player) return;
    auto& film = *player->node().get<CameraFilm>();
    // Puts the last moment at 12 seconds: if the clip ends at 4, the stretch is 3 and a moment at
    // 2 moves to 6.
    const float stretch = length / film.moments.back().time;
    for (auto& moment : film.moments) {
        moment.time *= stretch;
        // Over ground at 30, an eye at 50 rises to 90, while one at 100 stays.
        moment.eye.y = std::max(moment.eye.y, picture.heights().at({moment.eye.x, moment.eye.z}) + room);
    }
    film.make();
    player->play();
    flight = player->node().children().front();
    // Kept in below, because destroyed() has to enable it again.
    if (Camera* main = Camera::main(); main && main != eye.get()) {
        below = main;
        main->setEnabled(false);  // nobody sees it
    }
}

void FilmPlayer::update() {
    // The state stays Bringing here, so a listener has to take the player away, as FilmService
    // does with leave(), or onFailed comes again at the next update.
    if (state == State::Bringing && (scenery->hasFailed() || world().time.real - begunAt > longestBringing))
        return onFailed("its hole cannot be shown");
    if (state != State::Playing || isAsking) return;
    time += world().time.delta;
    showTime();
    if (time >= length) end();
}

void FilmPlayer::lateUpdate() {
    if (!flight) return;
    // update() stops the clock while the question is open, so the flight has to stop too, or it
    // would end before the countdown.
    if (auto* player = flight->parent()->get<ClipPlayer>()) player->speed = isAsking ? 0 : 1;
    eye->node().setPosition(flight->position());
    eye->node().setRotation(flight->rotation());
}

void FilmPlayer::showTime() {
    const float left = std::max(length - time, 0.0f);
    ringFill->setFillAmount(left / length);
    // Rounds up, so 11.2 seconds left reads 12, and 0 appears only when the time is over.
    secondsLeft->setText(std::to_string(int(std::ceil(left))));
}

void FilmPlayer::end() {
    // Set before onEnded(), because showReward() does nothing in a state other than Waiting.
    // Leaving Playing also keeps update() from ending the film twice.
    state = script.hasReward ? State::Waiting : State::Ended;
    if (!script.hasReward) finish();
    onEnded();
}

void FilmPlayer::showReward() {
    if (state != State::Waiting) return;
    state = State::Ended;
    word->setText(translate("film", "reward-there"));
    finish();
}

void FilmPlayer::finish() {
    ringFill->setFillAmount(1);
    secondsLeft->setText("");
    tick->setActive(true);
    goOn();
}

void FilmPlayer::close() {
    // In Waiting the film has been seen to the end, so leaving does not cost the reward:
    // FilmService goes on telling the server without the player.
    if (state == State::Waiting || state == State::Ended || !script.hasReward) return leave();
    isAsking = true;
    question->setActive(true);
}
void FilmPlayer::goOn() {
    isAsking = false;
    question->setActive(false);
}
void FilmPlayer::leave() {
    if (state != State::Gone) node().destroy();
}

void FilmPlayer::destroyed() {
    // The exchange lets onClosed() through once. It comes last, so that its listeners find the
    // lock gone and the camera back on.
    if (std::exchange(state, State::Gone) == State::Gone) return;
    world().part<InputLocks>().remove(filmLock);
    if (below) below->setEnabled(true);
    onClosed();
}

}
