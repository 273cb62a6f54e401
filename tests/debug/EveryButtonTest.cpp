/*
 * Presses the buttons of the testers' menu by touch, in a practice round, a head-to-head match, a
 * tournament round and at last from the main menu. `pressed` is shared by these places, so a
 * button is pressed in the first place that offers it and skipped later. A press writes fitting
 * words, opens the heading, taps the row and looks at its answer. Between places `goHome` finds
 * the way back to the main menu. The end checks that no listed button was left out and that
 * nothing was logged as an error.
 */
#include "../features/tournaments/round/RoundByTouches.h"
#include "Tester.h"
#include "debug/DebugHudScreen.h"
#include "engine/interface/Group.h"
#include "engine/interface/ScrollView.h"
#include "engine/log/Log.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/InputLockManager.h"

using namespace Game;

namespace {

// Goes through the testers' menu in one place after the other, and presses what no place before had.
struct EveryButton : testing::Test {
    Phone phone;
    Finger finger{phone.world, [this] { phone.frame(); }};
    std::set<std::string> pressed;

    // The heading is part of the name, so equal texts under two headings count as two buttons.
    static std::string nameOf(const DebugButtons::Entry& entry) { return entry.heading + ": " + entry.button.text; }

    // What a tester writes into the field: the example that the button gives, or something that there is.
    std::string wordsFor(const DebugButtons::Entry& entry) {
        const std::string& text = entry.button.text;
        const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
        // All pairs are built for whichever button is asked about, so the cached game data must be
        // there and none of these four tables may be empty.
        const std::pair<const char*, std::string> others[] = {
            {"Cards of a club", (*gameData->clubProgressionConfig.begin()).first + " 10"},
            {"Balls", (*gameData->ballProgressionConfig.begin()).first + " 10"},
            {"Pins", (*gameData->pinProgressionConfig.begin()).first + " 10"},
            {"Complete a challenge", (*gameData->challenges.begin()).first + " -2"},
            {"Copy those", "somebody"},
            {"Play a hole", "heron 4"},
            {"Save a list", "walk.json heron 4"},
            {"How pretended ones end", "seen"},
            {"Hide or show", "w"},
            {"Picture without", "r"}};
        for (auto& [start, words] : others)
            if (text.starts_with(start)) return words;
        const std::string before = "such as ";
        const std::size_t example = text.find(before);
        if (example == text.npos) return {};
        // A text ending in "such as 3, or none" gives "3". Without a comma or parenthesis the
        // count is larger than what is left, and substr takes everything up to the end.
        const std::size_t begin = example + before.size();
        return text.substr(begin, text.find_first_of(",(", begin) - begin);
    }

    // Compares the title alone, without the heading, and gives null when no such row is there.
    DebugRow* rowOf(const DebugButtons::Entry& entry) {
        for (auto* row : phone.world.findAll<DebugRow>())
            if (row->title->text() == entry.button.text) return row;
        return nullptr;
    }
    void press(const DebugButtons::Entry& entry) {
        SCOPED_TRACE(nameOf(entry));
        // Noted before the press, so a button that fails is not tried again in the next place.
        pressed.insert(nameOf(entry));
        if (!phone.canTap("textForButtons")) phone.tap("testersButton");
        ASSERT_TRUE(phone.canTap("textForButtons")) << phone.whatIsThere();
        phone.write("textForButtons", wordsFor(entry));
        auto* list = phone.world.find<DebugHudScreen>()->node().findBelow<ScrollView>();
        // Each press starts from the same scroll position, wherever the one before left the list.
        list->setNormalizedPosition({0, 1});
        phone.tap(entry.heading, 0.2);
        DebugRow* row = rowOf(entry);
        ASSERT_TRUE(row) << phone.whatIsThere();
        list->bringIntoView(Element::on(row->node()), Seconds(0));
        phone.rest(0.1);
        phone.tap(entry.button.text, 4);
        // Looked up anew, because the pointer from before the tap may no longer be valid. The
        // message below reads `row` only if the check fails, which takes a row.
        row = rowOf(entry);  // gone when the button has led elsewhere
        EXPECT_TRUE(!row || (!row->answer->text().empty() && row->answer->color() != Palette::hazard))
            << wordsFor(entry) << ": " << row->answer->text();
        EXPECT_TRUE(phone.runUntil([] { return !InputLockManager::instance()->isLocked(); }, 10));
    }
    // All that stand there now, and that `isWanted`.
    void pressAll(
        const std::function<bool(const DebugButtons::Entry&)>& isWanted,
        const std::function<void()>& comeBack = [] {}) {
        // Goes over a copy, as a press may lead elsewhere and change the list during the loop.
        for (const auto& entry : std::vector(phone.world.part<DebugButtons>().all())) {
            // An entry without a condition of its own counts as available; only one that has a
            // condition is asked.
            if (pressed.contains(nameOf(entry)) || !isWanted(entry) || (entry.isWanted && !entry.isWanted())) continue;
            press(entry);
            comeBack();
        }
    }
    // By the arrows of what has opened, through bags and out of rounds.
    void goHome() {
        // Forty turns at most, so a screen without a way out ends in the failure below and not in
        // an endless loop.
        for (int i = 0; i < 40 && !phone.canTap("playButton"); ++i) {
            // The order is a ranking: the first that can be tapped is taken, and the testers' menu
            // only when no other way is open.
            const char* const ways[] = {"backButton", "next", "goOn", "closeButton", "PrimaryButton", "testersButton"};
            const auto way = std::ranges::find_if(ways, [&](auto* each) { return phone.canTap(each); });
            if (way == std::end(ways)) {
                phone.rest(2);
            } else {
                phone.tap(*way);
                // The menu has just been opened, so its own button leads home. The prefix is
                // needed because the member `press` hides the free function.
                if (way == std::end(ways) - 1) Game::press(phone, "Places", "Home");
            }
        }
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere();
    }
};

}

TEST_F(EveryButton, AnswersAndTheGameGoesOn) {
    LogCapture log;
    beginAsTester(phone);
    // Entries with a condition, and the practice ones, are tried during rounds; the rest wait for
    // the main menu.
    auto isOfRounds = [](const DebugButtons::Entry& entry) { return entry.isWanted || entry.heading == "Practice"; };

    phone.play("practiceButton");
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim(); }, 60)) << phone.whatIsThere();
    pressAll(isOfRounds);
    goHome();

    phone.play("headToHeadButton");
    phone.tap("playFlag", 0);
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim(); }, 60)) << phone.whatIsThere();
    pressAll(isOfRounds);
    const auto parts = phone.world.findAll<CanvasGroup>();
    // The button that starts with "Hide or show" was given "w", which must have made this part
    // transparent.
    const auto wind = std::ranges::find(parts, "windPart", [](auto* part) { return part->node().name(); });
    EXPECT_TRUE(wind != parts.end() && (*wind)->alpha() == 0) << "it was to be hidden";
    goHome();

    RoundByTouches round(phone);
    ASSERT_TRUE(round.enter() && round.waitForTurn()) << phone.whatIsThere();
    pressAll(isOfRounds);
    goHome();

    // Left out of the first pass, so it is pressed after all others; then `reachMenu` finds the
    // way, not `goHome`.
    const std::string last = "Begin as a new player";
    pressAll([&](auto& entry) { return entry.button.text != last; }, [&] { goHome(); });
    pressAll([](auto&) { return true; });
    phone.reachMenu();
    for (const auto& entry : phone.world.part<DebugButtons>().all())
        EXPECT_TRUE(pressed.contains(nameOf(entry))) << nameOf(entry);
    for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line;
}
