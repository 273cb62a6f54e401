/*
 * Plays whole rounds by touches and checks what the player may rely on: holes can be finished, the
 * aiming view and its distance figure behave, the same input gives the same flights, and there is
 * a next shot after disturbances, broken files or random touches. The tests enter a hole, wait for
 * a turn and then act through the finger, while the round records its story, launches and resting
 * places. Two derived rounds add the disturbing and the random touching. They are used again from
 * hole to hole, so that whatever stays behind shows up later.
 */
#include <gmock/gmock.h>

#include "../Switches.h"
#include "TouchedRound.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/device/Device.h"
#include "engine/files/Content.h"
#include "engine/object/Object.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/random/Random.h"
#include "engine/sound/AudioSource.h"
#include "engine/text/PlainText.h"
#include "play/input/AimMarks.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/PuttingState.h"
#include "ui/views/InputLockManager.h"

using namespace Game;

TEST(Round, HolesArePlayedIntoTheCupByTouchesAlone) {
    for (const HoleToTry& hole : {par3, par4, par5}) {
        SCOPED_TRACE(std::string(hole.course) + " " + std::to_string(hole.hole));
        TouchedRound round;
        ASSERT_TRUE(round.enter(hole));
        const std::string shots = round.playHole();
        EXPECT_TRUE(round.isHoled()) << shots;
        // Two over par is the limit, so five shots on a par three.
        EXPECT_LE(round.mode()->getShotNumber(), hole.par + 2) << shots;
        EXPECT_EQ(round.launches, round.mode()->getShotNumber());
        // Just the first eleven entries are compared, up to the flight of the first shot; what
        // follows depends on how many shots the hole takes.
        EXPECT_THAT(
            std::vector(round.story.begin(), round.story.begin() + 11),
            testing::ElementsAre("IntroFlybyState", "film AnimatorCamera", "PreAimState", "film PreAimingCamera",
                                 "AimSwingState", "film AimingCamera", "film PreSwingCamera", "film SwingCamera",
                                 "BallFlightState", "film BallFlightCamera", "film tee"));
        EXPECT_EQ(round.story.back(), "PracticeResultState");
        ASSERT_TRUE(round.goOn(TouchedRound::To::sameHole));
        EXPECT_EQ(round.mode()->getShotNumber(), 0);
        EXPECT_EQ(GolfGameSettings::instance()->currentHoleNumber, hole.hole);
    }
}

TEST(Round, TheMousesWheelBringsWhoAimsNearer) {
    TouchedRound round;
    ASSERT_TRUE(round.enter(par4));
    ASSERT_TRUE(round.waitForTurn());
    ASSERT_TRUE(round.finger.canAim());
    // How far the camera moved along its own line of sight after the wheel was turned: positive is
    // nearer, negative is farther, and a move straight sideways counts as zero.
    const auto after = [&](float notches) {
        const Vec3 before = Camera::main()->node().position();
        round.world.part<Input>().push({.kind = InputKind::Wheel, .position = {540, 900}, .wheel = {0, notches}});
        round.finger.wait(60);
        const Vec3 way = Camera::main()->node().position() - before;
        return glm::dot(way, Camera::main()->node().forward());
    };
    const float nearer = after(3);
    EXPECT_GT(nearer, 20);
    // Turning back must undo at least half of the way: after coming 30 nearer, the camera has to
    // go back by more than 15.
    EXPECT_LT(after(-3), -nearer / 2);
    // With no notches the camera must stand exactly still. This also shows that the two moves
    // before had come to rest, as leftover motion would count here.
    EXPECT_EQ(after(0), 0);

    round.finger.shoot();
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canSwing(); }));
    round.finger.swing();
    ASSERT_TRUE(round.runUntil([&] { return round.inState<BallFlightState>(); }));
    // The result is of no interest, since the camera follows the ball. What matters is that these
    // notches are not saved up for the next aiming, which the last check would notice.
    after(3);
    ASSERT_TRUE(round.waitForTurn() && round.finger.canAim());
    EXPECT_EQ(after(0), 0) << "it was turned while the ball flew";
}

