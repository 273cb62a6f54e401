/*
 * Tests the parts that a watched round is made of, without any phone or server. The records have
 * to come through JSON unchanged, and types that are not known have to be skipped. WatchedRound
 * sorts packets by hole, attempt and shot, also when they come in the wrong order. FollowingClock
 * turns the times heard from the player into a time to show that lies somewhat behind them.
 */
#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "features/battles/BattleModeEvents.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/play/WatchedRound.h"
#include "features/tournaments/TournamentModeEvents.h"

using namespace Game;

TEST(RoundRecords, ReadAndWriteCardsAndClocks) {
    // A hole without a mastery pin says nothing of one, and calls itself "hole".
    auto complete = std::make_shared<TournamentHoleCompleteEvent>();
    complete->holeIndex = 3, complete->matchScorecard = std::make_shared<MatchScorecard>();
    complete->matchScorecard->playerScorecards["Ada"].holeScores.push_back({.strokes = 4, .holeCompleted = true});
    auto standings = std::make_shared<TournamentHoleCompleteContinueEvent>();
    standings->leaderboard = std::make_shared<TournamentLeaderboard>();
    standings->leaderboard->entries.push_back({.userId = "Ada", .rank = 1});
    standings->entry = std::make_shared<TournamentEntry>();
    auto timer = std::make_shared<BattleShowTimerEvent>();
    timer->stageEndTime = Instant(5h), timer->stageDuration = 90s;
    // The actions are held by their base type, as they are in a round, so the text has to say
    // which kind each one is. Comparing the text before and after spares a comparison of the
    // objects.
    for (const std::shared_ptr<ReplayGameAction>& action :
         std::initializer_list<std::shared_ptr<ReplayGameAction>>{complete, standings, timer}) {
        const std::string text = writeJson(action);
        EXPECT_EQ(writeJson(readJson<std::shared_ptr<ReplayGameAction>>(text)), text);
        EXPECT_EQ(text.find("masteryPinTier"), text.npos);
    }
    EXPECT_NE(writeJson(std::shared_ptr<ReplayGameAction>(complete)).find(R"("hole":3)"), std::string::npos);
    // What a later version adds is left out.
    const auto round = readJson<ReplayGameData>(
        R"({"gameActions":[{"type":"Fanfare","time":1},{"type":"GameModeEnded","time":2}],"replayShotData":[{"userId":"Ada"}]})");
    // Two actions went in. "Fanfare" is no known type and is dropped without spoiling the action
    // behind it or the shots.
    ASSERT_EQ(round.gameActions.size(), 1u);
    EXPECT_EQ(round.replayShotsData.size(), 1u);
}

namespace {

struct Stream : testing::Test {
    World world;
    World::Scope scope{world};
    WatchedRound round;
    double now = 0;

    // Writing and reading the packet first gives the round an object of its own, and a field that
    // is lost on the way shows up in the tests.
    void take(std::shared_ptr<SpectatorStreamPacket> packet) {  // as it travels
        const std::string text = writeJson(packet);
        round.take(readJson<std::shared_ptr<SpectatorStreamPacket>>(text), now);
    }
    void begin() {
        auto packet = std::make_shared<InitializeSpectatorGamePacket>();
        packet->userId = "Ada", packet->matchId = "round";
        take(packet);
    }
    void shotBegins(int hole, int attempt, int index) {
        ReplayShotData shot("Ada", index, 10);
        shot.eventHoleIndex = hole, shot.holeAttempt = attempt;
        shot.gameModeData = std::make_shared<TournamentReplayGameModeData>();
        take(std::make_shared<InitializeSpectatorShotPacket>(shot));
    }
    void act(int hole, int attempt, int index, float time) {
        auto packet = std::make_shared<SpectatorUserActionPacket>();
        packet->holeIndex = hole, packet->holeAttempt = attempt, packet->shotIndex = index;
        packet->userActions.push_back(std::make_shared<TookShotEvent>());
        packet->userActions.back()->time = time;
        take(packet);
    }
    // Throws if the hole or the attempt or the shot has no place yet. A place that is there but
    // still empty must not be asked.
    std::size_t actionsOf(int hole, int attempt, int index) {
        return round.data()->replayShotsDataPerHole.at(hole).at(attempt).at(std::size_t(index))->userActions.size();
    }
};

}

TEST_F(Stream, PutsEachShotInItsPlace) {
    shotBegins(0, 0, 0);
    EXPECT_FALSE(round.data()) << "before the round has begun";
    begin();
    // Shot 2 comes first, so the list grows to three places and the first two stay null. Whoever
    // walks through it has to expect such gaps.
    shotBegins(0, 0, 2);
    shotBegins(0, 2, 0);
    const auto& hole = round.data()->replayShotsDataPerHole.at(0);
    ASSERT_EQ(hole.at(0).size(), 3u);
    EXPECT_TRUE(!hole.at(0)[0] && !hole.at(0)[1] && hole.at(0)[2]);
    EXPECT_TRUE(hole.at(2)[0]);
    shotBegins(0, 0, 1);  // late, and all the same
    EXPECT_EQ(round.data()->replayShotsDataPerHole.at(0).at(0)[1]->shotIndex, 1);
}

TEST_F(Stream, KeepsWhatComesTooEarlyUntilTheNextShot) {
    begin();
    // Three actions come before their shots. When shot 1 begins it takes its own, the one for shot
    // 0 is dropped, and the one for shot 2 goes on waiting.
    act(0, 0, 0, 1);
    act(0, 0, 1, 1);
    act(0, 0, 2, 1);
    shotBegins(0, 0, 1);
    EXPECT_EQ(actionsOf(0, 0, 1), 1u);
    shotBegins(0, 0, 0);
    EXPECT_EQ(actionsOf(0, 0, 0), 0u) << "nobody waited for it any more";
    shotBegins(0, 0, 2);
    EXPECT_EQ(actionsOf(0, 0, 2), 1u);
    // A new beginning throws away the shots of the round before, and the list of shots with them.
    begin();
    EXPECT_TRUE(round.data()->replayShotsDataPerHole.empty());
    EXPECT_TRUE(round.shots().empty());
}

TEST(FollowingClock, RunsBehindAndJumpsOnlyWhenItMust) {
    FollowingClock clock;
    clock.heard(12, 100);
    // The clock shows 2.5 behind what it has heard: 12 - 2.5 = 9.5.
    EXPECT_FLOAT_EQ(clock.read(100), 9.5f);
    clock.heard(13, 101.3);  // 0.3 s later than it should
    // It simply runs on: 9.5 + 1.3 = 10.8. Sticking to the distance would give 10.5 and set the
    // picture back for a small delay.
    EXPECT_NEAR(clock.read(101.3), 10.8, 0.001);
    clock.heard(43, 105);  // after a cut
    // Running on would give 14.5, far behind the 43 just heard, so it jumps to 43 - 2.5 = 40.5.
    EXPECT_FLOAT_EQ(clock.read(105), 40.5f);
    clock.heard(44, 130);  // the player had put the game aside
    // Here it would have run ahead to 65.5, while the player is only at 44. It jumps back to 41.5.
    EXPECT_FLOAT_EQ(clock.read(130), 41.5f);
}
