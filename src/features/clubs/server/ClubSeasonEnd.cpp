/*
 * Closes a season for the clubs that took part in it and rewards their members. The results of all
 * clubs are worked out first; then each club stores its own, drops what ended with the season, may
 * get a new officer, and has its members rewarded one by one. A reward is a record in the player's
 * document together with a grant, perhaps followed by a gem bonus. Settling may be repeated for a
 * season: `isSettled` and the earlier result decide who still gets something.
 */
#include "features/clubs/server/ClubSeasonEnd.h"

#include "features/clubs/server/ClubDeeds.h"
#include "features/social/server/Residents.h"
#include "features/store/server/Rewards.h"

namespace Game {

// The 53rd season pushes out the first one in the map's order.
static constexpr std::size_t seasonsKept = 52;  // of a club, and in a player's record of it

// The server has had a wrong clock since. If that was ahead, members may have earned more in the season.
static bool isSettled(const StoredClub& club, const ClubSeason& season) {
    const auto& known = club.completedSeasons;
    const Clubs::Season* settled = known.get(season.id);
    // A season without a result counts as settled when it ended before the first one still kept,
    // because its result may have been dropped to make room. Otherwise it would be settled again
    // each time.
    if (!settled) return !known.empty() && season.end() < known.begin()->second.seasonEnd;
    // Once the club is in another season, its scores say nothing about this one, and the stored
    // result stands.
    if (club.season != season.number) return true;
    std::map<std::string, int> earned;
    for (auto& window : club.scores)
        for (auto& [userId, points] : window)
            for (auto& [category, sum] : points) earned[userId] += sum;
    // One member with more than the stored result opens the season again: 120 stored against
    // windows of 100 and 30, which make 130. Equal or smaller sums leave it settled.
    return std::ranges::none_of(earned,
                                [&](auto& each) { return each.second > settled->getClubPointsForUser(each.first); });
}

void ClubSeasonEnd::settle(const ClubSeason& season) {
    // First all results, as they stand; then what follows from them.
    std::map<std::string, Clubs::Season> results;
    for (auto& name : clubs.stored())
        if (const StoredClub& club = server.shared().get<StoredClub>(name);
            Clubs::takesPart(club, season) && !isSettled(club, season))
            apart(season.id, name,
                  [&] { results[name] = clubs.seasonOf(club, season, season.end(), Clubs::Detail::Short); });
    // Starts only after the loop above has read all clubs, because settling moves a club on to the
    // next season.
    for (auto& [name, result] : results) apart(season.id, name, [&] { settle(season, name, result); });
}

void ClubSeasonEnd::settle(const ClubSeason& season, const std::string& clubId, const Clubs::Season& result) {
    StoredClub& club = clubs.change(clubId);
    // `before` is the result of an earlier settling, or an empty one the first time. `isPaid`
    // below needs it, so it must be taken as the new result is stored.
    const Clubs::Season before = std::exchange(club.completedSeasons[season.id], result);
    if (club.completedSeasons.size() > seasonsKept) club.completedSeasons.erase(club.completedSeasons.begin()->first);
    club.beginSeason(season.number + 1);
    club.formerMembers.clear();
    // Measured by the end of the season and not by the present time, so a late settling keeps
    // requests that ran beyond that end.
    auto isOver = [&](auto& request) { return request.expiresAt <= season.end(); };
    std::erase_if(club.applications, isOver), std::erase_if(club.invitations, isOver);
    std::erase_if(club.messages, [&](auto& message) { return message->expiresAt <= season.end(); });
    promote(club, result, season.end());
    // Keeps a repeated settling from paying twice. With a threshold of 100, a member who had 110
    // before is skipped, while one who had 80 and now has 120 is rewarded. The first time `before`
    // has no season id, so nobody counts as paid.
    const auto isPaid = [&](const std::string& userId) {
        return !before.guildSeasonId.empty() && before.getClubPointsForUser(userId) >= season.config->activityThreshold;
    };
    const auto tookPart = [&](const StoredClub::Member& member) {  // or came while a clock was ahead
        return member.since < season.end() || result.getClubPointsForUser(member.userId) > 0;
    };
    // Goes through a copy of the list, so that changes to the club's members during the rewards
    // cannot disturb the loop.
    for (auto& member : std::vector(club.members))
        if (members.isPlayer(member.userId) && tookPart(member) && !isPaid(member.userId))
            apart(season.id, member.userId, [&] { reward(member.userId, club, season, result); });
    members.tell(clubId);
}

// Where a resident is president, the member who has earned the most becomes an officer.
void ClubSeasonEnd::promote(const StoredClub& club, const Clubs::Season& result, Instant when) {
    const StoredClub::Member* president = club.president();
    // A club led by a player chooses its officers itself, and one without a president is left
    // alone.
    if (!president || !findResident(server, president->userId)) return;
    const auto officers =
        std::ranges::count_if(club.members, [](auto& member) { return member.role > GuildRole::MEMBER; });
    // More than half must be above MEMBER: of 10 members, 5 are not enough and 6 are.
    const bool hasEnough = std::size_t(officers) * 2 > club.members.size();
    // Equal points are decided by the greater user id, so the choice does not depend on the order
    // of the list.
    const auto pointsOf = [&](const StoredClub::Member& member) {
        return std::pair(result.getClubPointsForUser(member.userId), member.userId);
    };
    // The list holds at least the president, so there is a best member. If that one already has a
    // higher role, nobody is promoted; the next best does not take the place.
    const auto best = std::ranges::max_element(club.members, {}, pointsOf);
    if (!hasEnough && best->role == GuildRole::MEMBER)
        members.changeRole(club.id, best->userId, GuildRole::VICE_CAPTAIN, when);
}

// --- a member's record and prize

// The season in the player's own document.
static GuildUserData::SeasonRecord recordOf(const std::string& playerId, const ClubSeason& season,
                                            const Clubs::Season& result) {
    GuildUserData::SeasonRecord record;
    record.id = season.id;
    record.stagesProcessedThrough = GuildSeasonStage::FINALS;
    for (auto& [title, isTheirs] : result.getTitlesForUser(playerId))
        if (isTheirs) record.titles.push_back(title);
    record.completedSeasonWithGuild = true;
    record.seasonDivision = result.division;
    // A club that missed the playoffs has no cohort data, and the record's rank and playoffs
    // division keep their defaults.
    if (const auto& playoffs = result.cohortData) {
        record.playoffsDivision = playoffs->division;
        record.rank = playoffs->lastRank().value_or(0);
    }
    return record;
}

// By how far the club has come.
static std::pair<GuildSeasonRewardType, GrantReason> kindOfPrize(const Clubs::Season& result) {
    if (!result.cohortData) return {GuildSeasonRewardType::SEASON_FINISH, GrantReason::guildSeasonComplete};
    // A club with a cohort but no rank in the finals falls through to the prize of the playoffs.
    if (result.cohortData->stageRanks.contains(GuildSeasonStage::FINALS))
        return {GuildSeasonRewardType::FINALS, GrantReason::guildSeasonFinalsComplete};
    return {GuildSeasonRewardType::PLAYOFFS, GrantReason::guildSeasonPlayoffsComplete};
}

// Puts the prize into the grant, as the client shows it, and returns what it pays.
static Reward fill(GuildSeasonRewardGrant& grant, const GuildSeasonConfig::GuildSeasonRewardItem& prize) {
    GuildSeasonRewardDefn& won = grant.guildSeasonRewardDefn;
    won.virtualCurrency = prize.virtualCnt, won.clubTier = prize.clubTier;
    won.balls = prize.balls, won.ballPackIds = prize.ballPackIds;
    if (prize.clubTier > 0) won.clubBagType = prize.clubBagType;
    grant.rewardItem.virtualCoins = prize.virtualCnt, grant.rewardItem.premium = prize.premium;
    grant.rewardItem.ballPackIds = prize.ballPackIds;
    // The bag type was set above only for a tier greater than 0, so a prize without a club names
    // no pack. Tier 3 gives "clubPack.tier-3." followed by the text of the bag type.
    if (won.clubBagType)
        grant.rewardItem.clubPackIds = {"clubPack.tier-" + std::to_string(prize.clubTier) + "." +
                                        std::string(enumText(*won.clubBagType))};
    // Made after `won` is filled, since it is built from it. The premium was put only into
    // `rewardItem`, so it is added by hand.
    Reward pays(won);
    pays.things.premium += prize.premium;
    return pays;
}

// More gems for a while, for all members of a club that was good enough.
static void giveBonus(ServerCall& call, const ClubSeason& season, const Clubs::Season& result) {
    const auto* lasting = season.config->passiveRewardConfigs.get(result.division);
    if (!lasting || lasting->passivePCBonusPct < 1 || !lasting->passiveBonusDuration) return;
    const auto* bracket = season.config->bracketConfigs.brackets.get(result.division);
    // A division without a bracket asks for no score. With a `passiveRewardScore` of 1000, a club
    // with 1000 points gets the bonus and one with 999 does not.
    if (bracket && result.getTotalClubPoints() < bracket->passiveRewardScore) return;
    auto& rewards = call.player.change<User>().rewards;
    // Replaces any bonus that still runs. The time counts from the end of the season, so a
    // settling two days late leaves two days less.
    rewards->passiveBonuses = {{PassiveBonus::BonusType::PREMIUM, lasting->passivePCBonusPct,
                                season.end() + lasting->passiveBonusDuration->duration()}};
    call.sideband().passiveBonuses = rewards->passiveBonuses;
    call.server.tell(call, GemBonusGiven());
}

// A prize is collected on the page of its season. One whose record or rules are gone has no page any more, and is paid at
// once.
void ClubSeasonEnd::payForgotten(ServerCall& call) {
    auto hasPage = [&](const GuildSeasonRewardDefn& won) {
        const auto* record = members.dataOf(call.player.id).guildRecords.get(won.guildId);
        return record && record->seasonRecords.get(won.guildSeasonId) && clubs.seasons.find(won.guildSeasonId);
    };
    // The ids are collected first and claimed after the loop, so that claiming cannot change the
    // list while it is being read.
    std::vector<std::int64_t> forgotten;
    for (auto& grant : call.player.get<User>().rewards->rewardsToClaim)
        if (const auto* prize = dynamic_cast<const GuildSeasonRewardGrant*>(grant.get()))
            if (!hasPage(prize->guildSeasonRewardDefn)) forgotten.push_back(grant->grantId);
    claimGrants(call, forgotten);
}

// Writes the season's record and its grant together, because the client does not show one without the other.
void ClubSeasonEnd::reward(const std::string& playerId, const StoredClub& club, const ClubSeason& season,
                           const Clubs::Season& result) {
    ServerCall& call = server.callOf(server.player(playerId));
    const GuildUserData::SeasonRecord record = recordOf(playerId, season, result);
    auto& records = members.dataOf(playerId).guildRecords[club.id].seasonRecords;
    records[season.id] = record;
    // A grant that still waits for the dropped season loses its page here, and `payForgotten`
    // below pays it.
    if (records.size() > seasonsKept) records.erase(records.begin()->first);

    const auto [type, reason] = kindOfPrize(result);
    auto grant = std::make_shared<GuildSeasonRewardGrant>();
    grant->reason = reason;
    GuildSeasonRewardDefn& won = grant->guildSeasonRewardDefn;
    won.guildId = club.id, won.guildSeasonId = season.id, won.place = record.rank;
    won.afterRead();
    const auto& config = *season.config;
    // The prize is looked up by division, then by kind, then by place. Without playoffs the
    // division is that of the season. A gap at any step leaves `prize` null.
    const auto* types =
        config.activeRewardConfigs.get(result.cohortData ? record.playoffsDivision : record.seasonDivision);
    const auto* places = types ? types->get(type) : nullptr;
    const auto* prize = places ? places->get(record.rank) : nullptr;
    const bool hasHelped = result.getClubPointsForUser(playerId) >= config.activityThreshold;
    // A member below the threshold, or without a prize for the place, still gets the grant with an
    // empty reward, because the record needs one beside it.
    addGrant(call, grant, prize && hasHelped ? fill(*grant, *prize) : Reward());
    // Comes after the new record and grant are written, so that the new prize is not taken for a
    // forgotten one.
    payForgotten(call);
    giveBonus(call, season, result);
}

}
