/*
 * A resident who is the player's friend invites her to a match at various moments, and the tests
 * watch when the popup appears. It has to wait while a battle's lobby is open or a ball is being
 * pulled, and must come through where the link hangs. The server is told to let the resident act,
 * then the phone runs until the popup is seen or a time limit passes. A test that expects nothing
 * therefore waits for its whole limit.
 */
#include "../h2h/EndedHole.h"
#include "../h2h/TouchingPlayer.h"
#include "Befriend.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/social/FriendWindows.h"
#include "features/social/friends/FriendNotices.h"
#include "features/social/server/ResidentFriends.h"
#include "ui/views/UIManager.h"

// Friends who invite, or come online, while the player does something else.
using namespace Game;

namespace {

struct Invited : testing::Test {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    // The phone plays on the server above, so it must be declared after it and is destroyed before
    // it.
    Phone ada{server};
    const Resident& paddy = allResidents(server)[5];

    Invited() {
        befriend(ada, paddy.id);
        ada.rest(8);
    }
    void invites(const std::string& who) {
        ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentChallenges{who}); }, 0);
    }
    // The topmost popup has to be the invitation and be showing. A view that is still on the layer
    // but no longer showing does not count.
    bool isInvited() {
        World::Scope inHand(ada.world);
        const UIView* popup = UIManager::viewOn(LayerType::Popups);
        return popup && popup->path == friendsChallengeModal && popup->isShowing;
    }
    bool isTold() {  // of anything, on whatever layer
        World::Scope inHand(ada.world);
        return UIManager::viewOn(LayerType::Popups) || UIManager::viewOn(LayerType::Notification);
    }
    // It returns once a match exists and the shoot button can be tapped, so what follows begins
    // while the player aims.
    void beginMatch() {
        ada.play("headToHeadButton");
        ada.tap("playFlag", 0);
        ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty() && ada.canTap("shootButton"); }, 60))
            << ada.whatIsThere();
    }
    std::int64_t coins() { return ada.onServer().get<User>().globalProgress->virtualCoins; }
};

}

// Who took it up there would leave a battle that is paid, and about to begin.
TEST_F(Invited, ToNothingInABattlesLobby) {
    for (const Duration delay : {0ms, 700ms}) {  // of the line: the invitation may be under way as the lobby opens
        SCOPED_TRACE(toSeconds(delay));
        ada.play("BattleWidget");
        ada.link->weather().delay = delay;
        ada.tap("flag", 0);
        invites(paddy.id);
        // The friend comes online too, so isTold covers both kinds of news that could disturb the
        // lobby.
        ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentComesOnline{paddy.id}); }, 0);
        ASSERT_TRUE(ada.shows(battleStagingScreen)) << ada.whatIsThere();
        ada.rest(0.5);
        EXPECT_FALSE(ada.runUntil([&] { return isTold(); }, 6)) << ada.whatIsThere();
        // The line is made quick again first, so the five seconds below measure how soon the
        // invitation appears and not the delay.
        ada.link->weather().delay = {};
        ada.tapText("battle", "lobby-quit");
        ada.tapText("battle", "lobby-quit");
        EXPECT_TRUE(ada.runUntil([&] { return isInvited(); }, 5)) << "it has waited: " << ada.whatIsThere();
        ada.tapText("common", "decline");
        // Leaving may end some screens away from the menu. Back is pressed until the play button
        // can be reached, at most three times, so that the second round starts like the first.
        for (int i = 0; i < 3 && !ada.canTap("playButton"); ++i) ada.press(Key::Back);
        ada.rest(2);
    }
}

// A tap that was meant for what lies below begins no match.
TEST_F(Invited, AndAsksOnlyOnceThereWasTimeToSeeIt) {
    const auto before = coins();
    invites(paddy.id);
    ASSERT_TRUE(ada.runUntil([&] { return isInvited(); }, 5));
    EXPECT_TRUE(ada.findsText(translate("friends", "challenge-not-counted")));
    Finger finger(ada.world, [&] { ada.frame(); });
    Node* accept = Finger::findBelow(ada.world.find<Canvas>()->node(), "acceptButton");
    // The finger taps on the accept button again and again for 0.7 seconds by the world's clock.
    // The loop also ends if the popup goes, and then the check below fails.
    for (const double end = ada.world.time.real + 0.7; isInvited() && ada.world.time.real < end;)
        finger.tap(Element::on(*accept));
    ASSERT_TRUE(isInvited()) << ada.whatIsThere();
    // After another half second the same button works, so the early taps were ignored and did not
    // block it for good.
    ada.rest(0.5);
    ada.tap("acceptButton", 0);
    EXPECT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty(); }, 15)) << ada.whatIsThere();
    // The match costs 50 coins, paid once in spite of the many taps.
    EXPECT_EQ(coins(), before - 50);
}

