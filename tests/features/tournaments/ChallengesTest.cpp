/*
 * Tests challenges at the level of services, with a client that enters, plays, leaves and resumes
 * rounds against its server. The client wraps the promises: a helper asks, runs the game until the
 * answer is there and hands back a text that is empty on success. Rounds are driven by a function
 * that decides for each stroke whether it is holed, so scores and missions can be foreseen. The
 * tests watch coins, remaining attempts, completed rounds and claimable missions, above all where
 * a tap is doubled, the link is cut or the process ends.
 */
#include "PassTime.h"
#include "RoundClient.h"
#include "core/text/NumberExtensions.h"
#include "features/social/server/Residents.h"
#include "features/store/RewardServiceApi.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/standings/ChallengeStandings.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

struct ChallengeClient : RoundClient {
    using RoundClient::RoundClient;

    ChallengeServiceApi& challenges() {
        // Makes this client's world the current one just while the service is looked up; calls on
        // the service are wrapped in speaks by the callers.
        engine::World::Scope asThisPlayer(world);
        return getService<ChallengeServiceApi>();
    }
    template <class T>
    Promise<T> settled(Promise<T> asked) {
        runUntil([&] { return !asked.isPending(); }, 20);
        run(0.2);
        return asked;
    }
    // Null both when the request fails and when no unlocked challenge has this id.
    std::shared_ptr<Challenge> find(const std::string& id) {
        const auto unlocked = settled(speaks([&] { return challenges().getUnlockedChallenges(); }));
        const auto* found = unlocked.isResolved() ? unlocked.value()->get(id) : nullptr;
        return found ? *found : nullptr;
    }
    // The id must belong to an unlocked challenge, because the result of the search is used
    // without a check.
    TournamentInfo infoOf(const std::string& id) {
        TournamentInfo info;
        info.id = id;
        info.connectedChallenge = find(id);
        info.config = info.connectedChallenge->challengeTournament.tournamentConfig;
        speaks([&] { tournaments().setupBackReferencesForTournament(info); });
        return info;
    }
    TournamentServiceApi::Division divisionOf(const std::string& id) {
        const auto info = infoOf(id);
        return {info.config, info.config->divisions.front().divisionType};
    }
    std::optional<ChallengeEntry> entryOf(const std::string& id) {
        return speaks([&] { return challenges().getActiveUserChallengeEntry(id); });
    }

    // The failure's text when the server says no.
    std::string enter(const std::string& id, std::optional<CurrencyType> currency = CurrencyType::Virtual) {
        const auto match = settled(speaks([&] { return challenges().playChallenge(id, currency); }));
        if (!match.isResolved()) return match.isPending() ? "it waits for ever" : match.failure().message();
        follow(id, match.value());
        return "";
    }
    void follow(const std::string& id, const std::shared_ptr<const MatchInfo>& match) {
        // Forgets the shots of the round before; otherwise a wait for the next shot would end at
        // once on the old one.
        readyFor = shotAt = std::nullopt;
        // Asked for beforehand, because finding the division runs the client while it waits for an
        // answer.
        const auto division = divisionOf(id);
        speaks([&] { tournaments().playChallenge(match, division); });
        run(0.2);
    }
    std::string goOn(const std::string& id) {
        readyFor = shotAt = std::nullopt;
        const auto division = divisionOf(id);
        // There must be an entry already; without one, value() throws.
        const auto entry = entryOf(id).value();
        const auto resumed = settled(speaks([&] { return tournaments().resumeChallenge(entry, division); }));
        return resumed.isResolved() ? "" : resumed.isPending() ? "it waits for ever" : resumed.failure().message();
    }
    void playRound(std::vector<int> card) {
        // Shots count from zero, hence the plus one: a 4 on the card means that shots 0 to 2 miss
        // and shot 3 goes in. A hole beyond the end of the card throws.
        strokes = [card](int hole, int shot) { return Stroke{.isHoled = shot + 1 == card.at(std::size_t(hole))}; };
        ASSERT_TRUE(playUntil([&] { return end().has_value(); }, 600)) << report();
        // Gives the result of the finished round time to arrive before a test looks at missions
        // and coins.
        run(1);
    }
};

// Kept apart from the test fixture so that one test can make a new client and server state for
// each of its passes.
struct AChallengeRun {
    ChallengeClient ada{"Ada", {.frameTime = 0.1f}};

    const std::string id = "whisper_sprint";  // par 4, 3 and 3; 500 coins or a ticket for three attempts

