/*
 * Ranks the clubs of a battle stage and collects the latest winners of battles. The club ranking
 * is worked out anew from the stage's table on each call, and both the rank of one club and the
 * list for the game are taken from it. Winners come from two sources: matches stored on the
 * server, and battles without players, which prepare() plays one stage per call. Between these
 * calls the unfinished match waits in a member, and its winner is kept by start time until it is
 * too old to show.
 */
#include "features/battles/server/BattleBoards.h"

#include "features/battles/server/BattleReferee.h"
#include "models/GlobalGameData.h"
#include "server/GameDataPage.h"

namespace Game {

// The clubs of which enough members play, ranked by what these have scored together.
std::vector<BattleGuildLeaderboardEntry> BattleBoards::clubsIn(const BattleStageLeaderboard& stage) {
    // Sorted by club id, which settles the order of clubs with equal scores, as the sort below is
    // stable.
    std::map<std::string, BattleGuildLeaderboardEntry> byClub;
    for (auto& row : stage.rows) {
        const std::string club = clubs.clubOf(row.userId);
        if (club.empty()) continue;
        auto& its = byClub[club];
        its.guildId = club, ++its.participatingMemberCount, its.totalScore += row.points;
    }
    std::vector<BattleGuildLeaderboardEntry> all;
    // The minimum is 2 unless the game data sets another. A lone member with 30 points then brings
    // no entry, while two members with 5 and 7 give their club 12.
    const int least = numberSetting(gameDataOf(server), "guildBattleBonusPlayerMinimum", 2);
    for (auto& [club, entry] : byClub)
        if (entry.participatingMemberCount >= least) all.push_back(entry);
    std::ranges::stable_sort(all, std::greater(), &BattleGuildLeaderboardEntry::totalScore);
    // Equal scores still get different ranks: 30, 30 and 10 become 1, 2 and 3.
    for (int rank = 1; auto& entry : all) entry.rank = rank++;
    return all;
}

int BattleBoards::clubRankOf(const std::string& userId, const BattleStageLeaderboard& stage) {
    const std::string club = clubs.clubOf(userId);
    // The 0 also stands for a club with too few members in this stage, which clubsIn() leaves out.
    if (club.empty()) return 0;
    for (auto& entry : clubsIn(stage))
        if (entry.guildId == club) return entry.rank;
    return 0;
}

// The clubs in one stage of the division that the player was in; none in a battle that brings them nothing.
GetBattleGuildLeaderboardCommand::Result BattleBoards::clubsOf(ServerCall& call,
                                                               const GetBattleGuildLeaderboardCommand::Params& params) {
    constexpr std::size_t shownAtMost = 25;
    GetBattleGuildLeaderboardCommand::Result result;
    const auto& data = call.player.get<User>().battleUserData;
    std::optional<DivisionType> division;
    if (data) {
        // The division is looked up in the player's own entries, so a battle that the player did
        // not enter gives an empty result.
        if (const auto* entry = data->activeEntries.get(params.battleId)) division = entry->division;
        for (auto& entry : data->completedEntries)
            if (entry.battleId == params.battleId) division = entry.division;
    }
    const std::string id = division ? BattleReferee::idOf(params.battleId, *division) : "";
    const auto battle = plans.find(params.battleId);
    // The tests run from left to right: the config is read once the battle is found, and the match
    // is looked for once there is a division to form its id from.
    if (!division || !battle || !battle->config->guildBonusEnabled || !server.shared().has<BattleMatch>(id))
        return result;
    const auto& stages = server.shared().get<BattleMatch>(id).complete;
    // The list holds finished stages. With 2 of 3 complete, index 2 is still refused and gives an
    // empty result.
    if (params.stageIndex < 0 || params.stageIndex >= int(stages.size())) return result;
    for (auto& entry : clubsIn(stages[std::size_t(params.stageIndex)])) {
        // The asking club goes into its own list whatever its rank: at rank 40 it is just there,
        // at rank 3 it is in both.
        if (result.topEntries.size() < shownAtMost) result.topEntries.push_back(entry);
        if (entry.guildId == params.guildId) result.localEntries.push_back(entry);
    }
    return result;
}

// --- the latest winners

static constexpr Duration areShown = std::chrono::hours(12);

static DivisionType shownDivision(const Battle& battle) {  // the divisions take turns
    // Depends on nothing but the battle's start, so prepare() and latestWinners() arrive at the
    // same division. With 3 divisions, hour 100 gives index 1 and hour 101 gives index 2. There
    // must be at least one division.
    const auto& divisions = battle.config->divisions;
    return divisions[std::size_t(battle.config->startTime.time_since_epoch() / 1h) % divisions.size()].divisionType;
}

std::optional<BattleWallOfFameEntry> BattleBoards::winnerOf(const Battle& battle, DivisionType division,
                                                            const std::vector<BattleStageLeaderboard>& stages) {
    if (stages.empty() || stages.back().rows.empty()) return {};
    const auto& best = stages.back().rows.front();
    if (!findResident(server, best.userId) && !server.findPlayer(best.userId)) return {};  // that account has ended
    // Counted in the first stage, where everybody still plays. For 50 players the percentile is
    // 100 * 49 / 50 = 98; a single player gets 0.
    const int players = int(stages.front().rows.size());
    return BattleWallOfFameEntry{.battleId = battle.id,
                                 .userId = best.userId,
                                 .ballId = best.ballId,
                                 .division = division,
                                 .globalPercentile = 100 * (players - 1) / players,
                                 .holeOuts = best.holeOutCount,
                                 .playersDefeated = players - 1,
                                 .totalPlayers = players,
                                 .points = best.points,
                                 .battleStartTime = battle.config->startTime};
}

void BattleBoards::prepare() {
    constexpr Duration lasts = 5min;
    const Instant now = server.now();
    // A match that has begun is carried on first; the next battle is looked for when it is done.
    if (played) return playOn();
    const auto battle = plans.nextWithStars(std::max(preparedUntil, now - areShown));
    // A battle that starts at 10:00 is taken up after 10:05, not before.
    if (!battle || battle->config->startTime + lasts >= now) return;
    // Moved on before the match is looked for, so a battle that is passed over below does not come
    // up again.
    preparedUntil = battle->config->startTime;
    std::erase_if(wonByResidents, [&](auto& each) { return each.first < now - areShown; });
    const DivisionType division = shownDivision(*battle);
    // Here players took part, and latestWinners() reads the result from the stored match.
    if (server.shared().has<BattleMatch>(BattleReferee::idOf(battle->id, division))) return;
    played = field.matchOfResidents(*battle, division);
    playOn();
}

void BattleBoards::playOn() {
    const auto battle = plans.find(played->battleId);
    // Needs a match in played. If its battle has gone from the plans, the match is dropped without
    // a winner.
    if (battle) field.playStage(*battle, *played);
    if (battle && played->stage < battle->stages()) return;
    const auto winner = battle ? winnerOf(*battle, played->division, played->complete) : std::nullopt;
    if (winner) wonByResidents[battle->config->startTime] = *winner;
    played.reset();
}

// The winners of battles with stars, each in one division, which take turns. Players are listed for any battle that
// they have won. The most points come first.
std::vector<BattleWallOfFameEntry> BattleBoards::latestWinners() {
    std::vector<BattleWallOfFameEntry> winners;
    const Instant first = server.now() - areShown;
    // Checked again, because prepare() clears out old winners just when it takes up another
    // battle.
    for (auto& [start, winner] : wonByResidents)
        if (start >= first) winners.push_back(winner);
    for (auto& id : server.shared().names<BattleMatch>()) {
        const BattleMatch& match = server.shared().get<BattleMatch>(id);
        const auto battle = match.isOver ? plans.find(match.battleId) : nullptr;
        const auto winner = battle ? winnerOf(*battle, match.division, match.complete) : std::nullopt;
        const bool isInTurn = battle && battle->plan->isWithStars && battle->config->startTime >= first &&
                              shownDivision(*battle) == match.division;
        // A winner who is a resident must be in turn: a battle with stars, recent, and in the
        // division shown for its hour. A player's win is listed without these conditions.
        if (winner && (isInTurn || !findResident(server, winner->userId))) winners.push_back(*winner);
    }
    std::ranges::stable_sort(winners, std::greater(), &BattleWallOfFameEntry::points);
    return winners;
}

}
