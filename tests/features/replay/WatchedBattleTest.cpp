/*
 * Plays battles by touch on Ada's phone while Bob's phone shows them, and compares what both have
 * seen. The fixture brings Ada into a battle, starts Bob's watching mode and collects the flights
 * of her ball on either phone. The tests then break connections, kill her game, let her drop out
 * or let nothing come at all, and check where Bob ends up. One test needs no second player: it
 * keeps a shot of a battle and plays it again from the list of replays.
 */
#include "KeptShot.h"
#include "WatchedStar.h"
#include "core/text/Translation.h"
#include "features/battles/BattleScreens.h"
#include "play/modes/RemoteShotManager.h"

using namespace Game;

namespace {

struct OwnServer {
    GameServer own;  // with the recorded golf, which a phone's own one lacks
    Phone phone{own};
};
// The bases are built in the order in which they stand here. OwnServer has to come first, because
// WatchedStar is given its phone and already reads the server from it.
struct WatchedBattleTest : testing::Test, private OwnServer, WatchedStar {
    WatchedBattleTest() : WatchedStar(phone) {}
};

}

TEST_F(WatchedBattleTest, IsSeenFromItsStartToItsEnd) {
    begin();
    // An ASSERT inside begin() leaves only begin(). Without this line the test would go on with no
    // battle there.
    if (HasFatalFailure()) return;
    watch(), look();
    const auto session = battle.session();
    for (int stage = 0; stage < 3; ++stage) {
        SCOPED_TRACE(stage);
        ASSERT_TRUE(battle.waitForTurn(90)) << ada.whatIsThere();
        ASSERT_EQ(battle.mode()->getCurrentHoleIndex(), stage);
        // Gives Ada's entry on the server a holed ball of 1500 points, so that she is not out
        // after this stage.
        onServer().balls.push_back({.points = 1500, .feet = 0, .isHoled = true, .restsAt = server.now()});  // goes on
        // The ball is struck first and the connection cut while it is on its way: Bob's in the
        // second stage, Ada's in the third. The first stage stays whole, and the counts below rely
        // on that.
        if (stage > 0) battle.hit(), cut(stage == 1 ? bob() : ada);
        battle.playStage();
        const auto hasResults = [&] { return session->getBattleStageEvent<BattleStageResultsEvent>(stage) != nullptr; };
        ASSERT_TRUE(ada.runUntil(hasResults, 30));
        ada.rest(4);
        ASSERT_TRUE(watching()) << bob().whatIsThere();
        EXPECT_EQ(watching()->getCurrentStage(), stage);
        EXPECT_EQ(watching()->getStagePoints(), session->getCurrentStageLBEntry()->points);
        // After the third stage there is no next one to go through to. The results window is
        // looked for at the end instead.
        if (stage < 2) EXPECT_TRUE(bob().shows("battle", "result-through")) << bob().whatIsThere();
    }
    ASSERT_GT(hers.flights.size(), 6u);
    // Flights are matched by stage and stroke and not by their place in the list, since a cut may
    // leave gaps in what Bob has seen. A flight that Ada never had fails here.
    for (auto& flight : seen.flights) {
        const auto played = std::ranges::find_if(
            hers.flights, [&](auto& each) { return each.stage == flight.stage && each.stroke == flight.stroke; });
        ASSERT_NE(played, hers.flights.end()) << flight.stage << " " << flight.stroke;
        EXPECT_LT(glm::distance(flight.to, played->to), 0.5f) << flight.stage << " " << flight.stroke;  // feet
        EXPECT_LT(glm::distance(flight.aim, played->aim), 0.5f) << flight.stage << " " << flight.stroke;
    }
    const auto inFirst = [](const Eyes& eyes) { return std::ranges::count(eyes.flights, 0, &Flight::stage); };
    EXPECT_EQ(inFirst(seen), inFirst(hers));
    // Up to six flights may be missing on Bob's side. The six are added on the left because the
    // sizes are unsigned and a subtraction could wrap around.
    EXPECT_GE(seen.flights.size() + 6, hers.flights.size());  // what the cuts hide

    ASSERT_TRUE(bob().shows(battleVIPEventSpectatorResultsModal)) << bob().whatIsThere();
    bob().tapText("common", "button-continue");
    EXPECT_TRUE(bob().findsText(translate("replay", "watch.thanks"))) << bob().whatIsThere();
    EXPECT_TRUE(bob().shows(mainMenuScreen)) << bob().whatIsThere();
}

