/*
 * Checks the rules of friendship through the service calls of clients, without any screen. A
 * `Golfer` acts by `enter` for a typed code and `does` for other calls; both then run the game for
 * half a second, so that answers and news arrive before `sees` reads the state as one word.
 * `TwoGolfers` puts two of them on one server, and the tests of residents set a single golfer
 * against the server's own players. Trophies, matches and deleted accounts are brought about
 * directly on the server by `asServer`.
 */
#include "account/UserCommands.h"
#include "engine/text/PlainText.h"
#include "features/h2h/MatchClient.h"
#include "features/h2h/server/ResidentOpponents.h"
#include "features/progression/Deeds.h"
#include "features/social/FriendEvents.h"
#include "features/social/FriendServiceApi.h"
#include "features/social/server/Friends.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "features/store/PromoCodeServiceApi.h"

// Friends by commands alone: each side as its own client sees it.
using namespace Game;

namespace {

// The constructor runs for a second, because `id` and `code` read user data that must have arrived
// by then; `TwoGolfers` asks for the ids right after construction.
struct Golfer : MatchClient {
    explicit Golfer(const std::string& name, Options options = {}) : MatchClient(name, std::move(options)) { run(1); }

    // The scope ends with this method. Plain reads may use the result directly, but calls that
    // talk to the server are made inside `speaks`, as `enter` and `does` do.
    FriendServiceApi& friends() {
        World::Scope asThisPlayer(world);
        return getService<FriendServiceApi>();
    }
    std::string id() { return user().id; }
    std::string code() { return user().referralUserData->code; }
    // As the friends' screen has it: "friend", "asks", "asked", "blocked" or nothing.
    std::string sees(const std::string& other) {
        // The first match wins. Whoever is neither friend nor part of a request gives an empty
        // text, and so does a blocked player without one.
        if (friends().isFriend(other)) return "friend";
        if (friends().hasReceivedFriendRequestFromUser(other)) return "asks";
        if (friends().hasSentFriendRequestToUser(other)) return "asked";
        return "";
    }
    std::string enter(const std::string& typed) {  // what the server says to it
        // Three outcomes stay apart: "none" if no answer came within the half second, an empty
        // text if the code was taken, and otherwise the server's error code.
        std::string answer = "none";
        speaks([&] {
            friends().consumeFriendReferralCode(typed).then(&listener, [&](const FriendServiceApi::Refusal& refusal) {
                answer = refusal ? refusal->errorCode : "";
            });
        });
        run(0.5);
        return answer;
    }
    void does(const std::function<void(FriendServiceApi&)>& what) {
        speaks([&] { what(friends()); });
        run(0.5);
    }
    bool seesOnline(const std::string& other) {
        // A player about whom no presence is known gives null here and counts as offline.
        const PresenceInfo* presence = friends().getCurrentPresenceInfos().get(other);
        return presence && presence->connected;
    }
};

struct TwoGolfers : testing::Test {
    // Members are built in the order of declaration: Ada first, since Bob joins her server, and
    // the ids below after both.
    Golfer ada{"Ada", {.frameTime = 0.05f}}, bob{"Bob", {.frameTime = 0.05f, .with = &ada}};
    std::string adas = ada.id(), bobs = bob.id();

    // Goes the way of a code and an accepted request, so afterwards Bob is also the one who
    // brought Ada, not just her friend.
    void becomeFriends() {
        ada.enter(bob.code());
        bob.does([&](auto& friends) { friends.acceptFriendRequest(adas); });
        ASSERT_EQ(ada.sees(bobs) + " " + bob.sees(adas), "friend friend");
    }
};

}

