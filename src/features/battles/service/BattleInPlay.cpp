/*
 * Brings the player into the match of a joined battle and keeps the state of that match up to
 * date. playJoinedEvent creates `currentMatchSession` and follows the match; from then on
 * handleMatchEvents passes the events through apply, which works out whether the player is still
 * in and, after a stage, which reward the place wins. Subscribers hear of it afterwards through
 * `rankingUpdated` and `sessionUpdated`. The handlers use the session without checking it, so it
 * has to be set before events arrive.
 */
#include "features/battles/service/BattleService.h"

// The battle that is being played here.
namespace Game {

// Failed checks come back as a rejected promise and not as an exception, so callers handle them
// like a failure of the request itself.
Promise<PlayBattleResult> BattleService::playJoinedEvent(const std::string& battleId) {
    const auto refused = [](const char* why) { return Promise<PlayBattleResult>::rejected(std::runtime_error(why)); };
    const auto entry = getActiveUserBattleEntry(battleId);
    if (!entry || !entry->activeMatch) return refused("User not in battle or its not active");
    const auto info = find(battleId);
    if (!info) return refused("Unknown battle ID");
    const BattleDivision division(info->config, entry->division);
    if (!division) return refused("Unknown division");
    // Remembered before the request, since the player may enter another match while it is under
    // way. The answer is then dropped, and the session of the other match is not overwritten.
    const auto before = matchService.getFollowed();
    return matchService.getMatchInfoByToken(entry->activeMatch->matchToken)
        .then(this, [this, battleId, division, before](const std::shared_ptr<MatchInfo>& match) {
            if (matchService.isFollowingAnotherThan(before)) throw NonFatalException("The player is in another match");
            // Filled in completely before `follow`, because the handler given there reads it.
            currentMatchSession = std::make_shared<BattleMatchSession>();
            currentMatchSession->matchInfo = match;
            currentMatchSession->localUserId = userService.getUserId().value_or("");
            currentMatchSession->channel = MatchChannel::Battles;
            currentMatchSession->division = division;
            matchService.follow(currentMatchSession,
                                [this](const std::vector<MatchEventPointer>& events) { handleMatchEvents(events); });
            // Asked for now, since the results of the last stage say what the player's place wins.
            getBattleRewardsAndUpdateConfigIfNeeded(battleId).ifPossible();
            return PlayBattleResult{battleId, match};
        });
}

void BattleService::exitMatch(const std::string& matchId) {
    // Both must fit: the session is still the one followed, and its match is the one named. A late
    // exit from an old match thus can't end a newer one.
    if (matchService.isFollowing(currentMatchSession.get()) && currentMatchSession->matchInfo->id == matchId)
        matchService.stopFollowing();
}

void BattleService::addBattleMatchEventsSubscriber(const std::string& matchId, Object* subscriber,
                                                   std::function<void(const std::vector<MatchEventPointer>&)> handler) {
    matchService.addMatchEventsSubscriber(matchId, subscriber, std::move(handler), MatchChannel::Battles);
}
void BattleService::removeBattleMatchEventsSubscriber(const std::string& matchId, const Object* subscriber) {
    matchService.removeMatchEventsSubscriber(matchId, subscriber);
}

// --- what happens in it

void BattleService::handleMatchEvents(const std::vector<MatchEventPointer>& events) {
    std::vector<MatchEventPointer> ofTheBattle;
    for (auto& event : events) {
        // Rankings go out by themselves and skip apply. A batch of nothing but rankings publishes
        // no session update.
        if (auto ranking = std::dynamic_pointer_cast<const BattleStageRankingUpdatedEvent>(event)) {
            currentMatchSession->lastBattleStageRankingUpdatedEvent = ranking;
            rankingUpdated.publish({{}, ranking});
            continue;
        }
        apply(*event);
        ofTheBattle.push_back(event);
    }
    // After the loop, so subscribers get one update for the batch and see the session as it is
    // after its last event.
    if (!ofTheBattle.empty()) sessionUpdated.publish({{}, currentMatchSession, ofTheBattle});
}

// Two rules decide who goes on: what a table says itself, and, at the start of a stage, the cut line of the stage
// before. Players whom the table names besides its ranks go on by both.
void BattleService::apply(const MatchEvent& event) {
    BattleMatchSession& session = *currentMatchSession;
    if (auto* started = dynamic_cast<const BattleMatchStartedEvent*>(&event)) {
        const auto& complete = started->completedStageLeaderboards;
        // The last complete table, or null if the match is still in its first stage.
        session.lastBattleStageLeaderboard =
            complete.empty() ? nullptr : std::make_shared<const BattleStageLeaderboard>(complete.back());
        if (complete.empty()) return;
        session.isEliminated = !complete.back().find(session.localUserId);
        if (session.isEliminated) return;  // without a place: true for this session only
        // After the last stage nobody has to advance: with three tables of three stages, a player
        // who is in the table is not eliminated.
        session.isEliminated =
            int(complete.size()) != session.numStages() && !complete.back().isAdvancing(session.localUserId);
    } else if (auto* stage = dynamic_cast<const BattleStageStartedEvent*>(&event)) {
        const auto began = session.getBattleMatchStartedEvent();
        // Fits only if the start event has exactly the tables before this stage: for stage 2, two
        // of them. Otherwise its last table belongs to another stage and says nothing about this
        // cut.
        if (stage->stageIndex > 0 && began && int(began->completedStageLeaderboards.size()) == stage->stageIndex) {
            // A copy, because the cut line is written into it and the event has to stay as it
            // came.
            BattleStageLeaderboard before = began->completedStageLeaderboards.back();
            before.maxAdvancingRank = session.getStageConfig(stage->stageIndex - 1).cutLine;
            session.isEliminated = !before.isAdvancing(session.localUserId);
        }
        // Gives the session a ranking at once when the stage start already has a row for the
        // player. It is stored but not published as a ranking.
        if (stage->userLeaderboardRow) {
            auto ranking = std::make_shared<BattleStageRankingUpdatedEvent>();
            ranking->matchId = stage->matchId, ranking->stageIndex = stage->stageIndex;
            ranking->rank = stage->userLeaderboardRow->rank, ranking->points = stage->userLeaderboardRow->points;
            session.lastBattleStageRankingUpdatedEvent = ranking;
        }
    } else if (auto* results = dynamic_cast<const BattleStageResultsEvent*>(&event)) {
        // For a player who is out, the table and statistics stay those from before.
        if (session.isEliminated) return;
        session.lastBattleStageLeaderboard = std::make_shared<const BattleStageLeaderboard>(results->stageLeaderboard);
        session.lastBattleGlobalStats = results->globalStats, session.lastBattleDivisionStats = results->divisionStats;
        // Without a row the player is out and the rank passed on is 0, which wins nothing. With a
        // row but no rank, the number of rows is used: 12 rows and at most 10 players for the
        // stage make it 10.
        const auto row = session.getCurrentStageLBEntry();
        session.isEliminated = !row || (results->stageIndex + 1 != session.numStages() &&
                                        !results->stageLeaderboard.isAdvancing(session.localUserId));
        // As the server counts: without a shot the player has the last place, but none below the last cut.
        chooseReward(row ? std::min(row->rank.value_or(int(results->stageLeaderboard.rows.size())),
                                    session.maxPlayersForStage(results->stageIndex))
                         : 0);
    }
    // The early returns above skip this, so a player missing from the table at the start is not
    // remembered as eliminated here.
    if (session.isEliminated) eliminatedBattleIds.insert(session.division.config->id);
}

// Takes the first reward whose `maxRank` reaches the rank: with 1, 3 and 10, rank 2 gets the
// second and rank 11 none. This needs the rewards sorted by rising `maxRank`.
void BattleService::chooseReward(int rank) {
    const auto choose = [this, rank](const std::vector<BagRewardPreview::RewardDefn>& rewards) {
        const auto earned = std::ranges::find_if(rewards, [=](auto& reward) { return reward.maxRank >= rank; });
        currentMatchSession->rewardToClaim =
            rank > 0 && earned != rewards.end() ? std::optional(*earned) : std::nullopt;
    };
    const BattleDivision division = currentMatchSession->division;
    // Known rewards are chosen at once, before the caller publishes its update. Otherwise they are
    // fetched, and the choice follows later.
    if (const auto known = getCachedBattleRewards(*division.config, division->divisionType)) return choose(*known);
    getBattleRewardsAndUpdateConfigIfNeeded(division.config->id)
        .then(this,
              [this, choose, session = currentMatchSession, division] {
                  const auto rewards = getCachedBattleRewards(*division.config, division->divisionType);
                  // `choose` writes to the current session, so the rank of an old match must not
                  // reach a new one. Nothing is chosen either if the rewards are still unknown.
                  if (!rewards || session != currentMatchSession) return;
                  choose(*rewards);
                  // The update for the results went out without the reward, hence another one,
                  // with no events in it.
                  sessionUpdated.publish({{}, session, {}});  // those who show the reward hear of it now
              })
        .ifPossible();
}

}
