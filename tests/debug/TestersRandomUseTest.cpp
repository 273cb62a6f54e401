/*
 * Lets random users touch about in the testers' menu for fifty steps, then checks that the menu
 * still opens, leads home and has caused no errors.
 */
#include "../RandomUser.h"
#include "Tester.h"
#include "debug/DebugHudScreen.h"
#include "ui/views/FlowManager.h"

using namespace Game;

// Presses whatever the testers' menu has, with whatever stands in its field.
TEST(RandomUse, OfTheTestersMenu) {
    eachRandomUser([](RandomUser& user) {
        Phone phone;
        beginAsTester(phone);
        for (int step = 0; step < 50; ++step) {
            // Skipped when the draw is 0, so some steps touch what lies outside the menu.
            if (phone.canTap("testersButton") && user.random.between(0, 2)) phone.tap("testersButton");
            if (phone.canTap("textForButtons") && user.random.between(0, 6) == 0) phone.type(" 3");
            user.touchSomething(phone);
        }
        phone.rest(3);
        // The last step may have left the menu open or closed.
        if (!phone.canTap("textForButtons")) phone.tap("testersButton");
        ASSERT_TRUE(phone.shows(debugHudScreen)) << phone.whatIsThere() << " after " << user.story;
        press(phone, "Places", "Home");
        EXPECT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere() << " after " << user.story;
        user.expectNoErrors();
    });
}
