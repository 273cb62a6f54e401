/*
 * Records what a player sees in each frame from the start of aiming until the ball leaves, keeps
 * the shot, plays it back and compares the two. Eyes listens for events to start and stop its
 * clock and stores a Sight per frame; CarefulPlayer makes the aim, the view and the spin differ
 * from their defaults, so that there is something to compare. The test first gathers three shots,
 * then replays each with several frame lengths and screen widths. Both series count time from the
 * start of aiming, which is what makes them comparable, and Eyes has to be closed between shots.
 */
#include "../tournaments/round/RoundByTouches.h"
#include "KeptShot.h"
#include "core/events/Hear.h"
#include "engine/device/Device.h"
#include "features/replay/list/PlayedReplay.h"
#include "features/replay/play/ReplayShotGameModeController.h"
#include "play/input/AimMarks.h"
#include "play/input/SwingEvents.h"
#include "play/ui/AimSwingStateUI.h"

using namespace Game;

namespace {

// What a player sees of their shot, from the moment in which they begin to aim or to putt.
struct Sight {
    // Number is the count of the entries before it and sizes the arrays. Radius and Needle use
    // just the x of their place.
    enum What { Ring, Radius, Pull, Spin, Needle, Number };
    double time = 0;  // seconds
    std::string club;
    std::array<Vec3, Number> places{};  // feet, units of the canvas, and degrees
    std::optional<Vec3> eye;            // while the player aims
};

// Keeps references to the world and the finger, so both must outlive it. Sights are added only
// between began and ballLeft; close() makes it ready for the next shot.
struct Eyes : Object {
    Eyes(World& world, const Finger& finger) : world(world), finger(finger) {
        hear<GoToAimEvent>(this, [this](auto&) { begin(); });
        hear<GoToPuttingEvent>(this, [this](auto&) { begin(); });
        hear<GolferTookShotEvent>(this, [this](auto&) {
            // Only the first shot after the start counts. The member is named through this because
            // the constructor's parameter of the same name hides it and is not captured.
            if (began && !ballLeft) ballLeft = this->world.time.real - *began;
        });
    }
    void begin() {
        // Aiming can begin more than once in a stroke, and the clock must not start again then.
        if (!began) began = world.time.real;
    }
    void look() {
        const auto* mode = GolfGameModeBaseDriver::running();
        // Also leaves out frames with no golf mode running or no golfer, where there would be no
        // setup to read.
        if (!began || ballLeft || !mode || !mode->getGolfer()) return;
        const auto& setup = *mode->getGolfer()->shotSetupData;
        Sight now{.time = world.time.real - *began, .club = setup.clubParameters.clubId};
        // Outside the aim state eye stays empty, which keeps other movements of the camera out of
        // secondsOfMoving.
        if (const Camera* view = Camera::main(); view && GolfGameModeBaseDriver::isInAimState())
            now.eye = view->node().position();
        if (const auto* ring = TargetAimer::current(); ring && ring->node().isActiveInTree())
            now.places[Sight::Ring] = ring->Position(), now.places[Sight::Radius].x = ring->radius();
        now.places[Sight::Spin] = {setup.spinnaBounceParameters.forwardAngle, setup.spinnaBounceParameters.sideAngle,
                                   0};
        for (const BallPullUI* meter : world.findAll<BallPullUI>())
            if (Node* ball = meter->isShowing ? Finger::findBelow(meter->node(), "ball") : nullptr) {
                now.places[Sight::Pull] = Vec3(Element::on(*ball).anchoredPosition(), 0);
                now.places[Sight::Needle].x = finger.needleAngle(*meter);
            }
        seen.push_back(now);
    }
    void close() { seen.clear(), began.reset(), ballLeft.reset(); }

