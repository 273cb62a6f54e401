/*
 * Follows a player's coins and tickets through whole tournaments on a test server: entry, replay,
 * buying back in after a missed cut, final place and claimed reward. TournamentMoney sets the
 * purse straight on the server, plays rounds with a fixed number of strokes and jumps the clock to
 * the end of a stage, after which tables and rewards can be read. What claim() pays is compared
 * with what promised() reads from the reward preview for the place found by placeIn(). The last
 * test has no player and walks through a year of tournament plans instead.
 */
#include "../store/Tally.h"
#include "PassTime.h"
#include "RoundClient.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/server/TournamentTables.h"

using namespace Game;

namespace {

// Its bag holds coins, too.
bool isOfLeague(const std::shared_ptr<RewardGrant>& grant) { return grant->reason == GrantReason::leagueComplete; }

struct TournamentMoney : testing::Test {
    RoundClient ada{"Ada", {.frameTime = 0.1f}};

    // Sets both balances and adds to neither, so leaving tickets out takes away those the player
    // had.
    void give(std::int64_t coins, int tickets = 0) {
        ada.asServer([&](ServerCall& call) {
            auto& wallet = *call.player.change<User>().globalProgress;
            wallet.virtualCoins = coins, wallet.sponsorshipTicketsTournament = tickets;
        });
    }
    std::int64_t coins() { return ada.player().get<User>().globalProgress->virtualCoins; }
    int tickets() { return int(ada.player().get<User>().globalProgress->sponsorshipTicketsTournament); }
    // The 8 s afterwards are more than the 5 s a stage stays open beyond its end, so it has closed
    // when a test reads the results.
    void goTo(Instant when) { passTimeUntil(*ada.clock, when), ada.run(8); }
    void playRound(int strokes) {
        // Captured by value, as the function stays in use after this method has returned. Shots
        // count from 0, so for 3 strokes shot 2 is the one that is holed.
        ada.strokes = [strokes](int, int shot) { return Stroke{.isHoled = shot + 1 == strokes}; };
        ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }, 600));
        ada.run(1);
    }
    // All that the player may claim for this tournament; its sum.
    std::int64_t claim() {
        std::int64_t won = 0;
        ada.asServer([&](ServerCall& call) {
            // The ids are gathered first, so that claimGrants does not run while the list of
            // rewards is being walked.
            std::vector<std::int64_t> ids;
            for (auto& grant : call.player.get<User>().rewards->rewardsToClaim)
                if (!isOfLeague(grant)) ids.push_back(grant->grantId);
            for (auto& each : claimGrants(call, ids)) won += each.rewardedItem.virtualCoins;
        });
        return won;
    }
    // Tells two cases apart: 0 is a row without a rank, -1 is no row at all.
    int placeIn(const std::string& id) {
        for (auto& row : ada.table(id, std::nullopt))
            if (row.userId == ada.user().id) return row.rank.value_or(0);
        return -1;
    }
    // Takes the first row whose maxRank reaches the place, so it relies on rows in rising order:
    // with rows up to 1 and 10, place 4 would get the second. Give it a real place only, since 0
    // or -1 would match the first row as well.
    int promised(const std::string& id, int place) {
        const auto asked =
            ada.speaks([&] { return ada.tournaments().getTournamentRewardsAndUpdateConfigIfNeeded(id); });
        ada.runUntil([&] { return !asked.isPending(); });
        for (auto& row : asked.value()->divisions.front().scaledRewardPreview->rewards)
            if (place <= row.maxRank) return row.coins;
        return 0;
    }
};

}

TEST_F(TournamentMoney, ARoundCostsWhatItsButtonSays) {
    using enum CurrencyType;
    const std::string id = ada.running("vale-four")->id;
    const auto& division = ada.running("vale-four")->config->divisions.front();
    const int entry = int(division.cost->price), replay = int(division.replayCost->price);
    // The steps build on each other: the purse is set anew each time, but the entry and the
    // replays already used stay. A refusal must leave the purse as it was; the entry takes its
    // price from entry + 5 and leaves 5, and the replay for a ticket leaves those 5 untouched.
    // After two replays even a full purse is refused.
    const struct {
        const char* what;
        int coins, tickets;
        CurrencyType currency;
        bool isRefused;
        int coinsThen, ticketsThen;
    } steps[] = {{"too poor", entry - 1, 0, Virtual, true, entry - 1, 0},
                 {"no ticket", entry, 0, SponsorshipTicketsTournament, true, entry, 0},
                 {"in something else", entry, 1, Premium, true, entry, 1},
                 {"the entry", entry + 5, 1, Virtual, false, 5, 1},
                 {"a replay for a ticket", 5, 1, SponsorshipTicketsTournament, false, 5, 0},
                 {"a replay for coins", replay, 0, Virtual, false, 0, 0},
                 {"no replay is left", 100'000, 5, Virtual, true, 100'000, 5}};
    for (auto& step : steps) {
        SCOPED_TRACE(step.what);
        give(step.coins, step.tickets);
        EXPECT_EQ(ada.play(id, {}, 0, step.currency) != "", step.isRefused);
        EXPECT_EQ(std::pair(coins(), tickets()), std::pair(std::int64_t(step.coinsThen), step.ticketsThen));
    }
    EXPECT_EQ(ada.failure(), "");
}

