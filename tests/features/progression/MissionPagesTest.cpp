/*
 * Plays missions and seasons through a phone and its server, with a clock that tests move by days
 * and whole seasons. Deeds move the tasks of the day, the week and the season; claimed tasks bring
 * season points, which unlock ranks, which have rewards of their own. The tests follow this chain
 * when it is left alone, when the player is away over a season's end, when the host changes the
 * content meanwhile and when the link breaks. What was earned has to be paid once in each case.
 */
#include "../../server/OwnEvents.h"
#include "../leaderboards/LeagueVisit.h"
#include "MissionVisit.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/server/MissionGroups.h"
#include "features/progression/server/SeasonTrack.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "server/WrittenContent.h"

using namespace Game;
using namespace std::chrono_literals;

namespace {

// The names of the series, as they stand in the content files; they have to change together.
const std::string daily = "daily-missions", weekly = "weekly-missions", ofSeason = "season-missions";

// One word for each task, followed by a space: "claimed done 3 " is one collected, one waiting and
// one at 3. Claimed is asked first, because it goes before done.
std::string stateOf(const UserAchievement& group) {
    std::string state;
    for (auto& task : group.items)
        state += task.rewardClaimed  ? "claimed "
                 : task.isAchieved() ? "done "
                                     : std::to_string(task.progressAmount) + " ";
    return state;
}

}

// All tasks of the day count from its start, in any order. Their rewards are collected in turn.
TEST(MissionPage, ADaysTasksCountFromItsStartAndAreCollectedInTurn) {
    MissionVisit ada;
    ASSERT_TRUE(ada.group(daily) && ada.group(weekly) && ada.group(ofSeason)) << ada.report();
    EXPECT_EQ(ada.group(weekly)->items.size(), 5u);
    EXPECT_EQ(ada.group(ofSeason)->items.size(), 6u);
    const std::string id = ada.today().id;
    ASSERT_EQ(ada.today().items.size(), 3u);
    // A copy, so that the amounts stay the same while the deeds change the player's record.
    const auto tasks = ada.today().config->items;
    // Backwards, so that tasks 2 and 1 are done while an earlier one is not, and their rewards
    // have to wait. Task 0 has none before it: claiming it here would succeed and leave nothing
    // for the loop below.
    for (const std::size_t i : {2, 1, 0}) {
        EXPECT_FALSE(ada.claims(id, int(i)).rewardedItem) << "nothing is done yet";
        ada.plays(tasks[i].action, tasks[i].amountRequired);
        EXPECT_EQ(ada.today().items[i].progressAmount, tasks[i].amountRequired) << tasks[i].action;
        if (i > 0) EXPECT_FALSE(ada.claims(id, int(i)).rewardedItem) << "the one before comes first";
    }
    for (std::size_t i = 0; i < 3; ++i) {
        // Gems and coins are summed, so the check holds whichever of them the task pays.
        const auto before = ada.user().globalProgress->premium + ada.user().globalProgress->virtualCoins;
        ASSERT_TRUE(ada.today().items[i].hasRewardsToClaim()) << tasks[i].action << " " << stateOf(ada.today());
        const auto reward = ada.claims(id, int(i));
        ASSERT_TRUE(reward.rewardedItem);
        EXPECT_EQ(reward.rewardedItem->rewardSeasonPoints, tasks[i].rewards[0].rewardSeasonPoints);
        EXPECT_FALSE(ada.claims(id, int(i)).rewardedItem) << "a second time";
        EXPECT_EQ(ada.user().globalProgress->premium + ada.user().globalProgress->virtualCoins,
                  before + reward.rewardedItem->premium + reward.rewardedItem->virtualCoins);
    }
    EXPECT_EQ(stateOf(ada.today()), "claimed claimed claimed ");
    EXPECT_EQ(ada.unlocked(), 4) << "60 points";
    // An unknown group and an index past the end get an answer without a reward.
    EXPECT_TRUE(ada.claims("no such group", 0).rewardedItem == std::nullopt &&
                ada.claims(id, 17).rewardedItem == std::nullopt);
}

