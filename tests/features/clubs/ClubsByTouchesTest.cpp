#include "../../RandomUser.h"
#include "../social/Befriend.h"
#include "ClubOnPhones.h"
#include "engine/device/PlayersFiles.h"
#include "engine/picture/Image.h"
#include "features/clubs/chat/ClubChatList.h"
#include "features/clubs/server/ChatPage.h"
#include "features/clubs/server/ClubMembers.h"
#include "features/clubs/server/ResidentClubs.h"
#include "features/clubs/service/ChatCommands.h"
#include "features/h2h/MatchStart.h"
#include "features/progression/Deeds.h"
#include "features/social/server/ResidentFriends.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

// From home to the form of a new club, which then has its name.
void nameNewClub(Phone& phone, const std::string& name) {
    phone.tap("clubs");
    phone.tapText("guilds", "create-club");
    phone.tap("nameField");
    phone.type(name);  // the window is ready for it
    phone.tap("positiveButton");
    phone.tap("positiveButton");  // it is free
}

// From home: finds it by a part of its name, and asks to come in.
void askQuietNine(Phone& phone) {
    phone.tap("clubs");
    phone.tapText("guilds", "join-club");
    phone.tapText("guilds", "custom-search");
    phone.write("searchNameField", "QÜIET");  // whatever the case and the accents
    phone.press(Key::Enter);
    phone.tap("Quiet Nine");
    phone.tap("clubProfileMainBtn");
}
void joinQuietNine(Phone& phone) {
    askQuietNine(phone);
    EXPECT_TRUE(phone.shows("guilds", "congrats-joined")) << phone.whatIsThere();
}

// From home: founds a club, and opens its form.
void openOwnSettings(Phone& phone) {
    foundClub(phone);
    goToClub(phone);
    phone.tap("menuButton");
    phone.tapText("guilds", "menu-settings");
}

std::optional<StoredClub> clubOf(Phone& phone) {
    Clubs clubs(phone.server);
    const auto membership = phone.user()->guildUserData;
    const StoredClub* club = membership ? clubs.find(membership->activeGuild) : nullptr;
    return club ? std::optional(*club) : std::nullopt;
}

}

// One player founds a club with their own picture. The other one finds it by name, asks, is let in, and writes.
TEST(ClubsByTouches, OneFoundsAndTheOtherFindsAClub) {
    Phone ada, bob({.with = &ada});
    giveGems(ada);
    const auto picture = ada.shelf.part<DataFolder>().at("logo.png");
    writePng(picture, Image(300, 200));
    ada.world.part<PictureGallery>().choose = [picture] { return PictureGallery::Choice::resolved(picture); };

    nameNewClub(ada, "Quiet Nine");
    EXPECT_EQ(ada.textOf("nameField"), "Quiet Nine") << ada.whatIsThere();
    ada.tap("descriptionField");
    ada.type("Calm"), ada.press(Key::Enter), ada.type("greens");
    ada.tap("positiveButton");
    EXPECT_EQ(ada.textOf("descriptionField"), "Calm greens") << "one line, as the club keeps it";
    ada.tap("logoButton");
    ada.tapText("guilds", "club-logo-own");
    ada.tap("flagButton");          // what a picture may show
    ada.tapText("common", "done");  // the part of it
    ada.tapText("common", "save");
    ada.tap("createBtn");
    ada.tap("positiveButton");  // somebody will look at the picture
    EXPECT_TRUE(ada.shows("guilds", "congrats-founded")) << ada.whatIsThere();
    ada.tapText("guilds", "get-started");
    ASSERT_TRUE(clubOf(ada)) << ada.whatIsThere();
    EXPECT_EQ(clubOf(ada)->name, "Quiet Nine");
    EXPECT_EQ(ada.textOf("clubName"), "Quiet Nine");

    joinQuietNine(bob);
    bob.tapText("guilds", "get-started");
    bob.tapText("guilds", "tab-chat");
    bob.tap("positiveButton");  // that the request was sent
    bob.write("inputField", "Hello there");
    bob.press(Key::Enter);
    bob.rest();
    ada.tapText("guilds", "tab-chat");
    ada.tap("positiveButton");
    EXPECT_TRUE(ada.findsText("Hello there")) << ada.whatIsThere();
    ada.tapText("guilds", "tab-members");
    EXPECT_TRUE(ada.findsText(bob.user()->username)) << ada.whatIsThere();
}

