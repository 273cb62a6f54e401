/*
 * Plays matches between two game clients and one server in simulated time, and checks what both
 * clients and the server hold afterwards. Each test scripts the strokes as a function of hole and
 * shot, both counted from 0, lets the two meet, and steps them until both know the end. In between
 * it cuts links, kills games, holds back answers or changes the server's state. Most expectations
 * compare the two ends with each other, and the coins with those from before. Tests that play
 * several matches on the same clients let a little time pass after each one, before they meet
 * again.
 */
#include "../../Switches.h"
#include "../../server/OddQuestions.h"
#include "../../server/OwnServer.h"
#include "MatchClient.h"
#include "PassTime.h"
#include "features/battles/BattleMatchEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/service/InventoryCommands.h"
#include "features/h2h/TourRules.h"
#include "features/h2h/results/MatchGains.h"
#include "features/h2h/server/H2HReferee.h"
#include "features/h2h/service/H2HTopic.h"
#include "features/matches/MatchCommands.h"
#include "features/store/server/Rewards.h"
#include "net/commands/RequestException.h"

using namespace Game;

namespace {

// The order of the members matters: Bob is set up with Ada, and the ids are read from clients that
// exist already.
struct TwoInAMatch : testing::Test {
    MatchClient ada{"Ada"}, bob{"Bob", {.with = &ada}};
    std::vector<MatchClient*> both{&ada, &bob};
    std::string adas = ada.user().id, bobs = bob.user().id;

    bool bothPlayUntil(const std::function<bool()>& isSo, double atMost = 300) { return playUntil(both, isSo, atMost); }
    // Bob's strokes are not played meanwhile, as if nobody held his game.
    bool adaPlaysUntil(const std::function<bool()>& isSo, double atMost) { return playUntil({&ada}, isSo, atMost); }
    // Forgets the shots of the match before, since tests call this repeatedly, and then has both
    // ask for a match. False if they are not both in one within five seconds.
    bool meet() {
        for (MatchClient* player : both) player->readyFor = player->shotAt = std::nullopt;
        const auto first = ada.join(), second = bob.join();
        return bothPlayUntil([&] { return first.isResolved() && second.isResolved(); }, 5);
    }
    bool playToTheEnd(double atMost = 600) {
        return bothPlayUntil([&] { return ada.end() && bob.end(); }, atMost);
    }
    // Shots count from 0, so holesIn(3) misses with shots 0 and 1 and holes shot 2. Each is played
    // after the given seconds of the player's clock.
    static auto holesIn(int count, float after = 2) {
        return [=](int, int shot) { return Stroke{.isHoled = shot + 1 == count, .after = after}; };
    }
};

}

TEST_F(TwoInAMatch, TheFewerStrokesTakeThePurse) {
    const std::int64_t before = ada.coins();
    ada.strokes = [](int, int shot) {  // the putt is late for regulation, but Ada was on the green before
        using enum GreenInRegulationType;
        return Stroke{.isHoled = shot == 2, .feet = 10, .gir = shot == 0 ? SUCCEEDED : FAILED};
    };
    bob.strokes = holesIn(4, 3);
    ASSERT_TRUE(meet()) << ada.report();
    ada.run(0.1);
    EXPECT_EQ(ada.session()->matchInfo->id, bob.session()->matchInfo->id);
    // The fee is gone as soon as the match begins, and the server keeps the same amount in escrow.
    EXPECT_EQ(ada.coins(), before - ada.tour()->coinCost);
    EXPECT_EQ(ada.player().get<User>().h2hUserData->activeMatch->escrow, ada.tour()->coinCost);
    ASSERT_TRUE(playToTheEnd()) << ada.report();
    EXPECT_EQ(ada.end()->winner, adas);
    EXPECT_EQ(ada.end(), bob.end());
    EXPECT_EQ(ada.session()->log.lastHoleCompleteEvent()->scores.at(adas).gir, GreenInRegulationType::SUCCEEDED);
    // The player who had no chance any more was stopped: each has seen three shots of both.
    std::vector<std::string> shots = ada.seen;
    // Sorted, because the order in which the shots of two players arrive is not what is tested.
    std::ranges::sort(shots);
    EXPECT_EQ(shots,
              (std::vector{adas + " 0.0", adas + " 0.1", adas + " 0.2", bobs + " 0.0", bobs + " 0.1", bobs + " 0.2"}));
    ada.run(1);
    EXPECT_FALSE(ada.user().h2hUserData->activeMatch || ada.player().get<User>().h2hUserData->activeMatch);
    // Each reward counts once, also when it is told again beside another one.
    auto tally = [&] { return ada.h2h().getAndResetLBTrackingInfo(); };
    // Reading the tally also empties it, so the second reading shows just what was added after the
    // first.
    EXPECT_EQ(tally(), (LeaderboardTrackingInfo{ada.tour()->getPurse(false), 1, 1, 0, ada.tour()->trophiesEarned}));
    // An empty grant makes the server tell its rewards again, with the one from the match among
    // them.
    ada.asServer([](ServerCall& call) { addGrant(call, std::make_shared<DefaultRewardGrant>(), Reward()); }, 1);
    EXPECT_EQ(tally(), LeaderboardTrackingInfo());
    // The winner is one fee up and the loser one down. Bob is measured against Ada's former coins,
    // which works because both start with the same amount.
    EXPECT_EQ(coinsWithGrants(ada), before + ada.tour()->coinCost);
    EXPECT_EQ(coinsWithGrants(bob), before - ada.tour()->coinCost);
    EXPECT_EQ(ada.user().h2hUserData->entries.at(1).wins, 1);
    EXPECT_EQ(ada.user().h2hUserData->entries.at(1).trophies, ada.tour()->trophiesEarned);
    EXPECT_EQ(bob.user().h2hUserData->entries.at(1).losses, 1);
    EXPECT_EQ(ada.failure() + bob.failure(), "");
}

