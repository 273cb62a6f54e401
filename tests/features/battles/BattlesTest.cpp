/*
 * Plays battles through a client and compares what it is told with what the server keeps: tables,
 * places, rewards, fees and the points of a club. Most tests take the open battle, join it, enter
 * the match and then let time run until a condition holds. The strokes a client plays can be set
 * beforehand, which decides whether it wins or drops out. Since time moves only while a client or
 * server is run, each wait names its condition and often a limit in seconds.
 */
#include "../../server/OddQuestions.h"
#include "../../server/OwnEvents.h"
#include "BattleClient.h"
#include "PassTime.h"

#include "features/battles/home/BattleFacts.h"
#include "features/clubs/GuildInfo.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/store/server/Rewards.h"

using namespace Game;

// Looks the sum up on each call, so calls before and after a step can be compared.
static std::int64_t coinsOf(BattleClient& player) { return player.player().get<User>().globalProgress->virtualCoins; }

TEST(Battles, APlayerAlonePlaysFromTheLobbyToTheirReward) {
    BattleClient ada("Ada", {.frameTime = 0.1f});
    const HostileClient stranger(ada.server, "somebody");  // who has never played: the lobby waits for players only
    const auto info = ada.open();
    ASSERT_TRUE(info);
    // Each stroke is holed, which is worth the 3000 points awaited below and keeps Ada in first
    // place through the three stages.
    ada.battleShots.strokes = [](int, int) { return Stroke{.isHoled = true, .after = 6, .flight = 6}; };
    const Instant tapped = ada.server.now();
    ASSERT_EQ(ada.join(info->id), "");
    ASSERT_EQ(ada.enterMatch(info->id), "");
    const auto battle = ada.battle();
    ASSERT_TRUE(ada.playBattleUntil([&] { return ada.battleShots.shots > 0; }));
    // Counts from the tap on the join to the first shot, so the wait in the lobby and the way into
    // the match are both within the 40 seconds.
    EXPECT_LT(ada.server.now() - tapped, 40s);

    // The meter follows the table, and nobody shares a place.
    ASSERT_TRUE(ada.playBattleUntil([&] {
        return battle->lastBattleStageRankingUpdatedEvent && battle->lastBattleStageRankingUpdatedEvent->points >= 3000;
    }));
    EXPECT_EQ(battle->lastBattleStageRankingUpdatedEvent->rank, 1);
    std::vector<int> field;
    // Each turn waits for the results of its own stage before it reads the table, because the last
    // table is replaced as the battle goes on.
    for (int stage = 0; stage < 3; ++stage) {
        ASSERT_TRUE(ada.playBattleUntil(
            [&] { return battle->getBattleStageEvent<BattleStageResultsEvent>(stage) != nullptr; }));
        const auto& table = *battle->lastBattleStageLeaderboard;
        field.push_back(int(table.rows.size()));
        // The insert fails when a place is already in the set, so two rows with the same rank fail
        // the test; a row without a rank throws at value().
        std::set<int> places;
        for (auto& row : table.rows) EXPECT_TRUE(places.insert(row.rank.value()).second);
        EXPECT_FALSE(battle->isEliminated);
    }
    // These are the rows in the table of each stage: 24 play the first, 18 are left for the second
    // and 5 for the last.
    EXPECT_EQ(field, (std::vector{24, 18, 5}));
    ASSERT_TRUE(ada.runUntil([&] { return battle->getBattleMatchCompletedEvent() != nullptr; }));
    ASSERT_TRUE(battle->rewardToClaim);
    ada.run(0.5);

    const auto entry = ada.entry(info->id);
    // The entry has to outlast the match: it stays readable, no longer points to an active match,
    // and is listed among the completed ones.
    ASSERT_TRUE(entry && !entry->activeMatch && ada.battles().getCompletedUserBattleEntry(info->id));
    EXPECT_EQ(entry->battleMatchId, battle->matchInfo->id);
    const auto grant = ada.battles().getPendingRewardGrant(entry->rewardDefnId, true);
    ASSERT_TRUE(grant);
    EXPECT_EQ(grant->battleRewardDefn.place, 1);
    EXPECT_EQ(grant->battleRewardDefn.winnerUserId, ada.user().id);
    // Read directly before the claim, so the difference is this grant alone, and it must equal the
    // coins that the battle has shown the player.
    const std::int64_t before = coinsOf(ada);
    ada.asServer([&](ServerCall& call) { claimGrants(call, {grant->grantId}); });
    EXPECT_EQ(coinsOf(ada), before + battle->rewardToClaim->coins);
    EXPECT_TRUE(ada.user().matchUserData->activeMatches.empty());
    EXPECT_EQ(ada.failure(), "");
}