// The player has looked at her while the club took in nobody who had not been asked.
TEST(ClubsByTouches, OneThatHasOpenedTakesAFriendInAtOnce) {
    Phone ada, bob({.with = &ada});
    foundClub(ada, GuildJoinMode::CLOSED);
    befriend(ada, bob.user()->id);
    bob.tap("friends", 2);
    bob.tap("userProfilePicController", 2);
    EXPECT_TRUE(bob.findsText("Quiet Nine")) << bob.whatIsThere();
    bob.press(Key::Back);
    askClubs(ada, [](auto& clubs) {
        return clubs.modifyGuildSettings(
            {.name = "Quiet Nine", .joinMode = GuildJoinMode::PUBLIC, .minimumJoinDivisionId = 1});
    });
    joinQuietNine(bob);
}

// The key closes a question as its cross does: the tab that was asked about is not lit any more, and asks again.
TEST(ClubsByTouches, TheBackKeyAnswersAQuestion) {
    Phone phone;
    foundClub(phone);
    goToClub(phone);
    for (int time = 0; time < 2; ++time) {
        phone.tapText("guilds", "tab-chat");
        ASSERT_TRUE(phone.shows("guilds", "chat-disclaimer-title")) << time << phone.whatIsThere();
        phone.press(Key::Back);
    }
}

// The server is slow, or says what was written before it answers. The line stands there once all the time, and what is
// refused comes back to be sent again.
TEST(ClubsByTouches, OnesOwnLineStandsInTheChatAtOnce) {
    Phone phone;
    foundClub(phone);
    goToClub(phone);
    phone.tapText("guilds", "tab-chat");
    phone.tap("positiveButton");
    const auto lines = [&](const std::string& text) {
        int count = 0;
        for (auto* line : phone.world.findAll<ClubChatListItem>())
            for (auto* label : line->node().findAllBelow<Label>()) count += label->text() == text;
        return count;
    };
    phone.tap("inputField");
    const auto say = [&](const std::string& text) {
        phone.type(text);
        phone.press(Key::Enter);
        for (int i = 0; i < 200; ++i) {
            phone.frame();
            ASSERT_EQ(lines(text), 1) << text << " in frame " << i;
        }
    };
    const auto command = "SendChatMessageCommand";
    phone.link->weather().isHanging = true;
    say("Good morning");
    phone.link->weather() = {};
    phone.server.faults.heldCommands = {command};
    say("Who plays?");
    phone.server.faults.heldCommands.clear(), phone.server.releaseCommands();
    say("Nobody?");
    EXPECT_EQ(lines("Good morning") + lines("Who plays?"), 2);
    phone.server.faults.refusedCommands[command] = {"no", "NOT_NOW", ""};
    phone.write("inputField", "Then not");
    phone.press(Key::Enter);
    phone.rest();
    EXPECT_EQ(lines("Then not"), 0);
    EXPECT_EQ(phone.textOf("inputField"), "Then not");

    // She has said the same before, and the chat still opens.
    phone.server.faults.refusedCommands.clear();
    phone.killAndStart();
    phone.reachMenu();
    goToClub(phone);
    phone.tap("continueButton");  // what the others have earned
    phone.link->weather().delay = 2s;
    phone.tapText("guilds", "tab-chat");
    phone.write("inputField", "Nobody?");
    phone.press(Key::Enter);
    for (int i = 0; i < 600; ++i, phone.frame())
        ASSERT_EQ(lines("Nobody?"), 1 + lines("Who plays?")) << "in frame " << i;
    EXPECT_EQ(lines("Nobody?"), 2);
}

