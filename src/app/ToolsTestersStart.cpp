/*
 * Gives testers their buttons, each made of a label and a function that takes typed words and
 * promises a line of answer. Two Feature constants hold the functions that add them, first for the
 * computer golfer, then for the other tools. The golfer buttons get a test list from
 * GameTestCreator, then start a game mode with it or save it under a file name. Their work is done
 * by plain functions that may throw, so button() wraps them, while the other tools return promises
 * themselves.
 */
#include "app/FeatureStart.h"
#include "core/Failures.h"
#include "debug/DebugButtons.h"
#include "debug/golfer/TestAIPlayerGameModeController.h"
#include "debug/memory/DebugMemoryDumper.h"
#include "debug/swing/DebugSwingState.h"
#include "debug/tuner/PhysicsTunerHole.h"
#include "engine/files/Folder.h"
#include "physics/course/Hole.h"
#include "ui/views/FlowManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

// --- the computer golfer plays, also the test lists that testers have saved

namespace {

using Tests = GameTestCreator::Tests;

std::string play(Tests tests) {
    // Counted before the next line moves the tests away, after which the size of the vector means
    // nothing. The answer does not wait for the mode to load.
    const std::string answer = std::to_string(tests.size()) + " tests";
    FlowManager::instance()->loadGameMode(testAIPlayerGameMode, GolferTests{std::move(tests)});
    return answer;
}

std::string playWalk(const std::string&) { return play(GameTestCreator::createRegulationCourseWalkTests()); }
std::string playHole(const std::string& hole) { return play(GameTestCreator::createHoleTests(hole)); }

Folder savedLists() { return World::current().part<DataFolder>().inside(GameTestCreator::folder); }

std::string playList(const std::string& words) {
    const std::string file = TesterWords(words).word();
    if (!file.empty()) return play(GameTestCreator::loadTestFromFile(savedLists().at(file)));
    // Without a word the tester gets the saved names to choose from, joined as in "a.json,
    // b.json".
    std::string names;
    for (const auto& each : savedLists().files()) names += (names.empty() ? "" : ", ") + each;
    return names.empty() ? "No list has been saved yet" : "Write one of these above: " + names;
}

// "evening.json" saves the tests for all courses, "evening.json heron 4" those for one hole.
std::string saveList(const std::string& words) {
    // In "evening.json heron 4" the blank is at 12, so the file is "evening.json" and the hole
    // "heron 4". Without a blank, find gives npos and substr takes the whole text as the name. A
    // leading blank leaves the name empty, which is refused below.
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
    // A std::exception from the work becomes a rejected promise with the same message, so the hint
    // that saveList throws for an empty name travels the same way as an answer.
    return {std::move(text), [work](const std::string& words) {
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

// --- all other tools

namespace {

Promise<std::string> toldTester(std::string text) { return Promise<std::string>::resolved(std::move(text)); }

// Shortens what has no room on a screen: tabs, and the lines of "=" between the file's chapters.
std::string forScreen(const std::string& report) {
    // A run of "=" is cut to two, since a third is skipped while the text already ends in "==":
    // "=====" becomes "==".
    std::string shown;
    for (const char letter : report)
        if (letter == '\t')
            shown += "  ";
        else if (letter != '=' || !shown.ends_with("=="))
            shown += letter;
    return shown;
}

Promise<std::string> reportMemory(const std::string&) {
    auto dumper = std::make_shared<DebugMemoryDumper>();
    // The callback shares ownership of the dumper, which has to outlive this function if the dump
    // ends later.
    return dumper->dump().then(detached([dumper](const std::string& text) {
        return dumper->writeDumpFile().then(detached(
            [text](const std::string& file) { return "The whole report is in " + file + "\n" + forScreen(text); }));
    }));
}

DebugButtonData opens(const char* text, const char* path) {
    // Only the pointer is kept, so the path must live as long as the button, as a literal does.
    return {text, [path](const std::string&) {
                return ViewExample::open(path).then([](const Ref<UIView>&) { return std::string("It is open."); });
            }};
}

Promise<std::string> switchSwing(const std::string&) {
    bool& isWanted = World::current().part<DebugSwing>().isWanted;
    isWanted = !isWanted;
    return toldTester(std::string("The next practice round is swung by ") + (isWanted ? "numbers." : "hand."));
}

Promise<std::string> widenCup(const std::string&) {
    auto* hole = World::current().find<Hole>();
    if (!hole || hole->Pins.empty()) return toldTester("There is no hole.");
    // A pin may be empty and is then skipped. With getOrAdd a second press reuses the component
    // that the pin already has.
    for (const auto& pin : hole->Pins)
        if (pin) pin->getOrAdd<PhysicsTunerHole>().pin = pin;
    return toldTester("The cups of this hole are three feet wide, until it is left.");
}

}

const Feature testerTools("tools for testers", [](FeatureStart& game) {
    game.testers.add("Memory", {"What fills the memory", reportMemory});

    game.testers.add("Practice", {"Swing by numbers, or by hand", switchSwing});
    game.testers.add("Practice", {"Cups as wide as the physics tuner's", widenCup});
    game.testers.add("Practice", opens("Lead the camera by fingers", "Screens/UIUnitTest/PanZoomRotate"));

    game.testers.add("Screens", opens("Views that fail", "Screens/UIUnitTest/UIUnitTest"));
    game.testers.add("Screens", opens("A screen that comes late", "Screens/UIUnitTest/TestScreen"));
    game.testers.add("Screens", opens("Characters in all typefaces", "Modals/Debug/TestEmoji"));
    game.testers.add("Screens", opens("Physics playground", "Screens/PhysicsPlayground/PhysicsPlaygroundScreen"));
});

}
