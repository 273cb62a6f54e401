/*
 * Plays whole holes by touch and checks what lies between them: language, dark screens, waiting
 * time and what is kept when somebody leaves. Evening hooks look() into the world's update, so
 * darkness is measured and extra taps are sent while the inherited round plays on. begin() has to
 * come before playToTheCup(), for it enters the hole and sets up that hook.
 */
#include <gtest/gtest.h>

#include "TouchedRound.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "ui/localization/GameLocManager.h"

using namespace Game;

namespace {

struct Speaker final : Device {
    explicit Speaker(std::string code) : code(std::move(code)) {}
    std::string language() const override { return code; }
    std::string code;
};

struct EachFrame final : Component {
    // Does nothing at first, so that an update is harmless before a call is given.
    std::function<void()> call = [] {};
    void update() override { call(); }
};

// A player who plays one hole after the other. What they wait for is counted.
struct Evening : TouchedRound {
    explicit Evening(const std::string& language) : TouchedRound(std::make_shared<Speaker>(language)) {
        auto& texts = managers.add<GameLocManager>();
        texts.startRoutine(texts.startupInitializer());
        EXPECT_EQ(texts.currentLanguage(), language);
    }
    bool begin(const HoleToTry& hole) {
        if (!enter(hole)) return false;
        // Hooked in after the hole is entered, so the first loading does not count as dark.
        managers.add<EachFrame>().call = [this] { look(); };
        return true;
    }
    // Neither course nor painted green: black, or a course without a camera.
    bool isDark() {
        // A result or a notification gives the player something to look at, so it counts as lit
        // whatever the fade or the course does.
        if (inState<PracticeResultState>() ||
            UIManager::instance()->getUILayer(LayerType::Notification)->getCurrentView())
            return false;
        return UIManager::instance()->getFadeOpacity() > 0.9f || !GolfCameraManager::instance()->CurrentSequence() ||
               !CourseManager::instance()->CurrentHole;
    }
    void look() {
        // Adds up while it stays dark and starts again from 0 with the first lit frame, so
        // longestDark holds one unbroken stretch and not the sum.
        dark = isDark() ? dark + world.time.delta : 0;
        longestDark = std::max(longestDark, dark);
        // At most one tap in twenty frames.
        if (!taps || world.time.frame % 20) return;
        auto* swing = inState<AimSwingState>();
        // Taps go out when the ball rests during the flight state, or when the swing state has no
        // substate. At other times they might disturb the shot itself.
        const bool isWatching = inState<BallFlightState>() && !mode()->getGolfer()->ball->isBallInMotion();
        if (!isWatching && !(swing && !swing->getCurrentSubState())) return;
        // Pointer 2 keeps these taps apart from the shot, which Finger plays with pointer 1 by
        // default. This runs inside a frame, so both events are queued without stepping another.
        finger.touch(InputKind::PointerDown, {540, 700}, 2);
        finger.touch(InputKind::PointerUp, {540, 700}, 2);
    }
    // Seconds from the first aim to the result.
    double playToTheCup() {
        EXPECT_TRUE(waitForTurn());
        // The clock starts when the first turn has come, so the way onto the hole is left out.
        const double start = world.time.game;
        playHole();
        EXPECT_TRUE(isHoled());
        return world.time.game - start;
    }

    bool taps = false;
    double dark = 0, longestDark = 0;
};

}

TEST(HoleAfterHole, APar3A5AndA4ArePlayedInARowInEachLanguage) {
    for (const char* language : {"en", "de", "ja"}) {
        SCOPED_TRACE(language);
        Evening evening(language);
        ASSERT_TRUE(evening.begin({"heron", 3, 3}));
        // Compared again after the last hole: the same address means that one mode has carried the
        // player through the whole row.
        const auto* mode = evening.mode();
        for (int hole : {3, 4, 5}) {
            SCOPED_TRACE(hole);
            EXPECT_EQ(GolfGameSettings::instance()->currentHoleNumber, hole);
            evening.playToTheCup();
            const auto* result = evening.world.find<PracticeResultStateUI>();
            for (auto* label : result->node().findAllBelow<Label>()) {
                // A text that begins like this looks like a key without a translation, and a brace
                // below like a placeholder that was not filled.
                EXPECT_FALSE(label->text().starts_with("game.")) << label->text();
                EXPECT_EQ(label->text().find('{'), std::string::npos) << label->text();
            }
            const double tapped = evening.world.time.game;
            ASSERT_TRUE(evening.goOn(TouchedRound::To::nextHole));
            EXPECT_LT(evening.world.time.game - tapped, 3 + 4 + 1.5) << "with the film";
        }
        EXPECT_EQ(evening.mode(), mode) << "the mode was left";
        EXPECT_LE(evening.longestDark, 1);
        std::printf("%s: dark for %.2f s at the longest\n", language, evening.longestDark);
    }
}

TEST(HoleAfterHole, WhoTapsOnSavesTime) {
    // Indexed by `taps`: 0 is the patient player, 1 the one who taps on.
    double seconds[2];
    int strokes[2];
    for (bool taps : {false, true}) {
        Evening evening("en");
        evening.taps = taps;
        ASSERT_TRUE(evening.begin(par5));
        seconds[taps] = evening.playToTheCup();
        strokes[taps] = evening.mode()->getShotNumber();
    }
    std::printf("par 5: %.1f s in %d strokes, %.1f s in %d with taps\n", seconds[0], strokes[0], seconds[1],
                strokes[1]);
    // Times can be compared only if both played the same strokes; otherwise the difference could
    // come from the play and not from the taps.
    ASSERT_EQ(strokes[0], strokes[1]);
    EXPECT_GT(seconds[0] - seconds[1], 8);
}

// Strokes are not thrown away unasked, and only a finished hole counts.
TEST(HoleAfterHole, TheWayOutAsksWhenThereIsSomethingToLose) {
    TouchedRound round;
    auto& popups = *UIManager::instance()->getUILayer(LayerType::Popups);
    ASSERT_TRUE(round.enter({"heron", 3, 3}));
    ASSERT_TRUE(round.waitForTurn());
    round.playShot();
    ASSERT_TRUE(round.waitForTurn());
    round.mode()->onBack();
    ASSERT_TRUE(round.runUntil([&] { return popups.getCurrentView(); }, 2));
    EXPECT_TRUE(round.mode());
    EXPECT_EQ(round.world.part<Preferences>().text("lastPlayedHole"), "");
    // Closes the question without an answer, so the same round can go on and be finished.
    popups.unloadAndHideCurrentView();
    round.run(1);
    round.playHole();
    EXPECT_TRUE(round.isHoled());
    EXPECT_EQ(round.world.part<Preferences>().text("lastPlayedHole"), "heron/3");
}