TEST(ClubsByTouches, ListsThatAreStillLoadingSaySo) {
    Phone phone;
    phone.server.faults.heldCommands = {"GetOpenGuildsCommand", "GetGuildLeaderboardCommand"};
    phone.tap("clubs");
    for (const auto& list : {std::string("leadersButton"), translate("guilds", "join-club")}) {
        phone.tap(list);
        EXPECT_TRUE(phone.shows("common", "retrieving")) << phone.whatIsThere();
        phone.server.releaseCommands();
        phone.rest(3);
        EXPECT_FALSE(phone.shows("common", "retrieving")) << phone.whatIsThere();
        phone.press(Key::Back);
        phone.rest();
    }
}

TEST(ClubsByTouches, TheFormStaysWhenTheServerCantSayWhetherANameIsFree) {
    Phone phone;
    phone.server.faults.refusedCommands["CheckGuildNameCommand"] = {"no", "NOT_NOW", ""};
    phone.tap("clubs");
    phone.tapText("guilds", "create-club");
    phone.tap("nameField");
    phone.write("nameInputField", "Quiet Nine");
    phone.tap("positiveButton");
    EXPECT_TRUE(phone.shows("guilds", "create.name-pop-body-fail")) << phone.whatIsThere();
    EXPECT_TRUE(phone.canTap("positiveButton"));
}

// Somebody whom the player has met on the course asks them into the club, once.
TEST(ClubsByTouches, AResidentAsksAPlayerToComeIn) {
    Phone ada;
    Clubs clubs(ada.server);
    const auto all = clubs.all();
    const auto open = std::ranges::find_if(all, [&](const StoredClub* club) {
        return club->minimumDivisionId <= 1 && int(club->members.size()) < clubs.mostMembers();
    });
    ASSERT_NE(open, all.end());
    const std::string president = (*open)->president()->userId, name = (*open)->name;
    ada.asServer([&](ServerCall& call) { metResident(call, president); });
    for (int visit = 0; visit < 2; ++visit) {
        ada.killAndStart(std::chrono::hours(visit * 24 * 4));
        ada.reachMenu();
        ada.rest(250);
        ASSERT_TRUE(ada.user()->guildUserData);
        EXPECT_EQ(ada.user()->guildUserData->invitations.size(), 1u);
    }
    if (ada.canTap("closeButton")) ada.tap("closeButton");  // the news of the day
    ada.tap("clubs");
    ada.tap("menuButton");
    ada.tapText("guilds", "message-invite-subject");
    ada.tap("positiveButton", 2);
    EXPECT_TRUE(ada.findsText(name)) << ada.whatIsThere();
    ASSERT_TRUE(clubOf(ada));
    EXPECT_EQ(clubOf(ada)->name, name);
}

// One player asks to join. The other one lets them in, makes them captain and sends them away: each sees it at once.
TEST(ClubsByTouches, OneAsksRisesAndIsSentAway) {
    Phone ada, bob({.with = &ada});
    foundClub(ada, GuildJoinMode::PRIVATE);
    askQuietNine(bob);
    goToClub(ada);
    ada.tap("menuButton");
    ada.tapText("guilds", "message-join-request-subject");
    ada.tap("positiveButton", 2);
    EXPECT_FALSE(ada.shows("guilds", "message-join-request-subject")) << "it is done: " << ada.whatIsThere();
    const std::string bobs = bob.user()->id;
    EXPECT_EQ(bob.user()->guildUserData->activeGuild, ada.user()->guildUserData->activeGuild);

    askClubs(ada, [&](auto& clubs) { return clubs.updateGuildMemberRole(bobs, GuildRole::CAPTAIN); });
    if (bob.canTap("flagButton")) bob.tap("flagButton");  // that the request was sent
    bob.tapText("guilds", "get-started");
    bob.tapText("guilds", "tab-members");
    EXPECT_TRUE(bob.shows("guilds", "role-captain")) << bob.whatIsThere();

    askClubs(ada, [&](auto& clubs) { return clubs.kickGuildMember(bobs); });
    EXPECT_TRUE(bob.shows("guilds", "join-club")) << bob.whatIsThere();
    EXPECT_TRUE(bob.findsText("Quiet Nine") && bob.shows("guilds", "message-kicked")) << bob.whatIsThere();
    bob.tap("positiveButton");
    bob.tap("menuButton");
    EXPECT_TRUE(bob.shows("guilds", "message-kicked")) << bob.whatIsThere();
}

