#include "../../RandomUser.h"
#include "core/services/ServiceLocator.h"
#include "engine/device/PictureGallery.h"
#include "engine/picture/Image.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/server/ChatPage.h"
#include "features/clubs/server/ClubMembers.h"
#include "features/clubs/server/Clubs.h"
#include "features/clubs/service/ChatCommands.h"
#include "features/h2h/search/ClubPointsOfTour.h"
#include "features/progression/Deeds.h"
#include "features/social/server/ResidentFriends.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"
#include "server/GameDataPage.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

void giveGems(Phone& phone) {
    phone.asServer([](ServerCall& call) {
        Reward gems;
        gems.things.premium = 100;
        giveReward(call, gems);
    });
}

void foundClub(Phone& phone, GuildSettings settings) {
    giveGems(phone);
    settings.minimumJoinDivisionId = 1;
    World::Scope inHand(phone.world);
    getService<GuildServiceApi>().createGuild(settings).then([](const std::string&) {}).ifPossible();
    phone.rest(2);
}

// From home to the form of a new club, which then has its name.
void nameNewClub(Phone& phone, const std::string& name) {
    phone.tap("clubs");
    phone.tapText("guilds", "create-club");
    phone.tap("nameField");
    phone.write("nameInputField", name);
    phone.tap("positiveButton");
    phone.tap("positiveButton");  // it is free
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
    const auto picture = std::filesystem::temp_directory_path() / "golf-club-picture.png";
    writePng(picture, Image(300, 200));
    ada.world.part<PictureGallery>().choose = [picture] { return PictureGallery::Choice::resolved(picture); };

    nameNewClub(ada, "Quiet Nine");
    EXPECT_EQ(ada.textOf("nameField"), "Quiet Nine") << ada.whatIsThere();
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

    bob.tap("clubs");
    bob.tapText("guilds", "join-club");
    bob.tapText("guilds", "custom-search");
    bob.write("searchNameField", "quiet");
    bob.tapText("guilds", "custom-search");
    bob.tap("Quiet Nine");
    bob.tap("clubProfileMainBtn");
    EXPECT_TRUE(bob.shows("guilds", "congrats-joined")) << bob.whatIsThere();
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

// Somebody whom the player has met on the course asks them into the club, once.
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
    giveGems(ada);
    auto asAda = [&](auto does) {
        World::Scope inHand(ada.world);
        does(getService<GuildServiceApi>()).ifPossible();
        ada.rest(2);
    };
    asAda([](auto& clubs) {
        return clubs.createGuild({.name = "Quiet Nine", .joinMode = GuildJoinMode::PRIVATE, .minimumJoinDivisionId = 1})
            .then([](const std::string&) {});
    });
    bob.tap("clubs");
    bob.tapText("guilds", "join-club");
    bob.tapText("guilds", "custom-search");
    bob.write("searchNameField", "quiet");
    bob.tapText("guilds", "custom-search");
    bob.tap("Quiet Nine");
    bob.tap("clubProfileMainBtn");

    ada.tap("clubs");
    ada.tapText("guilds", "get-started");
    ada.tap("menuButton");
    ada.tapText("guilds", "message-join-request-subject");
    ada.tap("positiveButton", 2);
    EXPECT_FALSE(ada.shows("guilds", "message-join-request-subject")) << "it is done: " << ada.whatIsThere();
    const std::string bobs = bob.user()->id;
    EXPECT_EQ(bob.user()->guildUserData->activeGuild, ada.user()->guildUserData->activeGuild);

    asAda([&](auto& clubs) { return clubs.updateGuildMemberRole(bobs, GuildRole::CAPTAIN); });
    if (bob.canTap("flagButton")) bob.tap("flagButton");  // that the request was sent
    bob.tapText("guilds", "get-started");
    bob.tapText("guilds", "tab-members");
    EXPECT_TRUE(bob.shows("guilds", "role-captain")) << bob.whatIsThere();

    asAda([&](auto& clubs) { return clubs.kickGuildMember(bobs); });
    EXPECT_TRUE(bob.shows("guilds", "join-club")) << bob.whatIsThere();
    EXPECT_TRUE(bob.findsText("Quiet Nine") && bob.shows("guilds", "message-kicked")) << bob.whatIsThere();
    bob.tap("positiveButton");
    bob.tap("menuButton");
    EXPECT_TRUE(bob.shows("guilds", "message-kicked")) << bob.whatIsThere();
}

