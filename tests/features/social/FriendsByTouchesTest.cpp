/*
 * Plays the friends feature as people do, on simulated phones: a test taps a control by its name,
 * lets time pass and checks which text or window shows. Phones built with `.with` share the first
 * one's server, so what one does reaches the other. What a touch cannot bring about, such as a
 * resident's request or a full list, is put in through `asServer` or `onServer`. Where the screen
 * does not prove enough, the test reads the stored `FriendData`.
 */
#include "../../RandomUser.h"
#include "Befriend.h"
#include "engine/device/Device.h"
#include "features/h2h/EndedHole.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/PhoneInMatch.h"
#include "features/progression/Deeds.h"
#include "features/social/FriendWindows.h"
#include "features/social/SocialUserData.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/friends/FriendNotices.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "server/GameServer.h"

using namespace Game;

// One player reads out a code, the other one types it in, and a minute later both stand on the same tee.
TEST(FriendsByTouches, FromACodeToTheTeeAndAgain) {
    Phone ada, bob({.with = &ada});
    ada.tap("friends");
    EXPECT_TRUE(ada.shows("friends", "none-title")) << ada.whatIsThere();
    ada.tapText("friends", "invite");
    ada.tapText("friends", "copy");
    // Bob later types what the copy button put on the clipboard, not a code taken from Ada's user
    // data, so the button is tested along with the code.
    const std::string code = ada.world.settings().device->clipboard();
    EXPECT_EQ(code, ada.textOf("userFriendsCode"));
    ada.tapText("friends", "share");
    const std::string invitation = ada.world.settings().device->clipboard();
    EXPECT_NE(invitation.find("My friend code is " + code), invitation.npos);
    EXPECT_TRUE(ada.findsText("Copied: " + invitation)) << ada.whatIsThere();
    ada.press(Key::Back), ada.press(Key::Back);

    bob.tap("friends");
    bob.tapText("friends", "invite");
    bob.write("friendsCodeInput", code);
    bob.tapText("friends", "send-code");
    EXPECT_TRUE(bob.shows("friends", "connect-success-title")) << bob.whatIsThere();
    bob.press(Key::Back), bob.press(Key::Back);
    EXPECT_TRUE(bob.shows("friends", "status-requester")) << bob.whatIsThere();

    ada.tap("acceptButton", 2);
    EXPECT_TRUE(ada.findsText(bob.user()->username) && ada.shows("common", "online")) << ada.whatIsThere();
    // Only the start of the line is compared; whatever follows the count is left open.
    EXPECT_TRUE(ada.textOf("invitedText").starts_with("Your code: 0/30")) << ada.textOf("invitedText");
    // The second round shows that the way back from a match leads to a friends screen that can
    // challenge again. Both holes end alike, so Ada's statistics read 2 – 0 afterwards.
    for (int match = 0; match < 2; ++match) {
        SCOPED_TRACE("match " + std::to_string(match));
        ada.tap("challengeButton", 2);
        ada.tap("playFlag", 2);
        ASSERT_TRUE(ada.shows(friendsLobbyScreen)) << ada.whatIsThere();
        ASSERT_TRUE(bob.shows(friendsChallengeModal)) << bob.whatIsThere();
        bob.rest(1);  // no tap counts that was meant for what lay there before
        bob.tap("acceptButton", 0);
        // Two players without a match would have equal, empty ids, so Ada's id must be filled
        // before the comparison counts.
        ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty() && matchOf(ada) == matchOf(bob); }, 10))
            << ada.whatIsThere() << bob.whatIsThere();
        // The hole is ended only once both can shoot, so neither phone is still on its way into
        // the match.
        ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("shootButton") && bob.canTap("shootButton"); }, 30))
            << ada.whatIsThere();
        ada.rest(4);
        endHole(ada.server, bob.user()->id, 1);
        for (Phone* phone : {&ada, &bob}) {
            ASSERT_TRUE(phone->shows(matchResultsScreen)) << phone->whatIsThere();
            phone->runUntil([&] { return phone->canTap("quietButton"); }, 10);
            phone->tap("quietButton", 4);
            if (!phone->canTap("friends")) phone->tap("PrimaryButton", 3);  // how the winner stands in the league
            EXPECT_TRUE(phone->shows(friendsScreen)) << phone->whatIsThere();
        }
    }
    EXPECT_EQ(ada.textOf("statsText"), "2 – 0");
}