TEST_F(TwoInAMatch, APuttThatMissesIsNoLongestOne) {
    ada.strokes = [](int, int shot) {
        // The feet are what is left after the shot. The first leaves 60, the putt from there
        // misses and leaves 12, and the next one goes in from 12. The longest putt is therefore 12
        // and not 60.
        return Stroke{.isHoled = shot == 2, .feet = shot == 0 ? 60.0f : 12.0f, .isPutt = shot > 0};
    };
    bob.strokes = holesIn(5, 3);
    ASSERT_TRUE(meet()) << ada.report();
    ASSERT_TRUE(playToTheEnd()) << ada.report();
    const auto asked = ada.speaks([&] { return getService<UserServiceApi>().getUserSummary(adas); });
    ada.run(2);
    ASSERT_TRUE(asked.isResolved()) << ada.report();
    EXPECT_NEAR(asked.value().longestPutt, 12, 1);
}

// Over the ground, from where the ball would be played on: what its player has read before the next shot.
TEST_F(TwoInAMatch, WhoIsNotInReadsTheSameDistanceAsBeforeTheShot) {
    for (const bool isOutOfPlay : {false, true}) {
        // Ada never holes out, so her entry has to show a distance when Bob's first shot has ended
        // the hole.
        ada.strokes = [=](int, int) { return Stroke{.feet = 300, .isOutOfPlay = isOutOfPlay}; };
        bob.strokes = holesIn(1, 5);
        ASSERT_TRUE(meet()) << ada.report();
        ASSERT_TRUE(playToTheEnd()) << ada.report();
        const auto& results = ada.session()->log.lastHoleCompleteEvent()->results;
        const auto entry = std::ranges::find(results, adas, &MatchHoleLeaderboardEntry::userId);
        const MatchHoleInfo& played = ada.session()->matchInfo->matchCourseInfo.holes.at(0);
        // Tee and cup come from the built content, for the very hole, tee and pin of this match,
        // so the test needs build/content to exist.
        const HoleInPlay hole("build/content", ada.session()->courseConfig->asset, played.hole, played.tee, played.pin);
        const Vec3 way = hole.tee - hole.cup;
        // A ball out of play is played again from the tee, so the whole way from tee to cup is
        // left. Height is ignored on purpose: only x and z count. Otherwise the 300 feet of the
        // stroke must come back unchanged.
        EXPECT_NEAR(entry->distanceToHole.value_or(0), isOutOfPlay ? glm::length(Vec2(way.x, way.z)) : 300, 0.01f);
        ada.run(1);
    }
}

// Nobody can play on. Both have their fee back, and are free for the next match when their games start anew.
TEST_F(TwoInAMatch, IsCalledOffWhenTheHostHasTakenItsCourseOutOfTheGame) {
    const std::int64_t before = ada.coins();
    // Each plays one shot and then none, so the match is still open when its course disappears.
    ada.strokes = bob.strokes = [](int, int shot) { return Stroke{.isTaken = shot == 0}; };
    ASSERT_TRUE(meet()) << ada.report();
    // Ada's shot has to have reached Bob first: the match is then well under way, and not merely
    // about to start.
    ASSERT_TRUE(bothPlayUntil([&] { return std::ranges::count(bob.seen, adas + " 0.0") > 0; }, 30)) << bob.report();
    // Renames the course in the server's own copy of the match. The clients have loaded theirs
    // already and notice nothing.
    ada.asServer([id = ada.session()->matchInfo->id](ServerCall& call) {
        for (auto& hole : call.server.shared().change<MatchInfo>(id).matchCourseInfo.holes) hole.course = "gone";
    });
    ada.speaks([&] { ada.h2h().sendForfeitMatchAction(); });  // costs nothing any more
    ada.run(1);
    for (MatchClient* player : both) {
        // Both fees are back. Bob's coins are compared with Ada's earlier ones, as both began with
        // the same amount.
        EXPECT_EQ(player->coins(), before);
        EXPECT_FALSE(player->user().h2hUserData->activeMatch);
        EXPECT_EQ(player->user().userMessageData->messages.size(), 1u) << "a letter tells it";
        player->startAnew();
    }
    ada.run(1);
    EXPECT_TRUE(meet()) << ada.report();
}