// The rules of the club's season cannot be had. The player reads that it did not work, and tries again.
TEST(ClubsByTouches, ASeasonOpensAsSoonAsItsRulesAreThere) {
    Phone ada;
    foundClub(ada, {.name = "Quiet Nine"});
    ada.way.said = "\"guildSeasonConfig\":", ada.way.heard = "\"exception\":";
    ada.tap("clubs");
    ada.tapText("guilds", "get-started");
    ada.tapText("guilds", "season-open");
    EXPECT_TRUE(ada.shows("common", "we-sorry")) << ada.whatIsThere();
    ada.tap("flagButton");
    EXPECT_TRUE(ada.shows("guilds", "season-open")) << "where she was: " << ada.whatIsThere();
    ada.way.said.clear();
    ada.tapText("guilds", "season-open");
    if (ada.canTap("continueButton")) ada.tap("continueButton");  // a stage is over

    // A player who comes back to a page of the season finds it whole.
    ada.tapText("guilds", "season-stage-finals");
    const std::string countdown = ada.textOf("countdownType");
    EXPECT_FALSE(countdown.empty());
    ada.tap("gems");
    ada.press(Key::Back);
    ada.rest();
    EXPECT_EQ(ada.textOf("countdownType"), countdown) << ada.whatIsThere();
}

// A new club stands last of a hundred: the board opens there.
TEST(ClubsByTouches, TheBoardOpensAtHerClub) {
    Phone ada;
    foundClub(ada, {.name = "Quiet Nine"});
    ada.tap("clubs");
    ada.tapText("guilds", "get-started");
    ada.tap("leadersButton");
    EXPECT_TRUE(ada.canTap("Quiet Nine")) << ada.whatIsThere();
    ada.tap("Quiet Nine", 2);
    EXPECT_TRUE(ada.shows("guilds", "club-profile")) << "a tap leads to the club: " << ada.whatIsThere();
}

