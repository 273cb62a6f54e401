#include "engine/physics/PhysicsScene.h"

#include <gtest/gtest.h>

#include <random>
#include <thread>

#include "engine/physics/ColliderComponents.h"
#include "engine/physics/Surroundings.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

struct Random {
    std::mt19937 source;
    float operator()(float from, float to) { return from + (to - from) * float(source() >> 8) / float(1 << 24); }
    Vec3 point(float size) { return {(*this)(-size, size), (*this)(-size, size), (*this)(-size, size)}; }
    Vec3 direction() {
        for (;;)
            if (Vec3 v = point(1); glm::length(v) > 0.1f) return normalized(v);
    }
};

// Hilly ground of 1 ft triangles around the origin.
std::shared_ptr<const CollisionMesh> hills(int size, float step = 1, float offset = 0) {
    std::vector<Vec3> vertices;
    std::vector<std::uint32_t> triangles;
    for (int z = 0; z <= size; ++z)
        for (int x = 0; x <= size; ++x) {
            float wx = (x - size * 0.5f) * step, wz = (z - size * 0.5f) * step;
            vertices.push_back({wx, offset + std::sin(wx * 0.3f) * 2 + std::cos(wz * 0.21f) * 3, wz});
            if (x == size || z == size) continue;
            std::uint32_t a = std::uint32_t(z * (size + 1) + x), b = a + 1, c = a + std::uint32_t(size) + 1, d = c + 1;
            triangles.insert(triangles.end(), {a, c, b, b, c, d});
        }
    return std::make_shared<CollisionMesh>(std::move(vertices), std::move(triangles));
}

std::shared_ptr<const CollisionMesh> scraps(Random& random, int count) {
    std::vector<Vec3> vertices;
    std::vector<std::uint32_t> triangles;
    for (int i = 0; i < count; ++i) {
        Vec3 centre = random.point(5);
        for (int corner = 0; corner < 3; ++corner) {
            triangles.push_back(std::uint32_t(vertices.size()));
            vertices.push_back(centre + random.point(1.5f));
        }
    }
    return std::make_shared<CollisionMesh>(std::move(vertices), std::move(triangles));
}

float distanceTo(const CollisionMesh& mesh, const Vec3& point) {
    float nearest = INFINITY;
    for (std::size_t i = 0; i < mesh.triangles().size(); i += 3) {
        Corners corners;
        for (int corner = 0; corner < 3; ++corner) corners[corner] = mesh.vertices()[mesh.triangles()[i + corner]];
        nearest = std::min(nearest, glm::distance(point, closestOnTriangle(point, corners)));
    }
    return nearest;
}

constexpr int ground = 3, trees = 5;

}

// A hit is where the sphere comes as near as its radius for the first time, and nowhere before.
TEST(PhysicsScene, SphereStopsExactlyAtTheFirstTouch) {
    Random random;
    int hits = 0;
    for (int round = 0; round < 40; ++round) {
        PhysicsScene scene;
        auto mesh = scraps(random, 150);
        scene.add("scraps", mesh, "Trunk", ground);
        for (int i = 0; i < 50; ++i) {
            Vec3 start = random.point(7), direction = random.direction();
            float radius = random(0.02f, 0.4f), length = random(0.1f, 8);
            if (distanceTo(*mesh, start) <= radius) continue;
            ColliderHit hit;
            bool isHit = scene.sphereCast(start, radius, direction, length, maskOf(ground), hit);
            hits += isHit;
            float way = isHit ? hit.distance : length;
            for (int step = 0; step < 50; ++step)
                ASSERT_GT(distanceTo(*mesh, start + direction * (way * step / 50)), radius - 2e-6f);
            if (!isHit) continue;
            Vec3 centre = start + direction * hit.distance;
            ASSERT_NEAR(distanceTo(*mesh, centre), radius, 4e-6f);
            ASSERT_NEAR(glm::distance(hit.point + hit.normal * radius, centre), 0, 1e-5f);
        }
    }
    EXPECT_GT(hits, 300);
}

TEST(PhysicsScene, RestingBallIsNotHeldByWhatItTouches) {
    PhysicsScene scene;
    scene.add("floor", CollisionMesh::box({0, -1, 0}, {20, 2, 20}), "Green", ground);
    ColliderHit hit;
    Vec3 sunkIn(0, 0.095f, 0);
    EXPECT_TRUE(scene.sphereCast(sunkIn, 0.1f, -up, 1, allLayers, hit));
    EXPECT_EQ(hit.distance, 0);
    EXPECT_NEAR(hit.normal.y, 1, 1e-6f);
    EXPECT_FALSE(scene.sphereCast(sunkIn, 0.1f, up, 1, allLayers, hit));
    EXPECT_FALSE(scene.sphereCast(sunkIn, 0.1f, right, 1, allLayers, hit));
    EXPECT_FALSE(hit);
}