TEST_F(TwoGolfers, FindEachOtherByACode) {
    ASSERT_EQ(ada.code().size(), 6u);
    EXPECT_NE(ada.code(), bob.code());
    // Of the right length, but nobody's code. Ada's own code is refused next, and neither attempt
    // may enter a referrer.
    EXPECT_EQ(ada.enter("ACDEFG"), "INVALID_REFERRAL_CODE");
    EXPECT_NE(ada.enter(ada.code()), "");
    EXPECT_TRUE(ada.user().referralUserData->referrerUserId.empty());

    // Codes are taken in small letters too. One entry does two things: it sends a friend request
    // and makes Bob Ada's referrer.
    EXPECT_EQ(ada.enter(inLowerCase(bob.code())), "");
    EXPECT_EQ(ada.sees(bobs) + " " + bob.sees(adas), "asked asks");
    EXPECT_EQ(ada.user().referralUserData->referrerUserId, bobs);
    bob.does([&](auto& friends) { friends.acceptFriendRequest(adas); });
    EXPECT_EQ(ada.sees(bobs) + " " + bob.sees(adas), "friend friend");
    EXPECT_TRUE(ada.seesOnline(bobs) && bob.seesOnline(adas));
    EXPECT_NE(ada.enter(bob.code()), "");

    ada.does([&](auto& friends) { friends.removeFriend(bobs, false); });
    EXPECT_EQ(ada.sees(bobs) + bob.sees(adas), "");
    // Ada's entry sends a request, and Bob's meets it, so they are friends without anybody
    // accepting.
    ada.enter(bob.code()), bob.enter(ada.code());  // both have asked
    EXPECT_EQ(ada.sees(bobs) + " " + bob.sees(adas), "friend friend");
}

// By the window for codes of all kinds, and by a link that has opened the game.
TEST_F(TwoGolfers, FindEachOtherByWhateverTakesCodes) {
    std::string referrer;
    ada.speaks([&] {
        getService<PromoCodeServiceApi>()
            .redeemPromoCode(bob.code())
            .then(&ada.listener, [&](const RedeemPromoCodeResponse& response) {
                // The result for a player's code is optional in this answer, so it is tested
                // before use. If it is absent, `referrer` stays empty and the check below fails.
                if (response.referralCodeResult) referrer = response.referralCodeResult->referrerUserId;
            });
    });
    ada.run(0.5);
    EXPECT_EQ(referrer, bobs);
    EXPECT_EQ(ada.sees(bobs), "asked");

    Golfer eve("Eve", {.frameTime = 0.05f, .with = &ada});
    // The code goes along with the login command, as it does when a link opens the game. It must
    // have the same effect as typing it: a referrer and a request.
    eve.speaks([&] { getService<ConnectionServiceApi>().runCommand<UserLoginCommand>({bob.code()}); });
    eve.run(1);
    EXPECT_EQ(eve.player().get<User>().referralUserData->referrerUserId, bobs);
    EXPECT_EQ(bob.sees(eve.id()), "asks");
}

TEST_F(TwoGolfers, NobodyLearnsThatTheyWereBlocked) {
    ada.enter(bob.code());
    bob.does([&](auto& friends) { friends.declineFriendRequest(adas, true); });
    EXPECT_EQ(ada.sees(bobs) + bob.sees(adas), "");
    // Ada gets the answer of a normal request and sees "asked", while Bob sees nothing. The joined
    // text "asked" proves both, since a visible request would make it "askedasks".
    EXPECT_EQ(ada.enter(bob.code()), "");  // as if nothing were
    EXPECT_EQ(ada.sees(bobs) + bob.sees(adas), "asked");
    // Bob's own entry lifts his block. Ada's hidden request has been kept all along, so they
    // become friends at once.
    EXPECT_EQ(bob.enter(ada.code()), "");  // Bob wants it after all
    EXPECT_EQ(ada.sees(bobs) + " " + bob.sees(adas), "friend friend");
}

// The other one is quicker while the player reads the question.
TEST_F(TwoGolfers, ABlockAlsoHoldsForWhoHasJustGone) {
    becomeFriends();
    ada.does([&](auto& friends) { friends.removeFriend(bobs, false); });
    // Ada has already ended the friendship, so there is no friend left to remove. The block must
    // be stored all the same, and her next request stays hidden.
    bob.does([&](auto& friends) { friends.removeFriend(adas, true); });
    ada.enter(bob.code());
    EXPECT_EQ(bob.sees(adas), "");

    bob.does([&](auto& friends) { friends.unblockFriendRequest(adas, {}, ""); });
    // The same race with a request: after the block is lifted, Ada withdraws hers before Bob
    // declines it. He blocks somebody who no longer asks, and that must hold too.
    ada.does([&](auto& friends) { friends.cancelFriendRequest(bobs); });
    bob.does([&](auto& friends) { friends.declineFriendRequest(adas, true); });
    ada.enter(bob.code());
    EXPECT_EQ(bob.sees(adas), "");
}

