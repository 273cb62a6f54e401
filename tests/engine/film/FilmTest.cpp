#include <gtest/gtest.h>

#include <future>

#include "OutputOf.h"
#include "engine/files/Folder.h"
#include "engine/film/ScreenRecorder.h"
#include "engine/world/World.h"

using namespace engine;

// What another program says of it: a red window, in which green comes up half-way.
TEST(Film, ShowsWhatTheWindowShowedForAsLong) {
    if (std::system("command -v ffmpeg > /dev/null") != 0) GTEST_SKIP() << "needs ffmpeg, to look at the film";
    World world;
    World::Scope scope(world);
    const auto file = world.part<DataFolder>().at("film.webm");
    std::filesystem::create_directories(file.parent_path());
    auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 130, .height = 250});
    world.part<Graphics>().use(device);
    auto& recorder = Node::create("recorder").add<ScreenRecorder>();
    recorder.start(file);
    constexpr int frames = 60 * 60, half = frames / 2;
    for (int frame = 0; frame < frames; ++frame) {
        device->drawTo(nullptr);
        device->clear(frame < half ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1});
        world.frame(1 / 60.0f);
    }
    const Promise<> complete = recorder.stop();
    for (int i = 0; i < 1000 && complete.isPending(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        world.frame();
    }
    ASSERT_TRUE(complete.isResolved());

    const std::string about = outputOf(
        "ffprobe -v error -count_frames -show_entries "
        "stream=codec_name,width,height,nb_read_frames:format=duration -of csv=p=0 " +
        file.string());
    int pictures = 0;
    double seconds = 0;
    ASSERT_EQ(std::sscanf(about.c_str(), "vp8,64,124,%d\n%lf", &pictures, &seconds), 2) << about;
    EXPECT_NEAR(seconds, 60, 0.1);
    EXPECT_GT(pictures, 20) << "a minute within moments: the graphics system cannot keep up with all";
    for (auto& [second, color] : {std::pair{10, 0}, {50, 1}}) {
        const std::string point = outputOf("ffmpeg -v error -ss " + std::to_string(second) + " -i " + file.string() +
                                           " -frames:v 1 -f rawvideo -pix_fmt rgb24 -vf scale=1:1 -");
        ASSERT_EQ(point.size(), 3u) << point;
        EXPECT_GT(std::uint8_t(point[std::size_t(color)]), 200) << second;
        EXPECT_LT(std::uint8_t(point[std::size_t(1 - color)]), 60) << second;
    }
}

// The writer leaves out what it has no time for, and the others keep their moments.
TEST(Film, PicturesThatAreMissingShiftNoOther) {
    if (std::system("command -v ffprobe > /dev/null") != 0) GTEST_SKIP() << "needs ffprobe, to look at the film";
    World disk;
    const auto file = disk.part<DataFolder>().at("gaps.webm");
    std::filesystem::create_directories(file.parent_path());
    FilmWriter writer(file, 32, 32);
    for (double seconds : {0.0, 0.033, 2.0, 2.033, 7.5})
        writer.add({std::vector<std::uint8_t>(32 * 32 * 4, std::uint8_t(seconds * 30)), seconds});
    std::promise<std::string> end;
    writer.finish(8, [&end](const std::string& error) { end.set_value(error); });
    ASSERT_EQ(end.get_future().get(), "");
    EXPECT_EQ(outputOf("ffprobe -v error -show_entries packet=pts_time:format=duration -of default=nk=1:nw=1 " +
                       file.string()),
              "0.000000\n0.033000\n2.000000\n2.033000\n7.500000\n8.000000\n");
}
