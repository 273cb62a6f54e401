/*
 * Checks the Phone itself: two players share a server and a clock while a link is cut, a process
 * is killed or one of them is new. What the game shows is compared with the server's document, so
 * a change that stays on the phone is noticed.
 */
#include "Phone.h"

#include "engine/log/Log.h"
#include "models/User.h"
#include "ui/views/FlowManager.h"

using namespace Game;

// What tests of features rely on.
TEST(PhoneTest, TwoPlayersMeetThroughCutLinksAndKilledProcesses) {
    LogCapture log;
    Phone ada, bob({.with = &ada});
    const std::string id = ada.user()->id;
    EXPECT_NE(bob.user()->id, id);
    ada.tap("settings");
    EXPECT_TRUE(ada.shows(settingsScreen)) << ada.whatIsThere();
    EXPECT_TRUE(bob.shows("MainMenuScreen"));
    EXPECT_FALSE(bob.canTap("userNameInputField")) << "each has a game of their own";

    ada.link->weather().messagesUntilCut = 1;
    ada.write("userNameInputField", "Ada Lee");
    ada.press(Key::Enter);
    bob.rest(5);
    EXPECT_EQ(ada.user()->username, "Ada Lee") << "bob's time is hers, too";
    EXPECT_EQ(ada.onServer().get<User>().username, "Ada Lee");

    // Changed only in the server's document, so the new process has to get the 4,321 from there.
    ada.onServer().change<User>().globalProgress->virtualCoins = 4321;
    ada.killAndStart();
    EXPECT_EQ(ada.user()->id, id);
    EXPECT_TRUE(ada.findsText("4,321"));
    EXPECT_EQ(ada.world.clock().utc(), bob.world.clock().utc());
}

TEST(PhoneTest, WhoIsNewBeginsInTheTutorialBesideOneWhoKnowsTheGame) {
    Phone ada, newcomer({.with = &ada, .player = Phone::Player::IsNew});
    EXPECT_TRUE(newcomer.shows(tutorialGameMode));
    EXPECT_TRUE(ada.shows(mainMenuScreen));
}
