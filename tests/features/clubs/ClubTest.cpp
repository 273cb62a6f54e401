/*
 * Plays out club life between a few visitors and a server run inside the test. Each step is a
 * request through `ask` or `refusalOf`, and the checks then read `club()`, `data()`, `gems()` or
 * `heard()`. A visitor built from another one shares that one's server, so what the first does can
 * reach the second once time has been run. Where days must pass, the server lives through them
 * first, then the clock is moved, and then the visitors start anew.
 */
#include "ClubVisit.h"
#include "ClubsAtServer.h"
#include "features/clubs/service/GuildCommands.h"
#include "features/social/FriendServiceApi.h"
#include "ui/localization/server/PlayerLanguage.h"

using namespace Game;

namespace {

// Puts a space after each role, the last one too, in the order in which the club lists its
// members: a founder and one who joined give "PRESIDENT MEMBER ", so expected texts need that
// final space.
std::string rolesOf(const GuildInfo& club) {
    std::string text;
    for (auto& member : club.members) text += std::string(enumText(member.role)) + " ";
    return text;
}

}

// After each step both see the same members, and the one who is out sees nothing.
TEST(Clubs, FoundAskAcceptWriteRiseAndGo) {
    ClubVisit ada("Ada", monday), bob("Bob", ada);
    const std::int64_t before = ada.gems();
    const std::string id = ada.found("Quiet Nine", GuildJoinMode::PRIVATE);
    ASSERT_FALSE(id.empty()) << ada.refusal;
    // `found` hands out gems before it asks for the club, so the balance is 65 higher than
    // `before`, not 35 lower.
    EXPECT_EQ(ada.gems(), before + 100 - 35);
    EXPECT_EQ(rolesOf(ada.club()), "PRESIDENT ");

    // A piece of the name in small letters is enough to find the club.
    const auto found = bob.ask([](GuildServiceApi& clubs) { return clubs.getOpenGuilds({.name = "quiet n"}); });
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].id, id);
    // A private club refuses the direct way in, which is why an application follows.
    EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.joinGuild(id); }),
              "CANNOT_JOIN_GUILD_NOT_PUBLIC");
    EXPECT_TRUE(bob.ask([&](GuildServiceApi& clubs) { return clubs.submitGuildApplication(id); }));
    EXPECT_TRUE(ada.club().isUserMembershipPending(bob.id()));
    EXPECT_EQ(bob.data().applications.size(), 1u);
    EXPECT_TRUE(ada.ask([&](GuildServiceApi& clubs) { return clubs.resolveGuildApplication(bob.id(), true); }));
    // `data()` reads the user that bob's own side holds and asks the clubs nothing, so the news
    // needs this half second to reach him.
    bob.run(0.5);
    EXPECT_EQ(bob.data().activeGuild, id) << "they hear of it at once";
    EXPECT_EQ(rolesOf(bob.club()), "PRESIDENT MEMBER ");
    EXPECT_EQ(rolesOf(ada.club()), rolesOf(bob.club()));
    EXPECT_TRUE(ada.club().messages.empty()) << "their request is done";

    const auto adas = ada.enterChat(ada.club().chatChannelId), bobs = bob.enterChat(bob.club().chatChannelId);
    ada.run(0.5);
    // The line break must arrive as a space, so that one message stays one line for ada.
    bob.say(bobs, "line\nbreaks");
    EXPECT_NE(ada.heard().find("line breaks"), std::string::npos) << ada.heard();

    // Bob is a mere member here and aims at the president.
    EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.kickGuildMember(ada.id()); }),
              "PERMISSION_DENIED");
    EXPECT_TRUE(
        ada.ask([&](GuildServiceApi& clubs) { return clubs.updateGuildMemberRole(bob.id(), GuildRole::CAPTAIN); }));
    EXPECT_EQ(rolesOf(bob.club()), "PRESIDENT CAPTAIN ");
    EXPECT_TRUE(ada.ask([&](GuildServiceApi& clubs) { return clubs.kickGuildMember(bob.id()); }));
    bob.run(0.5);
    EXPECT_EQ(bob.data().activeGuild, "");
    ASSERT_EQ(bob.data().messages.size(), 1u) << "they are told who has sent them away";
    EXPECT_EQ(rolesOf(ada.club()), "PRESIDENT ");
    // Kept before ada speaks, so that equality afterwards shows that nothing was added.
    const std::string last = bob.heard();
    ada.say(adas, "among ourselves");
    EXPECT_EQ(bob.heard(), last) << "who is out hears no further word";
    // `bobs` is the room he entered as a member. Still holding it must not carry his words to her.
    bob.say(bobs, "let me in");
    EXPECT_EQ(ada.heard().find("let me in"), std::string::npos);
    // Being sent away also closes the way of applying, not just that of joining.
    EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.submitGuildApplication(id); }),
              "CANNOT_JOIN_GUILD_KICKED");
}

