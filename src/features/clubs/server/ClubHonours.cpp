/*
 * Fills in the club part of what others see of a golfer, whenever the server asks its listeners
 * for it. A resident's record comes from the completed seasons of their present club, a player's
 * from the seasons noted in their own membership data. Both go through the same step, which turns
 * a club's season into a record with the titles that golfer earned.
 */
#include "features/clubs/server/ClubHonours.h"

#include "features/clubs/service/ClubTrophies.h"

namespace Game {

ClubHonours::ClubHonours(GameServer& server, Clubs& clubs) : server(server), clubs(clubs) {
    server.hear<SocialInfoAsked>([&clubs](ServerCall&, const SocialInfoAsked& asked) {
        if (asked.resident) asked.info.guildId = clubs.clubOf(asked.resident->id);
    });
    // The listener keeps this, so the object must stay where it is for as long as the server may
    // call it.
    server.hear<SummaryAsked>([this](ServerCall&, const SummaryAsked& asked) { addTo(asked); });
}

void ClubHonours::addTo(const SummaryAsked& asked) {
    const std::string id = asked.resident ? asked.resident->id : asked.player->id;
    asked.summary.guildId = clubs.clubOf(id);
    // Made before anything is known, so a golfer without a club gets an empty summary and not a
    // missing one.
    UserGuildSummary& shown = asked.summary.userGuildSummary.emplace();
    auto add = [&](const std::string& clubId, const Clubs::Season& season) {
        GuildSeasonRecord record;
        record.id = season.guildSeasonId, record.guildId = clubId;
        record.stagesProcessedThrough = GuildSeasonStage::FINALS;
        for (auto& [title, isTheirs] : season.getTitlesForUser(id))
            if (isTheirs) record.titles.insert(title);
        record.seasonDivision = season.division;
        record.completedSeasonWithGuild = true;
        // Without cohort data the playoff division and ranks keep their defaults.
        if (season.cohortData) {
            const auto& cohort = *season.cohortData;
            record.playoffsDivision = cohort.division, record.maxTrophyRank = cohort.maxTrophyRank;
            record.rank = lastRank(cohort);
        }
        record.seasonEnd = season.seasonEnd.value_or(Instant());
        shown.seasonRecords.push_back(record);
    };
    if (asked.resident) {
        if (const StoredClub* club = clubs.find(asked.summary.guildId))
            for (auto& [seasonId, season] : clubs.completedSeasons(*club, server.now())) add(club->id, season);
        return;
    }
    const auto membership = asked.player->get<User>().guildUserData;
    if (!membership) return;
    // Goes through each club in the player's records, not just the present one. A record is
    // skipped when its club or that season is no longer found.
    for (auto& [clubId, records] : membership->guildRecords)
        for (auto& [seasonId, record] : records.seasonRecords)
            if (const StoredClub* club = clubs.find(clubId))
                if (const auto* season = club->completedSeasons.get(seasonId)) add(clubId, *season);
}

}
