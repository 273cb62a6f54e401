#include "engine/files/Folder.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

using namespace engine;

TEST(Folder, IsNeverLeft) {
    World world;
    auto& folder = world.part<DataFolder>();
    using namespace std::string_view_literals;
    for (std::string_view name : {"/etc/passwd"sv, "../x"sv, "a/../../x"sv, "a\0b"sv, ".."sv})
        EXPECT_THROW(folder.at(name), std::invalid_argument) << name;
    folder.write("a/b.txt", "one");
    folder.write("a/b.txt", "two");
    EXPECT_EQ(folder.read("a/b.txt"), "two");
    EXPECT_EQ(folder.inside("a").files(), std::vector<std::string>{"b.txt"});  // no temporary file is left
    EXPECT_EQ(folder.read("missing"), std::nullopt);
    EXPECT_THROW(folder.write("a", "over a folder"), FileError);
}

TEST(Device, OpensOnlyKnownLinks) {
    struct Opener : Device {
        void open(const std::string& link) override { opened.push_back(link); }
        std::vector<std::string> opened;
    } device;
    LogCapture log;
    for (std::string link : {"https://golf.example/help", "MAILTO:help@golf.example", "market://details?id=golf"})
        EXPECT_TRUE(device.openLink(link)) << link;
    for (std::string link : {"file:///etc/passwd", "javascript:alert(1)", "https", "http://a b", "-x", ""})
        EXPECT_FALSE(device.openLink(link)) << link;
    EXPECT_EQ(device.opened.size(), 3u);
}
