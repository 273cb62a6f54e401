/*
 * Hands pin notices to the mastery service and checks by their titles which one is on the screen
 * as time passes. Two handed over at once have to show in turn, a later one without a boost has
 * another title, and a restart with two of them pending must still reach the menu.
 */
#include "Phone.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/mastery/PinNotices.h"

using namespace Game;

TEST(PinNotices, StandOneAfterTheOtherAndLeaveByThemselves) {
    Phone phone;
    auto& service = getService<CourseMasteryServiceApi>();
    // The tier is part of the translated title, so comparing the title tells two notices of the
    // same kind apart.
    auto isShown = [&](CourseMasteryTier tier) {
        return phone.shows(pinPropConclusionNotificationModal) &&
               phone.textOf("titleText") ==
                   translate("pins", "mastery.consume-title",
                             {{"tier", CourseMasteryServiceApi::getLocalizedMasteryPinLevel(tier)}});
    };
    service.displayMasteryPinConsumed({.tier = CourseMasteryTier::BRONZE, .boostedVC = true});
    service.displayMasteryPinConsumed({.tier = CourseMasteryTier::GOLD, .boostedVC = true});
    phone.rest();
    EXPECT_TRUE(isShown(CourseMasteryTier::BRONZE)) << phone.textOf("titleText");
    // Long enough for bronze to leave without a tap, and short enough to find gold still standing.
    phone.rest(3.5);
    EXPECT_TRUE(isShown(CourseMasteryTier::GOLD)) << phone.textOf("titleText");
    phone.rest(5);
    // boostedVC is left out here, and that selects "used-title" instead of "consume-title".
    service.displayMasteryPinConsumed({.tier = CourseMasteryTier::SILVER});
    phone.rest();
    EXPECT_EQ(phone.textOf("titleText"),
              translate("pins", "mastery.used-title",
                        {{"tier", CourseMasteryServiceApi::getLocalizedMasteryPinLevel(CourseMasteryTier::SILVER)}}))
        << "it has raised nothing yet";
    phone.rest(5);
    EXPECT_FALSE(phone.findsText(
        translate("pins", "mastery.consume-title",
                  {{"tier", CourseMasteryServiceApi::getLocalizedMasteryPinLevel(CourseMasteryTier::GOLD)}})));
    // The game may end between two of them.
    service.displayMasteryPinConsumed({.tier = CourseMasteryTier::BRONZE, .boostedVC = true});
    service.displayMasteryPinConsumed({.tier = CourseMasteryTier::GOLD, .boostedVC = true});
    phone.rest();
    // Restarts after a short rest, while bronze has not had its time and gold still waits behind
    // it.
    phone.startAnew();
    phone.reachMenu();
}