TEST_F(TwoInAMatch, TieBreakersDecideByTheNearerBall) {
    // Hole 0 is always a tie at two strokes. Each number after it belongs to one tie-breaker, so
    // {0, 12} against {0, 12.5} is tied on hole 1 and won by half a foot on hole 2.
    const struct {
        const char* what;
        std::vector<float> adas, bobs;  // feet, one tie-breaker after the other; 0 is in the cup
        char winner;
    } cases[] = {{"on the second", {0, 12}, {0, 12.5f}, 'a'},
                 {"never", {0, 0, 0, 0}, {0, 0, 0, 0}, '-'},
                 {"a ball out of play is the farther one", {3}, {25}, 'b'}};
    for (auto& [what, adasFeet, bobsFeet, winner] : cases) {
        SCOPED_TRACE(what);
        const std::int64_t before = coinsWithGrants(ada) + coinsWithGrants(bob);
        auto plan = [](const std::vector<float>& feet) {
            // Holds the feet by reference, which is fine while the table of cases lives. Hole 1
            // reads the first number, hence the minus one.
            return [&feet](int hole, int shot) {
                if (hole == 0) return Stroke{.isHoled = shot == 1};
                const float distance = feet.at(std::size_t(hole - 1));
                // Exactly 3 feet also marks the ball as out of play, so another case must not use
                // 3 for an ordinary lie. That is why Ada's 3 loses to Bob's 25.
                return Stroke{.isHoled = distance == 0, .feet = distance, .isOutOfPlay = distance == 3};
            };
        };
        ada.strokes = plan(adasFeet), bob.strokes = plan(bobsFeet);
        ASSERT_TRUE(meet()) << ada.report();
        ASSERT_TRUE(playToTheEnd()) << ada.report();
        EXPECT_EQ(ada.end(), bob.end());
        // An empty winner stands for a match that nobody won.
        EXPECT_EQ(ada.end()->winner, winner == 'a' ? adas : winner == 'b' ? bobs : "");
        // Hole 0 comes before the tie-breakers, so the last index equals their number: 2 after two
        // of them, and 4 when even the fourth decides nothing.
        EXPECT_EQ(ada.session()->log.lastHoleStartedEvent()->holeIndex, int(adasFeet.size()));
        // A win moves a fee from one to the other and a draw gives both back, so the sum stays the
        // same in each case.
        EXPECT_EQ(coinsWithGrants(ada) + coinsWithGrants(bob), before);
        ada.run(1);
    }
}

TEST_F(TwoInAMatch, TheClockIsTheServersAndForgivesTheWay) {
    const struct {
        const char* what;
        float after;     // seconds of that player's clock, which has 40
        float underWay;  // seconds
        bool isCounted;
    } cases[] = {{"let go with its last moment, and half a second on the line", 39.95f, 0.5f, true},
                 {"too late", 41.5f, 0, false}};
    for (auto& [what, after, underWay, isCounted] : cases) {
        SCOPED_TRACE(what);
        // The first shot would be a hole in one. If the server doesn't accept it, the lost clock
        // counts as shot 0, and shot 1 goes in.
        ada.strokes = [&, after = after](int, int shot) {
            return shot == 0 ? Stroke{.isHoled = true, .after = after} : Stroke{.isHoled = shot == 1};
        };
        // Bob needs six strokes at 35 seconds each, so he can't finish before Ada's late shot is
        // decided.
        bob.strokes = [](int, int shot) { return Stroke{.isHoled = shot == 5, .after = 35}; };
        ada.link->weather().delay = {};
        ASSERT_TRUE(meet());
        // The line gets slow only after the hole has begun, so that the delay affects Ada's shot
        // and not the meeting. In the first case the shot leaves at 39.95 and arrives at about
        // 40.45, after the 40 seconds have ended, and must still count.
        ada.run(7);
        ada.link->weather().delay = seconds(underWay);
        ASSERT_TRUE(playToTheEnd());
        ada.link->weather().delay = {};
        // One stroke if the shot counted, otherwise two: the clock that ran out and the shot that
        // was holed.
        EXPECT_EQ(ada.end()->scores.at(adas), isCounted ? 1 : 2);
        EXPECT_EQ(ada.end(), bob.end());
        ada.run(1);
    }
}

