/*
 * Plays lucky shot and mini golf without screens: MiniGamePlayer signs in to a server in the same
 * process, builds shot reports and sends them through the services. The tests then compare the
 * answer, the player's state, the wallet and what the server has heard. Answers arrive while run()
 * passes time, so a run has to stand between a request and the reading of its result. The cups
 * come from the event files, by the sequence number in the player's state.
 */
#include "../../account/SkipTutorial.h"
#include "../../server/OwnServer.h"
#include "MiniGameDays.h"
#include "PassTime.h"
#include "account/UserServiceApi.h"
#include "core/time/TimeUtil.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/progression/Deeds.h"
#include "models/GameDataServiceApi.h"
#include "net/LocalGame.h"

using namespace Game;

namespace {

// A player of this device who plays the small games without screens, by sending what the game sends. The golf school
// has opened them.
struct MiniGamePlayer : LocalGame {
    // The last run lets the answers arrive. user(), state() and golfState() dereference without a
    // check, so they need a login that has gone through.
    explicit MiniGamePlayer(Options options = {}) : LocalGame(std::move(options)) {
        skipTutorial(server);
        signInAs("Ada");
        getService<UserServiceApi>().loginUser({});
        getService<GameDataServiceApi>().getGlobalGameData(false);
        run(1);
    }

    LuckyShotServiceApi& luckyShot() { return getService<LuckyShotServiceApi>(); }
    MiniGamesServiceApi& miniGolf() { return getService<MiniGamesServiceApi>(); }
    User& user() { return *getService<UserServiceApi>().getUser(); }
    LuckyShotUserData& state() { return *user().luckyShotUserData; }
    MiniGamesUserData::MiniGolfState& golfState() { return *user().miniGamesUserData->miniGolf; }

    // Today's event as the server has it.
    template <class Day>
    Day today(const char* file) {
        const auto days = smallGameDays<Day>(file);
        // The series repeats: with 10 days, sequence number 23 is entry 3. The lucky shot's number
        // is used for mini golf too, so both series have to stand at the same day.
        return days.at(std::size_t(state().sequenceNumber) % days.size());
    }
    Vec3 cup() { return cupOf(today<LuckyShotDay>("luckyshot.json")); }
    Vec3 laneTee() { return today<MiniGolfDay>("minigolf.json").tees.at(std::size_t(golfState().assignedTee)); }
    Vec3 laneCup() { return today<MiniGolfDay>("minigolf.json").cups.at(std::size_t(golfState().assignedPin)); }

    // A shot that came to rest so far from the cup.
    ReplayShotData shot(const Vec3& cup, float feet) {
        // Each report gets a new number. The ball rests 2 higher than the cup, so rings must go by
        // the flat distance: 4.9 away in a ring of 5 would be about 5.3 with the height.
        return smallGameShot(user().id, ++shots, today<LuckyShotDay>("luckyshot.json").event.config.ballPos,
                             cup + Vec3(0, 2, feet));
    }
    ReplayShotData putt(const Vec3& from, float feet) {
        ReplayShotData record = shot(laneCup(), feet);
        record.shotReplayData->getFirstSnapshot()->position = from;
        return record;
    }
    // No value means that nothing was won. An unresolved answer gives no value either, but also
    // fails the test.
    std::optional<RewardedItem> shoot(float feet, std::optional<int> ring = {}) {
        const auto won = luckyShot().sendTakeShot(ring, shot(cup(), feet));
        run(1);
        EXPECT_TRUE(won.isResolved()) << report();
        return won.isResolved() ? won.value() : std::nullopt;
    }
    int shots = 0;
};

// Just inside a ring.
float in(const MiniGameEventConfig& config, int ring) { return config.ringRadii.at(std::size_t(ring)) - 0.1f; }

}