// The window before an entry promises points for the cup if the battle is over before it.
TEST(Battles, AreOverWhenTheEntryHasSaid) {
    BattleClient ada("Ada", {.frameTime = 0.1f});
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    ada.run(2);
    const auto battles = ada.schedule();
    const auto info = std::ranges::find(battles, id, &BattleInfo::id);
    ASSERT_NE(info, battles.end());
    // Asked before the match is entered, as the window does, from nothing but the configuration of
    // the battle.
    const Instant said = ada.speaks([&] { return BattleFacts::end(*(*info)->config); });
    ASSERT_EQ(ada.enterMatch(id), "");
    // Ada enters and plays no stroke, so the clocks of the stages have to run out by themselves.
    ASSERT_TRUE(ada.runUntil([&] { return ada.atServer().isOver; }, 400));
    EXPECT_LE(*ada.atServer().resultsAt, said);
    // The two bounds belong together: the results may come up to 30 seconds before the promised
    // end, but not after it. A promise that is far too late would fail here.
    EXPECT_GT(*ada.atServer().resultsAt, said - 30s);
}

TEST(Battles, WhoIsOutEntersTheNextOneAtOnce) {
    BattleClient ada("Ada", {.frameTime = 0.1f});
    // Only the first shot is played, and it stops 55 feet away. With 18 places in the second
    // stage, a rank above 18 puts Ada out after the first.
    ada.battleShots.strokes = [](int, int shot) { return Stroke{.feet = 55, .isTaken = shot == 0, .flight = 6}; };
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    EXPECT_NE(ada.join(ada.open()->id), "");  // Ada waits in one
    ASSERT_EQ(ada.enterMatch(id), "");
    ASSERT_TRUE(ada.playBattleUntil([&] { return ada.battle()->isEliminated; }));
    // Being out shows in two places: the entry is still active because the battle runs, while its
    // active match is already empty. The check for elimination is given exactly that empty match.
    ASSERT_TRUE(ada.battles().getActiveUserBattleEntry(id));  // it goes on without the player
    EXPECT_FALSE(ada.entry(id)->activeMatch);
    EXPECT_TRUE(ada.battles().isUserEliminated(id, ada.entry(id)->activeMatch));
    EXPECT_GT(ada.battle()->getCurrentStageLBEntry()->rank, 18);
    const std::string next = ada.open()->id;
    EXPECT_NE(next, id);
    ASSERT_EQ(ada.join(next), "");
    // Ada waits in the next battle meanwhile, so the old entry has to be completed without her
    // being in its match.
    ASSERT_TRUE(ada.runUntil([&] { return ada.battles().getCompletedUserBattleEntry(id).has_value(); }, 400));
    EXPECT_EQ(ada.failure(), "");
}

// Another process of the server, with what the first one has left on the disk.
TEST(Battles, GoOnWhenTheServerHasStartedAnew) {
    // Declared outside the block, so the folder is still there after the first server and its
    // client have been destroyed.
    World shelf;
    const Folder& folder = shelf.part<DataFolder>();
    std::string id;
    Instant ended{};
    {
        GameServer server({.folder = folder});
        BattleClient ada("Ada", {.server = &server, .frameTime = 0.1f});
        id = ada.open()->id;
        ASSERT_EQ(ada.join(id), "");
        ASSERT_EQ(ada.enterMatch(id), "");
        // Two shots are played before the restart; the second server must still know of both, as
        // the shot count of 2 and the two top scores show below.
        ASSERT_TRUE(ada.playBattleUntil([&] { return ada.battleShots.shots == 2; }));
        ada.run(7);
        ended = server.now();
    }
    GameServer server({.folder = folder});
    BattleClient ada("Ada", {.server = &server, .frameTime = 0.1f});
    // Must come before the match is entered, since the new client's clock would otherwise lag
    // behind the times stored with the battle.
    passTimeUntil(*ada.clock, ended + 3s);
    ada.run(1);
    ASSERT_EQ(ada.enterMatch(id), "") << ada.report();
    // Fetches the battle and its last event on each call, so the wait sees an event that arrives
    // later and not an old pointer.
    const auto told = [&] { return ada.battle()->getLastBattleStageEvent<BattleStageStartedEvent>(); };
    ASSERT_TRUE(ada.runUntil([&] { return told() != nullptr; }, 20));
    ada.run(0.5);
    const auto stage = told();
    ASSERT_TRUE(stage->userLeaderboardRow);
    EXPECT_EQ(stage->userLeaderboardRow->shotCount, 2);
    EXPECT_EQ(ada.battle()->lastBattleStageRankingUpdatedEvent->topScores.size(), 2u);
    ASSERT_TRUE(ada.playBattleUntil([&] { return ada.battles().getCompletedUserBattleEntry(id).has_value(); }, 600));
    // Each grant is reduced to its reason before it is counted. Exactly one may be for a completed
    // battle: none would mean that the restart had lost the reward, two that it had been given
    // twice.
    EXPECT_EQ(std::ranges::count(ada.player().get<User>().rewards->rewardsToClaim, GrantReason::battleComplete,
                                 [](auto& grant) { return grant->reason; }),
              1);
}

