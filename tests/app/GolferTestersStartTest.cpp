/*
 * Drives the "Computer golfer" buttons of the debug menu as a tester would, from playing every
 * test to saving a list and playing it again. choose() runs a button's action and turns its
 * outcome into a string that can be compared.
 */
#include "../debug/Tester.h"
#include "debug/golfer/TestAIPlayerGameModeController.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

struct GolferTester : Phone {
    GolferTester() { beginAsTester(*this); }
    std::string choose(const std::string& button, const std::string& words) {
        for (const auto& entry : world.part<DebugButtons>().all()) {
            // Takes the first entry that fits, so the beginning given must tell the buttons apart:
            // "Play" alone would fit "Play every", "Play a saved" and "Play a hole".
            if (entry.heading != "Computer golfer" || !entry.button.text.starts_with(button)) continue;
            const auto answer = entry.button.action(words);
            runUntil([&] { return !answer.isPending(); });
            return answer.isResolved() ? answer.value() : "refused: " + answer.failure().message();
        }
        return "there is no such button";
    }
};

}

TEST(GolferTestersStart, ATesterSavesAListLetsItPlayAndStopsIt) {
    GolferTester ada;
    EXPECT_EQ(ada.choose("Play every", "").substr(0, 9), "156 tests");
    ASSERT_TRUE(ada.shows(testAIPlayerGameMode)) << ada.whatIsThere();
    ada.tap("Stop");
    ada.tap("Close", 3);
    ASSERT_TRUE(ada.shows(mainMenuScreen)) << ada.whatIsThere();

    EXPECT_EQ(ada.choose("Play a saved", ""), "No list has been saved yet");
    EXPECT_TRUE(ada.choose("Save", "evening.json heron 3").starts_with("12 tests in "));
    // Without words the button names what has been saved instead of playing it.
    EXPECT_TRUE(ada.choose("Play a saved", "").ends_with("evening.json"));
    // A list that does not exist and a path that leads out of the folder are both refused.
    for (const char* wrong : {"none.json", "../../out.json"})
        EXPECT_TRUE(ada.choose("Play a saved", wrong).starts_with("refused: ")) << wrong;
    EXPECT_TRUE(ada.choose("Play a hole", "heron 44").starts_with("refused: There is no hole"));
    EXPECT_EQ(ada.choose("Play a saved", "evening.json"), "12 tests");
    ASSERT_TRUE(ada.shows(testAIPlayerGameMode)) << ada.whatIsThere();
    auto* mode = ada.world.find<TestAIPlayerGameModeController>();
    ASSERT_TRUE(mode);
    EXPECT_TRUE(ada.runUntil([&] { return !mode->report().rows().empty(); }, 120));
    EXPECT_TRUE(ada.textOf("lines").starts_with("RandomStrokePlayTest:"));
}
