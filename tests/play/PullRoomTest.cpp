/*
 * Checks on small phone-shaped pictures that the meter for pulling the ball fits what the player
 * sees: its ball must lie on the drawn ball, and its parts must have room in the picture. A round
 * is entered without drawing the hole, then the ball is put at a place on the ground and the
 * finger brings up the swing or putting meter. The rectangles of that meter are then compared.
 * Places are drawn from a seeded source, so a failure can be repeated from its trace.
 */
#include <gtest/gtest.h>

#include "../Switches.h"
#include "../physics/course/AllHoles.h"
#include "TouchedRound.h"
#include "engine/device/Device.h"
#include "engine/picture/GraphicsDevice.h"
#include "presentation/ball/BallContactShadowHandler.h"
#include "presentation/course/HoleScenery.h"

using namespace Game;

namespace {

// As players hold them, but small: what counts is where things lie in the picture, and nobody looks at it.
struct PhoneShape {
    int width, height, bar;  // pixels; the bar covers the lower edge
};
constexpr PhoneShape phoneShapes[] = {{90, 160, 0}, {90, 200, 5}, {120, 160, 3}};

// Takes the same shape as the graphics device built in SeenRound. The two must agree, since
// positions in the picture are compared with sizes of the screen.
struct ShapedDevice final : Device {
    explicit ShapedDevice(const PhoneShape& shape) : shape(shape) {}
    const PhoneShape shape;
    Screen screen() const override { return {.width = shape.width, .height = shape.height, .safeBottom = shape.bar}; }
};

// The hole as it is drawn, on which the ball lies that the player sees; no frame is spent on drawing it.
struct SeenRound : TouchedRound {
    explicit SeenRound(const PhoneShape& shape)
        : TouchedRound(std::make_shared<ShapedDevice>(shape), std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
                                                                  .width = shape.width, .height = shape.height})) {
        auto& cameras = world.part<Scenery>().cameras;
        // The list is emptied just before drawing and restored before the interface is drawn, so
        // code that asks for the cameras at other times still finds them. Both steps are needed:
        // without the second one the list would stay empty from the first frame on.
        world.beforeDrawing.subscribe(&managers, [&] { resting = std::exchange(cameras, {}); });
        world.interfaceDrawing.subscribe(&managers, [&] { cameras = std::exchange(resting, {}); });
    }
    std::vector<Camera*> resting;

    // Somewhere around the way from tee to cup, in play.
    Vec3 anyLie(Random& luck) {
        // Widens the box around tee and cup on each side. With the tee at x = 0 and the cup at x =
        // 100, x is drawn from -150 to 250. The height of the box is not used: each try starts at
        // 400 and is brought to the ground.
        constexpr float border = 150;  // feet
        const Hole& hole = *CourseManager::instance()->CurrentHole;
        const Vec3 tee = hole.Tees[0]->position(), cup = hole.CurrentPin()->position();
        const Vec3 low = glm::min(tee, cup) - border, high = glm::max(tee, cup) + border;
        for (;;) {
            const Vec3 place = computePositionOnGround({luck.between(low.x, high.x), 400, luck.between(low.z, high.z)});
            // The terrain is looked up downwards, so the search starts a little above the ground
            // and not on it.
            const TerrainType lie = GolfPhysicsUtils::GetTerrainBelowPosition(place + up);
            const bool isPlayed = lie == TerrainType::Fairway || lie == TerrainType::RoughShallow ||
                                  lie == TerrainType::RoughDeep || lie == TerrainType::Bunker ||
                                  lie == TerrainType::Green;
            // Places on other terrain or out of bounds are thrown away and drawn again. The number
            // of tries has no limit, so the box must contain some ground in play.
            if (isPlayed && !hole.HoleBoundaryManager->IsOutOfBound(place)) return place;
        }
    }

    // Brings the ball to a point of the ground and ends with a meter ready to be pulled. Where a
    // putt is offered that is at once; elsewhere the aim has to be confirmed first. False means
    // that the turn or the swing did not come in time.
    bool playFrom(const Vec3& place) {
        mode()->placeGolferAtPosition(place + up * mode()->getGolfer()->ball->getRadius());
        run(1);  // until the turn before is gone
        if (!runUntil([&] { return finger.canAim() || finger.canPutt(); }, 20)) return false;
        if (finger.canPutt()) return true;
        run(0.5);
        finger.shoot();
        return runUntil([&] { return finger.canSwing(); }, 10);
    }
};

// For messages only: fractions are cut off, so a rectangle that sticks out by less than a unit can
// look as if it fitted.
std::string cornersOf(const Rect& rect) {
    return std::to_string(int(rect.min.x)) + " " + std::to_string(int(rect.min.y)) + " to " +
           std::to_string(int(rect.max.x)) + " " + std::to_string(int(rect.max.y));
}

}