TEST_F(TwoInAMatch, WhoLetsTwoClocksRunOutHasGivenUp) {
    // Ada is connected and looks on, but never shoots.
    ada.strokes = [](int, int) { return Stroke{.isTaken = false}; };
    bob.strokes = [](int, int) { return Stroke{.isTaken = true, .after = 30}; };
    ASSERT_TRUE(meet());
    // Two clocks of 40 seconds make 80, so 120 leaves room for the meeting and for Bob's balls to
    // roll.
    ASSERT_TRUE(playToTheEnd(120));
    EXPECT_EQ(bob.end()->winner, bobs);
    EXPECT_EQ(bob.end()->forfeiter, adas);
    EXPECT_EQ(ada.end(), bob.end());
}

// The link of a game that hangs stays alive, so nobody sees it go. It has as long as a player who is away, and less
// when everybody waits for it alone.
TEST_F(TwoInAMatch, AGameThatHangsHoldsUpNobody) {
    for (const bool isAdaIn : {false, true}) {
        SCOPED_TRACE(isAdaIn);
        // The round before has switched this off.
        bob.isPlays = true;
        // Either Ada is soon in and waits for Bob alone, or she goes on playing every 30 seconds
        // and never holes out. The two lambdas differ in type, so one is wrapped in std::function
        // to give the choice a common type.
        ada.strokes = isAdaIn ? std::function(holesIn(3)) : [](int, int) { return Stroke{.after = 30}; };
        bob.strokes = [](int, int) { return Stroke{}; };
        ASSERT_TRUE(meet()) << ada.report();
        // The time is taken from a shot of Bob's, so that both rounds begin at the same point of
        // his game.
        ASSERT_TRUE(bothPlayUntil([&] { return bob.shotAt.has_value(); }));
        bob.isPlays = false;
        const double hangs = ada.world.time.real;
        ASSERT_TRUE(bothPlayUntil([&] { return ada.end().has_value(); }, 100)) << ada.report();
        // The limit is much shorter when Ada is in: about 36 seconds against 66, with 3 either way
        // for the flight of the ball.
        EXPECT_NEAR(ada.world.time.real - hangs, isAdaIn ? 36 : 66, 3) << "3 s of them their ball flies, or up to 8";
        EXPECT_EQ(ada.end()->winner, adas);
        ada.run(1);
    }
}

// A client that never listens could otherwise keep everybody waiting for a minute, again and again, and pay nothing.
TEST_F(TwoInAMatch, WhoNeverComesCallsItOffForNothingOnlyAtOnce) {
    HostileClient eve(ada.server, "eve");
    // Writes the messages by hand, without a game behind them, so Eve can ask and then ignore
    // whatever comes back. The half second lets the request reach the server before the next step.
    const auto asks = [&](auto request) {
        request.topic = std::string(H2HTopic::id);
        eve.say(writeJson(std::shared_ptr<ApplicationMessage>(std::make_shared<decltype(request)>(request))));
        ada.run(0.5);
    };
    for (const double after : {4, 50}) {
        SCOPED_TRACE(after);
        JoinH2HMatchRequest request;
        request.matchConfigId = ada.tour()->matchConfigId, request.currencyType = CurrencyType::Virtual;
        // Eve asks first, so that Ada finds her waiting and becomes her opponent.
        asks(request);
        const auto joined = ada.join();
        ASSERT_TRUE(ada.runUntil([&] { return joined.isResolved(); }, 5)) << ada.report();
        const std::string eves = ada.session()->opponentUserId;
        const auto coins = [&] { return ada.server.player(eves).get<User>().globalProgress->virtualCoins; };
        // Read after the match was made, so her fee is already gone. Having it back therefore
        // means more coins than this.
        const std::int64_t paid = coins();
        ada.run(after);
        asks(CancelH2HMatchRequest());
        ASSERT_TRUE(ada.runUntil([&] { return ada.end().has_value(); }, 2)) << ada.report();
        // After 4 seconds the match is called off: Eve has her fee back and nobody wins. After 50
        // she has kept Ada waiting, so the fee stays paid and Ada wins.
        EXPECT_EQ(coins(), after < 10 ? paid + ada.tour()->coinCost : paid);
        EXPECT_EQ(ada.end()->winner, after < 10 ? "" : adas);
        ada.run(1);
    }
}

// A client that comes and goes, to think for longer or to make the other one give up.
TEST_F(TwoInAMatch, ComingAndGoingHoldsUpNobody) {
    // Bob never shoots in these cases. He repeats a cycle of being there and being away: 4.5, 55
    // or 14 seconds long.
    const struct {
        const char* what;
        double there, away;  // seconds
        bool isStartedAnew;
    } cases[] = {{"cut off for a moment whenever their clock has ended", 4, 0.5, false},
                 {"away for long, and silent in between", 30, 25, true},
                 {"killed whenever they have a clock", 12, 2, true}};
    for (auto& [what, there, away, isStartedAnew] : cases) {
        SCOPED_TRACE(what);
        ada.strokes = holesIn(3), bob.strokes = [](int, int) { return Stroke{.isTaken = false}; };
        ASSERT_TRUE(meet()) << ada.report();
        const double since = ada.world.time.real;
        // The 600 seconds only keep the test from running for ever. The real limit is the 200
        // below, in which the longest cycle fits three times.
        while (!ada.end() && ada.world.time.real - since < 600) {
            // Whether this ends by time or by the end of the match doesn't matter here, since the
            // loop asks again.
            bothPlayUntil([&] { return ada.end().has_value(); }, there);
            // Cutting alone would let the game connect again at once, so the link is also down
            // until Bob comes back.
            bob.link->weather().isDown = true, bob.link->cutSockets();
            adaPlaysUntil([&] { return ada.end().has_value(); }, away);
            bob.link->weather().isDown = false;
            if (isStartedAnew) bob.startAnew();
        }
        EXPECT_LT(ada.world.time.real - since, 200) << "for one stroke of theirs";
        ASSERT_TRUE(ada.end());
        EXPECT_EQ(ada.end()->winner, adas);
        // Gives Bob's game time to hear of the end and settle before the next meeting.
        ada.run(20);
    }
}

