/*
 * Plays tournament rounds through RoundClient against a game server and compares the client's
 * session, the stored round and the events the server sends out. The strokes function decides when
 * a ball is holed, playUntil drives the play until a condition holds, and run lets time pass.
 * RoundDeedsPage adds up the server's events in the RoundDeeds of the running test, which it
 * reaches through a global pointer. Several tests disturb a round by restarts, a dead link,
 * leaping clocks or the end of the stage, then check card, table and entry.
 */
#include "PassTime.h"
#include "RoundClient.h"
#include "features/progression/Deeds.h"
#include "features/tournaments/server/RoundReferee.h"
#include "features/tournaments/server/TournamentTables.h"

using namespace Game;

namespace {

std::vector<int> strokesOn(const std::vector<MatchScorecard::HoleScore>& card) {
    std::vector<int> strokes;
    for (auto& hole : card) strokes.push_back(hole.strokes);
    return strokes;
}

// What the server has counted.
struct RoundDeeds {
    int shots = 0, gear = 0;
    std::vector<int> holes;
    std::vector<RoundPlayed> rounds;
};
// The test does not build the server pages itself, so this pointer leads them to its counters. It
// is null between tests, and the listeners check that before they count.
RoundDeeds* roundDeeds = nullptr;
struct RoundDeedsPage : ServerPage {
    explicit RoundDeedsPage(GameServer& server) {
        server.hear<ShotPlayed>([](ServerCall&, const ShotPlayed&) {
            if (roundDeeds) ++roundDeeds->shots;
        });
        server.hear<GearUsedUp>([](ServerCall&, const GearUsedUp&) {
            if (roundDeeds) ++roundDeeds->gear;
        });
        server.hear<HolePlayed>([](ServerCall&, const HolePlayed& hole) {
            if (roundDeeds) roundDeeds->holes.push_back(hole.on.holeIndex);
        });
        server.hear<RoundPlayed>([](ServerCall&, const RoundPlayed& round) {
            if (roundDeeds) roundDeeds->rounds.push_back(round);
        });
    }
};
const ServerPageClass<RoundDeedsPage> roundDeedsPage;

// Members are built before the constructor's body runs, so roundDeeds is set once ada and her
// server are up; what happens while she starts is not counted. The destructor clears it before the
// members go, so that a server shutting down finds null and not a dying counter.
struct ARound : testing::Test {
    RoundDeeds deeds;
    ARound() { roundDeeds = &deeds; }
    ~ARound() override { roundDeeds = nullptr; }
    void give(SpecialPin pin, int count) {
        ada.asServer([&](ServerCall& call) { call.player.change<User>().inventory->specialPins[pin] = count; });
    }
    int practicePins() { return ada.player().get<User>().inventory->specialPins.valueOr(SpecialPin::PRACTICE_PIN); }

    // The order matters: id and adas are read from ada, which therefore has to be declared first.
    RoundClient ada{"Ada"};
    std::string id = ada.running()->id;
    std::string adas = ada.user().id;

    // Filters a copy of the table. There may be two rows for one player, while a later round is
    // under way beside a finished one.
    auto rowsOf(RoundClient& client) {
        auto rows = client.table(id);
        std::erase_if(rows, [&](auto& row) { return row.userId != client.user().id; });
        return rows;
    }
};

}

TEST_F(ARound, NineHolesAreOneCardOneRowAndOneEntry) {
    // Shots count from 0, so hole 0 is holed by shot 2, which is the third stroke; holes 1 and 2
    // take 4 and 5, then it repeats. That gives 3 x 12 = 36 strokes, exactly par, hence parScore 0
    // below.
    ada.strokes = [](int hole, int shot) { return Stroke{.isHoled = shot == 2 + hole % 3}; };
    ASSERT_EQ(ada.play(id), "") << ada.report();
    ASSERT_TRUE(ada.entry(id)->activeMatch);
    EXPECT_EQ(rowsOf(ada).size(), 1u);
    for (int holes = 1; holes <= 9; ++holes) {
        ASSERT_TRUE(ada.playUntil([&] {
            const auto last = ada.session()->log.lastHoleCompleteEvent();
            return last && last->holeIndex == holes - 1;
        })) << holes;
        const auto rows = rowsOf(ada);
        ASSERT_EQ(rows.size(), 1u);
        EXPECT_EQ(rows[0].thruHole, holes);
        EXPECT_EQ(rows[0].roundFinal, holes == 9);
        EXPECT_TRUE(rows[0].rank);
    }
    EXPECT_EQ(ada.end(), FinalMatchStatus::COMPLETE);
    EXPECT_EQ(strokesOn(ada.card()), (std::vector{3, 4, 5, 3, 4, 5, 3, 4, 5}));
    EXPECT_EQ(rowsOf(ada)[0].parScore, 0);
    ada.run(1);
    EXPECT_FALSE(ada.entry(id)->activeMatch);
    EXPECT_EQ(ada.entry(id)->getStageRoundsCompleted(0), 1);
    EXPECT_TRUE(ada.player().names<TournamentRound>().empty());
    EXPECT_EQ(deeds.shots, 36);
    EXPECT_EQ(deeds.gear, 9);
    EXPECT_EQ(deeds.holes, (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8}));
    ASSERT_EQ(deeds.rounds.size(), 1u);
    EXPECT_EQ(std::pair(deeds.rounds[0].strokes, deeds.rounds[0].par), std::pair(36, 36));
    EXPECT_EQ(ada.failure(), "");
}