// Each action moves the tasks that name it, and no other.
TEST(MissionPage, EachDeedCountsForItsOwnTasks) {
    // Some deeds can't happen alone: a match that is won is also played and adds to a row of wins,
    // and a birdie also finishes a hole.
    const std::map<std::string, std::set<std::string>> alsoMoves{
        {"H2HWins", {"H2HMatchesPlayed", "H2HConsecutiveWins"}},
        {"H2HConsecutiveWins", {"H2HMatchesPlayed", "H2HWins"}},
        {"Birdies", {"HolesFinished"}}};
    std::set<std::string> seen;
    // Another seed makes the server choose other tasks. A pair of series and action is tried once,
    // the first time it turns up.
    for (int seed = 1; seed < 12; ++seed) {
        // The visit gets a pointer to this server, so the server is declared first and outlives
        // it.
        GameServer server(GameServer::Settings{.seed = std::uint64_t(seed)});
        MissionVisit ada(seasonStart + 18h, {.server = &server});
        for (const std::string& series : {weekly, ofSeason})
            for (std::size_t i = 0; i < ada.group(series)->items.size(); ++i) {
                const auto config = ada.group(series)->items[i].config;
                if (!seen.insert(series + config->action).second) continue;
                // A copy from before the deed, to compare each task of the group with.
                const auto before = *ada.group(series);
                ada.plays(config->action);
                for (std::size_t other = 0; other < before.items.size(); ++other) {
                    const std::string& action = before.items[other].config->action;
                    const auto also = alsoMoves.find(config->action);
                    // One deed adds 1 to the tasks it concerns and 0 to the rest.
                    const bool moves =
                        action == config->action || (also != alsoMoves.end() && also->second.contains(action));
                    EXPECT_EQ(ada.group(series)->items[other].progressAmount - before.items[other].progressAmount,
                              int(moves))
                        << config->action << " and " << action;
                }
            }
    }
    // Without this the test could pass after trying hardly anything.
    EXPECT_GE(seen.size(), 20u);
}

// What is done waits until it is claimed, but no longer than the season; nothing of it is lost.
TEST(MissionPage, WhatWaitsOutlivesItsDayAndIsGivenWithTheSeason) {
    MissionVisit ada(seasonStart + std::chrono::days(9) + 18h);
    const std::string first = ada.today().id;
    // A copy, because its group is gone by the time the reward is compared.
    const auto task = *ada.today().items[0].config;
    ada.plays(task.action, task.amountRequired);
    ada.staysUntil(seasonStart + std::chrono::days(10) + 1h);
    // The three running groups and the one from yesterday, which stays because its reward is
    // unclaimed.
    ASSERT_EQ(ada.user().achievements->activeAchievements.size(), 4u) << "yesterday's is still there";
    EXPECT_NE(ada.today().id, first);
    const auto& old = ada.user().achievements->activeAchievements.at(first);
    EXPECT_TRUE(old.items[0].hasRewardsToClaim());
    EXPECT_TRUE(old.isExpired(ada.server.now()));
    // The first task of the new day must differ from that of the day before.
    EXPECT_NE(ada.today().items[0].config->action, task.action);

    const auto coins = ada.user().globalProgress->virtualCoins;
    const std::string season = ada.season().seasonId;
    // One hour into the next season: the waiting reward is paid without a claim, and the old group
    // goes.
    ada.staysUntil(seasonStart + std::chrono::days(28) + 1h);
    EXPECT_FALSE(ada.user().achievements->activeAchievements.contains(first));
    EXPECT_EQ(ada.user().achievements->activeAchievements.size(), 3u);
    EXPECT_EQ(ada.user().globalProgress->virtualCoins, coins + task.rewards[0].virtualCoins);
    ASSERT_NE(ada.season().seasonId, season);
    EXPECT_EQ(ada.unlocked(), 0);
    const auto* ended = ada.seasons().getEntry(season);
    ASSERT_TRUE(ended);
    // The points of that task reach the season that was running when it was done, where they
    // unlock ranks that can still be claimed.
    EXPECT_EQ(ended->rewardsToClaim(), 2) << "its points still counted for the old season";
    EXPECT_TRUE(ended->config);
    EXPECT_GT(ada.claimsRank(0, true, season).virtualCoins, 0);
}