// For the club, whoever has blocked the one who invites just does not answer.
TEST(Clubs, WhoWasBlockedInvitesInVain) {
    ClubVisit ada("Ada", monday), bob("Bob", ada), eve("Eve", ada);
    ada.found("Quiet Nine");
    // Bob blocks ada, while eve does not and serves as the comparison.
    bob.speaks([&] { getService<FriendServiceApi>().removeFriend(ada.id(), true); });
    bob.run(0.5);
    for (ClubVisit* invited : {&bob, &eve})
        ada.speaks([&] { getService<ConnectionServiceApi>().runCommand<InviteToGuildCommand>({invited->id()}); });
    ada.run(0.5);
    // Only eve gets her invitation, yet the club notes two below: ada sees the same for both and
    // can't tell who has blocked her.
    EXPECT_EQ(bob.data().invitations.size(), 0u);
    EXPECT_EQ(eve.data().invitations.size(), 1u);
    EXPECT_EQ(ada.club().messages.size(), 2u);
}

// The last member has left while somebody was still invited.
TEST(Clubs, WhoComesIntoAnEmptyClubLeadsIt) {
    ClubVisit ada("Ada", monday), bob("Bob", ada);
    // Nobody can join or apply to a closed club, so the invitation is bob's way in.
    const std::string id = ada.found("Quiet Nine", GuildJoinMode::CLOSED);
    ada.speaks([&] { getService<ConnectionServiceApi>().runCommand<InviteToGuildCommand>({bob.id()}); });
    ada.run(0.5);
    // Ada was the only member. The club and its invitation have to outlast her leaving, or bob's
    // answer would find nothing.
    EXPECT_TRUE(ada.ask([&](GuildServiceApi& clubs) { return clubs.leaveGuild(id); }));
    EXPECT_TRUE(bob.ask([&](GuildServiceApi& clubs) { return clubs.resolveGuildInvitation(id, true); })) << bob.refusal;
    EXPECT_EQ(rolesOf(bob.club()), "PRESIDENT ");
}

// Earlier versions let them in as a mere member, and stored that.
TEST(Clubs, AStoredClubThatNobodyLeadsHasAPresidentAgain) {
    // Declared outside the block, so that the stored state outlives the first server and the
    // second one can open the same folder.
    World shelf;
    const Folder state = shelf.part<DataFolder>().inside("state");
    {
        GameServer server({.folder = state});
        ClubVisit ada("Ada", monday, &server), bob("Bob", ada);
        const std::string id = ada.found("Quiet Nine");
        EXPECT_TRUE(bob.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(id); })) << bob.refusal;
        // Changes the stored club directly, past the rules for roles, so that it holds two members
        // and no president when the server goes.
        server.shared().change<StoredClub>(id).member(ada.id())->role = GuildRole::MEMBER;
    }
    GameServer server({.folder = state});
    ClubVisit ada("Ada", monday + 10s, &server);
    // The role goes to ada, who is first in the list, and bob stays a member.
    EXPECT_EQ(rolesOf(ada.club()), "PRESIDENT MEMBER ");
}

