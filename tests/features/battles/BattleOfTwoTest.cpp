/*
 * Puts two phones on one server and compares what each shows of the same battle. Shots made on one
 * phone travel as match actions to the other, where a remote golfer's ball repeats them, and the
 * server's match is the measure for both. The first test follows a battle from joining to the
 * final table, with one player cut on the way. The others look at a single ball that drops and at
 * the news that somebody is waiting. What belongs to a phone is read with that phone's world in
 * hand.
 */
#include "BattleByTouches.h"
#include "core/text/Translation.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/server/BattleField.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/matches/server/MatchPage.h"
#include "play/modes/RemoteShotManager.h"
#include "presentation/effects/GenericPSEffect.h"
#include "server/GameDataPage.h"

// Two phones in one battle, by touches.
using namespace Game;

namespace {

struct BattleOfTwo : testing::Test {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    // Bob's phone is built upon Ada's, and so shares her server. That is why hers has to come
    // first.
    Phone ada{server}, bob{{.with = &ada}};
    BattleByTouches adas{ada}, bobs{bob};

    BattleMatch& match() { return adas.atServer(); }
    bool isShooting() {  // in the first stage
        // Once there are results the stage is closed, even if its number has not changed yet.
        if (match().stage > 0 || match().resultsAt) return false;
        const BattleClock clock = match().clock(*adas.session()->division.config);
        return server.now() < clock.windowCloses;
    }
    // Where a player's ball lies on somebody's phone, once it rests there.
    std::optional<Vec3> ghostOn(Phone& phone, const std::string& userId) {
        World::Scope inHand(phone.world);
        const auto* ghosts = RemoteShotManager::instance();
        const auto* seen = ghosts ? ghosts->getRemotePlayer(userId) : nullptr;
        // Nothing is said of a ball that is still moving, so whoever waits for a position gets the
        // one where it rests.
        if (!seen || !seen->golfer || seen->golfer->ball->isBallInMotion()) return std::nullopt;
        return seen->golfer->ball->position();
    }
};

}

TEST_F(BattleOfTwo, EachSeesTheOthersBallsAndOneSeesTheOtherWin) {
    // What is told of a shot, as both phones hear it.
    std::map<std::string, std::shared_ptr<const BattleUserShotTakenAction>> toldToAda, toldToBob;
    Object listener;
    const auto listen = [&](Phone& phone, auto& told) {
        World::Scope inHand(phone.world);
        eventBus().Subscribe<GameUserMatchActionEvent>(&listener, [&](const GameUserMatchActionEvent& event) {
            if (auto shot =
                    std::dynamic_pointer_cast<const BattleUserShotTakenAction>(event.userMatchActionEvent->action))
                told[shot->userId] = shot;
        });
    };
    // One listener hears both worlds. Each subscription is made with its own phone's world in hand
    // and fills its own map.
    listen(ada, toldToAda), listen(bob, toldToBob);

    ASSERT_TRUE(adas.join() && bobs.join());
    // Without the same battle there would be nothing to compare.
    ASSERT_EQ(adas.id, bobs.id);
    ASSERT_TRUE(adas.play()) << ada.whatIsThere();
    ASSERT_TRUE(bobs.play()) << bob.whatIsThere();
    const std::string adasId = ada.user()->id, bobsId = bob.user()->id;
    ASSERT_EQ(match().players.size(), 2u);

    // Whatever flies on the one phone comes to rest on the same spot of the other, and where its points say.
    int compared = 0;
    ASSERT_TRUE(adas.waitForTurn()) << ada.whatIsThere();
    while (isShooting()) {
        for (auto [shooter, watcher, told] :
             {std::tuple(&adas, &bob, &toldToBob), std::tuple(&bobs, &ada, &toldToAda)}) {
            // The window may close while the other one shoots, so it is asked for again before
            // each turn.
            if (!isShooting() || !shooter->waitForTurn(15)) continue;
            // Read before the hit: the strokes made so far are the index of the shot to come. The
            // first one has 0 and is found at balls.at(0).
            const int number = shooter->mode()->getStrokes();
            shooter->hit();
            const std::string id = shooter->phone.user()->id;
            const auto isThere = [&] {
                const auto shot = told->find(id);
                // The index keeps an earlier shot of the same player from being taken for this
                // one.
                return shot != told->end() && shot->second->shotIndex == number && ghostOn(*watcher, id);
            };
            if (!ada.runUntil(isThere, 20)) {
                // A shot made just before the window closes may be left out. It is a failure only
                // if the stage is still open.
                EXPECT_FALSE(isShooting()) << "the ball has never come";
                continue;
            }
            const auto& shot = *told->at(id);
            const auto& own = match().find(id)->balls.at(std::size_t(number));
            // The position seen is compared with the one that was told, and the distance and
            // points told with the server's own ball.
            EXPECT_LT(glm::distance(*ghostOn(*watcher, id), shot.shotReplayData->results.stopPosition), 1);
            EXPECT_NEAR(shot.distToHole, own.feet, 1);
            EXPECT_EQ(shot.score, own.points);
            ++compared;
        }
    }
    EXPECT_GE(compared, 2);
    // Two entries would be Ada and Bob alone.
    EXPECT_GT(toldToAda.size(), 2u) << "residents' balls fly, too";

    // Bob is out after the second stage.
    adas.score(1500), bobs.score(1400);
    ASSERT_TRUE(ada.runUntil([&] { return match().stage == 1 && adas.isTurn(); }, 60))
        << writeJson(match()) << (adas.mode() ? adas.mode()->getDebuggingInfo() : "no mode") << ada.whatIsThere();
    ASSERT_TRUE(bobs.waitForTurn()) << bob.whatIsThere();
    // Ada goes on with 1500 points, while a single one leaves Bob behind.
    adas.score(1500), bobs.hit(), bobs.score(1);
    ASSERT_TRUE(ada.runUntil([&] { return match().resultsAt.has_value(); }, 100));
    const std::string out = translate("battle", "event-results-eliminated");
    EXPECT_TRUE(bob.runUntil([&] { return bob.findsText(out); }, 8)) << bob.whatIsThere();
    ASSERT_TRUE(ada.runUntil([&] { return match().stage == 2 && adas.isTurn(); }, 60)) << ada.whatIsThere();
    EXPECT_TRUE(bob.shows(battleEventEndFlow)) << bob.whatIsThere();

    // The player reads the result. Among the battles, their row leads to the table, where they stay until the end.
    const std::string standings = translate("common", "button-standings");
    // Goes through the pages of the result where there is a next one, and back otherwise, until
    // the list of battles shows. Twelve steps are the limit.
    for (int i = 0; i < 12 && !bob.canTap("BattleEventItem"); ++i)
        bob.canTap("next") ? bob.tap("next") : bob.press(Key::Back);
    bob.rest(2);
    bob.tap(standings, 3);
    // The third round is still being played, so the open table has to become final by itself.
    bob.tap(translate("battle", "tab-round", {{"number", "3"}}));
    // Makes sure of the winner whose name Bob's table must show.
    adas.score(5000);
    ASSERT_TRUE(ada.runUntil([&] { return match().isOver; }, 100));
    bob.rest(3);
    EXPECT_EQ(match().complete.back().rows.front().userId, adasId);
    EXPECT_TRUE(bob.shows("battle", "standings-final")) << bob.whatIsThere();
    EXPECT_TRUE(bob.findsText(ada.user()->username)) << bob.whatIsThere();
}

