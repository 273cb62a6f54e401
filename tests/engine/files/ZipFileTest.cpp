/*
 * Packs archives in memory with makeZip, writes them to a World's folder and opens them as a
 * ZipFile. Sound archives must give back their content, while cut or altered ones and names that
 * lead out of the folder must end in an error and not in wrong data.
 */
#include "engine/files/ZipFile.h"

#include <gtest/gtest.h>

#include "engine/files/Folder.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

struct ZipFileTest : testing::Test {
    std::unique_ptr<ZipFile> open(const std::string& bytes) {
        folder.write("archive", bytes);
        return std::make_unique<ZipFile>(folder.at("archive"));
    }
    World world;
    const Folder& folder = world.part<DataFolder>();
};

}

TEST_F(ZipFileTest, GivesBackWhatWasPacked) {
    std::string text(10'000, 'x');
    auto bytes = makeZip({{"a/long.txt", text}, {"short", "1"}, {"empty", ""}});
    EXPECT_LT(bytes.size(), 1000u);
    auto zip = open(bytes);
    EXPECT_EQ(zip->read("a/long.txt"), text);
    EXPECT_EQ(zip->read("short"), "1");
    EXPECT_EQ(zip->read("empty"), "");
    // Only a part of the path "a/long.txt" and no entry of its own, so there is nothing to read.
    EXPECT_EQ(zip->read("a"), std::nullopt);
    EXPECT_EQ(zip->names().size(), 3u);
}

TEST_F(ZipFileTest, RefusesWhatIsDamagedOrLeavesItsFolder) {
    auto bytes = makeZip({{"file.txt", "content that is long enough to be cut"}});
    for (std::size_t length = 0; length < bytes.size(); ++length)
        EXPECT_THROW(open(bytes.substr(0, length)), std::runtime_error) << length;
    // Such names are refused on opening, before anything is read by them.
    for (std::string name : {"../up", "/root", "a/../../b", "a\\b"})
        EXPECT_THROW(open(makeZip({{name, "x"}})), std::runtime_error) << name;
    // Any single byte may be wrong: an error or the old content, never anything else.
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        std::string changed = bytes;
        // XOR with 0x55 flips four bits, so the byte is different whatever it was.
        changed[i] = char(changed[i] ^ 0x55);
        try {
            auto content = open(changed)->read("file.txt");
            // No content is allowed as well, for instance when the changed byte belongs to the
            // name.
            if (content) EXPECT_EQ(*content, "content that is long enough to be cut") << i;
        } catch (const std::runtime_error&) {
        }
    }
}