// The name changes while Ada's page is open. Closing and opening it must bring the new name
// instead of the one shown first.
TEST(FriendsByTouches, ANewNameIsThereWhenThePageOpensAgain) {
    Phone ada, bob({.with = &ada});
    befriend(ada, bob.user()->id);
    ada.tap("friends", 2);
    EXPECT_TRUE(ada.findsText(bob.user()->username)) << ada.whatIsThere();
    {
        // `getService` looks in the current world, so Bob's is made current for this call. The
        // braces end that before Ada's phone is used again.
        World::Scope inHand(bob.world);
        getService<SocialUserServiceApi>().updateUserName("Bobby Brown").ifPossible();
    }
    ada.press(Key::Back);
    ada.tap("friends", 2);
    EXPECT_TRUE(ada.findsText("Bobby Brown")) << ada.whatIsThere();
}

TEST(FriendsByTouches, WhoHasAskedAlreadyIsAFriendAtOnce) {
    Phone ada, bob({.with = &ada});
    ada.tap("friends");
    ada.tapText("friends", "invite");
    // The request arrives when Ada already has the window for codes open, so her entry has to be
    // judged by what the server knows, not by what the page showed on opening.
    bob.asServer([&](ServerCall& call) { askToBeFriends(call, ada.user()->id, Friend::Source::ingame); });
    ada.write("friendsCodeInput", bob.user()->referralUserData->code);
    ada.tapText("friends", "send-code");
    // In the first test a code only asks, and the title is `connect-success-title`. Here it meets
    // a request from the other side and completes the friendship, hence another title.
    EXPECT_TRUE(ada.shows("friends", "connect-friends-title")) << ada.whatIsThere();
}

// The other one has found enough friends in the meantime. The request waits until there is room.
TEST(FriendsByTouches, WhoHasAFullListIsNoFriendYet) {
    Phone ada, bob({.with = &ada});
    bob.asServer([&](ServerCall& call) { askToBeFriends(call, ada.user()->id, Friend::Source::ingame); });
    // The request went in while Bob still had room. Now made-up ids fill his list up to exactly
    // the limit, which is read from the server so that the test holds for any value of it.
    for (int i = 0; i < friendLimits(ada.server).maxFriends; ++i)
        bob.onServer().change<FriendData>().friends["friend " + std::to_string(i)] = {};
    ada.tap("friends", 2);
    ada.tap("acceptButton");
    EXPECT_TRUE(ada.shows("friends", "accept-full-body")) << ada.whatIsThere();
    ada.press(Key::Back);
    // With room again the same button works without a new request from Bob. The refused attempt
    // must therefore have left his request where it was.
    bob.onServer().change<FriendData>().friends.clear();
    ada.tap("acceptButton");
    EXPECT_TRUE(ada.onServer().get<FriendData>().isFriend(bob.user()->id)) << ada.whatIsThere();
}

// The server fails, and the player reads that. The next try works.
TEST(FriendsByTouches, AFailureIsTold) {
    Phone ada;
    const std::string asks = allResidents(ada.server)[1].id;
    ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentAsksToBeFriends{asks}); });
    ada.tap("friends", 2);
    // The refusal stands until the map is cleared below. The first tap meets it and the second, on
    // the same request, gets through, so a failed accept must not use the request up.
    ada.server.faults.refusedCommands["AcceptFriendRequestCommand"] = {"no", "NOT_NOW", ""};
    ada.tap("acceptButton");
    EXPECT_TRUE(ada.shows("common", "we-sorry.body")) << ada.whatIsThere();
    ada.press(Key::Back);
    ada.server.faults.refusedCommands.clear();
    ada.tap("acceptButton");
    EXPECT_TRUE(ada.onServer().get<FriendData>().isFriend(asks)) << ada.whatIsThere();
}

