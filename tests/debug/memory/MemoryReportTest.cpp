/*
 * Checks the memory report, from the size of a single object to the whole dump, and uses the same
 * list of live objects to see whether visited holes are let go. The report tests run in a small
 * world whose promises are settled by running frames. `HoleVisits` counts objects by type and name
 * before and after visits to a hole and compares the two.
 */
#include <gtest/gtest.h>

#include "../../Switches.h"
#include "../../play/PracticeRound.h"
#include "debug/memory/DebugMemoryDumper.h"
#include "engine/text/PlainText.h"
#include "play/states/AimSwingState.h"

using namespace Game;

namespace {

struct MemoryReport : testing::Test {
    // With a manual clock and no threads, nothing moves on except by the frames that a test runs.
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope{world};

    // Runs frames until the promise is settled, ten at most, so one that is never settled cannot
    // hang the test.
    template <class T>
    T answered(const Promise<T>& promise) {
        for (int frames = 0; promise.isPending() && frames < 10; ++frames) world.frame();
        return promise.value();
    }
};

// How many there are of each type and name.
std::map<std::string, int> held() {
    // Objects of the same type and name are counted together, so one more of them shows even if
    // its name is not new.
    std::map<std::string, int> count;
    for (const LiveObject& object : DebugMemoryDumper::getAllLoadedResources())
        ++count[object.typeName() + " " + object.name()];
    return count;
}

}

