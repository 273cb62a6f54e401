/*
 * Follows a friend who is a star from the list of friends to the reward after a match. The server
 * sends the invitation, the phone takes it by a tap, and the server's document tells whether the
 * gift has come. A second friend who is no star is there to show that the sign is not on
 * everybody.
 */
#include "Befriend.h"
#include "Phone.h"
#include "features/h2h/EndedHole.h"
#include "features/h2h/PhoneInMatch.h"
#include "features/social/ProfilePicController.h"
#include "features/social/friends/FriendNotices.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/SocialPage.h"
#include "models/User.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

// How many pictures on the screen have the sign of a star.
int signsOn(Phone& phone) {
    return int(std::ranges::count_if(phone.world.findAll<ProfilePicController>(), [](auto* picture) {
        // A picture may have no icon, so the pointer is tested before its node. An icon that is
        // hidden or has an empty image does not count.
        return picture->iconImage && picture->iconImage->node().isActive() && !picture->iconImage->image->isEmpty();
    }));
}

}

// A friend who is a star is shown as one. The player cannot challenge them, but is their guest now and then, and takes
// something home.
TEST(StarsByTouches, AStarInvitesForNothing) {
    Phone ada;
    const auto isKnown = [&](const Resident& resident) { return isStar(ada.server, resident); };
    // Taken without a look at the end of the list, so there must be at least one star and one
    // other among the residents.
    const Resident& star = *std::ranges::find_if(allResidents(ada.server), isKnown);
    const Resident& other = *std::ranges::find_if_not(allResidents(ada.server), isKnown);
    befriend(ada, star.id), befriend(ada, other.id);
    ada.tap("friends", 3);
    EXPECT_TRUE(ada.findsText(star.name) && ada.findsText(other.name)) << ada.whatIsThere();
    // Two friends are listed, but only one has the sign.
    EXPECT_EQ(signsOn(ada), 1);
    ada.press(Key::Back);

    // Remembered before the invitation, to show that accepting it takes no stake.
    const auto coins = ada.user()->globalProgress->virtualCoins;
    ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentChallenges{star.id}); });
    ASSERT_TRUE(ada.shows(friendsChallengeModal)) << ada.whatIsThere();
    ada.rest(2);
    EXPECT_EQ(signsOn(ada), 1);
    ada.tap("acceptButton", 0);
    ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty(); }, 10)) << ada.whatIsThere();
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, coins);
    endHole(ada.server, ada.user()->id, -1);
    const auto gifts = [&] {
        const auto& waiting = ada.onServer().get<User>().rewards->rewardsToClaim;
        // Counted by its reason, so other rewards that wait in the list do not matter.
        return std::ranges::count(waiting, GrantReason::vipMatchResult, [](auto& grant) { return grant->reason; });
    };
    EXPECT_TRUE(ada.runUntil([&] { return gifts() == 1; }, 20));
}
