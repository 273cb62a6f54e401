/*
 * Keeps those in a running match informed through two independent senders. BattleStandings::tell()
 * works out one table per pass and sends each player what is due from it. BattleGhosts::goOn()
 * goes through players and watchers, and goOnFor() sends a viewer at most one ball: first from the
 * queue that shot() fills, otherwise one that residentShot() finds. choose() picks whose balls a
 * viewer sees and runs again when the stage changes. Both hold their notes in memory by match, so
 * forget() has to be called when a match is dropped.
 */
#include "features/battles/server/BattleNews.h"

namespace Game {

// Called as often as one likes: the first check lets a match through once in rankingInterval. The
// table's interval is looked at only behind that check, so with passes at 0, 1, 2 and 3 seconds
// the full table goes out at 0 and 3.
void BattleStandings::tell(const Battle& battle, const std::string& matchId, const BattleMatch& match) {
    const Instant now = server.now();
    Told& known = told[matchId];
    if (now < known.rankings + rankingInterval) return;
    known.rankings = now;
    const bool isTimeForAll = now >= known.table + tableInterval;
    if (isTimeForAll) known.table = now;
    const auto table = field.table(battle, matchId, match, now);
    for (auto& player : match.players) {
        SentMatchEvents events;
        // A player who already has a place gets no ranking of their own any more, but still gets
        // the full table below.
        if (auto ranking = player.place ? nullptr : rankingOf(table, match.stage, player.userId)) {
            std::string text = writeJson(*ranking);
            // The text is compared before the timestamp is set, so the passing of time alone does
            // not count as news.
            if (known.ranking[player.userId] != text) {
                known.ranking[player.userId] = std::move(text);
                ranking->timestamp = now;
                events.push_back(std::move(ranking));
            }
        }
        if (isTimeForAll) {
            auto all = std::make_shared<BattleStageLeaderboardUpdatedEvent>();
            all->timestamp = now, all->stageIndex = match.stage, all->leaderboard = table;
            events.push_back(std::move(all));
        }
        tellMatch(server, matchId, {player.userId}, events);
    }
}

static constexpr std::size_t mostSeen = 5;
static constexpr Duration betweenShots = 2s;

// A player watches one match at a time: a second request replaces the first. Erasing the viewer
// brings its stage back to -1, which makes goOnFor() choose again, now around the new golfer.
void BattleGhosts::letWatch(const std::string& userId, const std::string& matchId, const std::string& golfer) {
    watched[userId] = {matchId, golfer};
    viewers[matchId].erase(userId);
}
bool BattleGhosts::isWatching(const std::string& userId, const std::string& matchId) const {
    const auto found = watched.find(userId);
    return found != watched.end() && found->second.matchId == matchId;
}
// `watched` is keyed by the player who watches, so the match has to be searched for in its values.
void BattleGhosts::forget(const std::string& matchId) {
    viewers.erase(matchId);
    std::erase_if(watched, [&](auto& each) { return each.second.matchId == matchId; });
}

void BattleGhosts::choose(Viewer& viewer, const Battle& battle, const std::string& matchId, const BattleMatch& match,
                          const std::string& golfer) {
    // This also empties the queue, the shots shown and the time of the last sending: balls of the
    // previous stage that still wait are dropped.
    viewer = {.stage = match.stage};
    for (auto& player : match.players)
        if (!player.place && player.userId != golfer && viewer.seen.size() < mostSeen)
            viewer.seen.push_back(player.userId);
    // The residents' final places are known from the beginning.
    const auto end = field.table(battle, matchId, match, Instant::max());
    // Residents fill the seats that players leave free, nearest to the cut line first. If 20
    // advance, places 18 and 22 are both at distance 2, and the smaller id wins the tie.
    std::vector<std::pair<int, std::string>> byDistance;
    for (std::size_t i = 0; i < end.rows.size(); ++i)
        if (end.rows[i].userId != golfer && findResident(server, end.rows[i].userId))
            byDistance.emplace_back(std::abs(int(i) + 1 - end.maxAdvancingRank), end.rows[i].userId);
    std::ranges::sort(byDistance);
    for (auto& [distance, id] : byDistance)
        if (viewer.seen.size() < mostSeen) viewer.seen.push_back(id);
}

// The golfer's own ball is not queued for them. A viewer whose stage is behind the match is
// skipped too, as choose() has yet to pick whom they see.
void BattleGhosts::shot(const std::string& matchId, const BattleMatch& match, const BattleUserShotTakenAction& action) {
    for (auto& [userId, viewer] : viewers[matchId])
        if (viewer.stage == match.stage && userId != action.userId && std::ranges::count(viewer.seen, action.userId))
            viewer.waiting.push_back(std::make_shared<BattleUserShotTakenAction>(action));
}

// A ball that a resident has just let go. Of several, it is from the resident whom this viewer has seen least.
std::shared_ptr<BattleUserShotTakenAction> BattleGhosts::residentShot(Viewer& viewer, const Battle& battle,
                                                                      const std::string& matchId,
                                                                      const BattleMatch& match) {
    const BattleField::PlayingResident* who = nullptr;
    const BattleField::ResidentBall* ball = nullptr;
    for (auto& resident : field.playingResidents(battle, matchId, match)) {
        if (!std::ranges::count(viewer.seen, resident.golfer->id)) continue;
        const auto& known = viewer.shown[resident.golfer->id];
        for (auto& shot : resident.balls) {
            // A ball let go at 10.0 s can be sent until just before 12.0 s. One that is missed is
            // not sent late.
            const bool isNow = shot.letGoAt <= server.now() && shot.letGoAt + betweenShots > server.now();
            if (!isNow || known.contains(shot.shotIndex)) continue;
            // With three balls shown of one resident and one of another, the second is taken. On a
            // tie the one found first stays.
            if (!who || known.size() < viewer.shown[who->golfer->id].size()) who = &resident, ball = &shot;
        }
    }
    if (!who) return nullptr;
    // Noted as shown at once, so the caller has to send what it gets: this ball is not offered to
    // the viewer again.
    viewer.shown[who->golfer->id].insert(ball->shotIndex);
    const ReplayShotData record = field.recordOf(battle, match, *ball);
    auto shot = std::make_shared<BattleUserShotTakenAction>();
    shot->userId = who->golfer->id, shot->matchId = matchId, shot->ballId = who->ballId;
    shot->stageIndex = match.stage, shot->shotIndex = ball->shotIndex;
    shot->score = ball->points, shot->aimSwingTime = ball->aimSwingTime;
    shot->ballInHole = ball->isHoled, shot->distToHole = ball->feet, shot->ballShotTime = ball->shot->seconds;
    shot->shotSetupData = record.shotSetupData, shot->shotReplayData = record.shotReplayData;
    shot->createdTime = shot->processedTime = ball->letGoAt;
    return shot;
}

// Somebody who plays counts as their own golfer, so choose() leaves out their own balls.
void BattleGhosts::goOn(const Battle& battle, const std::string& matchId, const BattleMatch& match) {
    for (auto& player : match.players)
        if (!player.place) goOnFor(player.userId, player.userId, battle, matchId, match);
    for (auto& [userId, its] : watched)
        if (its.matchId == matchId) goOnFor(userId, its.golfer, battle, matchId, match);
}

void BattleGhosts::goOnFor(const std::string& userId, const std::string& golfer, const Battle& battle,
                           const std::string& matchId, const BattleMatch& match) {
    ServerPlayer* player = server.findPlayer(userId);
    // Stands before the lookup below, which would create a viewer: somebody who is not listening
    // gets no entry and uses up no ball.
    if (!player || !player->isConnected() || !isListening(*player, matchId)) return;
    Viewer& viewer = viewers[matchId][userId];
    if (viewer.stage != match.stage) choose(viewer, battle, matchId, match, golfer);
    if (server.now() < viewer.lastSent + betweenShots) return;
    // Shots of players go before those of residents, which are looked for only when the queue is
    // empty. The queue is not touched in between, so a filled queue below means that its front is
    // what was taken.
    auto shot = viewer.waiting.empty() ? residentShot(viewer, battle, matchId, match) : viewer.waiting.front();
    if (!shot) return;
    if (!viewer.waiting.empty()) viewer.waiting.erase(viewer.waiting.begin());
    viewer.lastSent = server.now();
    auto event = std::make_shared<UserMatchActionEvent>();
    event->timestamp = server.now(), event->action = std::move(shot);
    tellMatch(server, matchId, {userId}, {event});
}

}
