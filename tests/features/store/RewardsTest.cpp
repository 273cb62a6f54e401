/*
 * Gives rewards, grants and prices to a signed-in player through server calls and checks what
 * becomes of their holdings. Winner starts a tally from the server's document once it is set up;
 * from then on only the ThingsWon deeds it hears change that tally. A gift is right when tally,
 * document and the client's user agree, so a thing given but not told, told twice or not sent to
 * the client shows as a difference. The remaining tests check amounts drawn by chance, boosts,
 * payments and cards that a club has no room for.
 */
#include "features/store/server/Rewards.h"

#include "../../server/InCall.h"
#include "Tally.h"
#include "account/UserServiceApi.h"
#include "features/progression/Deeds.h"
#include "models/GameDataServiceApi.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

// A player, and the tally of what they were told to have won.
struct Winner : LocalGame {
    enum class Kind { New, HasEverything };
    explicit Winner(Kind kind) {
        signInAs("Ada");
        run(0.5);
        // The document is filled before the login, so what the client gets at login already
        // includes it.
        if (kind == Kind::HasEverything) giveEverything();
        getService<UserServiceApi>().loginUser({});
        getService<GameDataServiceApi>().getGlobalGameData(false);
        run(1);
        // Heard only after the login, so deeds from before this point are not in the tally twice:
        // the holdings taken below include their effect already.
        server.hear<ThingsWon>([this](ServerCall&, const ThingsWon& won) {
            addThings(tally, won.things);
            add(tally, "trophies", won.trophies);
            deeds.push_back(won);
        });
        tally = holdings(document());
    }
    const User& document() { return player().get<User>(); }
    User& user() { return *getService<UserServiceApi>().getUser(); }

    // Brings the player to the upper limits: clubs on their last level, trophies just under the
    // maximum, and more coins than a signed 32-bit number holds (2,147,483,647). Rewards that
    // cannot be taken in full must then still be told as what was really added.
    void giveEverything() {
        const GlobalGameData& data = gameDataOf(server);
        User& user = player().change<User>();
        user.globalProgress->virtualCoins = 4'000'000'000;
        for (auto& [id, levels] : data.clubProgressionConfig)
            user.inventory->clubs[id] = std::make_shared<InventoryClub>(InventoryClub{id, levels.back()->level, 9});
        for (auto& [id, ball] : data.ballProgressionConfig)
            user.inventory->balls[id] = std::make_shared<InventoryBall>(InventoryBall{id, 99});
        for (auto& [id, pin] : data.pinProgressionConfig)
            user.inventory->pins[id] = std::make_shared<InventoryPin>(InventoryPin{id, 99});
        for (auto& [tour, config] : data.h2hConfig) {
            TourEntry& entry = user.h2hUserData->getTourEntry(tour);
            // One below the maximum leaves room for a single trophy, so a reward of several runs
            // into the limit.
            entry.trophies = entry.maxTrophies = config->maxTrophies - 1;
        }
    }
    // Compares the tally with the server's document and with the client's user. It runs no time
    // itself, so the change must have reached the client before the call.
    void expectTheSame(const std::string& after) {
        EXPECT_EQ(holdings(document()), tally) << after;
        EXPECT_EQ(holdings(user()), tally) << after << ", on the client";
    }

    Tally tally;
    std::vector<ThingsWon> deeds;
};

