/*
 * Plays fingers and a mouse on the aiming view and checks that the camera stays above the ground,
 * inside the hole's border and free of jumps. Fingers pushes input events and runs a frame;
 * InputPanZoomRotate turns them into a pan position, a pinch and a turn, which frame() hands to
 * the camera. A test can hang its own measurements on eachFrame, which runs after the camera has
 * been moved. Some tests push events themselves to get at single presses, buttons and keys.
 */
#include <gtest/gtest.h>

#include "FilmedRound.h"
#include "camera/CameraGround.h"
#include "camera/InputPanZoomRotate.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "physics/course/AllHoles.h"
#include "play/input/InputDrag.h"

using namespace Game;

namespace {

// Fingers on the aiming view, which does what they ask, as it does while the player aims.
struct Fingers {
    explicit Fingers(FilmedRound& round) : round(round) {
        round.prepare(round.proposedAim());
        camera = &round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
        // Read after film(), so that the input works with the camera that was just asked for.
        input.cameraContext = round.cameras().CurrentCamera();
        input.origin = round.cup;
    }

    struct Way {
        Vec2 from, to;  // pixels
    };
    // All fingers go down, move evenly and are lifted together, with one frame for each step. The
    // time is rounded to whole steps: 0.6 seconds are 18 moves at a rate of 30 and 72 at 120. A
    // time shorter than half a step gives a press and a release without a move.
    void move(const std::vector<Way>& fingers, float seconds, float rate) {
        auto push = [&](InputKind kind, float share) {
            // Every finger is pushed before the frame runs, so a pair is never seen with only one
            // of them moved. Pointers are numbered from 1.
            for (std::size_t i = 0; i < fingers.size(); ++i)
                round.links.world.part<Input>().push(
                    {.kind = kind, .pointer = int(i) + 1, .position = mix(fingers[i].from, fingers[i].to, share)});
        };
        push(InputKind::PointerDown, 0);
        frame(rate);
        for (int i = 1, count = int(seconds * rate + 0.5f); i <= count; ++i) {
            push(InputKind::PointerMove, float(i) / float(count));
            frame(rate);
        }
        // Lifted where the last move ended, so the release adds no way of its own.
        push(InputKind::PointerUp, 1);
        frame(rate);
    }
    void frame(float rate) {
        // The world's frame comes first, as it turns the pushed events into the values read below.
        round.links.world.frame(1 / rate);
        if (input.panPosition) camera->pan(*input.panPosition);
        if (input.twoFingerPinchDelta != 0) camera->combinedPinchZoom(input.twoFingerPinchDelta);
        if (input.rotationDelta != 0) camera->rotateDelta(input.rotationDelta);
        eachFrame();
    }
    Vec3 eye() const { return camera->node().position(); }

    FilmedRound& round;
    AimingCameraSequence* camera;
    InputPanZoomRotate& input = Node::create("input").add<InputPanZoomRotate>();
    std::function<void()> eachFrame = [] {};
};

}

TEST(CameraNavigation, AnHourOfFingersNeverLosesTheHole) {
    // Game time for each hole: 60 / 13 is about 4.6 minutes, 10 / 13 about 46 seconds.
    const float minutes = (filmsAll() ? 60.0f : 10.0f) / 13;
    for (const CourseHole& where : allHoles) {
        Links links;
        ASSERT_TRUE(links.load(where.course, where.number));
        FilmedRound round(links, where.par());
        round.start(0, 0);
        Fingers fingers(round);
        const auto& borders = *links.hole().HoleBoundaryManager;
        // Seeded with the hole's number, so a failure comes back with the same fingers.
        Random luck{std::uint64_t(where.number)};
        const std::string name = where.path();
        auto place = [&] { return Vec2(luck.between(100.0f, 980.0f), luck.between(500.0f, 1800.0f)); };
        EXPECT_FALSE(borders.isOutOfCameraBound(fingers.eye())) << name;
        Vec3 last = fingers.eye();
        float longestStep = 0;
        int low = 0, outside = 0;
        fingers.eachFrame = [&] {
            // Where no ground is found the height counts as 3, which is not low.
            low += CameraGround::heightAbove(fingers.eye()).value_or(3) < 2.99f;
            // Half a unit nearer to the cup. An eye counts as outside only if this point is
            // outside too, which forgives one that rests on the border.
            const Vec3 inwards = fingers.eye() + normalized(round.cup - fingers.eye()) * 0.5f;
            outside += borders.isOutOfCameraBound(fingers.eye()) && borders.isOutOfCameraBound(inwards);
            // Frames with a pan are left out, since a finger may drag the view as fast as it
            // likes. The last place is still kept in them, so a step is always that of a single
            // frame.
            if (!fingers.input.panPosition) longestStep = std::max(longestStep, glm::distance(fingers.eye(), last));
            last = fingers.eye();
        };
        while (links.world.time.game < minutes * 60) {
            const Vec2 from = place(), to = place();
            const float time = luck.between(0.2f, 1.0f);
            // Zero leads to two fingers, any other number to one.
            if (luck.between(0, 2)) {
                fingers.move({{from, to}}, time, 60);
                continue;
            }
            // Two fingers on both sides of a place: they part or meet, and turn.
            const float angle = luck.between(0.0f, 360.0f), turned = angle + luck.between(-45.0f, 45.0f);
            auto aside = [](float angle, float apart) {
                return Vec2(cosine(angle * degrees), sine(angle * degrees)) * apart;
            };
            // The offset is added for one finger and taken away for the other. With a place at
            // (500, 900), angle 0 and 200 pixels they start at (700, 900) and (300, 900).
            const Vec2 before = aside(angle, luck.between(100.0f, 350.0f)),
                       after = aside(turned, luck.between(100.0f, 350.0f));
            fingers.move({{from + before, from + after}, {from - before, from - after}}, time, 60);
        }
        EXPECT_EQ(low, 0) << name;
        EXPECT_EQ(outside, 0) << name;
        EXPECT_LT(longestStep, 60) << name << ": jumps";
    }
}

