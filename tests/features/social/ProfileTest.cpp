/*
 * Profiles are opened here as different players see them, and used to promote, dismiss, invite and
 * change a picture. Two phones share one server, so what one player does in the club can be
 * checked on the server and on the other's screen. What a profile offers is collected as a line of
 * names, which makes the rights of each role comparable as text. Other tests compare the profile
 * with the collection and look at residents' summaries.
 */
#include "../../RandomUser.h"
#include "../clubs/ClubOnPhones.h"
#include "Befriend.h"
#include "engine/device/PlayersFiles.h"
#include "engine/picture/Image.h"
#include "features/social/FriendWindows.h"
#include "features/social/ProfilePicController.h"
#include "features/social/server/Residents.h"
#include "features/social/server/SocialPage.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

void open(Phone& phone, const std::string& userId) {
    // loadWindow works on the world that is in hand, and with two phones this scope decides whose
    // screen opens the profile.
    World::Scope inHand(phone.world);
    loadWindow(userProfileModal, {.userId = userId});
}

// The sections of a profile that the player opens, and what they can do there.
std::string seenOn(Phone& phone, const std::string& userId) {
    open(phone, userId);
    EXPECT_TRUE(phone.shows(userProfileModal)) << phone.whatIsThere();
    phone.rest();
    std::string there;
    // Sections come first and buttons after them, always in this order and each with a space
    // behind it. The expected texts must be put together in the same order.
    for (const char* section : {"tabGroup", "playerPart", "clubPart", "season"})
        if (!phone.textOf(section).empty()) there += std::string(section) + " ";
    for (const char* button : {"changeNameButton", "optionsButton", "guildInviteButton", "guildMemberButton"})
        if (phone.canTap(button)) there += std::string(button) + " ";
    // The profile is closed again, so that the next call starts from the screen where this one
    // did.
    phone.press(Key::Back);
    phone.rest();
    return there;
}

struct Clubmates : testing::Test {
    // Bob's phone is set up with ada's, so that both are on one server and can meet in a club.
    Phone ada, bob{{.with = &ada}};
    const std::string adas = ada.user()->id, bobs = bob.user()->id;
    std::string club;

    // Ada founds the club and is its president, then bob joins as a plain member. The club's id is
    // kept, and roleOf needs it, so this has to run first.
    void meet() {
        foundClub(ada);
        club = ada.user()->guildUserData->activeGuild;
        askClubs(bob, [&](auto& clubs) { return clubs.joinGuild(club); });
    }
    // The role is read from the server and not from a phone. Somebody who is not in the club gives
    // GuildRole(-1), which is how a dismissal is recognised.
    GuildRole roleOf(const std::string& id) {
        Clubs clubs(ada.server);
        const auto* member = clubs.find(club)->member(id);
        return member ? member->role : GuildRole(-1);
    }
    // Ada is the one who asks, so it needs her to have the right to give roles.
    void give(GuildRole role) {
        askClubs(ada, [&](auto& clubs) { return clubs.updateGuildMemberRole(bobs, role); });
    }
};

}