// Sixty feet from the cup, ready to aim.
static bool aimFromNear(TouchedRound& round, const Vec3& side) {
    const Vec3 cup = round.mode()->getGolfer()->ball->holePosition;
    // Sixty aside and also sixty up, so that the search for the ground starts from above even
    // where it rises beside the hole.
    round.mode()->placeGolferAtPosition(computePositionOnGround(cup + (side + up) * 60.0f));
    round.run(1);  // until the turn before is gone
    return round.runUntil([&] { return round.finger.canAim(); }, 20);
}

// From each side of the hole: near it, a step of some feet is half the picture.
TEST(Round, TheDistanceStandsBesideTheRing) {
    TouchedRound round;
    ASSERT_TRUE(round.enter(par4) && round.waitForTurn());
    for (const Vec3& side : {forward, -forward, right, -right}) {
        SCOPED_TRACE(std::to_string(side.x) + " " + std::to_string(side.z));
        ASSERT_TRUE(aimFromNear(round, side));
        const Element& figure = Element::on(*round.world.find<AimingStateUI>()->ringFigure->child("pill"));
        const Canvas& canvas = *figure.canvas();
        // The ring is a place in the world and the figure an element of the interface, so the ring
        // is brought into canvas units before they are compared.
        const Vec2 ring = canvas.fromPixels(round.finger.pixelsOf(TargetAimer::current()->Position()));
        const Rect place = figure.worldRect(), picture = canvas.element().worldRect();
        // Gap from the ring's middle to the nearer edge of the figure, on whichever side it
        // stands. With the middles 160 apart and a width of 100 it is 110, which lies within the
        // allowed 90 to 170.
        const float aside = std::abs(place.center().x - ring.x) - place.width() / 2;
        EXPECT_TRUE(aside > 90 && aside < 170) << aside << " units from the ring's middle";
        EXPECT_NEAR(place.center().y, ring.y, 5);
        EXPECT_TRUE(place.min.x > picture.min.x && place.max.x < picture.max.x);
    }
}

// The interface is a column in the middle of it.
TEST(Round, TheDistanceIsSeenWhereverTheRingIsInAWideWindow) {
    struct WideScreen final : Device {
        Screen screen() const override { return {.width = 320, .height = 180}; }
    };
    // Kept by the test as well as by the round, because the picture is cleared and read back
    // through it. Its size has to match the screen above.
    const auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 320, .height = 180});
    TouchedRound round(std::make_shared<WideScreen>(), device);
    // Only the interface is drawn.
    auto& cameras = round.world.part<Scenery>().cameras;
    std::vector<Camera*> resting;
    round.world.beforeDrawing.subscribe(&round.managers, [&] {
        resting = std::exchange(cameras, {});
        // With the cameras taken away nothing else covers the last picture, so it is cleared to
        // white. Dark pixels found later then come from the interface.
        device->clear({1, 1, 1, 1});
    });
    round.world.interfaceDrawing.subscribe(&round.managers, [&] { cameras = std::exchange(resting, {}); });
    ASSERT_TRUE(round.enter(par4) && round.waitForTurn() && aimFromNear(round, forward));
    Finger& finger = round.finger;
    Node& figure = *round.world.find<AimingStateUI>()->ringFigure->child("pill");
    for (float x : {300.0f, 20.0f}) {
        Vec2 held = finger.pixelsOf(TargetAimer::current()->Position());
        // A twentieth of the way, as the finger moves in twenty steps: from 160 to 300 each is 7
        // pixels. The sign turns by itself when the target lies to the left.
        const Vec2 step((x - held.x) / 20, 0);
        finger.touch(InputKind::PointerDown, held);
        finger.wait(2);
        for (int i = 0; i < 20; ++i) finger.touch(InputKind::PointerMove, held += step), finger.wait(1);
        finger.touch(InputKind::PointerUp, held);
        finger.wait(30);
        const Element& place = Element::on(figure);
        // A point a little inside the figure's left edge, at half its height, where its dark
        // ground is expected.
        const Vec2 end = place.canvas()->toPixels({place.worldRect().min.x + 20, place.worldRect().center().y});
        // The window's middle is at 160, so the figure must be left of 80 or right of 240.
        EXPECT_GT(std::abs(end.x - 160), 80) << "beside the column";
        // White was laid below, so a dark value proves that the figure is really drawn here and
        // not cut off at the column.
        EXPECT_LT(device->read().at(int(end.x), int(end.y))[1], 128) << "at " << end.x;
    }
}

