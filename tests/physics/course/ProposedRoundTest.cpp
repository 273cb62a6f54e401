/*
 * Plays the loaded holes by the aims that ProposedRound proposes and checks that these aims are
 * good enough. The first test swings perfectly, the second only looks at where drives should land,
 * and the third adds random errors to each swing. Each hole gets a new world, and start() resets
 * ball, cup and strokes before each round. The tests gather a story of the shots, because a bare
 * count would not tell which aim went wrong.
 */
#include <gtest/gtest.h>

#include "AllHoles.h"
#include "ProposedRound.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

// A player who swings well and changes no aim is on the green two strokes below par: from each tee, to each pin.
TEST(ProposedRound, PerfectSwingsReachGreensInRegulation) {
    int reached = 0;
    std::string missed;
    for (const CourseHole& where : allHoles) {
        Links links;
        // Asserted, not expected: without a hole the calls below have nothing to work on, so the
        // whole test stops.
        ASSERT_TRUE(links.load(where.course, where.number));
        const int par = where.par();
        ProposedRound round(links);
        for (int tee = 0; tee < 3; ++tee)
            for (int pin = 0; pin < 3; ++pin) {
                round.start(tee, pin);
                std::string story;
                // Par 3 allows one stroke, par 4 two and par 5 three. The loop ends earlier once
                // the ball is on the green.
                while (round.strokes < par - 2 && !round.isOnGreen()) {
                    // Both are read before play(), which moves the ball and would change the
                    // answer.
                    const Vec3 from = round.ball.position(), aim = round.proposedAim();
                    const Vec3 end = round.play(aim)->position();
                    story += " " + std::to_string(int(glm::distance(aim, from))) + " ft aimed, " +
                             std::to_string(int(glm::distance(end, from))) + " hit, " +
                             std::string(enumText(GolfPhysicsUtils::GetTerrainBelowPosition(end)));
                }
                // Above par 3 at least two strokes are allowed, so stopping after one means that
                // the drive reached the green.
                EXPECT_FALSE(par > 3 && round.strokes == 1)
                    << where.path() << ", tee " << tee << ": the drive that the game proposes is on the green";
                if (round.isOnGreen())
                    ++reached;
                else
                    missed += std::string(where.course) + " " + std::to_string(where.number) + ", tee " +
                              std::to_string(tee) + ", pin " + std::to_string(pin) + ":" + story + "\n";
            }
    }
    std::printf("%d of %d reached\n%s", reached, int(allHoles.size()) * 9, missed.c_str());
    // The limit is for all holes together, so single misses are allowed, and their stories are
    // shown if there are too many.
    EXPECT_GE(reached, 112) << missed;
}

// A player who watches a drive come down must see it, past all trees and hills.
TEST(ProposedRound, FairwayCamerasSeeWhereLongShotsLand) {
    for (const CourseHole& where : allHoles) {
        Links links;
        ASSERT_TRUE(links.load(where.course, where.number));
        // On a par 3 the first shot goes for the green, so there is no fairway landing to watch.
        if (where.par() == 3) continue;
        ProposedRound round(links);
        for (int tee = 0; tee < 3; ++tee) {
            round.start(tee, 0);
            const Vec3 bounce = round.proposedAim() + engine::up * 2.0f;
            // Starts so far off that any locator is nearer. If a hole has none, the distance stays
            // huge and fails the range check below.
            Vec3 camera(1e9f);
            for (const auto& locator : links.hole().FairwayCamLocators)
                if (glm::distance(locator->position(), bounce) < glm::distance(camera, bounce))
                    camera = locator->position();
            const float far = glm::distance(camera, bounce);
            EXPECT_TRUE(far > 140 && far < 400) << where.path() << ", tee " << tee << ": " << far;
            ColliderHit hit;
            const LayerMask all = GolfGameLayers::ballRayCast() | GolfGameLayers::foliage();
            // Dividing by the distance gives the ray a direction of length one. It stops 1 ft
            // short, so that what is at the landing point itself does not count. The collider's
            // name is read only when something was hit.
            EXPECT_FALSE(links.world.part<PhysicsScene>().rayCast(camera, (bounce - camera) / far, far - 1, all, hit))
                << where.path() << ", tee " << tee << ": " << hit.collider->name << " in the way";
        }
    }
}

// Wherever newcomers have got to, no aim leads into the water, and there is a way home for those who miss half of their
// shots.
TEST(ProposedRound, NewcomersGetHomeFromEverywhere) {
    constexpr int rounds = 20, most = 25;
    for (const CourseHole& where : allHoles) {
        Links links;
        ASSERT_TRUE(links.load(where.course, where.number));
        const BoundaryManager& borders = *links.hole().HoleBoundaryManager;
        ProposedRound round(links);
        Random luck{std::uint64_t(where.number)};
        int shots = 0, wet = 0;
        for (int i = 0; i < rounds; ++i) {
            // The tee changes with each round and the pin with every third: round 5 has tee 2 and
            // pin 1. Twenty rounds cover all nine pairs twice and begin again with two more.
            round.start(i % 3, i / 3 % 3);
            std::string story;
            while (round.strokes < most && !round.isOnGreen()) {
                const Vec3 aim = round.proposedAim();
                ++shots;
                // It is the aim that is judged here, not the ball: a bad swing may still end in
                // the water and costs only its stroke.
                wet += borders.CheckPointInHazard(aim) >= 0;
                // Power errs mostly on the short side, from a quarter too little to a twentieth
                // too much.
                const float turn = luck.between(-6.0f, 6.0f), power = luck.between(0.75f, 1.05f);
                const Vec3 from = round.ball.position();
                const auto lie = round.lie();
                const Vec3 end = round.play(aim, power, turn)->position();
                story += std::string(enumText(lie)) + " at " + GolfPhysicsUtils::vec3Str(from) + ", aim " +
                         GolfPhysicsUtils::vec3Str(aim) + ", end " + GolfPhysicsUtils::vec3Str(end) +
                         (round.isLost ? ", lost\n" : "\n");
            }
            // Reaching the green with the 25th stroke still fails, since the count must stay below
            // the limit.
            EXPECT_LT(round.strokes, most) << where.path() << "\n" << story;
        }
        std::printf("%s %d: %.1f shots to the green\n", where.course, where.number, double(shots) / rounds);
        EXPECT_EQ(wet, 0) << where.path();
    }
}

}