    World& world;
    const Finger& finger;
    std::vector<Sight> seen;
    std::optional<double> began, ballLeft;
};

// Finds the nearest point on the stretch from a to b, not on the endless line. From (4, 3) to the
// stretch from (0, 0) to (10, 0) the share is 40 / 100 = 0.4, the nearest point (4, 0) and the
// distance 3. If a and b are the same, it measures to a and avoids dividing by zero.
double distance(const Vec3& from, const Vec3& a, const Vec3& b) {  // to the way between the two
    const Vec3 way = b - a;
    const float long2 = glm::dot(way, way);
    return glm::distance(from, long2 > 0 ? a + way * std::clamp(glm::dot(from - a, way) / long2, 0.0f, 1.0f) : a);
}

// What was seen at each moment of the record comes again within some frames of it: at most one step is done in each.
void expectSame(const std::vector<Sight>& then, const std::vector<Sight>& now, const ReplayShotData& shot,
                double frame) {
    // About 0.12 seconds at 60 frames a second and 0.23 at 30.
    const double late = 7 * frame;  // seconds
    // How far each place may be off, in the order of Sight::What, as are the names below.
    static constexpr std::array<double, Sight::Number> hair{1, 0.1, 1, 0.2, 3};
    static constexpr const char* names[] = {"ring", "radius", "pull", "spin", "needle"};
    std::optional<float> began;
    for (auto& action : shot.userActions) {
        const bool begins = dynamic_cast<GoToAimEvent*>(action.get()) || dynamic_cast<GoToPuttingEvent*>(action.get());
        if (begins && !began) began = action->time;
        // Actions from before the aiming have no sights to go with them.
        if (!began) continue;
        const double time = action->time - *began;
        const auto before = std::ranges::find_if(then, [&](auto& sight) { return sight.time >= time; });
        // Sights end when the ball leaves, so neither this action nor a later one has anything to
        // compare with.
        if (before == then.end()) break;
        std::array<double, Sight::Number> least;
        // Stays this large if the replay has no sight near the moment, and then each comparison
        // fails.
        least.fill(1e9);
        bool hasClub = false;
        for (std::size_t i = 1; i < now.size(); ++i) {
            if (std::abs(now[i].time - time) > late) continue;
            hasClub |= now[i].club == before->club;
            // Measures to the stretch between two neighbouring sights, so a place that was passed
            // between two frames still counts as reached. Each place may find its best match in a
            // different frame.
            for (int what = 0; what < Sight::Number; ++what)
                least[what] =
                    std::min(least[what], distance(before->places[what], now[i - 1].places[what], now[i].places[what]));
        }
        EXPECT_TRUE(hasClub) << time;
        for (int what = 0; what < Sight::Number; ++what)
            EXPECT_LE(least[what], hair[what]) << names[what] << " at " << time;
    }
}

// For how long the player saw the view move. What comes in jumps moves in few frames.
double secondsOfMoving(const std::vector<Sight>& seen) {
    // Adds up the time between frames in which the eye moved by more than 0.01. A glide over 30
    // frames at 60 a second gives 0.5 seconds, while the same way in one jump gives 0.017.
    double seconds = 0;
    for (std::size_t i = 1; i < seen.size(); ++i)
        if (seen[i].eye && seen[i - 1].eye && glm::distance(*seen[i].eye, *seen[i - 1].eye) > 0.01f)
            seconds += seen[i].time - seen[i - 1].time;
    return seconds;
}

// A device whose screen the test can change while the phone runs. The type has to be written
// Device::Screen, as Screen alone means this struct here.
struct Screen : Device {
    Device::Screen shape;
    Device::Screen screen() const override { return shape; }
};

// A player with some care, who aims anew and gives the ball spin.
struct CarefulPlayer {
    Phone& phone;
    RoundByTouches& round;
    // Moves in 25 small steps with a wait after each, so that the game sees a drag and not a jump.
    // The last step lands exactly on to, and the wait after lifting lets the view settle.
    void drag(Vec2 from, Vec2 to) {
        constexpr int steps = 25;
        round.finger->touch(InputKind::PointerDown, from);
        round.finger->wait(1);
        for (int i = 1; i <= steps; ++i) {
            round.finger->touch(InputKind::PointerMove, from + (to - from) * (float(i) / steps));
            round.finger->wait(1);
        }
        round.finger->touch(InputKind::PointerUp, to);
        round.finger->wait(20);
    }
    void aim(float share) {  // of the way to where the game aims
        // Drags the aimer to a point on the line between ball and aimer: with a share of 0.9 and
        // an aimer 200 feet away, it ends 180 feet from the ball.
        const Vec3 ball = round.mode()->getGolfer()->ball->position(), grip = FDCAimer::current()->Position();
        drag(round.finger->pixelsOf(grip), round.finger->pixelsOf(ball + (grip - ball) * share));
    }
    void lookAside() {  // the ground stays under the finger
        // Starts 300 pixels beside the aimer, so that the finger takes hold of the ground and not
        // of the aimer.
        const Vec2 beside = round.finger->pixelsOf(FDCAimer::current()->Position()) + Vec2(300, 0);
        drag(beside, beside - Vec2(0, 200));
    }
    const Element& part(std::string_view name) {
        // The named part must exist below the aiming UI; the result is used without a check.
        return Element::on(*Finger::findBelow(phone.world.find<AimSwingStateUI>()->node(), name));
    }
    void spin() {
        round.finger->tap(part("ballAdjustButton"));
        // The slider is looked up only after this wait, when the panel has had time to open. It is
        // closed again at the end, so that it does not lie over the swing.
        round.finger->wait(40);
        const Element& slider = part("forwardSpinSlider");
        const Vec2 middle = slider.canvas()->toPixels(slider.worldRect().center());
        drag(middle, middle - Vec2(0, 60));
        round.finger->tap(part("closeButton"));
        round.finger->wait(40);
    }
};

}