TEST(Battles, APlayerWhoLeavesTheLobbyHasTheirFeeBack) {
    BattleClient ada("Ada", {.frameTime = 0.1f});
    ada.player().change<User>().leagueUserData->maxDivisionIdReached = 2;
    // The fee for Rookie is 100, so the sum goes from 150 to 50 on joining, back to 150 on
    // leaving, and stays at 50 once the battle has begun.
    ada.player().change<User>().globalProgress->virtualCoins = 150;
    const std::string id = ada.open()->id;
    // True only if the server has answered and agreed. A refusal, an error or no answer in time
    // all give false.
    const auto leave = [&] {
        const auto asked = ada.speaks([&] { return ada.battles().cancelEvent(id); });
        ada.runUntil([&] { return !asked.isPending(); });
        return asked.isResolved() && asked.value();
    };
    EXPECT_EQ(ada.join(id, DivisionType::Pro), "UNKOWN");  // not reached yet
    ASSERT_EQ(ada.join(id, DivisionType::Rookie), "");
    EXPECT_EQ(coinsOf(ada), 50);
    ada.run(2);
    // Read while Ada waits, when her presence has brought the start forward; after she has left,
    // the open battle must start later than this.
    const Instant early = ada.open()->config->startTime;
    EXPECT_TRUE(leave());
    EXPECT_EQ(coinsOf(ada), 150);
    EXPECT_FALSE(ada.entry(id));
    ada.run(2);
    EXPECT_GT(ada.open()->config->startTime, early) << "by the calendar again, since nobody waits";
    ASSERT_EQ(ada.join(id, DivisionType::Rookie), "");
    // Waits until the entry has an active match, because from then on leaving is refused and the
    // fee is kept.
    ASSERT_TRUE(ada.runUntil([&] { return ada.entry(id) && ada.entry(id)->activeMatch; }));
    EXPECT_FALSE(leave());  // it has begun
    EXPECT_EQ(coinsOf(ada), 50);
}

TEST(Battles, TwoPlayersSeeEachOthersBallsAndResidents) {
    BattleClient ada("Ada", {.frameTime = 0.1f}), bob("Bob", {.frameTime = 0.1f, .with = &ada});
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    ASSERT_EQ(bob.join(id), "");
    ASSERT_EQ(ada.enterMatch(id), "");
    ASSERT_EQ(bob.enterMatch(id), "");
    EXPECT_EQ(ada.battle()->matchInfo->id, bob.battle()->matchInfo->id);
    ASSERT_TRUE(ada.runUntil(
        [&] {
            // The comma lets both players act in each round; only the check on the next line
            // decides whether the wait ends.
            ada.playOnBattle(), bob.playOnBattle();
            return ada.battle()->getBattleStageEvent<BattleStageResultsEvent>(0) != nullptr;
        },
        120));
    std::map<std::string, int> seenByAda;
    // Each note of a seen shot begins with the id of the player who took it, so the part before
    // the first space is the key to count by.
    for (auto& shot : ada.seen) ++seenByAda[shot.substr(0, shot.find(' '))];
    // Ada must have seen exactly as many shots from Bob as he has played. The lookup also makes
    // sure that he is a key of the map, so the 4 to 5 keys allowed below are Bob and three or four
    // others.
    EXPECT_EQ(seenByAda[bob.user().id], bob.battleShots.shots);
    EXPECT_GE(seenByAda.size(), 4u);  // a player who shoots with the others each time is not seen
    EXPECT_LE(seenByAda.size(), 5u);
    EXPECT_FALSE(seenByAda.contains(ada.user().id));
    EXPECT_EQ(ada.failure() + bob.failure(), "");
}

