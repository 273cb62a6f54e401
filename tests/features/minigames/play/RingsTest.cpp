/*
 * Tests the rings of a lucky shot by placing a ball by hand and raising the ball's events, without
 * a swing. Each test starts from a full board of four rings around one fixed middle, and `put`
 * gives the ball's distance from that middle. After a launch, `run` lets frames pass so that the
 * rings can follow the ball, and `stop` sets off what comes after the shot. Results are read from
 * the rings left on the board, the clips that play and the places of the emitters.
 */
#include "features/minigames/play/LuckyShotRingsController.h"
#include "physics/ball/Ball.h"
#include "presentation/audio/SoundFixture.h"

namespace Game {

namespace {

using Sound = SoundClipTypes;

struct RingsTest : SoundFixture {
    LuckyShotRingsController& rings = *Blueprint::load(world, "GolfAssets/Effects/LuckyShot/LuckyShotRings")
                                           ->instantiate()
                                           .get<LuckyShotRingsController>();
    Ball& ball = Node::create("Ball").add<Ball>();

    RingsTest() {
        rings.setPosition({100, 5, 50});
        rings.setBallTransform(&ball.node());
        fill({true, true, true, true});
    }
    // Index 0 is the innermost ring; the radii are 6, 12, 20 and 30. `isOnBoard` may be shorter
    // than four, and the rings it leaves out are then off the board. `reset` goes first because
    // tests also fill a board that is in use.
    void fill(const std::vector<bool>& isOnBoard) {
        rings.reset();
        rings.init(4, std::vector<float>{6, 12, 20, 30}, isOnBoard);
        rings.animateOn();
    }
    void put(float fromMiddle, float high = 0) { ball.node().setPosition({100 + fromMiddle, 5 + high, 50}); }
    // Both events are raised 300 from the middle, far outside the largest radius of 30, so the
    // shot starts in no ring. The ball is left there: a place given before this call is lost.
    void launch() {
        put(-300);
        Ball::events().onBallLaunch(ball);
        Ball::events().onBallBounce(ball, {});
    }
    void stop() { Ball::events().onBallStopped(ball); }
    // Stops the clip as it asks, so that a later true can only come from a sound that was started
    // anew.
    bool hears(Sound type) {
        AudioSource* source = GameSoundManager::getSfxAudioSource(type);
        const bool isHeard = source && source->isPlaying();
        sounds->stopSfx(source);
        return isHeard;
    }
    int countOnBoard() {
        int count = 0;
        for (int i = 0; i < LuckyShotRingsController::cMAX_RING_COUNT; ++i) count += rings.isOnBoard(i);
        return count;
    }
};

}

TEST_F(RingsTest, ABallBelongsToTheSmallestRingOnTheBoard) {
    const struct {
        std::vector<bool> isOnBoard;
        Vec3 place;
        std::optional<int> ring;
    } cases[] = {
        {{true, true, true, true}, {100, 5, 50}, 0},
        {{true, true, true, true}, {106, 300, 50}, 0},
        {{true, true, true, true}, {106.1f, 5, 50}, 1},
        {{false, true, true, true}, {100, 5, 50}, 1},
        {{false, false, true}, {100, 5, 62}, 2},
        {{false, false, true}, {100, 5, 75}, std::nullopt},
        {{true, true, true, true}, {100, 5, 80.1f}, std::nullopt},
        {{}, {100, 5, 50}, std::nullopt},
    };
    // The second and third cases mark the edge of ring 0: at 6 the ball is still in, even 295
    // higher up, while 6.1 belongs to ring 1. With only ring 2 on the board, 12 is within its
    // radius of 20, but 25 is in none, since ring 3 is off.
    for (auto& each : cases) {
        fill(each.isOnBoard);
        EXPECT_EQ(rings.getRingIndexAtPosition(each.place), each.ring) << each.place.x << " " << each.place.z;
    }
    fill({true, true, true, true});
    // Indices outside the board have to be ignored: the four rings go from 0 to 3.
    for (int none : {-1, 5}) rings.animateRingOff(none);
    EXPECT_EQ(countOnBoard(), 4);
    rings.setBallTransform(nullptr);
    EXPECT_FALSE(rings.getRingIndexAtPosition({100, 5, 50}));
}

TEST_F(RingsTest, ABallThatRollsThroughIsHeardOnEachRingAndSighedAtOnce) {
    launch();
    // On the ground this would be 15 from the middle and inside ring 2, but 60 up the ring stays
    // silent. The lookup by position, in contrast, ignores height.
    put(-15, 60);
    run(0.1);
    EXPECT_FALSE(hears(Sound::Golf_UI_Lucky_Rollover2)) << "high above";
    put(-15);
    run(0.1);
    EXPECT_TRUE(hears(Sound::Golf_UI_Lucky_Rollover2));
    // From 15 to 10 the ball crosses the radius of 12 into ring 1, which has a clip of its own.
    put(10);
    run(0.1);
    EXPECT_TRUE(hears(Sound::Golf_UI_Lucky_Rollover3));
    put(40);
    run(0.1);
    EXPECT_TRUE(hears(Sound::GP_CrowdNegative));
    // In and out once more in the same shot. `hears` stopped the sigh above, so it could only play
    // now if it had been started again.
    put(10);
    run(0.1);
    put(41);
    run(0.1);
    EXPECT_FALSE(hears(Sound::GP_CrowdNegative)) << "a second time";
    stop();
    EXPECT_FALSE(hears(Sound::GP_CrowdTeeShot)) << "it was in a ring";

    launch();
    stop();
    EXPECT_TRUE(hears(Sound::GP_CrowdTeeShot)) << "never near one";
}

TEST_F(RingsTest, TheRingThatWasHitIsCelebratedAndThenLeavesTheBoard) {
    launch();
    put(-10);
    run(0.5);
    stop();
    EXPECT_TRUE(hears(Sound::GP_CrowdPositiveHigh));
    EXPECT_TRUE(rings.isOnBoard(1));
    // Each emitter runs half way round, 3.14 x 12 or about 37.7 feet, and arrives some 3.5 s after
    // the stop. This run ends at 2.5 s and the next one at 4 s, on either side of that moment.
    run(2.5);
    EXPECT_TRUE(rings.isOnBoard(1)) << "the emitters are still on their way";
    run(1.5);  // 12 feet of radius at 25 feet a second take 1.5 s after the 2 s of delay
    EXPECT_FALSE(rings.isOnBoard(1));
    EXPECT_EQ(countOnBoard(), 3);
}

TEST_F(RingsTest, ABoardThatIsFilledDuringACelebrationStaysFull) {
    launch();
    put(-10);
    stop();
    // At 2.2 s the emitters are under way. The ring would go at about 3.5 s, well within the 5 s
    // that follow the refill.
    run(2.2);
    fill({true, true, true, true});
    run(5);
    EXPECT_EQ(countOnBoard(), 4);
}

TEST_F(RingsTest, TheEmittersFollowTheGroundFromTheBallToTheOtherSide) {
    Node& hill = Node::create("hill");  // it rises by a foot every four, to the east
    hill.layer = layerNamed("Playable Area");
    hill.setPosition({100, 5, 50});
    hill.setRotation(rotation(std::atan(0.25f) * toDegrees, Vec3(0, 0, 1)));
    auto& ground = hill.add<BoxCollider>();
    ground.size = Vec3(200, 0.01f, 200);
    ground.refresh();
    // The fixture placed the rings before there was a hill, so they are placed again now that its
    // collider stands.
    rings.setPosition({100, 5, 50});
    run(5);  // one ray a frame

    std::vector<Node*> runners;
    for (Node* each : rings.node().child("celebrationParticleRoots")->children()) runners.push_back(each);
    ASSERT_EQ(runners.size(), 2u);
    put(10);
    launch();
    put(10);
    stop();
    run(2.05);
    // Only 0.05 s of running, or 1.25 feet, has passed, so both are still near the eastern end of
    // ring 1 at x 112, where the ground is 5 + 12 / 4 = 8 high.
    for (Node* runner : runners) {
        EXPECT_NEAR(runner->position().x, 112, 1);
        EXPECT_NEAR(runner->position().y, 8, 0.4f);
    }
    // They leave in opposite directions around the ring.
    EXPECT_GT(runners[0]->position().z, runners[1]->position().z);
    run(1.4);
    // After 1.45 s they have run about 36 of 37.7 feet and nearly meet in the west, where the
    // ground is 5 - 12 / 4 = 2 high.
    for (Node* runner : runners) {
        EXPECT_NEAR(runner->position().x, 88, 1);
        EXPECT_NEAR(runner->position().y, 2, 0.4f);
    }
}

}