// Of the same golfers as beside Ada's own, also for Bob, who has come late and whose connection breaks for a while.
TEST_F(WatchedBattleTest, ShowsTheBallsThatFlyBesideHers) {
    begin();
    if (HasFatalFailure()) return;
    ASSERT_TRUE(battle.waitForTurn()) << ada.whatIsThere();
    watch();
    ASSERT_TRUE(bob().runUntil([&] { return watching() && watching()->getGolfer(); }, 20)) << bob().whatIsThere();
    const auto residents = battle.atServer().residents;
    // The manager is looked up in the world that is in scope, so each phone's world is taken in
    // hand before its golfers are asked for. Only balls in motion count.
    const auto flyingOn = [&](Phone& phone) {
        World::Scope inHand(phone.world);
        std::set<std::string> golfers;
        for (auto& id : residents)
            if (const auto* ghost = RemoteShotManager::instance()->getRemotePlayer(id);
                ghost && ghost->golfer->ball->isBallInMotion())
                golfers.insert(id);
        return golfers;
    };
    std::set<std::string> besideHers, both;
    for (const bool isBehindCut : {false, true}) {
        SCOPED_TRACE(isBehindCut);
        std::set<std::string> seen;
        // The condition ends in false, so the full 16 pass while each look adds the golfers whose
        // balls are in the air at that moment.
        ada.runUntil([&] { return besideHers.merge(flyingOn(ada)), seen.merge(flyingOn(bob())), false; }, 16);
        EXPECT_FALSE(seen.empty());
        // merge() moves the names out of the set, so seen has to be checked before this.
        both.merge(seen);
        if (isBehindCut) break;
        bob().link->weather().isDown = true;
        bob().link->cutSockets();
        ada.rest(5);
        bob().link->weather().isDown = false;
    }
    EXPECT_GT(besideHers.size(), 1u);
    both.merge(besideHers);
    // Each phone may show some golfers that the other had not in the air just then. If the two
    // showed different ones, the union would grow beyond five.
    EXPECT_LE(both.size(), 5u);
}

// Bob finds the clock where Ada's is, and sees Ada's next ball. Ada's game is killed and comes back into the stage: Bob
// may stay.
TEST_F(WatchedBattleTest, CanBeJoinedInTheMiddleAndGoesOnBehindABreak) {
    begin();
    if (HasFatalFailure()) return;
    ASSERT_TRUE(battle.waitForTurn()) << ada.whatIsThere();
    battle.hit();
    ada.rest(15);
    watch(), look();
    ASSERT_TRUE(bob().runUntil([&] { return watching() && watching()->getGolfer(); }, 20)) << bob().whatIsThere();
    ada.rest(3);
    // Reads "1:05" as 65 seconds: atoi stops at the colon and gives 1, and the part behind the
    // colon gives 5.
    const auto secondsOn = [](Phone& phone) {
        const std::string clock = phone.textOf("timerField");
        return std::atoi(clock.c_str()) * 60 + std::atoi(clock.substr(clock.find(':') + 1).c_str());
    };
    EXPECT_NEAR(secondsOn(bob()), secondsOn(ada), 5);
    ASSERT_TRUE(battle.waitForTurn());
    battle.hit();
    // Ada's first ball was struck 15 before Bob began to watch, so the one flight on his side is
    // her second.
    EXPECT_TRUE(ada.runUntil([&] { return seen.flights.size() == 1; }, 30));

    ada.killAndStart();
    // The start has made the game anew, so the helper has to listen to it again before it can tell
    // whose turn it is.
    battle.listen();
    ASSERT_TRUE(battle.waitForTurn(30)) << ada.whatIsThere();
    const std::size_t before = seen.flights.size();
    // Bob may have been asked meanwhile whether he wants to leave. He says no, or the question
    // would stay open while the next ball flies.
    if (bob().findsText(translate("replay", "watch.leave"))) bob().tapText("common", "no");
    battle.hit();
    EXPECT_TRUE(ada.runUntil([&] { return seen.flights.size() > before; }, 40)) << bob().whatIsThere();
}

// Ada takes no shot, and is out; or leaves before the end of the first stage.
TEST_F(WatchedBattleTest, EndsWhenSheIsOut) {
    begin();
    if (HasFatalFailure()) return;
    watch();
    // Nobody strikes a ball here. The wait has to be long enough for Ada's time to run out and for
    // Bob to be told.
    ASSERT_TRUE(bob().runUntil([&] { return bob().shows("battle", "result-out"); }, 110)) << bob().whatIsThere();
    EXPECT_TRUE(bob().shows(battleVIPEventSpectatorResultsModal)) << bob().whatIsThere();
    bob().press(Key::Back);
    EXPECT_TRUE(bob().shows(mainMenuScreen)) << bob().whatIsThere();
}
TEST_F(WatchedBattleTest, EndsWhenSheLeaves) {
    begin();
    if (HasFatalFailure()) return;
    watch();
    ASSERT_TRUE(battle.waitForTurn()) << ada.whatIsThere();
    battle.hit();
    battle.mode()->exitMode();
    // Ada's last ball comes to rest before that.
    EXPECT_TRUE(bob().runUntil([&] { return bob().shows("replay", "watch.thanks"); }, 20)) << bob().whatIsThere();
    EXPECT_TRUE(bob().shows(mainMenuScreen)) << bob().whatIsThere();
}

