/*
 * Builds lists of golfer tests from the course data, and turns such lists into JSON text and files
 * and back. The course walks and createHoleTests look up their holes in the cached game data and
 * leave the rest to addHole, so a hole gets the same set of tests either way. Saving goes through
 * getTestListJson and loading through readTestList, which numbers the test that cannot be read.
 * The functions at the end compare an object that was read with its text, member by member, and
 * name the first difference.
 */
#include "debug/golfer/GameTestCreator.h"

#include "core/services/ServiceLocator.h"
#include "engine/files/Folder.h"
#include "engine/random/Random.h"
#include "engine/text/PlainText.h"
#include "features/h2h/H2HServiceApi.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// --- courses

static std::vector<std::string> idsOf(const std::vector<CourseHoleInfo>& holes) {
    // The set drops repeated ids, since several holes can name the same course, and its order is
    // what sorts the result.
    std::set<std::string> ids;
    for (const auto& hole : holes) ids.insert(hole.courseId);
    return {ids.begin(), ids.end()};
}
std::vector<std::string> GameTestCreator::getH2HRegulationCourseIds() {
    return idsOf(getService<H2HServiceApi>().getRegulationCourseHoleInfos());
}
std::vector<std::string> GameTestCreator::getH2HTiebreakerCourseIds() {
    return idsOf(getService<H2HServiceApi>().getTieBreakerCourseHoleInfos());
}

// --- tees

TeeType GameTestCreator::getRandomTeeType() {
    const auto tee = TeeType(World::current().part<Random>().between(0, int(TeeType::Back) + 1));
    // A number that has no name in the enumeration is stopped here, before it is returned as a
    // tee.
    if (enumText(tee).empty()) throw std::logic_error("Invalid tee type");
    return tee;
}

DisplayTeeType GameTestCreator::convertTeeType(TeeType teeType) {
    switch (teeType) {
        case TeeType::Front: return DisplayTeeType::Front;
        case TeeType::Middle: return DisplayTeeType::Middle;
        case TeeType::Back: return DisplayTeeType::Back;
    }
    throw std::out_of_range("teeType");
}

TeeType GameTestCreator::convertTeeType(DisplayTeeType displayTeeType) {
    switch (displayTeeType) {
        case DisplayTeeType::Front: return TeeType::Front;
        case DisplayTeeType::Middle: return TeeType::Middle;
        case DisplayTeeType::Back: return TeeType::Back;
        // Drawn anew on each call, so converting Mixed twice can give two different tees. The
        // other conversion never gives Mixed back.
        case DisplayTeeType::Mixed: return getRandomTeeType();
    }
    throw std::out_of_range("displayTeeType");
}

// --- the walk

static void addHole(GameTestCreator::Tests& tests, const std::string& courseId, const CourseConfigItem::HoleInfo& hole,
                    const std::shared_ptr<WindParameters>& wind) {
    // For a par 4 this is a range of 3 to 6 strokes.
    constexpr int minBelowPar = 1, maxOverPar = 2;
    // The tests of one tee stand together: the first four are from the front, the next four from
    // the middle.
    for (TeeType tee : {TeeType::Front, TeeType::Middle, TeeType::Back})
        for (PinType pin : {PinType::pin1, PinType::pin2, PinType::pin3, PinType::random})
            tests.push_back(std::make_shared<RandomStrokePlayTest>(
                CourseTestInfo(courseId, "", hole.hole, pin, GameTestCreator::convertTeeType(tee), hole.par, wind),
                nullptr, minBelowPar, maxOverPar, false));
}

static GameData presentGameData() {
    auto data = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // There is no waiting here: a caller that comes before the data gets an exception instead of
    // an empty list of tests.
    if (!data) throw std::runtime_error("The game data have not come yet");
    return data;
}

GameTestCreator::Tests GameTestCreator::createRegulationCourseWalkTests() {
    return createCourseWalkTests(getH2HRegulationCourseIds());
}

GameTestCreator::Tests GameTestCreator::createCourseWalkTests(const std::vector<std::string>& courseIds) {
    const auto wind = std::make_shared<NoWindParameters>();
    const auto data = presentGameData();
    Tests tests;
    // An id that the game data do not know is skipped without an error, so the list can be empty.
    // An id that is given twice gets its tests twice.
    for (const auto& id : courseIds)
        if (const auto* course = data->courseConfig.get(id))
            for (const auto& hole : (*course)->holeInfos) addHole(tests, id, hole, wind);
    return tests;
}

