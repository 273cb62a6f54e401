/*
 * Times the physics of a ball on one made-up hole: single sweeps and rays against its colliders,
 * and then shots. Each of the two measurements builds its own course, and takes the heights of its
 * balls from the function that shaped the ground, so that queries lie where they are meant to.
 * Places come from a fixed seed or from the loop's index, which keeps runs comparable.
 */
#include <random>

#include "../tests/physics/Range.h"
#include "Bench.h"
#include "engine/math/Functions.h"
#include "engine/physics/PhysicsScene.h"
#include "engine/physics/Surroundings.h"

using namespace engine;

namespace {

constexpr int cells = 316;  // a side: 200,000 triangles of 6 ft
constexpr float cell = 6;

float heightAt(float x, float z) {
    return sine(x * 0.004f) * 12 + cosine(z * 0.006f) * 5 + sine((x + z) * 0.05f) * 0.3f;
}

// One hole's ground: a collider for each kind, with outlines that wind through each other, and a wood.
struct BenchCourse : Game::Range {
    BenchCourse() {
        std::vector<Vec3> vertices;
        for (int z = 0; z <= cells; ++z)
            for (int x = 0; x <= cells; ++x) {
                // Centred on the origin: 316 / 2 = 158, so the ground runs from -158 * 6 = -948 to
                // 948.
                float wx = (x - cells / 2) * cell, wz = (z - cells / 2) * cell;
                vertices.push_back({wx, heightAt(wx, wz), wz});
            }
        const char* kinds[] = {"Green", "Fringe", "Fairway", "RoughShallow", "RoughDeep"};
        std::vector<std::uint32_t> triangles[5];
        for (int z = 0; z < cells; ++z)
            for (int x = 0; x < cells; ++x) {
                // A row has cells + 1 = 317 vertices. For x = 2, z = 1: a = 319, b = 320, c = 636,
                // d = 637.
                std::uint32_t a = std::uint32_t(z * (cells + 1) + x), b = a + 1, c = a + cells + 1, d = c + 1;
                // Counted in cells from a middle line that shifts with z. At z = 0 it is column
                // 158: column 161 is 3 away, Green, and column 170 is 12 away, Fairway.
                float away = std::abs(x - cells / 2 + 20 * sine(z * 0.05f));
                int kind = away < 4 ? 0 : away < 6 ? 1 : away < 20 ? 2 : away < 50 ? 3 : 4;
                triangles[kind].insert(triangles[kind].end(), {a, c, b, b, c, d});
            }
        // Each mesh gets the whole vertex list, so the indices hold for all five and neighbours
        // meet at the same corners.
        for (int i = 0; i < 5; ++i)
            scene.add(kinds[i], std::make_shared<CollisionMesh>(vertices, triangles[i]), kinds[i],
                      layerNamed("Playable Area"));
        for (int i = 0; i < 400; ++i) {
            float x = 160 + i % 20 * 12.0f, z = -200 + i / 20 * 20.0f, y = heightAt(x, z);
            Collider& trunk = scene.add("trunk");
            trunk.setShape({x, y, z}, {x, y + 20, z}, 0.7f);
            trunk.setLayer(layerNamed("Trunk Physics"));
        }
    }
};

// Divides the time of a pass over the list by its size: 4000 sweeps in 2 ms are 500 ns each. The
// list must not be empty.
double nanosecondsFor(const std::vector<Sweep>& sweeps, auto&& ask) {
    ColliderHit hit;
    return secondsPerCall([&] {
               for (auto& sweep : sweeps) ask(sweep, hit);
           }) /
           double(sweeps.size()) * 1e9;
}

// The two points must differ: a length of zero would make the direction NaN.
Sweep sweepOf(const Vec3& from, const Vec3& to, float radius) {
    float length = glm::distance(from, to);
    return {from, (to - from) / length, length, radius};
}

void measureQueries() {
    BenchCourse course;
    std::mt19937 random(1);
    // 24 random bits fit a float exactly and give -1 up to, but not including, 1: 12582912 /
    // 8388608 - 1 = 0.5, so any(400) is 200.
    auto any = [&](float size) { return (float(random() >> 8) / float(1 << 23) - 1) * size; };

    std::vector<Sweep> roll, landing, flight, ray;
    Vec3 ball(0, 0, 0), speed(6, 0, 5);
    for (int i = 0; i < 4000; ++i) {
        if (i % 200 == 0) ball = {any(400), 0, any(400)};
        ball += speed * 0.02f;
        ball.y = heightAt(ball.x, ball.z) + 0.1f;
        roll.push_back(sweepOf(ball + up * 0.1f, ball + speed * 0.02f, 0.1f));
        Vec3 place(any(450), 0, any(450));
        place.y = heightAt(place.x, place.z);
        landing.push_back(sweepOf(place + Vec3(any(1), 1, any(1)), place - Vec3(any(1), 1, any(1)), 0.1f));
        // The 3 in z keeps the length above zero. The sweep stays far over ground and trunks, so
        // this is the cost of a miss.
        flight.push_back(sweepOf(place + up * 60.0f, place + Vec3(any(3), 60 + any(1), 3), 0.1f));
        ray.push_back(sweepOf({place.x, 500, place.z}, place + Vec3(any(100), -30, any(100)), 0));
    }
    auto sweepScene = [&](const Sweep& s, ColliderHit& hit) {
        course.scene.sphereCast(s.origin, s.radius, s.direction, s.length, allLayers, hit);
    };
    // Lives outside the timed calls, so that it carries over from sweep to sweep; the figure after
    // it asks the scene directly with the same sweeps.
    Surroundings surroundings;
    report("physics.sweep_roll",
           nanosecondsFor(roll,
                          [&](const Sweep& s, ColliderHit& hit) {
                              surroundings.sphereCast(course.scene, s.origin, s.radius, s.direction, s.length,
                                                      allLayers, hit);
                          }),
           "ns");
    report("physics.sweep_roll_unremembered", nanosecondsFor(roll, sweepScene), "ns");
    report("physics.sweep_landing", nanosecondsFor(landing, sweepScene), "ns");
    report("physics.sweep_flight", nanosecondsFor(flight, sweepScene), "ns");
    report("physics.sweep_long_ray",
           nanosecondsFor(ray,
                          [&](const Sweep& s, ColliderHit& hit) {
                              course.scene.rayCast(s.origin, s.direction, s.length, allLayers, hit);
                          }),
           "ns");
}

// Drives, irons and wedges in all directions, from the launch to rest.
void measureShots() {
    BenchCourse course;
    using Game::ClubType;
    const ClubType clubs[] = {ClubType::Driver, ClubType::LongIron, ClubType::ShortIron, ClubType::Wedge};
    Game::BallSimConfig config = Game::BallSimConfig::createDefault();
    config.speed = Game::SimSpeed::Blocking;
    constexpr int shots = 64;
    auto play = [&](bool isRecorded) {
        config.recordInternally = isRecorded;
        // Building the setup and the simulation is part of the time of a shot.
        return secondsPerCall([&] {
                   for (int i = 0; i < shots; ++i) {
                       auto setup = course.setup(clubs[i % 4], 0.6f + 0.006f * i);
                       setup->shot = std::make_shared<Game::ShotDefault>(rotation(i * 17.0f, up) * forward);
                       // Starts lie on a grid of 8 by 8, 4 apart: i = 10 gives x = -8 and z = -12.
                       Vec3 start(i % 8 * 4 - 16, 0, i / 8 * 4 - 16);
                       start.y = heightAt(start.x, start.z) + 0.5f;
                       Game::BallSimulation shot("bench", start, config, course.hole, setup);
                       shot.advance(1);
                   }
               }) /
               shots;
    };
    double seconds = play(false);
    report("physics.whole_shot", seconds * 1e6, "us");
    report("physics.whole_shot_recorded", play(true) * 1e6, "us");
    report("physics.whole_shots_in_8ms", 0.008 / seconds, "shots");
}

Bench queries("physics.sweep", measureQueries);
Bench shots("physics.whole", measureShots);

}