TEST(Round, TheSameTouchesGiveTheSameFlights) {
    TouchedRound first;
    // Recording begins before the hole is entered and playing back does too, so both rounds count
    // their frames from the same moment.
    first.world.part<Input>().startRecording();
    ASSERT_TRUE(first.enter(par3));
    first.playHole();
    const std::int64_t frames = first.world.time.frame;
    const auto touches = first.world.part<Input>().stopRecording();
    // Two empty lists would be equal as well, and the comparison at the end would prove nothing.
    ASSERT_FALSE(first.rests.empty());

    TouchedRound again;
    again.world.part<Input>().play(touches);
    ASSERT_TRUE(again.enter(par3));
    while (again.world.time.frame < frames) again.world.frame();
    // Compared exactly, without tolerance: the same input in the same frames must lead to
    // identical places.
    EXPECT_EQ(again.rests, first.rests);
}

namespace {

// Something comes between, in one frame of a shot.
struct DisturbedRound : TouchedRound {
    // The order counts: the number of each entry shifts the first frame that is tried and appears
    // in the trace.
    enum class By { Focus, Pause, SecondFinger, Leaving };
    struct Broken {};

    // Runs within a frame of the shot. A second finger comes and goes and the shot continues; the
    // other kinds end in an exception, because the touch that was under way cannot be carried on.
    void disturb(By what) {
        if (what == By::SecondFinger) {  // the first one goes on
            finger.touch(InputKind::PointerDown, {200, 900}, 2);
            finger.touch(InputKind::PointerUp, {240, 900}, 2);
            return;
        }
        if (what == By::Focus) world.focus(false);
        if (what == By::Pause) world.pause(true);
        if (what == By::Leaving) leave();
        run(0.2);
        if (what == By::Focus) world.focus(true);
        if (what == By::Pause) world.pause(false);
        throw Broken();
    }
    // False if the shot is over before that frame.
    bool playDisturbed(By what, int atFrame) {
        // Plays a shot and lets the disturbance come in the given frame, counted from the shot's
        // start. The comparison is for equality, so it comes once, even if frames run during the
        // disturbance are counted too.
        int frames = 0;
        bool hasCome = false, wasHeld = false;
        const int before = launches;
        inEachFrame = [&] {
            if (++frames != atFrame) return;
            hasCome = true;
            // Noted before disturbing: if the ball is already flying, the launch was meant, and
            // the check after the break does not apply.
            wasHeld = launches == before;
            disturb(what);
        };
        try {
            playShot();
        } catch (Broken) {
            // Cleared first, since lifting the finger and running on may pass through the hook
            // again. The finger is lifted because the exception left it where it was, and that
            // must not launch the ball.
            inEachFrame = nullptr;
            finger.letGo();
            run(0.5);
            if (wasHeld) EXPECT_EQ(launches, before) << "a ball flew that nobody let go";
        }
        inEachFrame = nullptr;
        return hasCome;
    }
    void expectNothingLeft() {
        run(1);
        EXPECT_FALSE(mode());
        EXPECT_FALSE(GameStateManager::instance()->getCurrentState());
        EXPECT_FALSE(GolfCameraManager::instance()->CurrentSequence());
        const std::pair now(waitingCallbacks(), waitingPromises());
        // The first leaving is compared with itself and sets the measure; later ones must match
        // it. If 3 callbacks and 1 promise wait after the first, a fourth callback after the
        // second is a failure.
        EXPECT_EQ(now, waiting.value_or(now));
        waiting = now;
        // A looping sound would go on for good after the mode has ended, so music is the one kind
        // allowed to.
        for (AudioSource* source : world.findAll<AudioSource>())
            if (source->isPlaying() && source->isLooping())
                EXPECT_TRUE(source->clipName().path.starts_with("music/")) << source->clipName().path;
    }
    std::optional<std::pair<int, int>> waiting;  // callbacks and promises, after the mode was left
};

}

