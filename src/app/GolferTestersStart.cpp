/*
 * Adds a group of buttons to the testers' menu that start the computer golfer on a set of tests or
 * save such a set. Each button passes on the words typed above it, and button() turns the outcome
 * of the plain function behind it into a promise, so the functions here may simply return a text
 * or throw.
 */
#include "app/FeatureStart.h"
#include "core/Failures.h"
#include "debug/DebugButtons.h"
#include "debug/golfer/TestAIPlayerGameModeController.h"
#include "engine/files/Folder.h"
#include "ui/views/FlowManager.h"

// Buttons for testers that let the computer golfer play, and the test lists that they have saved.
namespace Game {

namespace {

using Tests = GameTestCreator::Tests;

std::string play(Tests tests) {
    // Counted first, because the next line moves the tests away.
    const std::string answer = std::to_string(tests.size()) + " tests";
    FlowManager::instance()->loadGameMode(testAIPlayerGameMode, GolferTests{std::move(tests)});
    return answer;
}

// Ignores its words, but takes them so that it fits the function pointer that button() expects.
std::string playWalk(const std::string&) { return play(GameTestCreator::createRegulationCourseWalkTests()); }
std::string playHole(const std::string& hole) { return play(GameTestCreator::createHoleTests(hole)); }

Folder savedLists() { return World::current().part<DataFolder>().inside(GameTestCreator::folder); }

std::string playList(const std::string& words) {
    // Without a file name it plays nothing and lists what could be typed, for example "a.json,
    // b.json".
    const std::string file = TesterWords(words).word();
    if (!file.empty()) return play(GameTestCreator::loadTestFromFile(savedLists().at(file)));
    std::string names;
    for (const auto& each : savedLists().files()) names += (names.empty() ? "" : ", ") + each;
    return names.empty() ? "No list has been saved yet" : "Write one of these above: " + names;
}

// "evening.json" saves the tests for all courses, "evening.json heron 4" those for one hole.
std::string saveList(const std::string& words) {
    // "evening.json heron 4" has its first blank at 12, which gives the file "evening.json" and
    // the hole "heron 4". Without a blank, substr() takes all the words as the file name. Words
    // that start with a blank give an empty name and are refused.
    const std::size_t blank = words.find(' ');
    const std::string file = words.substr(0, blank);
    if (file.empty())
        throw std::runtime_error("Write a name for the file above, and perhaps a hole: walk.json heron 4");
    const Tests tests = blank == words.npos ? GameTestCreator::createRegulationCourseWalkTests()
                                            : GameTestCreator::createHoleTests(words.substr(blank + 1));
    GameTestCreator::saveTestsToFile(file, tests);
    return std::to_string(tests.size()) + " tests in " + savedLists().at(file).string();
}

DebugButtonData button(std::string text, std::string (*work)(const std::string&)) {
    return {std::move(text), [work](const std::string& words) {
                // Keeps exceptions from leaving the button. The tester gets their text as a
                // rejected promise.
                try {
                    return Promise<std::string>::resolved(work(words));
                } catch (const std::exception& error) {
                    return Promise<std::string>::rejected(NonFatalException(error.what()));
                }
            }};
}

}

const Feature golferTests("golfer tests", [](FeatureStart& game) {
    const std::string heading = "Computer golfer";
    game.testers.add(heading, button("Play every hole from every tee", playWalk));
    game.testers.add(heading, button("Play a hole: heron 4", playHole));
    game.testers.add(heading, button("Play a saved list", playList));
    game.testers.add(heading, button("Save a list: walk.json heron 4", saveList));
});

}