// If nobody answers for two weeks, the player may ask again, there and elsewhere.
TEST(Clubs, WhatNobodyAnswersEnds) {
    ClubVisit ada("Ada", monday), bob("Bob", ada);
    const std::string id = ada.found("Quiet Nine", GuildJoinMode::PRIVATE);
    // The very same request is made twice: once before the two weeks, once after them.
    const auto asks = [&](GuildServiceApi& clubs) { return clubs.submitGuildApplication(id); };
    ASSERT_TRUE(bob.ask(asks)) << bob.refusal;
    // Fifteen days are one more than the two weeks. The server goes through them in steps of ten
    // minutes, so that whatever is due on the way can happen.
    letLive(ada.server, monday + 15 * day);
    passTimeUntil(*ada.clock, monday + 15 * day);
    ada.startAnew(), bob.startAnew();
    ada.run(3);
    EXPECT_TRUE(bob.data().applications.empty());
    EXPECT_TRUE(bob.ask(asks)) << bob.refusal;
    EXPECT_EQ(bob.data().applications.size(), 1u);
    EXPECT_TRUE(ada.club().isUserMembershipPending(bob.id())) << "she can let them in";
}

// Bob is first too poor and then rich enough, so that each later refusal has its own reason and
// not the price. His balance is compared once, after all his attempts.
TEST(Clubs, WhatIsRefusedCostsNothing) {
    ClubVisit ada("Ada", monday), bob("Bob", ada);
    const auto create = [&](ClubVisit& who, GuildSettings settings) {
        // The settings come by value, so this fills in the minimum for each attempt without
        // touching the caller's.
        settings.minimumJoinDivisionId = 1;
        return who.refusalOf([&](GuildServiceApi& clubs) { return clubs.createGuild(settings); });
    };
    // Takes gems from bob until founding is beyond his means; whether the payment succeeds is left
    // to the refusal checked next.
    bob.asServer([](ServerCall& call) { (void)pay(call, {20, CurrencyType::Premium}); });
    EXPECT_EQ(create(bob, {.name = "Too Dear"}), "NOT_ENOUGH_CURRENCY");
    const std::string id = ada.found("Quiet Nine");
    giveGems(bob);
    const std::int64_t rich = bob.gems();
    EXPECT_EQ(create(ada, {.name = "Another One"}), "USER_ALREADY_IN_GUILD");
    // Names are compared without regard to capitals or a space at the end: "QUIET nine " counts as
    // "Quiet Nine".
    EXPECT_EQ(create(bob, {.name = "QUIET nine "}), "GUILD_NAME_TAKEN");
    EXPECT_EQ(create(bob, {.name = residentClubs(bob.server).front().name}), "GUILD_NAME_TAKEN");
    EXPECT_EQ(create(bob, {.name = "<b>"}), "INVALID_CHARACTERS");
    EXPECT_EQ(create(bob, {.name = "Fine Name", .logoBytes = "no picture"}), "INVALID_IMAGE");
    EXPECT_EQ(bob.gems(), rich);
    EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.sendGuildMessage("hello"); }),
              "USER_NOT_IN_GUILD");
    // Looks for a club that is full but open to the lowest division, so that lack of room is what
    // refuses him. One such club is enough.
    for (const StoredClub& full : residentClubs(bob.server))
        if (full.members.size() >= 25 && full.minimumDivisionId <= 1) {
            EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.joinGuild(full.id); }), "GUILD_FULL");
            break;
        }
}

TEST(Clubs, WhatCouldNotBeReadIsAskedForAgain) {
    ClubVisit ada("Ada", monday), bob("Bob", ada);
    const auto read = [](GuildServiceApi& clubs) { return clubs.getGuildInfo("club-1"); };
    // Asked before the club exists, so the answer is null. That must not be remembered: the same
    // question has to succeed once ada has founded it.
    EXPECT_EQ(bob.ask(read), nullptr);
    // The id has to be the one bob has asked for, or the second reading would prove nothing.
    ASSERT_EQ(ada.found("Quiet Nine"), "club-1");
    EXPECT_TRUE(bob.ask(read)) << bob.refusal;
}

