/*
 * Writes offers, letters and promo codes into the host's files while a phone is running, and
 * checks what the player can then buy, claim or redeem. The steps of a test build on each other:
 * entries with slips are written first and must give nothing, then a mended one must pay, and what
 * was given before has to survive the next write. Gems and redeemed coins are read from the
 * server's player, while letters and waiting gifts are read from the user that the phone holds.
 */
#include "HostsFiles.h"
#include "features/store/PromoCodeServiceApi.h"
#include "features/store/server/Rewards.h"

using namespace Game;

// What a host sells and gives: nobody pays for what they haven't seen, and nothing is lost by a slip.
struct HostsGifts : HostsFiles {
    const std::string adas = ada->user()->id;

    // Sends the code through the phone's own service and keeps the phone running until the answer
    // is there. Only a resolved call with promoCodeResult set counts as used, so a refusal and a
    // failed call both give false.
    bool uses(const std::string& code) {
        World::Scope inHand(ada->world);
        const auto redeemed = getService<PromoCodeServiceApi>().redeemPromoCode(code);
        redeemed.ifPossible();
        ada->runUntil([&] { return !redeemed.isPending(); });
        return redeemed.isResolved() && redeemed.value().promoCodeResult;
    }
    std::int64_t gems() { return server->player(adas).get<User>().globalProgress->premium; }
    // The entry is named "big-bag" on each call, so a second call replaces the offer instead of
    // adding one. The texts go into the JSON unescaped and must hold no quotes or backslashes.
    void writeOffer(const std::string& goods, const std::string& tag) {
        write(offers, fromNowOn("big-bag", R"({"goods": [")" + goods + R"("], "tag": {"en": ")" + tag +
                                               R"("}, "image": "/images/offers/noon.png"})"));
    }
};

TEST_F(HostsGifts, NobodyPaysForAnOfferThatTheyHaveNotSeen) {
    // She must be able to afford the offer, or an unchanged balance at the end would prove
    // nothing.
    ada->asServer([](ServerCall& call) {
        Reward purse;
        purse.things.premium = 1'000;
        giveReward(call, purse);
    });
    ada->tap("store", 3);
    EXPECT_FALSE(ada->findsText("Ten for the pond"));
    writeOffer("store.ballPack.still_pond.10", "Ten for the pond");
    EXPECT_TRUE(ada->findsText("Ten for the pond")) << "a new offer: " << ada->whatIsThere();
    const auto before = gems();
    ada->tap("price", 3);
    EXPECT_TRUE(ada->shows("ConfirmPurchaseModal")) << ada->whatIsThere();
    // The offer changes while the confirmation for the old one is open. Name and price stay the
    // same, so only the goods can tell the server that she agreed to something else.
    writeOffer("store.ballPack.night_train.10", "Ten for the night");  // at the same price
    ada->tap("price", 3);
    EXPECT_EQ(gems(), before);
    EXPECT_TRUE(ada->shows("store", "transaction-cancelled-not-avail-title")) << ada->whatIsThere();
    ada->tapText("common", "ok");
    EXPECT_TRUE(ada->canTap("price") && ada->findsText("Ten for the night")) << ada->whatIsThere();
    write(offers, "{}");
    EXPECT_FALSE(ada->findsText("Ten for the night")) << "it is taken out: " << ada->whatIsThere();
}