// Nobody is sent to look at their connection when the server has said no, and each reads what concerns them.
TEST(ClubsByTouches, WhoIsRefusedReadsWhy) {
    Phone ada, bob({.with = &ada});
    foundClub(ada, GuildJoinMode::PRIVATE);
    askQuietNine(bob);
    const GuildSettings forPros{.name = "Quiet Nine", .joinMode = GuildJoinMode::PRIVATE, .minimumJoinDivisionId = 9};
    askClubs(ada, [&](auto& clubs) { return clubs.modifyGuildSettings(forPros); });
    goToClub(ada);
    ada.tap("menuButton");
    ada.tapText("guilds", "message-join-request-subject");
    ada.tap("positiveButton", 2);
    EXPECT_TRUE(ada.shows("guilds", "message-invite-unable-level")) << ada.whatIsThere();

    Phone eve({.with = &ada});
    GuildSettings forAll = forPros;
    forAll.minimumJoinDivisionId = 1;
    askClubs(ada, [&](auto& clubs) { return clubs.modifyGuildSettings(forAll); });
    eve.asServer([](ServerCall& call) {
        Clubs all(call.server);
        ClubMembers members(call.server, all);
        for (std::size_t i = 0; i < ClubMembers::mostApplications; ++i)
            members.apply(residentClubs(call.server)[i].id, call.player.id, call.server.now());
    });
    askQuietNine(eve);
    EXPECT_TRUE(eve.shows("common", "we-sorry.refused")) << eve.whatIsThere();
}

// Their profile is open, and the news has yet to come.
TEST(ClubsByTouches, WhoSendsAwayAMemberThatHasJustLeftReadsSo) {
    Phone ada, bob({.with = &ada});
    foundClub(ada);
    const std::string club = clubOf(ada)->id;
    askClubs(bob, [&](auto& clubs) { return clubs.joinGuild(club); });
    goToClub(ada);
    ada.tapText("guilds", "tab-members");
    ada.tap(bob.user()->username, 2);
    ada.tap("guildMemberButton");
    ada.tapText("profile", "kick");
    ada.link->weather().delay = 3s;
    askClubs(bob, [&](auto& clubs) { return clubs.leaveGuild(club); });
    ada.tapText("common", "save");
    ada.rest(8);
    EXPECT_TRUE(ada.shows("common", "we-sorry.refused")) << ada.whatIsThere();
}

// The own club doesn't stand in the way of its name.
TEST(ClubsByTouches, APresidentChangesTheCapitalsOfTheName) {
    Phone ada;
    openOwnSettings(ada);
    ada.tap("nameField");
    ada.type("Quiet NINE");  // in place of the old name
    ada.press(Key::Enter);
    ada.tap("positiveButton");  // it is free
    ada.tap("saveBtn");
    ada.tap("positiveButton", 2);
    EXPECT_TRUE(ada.shows("guilds", "save-positive-body")) << ada.whatIsThere();
    EXPECT_EQ(clubOf(ada)->name, "Quiet NINE");
}

// A new club stands last of a hundred: the board opens there.
TEST(ClubsByTouches, TheBoardOpensAtHerClub) {
    Phone ada;
    foundClub(ada);
    goToClub(ada);
    ada.tap("leadersButton");
    EXPECT_TRUE(ada.canTap("Quiet Nine")) << ada.whatIsThere();
    ada.tap("Quiet Nine", 2);
    EXPECT_TRUE(ada.shows("guilds", "club-profile")) << "a tap leads to the club: " << ada.whatIsThere();
}