    // Sets the wallet rather than adding to it: give(500) also takes away any tickets.
    void give(std::int64_t coins, int tickets = 0) {
        ada.asServer([&](ServerCall& call) {
            auto& wallet = *call.player.change<User>().globalProgress;
            wallet.virtualCoins = coins, wallet.sponsorshipTicketsChallenge = tickets;
        });
    }
    std::int64_t coins() { return ada.player().get<User>().globalProgress->virtualCoins; }
    // Other kinds of grants are skipped. The tests never claim what is listed, so the list grows
    // from round to round and a mission paid twice would stand in it twice.
    std::vector<std::string> missionsToClaim() {
        std::vector<std::string> missions;
        for (auto& grant : ada.user().rewards->rewardsToClaim)
            if (auto* its = dynamic_cast<const ChallengeRewardGrant*>(grant.get()))
                missions.push_back(its->challengeRewardDefn.missionId);
        return missions;
    }
};

struct AChallenge : AChallengeRun, testing::Test {};

}

// Each featured player is a resident of that name. Each of their strokes has a record, and the last one on a hole ends
// in the cup.
TEST_F(AChallenge, HasARecordedRoundOfItsFeaturedPlayer) {
    const auto& all = ada.speaks([&] { return ada.settled(ada.challenges().getUnlockedChallenges()).value(); });
    EXPECT_EQ(all->size(), 4u);
    std::map<std::string, std::string> names;
    ada.server.attempt("names", [&] {
        for (auto& golfer : allResidents(ada.server)) names[golfer.id] = golfer.name;
    });
    for (auto& [challengeId, challenge] : *all) {
        EXPECT_EQ(challengeId, inLowerCase(challengeId)) << "links arrive in small letters";
        const auto& [userId, result] = *challenge->challengeTournament.featuredUserResults.begin();
        const auto& shown = challenge->metadata->userDisplayOverrides.at(0);
        EXPECT_EQ(names[userId], shown.userInfo.name);
        EXPECT_EQ(userId, shown.userId);
        const auto& card = result.scorecard.scorecard.holeScores;
        // Stops here if the numbers differ, because the loops below use the card and the holes
        // side by side.
        ASSERT_EQ(std::ssize(card), ada.divisionOf(challengeId)->stages.at(0).numHoles());
        // The inner loop goes one shot too far on purpose. With 3 strokes, shots 0, 1 and 2 must
        // have a record, the one at 2 must end in the cup, and shot 3 must have none.
        for (int hole = 0; hole < std::ssize(card); ++hole)
            for (int shot = 0; shot <= card[std::size_t(hole)].strokes; ++shot) {
                const auto asked = ada.speaks(
                    [&, id = challengeId] { return ada.challenges().getChallengeHoleShotTakenAction(id, hole, shot); });
                ada.runUntil([&] { return !asked.isPending(); });
                ASSERT_TRUE(asked.isResolved());
                const auto* taken = asked.value().get(userId);
                const int strokes = card[std::size_t(hole)].strokes;
                ASSERT_EQ(taken != nullptr, shot < strokes) << challengeId << " " << hole << "." << shot;
                EXPECT_TRUE(!taken || (*taken)->ballInHole == (shot + 1 == strokes));
            }
    }
}

TEST_F(AChallenge, IsPaidOnceForTwoQuickTaps) {
    give(1200);
    const auto tap = [&] {
        return ada.speaks([&] { return ada.challenges().playChallenge(id, CurrencyType::Virtual); });
    };
    // Nothing waits between the two, so the second is asked while the first may still be open.
    // Both must come back with the same match.
    const auto first = tap(), second = tap();
    ada.settled(second);
    ASSERT_TRUE(first.isResolved() && second.isResolved()) << ada.report();
    EXPECT_EQ(first.value()->id, second.value()->id);
    EXPECT_EQ(coins(), 700);
    EXPECT_EQ(ada.entryOf(id)->retriesRemaining, 2);

    // A new attempt costs one of those that the player has; only the fourth is paid again.
    ada.follow(id, first.value());
    // The first payment has 2 attempts left, which go down to 1 and 0. The next entry pays 500 of
    // the 700 coins, gets three new attempts and uses one at once, so 2 are left again.
    for (const int left : {1, 0, 2}) {
        // A shot must have been played first, so that the attempt given up here had really begun.
        ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt.has_value(); }));
        ada.run(1);
        ASSERT_EQ(ada.enter(id), "");
        EXPECT_EQ(ada.entryOf(id)->retriesRemaining, left);
        EXPECT_EQ(coins(), left == 2 ? 200 : 700);
    }
    EXPECT_EQ(ada.entryOf(id)->timesCompleted, 0);
    ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt.has_value(); }));
    EXPECT_EQ(ada.failure(), "");
}

