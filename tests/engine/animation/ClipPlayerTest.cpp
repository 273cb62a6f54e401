/*
 * Builds a small binary glTF file in memory, reads its clip and plays it on a node that bears the
 * name the file gives. The tests check where the wing ends up after the change of axes, and how
 * often moments and the end are told in each direction and in loops.
 */
#include "engine/animation/ClipPlayer.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

namespace engine {

namespace {

// Lowest byte first, as binary glTF wants it: 2 becomes 2, 0, 0, 0.
std::string wordBytes(std::uint32_t value) {
    return {char(value), char(value >> 8), char(value >> 16), char(value >> 24)};
}

// A wing that lifts by 2 feet and turns by 90 degrees around x within a second.
std::string wingFile() {
    const float half = std::sqrt(0.5f);
    // Two times, two places and two quaternions with w last. They take 8, 24 and 32 bytes, which
    // the buffer views below repeat as lengths and offsets; a change here must be made there too.
    const float numbers[] = {0, 1, /* places */ 1, 0, 0, 1, 2, 0, /* turns */ 0, 0, 0, 1, half, 0, 0, half};
    std::string data(reinterpret_cast<const char*>(numbers), sizeof numbers);
    std::string json = R"({"asset":{"version":"2.0"},"nodes":[{"name":"wing"}],
        "animations":[{"name":"flap","channels":[{"sampler":0,"target":{"node":0,"path":"translation"}},
                                                 {"sampler":1,"target":{"node":0,"path":"rotation"}}],
                       "samplers":[{"input":0,"output":1},{"input":0,"output":2}]}],
        "accessors":[{"bufferView":0,"componentType":5126,"count":2,"type":"SCALAR"},
                     {"bufferView":1,"componentType":5126,"count":2,"type":"VEC3"},
                     {"bufferView":2,"componentType":5126,"count":2,"type":"VEC4"}],
        "bufferViews":[{"buffer":0,"byteLength":8},{"buffer":0,"byteOffset":8,"byteLength":24},{"buffer":0,"byteOffset":32,"byteLength":32}],
        "buffers":[{"byteLength":64}]})";
    // Chunks have to end on a multiple of four, and JSON is filled up with blanks. The 28 below is
    // the header of 12 bytes and two chunk heads of 8 each.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    return "glTF" + wordBytes(2) + wordBytes(std::uint32_t(28 + json.size() + data.size())) +
           wordBytes(std::uint32_t(json.size())) + "JSON" + json + wordBytes(std::uint32_t(data.size())) +
           std::string("BIN\0", 4) + data;
}

}

struct ClipPlayerTest : testing::Test {
    World world;
    World::Scope scope{world};
    ClipPlayer& player = Node::create("Bird").add<ClipPlayer>();
    // The body in between makes the player find the wing by name deeper down than among its own
    // children.
    Node& wing = Node::create("wing", &Node::create("body", &player.node()));

    ClipPlayerTest() { player.setClip(std::make_shared<Clip>(readClips(wingFile()).at(0))); }
    void runFor(float seconds) {
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) world.frame();
    }
};

TEST_F(ClipPlayerTest, MovesNodesAsTheFileSaysInOurWorld) {
    EXPECT_EQ(player.clip()->name, "flap");
    player.play();
    runFor(0.5f);
    // Halfway the file says (1, 1, 0); x changes its sign on the way into this world.
    EXPECT_LT(glm::length(wing.localPosition() - Vec3(-1, 1, 0)), 0.05f);
    runFor(1);
    EXPECT_EQ(wing.localPosition(), Vec3(-1, 2, 0));
    // There, what pointed up points to the viewer; mirrored along x, that stays so.
    EXPECT_LT(glm::length(wing.localRotation() * Vec3(0, 1, 0) - Vec3(0, 0, 1)), 1e-3f);
    EXPECT_FALSE(player.isPlaying());
    // Cut off in the middle, the file has fewer bytes than its header states.
    EXPECT_THROW(readClips(wingFile().substr(0, 600)), std::runtime_error);
}

TEST_F(ClipPlayerTest, TellsEachMomentOnceForwardsBackwardsAndInLoops) {
    player.moments.resize(3);
    std::vector<int> told(4);
    const float times[] = {0, 0.5f, 1};
    for (std::size_t i = 0; i < 3; ++i) {
        player.moments[i].time = times[i];
        player.moments[i].onReached.subscribe(&player, [&told, i] { ++told[i]; });
    }
    player.onEnd.subscribe(&player, [&told] { ++told[3]; });
    player.play();
    // Two seconds for a clip of one: running on after the end must tell nothing again.
    runFor(2);
    EXPECT_EQ(told, (std::vector{1, 1, 1, 1}));
    player.speed = -1;
    // With negative speed, play starts at the end, so the moments at 1 and at 0 are both told once
    // more.
    player.play();
    runFor(2);
    EXPECT_EQ(told, (std::vector{2, 2, 2, 2}));
    player.speed = 1;
    player.loops = true;
    player.play();
    runFor(2.25f);
    // In 2.25 seconds the loop passes its start three times and the middle and the last moment
    // twice: 2+3, 2+2, 2+2. A loop has no end, so that count stays at 2.
    EXPECT_EQ(told, (std::vector{5, 4, 4, 2}));
}

}
