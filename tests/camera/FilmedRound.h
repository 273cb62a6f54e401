#pragma once

#include "../Switches.h"
#include "../physics/course/ProposedRound.h"  // beside this file: tools use it too
#include "camera/GolfCameraManager.h"
#include "camera/flight/BallFlightCameraSequence.h"
#include "camera/flight/PuttingRollCameraSequence.h"
#include "camera/sequences/AimingCameraSequence.h"
#include "camera/sequences/SwingCameraSequence.h"
#include "engine/blueprint/Blueprint.h"
#include "models/HoleResult.h"

namespace Game {

// FILM=all ./test "Film|Fingers" films as much as it takes to judge the cameras. The usual run is a sample of that.
inline bool filmsAll() { return bool(switches::film); }

// A hole that is played shot by shot in front of the game's own cameras.
struct FilmedRound : ProposedRound {
    explicit FilmedRound(Links& links, int par = 4) : ProposedRound(links) {
        GolfGameSettings::instance()->currentHolePar = par;
        const BallSimConfig config = BallSimConfig::createDefault();  // estimates count as the last simulation did
        FlightComputer::shared() = {config.step, config.gravity};
        Blueprint::load(links.world, "GolfAssets/Camera/CMMainCamera")->instantiate();
        Node::create("cameras").add<GolfCameraManager>();
        Ball::events().onBallStopped.subscribe(&owner, [this](Ball& stopped) {
            ShotResultEvents::current().onShotResultsComplete(stopped, HoleResult::Par, nullptr, strokes);
        });
    }

    std::function<void()> eachFrame = [] {};
    std::function<float()> frameTime = [] { return FrameTime::fixedStep; };
    GolfCameraManager& cameras() { return *GolfCameraManager::instance(); }

    void frame() {
        links.world.frame(frameTime());
        if (cameras().CurrentSequence()) eachFrame();
    }
    void frames(float seconds) {
        for (double end = links.world.time.game + seconds - 1e-4; links.world.time.game < end;) frame();
    }

    // Cuts to a new camera and watches until it is done.
    template <class T>
    T& film(const std::string& name, CamTransitionType type, float most = 5) {
        T& sequence = make<T>(name, type);
        bool isDone = false;
        sequence.doneEvent.subscribe(&owner, [&] { isDone = true; });
        cameras().CutToSequence(sequence);
        for (double end = links.world.time.game + most; !isDone && links.world.time.game < end;) frame();
        sequence.doneEvent.unsubscribe(&owner);
        return sequence;
    }
    template <class T>
    T& make(const std::string& name, CamTransitionType type = CamTransitionType::NONE) {
        T& sequence = *cameras().CreateSequence<T>(name);
        sequence.golfer = golfer;
        sequence.ball = ball;
        sequence.transitionType = type;
        return sequence;
    }

    void prepare(const Vec3& aim, float power = 1, float turn = 0) {
        golfer.setUp(aim);
        auto& setup = *golfer.shotSetupData;
        setup.aimPosition = aim;
        setup.IsTeeShot = strokes == 0;
        setup.playerParameters = {};
        setup.playerParameters.power =
            power * FlightComputer::POWER_NORMALIZER *
            FlightComputer::getEstimatedPowerToReachAimer(setup, ball.position(), aim, 1, 20, {});
        setup.playerParameters.pushPull = turn;
    }

    // A putt that would roll so far on level ground is no good on a slope: this one is tried out.
    void preparePutt(const Vec3& aim, float feet, float turn) {
        prepare(aim, 1, turn);
        auto& setup = *golfer.shotSetupData;
        float weak = 0, strong = 1;
        for (int i = 0; i < 10; ++i) {
            const float power = setup.playerParameters.power = (weak + strong) / 2;
            BallSimConfig config = ball.setupBallSimConfig(setup, SimType::SimRecord);
            auto roll = SimulationManager::instance()->simulateImmediately("putt", config, golfer.shotSetupData,
                                                                           ball.position(), cup);
            (glm::distance(roll->position(), ball.position()) < feet && !roll->isSunk() ? weak : strong) = power;
        }
    }

    // Films a shot as the states of play do it: over the ball, behind it, and away. Returns for how many seconds the
    // flight was watched.
    float shoot() {
        const bool isPutt = golfer.isPutting();
        if (isPutt) {
            film<PuttingSwingCameraSequence>("PrePuttingSwingCamera", CamTransitionType::FADEIN);
            film<PuttingSwingCameraSequence>("PuttingSwingCamera", CamTransitionType::NONE);
        } else {
            film<AimingCameraSequence>("PreAimingCamera", CamTransitionType::FADEIN);
            film<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
        }
        return strike();
    }
    float strike() {
        const bool isPutt = golfer.isPutting();
        GolfCameraSequence* flight = isPutt ? (GolfCameraSequence*)&make<PuttingRollCameraSequence>("PuttingRollCamera")
                                            : &make<BallFlightCameraSequence>("BallFlightCamera");
        return strike(*flight);
    }
    float strike(GolfCameraSequence& flight) {
        constexpr float longest = 40;  // seconds
        ++strokes;
        const Vec3 from = ball.position();
        dones = 0;
        flight.doneEvent.subscribe(&owner, [this] { ++dones; });
        launch(flight);
        const double start = links.world.time.game;
        while (!dones && links.world.time.game < start + longest) frame();
        const float watched = float(links.world.time.game - start);
        isHoled = ball.shotResultsData->isBallInCup;
        isLost = ball.shotResultsData->isNonPlayable() || ball.shotResultsData->isBallInWater;
        if (isLost) {
            ball.node().setActive(true);
            ball.placeBallAtPosition(from);
        }
        return watched;
    }

    void launch(GolfCameraSequence& flight) {
        cameras().CutToSequence(flight);
        ball.lockInShot(std::make_shared<ShotSetupDataModel>(*golfer.shotSetupData), SimType::SimRecord);
        ball.launchBallSim();
        ball.launch();
    }

    Object owner;
    int dones = 0;  // of the last flight
};

}