TEST(CameraNavigation, TheSameFingersLeadToTheSameViewAtEveryRate) {
    std::vector<Vec3> eyes, looks;
    float height = 0;
    for (float rate : {30.0f, 60.0f, 120.0f}) {
        Links links;
        ASSERT_TRUE(links.load("whisper", 1));
        FilmedRound round(links, 4);
        round.start(0, 0);
        Fingers fingers(round);
        fingers.move({{{540, 1200}, {640, 1000}}}, 0.6f, rate);
        // The fingers part to twice their distance without turning, around a middle that stays at
        // (550, 1000).
        fingers.move({{{400, 1100}, {250, 1200}}, {{700, 900}, {850, 800}}}, 0.8f, rate);
        // The same middle, but now the line between the fingers turns by about 63 degrees while it
        // grows from 500 to 671 pixels.
        fingers.move({{{300, 1000}, {400, 700}}, {{800, 1000}, {700, 1300}}}, 0.8f, rate);
        eyes.push_back(fingers.eye());
        looks.push_back(fingers.camera->node().forward());
        height = CameraGround::heightAbove(eyes[0]).value_or(0);
        // Views that had hardly moved would agree at every rate and prove nothing.
        EXPECT_GT(glm::distance(fingers.eye(), fingers.camera->aimingCameraInfo->first), 10);
    }
    // The run at 30 frames a second is the measure for the other two. The distance allowed grows
    // with the height, a twentieth of it.
    for (std::size_t i : {1, 2}) {
        EXPECT_LT(glm::distance(eyes[i], eyes[0]), height * 0.05f);
        EXPECT_LT(angleBetween(looks[i], looks[0]), 3);
    }
}

// One finger that stays after two does not drag the ground away.
TEST(CameraNavigation, LiftingOneOfTwoFingersDoesNotPan) {
    Links links;
    ASSERT_TRUE(links.load("whisper", 1));
    FilmedRound round(links, 4);
    round.start(0, 0);
    Fingers fingers(round);
    auto& input = links.world.part<Input>();
    for (int id : {1, 2}) input.push({.kind = InputKind::PointerDown, .pointer = id, .position = {300.0f * id, 900}});
    fingers.frame(60);
    input.push({.kind = InputKind::PointerUp, .pointer = 2, .position = {600, 900}});
    fingers.frame(60);
    // Taken after the frame in which the second finger was lifted, so only the moves of the
    // remaining one count.
    const Vec3 eye = fingers.eye();
    for (int i = 0; i < 10; ++i) {
        // Goes from 900 to 1080 in steps of 20, which would be a clear pan for a finger that had
        // been alone from the start.
        input.push({.kind = InputKind::PointerMove, .pointer = 1, .position = {300, 900.0f + 20 * i}});
        fingers.frame(60);
    }
    EXPECT_EQ(fingers.eye(), eye);
}

