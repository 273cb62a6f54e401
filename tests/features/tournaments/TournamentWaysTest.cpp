#include "../../Phone.h"
#include "../../play/Finger.h"
#include "assets/BlueprintPaths.h"
#include "modes/tournament/TournamentGameModeController.h"
#include "play/modes/GameModeManager.h"

using namespace Game;

namespace {

struct TournamentWays : testing::Test {
    Phone phone;
    Finger finger{phone.world, [this] { phone.frame(); }};

    static TournamentGameModeController* round() {
        return dynamic_cast<TournamentGameModeController*>(GameModeManager::getCurrentGameMode());
    }
    void openHub() {
        phone.reachMenu();
        phone.play("TournamentWidget");
        ASSERT_TRUE(phone.shows(BlueprintPaths::TournamentHubScreen)) << phone.whatIsThere();
    }
    void openTournament(const char* name = "The Heron Nine") {
        phone.tap(name);
        ASSERT_TRUE(phone.shows(BlueprintPaths::TournamentInfoScreen)) << phone.whatIsThere();
    }
    bool standsOnTheCourse() {
        return phone.runUntil([&] { return round() && (finger.canAim() || finger.canPutt()); }, 60);
    }
};

}

TEST_F(TournamentWays, FromHomeToTheTeeAndBack) {
    openHub();
    openTournament();
    if (HasFatalFailure()) return;
    phone.tap("continueButton");
    ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
    finger.shoot();
    for (int i = 0; i < 600 && !finger.canSwing(); ++i) phone.frame();
    finger.swing();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim() || finger.canPutt(); }, 90)) << phone.whatIsThere();

    // The pause menu leads to the table and back, and home by way of the tournament, where the round waits.
    phone.press(Key::Back);
    ASSERT_TRUE(phone.shows(BlueprintPaths::PauseModal)) << phone.whatIsThere();
    phone.tap("viewStandingsButton");
    ASSERT_TRUE(phone.shows(BlueprintPaths::StandingsScorecardModal)) << phone.whatIsThere();
    EXPECT_TRUE(phone.canTap("TournamentStandingsRow"));
    phone.tap("backButton");
    phone.press(Key::Back);
    phone.tap("saveExitButton", 4);
    ASSERT_TRUE(phone.shows(BlueprintPaths::TournamentInfoScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.findsText("Continue round")) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(BlueprintPaths::TournamentHubScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(BlueprintPaths::MainMenuScreen)) << phone.whatIsThere();
}