// Every reward of the game data, and one of each other kind that pages hand out.
std::vector<std::pair<std::string, Reward>> allRewards(const GlobalGameData& data) {
    // The string is a label for failure messages. The entries come from several source types, so
    // filling the list also goes through their conversions to Reward.
    std::vector<std::pair<std::string, Reward>> all;
    for (auto& [id, item] : data.rewards) all.emplace_back(id, item);
    for (auto& row : data.luckyShotRewards) all.emplace_back("lucky shot " + row.id, row.rewardDefn);
    for (auto& row : data.miniGamesRewards) all.emplace_back("mini golf " + row.id, row.rewardDefn);
    // Counts on the enum running from 0 to special without gaps; a kind placed after special would
    // not be tried.
    for (int type = 0; type <= int(BagType::special); ++type) {
        RewardItem packs;
        const std::string name(enumText(BagType(type)));
        // A pin bag has no clubs, so that entry holds pin packs alone.
        if (BagType(type) != BagType::pin) packs.clubPackIds = {"store.clubPack.tier-3." + name};
        packs.pinPackIds = {"pins." + name, "pins.pins_practicePins.2"};
        all.emplace_back("bags " + name, packs);
    }
    RewardInstance instance;
    instance.virtualCoins = 7, instance.trophies = 5, instance.sponsorshipTicketsBattle = 2;
    instance.clubCardPacks = {{"driver_long_morning", 3}}, instance.ballCardPacks = {{"mystery", 4}};
    instance.attributes = {{BagType::gold}};
    all.emplace_back("instance", instance);
    ChallengeRewardDefn challenge;
    challenge.virtualCurrency = 1000, challenge.clubTier = 2, challenge.ballPackIds = {"balls.dewdrop.2"};
    challenge.balls = {{"dewdrop", 1}}, challenge.pins = {{"compass_1", 2}};
    // One flat and one percentage boost on the same currency, so that both ways of adding reach
    // the comparison with the tally.
    challenge.rewardBoosts = {{5, RewardBoost::IncreaseType::Flat, RewardBoost::RewardTypes::Virtual},
                              {10, RewardBoost::IncreaseType::Percentage, RewardBoost::RewardTypes::Virtual}};
    all.emplace_back("challenge", challenge);
    return all;
}

}

// Hands over the whole list twice for each kind of player: first directly, then as grants that are
// claimed. The tally is compared after each direct gift, after the grants are added and after the
// claim.
TEST(RewardPage, WhatIsGivenIsInAllDocumentsAndOnce) {
    for (auto kind : {Winner::Kind::New, Winner::Kind::HasEverything}) {
        SCOPED_TRACE(kind == Winner::Kind::New ? "a new player" : "one who has everything");
        Winner ada(kind);
        int rewards = 0;
        for (auto& [name, reward] : allRewards(gameDataOf(ada.server))) {
            // The new name makes a true reference that a lambda can hold. It stays valid because
            // the list made in the loop's head lives until the loop ends.
            auto give = [&reward = reward](ServerCall& call) { giveReward(call, reward); };
            // Odd ones go through a command of the client, even ones straight through the server:
            // the first and third by command, the second and fourth without. The counter is also
            // the number of deeds expected so far.
            if (++rewards % 2)
                EXPECT_TRUE(inCommand(ada, give)) << name << ada.report();
            else
                ada.asServer(give);
            ada.expectTheSame(name);
            EXPECT_EQ(int(ada.deeds.size()), rewards);
            // Once the tally is off it stays off, so going on would only repeat the first failure
            // under other names.
            if (testing::Test::HasFailure()) return;
        }
        // The same once more, as grants. They are claimed twice before the first answer.
        std::vector<std::int64_t> ids;
        // Adding a grant must neither change the holdings nor tell a deed. The check before the
        // claim proves it, as the tally still fits although the grants are waiting.
        ada.asServer([&](ServerCall& call) {
            for (auto& [name, reward] : allRewards(gameDataOf(ada.server)))
                ids.push_back(addGrant(call, std::make_shared<DefaultRewardGrant>(), reward));
        });
        EXPECT_EQ(ada.user().rewards->rewardsToClaim.size(), ids.size());
        ada.expectTheSame("before the claim");
        std::vector<std::size_t> claimed;
        // Each call names every id twice, and two such calls are made. With ids 1, 2, 3 the list
        // is 1, 2, 3, 1, 2, 3: the first call must claim 3, not 6, and the second 0. The function
        // refers to local variables, so the commands have to run before this round of the loop
        // ends.
        testCall = [&](ServerCall& call) {
            auto twice = ids;
            twice.insert(twice.end(), ids.begin(), ids.end());
            claimed.push_back(claimGrants(call, twice).size());
        };
        // Both are issued before any time runs, so the second cannot know the answer to the first.
        for (int i = 0; i < 2; ++i) ada.connection->runCommand<TestCallCommand>();
        ada.run(1);
        EXPECT_EQ(claimed, (std::vector<std::size_t>{ids.size(), 0}));
        ada.expectTheSame("after the claim");
        // One deed for each direct gift and one for each claimed grant.
        EXPECT_EQ(int(ada.deeds.size()), 2 * rewards);
        EXPECT_TRUE(ada.document().rewards->rewardsToClaim.empty());
    }
}

