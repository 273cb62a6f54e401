#include <gtest/gtest.h>

#include "../../physics/course/ProposedRound.h"
#include "engine/blueprint/Blueprint.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/SwingEvents.h"
#include "presentation/PlayParts.h"
#include "presentation/audio/GolfGameSounds.h"
#include "presentation/ball/BallTrailEffect.h"
#include "presentation/ball/ClubTrails.h"
#include "presentation/effects/EffectsController.h"

namespace Game {

namespace {

struct SampleMode : Component, RunningModeApi {
    Ref<GolferBase> golfer;
    bool isShownAgain = false;
    std::optional<GameModeKind> runningMode() const override { return std::nullopt; }
    bool isReplay() const override { return isShownAgain; }
    bool isReplaying() const override { return isShownAgain; }
    GolferBase* localGolfer() const override { return golfer.get(); }
};

struct SampleView : Component, HoleCameraApi {
    void resetPreviousCamera() override {}
    Node* currentCamera() const override { return &node(); }
    Ball* ballInView() const override { return nullptr; }
    bool isInView(const Vec3&) const override { return true; }
};

// Shots on a hole of the game, of which it is kept what was seen and heard.
struct ShotEffectsTest : testing::Test {
    Links links;
    ProposedRound round{links};
    SoundDevice& device = links.world.part<SoundDevice>();
    SampleMode& mode = Node::create("Mode").add<SampleMode>();
    Node& view = Node::create("View");
    Object owner;
    std::set<std::string> seen;
    float loudest = 0, heardAfter = 100;  // seconds after the launch
    bool isStopped = false;

    void SetUp() override {
        device.open(SoundDevice::Output::Memory);
        Blueprint::load(links.world, "Common/Sounds")->instantiate();
        GolfGameSounds::registerGolfGameSounds();
        Blueprint::load(links.world, "GolfAssets/Balls/ClubTrails")->instantiate(&round.ball.node());
        mode.golfer = round.golfer;
        PlayParts::current().modes = mode;
        ASSERT_TRUE(links.load("heron", 4));
        CourseParts::current().cameras = view.add<SampleView>();
        round.start(2, 0);
        Ball::events().onBallStopped.subscribe(&owner, [this](Ball&) { isStopped = true; });
    }

    static Vec3 find(const Vec3& near, const std::function<bool(const Vec3&)>& isRight) {
        constexpr float step = 12, reach = 700;
        for (float far = 0; far < reach; far += step)
            for (float turn = 0; turn < 360; turn += 15) {
                const Vec3 place = near + rotation(turn, engine::up) * Vec3(0, 0, far);
                if (isRight(place)) return ProposedRound::onGround(place);
            }
        ADD_FAILURE() << "no such place";
        return near;
    }

    void frame(double launched) {
        links.world.frame();
        std::vector<float> mix(1600);
        device.render(mix);
        const float height = std::max(*std::ranges::max_element(mix), -*std::ranges::min_element(mix));
        loudest = std::max(loudest, height);
        if (height > 0.01f) heardAfter = std::min(heardAfter, float(links.world.time.game - launched));
        for (GenericPSEffect* effect : EffectsController::current()->node().findAllBelow<GenericPSEffect>())
            if (effect->isPlaying()) seen.insert(effect->node().name());
        if (ClubTrails::of(round.ball)->isPlaying()) seen.insert("ClubTrails");
    }