// A drive, an approach with another club and spin, and a putt: by frames of another length and on another screen, too.
TEST(SeenAgain, AsItWasToThePlayer) {
    const auto device = std::make_shared<Screen>();
    Phone phone({.device = device});
    phone.reachMenu();
    RoundByTouches round(phone);
    ASSERT_TRUE(round.enter());
    Eyes eyes(phone.world, *round.finger);
    round.inEachFrame = [&] { eyes.look(); };
    CarefulPlayer ada{phone, round};
    struct Kept {
        std::vector<Sight> seen;
        double ballLeft;
        std::string replayId;
    };
    std::vector<Kept> all;
    for (int stroke = 0; stroke < 8 && all.size() < 3; ++stroke) {
        ASSERT_TRUE(round.waitForTurn()) << phone.whatIsThere();
        // The first two shots to be kept are strokes from the course and the third is a putt. A
        // stroke of the other kind is played but not kept, and eight strokes are the limit.
        const bool isPutt = round.finger->canPutt(), isKept = all.size() < 2 ? !isPutt : isPutt;
        if (all.empty()) ada.lookAside();
        if (isKept && !isPutt) ada.aim(all.empty() ? 0.9f : 0.7f);
        if (isKept && all.size() == 1) ada.spin();
        round.hit();
        ASSERT_TRUE(phone.runUntil([&] { return eyes.ballLeft.has_value(); }, 10)) << phone.whatIsThere();
        // Copied before close() empties the eyes for the next stroke.
        const std::vector<Sight> seen = eyes.seen;
        const double ballLeft = *eyes.ballLeft;
        eyes.close();
        if (!isKept) continue;
        phone.tap("keepButton");
        ASSERT_TRUE(round.waitForTurn());  // it is kept when the ball has come to rest
        const auto kept = keptShots(phone);
        ASSERT_EQ(kept.size(), all.size() + 1);
        // Finds the new replay as the one whose id is not known yet, without relying on the order
        // of the list.
        for (auto& shot : kept)
            if (std::ranges::find(all, shot->replayId, &Kept::replayId) == all.end())
                all.push_back({seen, ballLeft, shot->replayId});
    }
    ASSERT_EQ(all.size(), 3u);

    using State = ReplayShotGameModeController::ReplayModeState;
    // Gives null while another mode or none is running, so isIn is simply false then.
    auto mode = [] { return dynamic_cast<ReplayShotGameModeController*>(GameModeManager::getCurrentGameMode()); };
    auto isIn = [&](State state) { return mode() && mode()->modeState() == state; };
    for (auto& [seen, ballLeft, replayId] : all) {
        const auto shot = keptShot(phone, replayId);
        ASSERT_TRUE(shot);
        // The first pair is the reference; the others change either the frame length or the width,
        // so that a failure shows which of the two matters.
        for (const auto& [step, width] : {std::pair(1 / 60.0f, 1080), {1 / 30.0f, 1080}, {1 / 60.0f, 1440}}) {
            SCOPED_TRACE(shot->defaultShotName + " " + std::to_string(step) + " " + std::to_string(width));
            device->shape.width = width;
            FlowManager::instance()->loadGameMode(replayShotGameMode, PlayedReplay{shot});
            ASSERT_TRUE(phone.runUntil([&] { return isIn(State::INTRO); })) << phone.whatIsThere();
            phone.tap("watchButton");
            // Drops the sights of the pass before, so that only this replay is compared.
            eyes.close();
            for (double end = phone.world.time.real + 90; !isIn(State::INTRO) && phone.world.time.real < end;) {
                // Steps the world directly, since the length of the frame has to be the one under
                // test. The loop ends at INTRO or after 90 seconds, and a replay that never got to
                // its shot is caught by the check of ballLeft.
                phone.world.frame(step);
                eyes.look();
            }
            ASSERT_TRUE(eyes.ballLeft);
            EXPECT_NEAR(*eyes.ballLeft, ballLeft, 0.25);
            expectSame(seen, eyes.seen, *shot, step);
            EXPECT_NEAR(secondsOfMoving(eyes.seen), secondsOfMoving(seen), 0.1 + step);
            // The first kept shot had the view turned aside, so it must show real movement; two
            // series without any would agree as well.
            if (replayId == all[0].replayId) EXPECT_GT(secondsOfMoving(seen), 0.3);
            // The mode has to be gone before the next pass, or its INTRO could be taken for that
            // of the new replay.
            mode()->onExit();
            ASSERT_TRUE(phone.runUntil([&] { return !mode(); }));
        }
    }
}