// A peg carries the ball above the ground on which others are laid.
TEST(PullRoom, WhoPullsTheBallSeesJustOne) {
    const PhoneShape& shape = phoneShapes[0];
    SeenRound round(shape);
    ASSERT_TRUE(round.enter(par3));
    ASSERT_TRUE(round.runUntil([] { return groundMarks() != nullptr; }));
    ASSERT_TRUE(round.waitForTurn());
    const Ball& ball = *round.mode()->getGolfer()->ball;
    const auto* shade = ball.node().findBelow<BallContactShadowHandler>(Inactive::Include);
    // Distance between the middle of the meter's ball and the ball drawn in the world. The two
    // count y from opposite edges, hence the turning over: 40 in a picture 160 high becomes 120.
    // It runs on for a while first, so that the camera can settle.
    auto pixelsBetween = [&] {
        round.run(1);
        const Vec3 lies = GolfCameraManager::instance()->CurrentCamera()->toScreen(shade->drawnBall->node().position());
        const Element& pulled = Element::on(*Finger::findBelow(round.world.find<FullSwingUI>()->node(), "ball"));
        const Vec2 middle = pulled.canvas()->toPixels(pulled.worldRect().center());
        return glm::distance(middle, Vec2(lies.x, float(shape.height) - lies.y));
    };
    round.run(0.5);
    round.finger.shoot();
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canSwing(); }, 10));
    EXPECT_LT(pixelsBetween(), 1) << "on the tee";
    ASSERT_TRUE(round.playFrom(computePositionOnGround(ball.position() + forward * 30.0f)));
    EXPECT_LT(pixelsBetween(), 1) << "on the ground";
}

// Full power is reached in the cup below the ball: whatever the ground is like, there must be room for it.
TEST(PullRoom, CupAndFigureAreInThePictureWhereverTheBallLies) {
    // Six lies unless the switch says otherwise. Six make one hole with six lies for each shape;
    // 48 make four holes with twelve each. What the division leaves over is dropped: 50 also gives
    // four times twelve.
    int lies = 6;
    switches::swingLies.read(lies);
    constexpr int ofAHole = 12;  // at least: coming to a hole takes longer than a lie
    const auto holes = std::size_t(std::clamp(lies / ofAHole, 1, int(allHoles.size())));
    for (const PhoneShape& shape : phoneShapes)
        for (std::size_t number = 0; number < holes; ++number) {
            // Starts at the eighth entry of the list and goes round to its beginning after the
            // last.
            const CourseHole& where = allHoles[(number + 7) % allHoles.size()];
            SeenRound round(shape);
            ASSERT_TRUE(round.enter({where.course, where.number, where.par()}));
            ASSERT_TRUE(round.runUntil([] { return groundMarks() != nullptr; }));
            ASSERT_TRUE(round.waitForTurn());
            // The seed depends on the hole and not on the shape, so each phone shape meets the
            // same sequence of lies.
            Random luck{number + 1};
            for (int i = 0; i < lies / int(holes); ++i) {
                // At the first place the ground is drawn well below the one that balls feel.
                const Vec3 place = i || number ? round.anyLie(luck) : computePositionOnGround({-137.2f, 400, 638.6f});
                SCOPED_TRACE(std::string(where.course) + " " + std::to_string(where.number) + ", " +
                             std::to_string(shape.width) + "x" + std::to_string(shape.height) + ", from " +
                             std::to_string(place.x) + " " + std::to_string(place.z));
                ASSERT_TRUE(round.playFrom(place));
                const bool isPutt = round.finger.canPutt();
                // Both branches need one type, so the first is cast to the base that the two
                // meters share.
                const BallPullUI& meter = isPutt ? static_cast<BallPullUI&>(*round.world.find<PuttingUI>())
                                                 : *round.world.find<FullSwingUI>();
                auto rectOf = [&](const char* name) {
                    return Element::on(*Finger::findBelow(meter.node(), name)).worldRect();
                };
                const Element& ball = Element::on(*Finger::findBelow(meter.node(), "ball"));
                const Rect picture = ball.canvas()->element().worldRect();
                if (isPutt) {
                    // A putt is checked for the longest pull alone: straight down from the ball's
                    // middle it must end above the lower edge. The checks of cup and figure below
                    // are for the full swing.
                    EXPECT_GT(ball.worldRect().center().y - SlingshotUI::MAX_PULLBACK_MAGNITUDE, picture.min.y);
                    continue;
                }
                const Rect cup = rectOf("cup"), figure = rectOf("figure"), rule = rectOf("rule");
                for (const Rect& part : {cup, figure})
                    EXPECT_TRUE(part.min.x >= picture.min.x && part.min.y >= picture.min.y &&
                                part.max.x <= picture.max.x && part.max.y <= picture.max.y)
                        << cornersOf(part) << " in " << cornersOf(picture);
                // The figure has to stand clear above the rule; edges that just touch are a
                // failure.
                EXPECT_GT(figure.min.y, rule.max.y);
            }
        }
}