TEST_F(TwoGolfers, SeeWhoIsThere) {
    becomeFriends();
    ada.link->weather().isDown = true;
    ada.link->cutSockets();
    // 20 seconds without a connection do not count as leaving, while the 35 further down do, so
    // the server's patience has to end between the two.
    bob.run(20);
    EXPECT_TRUE(bob.seesOnline(adas)) << "a short cut is nobody's business";
    ada.link->weather().isDown = false;
    ada.runUntil([&] { return ada.player().isConnected(); });
    // Runs well past that patience, so that a countdown begun by the cut cannot still mark her as
    // gone after her return.
    ada.run(40);
    EXPECT_TRUE(bob.seesOnline(adas));

    auto showsHerself = [&](bool isOn) {
        ada.speaks([&] {
            ada.user().clientSettings->showOnlineStatus = isOn;
            getService<UserServiceApi>().updateClientSettings(ada.user().clientSettings);
        });
        ada.run(3);
    };
    showsHerself(false);
    EXPECT_FALSE(bob.seesOnline(adas));
    showsHerself(true);
    EXPECT_TRUE(bob.seesOnline(adas));

    const Instant leaves = ada.server.now();
    ada.link->weather().isDown = true;
    ada.link->cutSockets();
    bob.run(35);
    EXPECT_FALSE(bob.seesOnline(adas));
    // Although Bob learns of it later, `lastSeen` must be the time at which the connection broke,
    // within 5 seconds, and not the time at which the server gave up waiting.
    EXPECT_LT(bob.friends().getCurrentPresenceInfos().at(adas).lastSeen - leaves, 5s);
}

// Ada comes at minutes 0, 20 and 31.
TEST_F(TwoGolfers, AreAnnouncedOnceInHalfAnHour) {
    becomeFriends();
    std::vector<std::string> announced;
    // The callback does nothing, as `comes` collects the logins itself. Taking them also marks
    // them as seen, so each is counted once.
    const auto subscription = bob.speaks([&] { return bob.friends().subscribeForFriendLogin([] {}); });
    auto comes = [&](bool isThere) {
        ada.link->weather().isDown = !isThere;
        ada.link->cutSockets();
        if (isThere) ada.startAnew();
        // 40 seconds away are enough to count as gone; after a return 5 suffice for the news to
        // reach Bob.
        ada.run(isThere ? 5 : 40);
        for (auto& id : subscription->getLoginsAndMarkSeen()) announced.push_back(id);
    };
    comes(false), comes(true);
    EXPECT_EQ(announced, std::vector{adas});
    // The waits allow for the time `comes` takes. From one arrival to the next it is 5 + 1150 + 40
    // = 1195 seconds, about 20 minutes, and then 5 + 615 + 40 = 660, or 11. The third arrival is
    // 31 minutes after the first but only 11 after the second, so the half hour runs from the last
    // announcement and not from the last arrival.
    ada.run(20 * 60 - 50), comes(false), comes(true);
    EXPECT_EQ(announced, std::vector{adas});
    ada.run(11 * 60 - 45), comes(false), comes(true);
    EXPECT_EQ(announced, (std::vector{adas, adas}));
    EXPECT_EQ(ada.failure() + bob.failure(), "");
}

TEST_F(TwoGolfers, WhoeverBroughtAFriendGetsTheBagOnce) {
    ada.enter(bob.code());
    auto waiting = [&] {
        std::string from;
        // Other kinds of grants give null in the cast and are passed over. Each bag adds its
        // sender's id, so a second one would show as the id twice.
        for (auto& grant : bob.player().get<User>().rewards->rewardsToClaim)
            if (auto* sent = dynamic_cast<const SentReferralRewardGrant*>(grant.get())) from += sent->userId + " ";
        return from;
    };
    auto winTrophies = [&](int trophies) {
        ada.asServer([&](ServerCall& call) {
            // Trophies are written directly, and the played match makes the server look at them.
            // At 29 Bob gets nothing, at 30 one bag, and at 40 no other.
            call.player.change<User>().h2hUserData->getTourEntry(1).trophies = trophies;
            call.server.tell(call, MatchPlayed{});
        });
    };
    EXPECT_EQ(std::ranges::count(ada.player().get<User>().rewards->rewardsToClaim, GrantReason::acceptedReferralBonus,
                                 &RewardGrant::reason),
              1)
        << "one for who comes";
    winTrophies(29);
    EXPECT_EQ(waiting(), "");
    winTrophies(30), winTrophies(40);
    EXPECT_EQ(waiting(), adas + " ");
}