// Residents come to a player's club, and one of them greets the player who joins theirs.
TEST(Clubs, NobodyStaysAlone) {
    ClubVisit ada("Ada", monday);
    ada.found("Quiet Nine");
    // Two minutes and ten seconds to spare. The two members are then ada and one resident.
    ada.run(130);
    EXPECT_EQ(ada.club().members.size(), 2u) << "the first one comes within two minutes";
    letLive(ada.server, monday + 3 * day);
    passTimeUntil(*ada.clock, monday + 3 * day);
    ada.startAnew();
    ada.run(3);
    EXPECT_GE(ada.club().members.size(), 10u);
    EXPECT_LE(ada.club().members.size(), 12u);

    ClubVisit bob("Bob", ada);
    const StoredClub& open = residentsOf(bob.server, GuildJoinMode::PUBLIC);
    const auto joined = bob.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(open.id); });
    ASSERT_TRUE(joined) << bob.refusal;
    bob.enterChat(joined->chatChannelId);
    bob.run(25);
    // Whoever greets him has to use his name.
    EXPECT_NE(bob.heard().find(bob.player().get<User>().username), std::string::npos) << bob.heard();
    EXPECT_NE(bob.heard().find(":"), std::string::npos) << "somebody has spoken: " << bob.heard();
}

// Residents have no French names, but French words.
TEST(Clubs, AFrenchPlayerReadsFrench) {
    ClubVisit ada("Ada", monday);
    ada.player().change<PlayerLanguage>().language = "fr";
    const StoredClub& open = residentsOf(ada.server, GuildJoinMode::PUBLIC);
    // A copy, because `open` refers to the server's own club, which may change later.
    const std::string itsOwn = open.description;
    const auto joined = ada.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(open.id); });
    ASSERT_TRUE(joined) << ada.refusal;
    EXPECT_NE(joined->description, itsOwn);
    letLive(ada.server, monday + 3 * day);
    passTimeUntil(*ada.clock, monday + 3 * day);
    ada.startAnew();
    ada.enterChat(joined->chatChannelId);
    ada.run(3);
    const std::string heard = ada.heard();
    EXPECT_GE(std::ranges::count(heard, ':'), 4) << heard;
    // The spaces make these whole words: " to " is not found in "tout".
    for (const char* english : {" the ", " to ", " we ", " is "}) EXPECT_EQ(heard.find(english), heard.npos) << heard;
}

// As people write them: with marks in front, a hyphen, a capital that is not in the alphabet of English.
TEST(Clubs, ResidentsHearGreetingsInTheLanguagesOfTheGame) {
    ClubVisit ada("Ada", monday);
    const StoredClub& open = residentsOf(ada.server, GuildJoinMode::PUBLIC);
    const auto joined = ada.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(open.id); });
    ASSERT_TRUE(joined) << ada.refusal;
    const auto room = ada.enterChat(joined->chatChannelId);
    ada.run(30);  // until they have welcomed her
    for (const char* greeting : {"¡Hola!", "İyi akşamlar!", "¡Muchas gracias!"}) {
        ada.say(room, greeting);
        // Counted after she has spoken, so that the growth has to come from what follows within
        // twenty seconds.
        const auto before = ada.lines.size();
        ada.run(20);
        EXPECT_GT(ada.lines.size(), before) << greeting << " in " << ada.heard();
    }
}

TEST(Clubs, APrivateClubOfResidentsAnswersWithinTwoMinutes) {
    ClubVisit ada("Ada", monday);
    const StoredClub& club = residentsOf(ada.server, GuildJoinMode::PRIVATE);
    EXPECT_TRUE(ada.ask([&](GuildServiceApi& clubs) { return clubs.submitGuildApplication(club.id); })) << ada.refusal;
    // Applying alone doesn't make her a member; the residents' answer comes later, within the 125
    // seconds run below.
    EXPECT_EQ(ada.data().activeGuild, "");
    ada.run(125);
    EXPECT_EQ(ada.data().activeGuild, club.id);
}
