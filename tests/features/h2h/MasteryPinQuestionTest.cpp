#include "features/h2h/MatchStart.h"

#include "../../Phone.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/store/server/Rewards.h"

using namespace Game;
using namespace std::chrono_literals;

// A player who has never had any is left alone.
TEST(MasteryPinQuestion, OffersMoreOnceADayToWhoHasNoneLeft) {
    Phone phone;
    const auto isAsked = [&] {
        World::Scope inHand(phone.world);
        askForMasteryPin("Heron Lake").ifPossible();
        phone.rest();
        const bool isOpen = phone.canTap("useMasteryPinToggle");
        if (isOpen) phone.press(Key::Back);
        return isOpen;
    };
    EXPECT_FALSE(isAsked());
    phone.asServer([](ServerCall& call) {
        RewardedItem gift;
        gift.masteryPins = 1;
        giveReward(call, gift);
    });
    EXPECT_TRUE(isAsked());
    phone.onServer().change<User>().courseMastery->masteryPinCount = 0;
    phone.killAndStart();
    EXPECT_FALSE(isAsked()) << "today they have been asked";
    phone.killAndStart(24h);
    EXPECT_TRUE(isAsked());
    EXPECT_FALSE(isAsked());
}