// A report with nothing but a place in the cup is no shot: it wins nothing, and costs none.
TEST(LuckyShot, AReportWithoutAFlightCountsForNothing) {
    MiniGamePlayer ada;
    const int free = ada.state().freeShotsRemaining;
    const ReplayShotData whole = ada.shot(ada.cup(), 0);
    ASSERT_TRUE(whole.isWhole());
    // Each copy is spoiled by putting in another pointer, not by writing through the one it has,
    // so `whole` stays as it was.
    std::vector<std::pair<const char*, ReplayShotData>> reports(4, {"", whole});
    reports[0].first = "no set-up", reports[0].second.shotSetupData = nullptr;
    reports[1].first = "no flight", reports[1].second.shotReplayData = std::make_shared<ShotReplayDataModel>();
    // The results still say that the ball lies in the cup; what is missing is the snapshots that
    // lead there.
    reports[1].second.shotReplayData->results = whole.shotReplayData->results;
    reports[2].first = "nothing", reports[2].second.shotReplayData = nullptr;
    // The last snapshot lies 100 from the cup, while the results will claim the cup.
    reports[3].first = "ends elsewhere", reports[3].second = ada.shot(ada.cup(), 100);
    reports[3].second.shotReplayData->results.stopPosition = ada.cup();
    for (auto& [what, report] : reports) {
        const auto won = ada.luckyShot().sendTakeShot(0, report);
        ada.run(1);
        // Resolved without a value: the server has answered, and the answer is that nothing was
        // won.
        EXPECT_TRUE(won.isResolved() && !won.value()) << what;
        EXPECT_EQ(ada.state().freeShotsRemaining, free) << what;
    }
}

// A host may begin the series on the day on which everybody comes for the first time.
TEST(MiniGames, TheFirstDayHasItsFreeShots) {
    OwnServer::Files files;
    for (const char* file : {"events/luckyshot.json", "events/minigolf.json"}) {
        const std::string first = "1970-01-01";
        std::string text = *Folder("content").read(file);
        // The first such date in the file gives way to the clock's own day, which is the first 10
        // characters of its text. If the date were not found, replace would throw.
        files[file] = text.replace(text.find(first), first.size(), toText(ManualClock().utc()).substr(0, first.size()));
    }
    OwnServer host(files);
    MiniGamePlayer ada({.server = &*host});
    ASSERT_EQ(ada.state().sequenceNumber, 0);
    EXPECT_EQ(ada.state().freeShotsRemaining, 5);
    EXPECT_EQ(ada.golfState().freeShotsRemaining, 5);
}

TEST(LuckyShot, WhatTheShotWinsIsInWalletAndBag) {
    MiniGamePlayer ada;
    const auto event = ada.luckyShot().getCurrentLuckyShotEventData();
    ASSERT_TRUE(event);
    ASSERT_TRUE(event->config.courseDefn.configItem) << event->config.courseDefn.course;
    ASSERT_TRUE(ada.luckyShot().isLuckyShotActive());
    const int free = ada.state().freeShotsRemaining;
    const auto coins = ada.user().globalProgress->virtualCoins;
    const auto clubsBefore = ada.user().inventory->getExistingClubAndBallIds();
    // Two shots follow, a miss and a hit, and both have to be free ones.
    ASSERT_GT(free, 1);
    std::vector<std::string> deeds;
    ada.server.hear<ShotPlayed>([&](ServerCall&, const ShotPlayed& shot) { deeds.push_back("shot " + shot.on.id); });
    ada.server.hear<RingHit>([&](ServerCall&, const RingHit& hit) { deeds.push_back("ring " + hit.on.id); });

    // Ring 0 is claimed beside a record that ends 1 outside the last ring. The record decides:
    // nothing is won, but the shot is spent.
    EXPECT_FALSE(ada.shoot(event->config.ringRadii.back() + 1, 0)) << "the index beside the record counts for nothing";
    const auto won = ada.shoot(in(event->config, 0));
    ASSERT_TRUE(won);
    EXPECT_EQ(ada.state().freeShotsRemaining, free - 2);
    EXPECT_EQ(ada.state().shotsTaken, 2);
    EXPECT_EQ(ada.state().targetIndexesAchieved, std::set{0});
    const std::string& id = event->config.id;
    EXPECT_EQ(deeds, (std::vector{"shot " + id, "shot " + id, "ring " + id}));

    const auto rows = ada.luckyShot().getRewards();
    const auto row = std::ranges::find_if(rows, [](auto& row) { return row.ringIndex == 0; });
    ASSERT_NE(row, rows.end());
    EXPECT_EQ(won->virtualCoins, row->rewardDefn.coins);
    EXPECT_EQ(ada.user().globalProgress->virtualCoins, coins + won->virtualCoins);
    std::int64_t cards = 0;
    for (auto& pack : won->clubCardPacks) {
        cards += pack.count;
        const auto* club = ada.user().inventory->clubs.get(pack.club);
        ASSERT_TRUE(club && *club) << pack.club;
        EXPECT_TRUE((*club)->config) << pack.club;
        // The first card of a new club is the club itself: 3 cards leave 2 points. A club owned
        // before gets all 3, and the check takes it that it had no points until then.
        EXPECT_EQ((*club)->upgradePoints, clubsBefore.contains(pack.club) ? pack.count : pack.count - 1);
    }
    EXPECT_EQ(cards, row->rewardDefn.getNumCommon() + row->rewardDefn.getNumRare() + row->rewardDefn.getNumEpic());
}

