#include <gmock/gmock.h>

#include "Finger.h"
#include "PracticeRound.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/GameModeLoadingState.h"
#include "play/states/PuttingState.h"
#include "ui/views/InputLocks.h"

using namespace Game;

namespace {

struct HoleToTry {
    const char* course;
    int hole, par;
};

// A round that is played by touches. What happens in it is noted.
struct TouchedRound : PracticeRound {
    LogCapture log;
    std::function<void()> inEachFrame;
    Finger finger{world, [this] {
                      world.frame();
                      if (inEachFrame) inEachFrame();
                  }};
    std::vector<std::string> story;  // states in their order
    std::vector<Vec3> rests;         // where balls have stopped
    int launches = 0;

    TouchedRound() {
        GameState::events().stateChanged.subscribe(
            &managers, [this](GameState*, GameState& to) { story.push_back(to.text().substr(0, to.text().find(':'))); });
        Ball::events().onBallStopped.subscribe(&managers, [this](Ball& ball) { rests.push_back(ball.position()); });
        Ball::events().onBallLaunch.subscribe(&managers, [this](Ball&) { ++launches; });
    }

    bool enter(const HoleToTry& hole) {
        auto opened = open(hole.course, hole.hole, hole.par);
        return runUntil([&] { return !opened.isPending(); }) && opened.isResolved();
    }
    bool isHoled() { return inState<GameModeLoadingState>(); }
    bool waitForTurn() {
        return runUntil([&] { return finger.canAim() || finger.canSwing() || finger.canPutt() || isHoled(); });
    }
    // One shot, and until the next one can be played.
    void playShot() {
        if (finger.canPutt()) {
            finger.putt();
        } else {
            if (finger.canAim()) finger.shoot();
            for (int i = 0; i < 600 && !finger.canSwing(); ++i) finger.wait(1);
            finger.swing();
        }
        for (int i = 0; i < 4000 && !finger.canAim() && !finger.canPutt() && !isHoled(); ++i) finger.wait(1);
    }
    std::string playHole() {
        std::string shots;
        for (int shot = 0; shot < 12 && waitForTurn() && !isHoled(); ++shot) {
            playShot();
            shots += std::to_string(mode()->getGolfer()->ball->distanceToHole()) + " ft left\n";
        }
        return shots;
    }
};

constexpr HoleToTry par3{"whisper", 3, 3}, par4{"whisper", 1, 4}, par5{"heron", 4, 5};

}

TEST(Round, HolesArePlayedIntoTheCupByTouchesAlone) {
    for (const HoleToTry& hole : {par3, par4, par5}) {
        SCOPED_TRACE(std::string(hole.course) + " " + std::to_string(hole.hole));
        TouchedRound round;
        ASSERT_TRUE(round.enter(hole));
        const std::string shots = round.playHole();
        EXPECT_TRUE(round.isHoled()) << shots;
        EXPECT_LE(round.mode()->getShotNumber(), hole.par + 2) << shots;
        EXPECT_EQ(round.launches, round.mode()->getShotNumber());
        EXPECT_THAT(std::vector(round.story.begin(), round.story.begin() + 4),
                    testing::ElementsAre("PreAimState", "AimSwingState", "BallFlightState", "PreAimState"));
        EXPECT_EQ(round.story.back(), "GameModeLoadingState");
        // Ten seconds later it begins anew.
        ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }, 20));
        EXPECT_EQ(round.mode()->getShotNumber(), 0);
    }
}

TEST(Round, TheSameTouchesGiveTheSameFlights) {
    TouchedRound first;
    first.world.part<Input>().startRecording();
    ASSERT_TRUE(first.enter(par3));
    first.playHole();
    const std::int64_t frames = first.world.time.frame;
    const auto touches = first.world.part<Input>().stopRecording();
    ASSERT_FALSE(first.rests.empty());

    TouchedRound again;
    again.world.part<Input>().play(touches);
    ASSERT_TRUE(again.enter(par3));
    while (again.world.time.frame < frames) again.world.frame();
    EXPECT_EQ(again.rests, first.rests);
}

