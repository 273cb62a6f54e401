/*
 * Loads each blueprint in a world that knows the English texts, and adds a failure for each one
 * that throws. The texts are put in place before the first load, so that a blueprint can ask for
 * them.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/Plan.h"
#include "engine/describe/Json.h"
#include "engine/files/Folder.h"

using namespace engine;

// Reads every file that artists and designers write, and shows all mistakes at once.
TEST(Content, EveryBlueprintReads) {
    World world;
    World::Scope scope(world);
    // All languages have the same texts; another test looks at that.
    OrderedMap<std::string, std::string> texts;
    for (const char* file : {"content/Data/Localization/en.lang", "content/blueprints/Blueprints/Samples/en.lang"})
        if (auto text = Folder(".").read(file))
            for (auto& [key, value] : readJson<OrderedMap<std::string, std::string>>(*text)) texts[key] = value;
    world.part<TextSource>().find = [&](std::string_view file, std::string_view key) {
        const std::string* text = texts.get(std::string(file) + "." + std::string(key));
        return text ? std::optional(*text) : std::nullopt;
    };
    std::filesystem::path folders[] = {"content/blueprints/Blueprints", "content/blueprints/Kit",
                                       "build/content/blueprints/Blueprints"};
    for (auto& folder : folders) {
        // A folder that isn't there is passed over; the iterator below would throw.
        if (!std::filesystem::exists(folder)) continue;
        for (auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.path().extension() != ".blueprint") continue;
            std::string path = std::filesystem::relative(file.path(), folder).replace_extension().string();
            // Pieces of the kit are loaded by names like "Kit/Badge", the others by their path
            // below the folder.
            if (folder.filename() == "Kit") path = "Kit/" + path;
            // Caught one by one, so that a broken file doesn't keep the rest from being read.
            try {
                Blueprint::load(world, path);
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
            }
        }
    }
}
