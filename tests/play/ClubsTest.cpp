/*
 * Plays full swings by touch from places scattered over a par 5 and measures how far from the aim
 * each club's ball comes down. A place is used only if it offers a club that has no result yet.
 * There the shot is played twice, with a good pull and a short one, and the grade that onSwing
 * reports is checked after both. The map of misses holds the distances and also tells which clubs
 * are finished.
 */
#include <gtest/gtest.h>

#include "TouchedRound.h"
#include "engine/random/Random.h"
#include "physics/finders/ShotFinder.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/ShotPreviewLineController.h"
#include "play/states/SwingState.h"
#include "play/ui/BallFlightStateUI.h"

namespace Game {

// From anywhere on the hole, until every club but the putter has had its turn. After each good shot comes one that is
// pulled far too little, from the same place: what the game calls both is printed, and true.
TEST(Clubs, APullToTheCupThatIsLetGoInTheMiddleBringsTheBallDownAtTheAim) {
    TouchedRound round;
    ASSERT_TRUE(round.enter(par5));
    const Golfer& player = *round.mode()->getGolfer();
    const Vec3 tee = player.ball->position(), cup = player.ball->holePosition;
    round.finger.beforeLettingGo = [&] {
        const Node& needle = *round.world.find<FullSwingUI>()->node().child("meter/accuracyRect/needle");
        constexpr float arcRange = 50;
        // The remainder folds a full turn away, so 359 degrees count as 1 degree off the middle,
        // on the other side.
        while (std::abs(std::remainder(needle.localAngles().z, 360.0f)) > SwingState::TOLERANCE * arcRange)
            round.finger.wait(1);
    };
    std::optional<SwingShotType> grade;
    SwingEvents::current().onSwing.subscribe(&round.managers, [&grade](Ball&, SwingShotType type) { grade = type; });
    auto tell = [&](ClubType club, const char* how) {
        round.run(1);  // until it is written
        std::string words;
        for (Label* label : round.world.find<BallFlightStateUI>()->node().findAllBelow<Label>())
            if (label->node().name() != "swingQualityMessage") words += "  " + label->text();
        std::printf("%-10s %-8s %-8s%s\n", std::string(enumText(club)).c_str(), how,
                    std::string(enumText(*grade)).c_str(), words.c_str());
    };
    Random luck(3);
    std::map<ClubType, float> missedBy;
    // Sand is skipped once the sand wedge has its result, and rough once the rough iron has. Other
    // ground is not ruled out here, since the club there depends on more than the lie.
    auto isTried = [&](const Vec3& place) {  // what is played from there
        const TerrainType lie = GolfPhysicsUtils::GetTerrainBelowPosition(place + engine::up);
        if (TerrainUtils::isSand(lie)) return missedBy.contains(ClubType::SandWedge);
        return TerrainUtils::isRough(lie) && missedBy.contains(ClubType::RoughIron);
    };
    // The first try is the tee itself. Later ones lie 30 to 98 percent of the way to the cup,
    // shifted by up to 150 along both horizontal axes. The seed is fixed, so the places are the
    // same in each run.
    for (int i = 0; i < 3000 && missedBy.size() < 7; ++i) {
        Vec3 place = i ? lerp(tee, cup, luck.between(0.3f, 0.98f)) : tee;
        if (i) place += Vec3(luck.between(-150.0f, 150.0f), 0, luck.between(-150.0f, 150.0f));
        place = computePositionOnGround(place);
        if (isTried(place)) continue;
        round.mode()->placeGolferAtPosition(place);
        round.run(0.5);  // the interface of before goes
        round.runUntil([&] { return round.finger.canAim() || round.finger.canPutt(); });
        const bool isBlocked = ShotPreviewLineController::current()->arcHasCollision();
        if (!round.finger.canAim() || isBlocked || missedBy.contains(player.selectedClub->clubType)) continue;
        round.finger.shoot();
        round.runUntil([&] { return round.finger.canSwing(); });
        const Vec3 aim = player.shotSetupData->aimPosition;
        // Read once the swing is ready, so the result is booked under the club that really swings.
        const ClubType club = player.selectedClub->clubType;
        // A ball has come to rest when this count has grown; rests of earlier shots must not end
        // the wait.
        const std::size_t rests = round.rests.size();
        round.finger.swing();
        ASSERT_TRUE(round.runUntil([&] { return round.rests.size() > rests; })) << enumText(club);
        constexpr float offTheGround = 0.5f;  // seconds: the club may have touched the grass
        for (const auto& collision : player.ball->shotRecorder->replay->collisions)
            if (collision->time > offTheGround) {
                // Only the first late touch counts, and height is left out: an offset of (3, 5, 4)
                // is a miss of 5. Without such a touch the club stays open and may be tried again
                // elsewhere.
                const Vec3 off = collision->position - aim;
                missedBy[club] = glm::length(Vec2(off.x, off.z));
                break;
            }
        tell(club, "good");
        EXPECT_NE(grade, SwingShotType::NORMAL) << enumText(club);

        round.mode()->placeGolferAtPosition(place);
        round.run(0.5);
        ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
        round.finger.shoot();
        ASSERT_TRUE(round.runUntil([&] { return round.finger.canSwing(); }));
        const std::size_t before = round.rests.size();
        round.finger.swing(FullSwingUI::PULL_BACK_AREA * 0.6f);
        ASSERT_TRUE(round.runUntil([&] { return round.rests.size() > before; })) << enumText(club);
        tell(club, "too weak");
        EXPECT_EQ(grade, SwingShotType::NORMAL) << enumText(club);
    }
    std::string tried;
    for (auto& [club, feet] : missedBy) tried += std::string(enumText(club)) + " ";
    // Checked before the distances, because the loop below would pass on an empty map.
    EXPECT_EQ(missedBy.size(), 7u) << tried;
    for (auto& [club, feet] : missedBy) EXPECT_LT(feet, 2) << enumText(club);
}

}
