#include <gtest/gtest.h>

#include <filesystem>

#include "engine/blueprint/Blueprint.h"

using namespace engine;

// What artists and designers write is read here, every file of it, and all mistakes are shown at once.
TEST(Content, EveryBlueprintReads) {
    World world;
    World::Scope scope(world);
    std::filesystem::path folders[] = {"content/blueprints/Blueprints", "content/blueprints/Kit", "build/content/blueprints/Blueprints"};
    for (auto& folder : folders) {
        if (!std::filesystem::exists(folder)) continue;
        for (auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.path().extension() != ".blueprint") continue;
            std::string path = std::filesystem::relative(file.path(), folder).replace_extension().string();
            if (folder.filename() == "Kit") path = "Kit/" + path;
            try {
                Blueprint::load(world, path);
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
            }
        }
    }
}