TEST(RewardPage, GivesWhatWasPromised) {
    Winner ada(Winner::Kind::New);
    const GlobalGameData& data = gameDataOf(ada.server);
    // Returns what giveReward reports, which the checks below hold against the game data.
    auto given = [&](const Reward& reward) {
        RewardedItem things;
        ada.asServer([&](ServerCall& call) { things = giveReward(call, reward); });
        return things;
    };
    // Adds up the cards over the packs, since the same number may be split among several clubs or
    // balls.
    auto count = [](const auto& packs) {
        std::int64_t count = 0;
        for (auto& pack : packs) count += pack.count;
        return count;
    };
    std::set<std::int64_t> amounts;
    int balls = 0;
    // Two hundred draws make the checks on chance steady. If the six premium amounts from 0 to 5
    // are equally likely, one of them stays away about once in 10^15 tests.
    for (int i = 0; i < 200; ++i) {
        const RewardedItem surprise = given(data.rewards.at("surprise"));
        EXPECT_TRUE(surprise.virtualCoins >= 100 && surprise.virtualCoins <= 600) << surprise.virtualCoins;
        EXPECT_TRUE(surprise.premium >= 0 && surprise.premium <= 5) << surprise.premium;
        amounts.insert(surprise.premium);
        balls += int(count(surprise.ballCardPacks));
    }
    EXPECT_EQ(amounts.size(), 6u) << "both ends of the range are drawn";
    // A quarter of 200 is 50, with a standard deviation of about 6 if a hit gives one ball. The
    // limits lie some four deviations away on either side.
    EXPECT_TRUE(balls > 25 && balls < 75) << balls << " of 200, with a chance of 25 per cent";

    const auto& gold = data.mysteryBagDistribution.at("gold.3");
    RewardItem bag;
    bag.clubPackIds = {"store.clubPack.tier-3.gold"};
    for (int i = 0; i < 20; ++i) {
        const RewardedItem cards = given(bag);
        EXPECT_EQ(count(cards.clubCardPacks), gold.numCommon + gold.numRare + gold.numEpic);
        for (auto& pack : cards.clubCardPacks) {
            // The first level's entry is enough here, as it carries the tour and the card type of
            // the club.
            const ClubProgressionItem& club = *data.clubProgressionConfig.at(pack.club).front();
            EXPECT_LE(club.metadata.foundInTour, club.cardType == CardType::epic ? 4 : 3)
                << pack.club << ": the first epic ones are found in tour 4";
        }
    }
    bag.clubPackIds = {"store.clubPack.highest-unlocked-tier.bronze"};
    EXPECT_EQ(count(given(bag).clubCardPacks), 5) << "a new player is on the first tour";

    EXPECT_EQ(given(data.rewards.at("practice_pins")).specialPins,
              (Map<SpecialPin, int>{{SpecialPin::PRACTICE_PIN, 3}}));

    BagRewardPreview::RewardDefn row;
    row.coins = 90, row.clubMulti = 3, row.clubDefn = {{"", BagType::bronze, 1, 2, 1, 0}};
    row.masteryPins = 4;
    Reward boosted(row);
    boosted.trophies = 2;
    boosted.boosts = {{7, RewardBoost::IncreaseType::Flat, RewardBoost::RewardTypes::Virtual},
                      {15, RewardBoost::IncreaseType::Percentage, RewardBoost::RewardTypes::Virtual},
                      {1, RewardBoost::IncreaseType::Flat, RewardBoost::RewardTypes::Trophies}};
    const RewardedItem won = given(boosted);
    // The percentage is taken from the 90 alone: 15 per cent is 13.5, rounded up to 14, which
    // makes 111 with the flat 7. Taken from 97 it would be 14.55, thus 15, and the sum 112.
    EXPECT_EQ(won.virtualCoins, 90 + 7 + 14);  // 13.5 in the player's favour
    EXPECT_EQ(count(won.clubCardPacks), 9);
    EXPECT_EQ(won.masteryPins, 4) << "told, for the page that keeps them";
    // The 2 trophies of the reward and the flat boost of 1. They are read from the deed, which
    // carries trophies beside the things.
    EXPECT_EQ(ada.deeds.back().trophies, 3);
    ada.expectTheSame("the boosted one");
}