TEST(PhysicsScene, RaysFindTheGroundThroughEverySeam) {
    PhysicsScene scene;
    auto mesh = hills(40);
    scene.add("hills", mesh, "Green", ground);
    ColliderHit hit;
    for (float height : {20.0f, 500.0f, 15000.0f})
        for (auto& vertex : mesh->vertices()) {
            if (std::abs(vertex.x) > 19.5f || std::abs(vertex.z) > 19.5f) continue;
            ASSERT_TRUE(scene.rayCast({vertex.x, height, vertex.z}, -up, INFINITY, allLayers, hit));
            ASSERT_NEAR(hit.point.y, vertex.y, 1e-5f);
            ASSERT_TRUE(scene.rayCast({vertex.x + 0.5f, height, vertex.z}, -up, INFINITY, allLayers, hit));
            ASSERT_GT(hit.normal.y, 0);
            ASSERT_TRUE(
                scene.rayCast({vertex.x + 0.25f, -20, vertex.z + 0.25f}, up, 40, allLayers, hit));  // from below
            ASSERT_LT(hit.normal.y, 0);
        }
}

TEST(PhysicsScene, LayersSwitchesTriggersAndMovesCount) {
    PhysicsScene scene;
    Collider& pole = scene.add("pole");
    pole.setShape({0, 0, 0}, {0, 7, 0}, 0.05f);
    pole.setLayer(trees);
    std::vector<Collider*> crowd;
    for (int i = 0; i < 100; ++i)
        crowd.push_back(&scene.add("box", CollisionMesh::box({i * 3, 1, 20}, Vec3(1)), "Trunk", ground));
    auto isHit = [&](const Vec3& from, const Vec3& direction, LayerMask layers = allLayers) {
        ColliderHit hit;
        return scene.sphereCast(from, 0.1f, direction, 10, layers, hit) &&
               scene.rayCast(from, direction, 10, layers, hit);
    };
    EXPECT_TRUE(isHit({0, 1, -5}, forward));
    EXPECT_FALSE(isHit({0, 1, -5}, forward, ~maskOf(trees)));
    EXPECT_TRUE(isHit({30, 1, 12}, forward));
    crowd[10]->setShape(CollisionMesh::box({-50, 1, 20}, Vec3(1)));
    EXPECT_FALSE(isHit({30, 1, 12}, forward));
    EXPECT_TRUE(isHit({-50, 1, 12}, forward));
    scene.remove(*crowd[20]);
    EXPECT_FALSE(isHit({60, 1, 12}, forward));
    crowd[21]->setEnabled(false);
    EXPECT_FALSE(isHit({63, 1, 12}, forward));
    Surroundings remembered;
    auto isInTheWay = [&] {
        ColliderHit hit;
        return remembered.sphereCast(scene, {66, 1, 18.5f}, 0.1f, forward, 2, allLayers, hit);
    };
    EXPECT_TRUE(isInTheWay());
    crowd[22]->setTrigger(true);
    EXPECT_FALSE(isInTheWay());
    EXPECT_FALSE(isHit({66, 1, 12}, forward));
    EXPECT_TRUE(scene.overlapsSphere({66, 1, 20}, 0.1f, maskOf(ground)));  // deep inside a solid body
    EXPECT_FALSE(scene.overlapsSphere({66, 1, 18}, 0.1f, maskOf(ground)));
    EXPECT_EQ(scene.overlapping({45, 1, 20}, 4, allLayers).size(), 3u);
    ColliderHit hit;
    EXPECT_TRUE(PhysicsScene::rayCast(pole, {0, 10, 0}, -up, 5, hit));
    EXPECT_NEAR(hit.distance, 2.95f, 1e-5f);
}