TEST(MissionPage, WhoeverWasAwayOverSeveralEndsFindsAllInOrder) {
    MissionVisit ada;
    ada.finishes(ada.today());
    const auto coins = ada.user().globalProgress->virtualCoins;
    const std::string season = ada.season().seasonId;
    ASSERT_EQ(ada.season().rewardsToClaim(), 4);
    // Two seasons of 28 days have ended by then, the one she played in and an empty one. The first
    // was still open to claims during the second, so its four rewards are paid out at the end of
    // that.
    ada.comesBack(seasonStart + std::chrono::days(28 * 2 + 3));
    EXPECT_EQ(ada.user().achievements->activeAchievements.size(), 3u);
    EXPECT_FALSE(ada.seasons().getEntry(season)) << "the next one is over, too";
    EXPECT_EQ(ada.seasons().completedEntries.size(), 0u);
    EXPECT_EQ(ada.user().globalProgress->virtualCoins, coins + 250) << "what its ranks had for them";
    EXPECT_EQ(ada.user().inventory->balls.at("dewdrop")->quantity, 5);
    EXPECT_EQ(ada.unlocked(), 0);
    // The phone and the server must agree to the letter after so many changes in one go.
    EXPECT_EQ(writeJson(ada.user().achievements), writeJson(ada.player().get<User>().achievements));
}

// While Ada plays, the host takes the day's tasks out, writes some that a newcomer can't do, and mends it all.
TEST(MissionPage, ADayWithoutTasksHoldsUpNobody) {
    const std::string file = "events/tasks.json", written = *Folder("content").read(file);
    // The host starts with the text as it is; having its own copy lets the test rewrite the file
    // while the server runs.
    OwnEvents host("tasks.json", written);
    MissionVisit ada(seasonStart + 18h, {.server = &*host});
    // Replaces everything from the first quotation mark up to the name of the weekly series. This
    // needs the daily series to come first in the file, and new tasks to end with a comma. Each
    // call starts from the written text, so changes don't add up.
    const auto writeDay = [&](const std::string& tasks) {
        std::string text = written;
        const std::size_t begin = text.find('"'), end = text.find("\"" + weekly);
        host.content.write(file, text.replace(begin, end - begin, tasks));
        // Long enough for the server to notice the changed file.
        ada.run(62);
    };
    const auto isTold = [&](const char* mistake) {
        const auto told = mistakesIn(*host);
        return std::ranges::any_of(told, [&](auto& each) { return each.find(mistake) != each.npos; });
    };
    writeDay("");
    EXPECT_TRUE(isTold("has no tasks"));
    ada.staysUntil(seasonStart + std::chrono::days(1) + 18h);
    // The day begins without a group, but the weekly tasks go on counting.
    EXPECT_FALSE(ada.group(daily));
    const std::string action = ada.group(weekly)->items[0].config->action;
    ada.plays(action);
    EXPECT_EQ(ada.group(weekly)->items[0].progressAmount, 1) << ada.report();

    // Two of the three rows need something that a newcomer hasn't opened. That leaves one task for
    // a day that wants three.
    writeDay(R"("daily-missions": {"columns": ["action", "kind", "leadsTo", "needs", "perDay", "amounts"], "rows": [
        ["CasesOpened", "Small", "bags", null, 0, [1]], ["BattlesPlayed", "Other", "battles", "Battles", 0, [1]],
        ["DailyFinds", "Small", "store", "StoreDailyClubs", 1, [1]]]},)");
    EXPECT_TRUE(isTold("too few tasks"));
    // With the tasks back, the group appears on the same day, without waiting for the next one.
    host.content.write(file, written);
    ada.run(62);
    EXPECT_TRUE(ada.group(daily)) << "the day has begun after all";
    EXPECT_FALSE(isTold("tasks"));
}