// From the same place each ring pays once, from the inside out; the last one brings them all back.
TEST(LuckyShot, TheBoardFillsAgainWhenAllRingsAreWon) {
    MiniGamePlayer ada;
    const auto event = ada.luckyShot().getCurrentLuckyShotEventData();
    // Paid shots are added so that the loop can go on when the free ones run out.
    ada.player().change<User>().luckyShotUserData->paidShotsRemaining = 20;
    for (int ring = 0; ring < event->maxTargetRings; ++ring) {
        // Read before the shot, which may take the last free one; free and paid shots have reward
        // rows of their own.
        const bool isFree = ada.state().freeShotsRemaining > 0;
        const auto won = ada.shoot(in(event->config, 0));
        ASSERT_TRUE(won) << ring;
        const auto rows = ada.luckyShot().getRewards();
        const auto row = std::ranges::find_if(rows, [&](auto& row) {
            return row.ringIndex == ring && (row.shotType == MiniGameShotType::free) == isFree;
        });
        EXPECT_EQ(won->virtualCoins, row->rewardDefn.coins) << ring;
    }
    EXPECT_TRUE(ada.state().targetIndexesAchieved.empty());
}

TEST(LuckyShot, PaidShotsFollowFreeOnesAndWithoutAnyNothingIsWon) {
    MiniGamePlayer ada;
    const auto& config = ada.luckyShot().getCurrentLuckyShotEventData()->config;
    ada.player().change<User>().luckyShotUserData->paidShotsRemaining = 1;
    while (ada.state().freeShotsRemaining > 0) ada.shoot(1000);
    EXPECT_EQ(ada.state().paidShotsRemaining, 1);
    const auto paid = ada.shoot(in(config, 0));
    ASSERT_TRUE(paid);
    EXPECT_EQ(ada.state().paidShotsRemaining, 0);
    const auto coins = ada.user().globalProgress->virtualCoins;
    // With nothing left even a good shot wins nothing, and the count stays at 0 instead of falling
    // below.
    EXPECT_FALSE(ada.shoot(in(config, 1)));
    EXPECT_EQ(ada.state().paidShotsRemaining, 0);
    EXPECT_EQ(ada.user().globalProgress->virtualCoins, coins);
}

// The answer is lost, and the game is killed before it can ask again. The next run does.
TEST(LuckyShot, AShotOutlivesTheProcessAndCountsOnce) {
    // Declared outside the block, so the server and what it knows outlive the first game.
    GameServer server;
    std::string resendList;
    std::int64_t coins = 0;
    {
        MiniGamePlayer ada({.server = &server});
        coins = ada.user().globalProgress->virtualCoins;
        // The shot's command is held from here on, so it stays in the resend list that the next
        // game is given.
        server.faults.heldCommands.insert("TakeLuckyShotCommand");
        const auto& config = ada.luckyShot().getCurrentLuckyShotEventData()->config;
        (void)ada.luckyShot().sendTakeShot(0, ada.shot(ada.cup(), in(config, 0)));
        ada.run(1);
        resendList = ada.resendList();
        EXPECT_FALSE(resendList.empty());
    }
    // Must come before the second game, or what it resends would be held too.
    server.faults.heldCommands.clear();
    MiniGamePlayer again({.server = &server, .resendList = resendList});
    again.run(5);
    // However often the command was sent, it counts as applied once, and the coins below show that
    // its win was not lost.
    EXPECT_EQ(server.timesApplied("TakeLuckyShotCommand"), 1);
    EXPECT_EQ(again.state().shotsTaken, 1);
    EXPECT_GT(again.user().globalProgress->virtualCoins, coins);
}