// Every question has the same answer to the last bit, whoever asks and in whatever order: the tree, a ball's own
// surroundings, eight threads.
TEST(PhysicsScene, AnswersAreTheSameFromTreeSurroundingsAndThreads) {
    PhysicsScene scene;
    scene.add("hills", hills(60), "Green", ground);
    scene.add("seam", hills(60), "Fringe", ground);  // as near everywhere: the first collider wins
    for (int i = 0; i < 40; ++i) {
        Collider& trunk = scene.add("trunk");
        trunk.setShape({i - 20, -5, i % 7}, {i - 20, 9, i % 7}, 0.3f);
    }
    auto roll = [&](int seed, bool remembers) {
        Random random{std::mt19937(seed)};
        Surroundings surroundings;
        std::vector<float> way;
        Vec3 position(random(-10, 10), 6, random(-10, 10)), velocity = random.direction() * 8.0f;
        for (int step = 0; step < 400; ++step) {
            velocity.y -= 0.6f;
            Vec3 start = position + up * 0.1f, move = velocity * 0.02f - up * 0.1f;
            float length = glm::length(move);
            ColliderHit hit;
            bool isHit = remembers ? surroundings.sphereCast(scene, start, 0.1f, move / length, length, allLayers, hit)
                                   : scene.sphereCast(start, 0.1f, move / length, length, allLayers, hit);
            position = isHit ? start + move / length * (hit.distance - 0.01f) : start + move;
            if (isHit) {
                velocity = projectOnPlane(velocity, hit.normal);
                EXPECT_NE(hit.collider->name, "seam");
            }
            way.insert(way.end(), {position.x, position.y, position.z, hit.normal.x, float(hit.triangle)});
        }
        return way;
    };
    std::vector<std::vector<float>> ways(16);
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i) threads.emplace_back([&, i] { ways[i] = roll(i, true), ways[i + 8] = roll(i, false); });
    for (auto& thread : threads) thread.join();
    for (int i = 0; i < 8; ++i) {
        EXPECT_EQ(ways[i], ways[i + 8]) << i;
        EXPECT_EQ(ways[i], roll(i, false)) << i;
    }
}

TEST(CollisionMesh, RefusesTrianglesWithoutPointsAndSmoothsNormals) {
    EXPECT_THROW(CollisionMesh({Vec3(0)}, {0, 0, 1}), std::invalid_argument);
    EXPECT_THROW(CollisionMesh({Vec3(NAN), Vec3(0), Vec3(1)}, {0, 1, 2}), std::invalid_argument);
    CollisionMesh mesh({{0, 0, 0}, {0, 0, 1}, {1, 0, 0}}, {0, 1, 2}, {up, right, up});
    EXPECT_NEAR(glm::distance(mesh.smoothNormal(0, {0, 0, 0.5f}), normalized(up + right)), 0, 1e-6f);
    EXPECT_EQ(mesh.faceNormal(0), up);
}

TEST(ColliderComponents, FollowTheirNodes) {
    World world;
    World::Scope scope(world);
    auto& scene = world.part<PhysicsScene>();
    Node& flag = Node::create("Flag");
    flag.setLocalScale(Vec3(2));
    auto& pole = flag.add<CapsuleCollider>();
    pole.radius = 0.05f, pole.height = 7, pole.center = {0, 3.5f, 0}, pole.material = "FlagPin";
    pole.refresh();
    auto touches = [&](const Vec3& point) { return scene.overlapsSphere(point, 0.01f, maskOf(flag.layer)); };
    EXPECT_TRUE(touches({0, 13.98f, 0}) && touches({0.1f, 5, 0}));
    EXPECT_FALSE(touches({0, 14.02f, 0}) || touches({0.12f, 5, 0}));
    flag.setPosition({30, 1, 0});
    flag.layer = 6;
    scene.refresh();
    EXPECT_TRUE(touches({30, 5, 0}));
    EXPECT_FALSE(touches({0, 5, 0}));
    flag.setActive(false);
    EXPECT_FALSE(touches({30, 5, 0}));
    flag.setActive(true);
    EXPECT_TRUE(touches({30, 5, 0}));
    flag.destroy();
    world.frame();
    EXPECT_FALSE(scene.overlapsSphere({30, 5, 0}, 1, allLayers));
}

TEST(ColliderComponents, LoadTheirMeshOnce) {
    World world;
    World::Scope scope(world);
    int loads = 0;
    world.part<CollisionMeshes>().load = [&](const std::string&, bool) {
        return ++loads, CollisionMesh::box(Vec3(0), Vec3(1));
    };
    Node& node = Node::create("ground");
    node.setActive(false);
    node.add<MeshCollider>().mesh = "ground";
    node.setActive(true);
    node.setActive(false);
    node.setPosition({5, 0, 0});
    node.setActive(true);
    EXPECT_EQ(loads, 1);
    EXPECT_TRUE(world.part<PhysicsScene>().overlapsSphere({5, 0, 0}, 0.1f, allLayers));
}
