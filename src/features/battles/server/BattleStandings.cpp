/*
 * Sends players their ranking when it has changed, and the whole table at longer intervals, with
 * the last times and texts kept by match in known.
 */
#include "features/battles/server/BattleStandings.h"

namespace Game {

void BattleStandings::tell(const Battle& battle, const std::string& matchId, const BattleMatch& match) {
    const Instant now = server.now();
    Told& known = told[matchId];
    if (now < known.rankings + rankingInterval) return;
    known.rankings = now;
    // Looked at only when rankings are due: with intervals of 2 s and 5 s, the table goes out at
    // 0, 6 and 12 s.
    const bool isTimeForAll = now >= known.table + tableInterval;
    if (isTimeForAll) known.table = now;
    const auto table = field.table(battle, matchId, match, now);
    for (auto& player : match.players) {
        SentMatchEvents events;
        if (auto ranking = player.place ? nullptr : rankingOf(table, match.stage, player.userId)) {
            std::string text = writeJson(*ranking);
            // Compared before the time is set, or each text would be new.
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

}