// The game is killed, with or without its last shot on the way: it goes on where the ball lies.
TEST_F(ARound, GoesOnWhereTheBallLies) {
    ASSERT_EQ(ada.play(id), "");
    // A Shot is hole, attempt and number, each from 0: the second shot of the second hole has just
    // been struck. The restart must not lose it, so the card then shows 2 strokes there and the
    // next shot has index 2.
    ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt == RoundClient::Shot{1, 0, 1}; }));
    ada.startAnew();
    ASSERT_EQ(ada.resume(id), "") << ada.report();
    const auto hole = ada.session()->log.lastHoleStartedEvent();
    ASSERT_TRUE(hole);
    EXPECT_EQ(hole->holeIndex, 1);
    EXPECT_NEAR(hole->playerStates.at(adas).lastShotInfo->distanceToHole, 100, 0.01f);
    EXPECT_FALSE(hole->playerStates.at(adas).lastShotInfo->ballSetupData.teeShot);
    EXPECT_EQ(ada.session()->ownEvents().getShotIndex(), 2);
    EXPECT_EQ(strokesOn(ada.card()), (std::vector{4, 2}));
    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }));
    EXPECT_EQ(strokesOn(ada.card()), std::vector(9, 4));
}

// It is sent at the next login, and only then.
TEST_F(ARound, ALastShotThatComesLateEndsItAllTheSame) {
    ASSERT_EQ(ada.play(id), "");
    ASSERT_TRUE(ada.playUntil([&] { return ada.readyFor == RoundClient::Shot{8, 0, 3}; }));
    ada.run(0.5);
    // Cut before the stroke is made, so that the server cannot have heard of it. Nothing here sets
    // isDown back; the test counts on the new start to bring a link that works.
    ada.link->weather().isDown = true, ada.link->cutSockets();
    ada.playOn();
    ASSERT_EQ(ada.shotAt, (RoundClient::Shot{8, 0, 3}));
    ada.run(0.1);
    ada.startAnew();
    ada.run(2);
    EXPECT_FALSE(ada.entry(id)->activeMatch) << ada.report();
    EXPECT_EQ(ada.entry(id)->getStageRoundsCompleted(0), 1);
    EXPECT_TRUE(rowsOf(ada)[0].roundFinal);
    EXPECT_EQ(ada.resume(id), "User not in tournament or division");
    EXPECT_EQ(deeds.shots, 36);
}

TEST_F(ARound, AShotCountsOnceAndOnlyWhenItIsMeant) {
    ASSERT_EQ(ada.play(id), "");
    const std::string match = ada.session()->matchInfo->id;
    const struct {
        int hole, attempt, number, shotsThen;
    } sent[] = {{0, 0, 0, 1}, {0, 0, 0, 1}, {0, 0, 2, 1}, {1, 0, 1, 1}, {0, 1, 1, 1}, {0, 0, 1, 2}};
    for (auto& [hole, attempt, number, shotsThen] : sent) {
        ada.send(ada.shot({hole, attempt, number}, {}));
        ada.run(7);  // until the ball lies
        EXPECT_EQ(deeds.shots, shotsThen) << hole << "." << attempt << "." << number;
        EXPECT_EQ(ada.session()->ownEvents().getShotIndex(), shotsThen);
    }
    EXPECT_EQ(ada.failure(), "");
}