TEST(KeptBattleShot, IsSeenAgain) {
    Phone phone;
    BattleByTouches battle(phone);
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    battle.hit();
    phone.tap("keepButton");
    ASSERT_TRUE(battle.waitForTurn());
    const auto kept = keptShots(phone);
    ASSERT_EQ(kept.size(), 1u);
    // The kept shot has to know that it comes from a battle and from which division, as the list
    // has nothing else to tell it by.
    EXPECT_EQ(kept[0]->gameModeType, GameModeType::Battle);
    EXPECT_EQ(kept[0]->eventName, battle.session()->division.config->name);
    const auto shot = keptShot(phone, kept[0]->replayId);
    ASSERT_TRUE(shot);

    battle.mode()->exitMode();
    ASSERT_TRUE(phone.shows(battleHomeScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    phone.tap("replaysButton");
    phone.tap(kept[0]->replayShotName);
    using enum RecordedShotMode::ReplayModeState;
    ASSERT_TRUE(phone.runUntil([] { return isShownShotIn(INTRO); }, 30)) << phone.whatIsThere();
    phone.tap("watchButton");
    // The camera comes to the ball as fast as it did then, so that the pull has its time.
    const auto began = [&](const ReplayShotData& record, const char* name) {
        return std::ranges::find(record.userActions, std::string(name), &ReplayUserAction::name)->get()->time;
    };
    std::map<std::string, double> seen;
    ASSERT_TRUE(phone.runUntil(
        [&] {
            // try_emplace keeps the first time at which a step was found among the played ones.
            // Later looks find it again and change nothing.
            for (auto& step : shownShot()->playedActions()) seen.try_emplace(step, phone.world.time.real);
            return isShownShotIn(PLAYING_SHOT);
        },
        20))
        << phone.whatIsThere();
    // Only the time between the two steps is compared. The clocks of the record and of the phone
    // start at different moments.
    EXPECT_NEAR(seen.at("DragBallEnd") - seen.at("DragBallStart2"),
                began(*shot, "DragBallEnd") - began(*shot, "DragBallStart2"), 0.15);
    const Ball& ball = *shownShot()->getGolfer()->ball;
    ASSERT_TRUE(phone.runUntil([&] { return !ball.isBallInMotion(); }, 40));
    EXPECT_LT(glm::distance(ball.position(), shot->shotReplayData->lastSnapshot().position), 0.1f);
}

TEST_F(WatchedBattleTest, FromWhichNothingComesAnyMoreLeadsHome) {
    begin();
    if (HasFatalFailure()) return;
    watch();
    ASSERT_TRUE(battle.waitForTurn(90)) << ada.whatIsThere();
    ada.rest(5);
    ASSERT_TRUE(watching() && watching()->getGolfer());
    ada.link->weather().isDown = true;
    ada.link->cutSockets();
    // Bob is still watching after 50 of silence and has been sent home by 65, so the limit lies
    // between the two.
    bob().rest(50);
    EXPECT_TRUE(watching());
    bob().rest(15);
    EXPECT_FALSE(watching());
    EXPECT_TRUE(bob().findsText(translate("replay", "watch.nothing"))) << bob().whatIsThere();
}

// Ada has entered, but her game is gone; or Bob looks for somebody who is in no battle.
TEST_F(WatchedBattleTest, InWhichNobodyComesLeadsHomeAgain) {
    enter();
    if (HasFatalFailure()) return;
    ada.link->weather().isDown = true;
    ada.link->cutSockets();
    for (const bool isHers : {true, false}) {
        SCOPED_TRACE(isHers);
        // watch() reads the id anew, so changing it here is enough to send Bob after a battle that
        // does not exist.
        if (!isHers) battle.id = "none";
        watch();
        // Nothing has come in either case. Bob waits for more than 15 and is led out before 30 are
        // over.
        bob().rest(15);
        EXPECT_TRUE(watching());
        bob().rest(15);
        EXPECT_FALSE(watching());
        EXPECT_TRUE(bob().findsText(translate("replay", "watch.nothing"))) << bob().whatIsThere();
        bob().press(Key::Back);
        EXPECT_TRUE(bob().canTap("playButton")) << bob().whatIsThere();
    }
}
