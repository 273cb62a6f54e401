/*
 * Finds the club or the member that a command depends on, and throws ClubRefusal with a code for
 * the client when there is none, so that callers go on only with something that exists.
 */
#include "features/clubs/server/ClubRights.h"

namespace Game {

const StoredClub& knownClub(Clubs& clubs, const std::string& clubId) {
    const StoredClub* club = clubs.find(clubId);
    if (!club) throw ClubRefusal("UNKNOWN_GUILD");
    return *club;
}

const StoredClub& clubOfPlayer(Clubs& clubs, const ServerCall& call) {
    const std::string clubId = clubs.clubOf(call.player.id);
    if (clubId.empty()) throw ClubRefusal("USER_NOT_IN_GUILD");
    return knownClub(clubs, clubId);
}

GuildInfo::GuildMember rightsIn(const StoredClub& club, const ServerCall& call) {
    const StoredClub::Member* member = club.member(call.player.id);
    if (!member) throw ClubRefusal("PERMISSION_DENIED");
    return {member->userId, member->role};
}

}
