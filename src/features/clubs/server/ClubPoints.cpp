/*
 * Turns matches, events, battles, achieved tasks, won things and the scores of residents into club
 * points. Each source works out its own number and ends in `add`, which books it under the
 * season's present window, the player and the category, and marks the club in `told`. `tell` is
 * meant to be called again and again: it compares each club's total with the last one noted and
 * informs the members, with a rest between two messages. Without a club or a running season
 * nothing is booked.
 */
#include "features/clubs/server/ClubPoints.h"

#include "features/clubs/BattleBonus.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/clubs/service/GuildSeasonRules.h"
#include "features/h2h/TourRules.h"
#include "features/leaderboards/server/LeagueGroup.h"
#include "features/progression/Deeds.h"
#include "features/progression/server/TaskAchieved.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataPage.h"

namespace Game {

static constexpr Duration pointsRest = std::chrono::minutes(1);  // clients hear of new points at most this often

// Only boosts of club points may raise what a club gets. The list is taken by value, so the boosts
// of the match or event stay as they were.
static std::vector<RewardBoost> clubBoosts(std::vector<RewardBoost> boosts) {
    std::erase_if(boosts, [](auto& boost) { return boost.rewardType != RewardBoost::RewardTypes::GuildPoints; });
    return boosts;
}

ClubPoints::ClubPoints(GameServer& gameServer, Clubs& allClubs, ClubMembers& members, ClubLife& life)
    : server(gameServer), clubs(allClubs), members(members), life(life) {
    using enum GuildPointsCategory;
    server.hear<MatchPlayed>([this](ServerCall& call, const MatchPlayed& match) { count(call, match); });
    server.hear<EventEnded>([this](ServerCall& call, const EventEnded& event) { count(call, event); });
    server.hear<ClubPlacedInBattle>([this](ServerCall& call, const ClubPlacedInBattle& placed) {
        if (const ClubSeason* present = clubs.seasons.at(server.now()))
            add(call.player.id, BATTLE, battleBonusOf(present->config->pointsConfig, placed.rank));
    });
    server.hear<TaskAchieved>([this](ServerCall& call, const TaskAchieved& task) {
        const ClubSeason* present = clubs.seasons.at(server.now());
        if (!present) return;
        // A task without a value in the season's rules counts as 0, which `add` turns into 0 paid.
        const auto points = present->config->pointsConfig.getAchievementPoints(task.kind, task.trophies);
        nameClubPoints(call, task, add(call.player.id, MISSION, points.value_or(0)));
    });
    server.hear<ThingsWon>([this](ServerCall& call, const ThingsWon& won) {  // pins add these
        add(call.player.id, MISSION, won.things.clubSeasonPoints);
    });
    server.hear<ResidentScores>(
        [this](ServerCall&, const ResidentScores& scores) { add(scores.residentId, scores.category, scores.points); });
}

// The results of the match say that the player has come too far beyond its tour.
static void refusePoints(ServerCall& call, const MatchPlayed& match) {
    if (!call.sideband().rewardsAdded) return;
    // Only the grant of this very match is marked, found by its id; other grants in the same
    // answer keep their state.
    for (auto& grant : *call.sideband().rewardsAdded)
        if (auto* result = dynamic_cast<H2HMatchRewardGrant*>(grant.get()); result && grant->grantId == match.grantId)
            result->h2HRewardsDefn.guildPointEligibility = h2HRewardsDefn::GuildPointEligibility::USER_INELIGIBLE;
}

void ClubPoints::count(ServerCall& call, const MatchPlayed& match) {
    const ClubSeason* present = clubs.seasons.at(server.now());
    if (match.on.mode != PlayedIn::Match || !present) return;
    const int highestTour = highestTourPlayed(gameDataOf(server), call.player.get<User>());
    // With `maxH2HToursOver` at 2, a player who has reached tour 7 still earns on tour 5 (7 - 5 =
    // 2), but not on tour 4 (7 - 4 = 3).
    if (highestTour - match.tour > present->config->maxH2HToursOver) return refusePoints(call, match);
    const auto* worth = present->config->pointsConfig.h2hPoints.get(match.tour);
    if (!worth) return;
    const bool isTied = match.isTiebreakerPlayed || match.end == MatchPlayed::End::Tied;
    const bool hasWon = match.end == MatchPlayed::End::Won;
    if (!hasWon && !match.isPlayedToTheEnd) return;  // nobody earns points by giving up
    // A win through a tiebreaker is worth `tieWin`. A match that ends Tied is no win, so it is
    // worth `tieLoss`.
    const int afterTie = hasWon ? worth->tieWin : worth->tieLoss, otherwise = hasWon ? worth->win : worth->loss;
    const int points = isTied ? afterTie : otherwise;
    // `paid` is what was really booked, so the result names 0 points to a player without a club.
    const int paid =
        add(call.player.id, GuildPointsCategory::H2H, GuildSeasonRules::withBoosts(points, clubBoosts(match.boosts)));
    nameClubPoints(call, match.grantId, paid);
}

void ClubPoints::count(ServerCall& call, const EventEnded& event) {
    const ClubSeason* present = clubs.seasons.at(server.now());
    const bool isTournament = event.on.mode == PlayedIn::Tournament;
    if (!present || !event.bringsClubPoints || (!isTournament && event.on.mode != PlayedIn::Battle)) return;
    const GameType type = isTournament ? GameType::TOURNAMENT : GameType::BATTLE;
    const DivisionType highest = highestDivisionOf(server, call.player);
    // The event's division is compared with the highest one of the player. Unlike a match on too
    // low a tour, such an event is not marked in its grant.
    if (GuildSeasonRules::isOutsideDivisions(*present->config, event.division, type, highest)) return;
    // A tournament counts once for every nine holes, a battle once for each stage.
    const int measures = isTournament ? GuildSeasonRules::measuresOf(event.holes) : event.holes;
    const int paid = add(call.player.id, isTournament ? GuildPointsCategory::TOURNAMENT : GuildPointsCategory::BATTLE,
                         GuildSeasonRules::clubPoints(*present->config, event.rank, event.division, type, measures,
                                                      clubBoosts(event.boosts)));
    nameClubPoints(call, event.grantId, paid);
}

// Notes who is the first to reach the points of a title.
static void noteFirsts(StoredClub& club, const ClubSeason& season, const std::string& userId,
                       GuildPointsCategory category, Instant now) {
    // The sum runs over all windows of the season but over one category: 300 points in one window
    // and 200 in the next reach a title that needs 500.
    int sum = 0;
    for (auto& window : club.scores)
        if (const auto* byCategory = window.get(userId))
            if (const int* earned = byCategory->get(category)) sum += *earned;
    for (GuildSeasonTitle title : allGuildSeasonTitles) {
        const int needed = season.config->getRequiredPointsForTitle(title);
        // A negative need means that the title cannot be won this way. A title already in `firsts`
        // stays with its holder, however many points others collect later.
        const bool isOpen = needed >= 0 && categoryOf(title) == category && !club.firsts.contains(title);
        if (isOpen && sum >= needed) club.firsts[title] = {now, userId};
    }
}

// All sources of points meet here. Zero or negative points are dropped, so a club's scores only
// grow through this method.
int ClubPoints::add(const std::string& userId, GuildPointsCategory category, int points) {
    const std::string clubId = clubs.clubOf(userId);
    const ClubSeason* present = clubs.seasons.at(server.now());
    if (points <= 0 || clubId.empty() || !present) return 0;
    life.catchUp();
    StoredClub& club = clubs.change(clubId);
    // The club must be in the present season before its windows are touched, or the points would
    // be booked among those of another one.
    club.beginSeason(present->number);
    // One place for each window of the season, so that the index from `windowAt` exists. Sums
    // already there are kept.
    club.scores.resize(present->windows.size());
    club.scores[std::size_t(present->windowAt(server.now()))][userId][category] += points;
    club.lastActivity = server.now();
    auto& [known, when] = told[clubId];
    // No total is -1, so the comparison in `tell` finds a difference.
    known = -1;  // so that `tell` sends the new points, unless it has just sent others
    // A club without a time would be noted silently by `tell`. Setting the time one full rest back
    // makes its first new points go out at the next look.
    if (when == Instant()) when = server.now() - pointsRest;
    noteFirsts(club, *present, userId, category, server.now());
    return points;
}

void ClubPoints::tell() {
    const ClubSeason* present = clubs.seasons.at(server.now());
    if (!present) return;
    std::set<std::string> shown;
    for (ServerPlayer* player : server.connectedPlayers()) shown.insert(clubs.clubOf(player->id));
    shown.erase("");
    // Clubs without a connected player are forgotten. When one comes back, its total is learned
    // anew.
    std::erase_if(told, [&](auto& each) { return !shown.contains(each.first); });
    for (auto& clubId : shown) {
        auto& [points, when] = told[clubId];
        if (when != Instant() && server.now() - when < pointsRest) continue;
        const ClubStanding* standing = clubs.standing(*present, server.now(), clubId);
        const int now = standing ? standing->total() : 0;
        // An unchanged total leaves the time alone, so it does not prolong the rest.
        if (std::exchange(points, now) == now) continue;
        // A club seen for the first time has an empty time: its total, say 40 instead of the
        // initial 0, is only noted. Later changes are sent.
        if (std::exchange(when, server.now()) != Instant()) members.tell(clubId);
    }
}

}