// The table says who sees whom, and what they can do there.
TEST_F(Clubmates, SeeOnAProfileWhatTheyMayDo) {
    std::string resident;  // of a club
    // The first resident with a club is kept: once the name is set, the first condition skips the
    // rest.
    for (auto& each : allResidents(ada.server))
        if (resident.empty() && !Clubs(ada.server).clubOf(each.id).empty()) resident = each.id;
    // A player without a club has two sections, a member three. Buttons are added behind these per
    // case.
    const std::string alone = "playerPart clubPart ", member = "tabGroup clubPart season ";
    EXPECT_EQ(seenOn(ada, adas), alone);
    EXPECT_EQ(seenOn(ada, bobs), alone + "optionsButton ");
    befriend(ada, bobs);
    EXPECT_EQ(seenOn(ada, bobs), alone + "optionsButton ") << "a friend";
    EXPECT_EQ(seenOn(ada, resident), member + "optionsButton ");
    // From here on the same pairs are looked at again with a club, so the rows before this line
    // must stay above it.
    meet();
    EXPECT_EQ(seenOn(ada, adas), member) << "a president and herself";
    EXPECT_EQ(seenOn(ada, bobs), member + "optionsButton guildMemberButton ") << "a president and a member";
    EXPECT_EQ(seenOn(ada, resident), member + "optionsButton guildInviteButton ") << "a president and somebody else";
    EXPECT_EQ(seenOn(bob, adas), member + "optionsButton ") << "a member and their president";
    EXPECT_EQ(seenOn(bob, resident), member + "optionsButton ") << "a member invites nobody";
    // Bob's rows as a member are done before he is promoted. As a captain he gains the button to
    // invite, but still none for his president.
    give(GuildRole::CAPTAIN);
    EXPECT_EQ(seenOn(bob, adas), member + "optionsButton ") << "a captain and their president";
    EXPECT_EQ(seenOn(bob, resident), member + "optionsButton guildInviteButton ") << "a captain and somebody else";

    ada.tap("profile");  // in the bar of the menu
    EXPECT_TRUE(ada.shows(userProfileModal)) << ada.whatIsThere();
    ada.tap("changeNameButton");
    EXPECT_TRUE(ada.shows(settingsScreen)) << ada.whatIsThere();
}

TEST(Profile, HasAsManyBallsAsTheCollection) {
    Phone ada;
    // A ball that was used up stays in the inventory with quantity 0. It is the case in which two
    // ways of counting could differ.
    const auto usedUp = std::make_shared<InventoryBall>(InventoryBall{.ballId = "dewdrop", .quantity = 0});
    ada.onServer().change<User>().inventory->balls["dewdrop"] = usedUp;
    ada.startAnew();
    ada.tap("profile");
    const std::string row = ada.textOf("balls");  // "Golf balls2 of 12"
    // The row may lie below the edge of the screen, so the profile is scrolled until it can be
    // tapped, with a limit in case it never can.
    for (int i = 0; i < 20 && !ada.canTap("balls"); ++i) ada.drag("frame", {0, -300});
    ada.tap("balls", 3);
    std::string collected = ada.textOf("ballStatsText");  // "2/12"
    const auto slash = collected.find('/');
    ASSERT_NE(slash, collected.npos) << ada.whatIsThere();
    // Both texts are brought to one form: "2/12" becomes "2 of 12", which must occur in the row
    // that was read before.
    EXPECT_NE(row.find(collected.replace(slash, 1, " of ")), row.npos) << row;
}

// From the open club, which follows each step.
TEST_F(Clubmates, ArePromotedTakeOverAndSendAway) {
    meet();
    goToClub(ada);
    ada.tapText("guilds", "tab-members");
    // This is the whole way by touches: the member in the list, the button on their profile, the
    // new role and then save.
    auto choose = [](Phone& phone, const std::string& whom, std::string_view file, std::string_view key) {
        phone.tap(whom);
        phone.tap("guildMemberButton");
        phone.tapText(file, key);
        phone.tapText("common", "save");
    };
    choose(ada, bob.user()->username, "guilds", "role-captain");
    EXPECT_EQ(roleOf(bobs), GuildRole::CAPTAIN) << ada.whatIsThere();
    // Back in the club the list must already show the new role, without being opened again.
    ada.press(Key::Back), ada.rest();
    EXPECT_TRUE(ada.shows("guilds", "role-captain")) << ada.whatIsThere();
    // Giving away the presidency needs a further yes. Until then the server still has bob as
    // captain.
    choose(ada, bob.user()->username, "guilds", "role-president");
    EXPECT_EQ(roleOf(bobs), GuildRole::CAPTAIN) << "they are asked first";
    ada.tapText("common", "ok");
    EXPECT_EQ(roleOf(bobs), GuildRole::PRESIDENT) << ada.whatIsThere();
    // Ada is no longer president, so the open profile takes the button from her at once.
    EXPECT_FALSE(ada.canTap("guildMemberButton"));

    // The roles are now reversed: bob, as the new president, can dismiss the one who founded the
    // club.
    open(bob, adas);
    ASSERT_TRUE(bob.shows(userProfileModal));
    bob.tap("guildMemberButton");
    bob.tapText("profile", "kick");
    bob.tapText("common", "save");
    EXPECT_EQ(roleOf(adas), GuildRole(-1)) << bob.whatIsThere();
    EXPECT_FALSE(bob.canTap("guildMemberButton"));
}