    void shoot(const Vec3& aim, SwingShotType swing, float power = 1) {
        Ball& ball = round.ball;
        for (int i = 0; i < 60 * 3; ++i) links.world.frame();  // what was before is over
        seen.clear();
        heardAfter = 100;
        view.setPosition(ball.position());
        round.golfer.setUp(aim);
        auto setup = std::make_shared<ShotSetupDataModel>(*round.golfer.shotSetupData);
        setup->aimPosition = aim;
        setup->IsTeeShot = round.lie() == TerrainType::Tee;
        setup->playerParameters = {};
        setup->playerParameters.power =
            power * FlightComputer::POWER_NORMALIZER *
            FlightComputer::getEstimatedPowerToReachAimer(*setup, ball.position(), aim, 1, 20, {});
        ball.lockInShot(setup, SimType::SimRecord);
        ball.launchBallSim();
        SwingEvents::current().onSwing(ball, swing);
        isStopped = false;
        const double start = links.world.time.game;
        ball.launch();
        while (!isStopped && links.world.time.game < start + 40) frame(start);
        EXPECT_TRUE(isStopped);
    }
};

std::string list(const std::set<std::string>& names) {
    std::string all;
    for (const auto& name : names) all += name + " ";
    return all;
}

}

TEST_F(ShotEffectsTest, EachShotLeavesWhatItTouchesInMotionAndIsHeardAtOnce) {
    const Vec3 tee = round.ball.position();
    for (bool isReplay : {false, true}) {
        SCOPED_TRACE(isReplay ? "shown again" : "played");
        mode.isShownAgain = isReplay;
        round.ball.placeBallAtPosition(tee);
        shoot(round.proposedAim(), SwingShotType::PERFECT);
        EXPECT_EQ(list(seen), "ClubTrails perfectShotEffectController ");
        EXPECT_LT(heardAfter, 0.05f);

        const Vec3 sand = find(round.cup, [](const Vec3& place) {
            return TerrainUtils::isSand(GolfPhysicsUtils::GetTerrainBelowPosition(ProposedRound::onGround(place)));
        });
        round.ball.placeBallAtPosition(sand);
        shoot(round.cup, SwingShotType::NORMAL);
        EXPECT_TRUE(seen.contains("sandBlastEffectController")) << list(seen);
        EXPECT_LT(heardAfter, 0.05f);

        const BoundaryManager& borders = *links.hole().HoleBoundaryManager;
        const Vec3 water = find(round.cup, [&](const Vec3& place) {
            for (float turn = 0; turn < 360; turn += 45)
                if (borders.CheckPointInHazard(place + rotation(turn, engine::up) * Vec3(0, 0, 40)) < 0) return false;
            return true;
        });
        round.ball.placeBallAtPosition(ProposedRound::onGround(round.cup));
        shoot(water, SwingShotType::NORMAL);
        EXPECT_TRUE(seen.contains("waterEffectController")) << list(seen);
        EXPECT_TRUE(seen.contains("watersplashEffectController")) << list(seen);
        round.ball.node().setActive(true);
    }
    EXPECT_LT(loudest, 1);

    // Seconds later all is as before.
    for (int i = 0; i < 60 * 8; ++i) links.world.frame();
    seen.clear();
    frame(0);
    EXPECT_EQ(list(seen), "");
}

TEST_F(ShotEffectsTest, AResultIsCelebratedAtThePinAndWhoWaitsIsCalled) {
    auto& effects = *EffectsController::current();
    const std::pair<HoleResult, const char*> results[] = {{HoleResult::Bogey, "bogeyEffectController"},
                                                          {HoleResult::Par, "parEffectController"},
                                                          {HoleResult::Birdie, "birdieEffectController"},
                                                          {HoleResult::Eagle, "eagleEffectController"},
                                                          {HoleResult::DoubleEagle, "doubleEagleEffectController"},
                                                          {HoleResult::HoleInOne, "holeInOneEffectController"}};
    for (const auto& [result, effect] : results) {
        SCOPED_TRACE(effect);
        seen.clear();
        bool hasBeam = false;
        const double start = links.world.time.game;
        heardAfter = 100;
        const Promise<> ended = effects.playShotResultEffect(result, nullptr, engine::forward, [&] { hasBeam = true; });
        EXPECT_TRUE(hasBeam);
        frame(start), frame(start), frame(start);
        EXPECT_EQ(list(seen), std::string(effect) + " ");
        EXPECT_LT(glm::distance(effects.node().child(effect)->position(), round.cup), 0.01f);
        EXPECT_LT(heardAfter, 0.05f);
        while (ended.isPending() && links.world.time.game < start + 12) frame(start);
        EXPECT_TRUE(ended.isResolved());
    }
    const Promise<> ended = effects.playGenericBallInHoleEffect(HoleResult::Par);
    links.world.frame();
    effects.node().destroy();
    links.world.frame();
    EXPECT_TRUE(ended.isResolved()) << "whoever waits for a hole that is left must go on";
}

}