// A thumb that slips off a button leaves the view where it is, and a finger on its way over one does not make it jump.
TEST(CameraNavigation, ButtonsDoNotMoveTheView) {
    Links links;
    ASSERT_TRUE(links.load("whisper", 1));
    FilmedRound round(links, 4);
    round.start(0, 0);
    Fingers fingers(round);
    // Otherwise frame() would pan from this input as well, past the AimingInput under test.
    fingers.input.setEnabled(false);
    auto& aiming = Node::create("aiming").add<AimingInput>();
    aiming.panZoomRotate->cameraContext = round.cameras().CurrentCamera();
    aiming.panZoomRotate->origin = round.cup;
    Node& canvas = Node::create("Canvas");
    canvas.add<Canvas>();
    Element& button = Element::on(Node::create("Button", &canvas));
    button.setAt(Place::topLeft);
    button.setSize({Extent::fixed(300), Extent::fixed(200)});
    // The button reaches from 400 to 700 across and from 1000 to 1200 down, so (550, 1100) is its
    // middle.
    button.setMargin({400, 1000, 0, 0});
    button.node().add<Button>();

    float longestStep = 0;
    Vec3 last = fingers.eye();
    fingers.eachFrame = [&] {
        if (const auto place = aiming.getPanPosition()) fingers.camera->pan(*place);
        longestStep = std::max(longestStep, glm::distance(fingers.eye(), last));
        last = fingers.eye();
    };
    // Pressed on the button and pulled off it upwards; the view may not move at all, not even once
    // the finger has left it.
    fingers.move({{{550, 1100}, {550, 700}}}, 0.5f, 60);
    EXPECT_EQ(longestStep, 0);
    // A way beside the button to measure by: 150 pixels in 6 moves, 25 in each.
    fingers.move({{{100, 1100}, {250, 1100}}}, 0.1f, 60);
    // Sets the longest step back to 0, so the next move is measured by itself.
    const float usualStep = std::exchange(longestStep, 0);
    EXPECT_GT(usualStep, 0);
    // Again 25 pixels in each of 36 moves, but across the button. A pan that paused there and
    // caught up afterwards would make one step far longer than usual.
    fingers.move({{{100, 1100}, {1000, 1100}}}, 0.6f, 60);
    EXPECT_LT(longestStep, 2 * usualStep);
}

TEST(CameraNavigation, AMouseTurnsWithTheRightButtonAndPinchesWithControl) {
    Links links;
    ASSERT_TRUE(links.load("whisper", 1));
    FilmedRound round(links, 4);
    round.start(0, 0);
    Fingers fingers(round);
    auto& asked = fingers.input;
    auto mouse = [&](InputKind kind, const Vec2& position, int button = 0) {
        InputEvent event{.kind = kind, .pointer = InputEvent::mouse, .position = position};
        event.button = button;
        links.world.part<Input>().push(event);
        fingers.frame(60);
    };
    // Runs no frame of its own, so the key takes effect with the next mouse event.
    auto control = [&](InputKind kind) {
        InputEvent event{.kind = kind};
        event.text = "Left Ctrl";
        links.world.part<Input>().push(event);
    };
    mouse(InputKind::PointerMove, {500, 900});
    mouse(InputKind::PointerDown, {500, 900}, 1);
    mouse(InputKind::PointerMove, {540, 900});
    EXPECT_GT(asked.rotationDelta, 5);
    EXPECT_TRUE(asked.isBeingUsed);
    mouse(InputKind::PointerUp, {540, 900}, 1);
    mouse(InputKind::PointerMove, {600, 900});
    // The mouse went 60 pixels further, but with the button up that is no turn.
    EXPECT_EQ(asked.rotationDelta, 0);
    EXPECT_FALSE(asked.isBeingUsed);

    control(InputKind::KeyDown);
    mouse(InputKind::PointerDown, {600, 900});
    mouse(InputKind::PointerMove, {600, 960});
    // 60 pixels downwards with the key held make a pinch of 1.
    EXPECT_NEAR(asked.twoFingerPinchDelta, 1, 1e-3f);
    EXPECT_FALSE(asked.panPosition);
    control(InputKind::KeyUp);
    // The mouse button is still down, so the same drag goes on as a pan once the key is up.
    mouse(InputKind::PointerMove, {600, 970});
    mouse(InputKind::PointerMove, {600, 990});
    EXPECT_EQ(asked.twoFingerPinchDelta, 0);
    EXPECT_TRUE(asked.panPosition);
}

TEST(CameraNavigation, AnEyeOutsideTheHoleComesBackToItsBorder) {
    Links links;
    ASSERT_TRUE(links.load("whisper", 1));
    FilmedRound round(links, 4);
    round.start(0, 0);
    Fingers fingers(round);
    const auto& borders = *links.hole().HoleBoundaryManager;
    const Vec3 ball = round.ball.position();
    // Far behind the ball, on the side away from the cup.
    fingers.camera->node().setPosition(ball + normalized(ball - round.cup) * 3000.0f);
    // Called directly and checked without a frame, so the correction has to be complete when it
    // returns.
    fingers.camera->CheckCameraOOB();
    // Looks one unit from the eye towards the ball, because the eye itself may rest right on the
    // border.
    EXPECT_FALSE(borders.IsOutOfBound(fingers.eye() + normalized(ball - fingers.eye())));
    // Here missing ground counts as height 0 and fails, unlike in the long test above.
    EXPECT_GE(CameraGround::heightAbove(fingers.eye()).value_or(0), 2.99f);
}