// One record has what the player has to do, and another one how far the player is: either may be lost.
TEST(MissionPage, BeginsAnewWhenHalfOfItIsLost) {
    MissionVisit ada;
    const std::string first = ada.today().id;
    const auto task = ada.today().config->items[0];
    ada.plays(task.action, task.amountRequired);
    ada.staysUntil(seasonStart + std::chrono::days(1) + 18h);
    ASSERT_TRUE(ada.user().achievements->activeAchievements.at(first).items[0].isUnclaimed());
    // Takes away what the tasks were and leaves the progress: the finished task of yesterday can
    // no longer be claimed.
    ada.asServer([](ServerCall& call) { call.player.remove<ChosenMissions>(); });
    EXPECT_FALSE(ada.claims(first, 0).rewardedItem) << "nobody knows what it was";

    // Now the other half is missing, and the next deed brings back all three groups.
    ada.asServer([](ServerCall& call) { call.player.change<User>().achievements = nullptr; });
    ada.plays("HolesFinished");
    EXPECT_EQ(ada.user().achievements->activeAchievements.size(), 3u) << ada.report();
}

// By the calendar of the game, a player who does the daily tasks on five days a week is at the vault in the last week,
// and one who does everything has a rank to reach on the last day.
TEST(SeasonPage, ASeasonLastsAsLongAsItIsMeantTo) {
    for (const bool doesAll : {false, true}) {
        SCOPED_TRACE(doesAll ? "everything" : "five days a week");
        MissionVisit ada(seasonStart + 18h);
        for (int day = 0; day < 28 && !HasFailure(); ++day) {
            // The visit itself begins on day 0 at this hour, so there is nothing to wait for.
            if (day) ada.staysUntil(seasonStart + std::chrono::days(day) + 18h);
            // Asked before the tasks of the day. Vault index 29 is the 30th rank, so with 29
            // unlocked the slower player is still short of it after three weeks; the 40 for the
            // other one is just the length of the track.
            if (day == 21) EXPECT_LE(ada.unlocked(), doesAll ? 40 : 29);
            if (day == 27 && doesAll) EXPECT_LT(ada.unlocked(), 40);
            // The remainders 0 to 4 are the five days of each week.
            if (doesAll || day % 7 < 5) ada.finishes(ada.today());
            // This player doesn't aim at the longer tasks, but claims those that the daily ones
            // have completed along the way.
            if (!doesAll) {  // what else was done on the way
                for (const std::string& series : {weekly, ofSeason})
                    for (std::size_t i = 0; i < ada.group(series)->items.size(); ++i)
                        if (ada.group(series)->items[i].hasRewardsToClaim()) ada.claims(ada.group(series)->id, int(i));
            } else if (day == 2 || day == 9 || day == 16 || day == 23) {
                // Once in each of the four weeks, on its third day.
                ada.finishes(*ada.group(weekly));
            } else if (day == 26) {
                // A day before the last, so that the check on day 27 already includes these
                // points.
                ada.finishes(*ada.group(ofSeason));
            }
        }
        if (doesAll)
            EXPECT_EQ(ada.unlocked(), 40);
        else
            EXPECT_GE(ada.unlocked(), 30);
    }
}

TEST(SeasonPage, ARankMayPayNothing) {
    // Takes the first place of each reward in the track and writes null there. A reward that is
    // renamed in the track has to be renamed here.
    std::string track = *Folder("content/events").read("track.json");
    for (const std::string reward : {R"("coins_small", )", R"("balls_dewdrop", )"})
        track.replace(track.find(reward), reward.size(), "null, ");
    OwnEvents host("track.json", track);
    MissionVisit ada(seasonStart + 18h, {.server = &*host});
    ada.finishes(ada.today());
    const std::string season = ada.season().seasonId;
    // A rank without a reward can be claimed all the same and is marked as collected. Otherwise it
    // would count as waiting and hold the ended season back.
    ada.claimsRank(0);
    EXPECT_TRUE(ada.season().stages[0].collectedStandardReward) << ada.report();
    ada.comesBack(seasonStart + std::chrono::days(28 * 2 + 3));  // the second one waits until then
    EXPECT_NE(ada.season().seasonId, season);
    EXPECT_TRUE(ada.seasons().completedEntries.empty());
}

