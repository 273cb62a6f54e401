/*
 * Simulates each day's lucky shot on its own hole with the lent clubs, ball and wind, and checks
 * that the middle can be hit and that mistakes spread over the rings. LuckyShotHole sets up bag,
 * flag, ball and wind once; after that each restFrom call aims and simulates one shot. The test
 * first searches a grid for the best aim, then varies power and side around it and counts the
 * rings.
 */
#include <gtest/gtest.h>

#include "../../Switches.h"
#include "../../play/PlayedHole.h"
#include "MiniGameDays.h"

using namespace Game;

namespace {

// A lucky shot as the event lays it out, with the clubs and the ball that the game lends.
struct LuckyShotHole : PlayedHole {
    explicit LuckyShotHole(const LuckyShotDay& day) : day(day) {
        const auto& config = day.event.config;
        load(config.courseDefn.course, config.courseDefn.hole);
        const auto& [ballId, ball] = *data().luckyShotBallProgressionConfig.begin();
        player->inventoryBall->ballId = ballId;
        player->inventoryBall->config = ball;
        Inventory inventory;
        InventoryBag& bag = inventory.bags.emplace_back();
        for (const auto& [id, levels] : data().luckyShotClubProgressionConfig) {
            inventory.clubs[id] =
                std::make_shared<InventoryClub>(InventoryClub{.clubId = id, .level = 99, .config = levels.front()});
            bag.selectedClubIds.insert(id);
        }
        GolfGameSettings::instance()->setPhysicsTuningData(data().physicsTuningsData);
        player->clubBag = ClubFactory::createClubBag(inventory, *player);
        player->selectedClub = nullptr;
        hole().PlaceFlagAtPin(int(config.pin), &Node::create("flag"));
        player->ball->holePosition = cup = hole().CurrentPin()->position();
        // The ground is searched from 100 above the configured place, and the ball is put on what
        // is found. More than 0.3 between the two means that event and course disagree.
        const Vec3 ground = computePositionOnGround(config.ballPos + engine::up * 100.0f);
        EXPECT_LT(glm::distance(ground, config.ballPos), 0.3f) << "the ground is at " << ground.y;
        putBall(ground);
        player->shotSetupData->wind = Wind();
        player->shotSetupData->wind->setAngle(float(day.wind.angle), hole().GetNorth());
        player->shotSetupData->wind->setSpeed(day.wind.speed);
    }

    // How far from the cup a shot rests that is aimed so far short of the pin and to its right.
    float restFrom(float beyond, float right, float power = 1, float aside = 0) {
        auto& setup = *player->shotSetupData;
        const Vec3 ball = player->ball->position();
        const Vec3 along = glm::normalize(Vec3(cup.x - ball.x, 0, cup.z - ball.z));
        // A quarter turn in the plane: along (0, 0, 1) gives across (1, 0, 0).
        const Vec3 across(along.z, 0, -along.x);
        aimAt(cup + along * beyond + across * right + engine::up * 100.0f);
        setup.playerParameters.pushPull = aside;
        // Comes after aimAt, because the power is computed from the set-up that the aim has
        // changed.
        setup.playerParameters.power = ShotSetupManager::computePowerNow(setup, ball) * power;
        auto config = BallSimConfig::createDefault();
        auto shot =
            SimulationManager::instance()->simulateImmediately("lucky shot", config, player->shotSetupData, ball, cup);
        // A sunk ball counts as distance 0, and height is left out of the distance.
        end = shot->isSunk() ? cup : shot->position();
        return glm::distance(Vec2(end.x, end.z), Vec2(cup.x, cup.z));
    }
    int ringAt(float distance) const {
        const auto& radii = day.event.config.ringRadii;
        // The radii must rise. With radii 5, 15 and 30, a distance of 5 is ring 0, 5.1 is ring 1,
        // and 31 gives 3, which means no ring.
        return int(std::ranges::lower_bound(radii, distance) - radii.begin());
    }

    const LuckyShotDay& day;
    Vec3 cup{0}, end{0};
};

}

// A player who aims well and hits well is in the middle; small mistakes cost a ring, not the bag.
TEST(LuckyShotHoles, EachRingCanBeReached) {
    for (auto& day : smallGameDays<LuckyShotDay>("luckyshot.json")) {
        const auto& config = day.event.config;
        SCOPED_TRACE(config.courseDefn.course + " " + std::to_string(config.courseDefn.hole));
        LuckyShotHole hole(day);
        float best = 1000, beyond = 0, right = 0;
        // 15 times 9 aims with full power and no push; on a tie the earlier aim stays.
        for (float b = -60; b <= 10; b += 5)
            for (float r = -20; r <= 20; r += 5)
                if (const float rest = hole.restFrom(b, r); rest < best) best = rest, beyond = b, right = r;
        const int rings = day.event.maxTargetRings;
        ASSERT_EQ(int(config.ringRadii.size()), rings);
        // The last slot takes the shots that miss all rings.
        std::vector<int> hits(std::size_t(rings + 1));
        std::string story;
        for (float power : {0.94f, 0.97f, 1.0f, 1.03f, 1.06f})
            for (float aside : {-4.0f, -2.0f, -1.0f, 0.0f, 1.0f, 2.0f, 4.0f}) {
                const float rest = hole.restFrom(beyond, right, power, aside);
                ++hits[std::size_t(std::min(hole.ringAt(rest), rings))];
                story += std::to_string(int(rest)) + " ";
            }
        std::string count;
        for (int ring : hits) count += std::to_string(ring) + " ";
        RecordProperty("hits", count);
        if (switches::luckyShots)
            std::printf(
                "%s %s %s from %.1f: best %.1f ft, aimed %.0f beyond %.0f right, first aim %.0f ft; rings %s; %s\n",
                config.id.c_str(),
                std::string(enumText(GolfPhysicsUtils::GetTerrainBelowPosition(config.ballPos))).c_str(),
                std::string(enumText(hole.player->selectedClub->clubType)).c_str(), hole.player->ball->position().y,
                best, beyond, right, hole.restFrom(0, 0), count.c_str(), story.c_str());
        EXPECT_LE(best, config.ringRadii[0]) << "the middle is out of reach";
        // Misses may be any number, but the 35 swings must reach each ring at least once.
        for (int ring = 0; ring < rings; ++ring) EXPECT_GT(hits[std::size_t(ring)], 0) << ring << ": " << story;
    }
}