// Matches far below the highest tour bring a club nothing. A tour that is open counts for that once it has been played.
TEST(ClubsByTouches, AMatchBringsTheClubWhatItsTourPromises) {
    Phone ada;
    foundClub(ada);
    for (const bool hasPlayedThere : {false, true}) {
        const auto before = clubOf(ada)->scores;
        ada.asServer([&](ServerCall& call) {
            auto& standing = call.player.change<User>().h2hUserData;
            const auto& last = *gameDataOf(call.server).h2hConfig.at(5);
            standing->getTourEntry(hasPlayedThere ? 5 : 1).maxTrophies = last.trophiesRequiredToUnlock + 1;
            call.sideband().h2hUserData = standing;
            call.server.tell(call,
                             MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won});
        });
        World::Scope inHand(ada.world);
        const auto promised = clubPointsOfTour(1);
        ada.rest(2);
        EXPECT_EQ(promised.value().has_value(), !hasPlayedThere);
        EXPECT_EQ(clubOf(ada)->scores != before, !hasPlayedThere);
    }
}

// A president changes the settings, begins to choose a place, and gives that up by opening the menu. The changes are
// still there.
TEST(ClubsByTouches, SettingsOutliveAChoiceThatIsGivenUp) {
    Phone ada;
    openOwnSettings(ada);
    ada.tap("descriptionField");
    ada.write("descriptionInputField", "Before breakfast");
    ada.tap("positiveButton");
    ada.tap("locationButton");
    ada.tap("menuButton");
    EXPECT_EQ(ada.textOf("descriptionField"), "Before breakfast") << ada.whatIsThere();
    EXPECT_TRUE(ada.canTap("saveBtn"));
}

// Before the first chat there is a question, and so there is before a club's sign takes the place of one that is being
// looked at. Whatever a player answers who is sent away meanwhile, they read why and can look for another club.
TEST(ClubsByTouches, WhoIsSentAwayAnswersNothingMore) {
    Phone ada, bob({.with = &ada});
    foundClub(ada);
    const std::string club = clubOf(ada)->id;
    for (const std::string answer : {"decline", "accept", "", "ok", "cancel"}) {
        const bool isAboutSign = answer == "ok" || answer == "cancel";
        bob.asServer([&](ServerCall& call) {
            Clubs all(call.server);
            all.change(club).kickedMembers.clear();
            all.change(club).pendingLogo = "custom/logo";
            ClubMembers members(call.server, all);
            members.enter(club, call.player.id, ClubMembers::Way::Joined, call.server.now());
            if (isAboutSign) all.change(club).member(call.player.id)->role = GuildRole::PRESIDENT;
        });
        goToClub(bob);
        if (isAboutSign) {
            bob.tap("menuButton");
            bob.tapText("guilds", "menu-settings");
            bob.tap("logoButton");
            bob.tapText("common", "save");
            EXPECT_TRUE(bob.shows("guilds", "override-pending-logo-body")) << bob.whatIsThere();
        } else {
            bob.tapText("guilds", "tab-chat");
        }
        ada.asServer([&](ServerCall& call) {
            Clubs all(call.server);
            ClubMembers(call.server, all).leave(club, bob.user()->id, call.server.now(), ada.user()->id);
        });
        answer.empty() ? bob.press(Key::Back) : bob.tapText("common", answer);
        bob.rest(2);
        EXPECT_TRUE(bob.shows("guilds", "message-kicked")) << answer << bob.whatIsThere();
        bob.tap("positiveButton");
        EXPECT_TRUE(bob.shows("guilds", "join-club")) << answer << bob.whatIsThere();
        bob.tap("home", 2);
    }
}