// The host mends the track after the player has gone, who comes back in the next season.
TEST(SeasonPage, WhatWasReachedBesideASlipStillCountsWhenTheSeasonIsOver) {
    const std::string file = "events/track.json", text = *Folder("content").read(file), ranks = "\"ranks\"";
    std::string slip = text;
    // The misspelled key leaves the track without ranks. The change is made to slip, so text still
    // has what is written back later.
    OwnEvents host("track.json", slip.replace(slip.find(ranks), ranks.size(), "\"rank\""));
    MissionVisit ada(seasonStart + 18h, {.server = &*host});
    ada.finishes(ada.today());
    // Points have come in, but there are no ranks that they could unlock yet.
    ASSERT_TRUE(ada.season().stages.empty());
    const std::string season = ada.season().seasonId;
    // Both are needed: cutting the sockets ends the connection, and the bad weather keeps the
    // phone from making a new one while the host mends the file.
    ada.link->weather().isDown = true, ada.link->cutSockets();
    host.content.write(file, text);
    ada.run(65);
    ada.link->weather() = {};
    ada.comesBack(seasonStart + std::chrono::days(28) + 1h);
    ASSERT_EQ(ada.seasons().completedEntries.size(), 1u) << ada.report();
    const auto& over = ada.seasons().completedEntries.front();
    EXPECT_EQ(over.seasonId, season);
    // The points were kept, so the ranks they reach are unlocked once the track is there again.
    EXPECT_GT(std::ranges::count(over.stages, true, &RewardSeasonUserData::Entry::Stage::unlocked), 0);
}

// From then on no screen shows the season before.
TEST(SeasonPage, WhatWaitsIsGivenWhenAnotherSeriesTakesOver) {
    // The name of the series with its quotation marks, so that it matches the key and not a part
    // of another word. Ids of seasons begin with this name, which the check below uses.
    const std::string file = "events/seasons.json", name = "\"season\"";
    std::string text = *Folder("content").read(file);
    OwnEvents host("seasons.json", text);
    MissionVisit ada(seasonStart + 18h, {.server = &*host});
    ada.finishes(ada.today());
    ada.staysUntil(seasonStart + std::chrono::days(28) + 1h);
    // The ended season still waits with its rewards. The change of series pays them at once, 250
    // coins, instead of at the next season's end.
    ASSERT_EQ(ada.seasons().completedEntries.size(), 1u);
    const auto coins = ada.user().globalProgress->virtualCoins;
    host.content.write(file, text.replace(text.find(name), name.size(), "\"evenings\""));
    ada.run(62);
    EXPECT_TRUE(ada.season().seasonId.starts_with("evenings")) << ada.season().seasonId;
    EXPECT_TRUE(ada.seasons().completedEntries.empty());
    EXPECT_EQ(ada.user().globalProgress->virtualCoins, coins + 250);
}

