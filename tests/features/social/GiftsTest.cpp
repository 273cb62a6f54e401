/*
 * Two players on one server exchange gifts through the client's gift service, and later tests do
 * the same with residents and by touches in the windows. The service answers some time after a
 * call, so a helper gathers each answer as text, lets time run and hands the text over for
 * comparison. Friendships are written straight into the server's data, one side at a time. Coins
 * and pending gifts are then checked on both sides, since accepting a gift also sends one back.
 */
#include "../../Phone.h"
#include "../clubs/ClubVisit.h"
#include "Befriend.h"
#include "account/server/Newcomers.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/social/FriendData.h"
#include "features/social/GiftServiceApi.h"
#include "features/social/gifts/FriendSelectorController.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "ui/views/UIManager.h"

// Gifts between friends, as both their documents have them.
using namespace Game;

namespace {

// The tests count their waits from this fixed moment, so whether a gift is due does not depend on
// the day they run.
const Instant morning = *readInstant("2026-06-01T09:00:00Z");
constexpr auto aDay = std::chrono::hours(24);

struct Giver : ClubVisit {
    using ClubVisit::ClubVisit;

    std::int64_t coins() { return player().get<User>().globalProgress->virtualCoins; }
    // This asks through the client's service. A user without gift data yields an empty
    // GiftUserData, so tests can look at pendingGifts without a check for null.
    GiftUserData gifts() {
        const auto known = speaks([] { return getService<UserServiceApi>().getUser()->giftUserData; });
        return known ? *known : GiftUserData();
    }
    // Only this player's own list gets the entry. A friendship that holds both ways needs a second
    // call from the other side, as the fixture makes it.
    void befriend(const std::string& id) {
        asServer([&](ServerCall& call) {
            call.player.change<FriendData>().friends[id] = Friend{.createTime = call.server.now(), .friendId = id};
        });
    }
    // The other player's list keeps its entry, so a friendship can be ended by one side alone.
    void forget(const std::string& id) {
        asServer([&](ServerCall& call) { call.player.change<FriendData>().friends.erase(id); });
    }
    // "10 -> 10": what came from each friend and went to them, or why nothing did.
    std::string told;
    // Both service calls give the same kind of result, so one handler serves them. Each friend
    // adds one word and a space to the text: an error code, or the coins received and sent, where
    // a gift that is absent counts as 0. A first gift of 10 thus reads "0->10 ". Nothing is
    // written before the answer arrives, so callers must let time run.
    void send(const std::vector<std::string>& ids, bool areFirst) {
        speaks([&] {
            auto& service = getService<GiftServiceApi>();
            (areFirst ? service.sendInitialGifts(ids) : service.acceptAndSend(ids))
                .then(&listener,
                      [this](const GiftResults& results) {
                          for (auto& [id, each] : results)
                              told += each.exception
                                          ? each.exception->errorCode + " "
                                          : std::to_string(each.receivedGift ? each.receivedGift->coins : 0) + "->" +
                                                std::to_string(each.sentGift ? each.sentGift->coins : 0) + " ";
                      })
                .ifPossible();
        });
    }
    // Half a second lets the answer come in. The exchange empties the text as it returns it, so
    // one answer never runs into the next.
    std::string answer() {
        run(0.5);
        return std::exchange(told, "");
    }
    std::string sendFirst(const std::vector<std::string>& ids) { return send(ids, true), answer(); }
    std::string accept(const std::vector<std::string>& ids) { return send(ids, false), answer(); }
};

struct Gifts : testing::Test {
    // The order of these members matters: bob is built from ada, and the ids and the coins at the
    // start are read from both once they exist.
    Giver ada{"Ada", morning}, bob{"Bob", ada};
    const std::string adas = ada.id(), bobs = bob.id();
    const std::int64_t adaHad = ada.coins(), bobHad = bob.coins();
    Gifts() {
        ada.befriend(bobs), bob.befriend(adas);
        for (auto& id : {adas, bobs}) Newcomers::remove(ada.server, id);
    }
};

}