// While a player founds a club, another one lets them in. They are told of that one, and have not paid.
TEST(ClubsByTouches, WhoIsLetInWhileFoundingIsInThatClub) {
    Phone ada, bob({.with = &ada});
    giveGems(ada);
    foundClub(bob, GuildJoinMode::PRIVATE);
    const std::string club = bob.user()->guildUserData->activeGuild;
    askClubs(ada, [&](auto& clubs) { return clubs.submitGuildApplication(club); });
    const auto gems = ada.user()->globalProgress->premium;
    nameNewClub(ada, "Loud Ten");
    ada.link->weather().delay = 1s;
    ada.tap("createBtn", 0.1);
    askClubs(bob, [&](auto& clubs) { return clubs.resolveGuildApplication(ada.user()->id, true); });
    ada.rest(4);
    EXPECT_EQ(ada.user()->guildUserData->activeGuild, club);
    EXPECT_EQ(ada.textOf("graClubName"), "Quiet Nine") << ada.whatIsThere();
    EXPECT_TRUE(ada.shows("guilds", "congrats-joined")) << ada.whatIsThere();
    EXPECT_EQ(ada.user()->globalProgress->premium, gems);
}

// An evening of looking into the club: neither lock nor listener outlives a visit, here or on the server.
TEST(ClubsByTouches, NothingIsLeftOfAVisit) {
    Phone ada;
    foundClub(ada);
    Object listener;
    int heard = 0;
    {
        World::Scope inHand(ada.world);
        getService<ConnectionServiceApi>().serverProxy()->topic<ChatTopic>().subscribe<ChatChannelUpdatedMessage>(
            &listener, [&](const ChatChannelUpdatedMessage&) { ++heard; });
    }
    auto hears = [&] {  // what is said in the club now
        const int before = heard;
        ada.asServer([&](ServerCall& call) { sayInChat(call.server, clubOf(ada)->channel(), ChatMessage("Hello")); });
        return heard > before;
    };
    auto visit = [&] {
        goToClub(ada);
        ada.tapText("guilds", "tab-chat");
        if (ada.canTap("positiveButton")) ada.tap("positiveButton");  // the terms
        EXPECT_TRUE(hears()) << ada.whatIsThere();
        for (const char* tab : {"tab-members", "tab-seasons", "tab-chat"}) ada.tapText("guilds", tab);
        ada.tap("menuButton");
        for (int back = 0; back < 5 && !ada.canTap("playButton"); ++back) ada.press(Key::Back), ada.rest();
        ASSERT_TRUE(ada.canTap("playButton")) << ada.whatIsThere();
        ada.rest(3);
        EXPECT_FALSE(hears()) << "they are at home";
        World::Scope inHand(ada.world);
        EXPECT_FALSE(InputLockManager::instance()->isLocked());
    };
    for (int i = 0; i < 2; ++i) visit();  // what is kept on purpose
    const std::size_t listening = ada.world.findAll<Component>(true).size();
    for (int i = 0; i < 10 && !HasFailure(); ++i) visit();
    EXPECT_EQ(ada.world.findAll<Component>(true).size(), listening);
}

// What a match brings the club stands on each tour once the server has told it. That moves no flag out of sight.
TEST(ClubsByTouches, MembersSeeTheWayToTheirNextMatch) {
    Phone ada;
    foundClub(ada);
    ada.asServer([](ServerCall& call) {
        User& user = call.player.change<User>();
        user.h2hUserData->getTourEntry(2).trophies = user.h2hUserData->getTourEntry(2).maxTrophies = 100;
        user.globalProgress->virtualCoins = 10'000;
    });
    ada.killAndStart();
    ada.play("headToHeadButton", 3);
    EXPECT_FALSE(ada.textOf("clubPointsLabel").empty());
    EXPECT_TRUE(ada.canTap("playFlag")) << ada.whatIsThere();
}

// Somebody touches whatever the clubs have, with a poor link. Now and then the server alone has put them into a club.
TEST(RandomUse, OfClubs) {
    eachRandomUser([](RandomUser& user) {
        Phone phone;
        giveGems(phone);
        user.liveIn(phone, "clubs");
    });
}