TEST_F(MemoryReport, WritesWhatThereIsAndKeepsTheWholeOfItInAFile) {
    Node& hut = Node::create("Hut");
    // Two hundred boards make the report longer than what `dump` hands out; being inactive, they
    // also show that such nodes are listed.
    for (int i = 0; i < 200; ++i) Node::create("Board " + std::to_string(i), &hut).setActive(false);
    Element::on(hut);
    DebugMemoryDumper dumper;
    const std::string cut = answered(dumper.dump());
    // The answer is cut to 9,999 characters, while the file keeps everything and one line break
    // more.
    EXPECT_EQ(cut.size(), 9'999u);
    const std::string file = answered(dumper.writeDumpFile());
    EXPECT_TRUE(file.ends_with(dumper.fileName));
    const std::string whole = *world.part<DataFolder>().read(dumper.fileName);
    EXPECT_EQ(whole, dumper.report() + "\n");
    EXPECT_TRUE(whole.starts_with(cut));
    EXPECT_NE(whole.find("SceneNode: (name=Board 199)(type=Node)(ownership=Hut::Board 199)(instanceId="), whole.npos);
    // The hut has an Element, but it must not be listed as an object of its own.
    EXPECT_EQ(whole.find("type=Element"), whole.npos);
}

TEST_F(MemoryReport, SizesAreOneWidth) {
    // Nine characters each. The unit is chosen before rounding: 1048575 bytes are 1023.999KB,
    // which is written as 1024.00KB and not as 1.00MB.
    const std::pair<std::int64_t, const char*> sizes[] = {
        {0, "       0B"}, {1023, "    1023B"}, {1024, "   1.00KB"}, {1048575, "1024.00KB"}, {1048576, "   1.00MB"}};
    for (const auto& [bytes, text] : sizes) EXPECT_EQ(DebugMemoryBase::getSizeString(bytes), text);
}

TEST_F(MemoryReport, TheLargestKindComesFirst) {
    static const std::int64_t large = 3 << 20, small = 10;
    // The address of a number is registered as the thing, and this reads its size back from there:
    // 3 << 20 is 3145728 bytes, or 3.00MB.
    const auto size = [](const void* thing) { return *static_cast<const std::int64_t*>(thing); };
    LoadedThing::begins(&large, LoadedThing::Kind::Sound, size, "birds");
    LoadedThing::begins(&small, LoadedThing::Kind::Mesh, size, "peg");
    const DebugMemoryGroup group("All", DebugMemoryDumper::getAllLoadedResources());
    const std::string text = group.getDetailedListString();
    // Taken off the list before the checks, as the text is already made and the things should not
    // stay for other tests.
    LoadedThing::ends(&large);
    LoadedThing::ends(&small);
    const auto sound = text.find("---> AudioClip"), mesh = text.find("---> Mesh");
    // A missing sound gives npos, the largest value, and fails here. A missing mesh would pass,
    // which is why the next check is needed.
    EXPECT_LT(sound, mesh);
    EXPECT_NE(mesh, text.npos);
    EXPECT_NE(text.find("(   3.00MB) --> (category=AudioClip)Object: (name=birds)(type=AudioClip)(instanceId="),
              text.npos);
    EXPECT_EQ(DebugMemoryGroup("None", std::nullopt).getDetailedListString(), "");
}

TEST_F(MemoryReport, ReferencesKnowWhoNeedsWhomAndWhoIsGone) {
    Node& parent = Node::create("Parent");
    const LiveObject child(Node::create("Child", &parent)), other(Node::create("Other"));
    DebugObjectReference::Map map;
    // Enters both objects in the map: `other` needs `child`, and `child` is needed by `other`.
    DebugMemoryDumper::addObjectReference(map, other, child);
    auto& ofChild = map.at(child);
    EXPECT_TRUE(map.at(other).needsInstanceId(child.id()) && ofChild.neededByInstanceId(other.id()));
    EXPECT_EQ(LiveObject(*child.node()).id(), child.id());
    EXPECT_NE(child.id(), other.id());
    EXPECT_EQ(ofChild.getDestroyedString(), "(alive)");
    EXPECT_EQ(ofChild.getOthersWhoNeedUsString(),
              "\n\tOthers who need us = (" + DebugMemoryBase::getIdString(other.id()) + ")");
    // Noted while the node lives, because the reference must still give this size after the node
    // is gone.
    const std::int64_t size = ofChild.getItemSize();
    EXPECT_GE(size, std::int64_t(sizeof(Node)));
    // Destroys the child along with its parent; the frame lets this take effect.
    parent.destroy();
    world.frame();
    EXPECT_EQ(ofChild.getDestroyedString(), "(destroyed)");
    EXPECT_EQ(ofChild.getItemName(), "SceneNode: <null>");
    EXPECT_EQ(ofChild.getItemSize(), size);
}

// HOLE_VISITS=20 ./test HoleVisits
TEST(HoleVisits, LeaveNothingBehind) {
    const char* wanted = switches::holeVisits.text();
    // One visit if the switch is not set or is no number.
    const int visits = wanted ? readNumber<int>(wanted).value_or(1) : 1;
    auto graphics = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 54, .height = 96});
    PracticeRound round(plainDevice(), graphics);
    const auto visit = [&] {
        round.open("heron", 3, 3);
        ASSERT_TRUE(round.runUntil([&] { return round.inState<AimSwingState>() != nullptr; }));
        round.leave();
        round.run(2);
        // Lets the device show 120 more pictures after the hole is left, before anything is
        // counted.
        for (int frames = 0; frames < 120; ++frames) graphics->show();
    };
    visit();  // what all holes share stays
    const auto before = held();
    for (const auto& [what, count] : before) EXPECT_FALSE(what.starts_with("Texture ground:")) << what << " stays";
    for (int i = 0; i < visits; ++i) visit();
    const auto after = held();
    for (const auto& [what, count] : after) {
        const auto known = before.find(what);
        // A kind that was not there before may not be there at all, and a known one may not grow:
        // with 3 before, 3 or fewer pass and 4 fail.
        EXPECT_LE(count, known == before.end() ? 0 : known->second) << what << " stays";
    }

    // Shows that the count does notice a texture that is kept, so the comparison above is not
    // blind to one.
    TexturePointer kept = graphics->texture(Image(64, 64));
    LoadedThing::isCalled(kept.get(), "kept on purpose");
    EXPECT_EQ(held()["Texture kept on purpose"], 1);
    kept.reset();
    EXPECT_EQ(held()["Texture kept on purpose"], 0);
}