TEST_F(Gifts, EachBringsTheNextOne) {
    // One call may name several friends, and each has its own outcome: the stranger is refused
    // while bob's gift still goes out.
    EXPECT_EQ(ada.sendFirst({bobs, "nobody"}), "0->10 NOT_A_FRIEND ");
    EXPECT_EQ(ada.sendFirst({bobs}), "ALREADY_SENT ");
    // Sending is free for the giver. The coins are paid to the receiver, and only when the gift is
    // accepted.
    EXPECT_EQ(ada.coins(), adaHad);
    ASSERT_EQ(bob.gifts().pendingGifts.size(), 1u);

    // Accepting does two things at once: bob gets his 10 coins, and a gift of 10 goes back to ada.
    // The second attempt finds nothing and must not pay again.
    EXPECT_EQ(bob.accept({adas}), "10->10 ");
    EXPECT_EQ(bob.accept({adas}), "NO_GIFT ");
    EXPECT_EQ(bob.coins(), bobHad + 10);
    EXPECT_TRUE(bob.gifts().pendingGifts.empty());

    // The gift sent back is already listed at ada's, though she cannot take it yet. Being pending
    // and being due are different things.
    ASSERT_EQ(ada.gifts().pendingGifts.size(), 1u);
    EXPECT_EQ(ada.accept({bobs}), "NO_GIFT ") << "it is due tomorrow";
    // The ten minutes cover the time that the steps above took, since the gift back was sent a
    // little later than morning.
    passTimeUntil(*ada.clock, morning + aDay + 10min);
    ada.run(1);
    // A refusal for want of friendship must not use up the gift: it stays pending, and pays as
    // usual once ada has bob in her list again.
    ada.forget(bobs);
    EXPECT_EQ(ada.accept({bobs}), "NOT_A_FRIEND ");
    EXPECT_EQ(ada.gifts().pendingGifts.size(), 1u) << "it stays as it is";
    ada.befriend(bobs);
    EXPECT_EQ(ada.accept({bobs}), "10->10 ");
    // Of four calls that ada made to send or accept since the first gift, one paid, so she is up
    // by exactly 10.
    EXPECT_EQ(ada.coins(), adaHad + 10);
}

TEST_F(Gifts, GoWithTheAccount) {
    ada.sendFirst({bobs}), bob.accept({adas});
    ada.forget(bobs), bob.forget(adas);  // also if they are no friends any more
    ASSERT_TRUE(bob.gifts().hasExchangedWith(adas));
    // Neither has the other in the list of friends by now, so removing the account has to find
    // bob's record of the exchange without help from those lists.
    bob.asServer([&](ServerCall& call) { call.server.removePlayer(call.server.player(adas)); });
    EXPECT_FALSE(bob.gifts().hasExchangedWith(adas));
}

// Two taps in a hurry, and a link that is cut at each of the messages around them.
TEST_F(Gifts, ArePaidOnceWhateverHappensToTheLink) {
    // Each round cuts the link one message later than the round before, so the cut falls before,
    // between and after the requests and their answers.
    for (int messages = 1; messages <= 8; ++messages) {
        SCOPED_TRACE(messages);
        const std::int64_t before = bob.coins();
        // Ada's gifts are cleared as well. Otherwise the gift that bob sent back in the last round
        // would still be there when hers are counted below.
        ada.asServer([&](ServerCall& call) { call.player.change<User>().giftUserData = nullptr; });
        bob.asServer([&](ServerCall& call) {
            auto gifts = std::make_shared<GiftUserData>();
            gifts->pendingGifts = {{adas, 10, morning}};
            call.player.change<User>().giftUserData = call.sideband().giftUserData = gifts;
        });
        // The cut is set right before the two calls, so that the count starts with their messages
        // and not with the preparation.
        bob.link->weather().messagesUntilCut = messages;
        bob.send({adas}, false), bob.send({adas}, false);
        // Each result ends in one space, so two spaces mean that both calls were answered. The
        // wait is open, because a link that was cut needs longer than the half second in answer().
        EXPECT_TRUE(bob.runUntil([&] { return std::ranges::count(bob.told, ' ') == 2; })) << bob.report();
        // Whichever message is lost, a repeated request must get the result of the first try, and
        // only the second tap hears that no gift is left.
        EXPECT_EQ(std::exchange(bob.told, ""), "10->10 NO_GIFT ");
        // Two more seconds give a late repetition the chance to show up as a second payment or a
        // second gift.
        bob.run(2);
        EXPECT_EQ(bob.coins(), before + 10);
        EXPECT_EQ(ada.gifts().pendingGifts.size(), 1u);
    }
}

TEST_F(Gifts, ResidentsAnswerThem) {
    const std::string robin = allResidents(ada.server).at(7).id;
    ada.befriend(robin);
    EXPECT_EQ(ada.sendFirst({robin}), "0->10 ");
    // The resident's gift in return has to be due as well, so more than two days pass before ada
    // accepts.
    passTimeUntil(*ada.clock, morning + 2 * aDay + 1h);
    ada.run(1);
    EXPECT_EQ(ada.accept({robin}), "10->10 ");
    EXPECT_EQ(ada.coins(), adaHad + 10);

    const std::string wren = allResidents(ada.server).at(8).id;
    ada.befriend(wren);
    // Here the server makes the resident send at once. Ada has sent wren nothing before, and still
    // her acceptance sends 10 back.
    ada.asServer([&](ServerCall& call) { call.server.tell(call, ResidentSendsGift{wren}); });
    EXPECT_EQ(ada.accept({wren}), "10->10 ");
}