TEST_F(TournamentMoney, WhoHasComeFarPlaysAtMostOneDivisionBelow) {
    ada.asServer([&](ServerCall& call) {
        call.player.change<User>().leagueUserData->maxDivisionIdReached = 7;  // the first one of professionals
    });
    constexpr int rich = 100'000;
    give(rich);
    const std::string id = ada.running("vale-four")->id;
    // Both refusals come first and must cost nothing, so that the fall in coins below belongs to
    // the Veteran entry alone.
    for (DivisionType below : {DivisionType::Amateur, DivisionType::Rookie}) {
        EXPECT_NE(ada.play(id, below), "") << enumText(below);
        EXPECT_EQ(coins(), rich);
    }
    EXPECT_EQ(ada.play(id, DivisionType::Veteran), "");
    EXPECT_LT(coins(), rich);
}

TEST_F(TournamentMoney, APlacePaysWhatItHadPromised) {
    const auto tournament = ada.running();
    ASSERT_EQ(ada.play(tournament->id), "");
    playRound(3);
    ASSERT_EQ(ada.play(ada.running("pass") ? ada.running("pass")->id : ""), "Unknown tournament ID ");
    goTo(tournament->config->getEndTime());
    const int place = placeIn(tournament->id);
    ASSERT_GT(place, 0);
    EXPECT_LE(place, 10);
    const auto entry = ada.speaks([&] { return ada.tournaments().getNextTournamentStandingsToDisplay(); });
    ASSERT_TRUE(entry && entry->tournamentId == tournament->id);
    const auto grant = ada.speaks([&] { return ada.tournaments().getPendingRewardGrant(entry->rewardDefnId, false); });
    ASSERT_TRUE(grant);
    EXPECT_EQ(grant->tournamentRewardDefn.place, place);
    EXPECT_EQ(claim(), promised(tournament->id, place));
    // The first call took the grants, so a second finds nothing left to pay.
    EXPECT_EQ(claim(), 0);
    const auto leaders = ada.speaks([&] { return ada.tournaments().getLeaderboard(LeaderboardSpan::WEEKLY); });
    ada.runUntil([&] { return !leaders.isPending(); });
    EXPECT_EQ(leaders.value().topEntries.size(), 100u);
    const auto& around = leaders.value().userLocalEntries;
    const auto hers = std::ranges::find(around, ada.user().id, &TournamentLeaderboardEntry::userId);
    ASSERT_NE(hers, around.end());
    EXPECT_EQ(hers->coinsEarned, promised(tournament->id, place));
}

TEST_F(TournamentMoney, AGoodResultBringsABetterGroupNextTime) {
    // Reads the tournament running at the moment, so after goTo it speaks of the next one.
    const auto group = [&] { return ada.running()->divisionCohorts.at(DivisionType::Amateur).tier; };
    const int before = group();
    for (auto& [strokes, after] : {std::pair(2, before + 1), std::pair(9, before)}) {
        const auto tournament = ada.running();
        ASSERT_EQ(ada.play(tournament->id), "");
        playRound(strokes);
        EXPECT_EQ(ada.entry(tournament->id)->cohort.tier, group()) << "it stays until the end";
        goTo(tournament->config->getEndTime());
        ASSERT_NE(ada.running()->id, tournament->id);
        EXPECT_EQ(group(), after) << placeIn(tournament->id);
    }
    EXPECT_EQ(ada.user().tournamentUserData->ratingData.at(DivisionType::Amateur).finalPercentiles.size(), 2u);
}