TEST(RewardPage, APriceIsPaidWholeOrNotAtAll) {
    Winner ada(Winner::Kind::New);
    const auto first = ada.user().globalProgress->virtualCoins;
    // The rows share one wallet and depend on their order. One coin too many is refused and leaves
    // the wallet as it was, then the exact amount empties it, and the later rows meet a player
    // with no coins. A price of 0 is paid even in real money, while a price of 1 in real money is
    // refused.
    const struct {
        CurrencyPrice price;
        bool isPaid;
        std::int64_t coins;
    } cases[] = {
        {{float(first + 1), CurrencyType::Virtual}, false, first},
        {{float(first), CurrencyType::Virtual}, true, 0},
        {{1, CurrencyType::Virtual}, false, 0},
        {{0, CurrencyType::Virtual}, true, 0},
        {{0, CurrencyType::RealMoney}, true, 0},
        {{1, CurrencyType::RealMoney}, false, 0},
        {{1, CurrencyType::MasteryPins}, false, 0},
        {{1, CurrencyType::LuckyShots}, false, 0},
        {{1, CurrencyType::SponsorshipTicketsBattle}, false, 0},
    };
    for (auto& [price, isPaid, coins] : cases) {
        // Starts as the wrong answer, so a call that never reaches pay() fails the check.
        bool paid = !isPaid;
        // Being too poor is an answer and not an error: the command has to succeed for refused
        // prices too.
        EXPECT_TRUE(inCommand(ada, [&, price = price](ServerCall& call) { paid = pay(call, price); }));
        EXPECT_EQ(paid, isPaid) << price.price << enumText(price.currency);
        EXPECT_EQ(ada.user().globalProgress->virtualCoins, coins) << price.price << enumText(price.currency);
    }
    // A negative price would add coins if it were subtracted, so it must end in a failure instead
    // of a plain false.
    EXPECT_TRUE(ada.server.attempt("a test", [&] {
        (void)pay(ada.server.callOf(ada.player()), {-5, CurrencyType::Virtual});
    }));

    // Gives 3 of each currency back and takes them again. The middle check shows that the client
    // saw the gift, the last that paying undoes it exactly.
    for (auto currency : {CurrencyType::Premium, CurrencyType::LuckyShots, CurrencyType::LuckyPutts,
                          CurrencyType::SponsorshipTicketsChallenge}) {
        const Tally before = holdings(ada.document());
        ada.asServer([&](ServerCall& call) { giveBack(call, {3, currency}); });
        EXPECT_NE(holdings(ada.user()), before) << enumText(currency);
        ada.asServer([&](ServerCall& call) { EXPECT_TRUE(pay(call, {3, currency})); });
        EXPECT_EQ(holdings(ada.user()), before) << enumText(currency);
    }
    EXPECT_TRUE(ada.deeds.empty()) << "what comes back was not won";
}

// Nobody finds cards in a bag that are good for nothing.
TEST(Rewards, CardsThatAClubCannotTakeBecomeCoins) {
    Winner ada(Winner::Kind::HasEverything);
    constexpr int spareEpicCard = 20 * 32;  // on the sixth tour
    const std::string club = "wedge_moonrise";
    const auto& last = *gameDataOf(ada.server).clubProgressionConfig.at(club).back();
    // With 0 missing the club is on its last level and takes none of the three cards, which become
    // 3 * 640 = 1920 coins. With 2 missing it is one level lower and two cards short: it takes
    // two, and the third becomes 640 coins.
    for (const int missing : {0, 2}) {
        ada.asServer([&](ServerCall& call) {
            auto& card = *call.player.change<User>().inventory->clubs.at(club);
            card.level = missing ? last.level - 1 : last.level,
            card.upgradePoints = missing ? last.instances - missing : 0;
            Reward cards;
            cards.things.clubCardPacks = {{club, 3}};
            const RewardedItem won = giveReward(call, cards);
            // When no card fits, the pack may be left out altogether, which counts as 0 here.
            EXPECT_EQ(won.clubCardPacks.empty() ? 0 : won.clubCardPacks[0].count, missing);
            EXPECT_EQ(won.virtualCoins, (3 - missing) * spareEpicCard);
        });
    }
}