// A player who waits in the lobby gets out of it, whatever the friend does, and the next invitation works.
TEST(FriendsByTouches, EachWayOutOfTheLobbyLeadsSomewhere) {
    Phone ada, bob({.with = &ada});
    befriend(ada, bob.user()->id);
    // Compared at the very end: after all the lobbies below, left in four different ways, Ada must
    // have as many coins as before.
    const auto coins = ada.user()->globalProgress->virtualCoins;
    const auto invite = [&] {
        ada.rest(61);  // sooner the same friend may not be asked again
        // Some ways out end on the friends screen and others in the menus, so the page is opened
        // only if the challenge button is not at hand.
        if (!ada.canTap("challengeButton")) ada.tap("friends", 2);
        ada.tap("challengeButton", 2);
        ada.tap("playFlag", 2);
        ASSERT_TRUE(ada.shows(friendsLobbyScreen)) << ada.whatIsThere();
        ASSERT_TRUE(bob.shows(friendsChallengeModal)) << bob.whatIsThere();
    };
    invite();
    EXPECT_TRUE(ada.shows("common", "ready")) << "the server knows that she waits: " << ada.whatIsThere();
    bob.tapText("common", "decline");
    EXPECT_TRUE(ada.shows("friends", "challenge-declined-body")) << ada.whatIsThere();
    ada.press(Key::Back), ada.rest();
    EXPECT_TRUE(ada.shows(friendsScreen)) << ada.whatIsThere();
    // This skips the 61 seconds that `invite` waits. Ada reads the same text as after a real
    // refusal, and Bob gets no window at all.
    ada.tap("challengeButton", 2);
    ada.tap("playFlag", 2);
    EXPECT_TRUE(ada.shows("friends", "challenge-declined-body")) << "it is too soon: " << ada.whatIsThere();
    EXPECT_FALSE(bob.canTap("acceptButton"));
    ada.press(Key::Back), ada.rest();

    invite();
    ada.tap("cancelButton", 2);
    EXPECT_TRUE(ada.shows(friendsScreen)) << ada.whatIsThere();
    EXPECT_FALSE(bob.canTap("acceptButton")) << "it is taken back before their eyes";

    invite();
    // Back ends on the tour selection, while `cancelButton` above led to the friends screen. One
    // more Back leaves the tour selection before the next invitation.
    ada.press(Key::Back), ada.rest(2);
    EXPECT_TRUE(ada.shows(tourSelectionScreen)) << ada.whatIsThere();
    ada.press(Key::Back), ada.rest(2);

    invite();
    // Nobody answers this one, and it has to end by itself after about 540 seconds. The clock is
    // read after the taps of `invite`, so the measured time may fall a little short; 532 to 548
    // would pass, but `runUntil` gives up at 545.
    const double invitedAt = ada.world.time.real;
    EXPECT_TRUE(ada.runUntil([&] { return ada.shows("friends", "challenge-canceled-title"); }, 545));
    EXPECT_NEAR(ada.world.time.real - invitedAt, 540, 8);
    ada.press(Key::Back), ada.rest();
    EXPECT_TRUE(ada.shows(friendsScreen)) << ada.whatIsThere();
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, coins);
}