TEST_F(TwoGolfers, GoWithTheirAccounts) {
    becomeFriends();
    // Removing the account must also clear the friendship on the side of the one who stays.
    bob.asServer([&](ServerCall& call) { call.server.removePlayer(call.server.player(adas)); });
    EXPECT_EQ(bob.sees(adas), "");
}

// Bob came by Ada's code, and Eve by Bob's. Nothing of him stays with them, and Eve gets no second bag for a new friend.
TEST_F(TwoGolfers, LeaveNoTraceWithThoseWhoCameByACode) {
    Golfer eve("Eve", {.frameTime = 0.05f, .with = &ada});
    EXPECT_EQ(bob.enter(ada.code()) + eve.enter(bob.code()), "");
    // Returns a copy of the data as it is at each call, so the checks after the removal see the
    // new state.
    const auto dataOf = [](Golfer& who) { return *who.player().get<User>().referralUserData; };
    EXPECT_EQ(dataOf(ada).invitedUserIds, std::vector{bobs});
    ada.asServer([&](ServerCall& call) { call.server.removePlayer(call.server.player(bobs)); });
    EXPECT_TRUE(dataOf(ada).invitedUserIds.empty());
    EXPECT_EQ(dataOf(eve).referrerUserId, "");
    const auto bags = [&] { return eve.player().get<User>().rewards->rewardsToClaim.size(); };
    const auto before = bags();
    // Eve's referrer is empty again, so the server takes a new code from her. The number of her
    // rewards must not grow, because she had her bag for Bob's code.
    EXPECT_EQ(eve.enter(ada.code()), "");
    EXPECT_EQ(bags(), before);
}

TEST(ResidentFriends, AskWhomTheyHaveMetTwiceAndAnswerWithinMinutes) {
    Golfer ada("Ada", {.frameTime = 0.1f});
    const auto& all = allResidents(ada.server);
    const std::string first = all[7].id, second = all[8].id, third = all[9].id;
    auto meets = [&](const std::string& resident) {
        ada.asServer([&](ServerCall& call) { call.server.tell(call, MatchPlayed{.opponentId = resident}); });
    };
    // One match is not enough, even after five minutes. The second one below makes `first` ask,
    // while `second`, also met twice, has to wait because a resident has asked that day.
    meets(first), ada.run(300);
    EXPECT_EQ(ada.sees(first), "");
    meets(first), meets(second), meets(second), ada.run(300);
    EXPECT_EQ(ada.sees(first), "asks");
    EXPECT_EQ(ada.sees(second), "") << "one a day";
    ada.does([&](auto& friends) { friends.acceptFriendRequest(first); });
    EXPECT_EQ(ada.sees(first), "friend");

    ada.does([&](auto& friends) { friends.sendFriendRequest(third); });
    EXPECT_EQ(ada.sees(third), "asked");
    // Here the player asks a resident they have never met, who accepts by themselves within three
    // minutes.
    EXPECT_TRUE(ada.runUntil([&] { return ada.sees(third) == "friend"; }, 180));

    ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentComesOnline{first, 60s}); }, 2);
    EXPECT_TRUE(ada.seesOnline(first));
    EXPECT_EQ(ada.failure(), "");
}

// Neither whom the player has just met nor whom they have blocked is the next opponent.
TEST(ResidentFriends, AreNotSoughtOutAgain) {
    Golfer ada("Ada", {.frameTime = 0.1f});
    const auto opponents = [&] {  // who would come in the next seconds, and how often
        std::map<std::string, int> times;
        // The choice changes with time, so it is sampled 150 times at steps of 0.1 seconds, 15
        // seconds in all.
        for (int i = 0; i < 150; ++i) ada.run(0.1f), ++times[residentFor(ada.server, ada.id(), 1)];
        return times;
    };
    std::vector<std::pair<int, std::string>> often;
    for (auto& [id, times] : opponents()) often.emplace_back(times, id);
    // Pairs sort by count first, so the residents who come most often stand in front.
    std::ranges::sort(often, std::greater());
    // Even the second of them must have come at least four times. Otherwise their absence later
    // could be mere chance.
    ASSERT_GT(often.at(1).first, 3);
    const std::string met = often[0].second, blocked = often[1].second;
    ada.asServer([&](ServerCall& call) { call.server.tell(call, MatchPlayed{.opponentId = met}); });
    // They were never friends; the call is used for its second argument, which blocks.
    ada.does([&](auto& friends) { friends.removeFriend(blocked, true); });
    const auto later = opponents();
    EXPECT_FALSE(later.contains(met) || later.contains(blocked));
}
