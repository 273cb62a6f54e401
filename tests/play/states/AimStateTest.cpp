/*
 * Drags the aim with a simulated finger and checks the marks, the club, the preview line and the
 * power of the shot. The fixture provides a hole with aiming already begun; touches go in by
 * screen position and the results are read from the target, the player's shot setup and the
 * current marks. Some tests leave or re-enter the state by hand, since entering and leaving it
 * changes the view, the marks and the power.
 */
#include "play/states/AimState.h"

#include <gtest/gtest.h>

#include "play/AimedHole.h"
#include "play/input/AimMarks.h"
#include "play/input/ShotPreviewLineController.h"
#include "play/input/SwingEvents.h"
#include "play/ui/AimingStateUI.h"
#include "ui/theme/UISounds.h"

namespace Game {

struct AimStateTest : testing::Test, AimedHole {};

TEST_F(AimStateTest, TheRingFollowsTheFingerInTheSameFrameAndTheClubComesByItself) {
    std::vector<ClubType> clubs;
    // Notes the new club of each change, and that it came from aiming. One drag must give exactly
    // one change and one sound.
    eventBus().Subscribe<GolferActiveClubChangedEvent>(player.get(), [&](const GolferActiveClubChangedEvent& event) {
        EXPECT_TRUE(event.aiming);
        clubs.push_back(event.golfer->selectedClub->clubType);
    });
    std::vector<std::string> heard;
    world.part<UISounds>().play = [&](std::string_view sound) { heard.emplace_back(sound); };
    world.find<AimingStateUI>()->afterLoad();
    EXPECT_TRUE(ShotPreviewLineController::current()->isVisible());
    const Vec3 before = target();
    touch(InputKind::PointerDown, fingerOver(before));
    ASSERT_TRUE(aim->isDragging());
    EXPECT_LT(glm::distance(target(), before), 1);
    // Half the distance to the first aim, which is short enough to call for another club.
    const Vec3 nearer = computePositionOnGround(ball() + (before - ball()) * 0.5f);
    touch(InputKind::PointerMove, fingerOver(nearer));
    EXPECT_LT(glm::distance(target(), nearer), 3) << "in the frame of the touch";
    EXPECT_EQ(player->shotSetupData->aimPosition, target());
    touch(InputKind::PointerUp, fingerOver(nearer));
    EXPECT_FALSE(aim->isDragging());
    EXPECT_EQ(clubs, std::vector{ClubType::ShortIron});
    EXPECT_EQ(heard, std::vector<std::string>{"GP_ClubSwitch"});
    // Gives the preview line time to catch up with the new aim. Its end is compared from above,
    // without the height.
    run(3);
    const auto& way = ShotPreviewLineController::current()->linePositions();
    ASSERT_FALSE(way.empty());
    EXPECT_LT(glm::distance(Vec2(way.back().x, way.back().z), Vec2(target().x, target().z)), 2);
}

TEST_F(AimStateTest, AnAimOutOfReachComesBackToWhereTheClubCarries) {
    const Vec3 before = target();
    touch(InputKind::PointerDown, fingerOver(before));
    // 15 percent farther than the first aim, which is more than the club carries.
    const Vec3 beyond = ball() + (before - ball()) * 1.15f;
    touch(InputKind::PointerMove, fingerOver(computePositionOnGround(beyond)));
    TargetRedLine* limit = TargetRedLine::current();
    EXPECT_TRUE(limit->node().isActive());
    // During the drag the two marks are apart and the limit line shows. Letting go hides the line
    // and brings both marks together at the club's carry distance, give or take 3 yards.
    EXPECT_GT(glm::distance(FDCAimer::current()->Position(), target()), 30) << "the ring stays behind the finger";
    touch(InputKind::PointerUp, fingerOver(computePositionOnGround(beyond)));
    EXPECT_FALSE(limit->node().isActive());
    EXPECT_NEAR(yards(), player->getClubStat(ClubStatType::CarryDistance), 3);
    EXPECT_LT(glm::distance(FDCAimer::current()->Position(), target()), 0.1f);
}

// There the eye stands lower, and sees more ground in each pixel.
TEST_F(AimStateTest, TheRingIsMovedAsFinelyInAWideWindow) {
    // Returns how many feet the aim moves for one pixel of finger movement, in a window of the
    // given width.
    auto feetOfAPixel = [&](int width) {
        auto& scenery = world.part<Scenery>();
        scenery.screen = scenery.device().target(width, 1080, false);
        // Enters the state again so that the view is set up for the new window, then waits for it
        // to settle.
        aim->onExitState();
        aim->onEnterState();
        run(5);
        constexpr int pixels = 10;
        const Vec3 before = target();
        Vec2 finger = fingerOver(before);
        touch(InputKind::PointerDown, finger);
        // Ten steps of one pixel, each a touch of its own. The same steps backwards must return
        // the aim to within 1 ft, so no error builds up along the way.
        for (int i = 0; i < pixels; ++i) touch(InputKind::PointerMove, finger += Vec2(0, 1));
        const float moved = glm::distance(before, target());
        EXPECT_LT(glm::length(fingerOver(target()) - finger), 24) << "the finger is still on the ring";
        for (int i = 0; i < pixels; ++i) touch(InputKind::PointerMove, finger -= Vec2(0, 1));
        EXPECT_LT(glm::distance(before, target()), 1);
        touch(InputKind::PointerUp, finger);
        return moved / pixels;
    };
    const float upright = feetOfAPixel(608), wide = feetOfAPixel(1920);
    // The first check makes sure that the aim moves noticeably at all. The second allows the wide
    // window to be at most a tenth coarser than the upright one.
    EXPECT_GT(upright, 0.3f);
    EXPECT_LT(wide, upright * 1.1f);
}

// The estimate of the power takes a frame or more.
TEST_F(AimStateTest, WhoeverShootsAtOnceHasThePowerForThisAim) {
    const Vec3 before = target();
    touch(InputKind::PointerDown, fingerOver(before));
    touch(InputKind::PointerMove, fingerOver(computePositionOnGround(ball() + (before - ball()) * 0.85f)));
    // Leaves right after the move, without waiting for the estimate. The power must already equal
    // the one computed directly for this aim.
    aim->onExitState();
    const auto& setup = *player->shotSetupData;
    EXPECT_FLOAT_EQ(setup.playerParameters.power, ShotSetupManager::computePowerNow(setup, ball()));
    // An estimate that arrives late must not overwrite that power.
    run(3);
    EXPECT_FLOAT_EQ(setup.playerParameters.power, ShotSetupManager::computePowerNow(setup, ball()));
    EXPECT_FALSE(TargetAimer::current()->node().isActive());
    EXPECT_FALSE(FDCAimer::current()->node().isActive());
    EXPECT_FALSE(ShotPreviewLineController::current()->isVisible());
}

}
