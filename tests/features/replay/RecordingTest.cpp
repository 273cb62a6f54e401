/*
 * Films a few frames of a small world and follows the film from recording to telling, saving and
 * discarding. The film is finished only after stopRecording, so the tests keep running frames
 * until the listener has heard or a promise is settled. They also cover a recorder that was not
 * started, a file that cannot be written and listeners that leave early.
 */
#include <gtest/gtest.h>

#include "FilmFolder.h"
#include "WaitFor.h"
#include "engine/log/Log.h"
#include "features/replay/film/RecordingManager.h"

using namespace Game;

namespace {

// Successes and failures go into one list, so its size counts every call; a failure is known by
// its prefix.
struct Listener final : Component, IRecordingComplete {
    void recordingAvailable(const std::string& previewFileName) override { told.push_back(previewFileName); }
    void recordingFailed(const std::string& errorMessage) override { told.push_back("failed: " + errorMessage); }
    std::vector<std::string> told;
};

struct RecordingTest : testing::Test {
    RecordingTest() {
        world.part<Graphics>().use(
            std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 64, .height = 128}));
    }
    void film(IRecordingComplete* waiting) {
        EXPECT_TRUE(manager.startRecording(waiting).isResolved());
        for (int i = 0; i < 10; ++i) world.frame();
        manager.stopRecording();
    }
    bool runUntil(const std::function<bool()>& isTrue) {
        return waitFor(isTrue, [this] { world.frame(); });
    }

    World world;
    // The order of the members matters: the nodes below are created while this scope is in force,
    // and they go before the world does.
    World::Scope scope{world};
    RecordingManager& manager = Node::create("recorder").add<RecordingManager>();
    Listener& listener = Node::create("mode").add<Listener>();
};

}

TEST_F(RecordingTest, AFilmIsToldKeptAndThrownAway) {
    LogCapture log;
    EXPECT_TRUE(manager.startRecording(&listener).isRejected()) << "nobody has started the recorder";
    EXPECT_TRUE(manager.savePreview().isRejected());
    manager.startup();
    manager.stopRecording();
    EXPECT_TRUE(listener.told.empty()) << "nothing was filmed";

    film(&listener);
    ASSERT_TRUE(runUntil([&] { return !listener.told.empty(); }));
    const std::string file = listener.told[0];
    EXPECT_EQ(file, manager.getRecordingFileName());
    EXPECT_TRUE(std::filesystem::exists(file));

    // Has to live until the save is done, as it decides where films go.
    const FilmFolder folder(world.part<DataFolder>().at("home"));
    const auto saved = manager.savePreview();
    EXPECT_TRUE(runUntil([&] { return !saved.isPending(); }) && saved.isResolved());
    EXPECT_EQ(Folder(folder.films).files().size(), 1u);
    // Discarding while this save is under way must reject it, not leave it pending.
    const auto tooLate = manager.savePreview();
    manager.discardRecording();
    EXPECT_TRUE(tooLate.isRejected()) << "who waits for it goes on";
    EXPECT_FALSE(std::filesystem::exists(file));
    tooLate.ifPossible();
}

TEST_F(RecordingTest, WhoCannotBeFilmedIsTold) {
    LogCapture log;
    manager.startup();
    // Makes replay.webm a folder with something in it, so no file of that name can be opened for
    // writing and a plain remove fails too.
    std::filesystem::create_directories(world.part<DataFolder>().at("replay.webm/in the way"));
    const auto begun = manager.startRecording(&listener);
    EXPECT_TRUE(begun.isRejected());
    begun.ifPossible();
}

// The mode that wanted the film is left while it is still being written, or throws it away.
TEST_F(RecordingTest, WhoHasLeftHearsNothingOfIt) {
    manager.startup();
    film(&listener);
    manager.discardRecording();
    film(&listener);
    ASSERT_TRUE(runUntil([&] { return !listener.told.empty(); }));
    // One more frame, in case word of the discarded film comes late.
    world.frame();
    EXPECT_EQ(listener.told.size(), 1u) << "only of the second one";
    film(&listener);
    listener.node().destroy();
    EXPECT_TRUE(runUntil([&] { return !manager.getRecordingFileName().empty(); }));
    // Nobody has to be waiting: null is accepted as the listener.
    film(nullptr);
    manager.destroy();  // the game ends meanwhile
    world.frame();
}