// The pin is taken at the end of a practice, which changes neither card nor equipment.
TEST_F(ARound, APracticeIsLeftBeforeAndAfterAStrokeAndPlayedToItsEnd) {
    auto practise = [&](bool active) {
        const auto sent = ada.speaks([&] { return ada.tournaments().sendPracticePinAction(active); });
        ada.runUntil([&] { return !sent.isPending(); });
        ada.run(0.2);
    };
    auto hole = [&] { return *ada.session()->log.lastHoleStartedEvent(); };
    ASSERT_EQ(ada.play(id), "");
    practise(true);  // without a pin
    EXPECT_FALSE(ada.player().get<TournamentRound>(ada.session()->matchInfo->id).isPractice);
    give(SpecialPin::PRACTICE_PIN, 2);
    // No stroke was made in between, so the attempt stays 0 and both pins are kept. One stroke is
    // enough, as the next step shows, to cost a pin and raise the attempt.
    practise(true), practise(false);
    EXPECT_EQ(std::pair(hole().holeAttempt, practicePins()), std::pair(0, 2));

    practise(true);
    ASSERT_TRUE(ada.playUntil([&] { return ada.session()->ownEvents().getShotIndex() == 1; }));
    practise(false);
    EXPECT_EQ(std::pair(hole().holeAttempt, practicePins()), std::pair(1, 1));
    EXPECT_EQ(ada.session()->ownEvents().getShotIndex(), 0);

    practise(true);
    ASSERT_TRUE(ada.playUntil([&] { return hole().holeAttempt == 2; }));
    EXPECT_EQ(std::pair(hole().holeIndex, practicePins()), std::pair(0, 0));
    EXPECT_TRUE(ada.session()->log.lastHoleCompleteEvent()->scores.empty());
    EXPECT_EQ(deeds.shots + deeds.gear, 0);
    const auto& round = ada.player().get<TournamentRound>(ada.session()->matchInfo->id);
    EXPECT_EQ(std::pair(round.holes.size(), round.presentScore().strokes), std::pair(std::size_t(0), 0));

    // The game is killed in the middle of a practice, whose pin is gone by then: the player plays for real, from the
    // tee.
    give(SpecialPin::PRACTICE_PIN, 1);
    practise(true);
    ASSERT_TRUE(ada.playUntil([&] { return ada.session()->ownEvents().getShotIndex() == 2; }));
    give(SpecialPin::PRACTICE_PIN, 0);
    ada.startAnew();
    ASSERT_EQ(ada.resume(id), "");
    EXPECT_FALSE(hole().practice || hole().playerStates.at(adas).lastShotInfo);
    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }));
    EXPECT_EQ(strokesOn(ada.card()), std::vector(9, 4));
    // Only the nine real holes are in this count; the strokes of the practices are not.
    EXPECT_EQ(deeds.shots, 36);
}

TEST_F(ARound, ANewOneEndsTheOneUnderWay) {
    ASSERT_EQ(ada.play(id), "");
    ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt == RoundClient::Shot{2, 0, 1}; }));
    const auto first = ada.session()->matchInfo->id;
    ASSERT_EQ(ada.play(id), "");
    EXPECT_NE(ada.session()->matchInfo->id, first);
    EXPECT_EQ(ada.session()->log.lastHoleStartedEvent()->holeIndex, 0);
    EXPECT_EQ(ada.entry(id)->getStageReplays(0), 1);
    EXPECT_EQ(rowsOf(ada).size(), 1u);
    // Five strokes on each hole make 45 against a par of 36, the +9 seen below.
    ada.strokes = [](int, int shot) { return Stroke{.isHoled = shot == 4}; };
    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }));
    ada.run(0.5);
    ASSERT_EQ(ada.play(id), "");
    // Four strokes a hole is level par, so after two holes this round already stands before the
    // finished one at +9.
    ada.strokes = [](int, int shot) { return Stroke{.isHoled = shot == 3}; };
    ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt == RoundClient::Shot{2, 0, 1}; }));
    auto rows = rowsOf(ada);  // the best one and the present one
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(std::pair(rows[0].parScore, rows[0].thruHole), std::pair(0, 2));
    EXPECT_EQ(std::pair(rows[1].parScore, rows[1].thruHole), std::pair(9, 9));
    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }));
    rows = rowsOf(ada);
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_EQ(rows[0].parScore, 0);
    ada.run(0.5);
    ASSERT_EQ(ada.play(id), "");
    const auto gaveUp = ada.speaks([&] { return ada.tournaments().forfeitTournamentMatch(id); });
    ada.run(1);
    EXPECT_TRUE(gaveUp.isResolved() && gaveUp.value());
    EXPECT_EQ(ada.end(), FinalMatchStatus::USER_CANCELLED);
    EXPECT_NE(ada.play(id), "");  // three replays, and no more
    EXPECT_EQ(rowsOf(ada).size(), 1u);
    EXPECT_EQ(ada.failure(), "");
}