// Whatever comes between, in each moment of a shot in turn: no ball flies that nobody let go, and there is a next shot.
// ROUND_STEP=10 ./test Round tries every tenth frame.
TEST(Round, ASecondThoughtOfThePhoneCostsNoShot) {
    using By = DisturbedRound::By;
    const char* wish = switches::roundStep.text();
    const int step = wish ? std::atoi(wish) : 240;
    for (const By what : {By::Focus, By::Pause, By::SecondFinger, By::Leaving}) {
        DisturbedRound round;
        Blueprint::load(round.world, "Common/Sounds")->instantiate();
        ASSERT_TRUE(round.enter(par5) && round.waitForTurn());
        bool hasCome = true;  // until the whole shot has been tried
        // The kinds start a quarter step apart, so that together they cover more moments. With a
        // step of 240 they begin at frames 5, 65, 125 and 185; with 10 at 5, 7, 10 and 12. A kind
        // is done when the shot ends before the frame comes, or after the first failure.
        for (int frame = 5 + int(what) * step / 4; hasCome && !HasFailure(); frame += step) {
            SCOPED_TRACE("disturbed by " + std::to_string(int(what)) + " in frame " + std::to_string(frame));
            // An earlier shot of this loop may have gone in, and then there is no next shot until
            // the hole is begun again.
            if (round.isHoled()) ASSERT_TRUE(round.goOn(TouchedRound::To::sameHole));
            hasCome = round.playDisturbed(what, frame);
            if (what == By::Leaving && hasCome) {
                round.expectNothingLeft();
                ASSERT_TRUE(round.enter(par5));
            }
            EXPECT_FALSE(round.world.part<InputLocks>().isLocked());
            ASSERT_TRUE(round.waitForTurn()) << "no next shot";
        }
    }
}

namespace {

// Files that cannot be read for a while.
struct Damage final : ContentSource {
    // Each path in this set is said to exist and reads as a word that is no blueprint. For other
    // paths this source has nothing.
    std::set<std::string> files;
    std::optional<std::string> read(std::string_view path) const override {
        return exists(path) ? std::optional<std::string>("damaged") : std::nullopt;
    }
    bool exists(std::string_view path) const override { return files.contains(std::string(path)); }
};

struct RandomRound : TouchedRound {
    std::shared_ptr<Damage> damage = std::make_shared<Damage>();
    // A fixed seed, so a failure comes again with the same touches.
    Random random{7};