TEST(SeasonPage, RanksAndPassCostWhatWasSaid) {
    MissionVisit ada;
    auto& service = getService<RewardSeasonServiceApi>();
    const std::string season = ada.season().seasonId;
    auto gems = [&] { return ada.user().globalProgress->premium; };
    ada.asServer([](ServerCall& call) {
        // Gems to spend and 15 points, which unlock two ranks and leave 5 towards the third.
        Reward reward;
        reward.things.premium = 1000, reward.things.rewardSeasonPoints = 15;
        giveReward(call, reward);
    });
    ASSERT_EQ(ada.rank(), 2);
    // Offers a price for a rank and returns the gems it really took, so a refused purchase gives
    // 0.
    auto buys = [&](int rank, float price) {
        const auto before = gems();
        const auto bought = service.purchaseStageUnlock(season, rank, {price, CurrencyType::Premium});
        ada.run(0.5);
        EXPECT_TRUE(bought.isResolved());
        return before - gems();
    };
    // The rank costs the 20 - 5 = 15 points that are missing, so an offer of 14 is refused.
    EXPECT_EQ(buys(2, 14), 0) << "5 of 20 points are there";
    EXPECT_EQ(buys(3, 30), 0) << "not the next one";
    // An offer above the price goes through, but takes 15 gems and not 20. The price may have
    // dropped while the player was looking at it.
    EXPECT_EQ(buys(2, 20), 15) << "they have seen it before the last points came";
    EXPECT_EQ(ada.rank(), 3);

    // This side of the track belongs to the pass, so the claim brings nothing before it is bought.
    EXPECT_EQ(ada.claimsRank(2, false).sponsorshipTicketsH2H, 0) << "without the pass";
    const auto pass = getService<StoreServiceApi>().getItemDefn(ada.season().config->passPriceStoreItemId);
    const auto bundle = getService<StoreServiceApi>().getItemDefn(ada.season().config->passPriceBonusStoreItemId);
    ASSERT_TRUE(pass && bundle);
    EXPECT_TRUE(service.isEligibleForBundlePurchase());
    const auto before = gems();
    // The bundle is the pass with ranks on top: the player goes from 3 to 13, and the pass itself
    // leaves the store for this season.
    ada.answer(getService<StoreServiceApi>().purchaseItem(*bundle, CurrencyType::Premium, bundle->costs[0].price));
    EXPECT_EQ(before - gems(), 550);
    EXPECT_TRUE(ada.season().boughtSeasonPass);
    EXPECT_EQ(ada.rank(), 13);
    EXPECT_FALSE(getService<StoreServiceApi>().getItemDefn(pass->storeItemId)) << "there is one each season";
    EXPECT_EQ(ada.claimsRank(4, false).premium, 50);
    // The first claim paid 50 gems; the second finds the reward collected. The standard side of
    // the same rank is claimed on its own.
    EXPECT_EQ(ada.claimsRank(4, false).premium, 0) << "once";
    EXPECT_FALSE(ada.claimsRank(4).clubCardPacks.empty());
}

// Fewer pins, and bags that open sooner, on both sides.
TEST(SeasonPage, ThePassKeepsItsPromises) {
    for (const bool hasPass : {false, true}) {
        SCOPED_TRACE(hasPass);
        MissionVisit ada;
        ada.asServer([&](ServerCall& call) {
            auto& season = call.player.change<User>().rewardSeason;
            // The pass is set directly instead of bought, so nothing else of the player changes.
            // The season then goes into the sideband, to let the phone know about it too.
            season->activeEntry->boughtSeasonPass = hasPass;
            call.sideband().rewardSeason = season;
            EXPECT_TRUE(winBag(call, {BagType::bronze, 1}));
            Reward reward;
            reward.pinsEarned = 5;
            giveReward(call, reward);
        });
        // The 5 pins given above are enough with the pass, so one reward comes; without it they
        // are half of the 10 and bring none.
        EXPECT_EQ(getService<UserServiceApi>().getPinsRequired(), hasPass ? 5 : 10);
        EXPECT_EQ(ada.answer(getService<RewardServiceApi>().claimPinsEarned()).size(), hasPass ? 1u : 0u);
        auto& boxes = getService<MysteryBoxServiceApi>();
        const auto user = getService<UserServiceApi>().getUser();
        const auto bag = user->mysteryBoxUserData->entries.at(0);
        // Asked before the bag starts to open, for its whole time. That is 2 hours with the pass
        // and 3 without, at 4 an hour: 8 or 12.
        const int price = int(boxes.getSpeedUpCost(*bag).price);
        ada.answer(boxes.unlockMysteryBox(user, bag));
        const Duration wait = user->mysteryBoxUserData->entries.at(0)->openTime - ada.server.now();
        // The clock runs on while the answer travels, so two seconds of difference are allowed.
        EXPECT_NEAR(toSeconds(wait), hasPass ? 7200 : 10800, 2);
        EXPECT_EQ(price, hasPass ? 8 : 12);
    }
}

