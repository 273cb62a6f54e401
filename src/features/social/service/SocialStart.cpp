/*
 * Adds the social feature to the game: its services and managers, the steps around the menu, the
 * friends tab and link, and the notices. Before the menu, a new player's name is sent and the
 * reward of a social network is handled. Behind it, the friend notices start and the player hears
 * about a name that was not taken. The functions for the name share the FirstName part, and the
 * later one judges by the username what became of the earlier attempt.
 */
#include "account/UserNameController.h"
#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "features/social/friends/FriendNotices.h"
#include "features/social/service/FlaggedContentService.h"
#include "features/social/service/FriendService.h"
#include "features/social/service/GiftService.h"
#include "features/social/service/SocialRewards.h"
#include "features/social/service/SocialUserService.h"
#include "ui/views/FlowManager.h"

namespace Game {

static Promise<> openFriends() {
    // A player who does not pass gets a resolved promise, so the tab's open ends normally without
    // loading the screen.
    if (!passesSchool(QSchoolUnlock::Friends)) return Promise<>::resolved();
    return FlowManager::instance()->loadFrontEndScreen(friendsScreen);
}

// A name that the server refuses, such as one of two letters, leaves the player with the made-up one.
static Promise<> nameNewPlayer() {
    const std::string& name = World::current().part<FirstName>().name;
    // Players who are not new keep the name they have, and an empty one is not worth sending.
    if (name.empty() || !player().isNewUser) return Promise<>::resolved();
    return getService<SocialUserServiceApi>().updateUserName(name).then([] {});
}
// Then the player reads why, as soon as there is something to read it on.
static void tellWhyNotNamed() {
    const std::string& name = World::current().part<FirstName>().name;
    // A username that still differs from the wanted name shows that it was not taken. If both are
    // the same, there is nothing to tell.
    if (!name.empty() && player().isNewUser && player().username != name)
        UserNameController::confirmAndSaveName(name, {}, {});
}

// An object at namespace scope, so the feature hands its setup to Feature without being called by
// name from elsewhere.
const Feature socialFeature("social", [](FeatureStart& game) {
    game.addManager<UserInfoManager>();
    game.addService<FlaggedContentServiceApi, FlaggedContentService>();
    game.addService<FriendServiceApi, FriendService>();
    game.addService<GiftServiceApi, GiftService>();
    game.addService<ReferralServiceApi, ReferralService>();
    game.addService<SocialUserServiceApi, SocialUserService>();
    game.addManager<FriendNotices>();
    game.steps.beforeTheMenu.push_back({"the name of a new player", nameNewPlayer});
    game.steps.beforeTheMenu.push_back({"the reward of a social network", processSocialRewards});
    game.steps.behindTheMenu.push_back([] { FriendNotices::instance()->startup(); });
    // Belongs behind the menu, because nameNewPlayer must have had its try before the names are
    // compared.
    game.steps.behindTheMenu.push_back(tellWhyNotNamed);
    // The link is given the same unlock that openFriends checks for the tab, so change both
    // together.
    game.links.addScreen("friends", friendsScreen, QSchoolUnlock::Friends);
    game.menu.tabs.push_back({.place = MenuEntries::TabPlace::Friends,
                              .icon = "icons/friends",
                              .text = "menu.friends",
                              .screen = friendsScreen,
                              .menu = "FRIENDS",
                              .badge = "SocialBadgeController",
                              .open = openFriends});
    game.menu.arrivals.push_back(
        {.moment = MenuEntries::Moment::Challenges, .name = "invitations to friendly matches", .run = [](UIView&) {
             // Nothing here has to be waited for, so the arrival is reported as done right away.
             bringBackChallenges();
             return Promise<>::resolved();
         }});
    // The callbacks ask for the instance when they run, so they hold no pointer to the manager.
    game.menu.notices.push_back({.name = "invitations to friendly matches",
                                 .rank = 1,
                                 .isWaiting = [] { return FriendNotices::instance()->hasChallenge(); },
                                 .suits = [] { return FriendNotices::instance()->suitsChallenge(); },
                                 .showNext = [] { return FriendNotices::instance()->showChallenge(); }});
    // Unlike an invitation, this notice is marked as lost at a wrong moment, and so it also brings
    // loseNext.
    game.menu.notices.push_back({.name = "friends who come online",
                                 .rank = 2,
                                 .wrongMoment = MenuEntries::Notice::WrongMoment::IsLost,
                                 .isWaiting = [] { return FriendNotices::instance()->hasLogin(); },
                                 .suits = [] { return FriendNotices::instance()->suitsLogin(); },
                                 .showNext = [] { return FriendNotices::instance()->showLogin(); },
                                 .loseNext = [] { FriendNotices::instance()->loseLogin(); }});
});
}
