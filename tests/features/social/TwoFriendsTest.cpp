#include "../../RandomUser.h"
#include "../h2h/EndedHole.h"
#include "../h2h/PhoneInMatch.h"
#include "../h2h/TouchingPlayer.h"
#include "Befriend.h"
#include "core/text/Translation.h"
#include "features/social/FriendWindows.h"
#include "features/social/SocialUserData.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"

// What two friends do in two windows: each shot is played by touches.
using namespace Game;

namespace {

struct TwoFriends : testing::Test {
    Phone ada, bob{{.with = &ada}};
    const std::string adas = ada.user()->id, bobs = bob.user()->id;
    std::optional<TouchingPlayer> adasHand, bobsHand;

    TwoFriends() {
        befriend(ada, bobs);
        takeInHand();
    }
    void takeInHand() {
        const auto frame = [this] { ada.frame(); };
        adasHand.emplace(ada, frame), bobsHand.emplace(bob, frame);
        bobsHand->strength = 0.5f;  // Bob needs more strokes
    }
    std::int64_t coinsOf(Phone& phone) { return phone.onServer().get<User>().globalProgress->virtualCoins; }
    int trophiesOf(Phone& phone) {
        const auto matches = phone.onServer().get<User>().h2hUserData;
        return matches ? matches->getTotalTrophies() : 0;
    }
    // Each of Bob's strokes comes after Ada's, so Bob is still in the match when Ada's ball drops.
    bool isBobSlow = false;
    bool isBobsTurn() {
        H2HMatch* match = isBobSlow ? matchPlayedBy(ada.server, adas) : nullptr;
        return !match || match->sideOf(bobs)->strokes() < match->sideOf(adas)->strokes();
    }
    // Both play on until it is so.
    bool playUntil(const std::function<bool()>& isTrue, double atMost = 900) {
        for (const double end = ada.world.time.real + atMost; ada.world.time.real < end; ada.frame()) {
            if (isTrue()) return true;
            for (auto* hand : {&*adasHand, &*bobsHand})
                if (hand->isOnHole() && !isTrue() && (hand == &*adasHand || isBobsTurn())) hand->act();
        }
        return isTrue();
    }
    bool areAtResults() { return adasHand->isAtResults() && bobsHand->isAtResults(); }
    std::string report() { return ada.whatIsThere() + " |" + bob.whatIsThere(); }
};

}

// From the invitation to the last putt. Then once more: this time Ada's game is killed after the last putt, while Bob
// still plays. It leads Ada back, who sees how it ends.
TEST_F(TwoFriends, PlayAMatchToItsEndAndAnother) {
    const std::int64_t adaHad = coinsOf(ada), together = adaHad + coinsOf(bob);
    const int trophies = trophiesOf(ada) + trophiesOf(bob);
    ada.tap("friends", 2);
    ada.tap("challengeButton", 2);
    ada.tap("playFlag", 2);
    bob.tap("acceptButton", 0);
    ASSERT_TRUE(playUntil([this] { return areAtResults(); })) << report();
    EXPECT_GT(adasHand->played, 1);
    EXPECT_EQ(adasHand->played, bobsHand->seen);
    ada.rest(8);
    EXPECT_GT(coinsOf(ada), adaHad) << "she has won the purse";
    EXPECT_EQ(coinsOf(ada) + coinsOf(bob), together);
    EXPECT_EQ(trophiesOf(ada) + trophiesOf(bob), trophies);

    for (Phone* phone : {&ada, &bob}) phone->tap("nextButton", 0);
    isBobSlow = true;
    ASSERT_TRUE(playUntil([this] {
        H2HMatch* match = matchPlayedBy(ada.server, adas);
        return match && match->sideOf(adas)->isHoled && !match->holeEndsAt;
    })) << report();
    isBobSlow = false;
    adasHand.reset();
    ada.killAndStart();
    takeInHand();
    EXPECT_TRUE(ada.runUntil([this] { return !matchOf(ada).empty(); }, 10)) << "the start leads back: " << report();
    ASSERT_TRUE(playUntil([this] { return areAtResults(); })) << report();
    ada.rest(8);
    const auto stats = ada.onServer().get<User>().friendChallenge;
    ASSERT_TRUE(stats && stats->stats.get(bobs));
    EXPECT_EQ(stats->stats.get(bobs)->wins, 2);
    EXPECT_EQ(coinsOf(ada) + coinsOf(bob), together);
    for (Phone* phone : {&ada, &bob}) {
        phone->tap("quietButton", 4);
        if (!phone->canTap("friends")) phone->tap("PrimaryButton", 3);  // how the winner stands in the league
        EXPECT_TRUE(phone->shows(friendsScreen)) << phone->whatIsThere();
    }
}