// A player in a match reads that they are invited, and no more; the invitation waits for them in the menus.
TEST(FriendsByTouches, AnInvitationWaitsUntilAMatchIsOver) {
    Phone ada, bob({.with = &ada});
    befriend(ada, bob.user()->id);
    bob.play("headToHeadButton");
    bob.tap("playFlag", 0);
    // Running Ada's phone is enough, as Bob's goes on with it; the condition looks at his.
    ASSERT_TRUE(ada.runUntil([&] { return bob.canTap("shootButton"); }, 60)) << bob.whatIsThere();
    ada.tap("friends", 2);
    ada.tap("challengeButton", 2);
    ada.tap("playFlag", 2);
    ASSERT_TRUE(bob.shows(friendsChallengeModal)) << bob.whatIsThere();
    // During a match the window offers no way to accept, only `okButton`, and leaves the shoot
    // button free. Closing it tells Ada that Bob is in a match but keeps the invitation alive.
    EXPECT_FALSE(bob.canTap("acceptButton"));
    EXPECT_TRUE(bob.canTap("shootButton")) << "nothing lies over the course";
    bob.rest(1);
    bob.tap("okButton", 2);
    EXPECT_TRUE(ada.shows("friends", "challenge-in-h2h")) << ada.whatIsThere();

    endHole(ada.server, bob.user()->id, 1);
    // Once Bob has left the results, the same invitation shows again, now with a button to accept.
    // Ada has not asked a second time.
    bob.runUntil([&] { return bob.canTap("quietButton"); }, 20);
    bob.tap("quietButton", 4);
    ASSERT_TRUE(bob.shows(friendsChallengeModal)) << bob.whatIsThere();
    bob.rest();
    bob.tap("acceptButton", 0);
    EXPECT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty() && matchOf(ada) == matchOf(bob); }, 10));
}

// A friend is announced over the menus, and an invitation waits until nobody swings.
TEST(FriendsByTouches, ResidentsComeAndInvite) {
    Phone ada;
    const Resident& resident = allResidents(ada.server)[5];
    befriend(ada, resident.id);
    ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentComesOnline{resident.id}); }, 0);
    // Whether the resident is up already depends on the server's clock. The announcement is
    // demanded only of one who is not.
    if (!resident.isUp(ada.server.now()))
        EXPECT_TRUE(ada.runUntil([&] { return ada.findsText(resident.name); }, 6)) << ada.whatIsThere();
    ada.rest(6);
    ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentChallenges{resident.id}); });
    ASSERT_TRUE(ada.shows(friendsChallengeModal)) << ada.whatIsThere();
    ada.press(Key::Back);
    EXPECT_FALSE(ada.canTap("acceptButton"));
}

// A friend who reads "Online" comes at once. Who plays a tournament reads so, and comes when it is over.
TEST(FriendsByTouches, SeeBeforeWhoLetsThemWait) {
    for (const bool isBusy : {false, true}) {
        SCOPED_TRACE(isBusy);
        Phone ada;
        const Instant now = ada.server.now();
        // Picks a resident whose state will not change too early. The idle one has no tournament
        // now or in 30 seconds, which outlasts the wait of 25 below. The busy one is in a
        // tournament that ran a minute ago and lasts over a minute more: at 12:00:00 an end at
        // 12:01:30 fits, one at 12:00:50 does not. Five minutes of being up cover both waits, 25
        // and 180 seconds.
        const auto fits = [&](const Resident& each) {
            const auto until = inTournamentUntil(each, now);
            return each.isUp(now) && each.isUp(now + 5min) && until.has_value() == isBusy &&
                   (isBusy ? *until > now + 60s && inTournamentUntil(each, now - 60s) == until
                           : !inTournamentUntil(each, now + 30s));
        };
        const auto& all = allResidents(ada.server);
        befriend(ada, std::ranges::find_if(all, fits)->id);
        ada.tap("friends", 2);
        EXPECT_EQ(ada.textOf("statusText"), isBusy ? "In a tournament" : "Online") << ada.whatIsThere();
        ada.tap("challengeButton", 2);
        ada.tap("playFlag", 2);
        ASSERT_TRUE(ada.shows(friendsLobbyScreen)) << ada.whatIsThere();
        const auto isPlaying = [&] { return !matchOf(ada).empty(); };
        // `runUntil` tells whether the match came in time, so one line serves both rounds: the
        // idle resident must come within 25 seconds and the busy one must not.
        EXPECT_EQ(ada.runUntil(isPlaying, 25), !isBusy) << ada.whatIsThere();
        EXPECT_EQ(ada.findsText("In a tournament"), isBusy) << ada.whatIsThere();
        EXPECT_TRUE(ada.runUntil(isPlaying, 180)) << ada.whatIsThere();
        // Bob joins only now, to see how Ada's own status reads to a friend while she plays.
        Phone bob({.with = &ada});
        befriend(bob, ada.user()->id);
        bob.tap("friends", 2);
        EXPECT_EQ(bob.textOf("statusText"), "In a match") << bob.whatIsThere();
    }
}