    RandomRound() { world.part<Content>().add(damage); }
    // Replaces the damage of before, so an empty set repairs everything. Blueprints are forgotten
    // each time, as one that was read earlier could otherwise hide the change in its file.
    void spoil(std::set<std::string> blueprints) {
        damage->files.clear();
        for (const std::string& name : blueprints) damage->files.insert("blueprints/Blueprints/" + name + ".blueprint");
        world.part<Blueprints>().forget();
    }
    // About three frames in ten bring a touch. Of these, three in ten jump anywhere and the rest
    // wander, with a drift towards greater y, which makes pulls likely. A touch always begins with
    // a press, and each later one has a chance of 15 in 100 to lift.
    void touchAnything(double seconds) {
        bool isDown = false;
        Vec2 place{540, 1700};
        for (const double end = world.time.real + seconds; world.time.real < end;) {
            if (random.unit() < 0.3f) {
                if (random.unit() < 0.3f)
                    place = {random.between(170.0f, 1080.0f), random.between(160.0f, 1920.0f)};
                else
                    place += Vec2(random.between(-40.0f, 40.0f), random.between(-40.0f, 90.0f));
                const InputKind kind = !isDown                 ? InputKind::PointerDown
                                       : random.unit() < 0.15f ? InputKind::PointerUp
                                                               : InputKind::PointerMove;
                isDown = kind != InputKind::PointerUp;
                finger.touch(kind, place);
            }
            // About one frame in twenty is a long one, so that touches also meet a stumbling frame
            // rate.
            world.frame(random.unit() < 0.05f ? 0.1f : 1 / 60.0f);
        }
        // Lifts a finger that is still down, so that the next turn does not begin in the middle of
        // a pull.
        if (isDown) finger.touch(InputKind::PointerUp, place);
    }
    // From a foot beside the cup.
    bool holeOut() {
        // Five tries, since a putt can miss even from here. If no putt is offered in time the try
        // is spent without a shot.
        for (int i = 0; i < 5 && !isHoled(); ++i) {
            mode()->placeGolferAtPosition(mode()->getGolfer()->ball->holePosition + Vec3(1, 0, 0));
            run(0.5);  // the interface of before goes
            if (runUntil([&] { return finger.canPutt(); })) playShot();
        }
        return isHoled();
    }
};

}

// Touches at random, on all holes, with holes and views that fail: there is always a next shot, and nothing of the mode
// stays. ROUND_SECONDS=300 plays an hour.
TEST(Round, RandomTouchesLeadToANextShot) {
    const char* wish = switches::roundSeconds.text();
    const float seconds = wish ? float(std::atof(wish)) : 8;
    RandomRound round;
    std::size_t nodes = 0;
    // Counts components, inactive things included as far as the search returns them; it is the
    // number compared after each hole.
    auto countNodes = [&] { return round.world.findAll<Component>(true).size(); };
    for (auto& [id, course] : PlayedHole::data().courseConfig)
        for (auto& hole : course->holeInfos) {
            SCOPED_TRACE(course->asset + " " + std::to_string(hole.hole));
            const HoleToTry next{course->asset.c_str(), hole.hole, hole.par};
            // The damaged files take extra time, so without the switch they are tried on holes
            // whose number divides by four, such as 4 and 8.
            const bool isSpecial = wish || hole.hole % 4 == 0;
            if (isSpecial) {
                const std::string file = formatted("Courses/%s/Hole%02d", next.course, next.hole);
                // Without the hole or the mode, entering must fail and clear up after itself: a
                // mode or a lock that stayed would block the next attempt in this same round.
                for (const std::string& missing : {file, std::string("Screens/Gameplay/TestSinglePlayerGameMode")}) {
                    round.spoil({missing});
                    EXPECT_FALSE(round.enter(next)) << missing;
                    round.run(1);
                    EXPECT_FALSE(round.mode());
                    EXPECT_FALSE(round.world.part<InputLocks>().isLocked());
                }
                // The hole and the mode can be read again now, and a loading screen that fails
                // must not keep the player from entering.
                round.spoil({"ThemeAssets/GameModeLoadingScreen"});
            }
            ASSERT_TRUE(round.enter(next));
            round.touchAnything(seconds);
            ASSERT_TRUE(round.waitForTurn()) << "no next shot";
            if (isSpecial) {
                EXPECT_TRUE(round.holeOut());
                EXPECT_TRUE(round.goOn(TouchedRound::To::sameHole)) << "no next round";
                round.spoil({});
            }
            round.leave();
            round.run(2);
            EXPECT_FALSE(round.mode());
            // The measure is taken after the first hole was left, so things that are made once and
            // kept are already in it. From then on up to three more are tolerated: 1000 allows
            // 1003, while a leak on each hole soon exceeds that.
            if (!nodes) nodes = countNodes();
            EXPECT_LE(countNodes(), nodes + 3) << "something stays";
        }
    EXPECT_GT(round.launches, 0);
}