// The school opens it all with the tenth match; from then on there is something to do.
TEST(MissionPage, BeginsWithTheMatchThatOpensIt) {
    GameServer server;
    LeagueVisit ada(server, "Ada", seasonStart + 18h);
    // After nine matches there are no missions and no season, and the store doesn't offer the
    // pass.
    ada.play(9);
    EXPECT_TRUE(ada.user().achievements && ada.user().achievements->activeAchievements.empty());
    EXPECT_FALSE(ada.user().rewardSeason->activeEntry);
    EXPECT_FALSE(getService<StoreServiceApi>().getItemDefn("store.rewardSeason.pass"));
    ada.play(1);
    EXPECT_EQ(ada.user().achievements->activeAchievements.size(), 3u);
    ASSERT_TRUE(ada.user().rewardSeason->activeEntry);
    // The phone needs the season's content as well as the player's own record of it, so both have
    // to arrive with the tenth match.
    EXPECT_TRUE(ada.user().rewardSeason->activeEntry->config);
    EXPECT_TRUE(getService<StoreServiceApi>().getItemDefn("store.rewardSeason.pass"));
}

namespace {

// Where a player stands at the start of the test below. The name becomes part of the test's name,
// so it has to be made of letters and digits.
struct Along {  // the track
    const char* name;
    int points, ranks;  // that the player has before the tasks, and with them
};
// Brings a player to the place on the track that the parameter names, before the link starts to
// break.
class MissionRewards : public testing::TestWithParam<Along> {
protected:
    // Gives gems for the pass, and the points. A player who stands at the vault has fetched what lies before it, with
    // an earlier pass.
    static void comeAlong(ServerCall& call, const Along& way) {
        Reward reward;
        reward.things.premium = 1000, reward.things.rewardSeasonPoints = way.points;
        giveReward(call, reward);
        auto& season = call.player.change<User>().rewardSeason;
        const int vault = writtenTrack(call.server).vaultIndex;
        // With 31 ranks and the vault at 29, the stages 0 to 28 are marked as collected on both
        // sides, and 29 and 30 are left to claim. With 4 ranks nothing is marked.
        if (way.ranks > vault)
            for (auto& stage : season->activeEntry->stages)
                stage.collectedStandardReward = stage.collectedPremiumReward = stage.stage < vault;
        // The phone learns of the marks through this. It asks for the ranks that it holds to be
        // uncollected.
        call.sideband().rewardSeason = season;
    }
};

}