TEST_F(AChallenge, TakesNothingWhenTheServerSaysNo) {
    give(499);
    // One coin short, then no ticket, then no way to pay at all: three refusals, none of which may
    // leave an entry behind.
    EXPECT_NE(ada.enter(id), "");
    EXPECT_NE(ada.enter(id, CurrencyType::SponsorshipTicketsChallenge), "");
    EXPECT_NE(ada.enter(id, std::nullopt), "");
    EXPECT_EQ(coins(), 499);
    EXPECT_FALSE(ada.entryOf(id));
    give(499, 1);
    EXPECT_EQ(ada.enter(id, CurrencyType::SponsorshipTicketsChallenge), "");
    EXPECT_EQ(coins(), 499);
    EXPECT_EQ(ada.player().get<User>().globalProgress->sponsorshipTicketsChallenge, 0);
    EXPECT_EQ(ada.failure(), "");
}

TEST_F(AChallenge, PaysEachMissionOnce) {
    // Exactly the price of one entry, so the three rounds below have to be its three attempts.
    give(500);
    ASSERT_EQ(ada.enter(id), "");
    // 4, 3 and 3 make 10, which is par, and so just the first mission is reached.
    ada.playRound({4, 3, 3});
    EXPECT_EQ(missionsToClaim(), std::vector<std::string>{"par_or_better"});
    ASSERT_EQ(ada.enter(id), "");
    // 8 strokes are two under par, with a birdie on each of the first two holes, which brings both
    // other missions.
    ada.playRound({3, 2, 3});
    EXPECT_EQ(missionsToClaim(), (std::vector<std::string>{"par_or_better", "two_birdies", "under_par"}));
    ASSERT_EQ(ada.enter(id), "");
    // 9 strokes with two birdies again: nothing new is paid, but the latest values change while
    // the best ones stay.
    ada.playRound({5, 2, 2});
    EXPECT_EQ(missionsToClaim().size(), 3u);
    EXPECT_EQ(coins(), 0);

    const auto entry = ada.entryOf(id).value();
    EXPECT_EQ(entry.timesCompleted, 3);
    EXPECT_EQ(entry.missionStats.at("under_par").bestValue, -2);
    EXPECT_EQ(entry.missionStats.at("under_par").latestValue, -1);
    EXPECT_EQ(entry.missionStats.at("two_birdies").bestValue, 2);
    EXPECT_EQ(entry.bestScorecard->getTotalStrokes(), 8);
    EXPECT_EQ(entry.latestScorecard->getTotalStrokes(), 9);
    EXPECT_FALSE(entry.activeMatch);

    passTimeUntil(*ada.clock, *readInstant("2026-06-25T12:00:00Z")), ada.run(8);  // it has been open for weeks
    const auto row = ada.settled(ada.speaks([&] { return ada.challenges().getPlayerChallengeLeaderboardEntry(id); }));
    const auto table = ada.settled(ada.speaks([&] { return ada.challenges().getChallengeLeaderboard(id); }));
    ASSERT_TRUE(row.isResolved() && table.isResolved()) << ada.report();
    EXPECT_EQ(row.value().score, -2);
    const auto found = std::ranges::find(table.value(), ada.user().id, &ChallengeLeaderboardEntry::userId);
    ASSERT_NE(found, table.value().end());
    // The single row and the whole table come from separate requests and must agree on the rank.
    EXPECT_EQ(found->rank, row.value().rank);
    EXPECT_GT(table.value().size(), 50u) << "residents play too";
}

// Polly took 4, 3 and 2 here. Nobody but this client works the table out.
TEST_F(AChallenge, RanksThePlayerBesideTheFeaturedOne) {
    const TournamentInfo info = ada.infoOf(id);
    const std::string adas = ada.user().id;
    // Each hole given counts as completed; an empty list makes a card on which nothing has been
    // played.
    auto cardOf = [](std::vector<int> strokes) {
        MatchScorecard::PlayerScorecard card;
        for (const int taken : strokes) card.holeScores.push_back({.strokes = taken, .holeCompleted = true});
        return card;
    };
    struct {
        std::vector<int> current, best;  // strokes; none: there is no such round
        int hole;
        bool showsHole;
        std::string table;  // rank, score and holes of each row
    } cases[] = {
        {{}, {}, 0, false, "Polly - 0/0, Ada -1 0/0"},
        {{3}, {}, 0, true, "Ada 1 -1/1, Polly 2 0/1"},
        {{3, 3}, {}, 1, true, "Ada 1 -1/2, Polly 2 0/2"},
        {{3}, {4, 4, 4}, 0, true, "Polly 1 -1/3, Ada 2 -1/1, Ada 3 2/3"},
        {{5, 4, 4}, {4, 3, 3}, 2, true, "Polly 1 -1/3, Ada 2 0/3"},
        {{3, 2, 2}, {4, 3, 3}, 2, true, "Ada 1 -3/3, Polly 2 -1/3"},
    };
    for (auto& each : cases) {
        auto card = std::make_shared<MatchScorecard>();
        card->playerScorecards[adas] = cardOf(each.current);
        const auto [leaderboard, entry] =
            standingsOfChallenge({.tournamentInfo = info,
                                  .currentHoleIndex = each.hole,
                                  .localUserId = adas,
                                  .matchScorecard = card,
                                  .bestScorecard = each.best.empty() ? std::nullopt : std::optional(cardOf(each.best)),
                                  .showCurrentHole = each.showsHole});
        // A row without a rank shows a lone dash. In the first case "Ada -1" is therefore a rank
        // of -1, while Polly has none.
        std::string table;
        for (auto& row : leaderboard.entries)
            table += (table.empty() ? "" : ", ") + std::string(row.userId == adas ? "Ada " : "Polly ") +
                     (row.rank ? std::to_string(*row.rank) : "-") + " " + std::to_string(row.parScore) + "/" +
                     std::to_string(row.thruHole);
        EXPECT_EQ(table, each.table);
    }
}

