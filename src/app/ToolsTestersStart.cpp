#include "app/FeatureStart.h"
#include "debug/memory/DebugMemoryDumper.h"
#include "debug/swing/DebugSwingState.h"
#include "debug/tuner/PhysicsTunerHole.h"
#include "physics/course/Hole.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

Promise<std::string> toldTester(std::string text) { return Promise<std::string>::resolved(std::move(text)); }

// Shortens what has no room on a screen: tabs, and the lines of "=" between the file's chapters.
std::string forScreen(const std::string& report) {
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
    return dumper->dump().then(detached([dumper](const std::string& text) {
        return dumper->writeDumpFile().then(detached(
            [text](const std::string& file) { return "The whole report is in " + file + "\n" + forScreen(text); }));
    }));
}

DebugButtonData opens(const char* text, const char* path) {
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