TEST(LuckyShot, EachDayBringsNewShots) {
    MiniGamePlayer ada;
    const int free = ada.state().freeShotsRemaining, yesterday = ada.state().sequenceNumber;
    // One free shot is spent first, so that the full number on the next day proves a refill.
    ada.shoot(1000);
    passTimeUntil(ada.world, ada.world.clock().utc() + 24h);
    ada.run(70);
    EXPECT_EQ(ada.state().freeShotsRemaining, free);
    EXPECT_EQ(ada.state().sequenceNumber, yesterday + 1);
    EXPECT_EQ(ada.luckyShot().getCurrentLuckyShotEventData()->config.sequenceNumber, yesterday + 1);
}

// Midnight brings another hole. A player in the middle of a game ends it with the rings that they see.
TEST(LuckyShot, AGameThatWasBegunIsFinishedBeforeTheNextEvent) {
    MiniGamePlayer ada;
    (void)ada.luckyShot().sendLuckyShotSessionState(true);
    ada.run(1);
    const int free = ada.state().freeShotsRemaining, begun = ada.state().sequenceNumber;
    // The day passes while the session is open, so the number stays. shoot() takes its cup by the
    // number in the state and so still plays the old hole.
    passTimeUntil(ada.world, ada.world.clock().utc() + 24h);
    ada.run(70);
    EXPECT_EQ(ada.luckyShot().getCurrentLuckyShotEventData()->config.sequenceNumber, begun);
    EXPECT_TRUE(ada.shoot(1));
    EXPECT_EQ(ada.state().freeShotsRemaining, free - 1);

    (void)ada.luckyShot().sendLuckyShotSessionState(false);
    ada.run(1);
    // Ending the session lets the new day in within a second, and its free shots with it.
    EXPECT_EQ(ada.luckyShot().getCurrentLuckyShotEventData()->config.sequenceNumber, begun + 1);
    EXPECT_EQ(ada.state().freeShotsRemaining, free);
}

TEST(MiniGolf, APuttIsPaidByItsLaneAndRing) {
    MiniGamePlayer ada;
    const auto event = ada.miniGolf().getCurrentMiniGamesEventData();
    ASSERT_TRUE(event && event->config.courseDefn.configItem);
    // The count cannot be -1, so the check below holds only if an event has arrived.
    int told = -1;
    Object ears;
    EventHub::instance()->subscribe<MiniGolfUserDataUpdatedEvent>(
        &ears, [&](const MiniGolfUserDataUpdatedEvent& event) { told = event.updatedMiniGolfData.freeShotsRemaining; });
    ada.run(0.1);
    const int free = ada.golfState().freeShotsRemaining;
    EXPECT_EQ(told, free);

    // The putt starts where it ends, in the cup, so there is nothing to pay, whatever ring is
    // claimed beside it.
    const auto none =
        ada.miniGolf().sendTakeShot(MiniGames::MINI_GOLF, 0, ada.putt(ada.laneCup(), 0), MiniGameShotType::free);
    ada.run(1);
    EXPECT_TRUE(none.isResolved() && !none.value()) << "a ball that begins in the cup";
    EXPECT_TRUE(ada.golfState().targetIndexesAchieved.empty());
    EXPECT_EQ(ada.golfState().freeShotsRemaining, free);

    // No ring is sent; the server has to find ring 1 from where the ball rests.
    const auto won = ada.miniGolf().sendTakeShot(MiniGames::MINI_GOLF, {},
                                                 ada.putt(ada.laneTee(), in(event->config, 1)), MiniGameShotType::free);
    ada.run(1);
    ASSERT_TRUE(won.isResolved() && won.value()) << ada.report();
    EXPECT_EQ(told, free - 1);
    EXPECT_EQ(ada.golfState().targetIndexesAchieved, std::set{1});
    // holeIndex counts from 0 and miniGameHole from 1, so hole 3 has the rows with holeIndex 2.
    for (auto& row : ada.miniGolf().getRewards())
        if (row.holeIndex + 1 == event->config.miniGameHole && row.ringIndex == 1 &&
            row.shotType == MiniGameShotType::free)
            EXPECT_EQ(won.value()->virtualCoins, row.rewardDefn.coins);

    (void)ada.miniGolf().sendMiniGolfSessionState(true);
    (void)ada.luckyShot().sendLuckyShotSessionState(true);
    ada.run(1);
    EXPECT_TRUE(ada.golfState().isInActiveSession && ada.state().isInActiveSession);
}