// The friend's name comes when it comes.
TEST_F(Invited, AlsoWhileTheLinkHangs) {
    invites(paddy.id);
    // The notice must have arrived before the link hangs. What is then held up is only what the
    // popup asks for afterwards, such as the name.
    ASSERT_TRUE(ada.runUntil([] { return FriendNotices::instance()->hasChallenge(); }, 5));
    ada.link->weather().isHanging = true;
    EXPECT_TRUE(ada.runUntil([&] { return isInvited(); }, 4)) << ada.whatIsThere();
    // The popup stays open for these eight seconds without an answer. Once the link moves again,
    // the name must still be filled in.
    ada.rest(8);
    ada.link->weather().isHanging = false;
    EXPECT_TRUE(ada.runUntil([&] { return ada.textOf("nameText") == paddy.name; }, 5)) << ada.textOf("nameText");
    ada.tap("acceptButton", 0);
    ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty(); }, 15)) << ada.whatIsThere();

    // So does the lobby of their rematch.
    ada.rest(12);
    // The hole is ended on the server, which brings up the button that leads to the rematch.
    endHole(server, ada.user()->id, 1);
    ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("nextButton"); }, 15)) << ada.whatIsThere();
    ada.tap("nextButton", 0);
    ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty(); }, 15)) << ada.whatIsThere();
    // The link hangs as soon as there is a rematch. The lobby must open without waiting for an
    // answer, and the game must go on once the link is back.
    ada.link->weather().isHanging = true;
    EXPECT_TRUE(ada.shows(friendsLobbyScreen)) << ada.whatIsThere();
    ada.rest(8);
    ada.link->weather().isHanging = false;
    EXPECT_TRUE(ada.runUntil([&] { return ada.canTap("shootButton"); }, 40)) << ada.whatIsThere();
}

TEST_F(Invited, ToNothingByWhomTheyArePlaying) {
    beginMatch();
    const H2HMatch& match = runningMatchOf(server, ada.user()->id);
    // The comparison serves as an index: if side 0 is ada it is true, which picks side 1,
    // otherwise it is false and picks side 0.
    const std::string opponent = match.sides[match.sides[0].userId == ada.user()->id].userId;
    // The opponent becomes a friend first, so that the silence is due to the running match and not
    // to a stranger's invitation.
    befriend(ada, opponent);
    invites(opponent);
    EXPECT_FALSE(ada.runUntil([&] { return isInvited(); }, 3));
}

// On the course it says so for a moment, and not while they pull the ball.
TEST_F(Invited, WhileTheyAim) {
    beginMatch();
    invites(paddy.id);
    ASSERT_TRUE(ada.runUntil([&] { return isInvited(); }, 3));
    // Beginning the shot takes the invitation away within a second.
    ada.tap("shootButton", 0);
    EXPECT_TRUE(ada.runUntil([&] { return !isInvited(); }, 1)) << ada.whatIsThere();
}

// The parameter is a pointer to a method of Finger that tells whether the ball can be pulled now,
// so the same test runs for a swing and for a putt.
struct InvitedInAShot : Invited, testing::WithParamInterface<bool (Finger::*)() const> {};

TEST_P(InvitedInAShot, HearOfItAfterwards) {
    beginMatch();
    TouchingPlayer player(ada, [&] { ada.frame(); });
    const auto pullsBall = [&] { return (player.finger.*GetParam())(); };
    // The player acts until the wanted moment comes, and the comma makes each act count as "not
    // yet". As the moment is checked first, no act follows it and the shot is still to be made. A
    // putt comes only after other shots, hence the long limit.
    ASSERT_TRUE(ada.runUntil([&] { return pullsBall() || (player.act(), false); }, 200)) << ada.whatIsThere();
    invites(paddy.id);
    EXPECT_FALSE(ada.runUntil([&] { return isInvited(); }, 3));
    // This act makes the shot that was held back, and afterwards the invitation that waited is
    // shown.
    player.act();
    ASSERT_TRUE(ada.runUntil([&] { return isInvited(); }, 15)) << ada.whatIsThere();
    EXPECT_TRUE(ada.runUntil([&] { return !isInvited(); }, 6)) << "it goes by itself";
}
INSTANTIATE_TEST_SUITE_P(All, InvitedInAShot, testing::Values(&Finger::canSwing, &Finger::canPutt));
