#pragma once
#include <filesystem>
#include <functional>
#include <set>

#include "debug/golfer/GameTest.h"
#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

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

// Compares an object that was read with the text it came from. Gives the difference as "course.hole is missing", or
// none.
std::optional<std::string> differenceBetween(const Json& read, const Json& given, const std::string& place = {});

// One kind of objects whose text does not say which kind they are.
template <class Base>
struct WrittenKind {
    Json members;  // the members that a new object writes
    std::function<std::shared_ptr<Base>(const Json& json)> read;
};
template <class Base, class T>
WrittenKind<Base> kindOf() {
    return {T().written(), [](const Json& json) { return std::make_shared<T>(fromJson<T>(json)); }};
}

// Reads such objects again. The kind is the one with the same members. Text with a missing, unknown or different member
// is refused, so that no test is played by half.
template <class Base>
class KindsByMembers {
public:
    KindsByMembers(std::string what, std::vector<WrittenKind<Base>> kinds)
        : what(std::move(what)), kinds(std::move(kinds)) {}

    std::shared_ptr<Base> read(const Json& json) const {  // Throws JsonError
        const auto* object = json.as<Json::Object>();
        if (!object) throw JsonError("this is no " + what);
        const WrittenKind<Base>* likest = nullptr;
        int fewest = 0;  // number of different members
        for (const auto& kind : kinds) {
            const auto& own = *kind.members.template as<Json::Object>();
            int differing = 0;
            for (auto& [name, value] : own) differing += !object->contains(name);
            for (auto& [name, value] : *object) differing += !own.contains(name);
            if (!likest || differing < fewest) likest = &kind, fewest = differing;
        }
        auto found = likest->read(json);
        if (const auto difference = differenceBetween(found->written(), json)) throw JsonError(*difference);
        return found;
    }

private:
    std::string what;
    std::vector<WrittenKind<Base>> kinds;
};

}
