/*
 * Builds a content folder inside the data folder of a world of its own: links to everything in the
 * real content except the mastery folder, and a challenges.json written here in its place. Tests
 * can then count on fixed requirements while all else is the real thing. The struct has to live as
 * long as its folders are used.
 */
#pragma once
#include <filesystem>
#include <fstream>

#include "engine/files/Folder.h"
#include "engine/world/World.h"

namespace Game {

// The game's content, but with challenges whose worth tests work out themselves, whatever artists change.
struct OwnChallenges {
    // Stays the first member, since both paths below are worked out from it.
    World disk;
    std::filesystem::path folder = disk.part<DataFolder>().at("content");
    std::filesystem::path bundles = disk.part<DataFolder>().at("bundles");  // packing removes those of other content
    OwnChallenges() {
        std::filesystem::create_directories(folder / "mastery");
        // The source path is relative, so the working directory must hold "content". The link
        // targets are made absolute because a relative one would be resolved from the folder of
        // the link.
        for (auto& entry : std::filesystem::directory_iterator("content"))
            if (entry.path().filename() != "mastery")
                std::filesystem::create_symlink(std::filesystem::absolute(entry.path()),
                                                folder / entry.path().filename());
        // The second argument is pasted in as bare members without braces, the third as a whole
        // JSON object.
        auto challenge = [](const std::string& id, const std::string& what, const std::string& needs) {
            return R"({"id": ")" + id + R"(", )" + what + R"(, "requirements": )" + needs +
                   R"(, "coursePoints": {"BRONZE": 10, "SILVER": 20, "GOLD": 30}})";
        };
        const std::string walk = R"("missionType": "HOLES_PLAYED", "scoreType": "total")";
        // The stream is a temporary that ends with this statement, so the file is complete when
        // the constructor returns. Where a challenge has parameters, they go with the requirements
        // tier by tier: bronze in "drives" asks for 9 drives of 230, gold for 30 of 270.
        std::ofstream(folder / "mastery" / "challenges.json")
            << R"({"heron": {"course": "heron", "holeCount": 9, "challengeList": [)"
            << challenge("walk", walk, R"({"BRONZE": 9, "SILVER": 27, "GOLD": 90})") << ","
            << challenge("pars", R"("missionType": "PAR", "scoreType": "streak")",
                         R"({"BRONZE": 5, "SILVER": 9, "GOLD": 18})")
            << ","
            << challenge("birdies", R"("missionType": "BIRDIE", "scoreType": "total")",
                         R"({"BRONZE": 3, "SILVER": 10, "GOLD": 25})")
            << ","
            << challenge("drives",
                         R"("missionType": "LONG_DRIVE", "scoreType": "total", "parameterType": "MIN_DISTANCE",
                            "parameters": {"BRONZE": 230, "SILVER": 250, "GOLD": 270})",
                         R"({"BRONZE": 9, "SILVER": 20, "GOLD": 30})")
            << R"(]}, "whisper": {"course": "whisper", "holeCount": 4, "challengeList": [)"
            << challenge("walk", walk, R"({"BRONZE": 4, "SILVER": 12, "GOLD": 16})") << ","
            << challenge("putts",
                         R"("missionType": "LONG_PUTT", "scoreType": "total", "parameterType": "MIN_DISTANCE",
                            "parameters": {"BRONZE": 10, "SILVER": 20, "GOLD": 30})",
                         R"({"BRONZE": 2, "SILVER": 8, "GOLD": 12})")
            << "]}}";
    }
};

}