// The crowd cheers, and a second later the ball has gone.
TEST_F(BattleOfTwo, ARivalsBallDropsForAllToSee) {
    ASSERT_TRUE(adas.join() && adas.play()) << ada.whatIsThere();
    ASSERT_TRUE(adas.waitForTurn()) << ada.whatIsThere();
    World::Scope inHand(ada.world);
    const MatchHoleInfo hole = adas.session()->matchInfo->matchCourseInfo.holes.at(std::size_t(match().stage));
    const BattleGround& ground =
        BattleGround::of(server.settings().made, gameDataOf(server).courseConfig.at(hole.course)->asset, hole.hole);
    const BattleGround::Shot* holed = nullptr;
    // Looks through the recorded shots from every place of this hole. Any that was holed will do,
    // and the last one found is taken.
    for (std::size_t place = 0; place < ground.places().size(); ++place)
        for (auto& shot : ground.from(place).shots)
            if (shot.isHoled) holed = &shot;
    ASSERT_TRUE(holed) << "nobody has ever holed out from here";

    // A resident stands in for the rival, so no second phone is needed.
    const std::string rival = match().residents.front();
    const ReplayShotData record = ground.recordOf(*holed);
    auto shot = std::make_shared<BattleUserShotTakenAction>();
    shot->userId = rival, shot->matchId = adas.session()->matchInfo->id, shot->stageIndex = match().stage;
    // Setup and replay come from the same record, so the ball flies as it once did.
    shot->shotSetupData = record.shotSetupData, shot->shotReplayData = record.shotReplayData;
    auto event = std::make_shared<UserMatchActionEvent>();
    event->timestamp = server.now(), event->action = shot;
    // Only the news is sent, and only to Ada. The match at the server gets no ball from it.
    tellMatch(server, shot->matchId, {ada.user()->id}, {event});

    const auto effects = [&] { return ada.world.findAll<GenericPSEffect>().size(); };
    // Counted beforehand, so that effects already in the world are not taken for the cheer.
    const auto before = effects();
    // Asked anew each time, because the remote player, the golfer or the ball may be gone by then.
    const auto ball = [&]() -> const Ball* {
        const auto* ghost = RemoteShotManager::instance()->getRemotePlayer(rival);
        return ghost && ghost->golfer ? ghost->golfer->ball.get() : nullptr;
    };
    ASSERT_TRUE(ada.runUntil([&] { return effects() > before; }, 20)) << "nothing is seen of it";
    ASSERT_TRUE(ball());
    // When the effect appears the ball is in the cup but still to be seen.
    EXPECT_TRUE(ball()->node().isActive() && ball()->shotResultsData->isBallInCup);
    ada.rest(1.2);
    // Either way of vanishing will do: the ball no longer exists, or its node is switched off.
    EXPECT_TRUE(!ball() || !ball()->node().isActive());
}

TEST_F(BattleOfTwo, HomeSaysWhoWaitsForAnotherOne) {
    ASSERT_TRUE(adas.join());
    World::Scope inHand(bob.world);
    const std::string news = translate("battle", "banner-waiting", {{"name", ada.user()->username}});
    // The news need not be there at once. Bob looks up to twelve times, three seconds apart, which
    // makes 36 seconds.
    for (int i = 0; i < 12 && !bob.canTap(news); ++i) bob.rest(3);
    bob.tap(news, 2);
    EXPECT_TRUE(bob.shows(battleHomeScreen)) << bob.whatIsThere();
    EXPECT_TRUE(bobs.join());
    // Following the news has to bring Bob into the battle where Ada waits, not into one of his
    // own.
    EXPECT_EQ(adas.id, bobs.id);
}
