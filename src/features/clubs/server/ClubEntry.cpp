/*
 * Decides whether somebody may come into a club and then carries it out. Each way in first makes
 * its checks, which throw ClubRefusal with a reason before membership or requests change. After
 * that ClubMembers records the change, and ClubLife is told last so that the club can react to it.
 * Requests carry an end time, and an expired one may still be in its list, so the code here
 * compares times before relying on one.
 */
#include "features/clubs/server/ClubEntry.h"

#include "features/clubs/service/ClubNotices.h"
#include "features/social/server/Residents.h"
#include "features/store/server/Rewards.h"
#include "models/GlobalGameData.h"
#include "server/GameDataPage.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

void ClubEntry::checkRoom(const StoredClub& club, const std::string& userId) {
    // A null reason means that nothing stands in the way.
    if (const char* why = members.refusalOf(club, userId, server.now())) throw ClubRefusal(why);
}
void ClubEntry::letIn(const std::string& clubId, const std::string& userId, ClubMembers::Way way) {
    members.enter(clubId, userId, way, server.now());
    life.entered(clubId, userId, server.now());
}

// Gives null for an expired request too; at exactly expiresAt it is already closed. The pointer
// leads into the list, so it must not be kept once the list changes.
static const StoredClub::Request* openRequest(const std::vector<StoredClub::Request>& requests,
                                              const std::string& userId, Instant now) {
    const auto found = std::ranges::find(requests, userId, &StoredClub::Request::userId);
    return found != requests.end() && now < found->expiresAt ? &*found : nullptr;
}
// Joining and applying call this. Accepting an invitation or an application does not, as there the
// club itself has agreed.
static void checkNotSentAway(const StoredClub& club, const std::string& userId) {
    if (std::ranges::count(club.kickedMembers, userId)) throw ClubRefusal("CANNOT_JOIN_GUILD_KICKED");
}

// --- what anybody may do

std::string ClubEntry::found(ServerCall& call, const GuildSettings& wanted) {
    constexpr int usualPrice = 35;  // gems
    if (!clubs.clubOf(call.player.id).empty()) throw ClubRefusal("USER_ALREADY_IN_GUILD");
    settings.check(wanted, "");
    const int price = numberSetting(gameDataOf(server), "guildCreateCostPC", usualPrice);
    // Payment comes after the checks above, so that a player who already has a club is not
    // charged.
    if (!pay(call, {float(price), CurrencyType::Premium})) throw ClubRefusal("NOT_ENOUGH_CURRENCY");
    StoredClub club;
    club.founded = club.lastActivity = server.now();
    club.language = call.player.get<PlayerLanguage>().language;
    if (club.language.empty()) club.language = "en";
    settings.apply(club, wanted);
    // The club has to be stored before its founder enters, because entering and the logo both go
    // by its id. letIn is not used here: life hears of a founding instead of an entry.
    const std::string id = clubs.add(std::move(club)).id;
    members.enter(id, call.player.id, ClubMembers::Way::Founded, server.now());
    if (settings.takeLogo(id, wanted)) life.logoSent(id);
    life.founded(id);
    return id;
}

void ClubEntry::join(ServerCall& call, const std::string& clubId) {
    const StoredClub& club = knownClub(clubs, clubId);
    checkRoom(club, call.player.id), checkNotSentAway(club, call.player.id);
    if (club.joinMode != GuildJoinMode::PUBLIC) throw ClubRefusal("CANNOT_JOIN_GUILD_NOT_PUBLIC");
    letIn(clubId, call.player.id, ClubMembers::Way::Joined);
}

void ClubEntry::apply(ServerCall& call, const std::string& clubId) {
    // hasApplied and the count below do not look at end times, so old applications have to go
    // before them.
    members.forgetExpired(call.player.id, server.now());
    const StoredClub& club = knownClub(clubs, clubId);
    checkRoom(club, call.player.id), checkNotSentAway(club, call.player.id);
    if (club.joinMode == GuildJoinMode::CLOSED) throw ClubRefusal("CANNOT_JOIN_GUILD_NOT_PUBLIC");
    // Applying twice changes nothing. This stands before the limit, so a repeated application is
    // not refused for having too many.
    if (club.hasApplied(call.player.id)) return;
    if (members.dataOf(call.player.id).applications.size() >= ClubMembers::mostApplications)
        throw ClubRefusal("USER_AT_MAX_APPLICATIONS");
    members.apply(clubId, call.player.id, server.now());
    life.applied(clubId, call.player.id);
}

void ClubEntry::answerInvitation(ServerCall& call, const std::string& clubId, bool isAccepted) {
    const StoredClub& club = knownClub(clubs, clubId);
    // Noted before the invitation is closed, because the notice below depends on it. Declining an
    // expired invitation still clears it, but the club gets no notice.
    const bool isOpen = openRequest(club.invitations, call.player.id, server.now());
    if (isAccepted) {
        if (!isOpen) throw ClubRefusal("NO_INVITATION");
        checkRoom(club, call.player.id);
        return letIn(clubId, call.player.id, ClubMembers::Way::Accepted);
    }
    members.closeInvitation(clubId, call.player.id);
    if (isOpen) members.notice<GuildUserDeclinedChatItem>(clubId, call.player.id, server.now());
}

// --- what needs a role

void ClubEntry::invite(ServerCall& call, const std::string& userId) {
    const Instant now = server.now();
    const StoredClub& club = clubOfPlayer(clubs, call);
    if (!rightsIn(club, call).canInviteMembers()) throw ClubRefusal("PERMISSION_DENIED");
    const bool isPlayer = members.isPlayer(userId);
    if (!isPlayer && !findResident(server, userId)) throw ClubRefusal("UNKNOWN_USER");
    if (int(club.members.size()) >= clubs.mostMembers()) throw ClubRefusal("GUILD_FULL");
    if (club.member(userId)) throw ClubRefusal("USER_ALREADY_IN_GUILD");
    if (openRequest(club.invitations, userId, now)) return;
    // Only open invitations count towards the limit; expired ones still in the list take no place.
    const auto open = std::ranges::count_if(club.invitations, [now](auto& each) { return now < each.expiresAt; });
    if (std::size_t(open) >= ClubMembers::mostInvitations) throw ClubRefusal("GUILD_AT_MAX_INVITATIONS");
    // Only players are asked about this setting, so residents pass.
    if (isPlayer && !members.takesInvitations(userId)) throw ClubRefusal("USER_DISABLED_INVITATIONS");
    if (!members.meetsDivision(club, userId, now)) throw ClubRefusal("USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT");
    members.invite(club.id, userId, call.player.id, now);
    life.invited(club.id, userId);
}

void ClubEntry::answerApplication(ServerCall& call, const std::string& userId, bool isAccepted) {
    const StoredClub& club = clubOfPlayer(clubs, call);
    if (!rightsIn(club, call).canAcceptJoinRequests()) throw ClubRefusal("PERMISSION_DENIED");
    // Needed for a refusal as well: an expired application can be neither accepted nor declined.
    if (!openRequest(club.applications, userId, server.now())) throw ClubRefusal("NO_APPLICATION");
    if (!isAccepted) return void(members.closeApplication(club.id, userId));
    // Time has passed since the application, so room is checked again before letting anybody in.
    checkRoom(club, userId);
    letIn(club.id, userId, ClubMembers::Way::Accepted);
}

}