// A request comes while the player thinks about the answer, and moves all rows. The player still parts with the friend
// whom the question named.
TEST(FriendsByTouches, PartWithWhomTheQuestionNamed) {
    Phone ada;
    const auto& all = allResidents(ada.server);
    // Three different residents, so that a mix-up of rows shows as the wrong id in the checks.
    const std::string lost = all[1].id, blocked = all[2].id, kept = all[3].id;
    const auto asks = [&](const std::string& who) {
        ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentAsksToBeFriends{who}); });
    };
    befriend(ada, lost);
    ada.tap("friends", 2);
    ada.tap("removeButton");
    // The question about `lost` is open when this request arrives. The answer must go by the id
    // that the question was opened with, not by the row's place.
    asks(blocked);
    ada.tapText("friends", "remove-button");
    EXPECT_FALSE(ada.onServer().get<FriendData>().isFriend(lost));

    // At this moment `blocked` is the only one who asks, so the button can belong to nobody else.
    // The request of `kept` comes after the question has been opened.
    ada.tap("declineButton");
    ada.tapText("friends", "block-button");
    asks(kept);
    ada.tapText("common", "yes");
    const FriendData& data = ada.onServer().get<FriendData>();
    // Both sides of a mix-up are checked: the one named is blocked and their request gone, while
    // the newcomer's request is untouched.
    EXPECT_TRUE(data.isBlocked(blocked) && !data.hasReceivedFriendRequest(blocked));
    EXPECT_TRUE(data.hasReceivedFriendRequest(kept) && !data.isBlocked(kept));
}

// Somebody touches whatever there is among friends, with a poor link, while they ask, invite and go.
TEST(RandomUse, OfFriends) {
    eachRandomUser([](RandomUser& user) {
        Phone phone;
        const auto& all = allResidents(phone.server);
        befriend(phone, all[1].id), befriend(phone, all[2].id);
        for (int step = 0; step < 60; ++step) {
            // Random touches also lead out of the friends page. Whenever the play button is within
            // reach, the user is sent back, so that the steps are spent among friends.
            if (phone.canTap("playButton")) phone.tap("friends");
            // The range takes in the two friends as well as residents who are strangers, so
            // requests and challenges come from both.
            const std::string who = all[std::size_t(user.random.between(1, 5))].id;
            if (user.random.between(0, 8) == 0)
                phone.asServer([&](ServerCall& call) { call.server.tell(call, ResidentAsksToBeFriends{who}); });
            if (user.random.between(0, 8) == 0)
                phone.asServer([&](ServerCall& call) { call.server.tell(call, ResidentChallenges{who}); });
            if (user.random.between(0, 8) == 0) phone.link->weather().messagesUntilCut = user.random.between(1, 4);
            user.touchSomething(phone);
        }
        // No match and no invitation keeps the player any more.
        phone.link->weather() = {};
        // A match still running would hold the player, so it is ended on the server.
        if (matchPlayedBy(phone.server, phone.user()->id)) endHole(phone.server, phone.user()->id, 1);
        // Longer than the 540 seconds or so after which an unanswered invitation is called off, so
        // no lobby is left waiting when the user goes home.
        phone.rest(600);
        user.goHome(phone);
        user.expectNoErrors();
    });
}
