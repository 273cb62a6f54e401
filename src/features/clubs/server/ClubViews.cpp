#include "features/clubs/server/ClubViews.h"

#include "account/server/AccountPage.h"
#include "features/clubs/server/ResidentClubs.h"
#include "features/clubs/service/ClubTrophies.h"
#include "server/GameDataPage.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

static const std::string& descriptionFor(ServerCall& call, const StoredClub& club) {
    return descriptionFor(call.server, club, call.player.get<PlayerLanguage>().language);
}

std::shared_ptr<GuildInfo> infoFor(ServerCall& call, Clubs& clubs, const StoredClub& club) {
    const Instant now = call.server.now();
    auto info = std::make_shared<GuildInfo>();
    info->id = club.id, info->name = club.name, info->description = descriptionFor(call, club);
    info->joinMode = club.joinMode;
    for (auto& member : club.members) info->members.push_back({member.userId, member.role});
    for (auto& member : club.formerMembers) info->formerMembers.push_back({member.userId, member.role});
    info->minimumJoinDivisionId = club.minimumDivisionId;
    info->createdTime = club.founded, info->lastActivity = club.lastActivity;
    info->completedSeasons = clubs.completedSeasons(club, now);
    if (const ClubSeason* season = clubs.seasons.at(now)) info->activeSeason = clubs.seasonOf(club, *season, now);
    info->lastSeasonDivision = Clubs::lastDivision(info->completedSeasons);
    info->logo = pictureAddress(call, club.logo);
    info->location = club.location;
    if (!club.member(call.player.id)) return info;
    auto open = [now](const std::vector<StoredClub::Request>& requests) {
        std::vector<GuildInfo::PendingMembership> waiting;
        for (auto& request : requests)
            if (now < request.expiresAt) waiting.push_back({request.userId, request.expiresAt});
        return waiting;
    };
    info->applications = open(club.applications), info->invitations = open(club.invitations);
    info->kickedMembers = club.kickedMembers;
    for (auto& message : club.messages)
        if (now < message->expiresAt) info->messages.push_back(message);
    if (!club.pendingLogo.empty()) info->pendingLogo = pictureAddress(call, club.pendingLogo);
    info->chatChannelId = club.channel();
    return info;
}

GuildSummary summaryFor(ServerCall& call, Clubs& clubs, const StoredClub& club) {
    const Instant now = call.server.now();
    const auto& completed = clubs.completedSeasons(club, now);
    GuildSummary summary{.id = club.id, .name = club.name, .joinMode = club.joinMode};
    summary.description = descriptionFor(call, club);
    summary.memberCount = int(club.members.size());
    for (auto& division : gameDataOf(call.server).leagueDivisions)
        if (division.id == club.minimumDivisionId) summary.minimumDivision = division.divisionType;
    summary.createdTime = club.founded, summary.lastActivity = club.lastActivity;
    summary.lastSeasonDivision = Clubs::lastDivision(completed);
    summary.logo = pictureAddress(call, club.logo);
    summary.location = club.location;
    summary.trophyCount = countTrophies(completed);
    for (auto& [id, season] : completed) summary.seasonPoints[id] = season.getTotalClubPoints();
    if (const ClubSeason* season = clubs.seasons.at(now))
        if (const ClubStanding* standing = clubs.standing(*season, now, club.id)) {
            summary.seasonDivision = standing->division;
            summary.seasonPoints[season->id] = standing->total();
        }
    return summary;
}

}