// Whatever the server's clock does, also when it was wrong by a day and is set right with the next start.
TEST_F(ARound, EachStrokeCountsWhileClocksLeap) {
    ASSERT_EQ(ada.play(id), "");
    // The leaps add up: measured from its start value, clockAhead becomes 50 s, 0, 1 h and 0
    // again, so the clock jumps forward and back, with a stroke made after each jump.
    for (const Duration leap : {Duration(50s), Duration(-50s), Duration(1h), Duration(-1h)}) {
        ada.link->weather().clockAhead += leap;
        const auto before = ada.shotAt;
        ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt != before; })) << toText(leap);
        ada.run(0.1);  // the ball still flies
    }
    const std::string match = ada.session()->matchInfo->id;
    ada.run(10);
    // Instead of turning the clock back, the stored times are moved a day ahead, which looks the
    // same to the round: its last ball would lie still only tomorrow. The next shot must be taken
    // nevertheless.
    const Failure failure = ada.server.attempt("a clock that is set back", [&] {
        auto& round = ada.player().change<TournamentRound>(match);
        round.stillAt += 24h, round.landedAt += 24h;
    });
    EXPECT_FALSE(failure);
    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }));
    EXPECT_EQ(ada.end(), FinalMatchStatus::COMPLETE);
    EXPECT_EQ(ada.failure(), "");
}

// A stage closes 5 s after its end: what was taken in time still counts.
TEST_F(ARound, TimeIsUp) {
    const Instant end = ada.running()->config->getEndTime();
    auto goTo = [&](Instant when) { passTimeUntil(*ada.clock, when), ada.run(0.5); };
    RoundClient bob("Bob", {.with = &ada});
    ASSERT_EQ(ada.play(id), "");
    ASSERT_EQ(bob.play(id), "");
    // Ada has one shot left on the last hole. Bob has joined but made no stroke, so he will stand
    // in the table without a rank.
    ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt == RoundClient::Shot{8, 0, 2}; }));
    ada.run(1);
    bob.startAnew();
    bob.link->weather().isDown = true, bob.link->cutSockets();
    // After goTo and run it is 2.5 s past the end (-2 + 0.5 + 4), and her round is still open. The
    // last shot has at most 2 s more, which stays within the 5 s.
    goTo(end - 2s);
    ada.run(4);
    EXPECT_FALSE(ada.end());
    ada.playUntil([&] { return ada.end().has_value(); }, 2);
    EXPECT_EQ(ada.end(), FinalMatchStatus::COMPLETE);
    ada.run(8);
    const auto rows = ada.table(id);
    EXPECT_GT(rows.size(), 50u);
    ASSERT_FALSE(ada.tournaments().getActiveUserTournamentEntry(id));
    EXPECT_EQ(ada.entry(id)->stages.at(0).roundsCompleted, 1);
    const auto bobs = std::ranges::find(rows, bob.user().id, &TournamentLeaderboard::Entry::userId);
    ASSERT_NE(bobs, rows.end());
    EXPECT_FALSE(bobs->rank);
    bob.startAnew();
    EXPECT_FALSE(bob.entry(id)->activeMatch);
    EXPECT_EQ(writeJson(bob.table(id)), writeJson(rows));  // both see the same
    goTo(end + 20h);
    EXPECT_EQ(writeJson(ada.table(id)), writeJson(rows));
}

TEST_F(ARound, TwoOnTheSameHoleSeeEachOther) {
    RoundClient bob("Bob", {.with = &ada});
    ASSERT_EQ(ada.play(id), "");
    ASSERT_EQ(bob.play(id), "");
    EXPECT_EQ(writeJson(ada.session()->matchInfo->matchCourseInfo),
              writeJson(bob.session()->matchInfo->matchCourseInfo));
    const std::string bobs = bob.user().id;
    ASSERT_TRUE(ada.playUntil([&] { return ada.session()->log.lastHoleStartedEvent()->holeIndex == 1; }));
    ASSERT_TRUE(bob.playUntil([&] { return bob.shotAt == RoundClient::Shot{1, 0, 1}; }));
    ada.run(1);
    // Players see each other's shots only on the hole they share: Bob, still on hole 0, sees Ada's
    // four shots there. When he plays hole 0 himself she has gone on to hole 1, so she sees just
    // his two shots on that one.
    EXPECT_EQ(bob.seen, (std::vector{adas + " 0.0", adas + " 0.1", adas + " 0.2", adas + " 0.3"}));
    EXPECT_EQ(ada.seen, (std::vector{bobs + " 1.0", bobs + " 1.1"}));
}
