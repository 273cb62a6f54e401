#include "../../Phone.h"
#include "../../play/Finger.h"
#include "assets/BlueprintPaths.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "models/User.h"
#include "play/modes/GameModeManager.h"

using namespace Game;

namespace {

H2HSimultaneousGameModeController* match() {
    return dynamic_cast<H2HSimultaneousGameModeController*>(GameModeManager::getCurrentGameMode());
}

// Somebody who has just found an opponent.
struct Evening {
    explicit Evening(Phone& phone) : phone(phone) {
        phone.reachMenu();
        phone.play("headToHeadButton");
        EXPECT_TRUE(phone.shows(BlueprintPaths::TourSelectionScreen));
        phone.tap("playFlag", 0);
    }
    // Plays on until the match is over; false when it does not go on.
    bool play(double atMost = 600) {
        using State = H2HSimultaneousGameModeController::ModeState;
        for (double end = phone.world.time.game + atMost; phone.world.time.game < end; phone.frame()) {
            if (!match()) continue;
            if (match()->modeState() == State::MATCH_RESULTS) return true;
            if (finger.canPutt()) finger.putt();
            else if (finger.canAim()) finger.shoot();
            else if (finger.canSwing()) finger.swing();
        }
        return false;
    }
    Phone& phone;
    Finger finger{phone.world, [this] { phone.frame(); }};
};

}

// Alone on a fresh server somebody is found, and within seconds he stands on the tee.
TEST(MatchByTouches, FromATourToTheFirstAim) {
    Phone phone;
    Evening evening(phone);
    const double tapped = phone.world.time.game;
    ASSERT_TRUE(phone.runUntil([] { return match() && match()->isInAimState(); }, 40)) << phone.whatIsThere();
    EXPECT_LT(phone.world.time.game - tapped, 20);
}

// The result says who has won, and the purse is there. He takes his revenge, gives that one up, and is back among the tours.
TEST(MatchByTouches, OneAfterTheOtherUpToTheTours) {
    Phone phone;
    Evening evening(phone);
    ASSERT_TRUE(evening.play()) << (match() ? match()->getDebuggingInfo() : "no match");
    ASSERT_TRUE(phone.shows(BlueprintPaths::MatchResultsScreen)) << phone.whatIsThere();
    phone.rest(2);
    EXPECT_EQ(phone.user()->globalProgress->virtualCoins, phone.onServer().get<User>().globalProgress->virtualCoins);
    const std::string first = match()->getDebuggingInfo();
    phone.tap("nextButton", 0);
    const bool isOn = phone.runUntil([&] { return match() && match()->isInAimState(); }, 60);
    ASSERT_TRUE(isOn) << phone.whatIsThere();
    phone.tap("settingsButton");
    phone.tap("plainButton");
    ASSERT_TRUE(phone.shows(BlueprintPaths::MatchResultsScreen)) << match()->getDebuggingInfo();
    phone.rest(2);
    phone.tap("quietButton");
    EXPECT_TRUE(phone.shows(BlueprintPaths::TourSelectionScreen)) << phone.whatIsThere();
}