// A slip costs nobody their gift, whether it stands in the gift's name, in a member's name or beside both.
TEST_F(HostsGifts, AMisspeltGiftWaitsUntilItIsMended) {
    // The message data may be null, which counts as no letters.
    const auto lettersHad = [&] {
        const auto& letters = ada->user()->userMessageData;
        return letters ? letters->messages.size() : 0;
    };
    // Sums only the gifts that came as admin grants. Other rewards that wait to be claimed fail
    // the cast and don't disturb the count.
    const auto coinsWaiting = [&] {
        std::int64_t coins = 0;
        for (auto& grant : ada->user()->rewards->rewardsToClaim)
            if (auto* gift = dynamic_cast<const AdminRewardGrant*>(grant.get()))
                coins += Reward(gift->rewardItem).certainCoins();
        return coins;
    };
    // The file says "party" in small letters, so this also checks that the case of a typed code
    // doesn't matter.
    const auto redeem = [&] { return uses("PARTY"); };
    // Both texts are left open after a comma: what is added later brings the last key and the
    // closing brace.
    const std::string letter = R"({"players": [")" + adas + R"("], "header": {"en": "Hello"}, )",
                      code = R"({"code": "party", "config": {"id": "party", "redemptionRules": {"maxUses": 1}}, )";
    // The slips are, in turn, a reward that doesn't exist, a key with a wrong capital, and a
    // missing quote that makes the whole file unreadable as JSON.
    for (const char* slip :
         {R"("rewardId": "coin_large"})", R"("rewardID": "coins_large"})", R"("rewardId": coins_large"})"}) {
        write(letters, fromNowOn("party", letter + slip));
        EXPECT_EQ(lettersHad(), 0u) << slip;
    }
    const std::string mended = fromNowOn("party", letter + R"("rewardId": "coins_large"})");
    write(letters, mended);
    EXPECT_EQ(lettersHad(), 1u);
    const std::int64_t gift = coinsWaiting();
    EXPECT_GT(gift, 0);
    // This replaces the whole file, so the "party" series is gone for now. Its gift still waits,
    // and together with the new one that makes twice the amount.
    write(letters, fromNowOn("another", letter + R"("rewardId": "coins_large"})"));
    EXPECT_EQ(coinsWaiting(), 2 * gift);
    // The very same text comes back. If the letter were taken for a new one, three gifts would
    // wait here instead of two.
    write(letters, mended);
    EXPECT_EQ(coinsWaiting(), 2 * gift) << "its series was gone for a while";

    // The code allows a single use, so these refused attempts must not count as one. Otherwise the
    // mended code below would be refused too.
    for (const char* slip : {R"("rewards": ["coin_large"]})", R"("reward": ["coins_large"]})"}) {
        write(codes, fromNowOn("party", code + slip));
        EXPECT_FALSE(redeem()) << slip;
    }
    write(codes, fromNowOn("party", code + R"("rewards": ["coins_large"]})"));
    const std::int64_t before = server->player(adas).get<User>().globalProgress->virtualCoins;
    EXPECT_TRUE(redeem());
    EXPECT_GT(server->player(adas).get<User>().globalProgress->virtualCoins, before);
    EXPECT_FALSE(redeem()) << "once";
}

TEST_F(HostsGifts, ACodeIsUsedOnceUnlessTheHostWritesOtherwise) {
    // Each case has the rules as JSON and how many of four attempts should succeed: one without
    // any rules, two with maxUses 2, and all four with nothing but a cooldown.
    const struct {
        const char *code, *rules;
        int times;
    } cases[] = {{"ONCE", "{}", 1}, {"TWICE", R"({"maxUses": 2})", 2}, {"OFTEN", R"({"cooldownTime": "PT1S"})", 4}};
    // Joins the cases into one JSON object: the first brings the opening brace, the others a
    // comma, and the closing brace is added on writing.
    std::string all;
    for (auto& each : cases)
        all += std::string(all.empty() ? "{" : ", ") + "\"" + each.code + R"(": {"first": "2020-01-01T00:00:00Z", )" +
               R"("length": "P100000D", "entries": [{"code": ")" + each.code + R"(", "rewards": ["coins_small"], )" +
               R"("config": {"id": ")" + each.code + R"(", "redemptionRules": )" + each.rules + "}}]}";
    write(codes, all + "}");
    for (auto& each : cases) {
        int times = 0;
        // The two seconds of rest after each attempt outlast the cooldown of one second, so OFTEN
        // succeeds four times. A success adds 1 and a refusal 0.
        for (int i = 0; i < 4; ++i, ada->rest(2)) times += uses(each.code);
        EXPECT_EQ(times, each.times) << each.code << mistakes();
    }
}