TEST_F(AChallenge, GoesOnAfterAKilledProcessAndACutLink) {
    give(500);
    ASSERT_EQ(ada.enter(id), "");
    ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt == RoundClient::Shot{1, 0, 1}; }));
    ada.startAnew();
    ASSERT_EQ(ada.goOn(id), "") << ada.report();
    // The last shot seen before the restart ends in 1, and the resumed round stands at 2, so that
    // stroke is neither lost nor played again.
    EXPECT_EQ(ada.session()->ownEvents().getShotIndex(), 2);
    ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt == RoundClient::Shot{2, 0, 0}; }));
    ada.link->cutSockets();
    // The card takes over in the middle of the round and rules just the strokes still to come. The
    // total of 12 below includes those played before the restart and the cut.
    ada.playRound({4, 4, 4});
    EXPECT_EQ(ada.entryOf(id)->timesCompleted, 1);
    EXPECT_EQ(ada.entryOf(id)->latestScorecard->getTotalStrokes(), 12);
    EXPECT_EQ(coins(), 0);
}

// At each message in turn the link is cut, or the process ends as well: the round is paid once, played once, and its
// mission pays once.
TEST(ChallengeRuns, ArePaidOnceWhereverTheyAreCut) {
    for (int message = 1; message <= 24; ++message)
        for (const bool isKilled : {false, true}) {
            SCOPED_TRACE(std::to_string(message) + (isKilled ? " killed" : " cut"));
            AChallengeRun run;
            run.give(500);
            auto& ada = run.ada;
            // Counts down the messages until the cut and is empty or zero once it has happened;
            // the waits below use that to notice the moment.
            ada.link->weather().messagesUntilCut = message;
            const auto asked =
                ada.speaks([&] { return ada.challenges().playChallenge(run.id, CurrencyType::Virtual); });
            // When the link is only cut, the request must still settle by itself. When the process
            // is to end, the wait stops at the cut, perhaps with the request still open.
            ada.runUntil([&] { return !asked.isPending() || (isKilled && !ada.link->weather().messagesUntilCut); }, 20);
            if (asked.isResolved()) ada.follow(run.id, asked.value());
            ada.strokes = [](int, int shot) { return Stroke{.isHoled = shot == 2}; };
            // The end of the round counts in both kinds of pass, as the cut may come late or not
            // at all. If the cut has already happened in a killed pass, this returns without
            // playing on.
            const bool isDone =
                ada.playUntil([&] { return ada.end() || (isKilled && !ada.link->weather().messagesUntilCut); }, 200);
            ASSERT_TRUE(isDone) << ada.report();
            if (isKilled) {
                ada.startAnew();
                const auto entry = ada.entryOf(run.id);
                // Where the cut fell decides what is left: no entry means that nothing was paid
                // yet, an active match can be resumed, and a completed round needs nothing more.
                if (!entry || entry->timesCompleted == 0) {
                    ASSERT_EQ(entry && entry->activeMatch ? ada.goOn(run.id) : ada.enter(run.id), "") << ada.report();
                    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }, 200)) << ada.report();
                }
            }
            ada.run(2);
            EXPECT_EQ(run.coins(), 0);
            EXPECT_EQ(ada.entryOf(run.id)->timesCompleted, 1);
            // The wallet could not have paid twice, so this is the stronger check: a second
            // attempt used by mistake would leave 1.
            EXPECT_EQ(ada.entryOf(run.id)->retriesRemaining, 2);
            // Three strokes on each hole make 9, one under the par of 10, with a single birdie.
            // This is expected to bring the first mission alone, so under_par must ask for more
            // than one stroke under.
            EXPECT_EQ(run.missionsToClaim(), std::vector<std::string>{"par_or_better"});
        }
}