// By touches: those with whom nothing was ever exchanged, found by their names. One of whom nobody knows a name does
// not keep the others away.
TEST(FriendSelector, SendsFirstGiftsToWhomeverIsChosen) {
    Phone phone;
    const auto& all = allResidents(phone.server);
    std::vector<std::string> ids{"nobody"};
    for (int i = 0; i < 5; ++i) ids.push_back(all[std::size_t(i)].id);
    phone.asServer([&](ServerCall& call) {
        // The friends are written without the usual steps of a befriending, so tellFriends has to
        // bring the list to the phone afterwards.
        for (auto& id : ids) call.player.change<FriendData>().friends[id].friendId = id;
        tellFriends(call.player);
    });
    // The gift data may be null as long as nothing was sent, which counts as 0.
    auto sent = [&] {
        const auto& gifts = phone.onServer().get<User>().giftUserData;
        return gifts ? int(gifts->sentInitialGiftUserIds.size()) : 0;
    };
    {
        World::Scope inHand(phone.world);
        loadWindow(friendSelectorModal);
    }
    ASSERT_TRUE(phone.shows(friendSelectorModal)) << phone.whatIsThere();
    phone.write("inputField", "zzz");
    EXPECT_TRUE(phone.shows("social", "friends-no-match"));
    // The name is typed in small letters to show that the search does not depend on case.
    phone.write("inputField", inLowerCase(all[2].name));
    phone.tap("friendLeft");
    phone.tapText("social", "send");
    EXPECT_EQ(sent(), 1) << phone.whatIsThere();
    // With the search emptied, select-all reaches the four named residents that are left: 1 + 4 =
    // 5. The friend without a name is not among them, and the list is empty afterwards.
    phone.write("inputField", "");
    phone.tapText("social", "select-all");
    phone.tapText("social", "send");
    EXPECT_EQ(sent(), 5) << phone.whatIsThere();
    EXPECT_TRUE(phone.shows("social", "friends-empty"));
}

// One of two friends has ended the friendship a moment ago.
TEST(FriendSelector, SaysWhoIsNoFriendAnyMore) {
    Phone phone;
    const auto& all = allResidents(phone.server);
    befriend(phone, all[0].id), befriend(phone, all[1].id);
    {
        World::Scope inHand(phone.world);
        loadWindow(friendSelectorModal);
    }
    phone.tapText("social", "select-all");
    // The friend is erased after the choice and on the server only, so the phone still has both
    // selected and learns of it from the answer.
    phone.onServer().change<FriendData>().friends.erase(all[0].id);
    phone.tapText("social", "send");
    EXPECT_TRUE(phone.findsText(translate("social", "not-friends", {{"names", all[0].name}}))) << phone.whatIsThere();
    // The refusal of one does not hold up the gift to the other, so one id is recorded as sent.
    EXPECT_EQ(phone.onServer().get<User>().giftUserData->sentInitialGiftUserIds.size(), 1u);
}

// In the friends' screen: one, then all others, then nothing is left.
TEST(GiftsByTouches, AreAcceptedSinglyAndTogether) {
    Phone phone;
    const auto& all = allResidents(phone.server);
    for (int i = 0; i < 3; ++i) {
        befriend(phone, all[std::size_t(i)].id);
        phone.asServer([&](ServerCall& call) { call.server.tell(call, ResidentSendsGift{all[std::size_t(i)].id}); });
    }
    auto coins = [&] { return phone.onServer().get<User>().globalProgress->virtualCoins; };
    const std::int64_t before = coins();
    phone.tap("friends");
    phone.tapText("friends", "tab-gifts");
    // Three residents sent 10 each, hence 30.
    EXPECT_TRUE(phone.textOf("rewardSummaryLabel").starts_with("Gifts: 3, together 30")) << phone.whatIsThere();
    phone.tapText("social", "accept");
    EXPECT_EQ(coins(), before + 10) << phone.whatIsThere();
    // One gift was taken singly, so this takes the other two: 10 + 20 = 30 in all. A gift paid
    // twice would show as 40.
    phone.tapText("social", "accept-all");
    EXPECT_EQ(coins(), before + 30) << phone.whatIsThere();
    EXPECT_TRUE(phone.shows("social", "no-gifts"));
}
