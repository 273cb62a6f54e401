#include "SoundFixture.h"
#include "physics/ball/Ball.h"
#include "physics/course/CourseParts.h"
#include "presentation/audio/GolfGameSounds.h"

namespace Game {

namespace {

struct CameraAt : Component, HoleCameraApi {
    void resetPreviousCamera() override {}
    Node* currentCamera() const override { return &node(); }
    Ball* ballInView() const override { return nullptr; }
    bool isInView(const Vec3&) const override { return true; }
};

struct GolfGameSoundsTest : SoundFixture {
    Ball& ball = Node::create("Ball").add<Ball>();
    CameraAt& camera = Node::create("Camera").add<CameraAt>();
    GolfGameSoundsTest() {
        CourseParts::current().cameras = camera;
        GolfGameSounds::registerGolfGameSounds();
    }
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
        const BounceData bounce{Vec3(0), each.magnitude, each.material};
        *ball.shotResultsData->bounces = {bounce};
        Ball::events().onBallBounce(ball, bounce);
        const float volume = volumeOf(each.sound);  // each take is up to an eighth softer
        EXPECT_LE(volume, each.volume + 1e-4f) << each.material << " " << each.magnitude;
        EXPECT_GE(volume, each.volume * 0.87f - 1e-4f) << each.material << " " << each.magnitude;
    }
    camera.node().setPosition({900, 0, 0});
    Ball::events().onBallHitWater(ball);
    EXPECT_GT(volumeOf(Type::sfx_ballIntoWater), 0.25f) << "a splash is heard from anywhere";
    GolfGameSounds::unRegisterGolfGameSounds();
    Ball::events().onBallHitWater(ball);
    EXPECT_EQ(volumeOf(Type::sfx_ballIntoWater), 0);
}

}
