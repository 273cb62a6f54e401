/*
 * Calls battles off in several ways and checks the players' coins, entries and next join
 * afterwards. Some tests run two servers one after the other on the same state folder, so the
 * second one has to settle what the first has left there. The last two work on a running server,
 * one by telling it that a battle is called off and one by rewriting its calendar. A player's sum
 * is set before the join, a lower sum shows that the fee was taken, and the full sum at the end
 * shows that it came back.
 */
#include "../../server/OwnEvents.h"
#include "BattleClient.h"
#include "PassTime.h"
#include "features/battles/server/BattleMatches.h"
#include "features/leaderboards/LeagueUserData.h"

// Battles that do not take place, or not to their end: whoever is still in one gets the fee back and can enter the
// next.
using namespace Game;

namespace {

// Set anew for each player before the join, so that a refund can be checked as an exact sum and
// not only as a rise.
constexpr std::int64_t purse = 500;

struct PayingPlayer : BattleClient {
    PayingPlayer(const std::string& name, Options options) : BattleClient(name, std::move(options)) {}
    // Must come before a join: it opens the division as well as filling the purse, and a later
    // call would hide whether the fee came back.
    void getsPurse() {
        player().change<User>().leagueUserData->maxDivisionIdReached = 2;
        player().change<User>().globalProgress->virtualCoins = purse;
    }
    std::int64_t coins() { return player().get<User>().globalProgress->virtualCoins; }
};

// As if the royale battles had been taken out, and others had come.
std::string otherBattles() {
    // Only the first match is replaced. If the name is no longer in the text, find gives npos and
    // replace throws, so the test stops instead of running with the usual battles.
    std::string text = *Folder("content/events").read("battles.json");
    const std::string_view name = "\"royale\"";
    return text.replace(text.find(name), name.size(), "\"duels\"");
}

}

// In the lobby, and behind the first shot.
TEST(BattlesCalledOff, ASeriesThatIsTakenOutPaysBackItsPlayers) {
    for (const bool isPlaying : {false, true}) {
        SCOPED_TRACE(isPlaying ? "in the battle" : "in the lobby");
        World shelf;
        // The folder belongs to the shelf, which outlives both servers; that is how the second one
        // finds the first one's battle.
        const Folder state(shelf.part<DataFolder>().at("state"));
        std::string id;
        Instant ended{};
        {
            GameServer server({.folder = state});
            PayingPlayer ada("Ada", {.server = &server, .frameTime = 0.1f});
            ada.getsPurse();
            id = ada.open()->id;
            ASSERT_EQ(ada.join(id, DivisionType::Rookie), "");
            // Without this check the equality at the end would also hold for a battle that had
            // cost nothing.
            ASSERT_LT(ada.coins(), purse);
            if (isPlaying) {
                ASSERT_EQ(ada.enterMatch(id), "");
                ASSERT_TRUE(ada.playBattleUntil([&] { return ada.battleShots.shots == 1; }));
            }
            ada.run(1);
            // Taken as the last thing before the first server goes, since the next client's clock
            // has to be led past this moment.
            ended = server.now();
        }
        OwnEvents server("battles.json", otherBattles(), state);
        PayingPlayer ada("Ada", {.server = &*server, .frameTime = 0.1f});
        // The new client comes with a clock of its own. Three seconds beyond the old end, time
        // does not run backwards for what is stored.
        passTimeUntil(*ada.clock, ended + 3s);
        ada.run(2);
        EXPECT_EQ(ada.coins(), purse);
        EXPECT_EQ(ada.user().globalProgress->virtualCoins, purse);
        EXPECT_FALSE(ada.entry(id));
        const auto& tickets = ada.user().matchUserData;
        // Having no tickets at all is as good as an empty list of matches, so the null case is let
        // through before the list is read.
        EXPECT_TRUE(!tickets || tickets->activeMatches.empty());
        ASSERT_TRUE(ada.open());
        // A player who is held in one battle is refused by the next, so this join shows that the
        // old entry is really gone.
        EXPECT_EQ(ada.join(ada.open()->id, DivisionType::Rookie), "");
        EXPECT_EQ(ada.failure(), "");
    }
}