// Matches far below the highest tour bring a club nothing. A tour that is open counts for that once it has been played.
TEST(ClubsByTouches, AMatchBringsTheClubWhatItsTourPromises) {
    Phone ada;
    foundClub(ada, {.name = "Quiet Nine"});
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
    foundClub(ada, {.name = "Quiet Nine"});
    ada.tap("clubs");
    ada.tapText("guilds", "get-started");
    ada.tap("menuButton");
    ada.tapText("guilds", "menu-settings");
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
    foundClub(ada, {.name = "Quiet Nine"});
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
        bob.tap("clubs", 2);
        if (bob.shows("guilds", "get-started")) bob.tapText("guilds", "get-started");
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

// A season has ended with a prize. Whoever is sent away while its page is open still reads it, and gets the prize.
TEST(ClubsByTouches, APrizeOutlivesTheMembership) {
    Phone ada;
    std::string club;
    {
        World::Scope inHand(ada.world);
        Clubs clubs(ada.server);
        const auto& all = clubs.standings(*clubs.seasons.at(ada.server.now()), ada.server.now());
        club = std::ranges::find_if(all, [&](auto& row) {
                   const StoredClub& each = *clubs.find(row.clubId);
                   return each.joinMode == GuildJoinMode::PUBLIC && each.members.size() < 25 &&
                          each.minimumDivisionId <= 1;
               })->clubId;
        getService<GuildServiceApi>().joinGuild(club).then([](const GuildInfoPointer&) {}).ifPossible();
        ada.rest(2);
    }
    ada.tap("clubs");
    ada.tapText("guilds", "get-started");
    ada.killAndStart(std::chrono::days(8));
    for (int news = 0; news < 8 && !ada.canTap("clubs"); ++news) ada.tap("closeButton", 2);
    ada.tap("clubs", 3);
    ASSERT_FALSE(ada.textOf("finalResultsSeasonName").empty()) << ada.whatIsThere();
    ada.asServer([&](ServerCall& call) {
        Clubs all(call.server);
        ClubMembers(call.server, all)
            .leave(club, call.player.id, call.server.now(), all.find(club)->president()->userId);
    });
    EXPECT_FALSE(ada.textOf("finalResultsSeasonName").empty()) << ada.whatIsThere();
    for (int page = 0; page < 30 && !ada.shows("guilds", "join-club"); ++page)
        if (const char* on = ada.canTap("next") ? "next" : "continueButton"; ada.canTap(on)) ada.tap(on);
    EXPECT_TRUE(ada.shows("guilds", "join-club")) << ada.whatIsThere();
    for (auto& grant : ada.user()->rewards->rewardsToClaim)
        EXPECT_FALSE(std::dynamic_pointer_cast<GuildSeasonRewardGrant>(grant)) << "it was claimed";
}

// A lone player looks into their club each day for ten days: two seasons end, and each page of theirs comes once.
TEST(ClubsByTouches, EachEndOfASeasonIsToldOnce) {
    Phone ada;
    {
        World::Scope inHand(ada.world);
        Clubs clubs(ada.server);  // the best that is open to the player: it misses no stage
        const auto& all = clubs.standings(*clubs.seasons.at(ada.server.now()), ada.server.now());
        const auto open = std::ranges::find_if(all, [&](auto& row) {
            const StoredClub& club = *clubs.find(row.clubId);
            return club.joinMode == GuildJoinMode::PUBLIC && club.members.size() < 25 && club.minimumDivisionId <= 1;
        });
        getService<GuildServiceApi>().joinGuild(open->clubId).then([](const GuildInfoPointer&) {}).ifPossible();
        ada.rest(2);
    }
    ada.tap("clubs");
    ada.tapText("guilds", "get-started");
    std::map<std::string, int> seen;
    std::string story;
    int starts = 0;
    auto readOn = [&] {  // whatever lies before the pages of the club
        for (int page = 0; page < 80; ++page) {
            ada.rest(1);
            if (ada.canTap("next")) {
                ada.tap("next");  // in a bag
            } else if (ada.canTap("continueButton")) {
                EXPECT_FALSE(ada.canTap("coins")) << "the menus' bar would lie over the title: " << ada.whatIsThere();
                for (const char* name : {"finalResultsSeasonName", "stageTitle", "scrollViewTitleLabel"})
                    if (const std::string text = ada.textOf(name); !text.empty())
                        ++seen[name],
                            story += std::to_string(starts) + ": " + text + ", " + ada.textOf("qualified") + "; ";
                ada.tap("continueButton");
            } else {
                return;
            }
        }
    };
    for (int day = 0; day < 11; ++day) {
        for (int visit = 0; visit < 2; ++visit) {
            for (int news = 0; news < 5 && !ada.canTap("clubs"); ++news) ada.tap("closeButton", 2);
            ada.tap("clubs");
            readOn();
            ada.tapText("guilds", "tab-seasons");
            ada.tapText("guilds", "season-open");
            readOn();
            for (int back = 0; back < 4 && !ada.canTap("playButton"); ++back) ada.press(Key::Back), ada.rest();
        }
        ada.killAndStart(std::chrono::hours(24));
        ada.rest(4);
        ++starts;
    }
    EXPECT_EQ(seen["finalResultsSeasonName"], 2) << "two seasons have ended";
    EXPECT_EQ(seen["stageTitle"], 4) << "play-offs and finals of both: " << story;
    EXPECT_LE(seen["scrollViewTitleLabel"], starts) << "what others have earned, once a start";
    EXPECT_GE(seen["scrollViewTitleLabel"], 1);
    for (auto& grant : ada.user()->rewards->rewardsToClaim)
        EXPECT_FALSE(std::dynamic_pointer_cast<GuildSeasonRewardGrant>(grant)) << "all were claimed";
}

// While a player founds a club, another one lets them in. They are told of that one, and have not paid.
TEST(ClubsByTouches, WhoIsLetInWhileFoundingIsInThatClub) {
    Phone ada, bob({.with = &ada});
    giveGems(ada), giveGems(bob);
    auto as = [](Phone& who, auto does) {
        World::Scope inHand(who.world);
        does(getService<GuildServiceApi>()).ifPossible();
    };
    as(bob, [](auto& clubs) {
        return clubs.createGuild({.name = "Quiet Nine", .joinMode = GuildJoinMode::PRIVATE, .minimumJoinDivisionId = 1})
            .then([](const std::string&) {});
    });
    bob.rest(2);
    const std::string club = bob.user()->guildUserData->activeGuild;
    as(ada, [&](auto& clubs) { return clubs.submitGuildApplication(club); });
    ada.rest(2);
    const auto gems = ada.user()->globalProgress->premium;
    nameNewClub(ada, "Loud Ten");
    ada.link->weather().delay = 1s;
    ada.tap("createBtn", 0.1);
    as(bob, [&](auto& clubs) { return clubs.resolveGuildApplication(ada.user()->id, true); });
    ada.rest(6);
    EXPECT_EQ(ada.user()->guildUserData->activeGuild, club);
    EXPECT_EQ(ada.textOf("graClubName"), "Quiet Nine") << ada.whatIsThere();
    EXPECT_TRUE(ada.shows("guilds", "congrats-joined")) << ada.whatIsThere();
    EXPECT_EQ(ada.user()->globalProgress->premium, gems);
}

// An evening of looking into the club: neither lock nor listener outlives a visit, here or on the server.
TEST(ClubsByTouches, NothingIsLeftOfAVisit) {
    Phone ada;
    foundClub(ada, {.name = "Quiet Nine"});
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
        ada.tap("clubs");
        if (ada.shows("guilds", "get-started")) ada.tapText("guilds", "get-started");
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

// Somebody touches whatever the clubs have, with a poor link. Now and then the server alone has put them into a club.
TEST(RandomUse, OfClubs) {
    eachRandomUser([](RandomUser& user) {
        Phone phone;
        giveGems(phone);
        user.liveIn(phone, "clubs");
    });
}
