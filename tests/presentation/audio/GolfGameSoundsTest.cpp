/*
 * Raises the ball's events by hand and measures which sound they cause and how loud it is, so that
 * no flight has to be simulated. A camera, a golfer and a running mode made for the tests are put
 * into CourseParts and PlayParts, and the fixture registers the sounds for the events. The wind is
 * tested apart from this, through the shared value that its component follows.
 */
#include "SoundFixture.h"
#include "engine/picture/Scenery.h"
#include "physics/ball/Ball.h"
#include "physics/course/CourseParts.h"
#include "physics/finders/GolferBase.h"
#include "presentation/PlayParts.h"
#include "presentation/audio/GolfGameSounds.h"
#include "presentation/audio/SoundComponents.h"

namespace Game {

namespace {

// The node that carries this component is the camera itself, so a test sets the distance by moving
// it. While `watched` is empty, no ball is in view.
struct CameraAt : Component, HoleCameraApi {
    void resetPreviousCamera() override {}
    Node* currentCamera() const override { return &node(); }
    Ball* ballInView() const override { return watched.get(); }
    Ref<Ball> watched;
    bool isInView(const Vec3&) const override { return true; }
};

struct PlayingGolfer : GolferBase {
    bool isPutting() const override { return false; }
    float getClubStat(ClubStatType, const ClubProgressionItem*) const override { return 0; }
};

// The local golfer's own ball is the one assigned to `golfer`; any other ball in the match is the
// opponent's.
struct MatchWithAnother : Object, RunningModeApi {
    Ref<PlayingGolfer> golfer = Node::create("Golfer").add<PlayingGolfer>();
    std::optional<GameModeKind> runningMode() const override { return GameModeKind::HeadToHead; }
    bool isReplay() const override { return false; }
    bool isReplaying() const override { return false; }
    GolferBase* localGolfer() const override { return golfer.get(); }
};

struct GolfGameSoundsTest : SoundFixture {
    Ball& ball = Node::create("Ball").add<Ball>();
    CameraAt& camera = Node::create("Camera").add<CameraAt>();
    GolfGameSoundsTest() {
        CourseParts::current().cameras = camera;
        GolfGameSounds::registerGolfGameSounds();
    }
    // Gives 0 both when the type has no source and when its source has stopped. Reading also stops
    // the sound, so that the next measurement can't pick up this one.
    float volumeOf(SoundClipTypes type) {
        AudioSource* source = GameSoundManager::getSfxAudioSource(type);
        const float volume = source && source->isPlaying() ? source->volume() : 0;
        sounds->stopSfx(source);
        return volume;
    }
};

}

TEST_F(GolfGameSoundsTest, ABounceSoundsLikeItsGroundAndItsStrength) {
    using Type = SoundClipTypes;
    // A strength of 17.5 is halfway between 5 and 30 and gives half the volume, while 4.9 is
    // silent. At strength 5 a bunker is already at 0.6 but sand only at 0.01. Full strength stays
    // full at 50 away, halves at 225 and falls to 0.01 at 900.
    const struct {
        const char* material;
        float magnitude, away;
        Type sound;
        float volume;
    } bounces[] = {
        {"Fairway", 30, 50, Type::sfx_ballOnFairway, 1},     {"Fairway", 17.5f, 100, Type::sfx_ballOnFairway, 0.5f},
        {"Fairway", 30, 225, Type::sfx_ballOnFairway, 0.5f}, {"Fairway", 30, 900, Type::sfx_ballOnFairway, 0.01f},
        {"Fairway", 4.9f, 50, Type::sfx_ballOnFairway, 0},   {"Bunker", 5, 50, Type::sfx_ballIntoSand, 0.6f},
        {"Sand", 5, 50, Type::sfx_ballIntoSand, 0.01f},      {"Trunk", 30, 50, Type::sfx_ballHitTreeTrunk, 1},
        {"FlagPin", 30, 50, Type::sfx_ballHitPin, 1},        {"CupSide", 30, 50, Type::sfx_ballHitCupSide, 1},
    };
    for (const auto& each : bounces) {
        camera.node().setPosition({each.away, 0, 0});
        // The same bounce goes into the ball's results and into the event, so both agree whichever
        // of them a listener reads.
        const BounceData bounce{Vec3(0), each.magnitude, each.material};
        *ball.shotResultsData->bounces = {bounce};
        Ball::events().onBallBounce(ball, bounce);
        const float volume = volumeOf(each.sound);  // each take is up to an eighth softer
        EXPECT_LE(volume, each.volume + 1e-4f) << each.material << " " << each.magnitude;
        // A row of 0.5 accepts 0.435 to 0.5. For a row of 0 the lower bound is negative, and the
        // upper one demands silence.
        EXPECT_GE(volume, each.volume * 0.87f - 1e-4f) << each.material << " " << each.magnitude;
    }
    camera.node().setPosition({900, 0, 0});
    Ball::events().onBallHitWater(ball);
    // A fairway bounce at this distance was down to 0.01.
    EXPECT_GT(volumeOf(Type::sfx_ballIntoWater), 0.25f) << "a splash is heard from anywhere";
    GolfGameSounds::unRegisterGolfGameSounds();
    Ball::events().onBallHitWater(ball);
    EXPECT_EQ(volumeOf(Type::sfx_ballIntoWater), 0);
}

TEST_F(GolfGameSoundsTest, TheOtherPlayersBallIsHeardFromAfarAndNeverWhileOneAims) {
    using Type = SoundClipTypes;
    MatchWithAnother match;
    PlayParts::current().modes = match;
    match.golfer->ball = ball;
    Ball& others = Node::create("Other").add<Ball>();
    // The club type decides which swing is heard, so both balls need setup data before they are
    // launched.
    for (Ball* each : {&ball, &others}) {
        each->shotSetupData = std::make_shared<ShotSetupDataModel>();
        each->shotSetupData->clubParameters.clubType = ClubType::Driver;
    }
    auto strike = [&](Ball& hit) {
        Ball::events().onBallLaunch(hit);
        return volumeOf(Type::sfx_swingDriver);
    };
    EXPECT_GT(strike(ball), 0.85f);
    // At the same camera position the opponent's strike has about a third of the volume of one's
    // own.
    EXPECT_NEAR(strike(others), 0.31f, 0.03f);
    // With one's own resting ball in view the opponent is silent; once that ball flies, the strike
    // is heard again although the view is the same.
    camera.watched = ball;
    EXPECT_EQ(strike(others), 0) << "it lies before them";
    ball.ballState = Ball::BallStates::BALLSTATE_FLYING;
    EXPECT_GT(strike(others), 0.25f);

    const BounceData bounce{Vec3(0), 30, "Fairway"};
    *others.shotResultsData->bounces = {bounce};
    Ball::events().onBallBounce(others, bounce);
    EXPECT_NEAR(volumeOf(Type::sfx_ballOnFairway), 0.31f, 0.03f);
}

TEST_F(GolfGameSoundsTest, APuttThatStartsAsideSoundsPoorer) {
    ball.shotSetupData = std::make_shared<ShotSetupDataModel>();
    ball.shotSetupData->clubParameters.clubType = ClubType::Putter;
    // Cuts the clip's name at its first hyphen, so that different takes of the same quality
    // compare as equal. A name without a hyphen stays whole.
    auto clipOf = [&](float degreesAside) {
        ball.shotSetupData->playerParameters.pushPull = degreesAside;
        Ball::events().onBallLaunch(ball);
        AudioSource* source = GameSoundManager::getSfxAudioSource(SoundClipTypes::sfx_swingPutt);
        const std::string name = source && source->isPlaying() ? source->clip()->name : "nothing";
        sounds->stopSfx(source);
        return name.substr(0, name.find('-'));
    };
    // Half a degree still counts as straight, and two degrees count as poor to either side alike.
    EXPECT_EQ(clipOf(0), clipOf(0.5f));
    EXPECT_EQ(clipOf(-2), clipOf(2));
    EXPECT_NE(clipOf(0), clipOf(-2));
}

TEST_F(GolfGameSoundsTest, ABallThatRollsOverTheCupTouchesItsRimOnce) {
    MatchWithAnother match;
    PlayParts::current().modes = match;
    match.golfer->ball = ball;
    ball.ballState = Ball::BallStates::BALLSTATE_ROLLING;
    ball.velocity = {0, 0, 3};
    int heard = 0;
    // Moves the ball straight across the hole in steps of 0.05, about forty updates in all, in the
    // direction of its velocity.
    for (float way = -1; way < 1; way += 0.05f) {
        ball.node().setPosition(ball.holePosition + Vec3(0, 0, way));
        Ball::events().onBallUpdated(ball);
        // volumeOf() stops the sound at each step, so a second touch would be counted again and
        // not hide in the first.
        heard += volumeOf(SoundClipTypes::sfx_ballHitCupSide) > 0.3f;
    }
    EXPECT_EQ(heard, 1);
}

TEST_F(GolfGameSoundsTest, TheWindSoundsAsStrongAsItBlows) {
    Node& node = Node::create("Wind");
    auto& source = node.add<AudioSource>();
    node.add<WindSound>();
    auto heardAt = [&](float strength) {
        world.part<Scenery>().shared.set("_GlobalWindStrength", strength);
        // The volume gets twelve seconds to settle at the new strength before it is read.
        run(12);
        return source.volume();
    };
    EXPECT_LT(heardAt(0), 0.1f);
    EXPECT_NEAR(heardAt(0.5f), 0.54f, 0.03f);
    EXPECT_GT(heardAt(1), 0.95f);
    // The switch for effects silences the wind as well, even at full strength.
    sounds->setSfxState(false);
    EXPECT_EQ(heardAt(1), 0);
}

}
