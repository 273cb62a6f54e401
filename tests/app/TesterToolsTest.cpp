/*
 * Presses the buttons of the testers' menu on a phone and checks what comes of it. A Tester is a
 * Phone that beginAsTester has prepared; a test picks its buttons by heading, presses them, then
 * looks at the answer or at the world. Tests that pick a button by index depend on the order in
 * which all() holds them.
 */
#include "../debug/Tester.h"
#include "core/services/ServiceLocator.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// A player who may use the testers' menu, and presses what it holds.
struct Tester : Phone {
    Tester() { beginAsTester(*this); }
    std::vector<DebugButtonData> under(const std::string& heading) {
        std::vector<DebugButtonData> found;
        for (const auto& entry : world.part<DebugButtons>().all())
            if (entry.heading == heading) found.push_back(entry.button);
        return found;
    }
    // Runs the phone until the button's promise is settled, with 10 as the limit. A rejection
    // comes back as text, "failed: " and its message, so that a comparison in a test prints the
    // reason.
    std::string press(const DebugButtonData& button, const std::string& text = "") {
        World::Scope inHand(world);
        const auto answer = button.action(text);
        EXPECT_TRUE(runUntil([&] { return !answer.isPending(); }, 10)) << button.text;
        return answer.isResolved() ? answer.value() : "failed: " + answer.failure().message();
    }
};

}

TEST(TesterTools, AreThereForTestersAlone) {
    Phone ada;
    EXPECT_TRUE(ada.world.part<DebugButtons>().all().empty());
}

TEST(TesterTools, TheReportSaysWhatFillsTheMemory) {
    Tester ada;
    const auto buttons = ada.under("Memory");
    ASSERT_EQ(buttons.size(), 1u);
    const std::string report = ada.press(buttons[0]);
    for (const char* part : {"debugmemdump-", "MemoryStats for (Debug Memory Dumper)", "---> Component", "---> Font"})
        EXPECT_NE(report.find(part), report.npos) << part << "\n" << report.substr(0, 1500);
}

TEST(TesterTools, EachScreenOpensAndLeavesNothingBehind) {
    Tester ada;
    auto screens = ada.under("Screens");
    for (const auto& button : ada.under("Practice"))
        if (button.text.starts_with("Lead the camera")) screens.push_back(button);
    // Fixes the number, since a loop over an empty list would pass without opening anything.
    ASSERT_EQ(screens.size(), 5u);
    for (const auto& button : screens) {
        EXPECT_EQ(ada.press(button), "It is open.") << button.text;
        ada.rest(1);
        World::Scope inHand(ada.world);
        UILayer* popups = UIManager::instance()->getUILayer(LayerType::Popups);
        auto* screen = dynamic_cast<UIScreen*>(popups->getCurrentView());
        ASSERT_TRUE(screen) << button.text;
        screen->dismiss();
        // Closing takes time, so the layer and the input lock are looked at only afterwards.
        ada.rest(2);
        EXPECT_FALSE(popups->getCurrentView()) << button.text;
        EXPECT_FALSE(ada.world.find<InputLockManager>()->isLocked()) << button.text;
    }
    EXPECT_TRUE(ada.shows("MainMenuScreen")) << ada.whatIsThere();
}

TEST(TesterTools, PretendedFilmsTakeThePlaceOfTheRealOnes) {
    Tester ada;
    const auto films = ada.under("Films");
    ASSERT_GE(films.size(), 2u);
    // The first button needs no text, the second gets the outcome; both are pressed before the ad
    // is asked for.
    ada.press(films[0]);
    ada.press(films[1], "Clicked");
    World::Scope inHand(ada.world);
    const auto film = getService<AdvertisingServiceApi>().showRewardAd("store");
    ada.rest(4);
    ASSERT_TRUE(film.isResolved());
    EXPECT_EQ(film.value().resultCode, AdResult::ResultCode::USER_CLICKED_THROUGH);
}