// A day's rewards, a rank, the pass and what the ranks bring: the link breaks at one message after the other, the game
// ends with it each second time, and a day each third time. Whatever still waits is asked for again, or comes with the
// season's end.
TEST_P(MissionRewards, ArePaidOnceWhereverTheLinkBreaks) {
    const Along& way = GetParam();
    std::string undisturbed;
    // Just enough to get past the first round. That one runs without a cut and counts the
    // messages, which sets how far the loop goes.
    int messages = 1;
    for (int cut = 0; cut <= messages && !HasFailure(); ++cut) {
        SCOPED_TRACE("cut at message " + std::to_string(cut));
        MissionVisit ada;
        ada.asServer([&](ServerCall& call) { comeAlong(call, way); });
        const std::string day = ada.today().id, season = ada.season().seasonId;
        // Goes through a copy, because playing a task changes the record that the list comes from.
        for (auto& task : std::vector(ada.today().config->items)) ada.plays(task.action, task.amountRequired);
        // Counted after the preparations, so that cut 1 is the first message of the claims and
        // purchases.
        const int carried = ada.link->messagesCarried();
        ada.link->weather().messagesUntilCut = cut;
        bool isWhole = cut == 0;
        // Waits for the answer or for the cut, whichever comes first. After the cut isWhole is
        // set, so the rest of the round runs undisturbed. The round without a cut starts with it
        // set and simply waits for each answer.
        const auto ask = [&](const auto& question) {
            const auto hasEnded = [&] { return !isWhole && ada.link->messagesCarried() >= carried + cut; };
            EXPECT_TRUE(ada.runUntil([&] { return !question.isPending() || hasEnded(); })) << ada.report();
            if (!hasEnded()) return;
            isWhole = true;
            // At cut 3 the game restarts and a day passes, at cut 5 it just restarts, at cut 6
            // just the day passes, and at cut 4 neither.
            if (cut % 2) ada.comesBack(ada.server.now());
            if (cut % 3 == 0) ada.staysUntil(seasonStart + std::chrono::days(1) + 1h);
        };
        const auto claimRanks = [&](bool standard) {
            // Asks again only for what is not yet marked as collected, since a claim may have been
            // paid although its answer was lost.
            for (int rank = 0; rank < ada.unlocked(); ++rank) {
                const auto& stage = ada.season().stages[std::size_t(rank)];
                if (!(standard ? stage.collectedStandardReward : stage.collectedPremiumReward))
                    ask(getService<RewardSeasonServiceApi>().claimRewardSeasonItemReward(season, rank, standard));
            }
        };
        // The second try is for a purchase that the cut has swallowed. If the first one went
        // through, the store no longer offers the pass and nothing is asked.
        for (int tries = 0; tries < 2; ++tries)  // first of all, since some tasks bring more with it
            if (const auto pass = getService<StoreServiceApi>().getItemDefn("store.rewardSeason.pass"))
                ask(getService<StoreServiceApi>().purchaseItem(*pass, CurrencyType::Premium, pass->costs[0].price));
        // Twice for the same reason: the second pass picks up what the break left open in the
        // first. Tasks go first, as their points unlock the ranks that are claimed next.
        for (int again = 0; again < 2; ++again) {
            for (int task = 0; task < 3; ++task)
                if (const auto* group = ada.group(day); group && group->items[std::size_t(task)].hasRewardsToClaim())
                    ask(getService<AchievementServiceApi>().claimAchievementItemReward(day, task));
            claimRanks(true);
            // Buys a rank only while none has been bought. Without this the second pass would buy
            // another one, and the total below would be off.
            if (ada.unlocked() == way.ranks)
                ask(getService<RewardSeasonServiceApi>().purchaseStageUnlock(season, way.ranks,
                                                                             rankUpPrice(ada.seasons())));
            claimRanks(false);
        }
        // The messages of the undisturbed round; each later round cuts at one of them.
        if (cut == 0) messages = ada.link->messagesCarried() - carried;
        ada.run(2);
        EXPECT_EQ(ada.unlocked(), way.ranks + 1);
        EXPECT_TRUE(ada.season().boughtSeasonPass);
        // Two seasons on, whatever was still waiting has been paid, so rounds that claimed
        // different things can be compared by what the player owns.
        ada.comesBack(seasonStart + std::chrono::days(28 * 2 + 1));
        const User& known = ada.player().get<User>();
        EXPECT_EQ(writeJson(ada.user().globalProgress), writeJson(known.globalProgress));
        std::string wealth = writeJson(known.globalProgress);
        // Sorted by id, because the same balls have to give the same text in each round.
        for (auto& [id, ball] : std::map(known.inventory->balls.begin(), known.inventory->balls.end()))
            wealth += " " + id + " " + std::to_string(ball->quantity);
        if (cut == 0) undisturbed = wealth;
        // A reward paid twice or lost at any of the cuts makes this text differ from that of the
        // undisturbed round.
        EXPECT_EQ(wealth, undisturbed);
    }
    // Makes sure that there were enough places to cut, as a short exchange would prove little.
    EXPECT_GT(messages, 20);
}
// One player starts with no points and has 4 ranks after the day's tasks; the other starts with
// 1200 and has 31, just past the vault.
INSTANTIATE_TEST_SUITE_P(MissionPage, MissionRewards,
                         testing::Values(Along{"FirstDay", 0, 4}, Along{"Vault", 1200, 31}),
                         [](const auto& way) { return way.param.name; });