// The link is cut, the game is killed, or it never comes back.
TEST_F(TwoInAMatch, SomebodyIsAway) {
    ada.strokes = bob.strokes = holesIn(3);
    bob.strokes = holesIn(4);
    const std::int64_t before = coinsWithGrants(ada) + coinsWithGrants(bob);
    ASSERT_TRUE(meet());
    ada.run(7);
    // What is shot without a link counts when it is back.
    bob.link->weather().isDown = true, bob.link->cutSockets();
    // Bob plays on without a link: his game takes the shot, and Ada must not have seen it even
    // eight seconds later.
    bothPlayUntil([&] { return bob.shotAt.has_value(); }, 20);
    ada.run(8);
    EXPECT_EQ(std::ranges::count(ada.seen, bobs + " 0.0"), 0);
    bob.link->weather().isDown = false;
    ASSERT_TRUE(playToTheEnd());
    // Exactly once: the shot is neither lost nor sent twice when the link is back.
    EXPECT_EQ(std::ranges::count(ada.seen, bobs + " 0.0"), 1);
    EXPECT_EQ(ada.end()->winner, adas);
    ada.run(1);

    ASSERT_TRUE(meet());
    bob.link->weather().isDown = true, bob.link->cutSockets();
    // Ada takes so long that the match can't be decided by strokes before Bob's absence ends it.
    ada.strokes = [](int, int) { return Stroke{.after = 35}; };
    ada.readyFor = ada.shotAt = std::nullopt;
    ASSERT_TRUE(adaPlaysUntil([&] { return ada.end().has_value(); }, 75));
    EXPECT_EQ(ada.end()->forfeiter, bobs);
    // The link is still set to be down, so the test relies on the new start to connect Bob again.
    bob.startAnew();  // Bob's game had given up, too
    ASSERT_TRUE(playUntil(
        {&bob}, [&] { return bob.end().has_value(); }, 20))
        << bob.report();
    EXPECT_EQ(bob.end(), ada.end());
    // Ada has won twice, once by strokes and once because Bob stayed away, and both times coins
    // only moved between them.
    EXPECT_EQ(coinsWithGrants(ada) + coinsWithGrants(bob), before);
}

// Ada has holed out and is cut off. Bob's last ball, which can't save him, still rolls when her time to return is over.
TEST_F(TwoInAMatch, WhoHasWonMayBeAway) {
    bool isLate = false;
    ada.strokes = holesIn(2);
    // Bob holds his second shot until isLate changes, which the lambda reads by reference in the
    // middle of the hole.
    bob.strokes = [&](int, int shot) { return Stroke{.isTaken = shot == 0 || isLate, .after = 30}; };
    ASSERT_TRUE(meet()) << ada.report();
    ASSERT_TRUE(bothPlayUntil([&] { return std::ranges::count(bob.seen, adas + " 0.1") > 0; }, 30));
    ada.link->weather().isDown = true, ada.link->cutSockets();
    // Ada has a minute to return. Just before it is over the match must still be open, since Bob
    // has a stroke to play.
    EXPECT_FALSE(playUntil(
        {&bob}, [&] { return bob.end().has_value(); }, 58.5));
    // Bob's second ball misses. With two strokes and no ball in the cup he can't reach Ada's two
    // any more.
    isLate = true;
    ASSERT_TRUE(playUntil(
        {&bob}, [&] { return bob.end().has_value(); }, 20))
        << bob.report();
    EXPECT_EQ(bob.end()->winner, adas);
    // Ada was away for too long, but she had already finished, so her win must not turn into
    // giving up.
    EXPECT_EQ(bob.end()->forfeiter, "");
}

