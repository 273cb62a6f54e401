#include <gtest/gtest.h>

#include <future>

#include "SeenFilm.h"
#include "WaitFor.h"
#include "engine/files/Folder.h"
#include "engine/film/ScreenRecorder.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

// A minute with a red window, in which green comes up half-way. So long does the machine rest after each frame.
void filmMinute(const std::filesystem::path& file, std::chrono::milliseconds rest) {
    World world;
    World::Scope scope(world);
    auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 130, .height = 250});
    world.part<Graphics>().use(device);
    auto& recorder = Node::create("recorder").add<ScreenRecorder>();
    recorder.start(file);
    constexpr int frames = 60 * 60, half = frames / 2;
    for (int frame = 0; frame < frames; ++frame) {
        device->drawTo(nullptr);
        device->clear(frame < half ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1});
        world.frame(1 / 60.0f);
        std::this_thread::sleep_for(rest);
    }
    const Promise<> complete = recorder.stop();
    EXPECT_TRUE(waitFor([&] { return complete.isResolved(); }, [&] { world.frame(); }));
}

}

// Another program says what the film shows.
TEST(Film, ShowsWhatTheWindowShowedForAsLong) {
    World disk;
    const auto file = disk.part<DataFolder>().at("film.webm");
    std::optional<SeenFilm> film;
    // A minute within moments: a busy machine leaves pictures out. In the end it has as long as at play.
    for (const auto rest : {0ms, 2ms, 16ms}) {
        filmMinute(file, rest);
        film.emplace(file);
        if (film->moments.size() > 20) break;
    }
    EXPECT_TRUE(film->isWhole());
    EXPECT_EQ(film->size(), std::pair(130, 250));
    EXPECT_NEAR(film->length, 60, 0.1);
    EXPECT_GT(film->moments.size(), 20u);
    EXPECT_GT(film->redness(10), 200);
    EXPECT_LT(film->redness(50), 60);
}

// The writer leaves out what it has no time for, and the others keep their moments.
TEST(Film, PicturesThatAreMissingShiftNoOther) {
    World disk;
    const auto file = disk.part<DataFolder>().at("gaps.webm");
    std::filesystem::create_directories(file.parent_path());
    FilmWriter writer(file, 32, 32);
    for (double seconds : {0.0, 0.033, 2.0, 2.033, 7.5})
        writer.add({std::vector<std::uint8_t>(32 * 32 * 4, std::uint8_t(seconds * 30)), seconds});
    std::promise<std::string> end;
    writer.finish(8, [&end](const std::string& error) { end.set_value(error); });
    ASSERT_EQ(end.get_future().get(), "");
    const SeenFilm film(file);
    EXPECT_TRUE(film.isWhole());
    EXPECT_EQ(film.moments, (std::vector{0.0, 0.033, 2.0, 2.033, 7.5}));
    EXPECT_EQ(film.length, 8);
}