// Monday to Friday the first round, till Monday the second: a cut that is missed, bought back, and what follows from
// it.
TEST_F(TournamentMoney, TheCup) {
    const auto cup = ada.running("cup-");
    ASSERT_TRUE(cup);
    const auto& division = cup->config->divisions.front();
    const int entryFee = int(division.cost->price), buyBack = int(division.stages[1].rebuyPrice->price);
    const auto& stages = cup->config->stages;
    give(10'000);
    // The test begins on a Friday: the second round is on, and nobody gets in there.
    EXPECT_NE(ada.play(cup->id, {}, 1), "");
    goTo(stages[1].endTime);

    const auto next = ada.running("cup-");
    ASSERT_NE(next->id, cup->id);
    const Instant friday = next->config->stages[0].endTime, monday = next->config->stages[1].endTime;
    ASSERT_EQ(ada.play(next->id), "");
    EXPECT_EQ(coins(), 10'000 - entryFee);
    playRound(9);  // far behind
    goTo(friday);
    ada.run(10);
    auto entry = ada.entry(next->id);
    EXPECT_EQ(entry->eliminatedStageIndex, 0);
    EXPECT_TRUE(entry->stages.at(0).processed && entry->hasMissedCut(0));
    EXPECT_TRUE(ada.speaks([&] { return ada.tournaments().getPendingStageRewardGrant(); }));
    EXPECT_NE(ada.play(next->id, {}, 1), "");
    auto rejoin = [&] {
        const auto asked = ada.speaks([&] { return ada.tournaments().rejoinTournament(next->id); });
        asked.ifPossible();
        ada.runUntil([&] { return !asked.isPending(); });
        return asked.isResolved();
    };
    // One coin short, the request to rejoin still goes through; it is play that refuses, and the
    // elimination stays. Once the buy-back is paid the elimination is gone, so there is nothing
    // left to rejoin and the last request fails.
    give(buyBack - 1);
    EXPECT_TRUE(rejoin());
    EXPECT_NE(ada.play(next->id, {}, 1), "");  // too poor
    EXPECT_EQ(ada.entry(next->id)->eliminatedStageIndex, 0);
    give(buyBack + 3);
    EXPECT_TRUE(rejoin());
    ASSERT_EQ(ada.play(next->id, {}, 1), "");
    EXPECT_EQ(coins(), 3);
    EXPECT_FALSE(ada.entry(next->id)->eliminatedStageIndex);
    EXPECT_FALSE(rejoin());
    playRound(3);
    const auto rows = ada.table(next->id, 1);
    const auto hers = std::ranges::find(rows, ada.user().id, &TournamentLeaderboard::Entry::userId);
    ASSERT_NE(hers, rows.end());
    // Nine strokes a hole in the first round are 81 against 36, the +45 carried as baseParScore;
    // three a hole in the second are 27, so -9.
    EXPECT_EQ(std::pair(hers->parScore, hers->baseParScore), std::pair(-9, 45));

    goTo(monday);
    const auto all = ada.table(next->id, std::nullopt);
    EXPECT_EQ(all.size(), 101u);  // the field and Ada
    const int place = placeIn(next->id);
    EXPECT_EQ(place, 51);  // behind those who made the cut, before all others
    EXPECT_EQ(claim(), promised(next->id, place));
    EXPECT_EQ(coins(), 3);
    // The final is for the best of it.
    const auto final = ada.running("final");
    ASSERT_TRUE(final);
    EXPECT_FALSE(final->userEligible);
    EXPECT_EQ(final->qualificationStatus, TournamentQualification::UNQUALIFIED_RANK);
    EXPECT_NE(ada.play(final->id), "");

    // The next one is played well.
    const auto third = ada.running("cup-");
    // Exactly the fee, so nothing is left for the second round, which must therefore cost nothing.
    give(entryFee);
    ASSERT_EQ(ada.play(third->id), "");
    playRound(3);
    goTo(third->config->stages[0].endTime);
    ada.run(10);
    EXPECT_FALSE(ada.entry(third->id)->eliminatedStageIndex);
    ASSERT_EQ(ada.play(third->id, {}, 1, CurrencyType::RealMoney), "");  // free for those who are still in
    playRound(3);
    goTo(third->config->stages[1].endTime);
    EXPECT_EQ(placeIn(third->id), 1);
    EXPECT_EQ(claim(), promised(third->id, 1));
    EXPECT_TRUE(ada.running("final")->userEligible);
    EXPECT_EQ(ada.play(ada.running("final")->id), "");
    EXPECT_EQ(ada.failure(), "");
}

// One cup after the other: entered, cut missed, bought back, finished, claimed. At each of these steps the link is cut
// after so many messages, or the process killed before the answer comes. Each time all is paid once.
TEST_F(TournamentMoney, TheCupUnderTrouble) {
    constexpr int purse = 10'000, killed = 5;
    // Starts at the end of the present cup, so that the loop finds a new one with its first stage
    // on. Each turn ends at the close of its own cup, which prepares the next turn in the same
    // way.
    goTo(ada.running("cup-")->config->stages[1].endTime);
    for (int trouble = 0; trouble <= killed; ++trouble) {
        SCOPED_TRACE(trouble == killed ? "killed" : "cut after " + std::to_string(trouble));
        give(purse);
        const auto cup = ada.running("cup-");
        const auto& division = cup->config->divisions.front();
        const int fee = int(division.cost->price), buyBack = int(division.stages[1].rebuyPrice->price);
        // Carries out one request under the chosen trouble. When killed, the client restarts 0.1 s
        // after asking; otherwise the wait is limited to 20 s, as the answer may never come. The
        // link is then left in peace, and a client that has noted failures starts anew.
        auto disturbed = [&](const auto& action) {
            if (trouble < killed) ada.link->weather().messagesUntilCut = trouble;
            const auto asked = ada.speaks(action);
            asked.ifPossible();
            if (trouble == killed)
                ada.run(0.1), ada.startAnew();
            else
                ada.runUntil([&] { return !asked.isPending(); }, 20);
            ada.link->weather().messagesUntilCut = 0;
            ada.run(3);
            if (!ada.failures.empty()) ada.startAnew();
        };
        auto enter = [&](int stage) {
            for (int tries = 0; tries < 3; ++tries) {
                // Looks at the entry before asking: a request whose answer was lost may have been
                // carried out, and then the player is in already and no second one is sent.
                const auto entry = ada.entry(cup->id);
                if (entry && entry->activeMatch && entry->activeMatch->stageIndex == stage) break;
                disturbed([&] {
                    return ada.tournaments()
                        .playEvent(cup->id, DivisionType::Amateur, 0, CurrencyType::Virtual, stage, stage > 0, false)
                        .then([](const PlayTournamentResult&) {});
                });
            }
            // Both may still hold a shot of an earlier round, which could be taken for one of this
            // round.
            ada.readyFor = ada.shotAt = std::nullopt;
            EXPECT_EQ(ada.isPlaying() ? "" : ada.resume(cup->id), "");
        };
        enter(0);
        EXPECT_EQ(coins(), purse - fee);
        playRound(9);
        goTo(cup->config->stages[0].endTime);
        ada.run(10);
        EXPECT_EQ(ada.entry(cup->id)->eliminatedStageIndex, 0);
        // Sent once and not repeated: whether or not the answer arrived, enter(1) has to get the
        // player in, and the buy-back has to be paid once.
        disturbed([&] { return ada.tournaments().rejoinTournament(cup->id); });
        enter(1);
        EXPECT_EQ(coins(), purse - fee - buyBack);
        playRound(3);
        goTo(cup->config->stages[1].endTime);
        const int place = placeIn(cup->id);
        EXPECT_EQ(place, 51);
        // The tries end as soon as only league grants are left. Unlike claim(), this goes through
        // the client's service, so that the request itself meets the trouble.
        for (int tries = 0; tries < 3 && !std::ranges::all_of(ada.user().rewards->rewardsToClaim, isOfLeague); ++tries)
            disturbed([&] {
                std::vector<std::int64_t> ids;
                for (auto& grant : ada.user().rewards->rewardsToClaim)
                    if (!isOfLeague(grant)) ids.push_back(grant->grantId);
                return getService<RewardServiceApi>()
                    .claimGlobalRewardGrants(ids, GrantReason::tournamentStageComplete)
                    .then([](const std::vector<ClaimedRewardGrant>&) {});
            });
        EXPECT_TRUE(std::ranges::all_of(ada.player().get<User>().rewards->rewardsToClaim, isOfLeague));
        EXPECT_EQ(coins(), purse - fee - buyBack + promised(cup->id, place));
        // Ends the loop at the first trouble that went wrong. An assertion that fails in playRound
        // only leaves playRound, so this check is also what stops the test for it.
        ASSERT_FALSE(HasFailure());
    }
}

TEST(TournamentCalendar, AFreeOneIsAlwaysOpen) {
    GameServer server;
    TournamentPlans plans(server);
    const Instant from(std::chrono::sys_days(std::chrono::year(2026) / 12 / 1));
    TournamentPointer best;
    // A year in steps of a minute, 366 x 1440 = 527,040 of them. The plans are asked only when the
    // tournament in hand will no longer do, which spares most of the work.
    for (Instant now = from; now < from + std::chrono::days(366); now += 1min) {
        // The order of the conditions matters: best is null at first, and cost may be empty, so
        // both are checked before use. A tournament with an hour or less to go is no longer good,
        // so a successor must already be open by then.
        const auto isGood = [&](const TournamentPointer& each) {
            if (!each || !each->isOn(0, now) || each->end() <= now + 1h || !each->config->entryRequirements.empty())
                return false;
            return each->config->divisions.size() == 6 &&
                   std::ranges::all_of(each->config->divisions, [](auto& division) {
                       return division.cost && division.cost->price == 0 && division.maxParticipants == 0;
                   });
        };
        if (isGood(best)) continue;
        const auto shown = plans.shown(now);
        const auto found = std::ranges::find_if(shown, isGood);
        ASSERT_NE(found, shown.end()) << toText(now);
        best = *found;
    }
}