// Two games of one person could else climb to the top without a shot.
TEST_F(TwoInAMatch, GivingUpBeforeTheFirstStrokePaysTheStakeAndTheRestOnceADay) {
    // Meets and gives up before a stroke is played. A failed assertion leaves only this lambda and
    // not the test.
    const auto giveUp = [&](MatchClient& loser) {
        ASSERT_TRUE(meet()) << ada.report();
        loser.speaks([&] { loser.h2h().sendForfeitMatchAction(); });
        ASSERT_TRUE(playToTheEnd(5));
        ada.run(1);
    };
    const auto trophies = [](MatchClient& player) {
        return player.player().get<User>().h2hUserData->getTotalTrophies();
    };
    // Enough coins for the fees of all the matches below. The balance to compare with is read
    // after this.
    for (MatchClient* player : both)
        player->asServer([](ServerCall& call) { call.player.change<User>().globalProgress->virtualCoins = 100'000; });
    const int won = ada.tour()->trophiesEarned, stake = ada.tour()->coinCost;
    const std::int64_t before = coinsWithGrants(ada);
    // What Bob's result screen says of Ada. It is computed from the last grant he has to claim, so
    // it must be read before another match adds one.
    const auto trophiesShownOfAda = [&] {
        return bob.speaks([&] {
            const auto& grants = bob.player().get<User>().rewards->rewardsToClaim;
            const auto grant = std::dynamic_pointer_cast<H2HMatchRewardGrant>(grants.back());
            return MatchGains(*bob.session(), *grant).opponentTrophies;
        });
    };
    giveUp(bob);
    EXPECT_EQ(trophies(ada), won);
    EXPECT_EQ(trophiesShownOfAda(), won);
    // The stake is paid for each win, so after the second Ada has two stakes more and after the
    // fourth four. Trophies came with the first win alone.
    for (int i = 2; i <= 4; ++i) {
        giveUp(bob);
        EXPECT_EQ(trophiesShownOfAda(), 0);
        EXPECT_EQ(coinsWithGrants(ada), before + i * stake);
    }
    giveUp(ada);
    // Four stakes won and one lost leave three. Giving up takes no trophies from her.
    EXPECT_EQ(coinsWithGrants(ada), before + 3 * stake);
    EXPECT_EQ(trophies(ada), won);
    EXPECT_EQ(ada.player().get<User>().numberOfPinsEarned, 1);
    // A day later a win like this brings trophies once more.
    ada.run(24 * 3600);
    giveUp(bob);
    EXPECT_EQ(trophies(ada), 2 * won);
    EXPECT_EQ(ada.failure() + bob.failure(), "");
}

// On a slow line, a shot would else wait for a whole way there and back.
TEST_F(TwoInAMatch, AShotWaitsForNoOtherAnswer) {
    ada.strokes = holesIn(2), bob.strokes = holesIn(3);
    ASSERT_TRUE(meet()) << ada.report();
    // The server doesn't answer this command for now. If shots queued up behind it, the match
    // would not reach its end.
    ada.server.faults.heldCommands = {"SelectBallCommand"};
    ada.speaks([] { getService<ConnectionServiceApi>().runCommand<SelectBallCommand>({"basic"}).ifPossible(); });
    ASSERT_TRUE(playToTheEnd()) << ada.report();
    EXPECT_EQ(ada.end(), (MatchClient::End{adas, "", {{adas, 2}, {bobs, 3}}}));
}

// Also when the server has not answered yet what was asked before.
TEST_F(TwoInAMatch, ABallThatIsChosenBeforeAShotIsPlayedInIt) {
    ada.strokes = holesIn(2), bob.strokes = holesIn(3);
    ada.asServer([](ServerCall& call) {
        RewardedItem things;
        things.ballCardPacks = {{"dewdrop", 3}};
        giveReward(call, things);
    });
    ASSERT_TRUE(meet()) << ada.report();
    // The upgrade is left without an answer, so the choice of the ball is asked for while another
    // request is still open.
    ada.server.faults.heldCommands = {"UpgradeClubCommand"};
    ada.speaks([&] {
        auto& gear = getService<InventoryServiceApi>();
        gear.upgradeClub(ada.user(), "putter_1", 2).ifPossible();
        gear.selectBall(ada.user(), "dewdrop", "").ifPossible();
    });
    ASSERT_TRUE(playToTheEnd()) << ada.report();
    // Three were given and two are left: the choice was known in time for the shot, and the two
    // strokes of this hole used up one ball. With a late choice it would still be three.
    EXPECT_EQ(ada.player().get<User>().inventory->balls.at("dewdrop")->quantity, 2);
}

// A player whose game was killed goes on where their ball lies, or sees how it ended.
TEST_F(TwoInAMatch, AKilledGameGoesOnWhereItWas) {
    ada.strokes = holesIn(4), bob.strokes = holesIn(5);
    ASSERT_TRUE(meet());
    // Shot 1 is the second one. The game is killed right after it, before anybody has confirmed
    // the shot.
    ASSERT_TRUE(bothPlayUntil([&] { return bob.shotAt == std::pair(0, 1); }, 90));
    bob.startAnew();  // with a shot on its way
    ASSERT_TRUE(bothPlayUntil([&] { return bob.isPlaying() && bob.session()->log.lastHoleStartedEvent(); }, 20))
        << bob.report();
    const auto hole = bob.session()->log.lastHoleStartedEvent();
    // The shot that was on its way has counted: it is the last one known, the ball no longer lies
    // on the tee, and the score is 2.
    EXPECT_EQ(hole->playerStates.at(bobs).lastShotInfo->shotIndex, 1);
    EXPECT_FALSE(hole->playerStates.at(bobs).lastShotInfo->ballSetupData.teeShot);
    EXPECT_TRUE(hole->playerStates.at(adas).lastShotInfo)
        << writeJson(*hole) << writeJson(ada.seen) << writeJson(bob.seen);
    EXPECT_EQ(bob.session()->log.scorecard->getHoleScore(bobs, 0), 2);
    bob.startAnew();
    // Bob starts again but can't reach the server, so Ada finishes without him.
    bob.link->weather().isDown = true;
    ada.strokes = [](int, int shot) { return Stroke{.isHoled = shot == 3, .after = 1}; };
    ASSERT_TRUE(adaPlaysUntil([&] { return ada.end().has_value(); }, 100));
    EXPECT_EQ(ada.end()->winner, adas);
    // On the server the match stays with Bob until he has seen how it ended. This is what leads
    // his next start to the result.
    EXPECT_TRUE(bob.player().get<User>().h2hUserData->activeMatch);
    bob.startAnew();
    ASSERT_TRUE(playUntil(
        {&bob}, [&] { return bob.end().has_value(); }, 20))
        << bob.report();
    EXPECT_EQ(bob.end(), ada.end());
    bob.run(1);
    EXPECT_FALSE(bob.player().get<User>().h2hUserData->activeMatch);
}

// After a match each of them may do anything, in any order and at any moment: nobody waits for ever, and nobody pays
// for a match that is not played. MATCH_STATES=all tries each half second of the results.
TEST_F(TwoInAMatch, OnceMoreOnlyIfBothWantIt) {
    // Sixteen pairs of wishes at 0, 2 and 4 seconds make 48 matches. The thorough run takes eleven
    // moments from 0 to 5 and makes 176.
    const bool isThorough = bool(switches::matchStates);
    enum class Wish { Again, AgainAndThenNot, No, Killed };
    constexpr Wish wishes[] = {Wish::Again, Wish::AgainAndThenNot, Wish::No, Wish::Killed};
    using Joined = H2HServiceApi::JoinedMatch;
    // Carries out a wish and returns the request if there is one to wait for. The id is read
    // first, because a new start drops the session it comes from.
    auto does = [](MatchClient& player, Wish wish) -> std::optional<Joined> {
        const std::string match = player.session()->matchInfo->id;
        if (wish == Wish::Killed) return player.startAnew(), std::nullopt;
        if (wish == Wish::No) return player.speaks([&] { player.h2h().rejectRematch(match); }), std::nullopt;
        const auto joined = player.speaks([&] {
            const auto asked = player.h2h().rematch(player.tour(), match, CurrencyType::Virtual, false);
            asked.ifPossible();
            return asked;
        });
        // Takes the request back after 0.2 seconds. The other player may have agreed by then, so
        // this wish can end either way.
        if (wish == Wish::AgainAndThenNot) {
            player.run(0.2);
            player.speaks([&] { player.h2h().cancelMatch(); });
        }
        return joined;
    };
    for (MatchClient* player : both)
        player->asServer([](ServerCall& call) { call.player.change<User>().globalProgress->virtualCoins = 100'000; });
    const std::int64_t before = coinsWithGrants(ada) + coinsWithGrants(bob);
    // Inside these loops adas and bobs are wishes and hide the ids of the fixture.
    for (Wish adas : wishes)
        for (Wish bobs : wishes)
            for (double between = 0; between <= 5; between += isThorough ? 0.5 : 2) {
                SCOPED_TRACE(std::string(enumText(adas)) + " " + std::string(enumText(bobs)) + " after " +
                             std::to_string(between));
                ASSERT_TRUE(meet()) << ada.report();
                ada.speaks([&] { ada.h2h().sendForfeitMatchAction(); });
                ASSERT_TRUE(playToTheEnd(5));
                ada.run(1);
                const auto first = does(ada, adas);
                ada.run(between);
                const auto second = does(bob, bobs);
                ada.run(14);  // a player who was killed has left after ten seconds
                // Whatever was asked for has been answered or refused. Nobody is still waiting.
                EXPECT_FALSE((first && first->isPending()) || (second && second->isPending()));
                const bool isAgain = ada.isPlaying() && bob.isPlaying();
                // It must never happen that one plays while the other doesn't. Only the clear
                // wishes fix the outcome: two that want it get a match, and one refusal prevents
                // it.
                EXPECT_EQ(ada.isPlaying(), bob.isPlaying());
                if (adas == Wish::Again && bobs == Wish::Again) EXPECT_TRUE(isAgain);
                if (adas == Wish::No || bobs == Wish::No) EXPECT_FALSE(isAgain);
                // The new match is given up as well, so that both are free for the next pair of
                // wishes.
                if (isAgain) {
                    bob.speaks([&] { bob.h2h().sendForfeitMatchAction(); });
                    ASSERT_TRUE(playToTheEnd(5));
                    ada.run(1);
                }
                // A player whose slots are full wins coins in place of a bag.
                const std::int64_t more = coinsWithGrants(ada) + coinsWithGrants(bob) - before;
                // Fees and purses cancel out between the two. What is left over can only be coins
                // paid in place of bags, so it is a multiple of that amount.
                EXPECT_GE(more, 0);
                EXPECT_EQ(more % coinsInsteadOfBag(*ada.tour()), 0);
                if (HasFailure()) return;
            }
}

// The server ends, another one goes on with its state, and both come back to it. Then one of them loses their own link.
TEST(MatchOnANewServer, TheServersAbsenceIsNobodysOwn) {
    // Owns the folder with the server's state. It is declared first and so outlives both servers.
    World shelf;
    const GameServer::Settings settings{.folder = shelf.part<DataFolder>().inside("server")};
    // An optional, so that emplace can end the old server before it builds the new one in the same
    // place. Ada's pointer to it keeps its address.
    std::optional<GameServer> server(std::in_place, settings);
    MatchClient ada("Ada", {.server = &*server}), bob("Bob", {.with = &ada});
    const std::vector both{&ada, &bob};
    ada.strokes = bob.strokes = [](int, int shot) { return Stroke{.isHoled = shot == 3, .after = 20}; };
    const auto first = ada.join(), second = bob.join();
    ASSERT_TRUE(playUntil(
        both, [&] { return first.isResolved() && second.isResolved(); }, 5));
    ada.run(2);
    for (MatchClient* player : both) player->link->weather().isDown = true, player->link->cutSockets();
    server.emplace(settings);
    // The clients' clocks move on by 15 seconds while they have no link.
    for (MatchClient* player : both) passTimeUntil(*player->clock, player->clock->utc() + 15s);
    ada.run(15);
    for (MatchClient* player : both) player->startAnew();
    ASSERT_TRUE(playUntil(
        both, [&] { return ada.isPlaying() && bob.isPlaying(); }, 10))
        << ada.report();
    ada.run(1);
    ada.link->weather().isDown = true, ada.link->cutSockets();
    // Ada has the full minute for her own absence. If the 15 seconds without a server counted too,
    // they would make 65 with these 50, and the match would have ended.
    EXPECT_FALSE(playUntil(
        {&bob}, [&] { return bob.end().has_value(); }, 50));
}

// A host writes 0 for a tour that takes no tickets. The game offers none there, but a changed client may send them.
TEST(MatchFees, NobodyEntersForNoTickets) {
    const std::string file = "gamedata/tours.json", price = "\"sponsorshipCost\": ";
    std::string tours = *Folder("content").read(file);
    // Replaces the first price in the file and the one digit after it by 0. That price has to
    // belong to the tour Ada enters and to have a single digit.
    tours.replace(tours.find(price), price.size() + 1, price + "0");
    OwnServer server(OwnServer::Files{{file, tours}});
    MatchClient ada("Ada", {.server = &*server});
    std::string refusal;
    const auto ask = [&](CurrencyType currency) {
        return ada.speaks([&] { return ada.h2h().joinMatch(ada.tour(), currency, false); });
    };
    ask(CurrencyType::SponsorshipTicketsH2H).catchError(&ada.listener, [&](const Failure& failure) {
        refusal = failure.as<ServiceApiException>()->errorCode;
    });
    // The refusal arrives only when time passes.
    ada.run(1);
    EXPECT_EQ(refusal, "INVALID_DATA");
    // The same tour still takes coins, so it was the currency that was refused. Ada is alone on
    // this server and gets a match all the same.
    const auto joined = ask(CurrencyType::Virtual);
    EXPECT_TRUE(ada.runUntil([&] { return joined.isResolved(); }, 30)) << ada.report();
}

TEST(MatchEvents, WhatAClientDoesNotKnowIsLeftOut) {
    const auto message = readJson<MatchEventsMessage>(
        R"({"events": [{"type": "MeteorEvent", "matchId": "1"}, {"type": "StageEvent", "matchId": "2", "stageIndex": 3},
            {"type": "UserMatchActionEvent", "matchId": "3", "action": {"type": "SomersaultAction"}}]})");
    // The unknown event is dropped and the other two move up. An unknown action does not take its
    // event with it: the event stays, with an empty action.
    ASSERT_EQ(message.events.size(), 2u);
    EXPECT_EQ(dynamic_cast<BattleStageEvent&>(*message.events[0]).stageIndex, 3);
    EXPECT_FALSE(dynamic_cast<UserMatchActionEvent&>(*message.events[1]).action);
}