// The server's next start may be on another day.
TEST(BattlesCalledOff, WhatTheServerHasSleptThroughPaysBackItsPlayers) {
    for (const bool isPlaying : {false, true}) {
        SCOPED_TRACE(isPlaying ? "in the battle" : "in the lobby");
        World shelf;
        const Folder state(shelf.part<DataFolder>().at("state"));
        std::string adasId;
        Instant now{};
        {
            GameServer server({.folder = state});
            PayingPlayer ada("Ada", {.server = &server, .frameTime = 0.1f});
            ada.getsPurse();
            const std::string id = ada.open()->id;
            ASSERT_EQ(ada.join(id, DivisionType::Rookie), "");
            ASSERT_LT(ada.coins(), purse);
            if (isPlaying) ASSERT_EQ(ada.enterMatch(id), "");
            ada.run(1);
            // The id is kept because no client is made for the second server, and its first step
            // comes a day after the last one here.
            adasId = ada.player().id, now = server.now() + 24h;
        }
        GameServer server({.folder = state});
        // Twenty steps of 250 ms, from 0 to 4.75 s, are all the time the server gets to pay back.
        for (const Instant end = now + 5s; now < end; now += 250ms) server.step(now);
        const User& ada = server.player(adasId).get<User>();
        EXPECT_EQ(ada.globalProgress->virtualCoins, purse);
        EXPECT_TRUE(ada.battleUserData->activeEntries.empty()) << writeJson(*ada.battleUserData);
        for (auto& id : server.shared().names<BattleMatch>()) EXPECT_TRUE(server.shared().get<BattleMatch>(id).isOver);
    }
}

TEST(BattlesCalledOff, ARunningBattleLetsAllPlayersGo) {
    PayingPlayer ada("Ada", {.frameTime = 0.1f}), bob("Bob", {.frameTime = 0.1f, .with = &ada}),
        cleo("Cleo", {.frameTime = 0.1f, .with = &ada});
    const std::string id = ada.open()->id;
    for (auto* player : {&ada, &bob, &cleo}) {
        player->getsPurse();
        ASSERT_EQ(player->join(id, DivisionType::Rookie), "");
    }
    for (auto* player : {&ada, &bob, &cleo}) ASSERT_EQ(player->enterMatch(id), "");
    // Cleo takes no shot, and is out before it is called off.
    ASSERT_TRUE(ada.runUntil([&] { return ada.playOnBattle(), bob.playOnBattle(), cleo.battle()->isEliminated; }, 120));
    // The message is given straight to the server for this one battle; the calendar stays as it
    // is.
    ada.asServer([&](ServerCall& call) { call.server.tell(call, BattleCalledOff{id}); }, 2);
    for (auto* player : {&ada, &bob}) {
        const auto end = player->battle()->getBattleMatchCompletedEvent();
        EXPECT_TRUE(end && end->cancelled);
        EXPECT_EQ(player->coins(), purse);
        EXPECT_FALSE(player->entry(id));
    }
    // Cleo had already lost when the battle was called off, so her fee stays spent, yet she can
    // join the next one like the others.
    EXPECT_LT(cleo.coins(), purse);
    for (auto* player : {&ada, &bob, &cleo}) EXPECT_EQ(player->join(player->open()->id, DivisionType::Rookie), "");
}

// Whoever enters lets a battle begin early, and the one whose turn comes next has its place: here there is none.
TEST(BattlesCalledOff, TheLastOneBeforeAGapCanBeEntered) {
    const std::string text = *Folder("content/events").read("battles.json"),
                      usual = "\"first\": \"2026-01-05T00:00:00Z\"";
    for (const bool isOnlyOne : {false, true}) {
        SCOPED_TRACE(isOnlyOne ? "it takes place once" : "the next one is called off");
        OwnEvents own("battles.json", text);
        PayingPlayer ada("Ada", {.server = &*own, .frameTime = 0.1f});
        ada.getsPurse();
        // The battle after the open one starts five minutes later; this is the moment that the
        // changed calendar turns on.
        const Instant next = ada.open()->config->startTime + 5min;
        std::string changed = text;
        // The inner search finds the series and the outer one its first date after that, so the
        // same date in an earlier series is left alone.
        const auto series = changed.find(usual, changed.find("\"royale\""));
        // Everything from the date up to the length is replaced, and whatever stood between them
        // goes too. What is left is a single date, five minutes after the battle that was open.
        if (isOnlyOne)
            changed.replace(series, changed.find("\"length\"", series) - series,
                            "\"first\": \"" + toText(next) + "\", ");
        else
            changed.insert(series, "\"calledOff\": [\"" + toText(next) + "\"], ");
        // Written into the content of the server that is already running; the 65 seconds after it
        // give the server time to take up the new text.
        Folder((*own).settings().content).write("events/battles.json", changed);
        ada.run(65);
        ASSERT_TRUE(ada.open());
        const std::string id = ada.open()->id;
        ASSERT_EQ(ada.join(id, DivisionType::Rookie), "");
        ASSERT_EQ(ada.enterMatch(id), "");
        ada.run(20);
        // A fresh start after the entry has to cope with a calendar that has nothing in the next
        // place.
        ada.startAnew();
        EXPECT_EQ(ada.failure(), "");
    }
}
