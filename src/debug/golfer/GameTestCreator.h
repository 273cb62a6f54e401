#pragma once
#include <filesystem>

#include "debug/golfer/GameTest.h"

namespace Game {

// Makes lists of tests, and keeps them in files that testers can change by hand.
struct GameTestCreator {
    using Tests = std::vector<std::shared_ptr<GameTest>>;

    // Each once, by name.
    static std::vector<std::string> getH2HRegulationCourseIds();
    static std::vector<std::string> getH2HTiebreakerCourseIds();

    static TeeType getRandomTeeType();
    static DisplayTeeType convertTeeType(TeeType teeType);         // these two throw std::out_of_range for what is none
    static TeeType convertTeeType(DisplayTeeType displayTeeType);  // of Mixed, any

    // Every hole of the courses from each tee to each pin and to any one: twelve tests a hole, without wind, for one
    // stroke below par to two above. They need the game data.
    static Tests createRegulationCourseWalkTests();
    static Tests createCourseWalkTests(const std::vector<std::string>& courseIds);
    static Tests createHoleTests(std::string_view hole);  // "heron 4". Throws std::runtime_error when there is none

    static std::string getTestListJson(const Tests& tests);
    static Tests readTestList(std::string_view json);  // Throws JsonError, which says where the mistake is

    // In a folder of the player's data. Throws FileError.
    static constexpr const char* folder = "aiTests";
    static std::filesystem::path pathToFileDirectory();
    static void saveTestsToFile(const std::string& fileName, const Tests& tests);
    static Tests loadTestFromFile(const std::filesystem::path& path);  // any file. Throws FileError and JsonError
};

}
