/*
 * Builds a small physics world for tests to hit balls in: tuning, ground and cup go in first, then
 * a shot is set up for a club and handed to a simulation. The world uses no threads and by default
 * runs on a manual clock. The hole is shared state: addGreenWithCup moves it and simulation reads
 * it when called, so a cup must be added before the simulation is made.
 */
#pragma once
#include "GreenWithCup.h"  // beside this file: benchmarks use it too
#include "SampleTuning.h"
#include "engine/physics/PhysicsScene.h"
#include "engine/world/World.h"
#include "physics/shots/GolfGameSettings.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/BallSimulation.h"

namespace Game {

// A world with the sample tuning, to hit balls in.
struct Range {
    explicit Range(std::shared_ptr<Clock> clock = std::make_shared<ManualClock>())
        : world{{.clock = std::move(clock), .usesThreads = false}} {
        tune();
    }

    World world;
    // Stands right after the world because members are built in order: the scope must be in force
    // before tune() creates its node.
    World::Scope scope{world};
    PhysicsScene& scene = world.part<PhysicsScene>();
    Vec3 hole{0, 0, 100000};

    void tune() { Node::create("settings").add<GolfGameSettings>().setPhysicsTuningData(sampleTuning()); }

    void addGround(const char* material, float size = 3000) {
        auto mesh = std::make_shared<CollisionMesh>(
            std::vector<Vec3>{{-size, 0, -size}, {-size, 0, size}, {size, 0, size}, {size, 0, -size}},
            std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3});
        scene.add("ground", mesh, material, layerNamed("Playable Area"));
    }

    void addGreenWithCup(const Vec3& cup) {
        Game::addGreenWithCup(scene, cup);
        hole = cup;
    }

    // A straight shot ahead with the sample club.
    std::shared_ptr<ShotSetupDataModel> setup(ClubType type, float power = 1) {
        auto model = std::make_shared<ShotSetupDataModel>();
        // The last club of the type wins; with none, clubParameters keeps its default.
        for (auto& club : GolfGameSettings::instance()->physicsTuningData()->clubTunings)
            if (club.clubType == type) model->clubParameters = ClubParameters(club);
        SwingType swing = type == ClubType::Putter ? SwingType::Putt : SwingType::Full;
        model->shotParameters = ShotParameters(GolfGameSettings::currentTuning()->getSwingTypeInfo(swing));
        model->playerParameters.power = power;
        model->shot = std::make_shared<ShotDefault>(Vec3(0), forward * 300.0f);
        return model;
    }

    std::shared_ptr<BallSimulation> simulation(std::shared_ptr<ShotSetupDataModel> model,
                                               const Vec3& from = {0, 0.0843f, 0},
                                               std::function<void(BallSimConfig&)> configure = nullptr) {
        BallSimConfig config = BallSimConfig::createDefault();
        config.speed = SimSpeed::Blocking;
        config.type = model->IsPutting() ? BallSimType::Putt : BallSimType::Full;
        // Runs last, so a test can override the blocking speed and the type chosen above.
        if (configure) configure(config);
        return std::make_shared<BallSimulation>("test", from, config, hole, std::move(model));
    }
};

}