// Whatever comes between, in each moment of a shot in turn: no ball flies that nobody let go, and there is a next shot.
// ROUND_STEP=10 ./test Round tries every tenth frame.
TEST(Round, ASecondThoughtOfThePhoneCostsNoShot) {
    struct Broken {};
    enum class What { Focus, Pause, SecondFinger, Leave };
    const char* wish = std::getenv("ROUND_STEP");
    const int step = wish ? std::atoi(wish) : 240;
    for (What what : {What::Focus, What::Pause, What::SecondFinger, What::Leave}) {
        TouchedRound round;
        ASSERT_TRUE(round.enter(par5));
        for (int at = 5 + int(what) * step / 4;; at += step) {
            SCOPED_TRACE("interrupted by " + std::to_string(int(what)) + " in frame " + std::to_string(at));
            if (!round.waitForTurn() || round.isHoled()) {
                round.runUntil([&] { return round.finger.canAim(); }, 20);
                if (!round.finger.canAim()) FAIL() << "no next shot";
            }
            int frames = 0, launches = round.launches;
            bool wasHeld = false, isOver = true;
            round.inEachFrame = [&] {
                if (++frames != at) return;
                isOver = false;
                wasHeld = round.launches == launches;
                launches = round.launches;
                Finger& finger = round.finger;
                if (what == What::SecondFinger) {
                    finger.touch(InputKind::PointerDown, {200, 900}, 2);
                    finger.touch(InputKind::PointerUp, {240, 900}, 2);
                    return;  // the first one goes on
                }
                if (what == What::Focus) round.world.focus(false);
                if (what == What::Pause) round.world.pause(true);
                if (what == What::Leave) round.leave();
                round.run(0.2);
                if (what == What::Focus) round.world.focus(true);
                if (what == What::Pause) round.world.pause(false);
                throw Broken();
            };
            try {
                round.playShot();
            } catch (Broken) {
                round.inEachFrame = nullptr;
                round.finger.letGo();
                round.run(0.5);
                if (wasHeld) EXPECT_EQ(round.launches, launches) << "a ball flew that nobody let go";
            }
            round.inEachFrame = nullptr;
            if (what == What::Leave && !isOver) {
                round.run(1);
                EXPECT_FALSE(round.mode());
                EXPECT_FALSE(GameStateManager::instance()->getCurrentState());
                EXPECT_FALSE(GolfCameraManager::instance()->CurrentSequence());
                ASSERT_TRUE(round.enter(par5));
            }
            EXPECT_FALSE(round.world.part<InputLocks>().isLocked());
            ASSERT_TRUE(round.waitForTurn()) << "no next shot";
            if (isOver || testing::Test::HasFailure()) break;  // the whole shot has been tried
        }
    }
}

// Touches at random, on all holes: there is always a next shot, and nothing of the mode stays. ROUND_SECONDS=300 plays an
// hour.
TEST(Round, RandomTouchesLeadToANextShot) {
    const char* wish = std::getenv("ROUND_SECONDS");
    const float seconds = wish ? float(std::atof(wish)) : 8;
    TouchedRound round;
    Random random(7);
    std::size_t nodes = 0;
    auto countNodes = [&] { return round.world.findAll<Component>(true).size(); };
    for (auto& [id, course] : PlayedHole::data().courseConfig)
        for (auto& hole : course->holeInfos) {
            SCOPED_TRACE(course->asset + " " + std::to_string(hole.hole));
            ASSERT_TRUE(round.enter({course->asset.c_str(), hole.hole, hole.par}));
            bool isDown = false;
            Vec2 place{540, 1700};
            for (const double end = round.world.time.real + seconds; round.world.time.real < end;) {
                if (random.unit() < 0.3f) {
                    if (random.unit() < 0.3f) place = {random.between(170.0f, 1080.0f), random.between(160.0f, 1920.0f)};
                    else place += Vec2(random.between(-40.0f, 40.0f), random.between(-40.0f, 90.0f));
                    const InputKind kind = !isDown                  ? InputKind::PointerDown
                                           : random.unit() < 0.15f ? InputKind::PointerUp
                                                                    : InputKind::PointerMove;
                    isDown = kind != InputKind::PointerUp;
                    round.finger.touch(kind, place);
                }
                round.world.frame(random.unit() < 0.05f ? 0.1f : 1 / 60.0f);
            }
            if (isDown) round.finger.touch(InputKind::PointerUp, place);
            ASSERT_TRUE(round.waitForTurn()) << "no next shot";
            round.leave();
            round.run(2);
            EXPECT_FALSE(round.mode());
            if (!nodes) nodes = countNodes();
            EXPECT_LE(countNodes(), nodes + 3) << "something stays";
        }
    EXPECT_GT(round.launches, 0);
}