// A friend who comes online while somebody plays disturbs nobody, and is old news afterwards. The next one is told of
// at home.
TEST(FriendsLogin, IsNotToldDuringASwing) {
    Phone ada;
    std::vector<const Resident*> friends;  // who are away, and come when they are called
    for (auto& each : allResidents(ada.server))
        if (friends.size() < 2 && !each.isUp(ada.server.now()) && !each.isUp(ada.server.now() + 5min))
            friends.push_back(&each);
    for (auto* each : friends) befriend(ada, each->id);
    auto comes = [&](int number) {
        ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentComesOnline{friends[number]->id}); }, 0);
    };
    auto isTold = [&](int number) {
        World::Scope inHand(ada.world);
        return ada.findsText(
            translate("notification", "friend-is-onlineNotification", {{"name", friends[number]->name}}));
    };
    TouchingPlayer player(ada, [&] { ada.frame(); });
    ada.play("headToHeadButton");
    ada.tap("playFlag", 0);
    ASSERT_TRUE(ada.runUntil([&] { return player.finger.canAim(); }, 60)) << ada.whatIsThere();
    player.finger.shoot();
    ASSERT_TRUE(ada.runUntil([&] { return player.finger.canSwing(); }, 10));
    player.finger.take(*ada.world.find<FullSwingUI>());
    player.finger.pullTo({0, -200});
    comes(0);
    EXPECT_FALSE(ada.runUntil([&] { return isTold(0); }, 6)) << "while the ball is in her hand";
    player.finger.letGo();
    EXPECT_FALSE(ada.runUntil([&] { return isTold(0); }, 4)) << "while it flies";

    endHole(ada.server, ada.user()->id, 1);
    ada.runUntil([&] { return ada.canTap("quietButton"); }, 20);
    ada.tap("quietButton", 3);
    ada.press(Key::Back);
    comes(1);
    EXPECT_TRUE(ada.runUntil([&] { return isTold(1); }, 15)) << ada.whatIsThere();
}

// At each start some are online already; only who comes after that is announced.
TEST(FriendsLogin, IsToldOfThoseWhoComeAfterThePlayer) {
    Phone ada;
    std::vector<const Resident*> there;
    const Resident* away = nullptr;
    for (auto& each : allResidents(ada.server)) {
        const bool isUp = each.isUp(ada.server.now());
        if (isUp != each.isUp(ada.server.now() + 5min)) continue;
        if (!isUp) away = &each;
        if (isUp && there.size() < 3) there.push_back(&each);
    }
    for (auto* each : there) befriend(ada, each->id);
    befriend(ada, away->id);
    auto isTold = [&](const Resident* friendOfHers) {
        return ada.findsText(translate("notification", "friend-is-onlineNotification", {{"name", friendOfHers->name}}));
    };
    ada.rest(30);  // they are announced as new friends
    ada.killAndStart();
    EXPECT_FALSE(ada.runUntil([&] { return std::ranges::any_of(there, isTold); }, 15)) << ada.whatIsThere();
    ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentComesOnline{away->id}); }, 0);
    EXPECT_TRUE(ada.runUntil([&] { return isTold(away); }, 10)) << ada.whatIsThere();
}

// Two friends invite each other in a hurry, and touch whatever else there is: each may do anything while the other
// accepts, pays, leaves or ends the friendship.
TEST(RandomUse, OfTwoFriends) {
    static const std::vector<std::string> ways{"challengeButton", "playFlag", "acceptButton", "priceButton",
                                               "okButton"};
    eachRandomUser([](RandomUser& they) {
        Phone ada, bob({.with = &ada});
        auto hurry = [&](Phone& phone) {
            std::vector<std::string> open;
            std::ranges::copy_if(ways, std::back_inserter(open), [&](auto& way) { return phone.canTap(way); });
            if (open.empty() && they.random.between(0, 2)) return phone.press(Key::Back);
            if (open.empty() || they.random.between(0, 6) == 0) return they.touchSomething(phone);
            const std::string& way = open[std::size_t(they.random.between(0, int(open.size())))];
            they.story += way + ", ";
            phone.tap(way, they.random.unit() < 0.5f ? 0.05 : 1);
        };
        for (int step = 0; step < 100; ++step) {
            if (!ada.onServer().get<FriendData>().isFriend(bob.user()->id)) befriend(ada, bob.user()->id);
            Phone& phone = they.random.between(0, 2) ? ada : bob;
            they.story += &phone == &ada ? "A:" : "B:";
            if (they.isHome(phone)) phone.tap("friends");
            if (they.random.between(0, 8) == 0 && matchPlayedBy(phone.server, phone.user()->id))
                endHole(phone.server, phone.user()->id, 1), they.story += "(holed)";
            if (they.random.between(0, 12) == 0) phone.link->weather().messagesUntilCut = they.random.between(1, 4);
            hurry(phone);
        }
        for (Phone* phone : {&ada, &bob}) {
            phone->link->weather() = {};
            if (matchPlayedBy(phone->server, phone->user()->id)) endHole(phone->server, phone->user()->id, 1);
        }
        ada.rest(600);
        for (Phone* phone : {&ada, &bob}) they.goHome(*phone);
        they.expectNoErrors();
    });
}

// A game that was put aside goes on without a new start.
TEST_F(TwoFriends, AreOnlineAgainAfterAMinuteAway) {
    constexpr float away = 60, each = 0.25f, patience = 8;  // seconds: between two steps of the server; a silent socket
    const auto isOnline = [this] { return presenceOf(ada.server, adas).connected; };
    const auto putAside = [this](bool isAside) {
        World::Scope inHand(ada.world);
        ada.world.pause(isAside);
    };
    ASSERT_TRUE(isOnline());
    const Instant begin = ada.world.clock().utc();
    putAside(true);
    for (float passed = 0; passed < away; passed += each) {
        ada.server.step(begin + seconds(passed));
        if (passed == patience) ada.link->cutSockets();
    }
    EXPECT_FALSE(isOnline());
    putAside(false);
    ada.world.focus(true);
    ada.world.frame(away);
    ada.rest(5);
    EXPECT_TRUE(isOnline());
}