// All three stages count for the club, as the lists of rewards have promised it, and its place in the last one besides.
TEST(Battles, ThePlaceCountsForTheClub) {
    BattleClient ada("Ada", {.frameTime = 0.1f});
    // Lets time run for up to 20 seconds until the answer is there, and then hands on its value.
    const auto answerTo = [&](const auto& asked) {
        ada.runUntil([&] { return !asked.isPending(); }, 20);
        return asked.value();
    };
    // The question gets the club service while the client speaks, so the service belongs to Ada's
    // world and not to another one.
    const auto ask = [&](const auto& question) {
        return answerTo(ada.speaks([&] { return question(getService<GuildServiceApi>()); }));
    };
    ada.asServer([](ServerCall& call) {
        Reward gems;
        gems.things.premium = 100;
        giveReward(call, gems);
    });
    const GuildSettings settings{.name = "Battle Owls", .minimumJoinDivisionId = 1};
    const std::string club = ask([&](GuildServiceApi& clubs) { return clubs.createGuild(settings); });
    // Each call costs 64 seconds of the game's time, so it cannot be used in the middle of a
    // battle without letting the stages run on.
    const auto points = [&] {
        ada.run(64);  // they are told once a minute
        const auto info = ask([&](GuildServiceApi& clubs) { return clubs.getGuildInfo(club); });
        return info->getActiveSeasonPointsForUser(ada.user().id);
    };
    // Has to be read before the join; the points of the battle are the difference to this value.
    const int before = points();
    ada.battleShots.strokes = [](int, int) { return Stroke{.isHoled = true, .after = 6, .flight = 6}; };
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    ASSERT_EQ(ada.enterMatch(id), "");
    ASSERT_TRUE(ada.playBattleUntil([&] { return ada.battle()->getBattleMatchCompletedEvent() != nullptr; }));
    const int promised = ask([&](GuildServiceApi& clubs) {
        return clubs.getUserGuildSeasonPoints(ada.battle()->division->divisionType, 1, GameType::BATTLE, 3, {});
    });
    const auto season = ask([&](GuildServiceApi& clubs) { return clubs.getGuildSeasonConfigWithGuildId(club); });
    EXPECT_GT(promised, 0);
    // The gain has to be exact: the promised points plus the bonus for first place, with nothing
    // counted twice.
    EXPECT_EQ(points() - before, promised + battleBonusOf(season->pointsConfig, 1));

    // The table of clubs is kept for each stage, so it can still be asked for after the battle is
    // over.
    for (int stage = 0; stage < 3; ++stage) {
        const auto table = answerTo(ada.speaks([&] { return ada.battles().getGuildLeaderboard(id, stage); }));
        ASSERT_EQ(table.userLocalEntries.size(), 1u) << stage;
        EXPECT_EQ(table.userLocalEntries[0].guildId, club);
        EXPECT_EQ(table.userLocalEntries[0].totalScore, 3000);
        if (stage == 2) EXPECT_EQ(table.topEntries.front().guildId, club);  // before, others have several members in it
        if (stage == 0) EXPECT_GT(table.topEntries.size(), 1u) << "residents play for their clubs";
    }
}

// The end would else have a page for them, with nothing on it.
TEST(Battles, HaveNoTableOfClubsWhereTheseGetNothing) {
    const std::string usual = "\"guildBonusEnabled\": true";
    std::string text = *Folder("content/events").read("battles.json");
    // Searching from the start each time is no endless loop, since a replaced place no longer
    // matches. Every battle in the text loses the bonus, whichever one is open.
    for (auto at = text.find(usual); at != text.npos; at = text.find(usual))
        text.replace(at, usual.size(), "\"guildBonusEnabled\": false");
    OwnEvents server("battles.json", text);
    BattleClient ada("Ada", {.server = &*server, .frameTime = 0.1f});
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    ASSERT_EQ(ada.enterMatch(id), "");
    // Waits until the server has something complete in this battle; before that, an empty table
    // would prove nothing.
    ASSERT_TRUE(ada.runUntil([&] { return !ada.atServer().complete.empty(); }, 120));
    const auto asked = ada.speaks([&] { return ada.battles().getGuildLeaderboard(id, 0); });
    ASSERT_TRUE(ada.runUntil([&] { return !asked.isPending(); }));
    EXPECT_TRUE(asked.value().topEntries.empty());
}