TEST(Profile, APhotoIsThePlayersPictureEverywhere) {
    Phone phone;
    const auto photo = phone.shelf.part<DataFolder>().at("photo.png");
    writePng(photo, Image(4000, 3000));
    phone.world.part<PictureGallery>().choose = [photo] { return PictureGallery::Choice::resolved(photo); };
    const std::string before = phone.user()->profilePicURL;
    // A set keeps equal addresses once. Exactly one entry therefore means that no picture on the
    // screen still shows the old one.
    auto pictures = [&] {  // of all that show the player now
        std::set<std::string> shown;
        for (auto* picture : phone.world.findAll<ProfilePicController>())
            shown.insert(picture->getProfilePicWebImage()->imageUrl);
        return shown;
    };
    phone.tap("profile");
    phone.tap("changeNameButton");
    phone.tap("changePicture");
    EXPECT_TRUE(phone.shows(setProfilePicModal)) << phone.whatIsThere();
    phone.tap("upload");
    phone.tapText("common", "continue");
    phone.tapText("common", "done");  // the middle of the photo
    phone.tapText("common", "save");
    const std::string url = phone.user()->profilePicURL;
    EXPECT_NE(url, before) << phone.whatIsThere();
    EXPECT_EQ(pictures(), std::set{url});
    // After a restart nothing is left in the app's memory, so the address must have been stored
    // and be loaded again.
    phone.killAndStart();
    phone.reachMenu();
    EXPECT_EQ(phone.user()->profilePicURL, url);
    EXPECT_EQ(pictures(), std::set{url});

    phone.tap("settings");
    phone.tap("changePicture");
    // Saving without a choice must leave the picture as it is, and not reset it.
    phone.tapText("common", "save");  // nothing was chosen
    EXPECT_EQ(phone.user()->profilePicURL, url);
    phone.tap("changePicture");
    phone.tap("upload");
    // The upload was begun but the default is chosen last, and that is what gets saved.
    phone.tapText("settings", "button.restore-default");
    phone.tapText("common", "save");
    EXPECT_EQ(phone.user()->profilePicURL, "");
}

// Residents have lived, too: what the server tells of one agrees with itself.
TEST(Profile, OfAResidentHasBadgesAndTournaments) {
    Phone phone;
    phone.asServer([](ServerCall& call) {
        int badges = 0, tournaments = 0;
        const auto& all = allResidents(call.server);
        // About 60 residents spread over the whole list are looked at: with 650 of them the step
        // is 10, which makes 65. There must be at least 60, since a step of 0 would never reach
        // the end.
        for (std::size_t i = 0; i < all.size(); i += all.size() / 60) {
            const UserSummary summary = *summaryOf(call, all[i].id);
            EXPECT_GT(summary.globalProgress->virtualCoins, 0);
            EXPECT_EQ(summary.globalProgress->premium, 0);
            badges += int(summary.achievementBadges.size()), tournaments += int(summary.tournamentBadges.size());
            for (auto& badge : summary.tournamentBadges) EXPECT_GT(badge.rank, 0);
            // The set drops repetitions, so equal sizes mean that no badge is listed twice.
            const std::set unique(summary.achievementBadges.begin(), summary.achievementBadges.end());
            EXPECT_EQ(unique.size(), summary.achievementBadges.size());
        }
        // The badges are counted over all who were looked at, so a single resident may well have
        // none.
        EXPECT_GT(badges, 100);
        EXPECT_GT(tournaments, 20);
    });
}

TEST(RandomUse, OfProfiles) {
    // Each random user gets a new phone, so nothing that one of them did affects the next.
    eachRandomUser([](RandomUser& user) {
        Phone phone;
        user.liveIn(phone, "profile");
    });
}
