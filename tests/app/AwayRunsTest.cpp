/*
 * Plays seeded runs of golf on a simulated phone at a random frame rate, looks away at random
 * moments, and compares the strokes hit with those counted. The seed picks the place and feeds the
 * draws made here, so the same number repeats these choices. play() waits for a button or a stroke
 * to make, makes it, and starts over. The frames of the waiting and of the finger both pass
 * through frame(), where the looks away happen.
 */
#include "../LookAway.h"
#include "../Switches.h"
#include "Phone.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "features/matches/StrokesByTouches.h"
#include "play/Finger.h"

// Somebody plays on a machine that draws 3 to 60 pictures a second, and minimises the window at any moment. Each ball
// that they have hit counts once, and play goes on. AWAY_RUNS="0 1000" ./test AwayRuns plays a thousand such runs,
// "4711 1" number 4711 again, "4711 1 600" for ten minutes.
using namespace Game;

namespace {

struct PlaceToPlay {
    // How the two counts are compared after a run: equal for AllCount, no more counted than hit
    // for CountInTime, not at all for AreNotTold, where a run tests only that play goes on.
    enum class Strokes { AllCount, CountInTime, AreNotTold } strokes;
    std::function<void(Phone&)> enter;
};
std::function<void(Phone&)> byTouches(std::vector<std::string> names) {
    return [names = std::move(names)](Phone& phone) {
        for (auto& name : names) phone.tap(name);
    };
}
using enum PlaceToPlay::Strokes;
const PlaceToPlay places[] = {{AllCount, enterMatch},
                              {AllCount, enterTournament},
                              {CountInTime, enterBattle},  // its stages wait for nobody
                              {AreNotTold, byTouches({"playButton", "practiceButton"})},
                              {AllCount, byTouches({"playButton", "MiniGamesCard", "playFlag"})},
                              {AllCount, byTouches({"playButton", "MiniGamesCard", "playButton"})}};

class AwayRun {
public:
    // Seed 4711 gives 4711 % 6 = 1, the tournament. The way in does not use frame(), so nobody
    // looks away during it.
    explicit AwayRun(int seed)
        : random(std::uint64_t(seed) * 2654435761u + 1), place(places[std::size_t(seed) % std::size(places)]) {
        place.enter(phone);
        frameTime = 1 / random.between(3.0f, 60.0f);
    }

    void play(double length) {
        constexpr double longestWait = 120;  // seconds before the screen until there is something to do again
        for (const double end = now() + length; now() < end && !testing::Test::HasFailure();) {
            // Time away is taken off on both sides of the comparison, so that only seconds before
            // the screen use up the 120.
            const double begin = now() - away;
            while (!canDoSomething() && now() - away < begin + longestWait) frame();
            if (!canDoSomething()) {
                ADD_FAILURE() << "waits: " << phone.whatIsThere() << story << "\n" << report();
                return;
            }
            if (!GolfGameModeBaseDriver::running()) break;  // home again
            doSomething();
        }
        // The counts are compared only after this rest, which gives a stroke still under way the
        // time to be counted.
        phone.rest(20);
        if (place.strokes == AllCount) EXPECT_EQ(strokes.counted, strokes.hit) << story;
        if (place.strokes == CountInTime) EXPECT_LE(strokes.counted, strokes.hit) << story;
    }
    std::string story;

private:
    double now() const { return phone.world.time.real; }
    static std::string report() {
        const auto* mode = GolfGameModeBaseDriver::running();
        return mode ? mode->getDebuggingInfo() : "";
    }
    void note(const std::string& what) { story += "\n" + std::to_string(now()) + " " + what; }
    void frame() {
        phone.world.frame(frameTime);
        // The chance grows with the frame time, so looks away come about once in 30 seconds at any
        // speed: 1 in 90 for a frame at 3 a second, 1 in 1800 at 60.
        if (random.unit() < frameTime / 30) {
            const double length = random.between(5.0f, 120.0f);
            note("looks away for " + std::to_string(int(length)) + " s");
            away += length;
            lookAway(phone, length);
        }
    }
    const std::string* button() {
        static const std::string buttons[] = {"continueButton", "next", "playButton", "nextButton"};
        for (auto& name : buttons)
            if (phone.canTap(name)) return &name;
        return nullptr;
    }
    bool canDoSomething() {
        // Being home again ends the wait too, or play() would stand there for 120 seconds and
        // fail.
        return !GolfGameModeBaseDriver::running() || finger.canPlay() || finger.canPuttMiniGolf() || button();
    }
    void doSomething() {
        if (const auto* name = button())
            phone.tap(*name);
        else if (finger.canPuttMiniGolf())
            finger.puttMiniGolf(forward, random.between(0.3f, 1.0f));
        else
            finger.play();
    }

    Random random;
    float frameTime = 0;
    const PlaceToPlay& place;
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    Phone phone{server};
    World::Scope inHand{phone.world};
    Finger finger{phone.world, [this] { frame(); }};
    StrokesByTouches strokes{[this] { note("hits"); }};
    double away = 0;  // seconds, in all
};

}

TEST(AwayRuns, EachStrokeCountsOnceAndPlayGoesOn) {
    int first = 0, count = int(std::size(places));
    double length = 60;  // seconds, with those away
    switches::awayRuns.read(first, count, length);
    // Without the switch the seeds are 0 to 5, one for each place.
    for (int seed = first; seed < first + count && !HasFailure(); ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        LogCapture quiet;
        AwayRun(seed).play(length);
    }
}