GameTestCreator::Tests GameTestCreator::createHoleTests(std::string_view hole) {
    const auto data = presentGameData();
    // The last blank divides course and number, so a course id may contain blanks itself. "heron
    // 4" has its blank at position 5: the number is read from position 6, and the first five
    // letters are the id.
    const std::size_t blank = hole.rfind(' ');
    // Text without a blank needs its own case, since npos + 1 is 0 and would hand the whole text
    // to readNumber.
    const auto number = blank == hole.npos ? std::nullopt : readNumber<int>(hole.substr(blank + 1));
    const std::string courseId(hole.substr(0, blank));
    const auto* course = data->courseConfig.get(courseId);
    // A bad number, an unknown course and a hole that the course lacks all end as null, so one
    // message serves for the three.
    const auto* info = course && number ? (*course)->getHoleInfo(*number) : nullptr;
    if (!info) throw std::runtime_error("There is no hole \"" + std::string(hole) + "\"; one is called \"heron 4\"");
    Tests tests;
    addHole(tests, courseId, *info, std::make_shared<NoWindParameters>());
    return tests;
}

// --- files

std::string GameTestCreator::getTestListJson(const Tests& tests) {
    Json::List list;
    for (const auto& test : tests) list.push_back(test->written());
    return writeJson(Json(std::move(list)));
}

GameTestCreator::Tests GameTestCreator::readTestList(std::string_view json) {
    const auto all = readJson<Json>(json);
    const auto* list = all.as<Json::List>();
    if (!list) throw JsonError("this is no list of tests");
    Tests tests;
    for (const Json& each : *list) {
        try {
            tests.push_back(GameTest::read(each));
        } catch (const std::exception& mistake) {
            // Only tests that could be read are in the list, so its size plus one is the number of
            // the bad one: after two good tests the message starts with "test 3: ". The first
            // mistake ends the reading, and no shorter list is returned.
            throw JsonError("test " + std::to_string(tests.size() + 1) + ": " + mistake.what());
        }
    }
    return tests;
}

std::filesystem::path GameTestCreator::pathToFileDirectory() { return World::current().part<DataFolder>().at(folder); }

void GameTestCreator::saveTestsToFile(const std::string& fileName, const Tests& tests) {
    World::current().part<DataFolder>().inside(folder).write(fileName, getTestListJson(tests));
}

GameTestCreator::Tests GameTestCreator::loadTestFromFile(const std::filesystem::path& path) {
    // The folder comes from the path itself and not from DataFolder, so a list can lie outside the
    // player's data.
    const auto text = Folder(path.parent_path()).read(path.filename().string());
    if (!text) throw FileError(path.string(), std::make_error_code(std::errc::no_such_file_or_directory));
    return readTestList(*text);
}

// --- tests by their members

namespace {

constexpr std::string_view unreadable = "\xEF\xBF\xBD";  // stands for damaged letters

bool isNumber(const Json& json) { return json.as<std::int64_t>() || json.as<double>(); }

// Numbers are compared as floats, because fractions are stored as floats, and 5 may stand for 5.0.
bool isSameValue(const Json& read, const Json& given) {
    // A 0.1 in the text is a double and differs from a stored float 0.1, until both are rounded to
    // float.
    if (isNumber(read) && isNumber(given)) return float(read.asDouble()) == float(given.asDouble());
    return read == given;
}

std::string inside(const std::string& place, std::string_view name) {
    return place.empty() ? std::string(name) : place + "." + std::string(name);
}

}

std::optional<std::string> differenceBetween(const Json& read, const Json& given, const std::string& place) {
    const auto *ours = read.as<Json::Object>(), *theirs = given.as<Json::Object>();
    if (ours && theirs) {
        // Unknown names are looked for first, so a misspelt member is reported as it was typed,
        // and not as the right one that is missing.
        for (auto& [name, value] : *theirs)
            if (!ours->contains(name)) return inside(place, name) + " is unknown";
        for (auto& [name, value] : *ours) {
            if (!theirs->contains(name)) return inside(place, name) + " is missing";
            // given[name] exists here, since the line above has returned otherwise. Each level
            // adds its name to the place.
            if (auto found = differenceBetween(value, given[name], inside(place, name))) return found;
        }
        return {};
    }
    // Damaged text is refused even if it compares equal, because the object would have taken over
    // the same damaged letters.
    const bool isReadable = given.asText().find(unreadable) == std::string::npos;
    if (isReadable && isSameValue(read, given)) return {};
    return place + " cannot be " + writeJson(given).substr(0, 80);
}

}
