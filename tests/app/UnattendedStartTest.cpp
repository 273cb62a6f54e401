#include "../Phone.h"
#include "models/User.h"
#include "ui/views/FlowManager.h"

using namespace Game;

// The game's own calendar greets in the first week of January.
TEST(UnattendedStart, ReachesTheFirstHoleAlsoOnADayThatGreets) {
    Phone before;
    before.killAndStart(std::chrono::sys_days(std::chrono::year(2027) / 1 / 3) - before.world.clock().utc());
    Phone newcomer({.with = &before, .player = Phone::Player::IsNew});
    EXPECT_TRUE(newcomer.shows(tutorialGameMode)) << newcomer.whatIsThere();
    EXPECT_FALSE(newcomer.user()->messagingUserStates.empty()) << "nothing has greeted";
}
