#pragma once
#include "engine/physics/PhysicsScene.h"
#include "engine/world/World.h"
#include "SampleTuning.h"  // beside this file: benchmarks use it too
#include "physics/shots/GolfGameSettings.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/BallSimulation.h"
#include "physics/simulation/CupMesh.h"

namespace Game {

// A world with the sample tuning, to hit balls in.
struct Range {
    explicit Range(std::shared_ptr<Clock> clock = std::make_shared<ManualClock>())
        : world{{.clock = std::move(clock), .usesThreads = false}} {
        tune();
    }

    World world;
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

    // A flat green of 1 ft triangles with an open cup, 60 ft each way.
    void addGreenWithCup(const Vec3& cup) {
        constexpr int size = 60;
        std::vector<Vec3> points;
        std::vector<std::uint32_t> corners;
        auto at = [&](int x, int z) { return std::uint32_t((z + size) * (2 * size + 1) + x + size); };
        for (int z = -size; z <= size; ++z)
            for (int x = -size; x <= size; ++x) points.push_back(cup + Vec3(x, 0, z));
        for (int z = -size; z < size; ++z)
            for (int x = -size; x < size; ++x)
                if (x < -1 || x > 0 || z < -1 || z > 0)
                    corners.insert(corners.end(), {at(x, z), at(x, z + 1), at(x + 1, z), at(x + 1, z), at(x, z + 1),
                                                   at(x + 1, z + 1)});
        auto rim = std::uint32_t(points.size());
        for (int i = 0; i < CupMesh::sides; ++i) points.push_back(cup + CupMesh::rim(i));
        // Each eighth of the square around the cup meets three corners of the rim.
        const std::uint32_t square[] = {at(1, 0),  at(1, 1),   at(0, 1),  at(-1, 1),
                                        at(-1, 0), at(-1, -1), at(0, -1), at(1, -1)};
        for (std::uint32_t i = 0; i < 8; ++i) {
            std::uint32_t outer = square[i], next = square[(i + 1) % 8];
            for (std::uint32_t k = 0; k < 3; ++k)
                corners.insert(corners.end(), {outer, rim + (i * 3 + k) % 24, rim + (i * 3 + k + 1) % 24});
            corners.insert(corners.end(), {outer, rim + (i * 3 + 3) % 24, next});
        }
        scene.add("green", std::make_shared<CollisionMesh>(points, corners), "Green", layerNamed("Playable Area"));
        scene.add("wall", CupMesh::wall(cup), "CupSide", layerNamed("Playable Area"));
        scene.add("floor", CupMesh::floor(cup), "CupBottom", layerNamed("Cup"));
        hole = cup;
    }

    // A straight shot ahead with the sample club.
    std::shared_ptr<ShotSetupDataModel> setup(ClubType type, float power = 1) {
        auto model = std::make_shared<ShotSetupDataModel>();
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
        if (configure) configure(config);
        return std::make_shared<BallSimulation>("test", from, config, hole, std::move(model));
    }
};

}
