#pragma once
#include <filesystem>

#include "debug/golfer/GameTest.h"

namespace Game {

// Makes lists of tests, and stores them in files that testers can edit.
struct GameTestCreator {
    using Tests = std::vector<std::shared_ptr<GameTest>>;

    // Each course once, sorted by name.
    static std::vector<std::string> getH2HRegulationCourseIds();
    static std::vector<std::string> getH2HTiebreakerCourseIds();

    static TeeType getRandomTeeType();
    static DisplayTeeType convertTeeType(TeeType teeType);         // both throw std::out_of_range for an unknown value
    static TeeType convertTeeType(DisplayTeeType displayTeeType);  // Mixed gives any

    // Tests for every hole of the courses, from each tee to each pin and to a random one. That makes twelve tests a
    // hole, without wind, for one stroke below par up to two above. They need the game data.
    static Tests createRegulationCourseWalkTests();
    static Tests createCourseWalkTests(const std::vector<std::string>& courseIds);
    static Tests createHoleTests(std::string_view hole);  // "heron 4". Throws std::runtime_error if there is none

    static std::string getTestListJson(const Tests& tests);
    static Tests readTestList(std::string_view json);  // Throws JsonError, which says where the mistake is

    // The folder for test lists, in the player's data. Throws FileError.
    static constexpr const char* folder = "aiTests";
    static std::filesystem::path pathToFileDirectory();
    static void saveTestsToFile(const std::string& fileName, const Tests& tests);
    static Tests loadTestFromFile(const std::filesystem::path& path);  // any file. Throws FileError and JsonError
};

}
