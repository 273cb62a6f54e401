/*
 * Moves golfers into and out of clubs and keeps both sides of their requests in step. A membership
 * or request stands in the stored club and, for a player, again in their own GuildUserData; a
 * resident has only the club's side. Changes go through clubs.change and dataOf, and tell comes
 * last, so that whoever fetches the club sees the finished state. enter, apply and invite do not
 * ask refusalOf, so that has to be settled before. The free functions at the top turn a failed
 * lookup into a ClubRefusal.
 */
#include "features/clubs/server/ClubMembers.h"

#include "features/clubs/server/ChatPage.h"
#include "features/clubs/service/ClubNotices.h"
#include "features/clubs/service/GuildCommands.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/social/FriendData.h"
#include "features/social/server/SocialPage.h"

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

// The role is wrapped in a GuildMember because that type answers what a role may do, such as
// mayKick or canEditClubSettings.
GuildInfo::GuildMember rightsIn(const StoredClub& club, const ServerCall& call) {
    const StoredClub::Member* member = club.member(call.player.id);
    if (!member) throw ClubRefusal("PERMISSION_DENIED");
    return {member->userId, member->role};
}

static constexpr std::size_t mostKicked = 100;  // that a club remembers

void tellOfClub(ServerPlayer& player, const std::string& clubId) {
    GuildUpdatedMessage updated;
    updated.guildId = clubId;
    player.push<GuildTopic>(std::move(updated));
}

// A server record without a User does not count. The other methods ask this before they touch
// dataOf, as residents have no such record.
bool ClubMembers::isPlayer(const std::string& userId) const {
    ServerPlayer* player = server.findPlayer(userId);
    return player && player->has<User>();
}

// A player without stored settings takes invitations.
bool ClubMembers::takesInvitations(const std::string& playerId) const {
    const auto& settings = server.player(playerId).get<User>().clientSettings;
    return !settings || settings->allowGuildInvitations;
}

// Copies the record once and puts the same copy into the player's document and the sideband of
// their call. While the two pointers agree, later calls return that copy, so enter can go on using
// its reference after closeApplication has called dataOf again.
GuildUserData& ClubMembers::dataOf(const std::string& playerId) {
    ServerCall& call = server.callOf(server.player(playerId));
    auto &known = call.player.change<User>().guildUserData, &told = call.sideband().guildUserData;
    if (!known || known != told)  // the old record stays unchanged for those who still hold it
        told = known = known ? std::make_shared<GuildUserData>(*known) : std::make_shared<GuildUserData>();
    return *known;
}

// An id that is neither a resident nor a player with an account gives an empty name.
std::string ClubMembers::nameOf(const std::string& userId) {
    if (const Resident* resident = findResident(server, userId)) return resident->name;
    return isPlayer(userId) ? server.player(userId).get<User>().username : "";
}

// Sender and time are set here, whatever the message held before. The club must exist.
void ClubMembers::say(const std::string& clubId, const std::string& userId, ChatMessage message, Instant when) {
    message.sender = {userId, nameOf(userId), ""};
    message.timestamp = when;
    sayInChat(server, clubs.find(clubId)->channel(), std::move(message));
}

// Reads the lists as they are now, so it belongs after the change, and whoever was just taken out
// is no longer reached. The set keeps a golfer who stands in two lists from being told twice.
void ClubMembers::tell(const std::string& clubId) {
    const StoredClub* club = clubs.find(clubId);
    std::set<std::string> all;
    for (auto& member : club->members) all.insert(member.userId);
    for (auto* waiting : {&club->applications, &club->invitations})
        for (auto& request : *waiting) all.insert(request.userId);
    for (auto& id : all)
        if (ServerPlayer* player = server.findPlayer(id); player && player->isConnected()) tellOfClub(*player, clubId);
}

// --- who may come in

bool ClubMembers::meetsDivision(const StoredClub& club, const std::string& userId, Instant when) {
    // Residents are measured by where they stand at `when`, players by the highest division they
    // ever reached: a player who got to 5 still meets a minimum of 5 after dropping to 3. Without
    // league data a player meets only a minimum of 1 or less.
    if (club.minimumDivisionId <= 1) return true;
    if (const Resident* resident = findResident(server, userId))
        return resident->standing(when).division >= club.minimumDivisionId;
    const auto league = server.player(userId).get<User>().leagueUserData;
    return league && league->maxDivisionIdReached >= club.minimumDivisionId;
}

// Gives the first reason that applies, or nullptr. Join mode and earlier kicks are not looked at,
// so a caller to whom they matter checks them as well, as canAskIn does.
const char* ClubMembers::refusalOf(const StoredClub& club, const std::string& userId, Instant when) {
    if (!clubs.clubOf(userId).empty()) return "USER_ALREADY_IN_GUILD";
    if (int(club.members.size()) >= clubs.mostMembers()) return "GUILD_FULL";
    if (!meetsDivision(club, userId, when)) return "USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT";
    return nullptr;
}

// --- in and out

void ClubMembers::enter(const std::string& clubId, const std::string& userId, Way way, Instant when) {
    // Clears the older traces of this golfer in the club first. Otherwise someone who returns
    // would be a former and a present member at once, or still count as kicked.
    StoredClub& club = clubs.change(clubId);
    club.endApplication(userId), club.endInvitation(userId);
    std::erase_if(club.formerMembers, [&](auto& former) { return former.userId == userId; });
    std::erase(club.kickedMembers, userId);
    club.members.push_back({userId, GuildRole::MEMBER, when});
    club.choosePresident();
    club.lastActivity = when;
    if (isPlayer(userId)) {
        GuildUserData& membership = dataOf(userId);
        membership.activeGuild = clubId;
        // The exchange empties the list before the loop, because closeApplication erases from the
        // same record. Invitations from other clubs stay open; only applications are withdrawn.
        for (auto& other : std::exchange(membership.applications, {}))
            if (other.guildId != clubId) closeApplication(other.guildId, userId);
        std::erase_if(membership.invitations, [&](auto& invitation) { return invitation.guildId == clubId; });
    }
    // A founder gets no line in the chat.
    if (way == Way::Joined) notice<GuildUserJoinedChatItem>(clubId, userId, when);
    if (way == Way::Accepted) notice<GuildUserAcceptedChatItem>(clubId, userId, when);
    tell(clubId);
}

// What a resident earns is worked out while they are a member. When they leave, their points are stored with the club.
void ClubMembers::keepPoints(StoredClub& club, const StoredClub::Member& leaving, Instant when) {
    const ClubSeason* season = clubs.seasons.at(when);
    if (!season) return;
    if (const Resident* resident = findResident(server, leaving.userId)) {
        // The club turns to the present season before points are added, so that they do not mix
        // with those of an older one.
        club.beginSeason(season->number);
        club.scores.resize(season->windows.size());
        // Counts what was earned after `since`, up to and including `when`. Someone who leaves at
        // 18:00 and returns at 18:00 therefore has points of that moment counted once, with the
        // first stay, and += adds the second stay to the first.
        for (int window = 0; window <= season->windowAt(when); ++window)
            for (auto& earned : clubs.seasons.earned(*resident, *season, window))
                if (earned.when > leaving.since && earned.when <= when)
                    club.scores[std::size_t(window)][leaving.userId][earned.category] += earned.points;
    }
    const auto hasTheirs = [&](auto& window) { return window.contains(leaving.userId); };
    // Former members are listed only for points in the present season. Without the season check,
    // old scores of a club that has not begun it yet would count.
    if (club.season == season->number && std::ranges::any_of(club.scores, hasTheirs))
        club.formerMembers.push_back(leaving);
}

// Raises the club's message count, so an id such as "c7-kick-13" is not given twice. The club has
// to be one taken for changing.
static std::shared_ptr<GuildUserKickMessage> kickMessage(StoredClub& club, const std::string& kickedBy, Instant when) {
    auto message = std::make_shared<GuildUserKickMessage>();
    message->id = club.id + "-kick-" + std::to_string(++club.lastMessage);
    message->sendTime = when, message->expiresAt = when + ClubMembers::messagesLast;
    message->guildId = club.id, message->kickingMemberId = kickedBy;
    if (const StoredClub::Member* by = club.member(kickedBy)) message->kickingMemberRole = by->role;
    return message;
}

void ClubMembers::leave(const std::string& clubId, const std::string& userId, Instant when,
                        const std::string& kickedBy) {
    StoredClub& club = clubs.change(clubId);
    const auto place = std::ranges::find(club.members, userId, &StoredClub::Member::userId);
    if (place == club.members.end()) return;
    // Copied because keepPoints needs the member after the erase has taken them out.
    const StoredClub::Member leaving = *place;
    club.members.erase(place);
    keepPoints(club, leaving, when);
    // Drops a welcome or an answer meant for the one who left. Arrivals and chatter are planned
    // without a golfer and stay.
    std::erase_if(club.plans, [&](auto& plan) { return plan.userId == userId; });
    club.choosePresident();
    if (kickedBy.empty()) {
        notice<GuildUserLeftChatItem>(clubId, userId, when);
    } else {
        club.kickedMembers.push_back(userId);
        // The 101st pushes out the one kicked longest ago, who may then be picked as a newcomer
        // again.
        if (club.kickedMembers.size() > mostKicked) club.kickedMembers.erase(club.kickedMembers.begin());
        notice<GuildUserKickedChatItem>(clubId, userId, when);
    }
    if (isPlayer(userId)) {
        GuildUserData& membership = dataOf(userId);
        membership.activeGuild.clear();
        if (!kickedBy.empty()) membership.messages.push_back(kickMessage(club, kickedBy, when));
        leaveChat(server, club.channel(), userId);
        // tell below reaches only those still listed in the club, so the one who left is told
        // here.
        tellOfClub(server.player(userId), clubId);
    }
    tell(clubId);
}

// Leaving comes first and in full, so that points are kept, plans dropped and the president chosen
// as for anyone else. Then the other clubs are searched, since the golfer may also stand in clubs
// they do not belong to, for instance with an application.
void ClubMembers::forget(const std::string& userId) {
    const std::string clubId = clubs.clubOf(userId);
    if (!clubId.empty()) leave(clubId, userId, server.now());
    for (auto& name : clubs.stored()) {
        StoredClub club = server.shared().get<StoredClub>(name);
        if (club.forget(userId)) clubs.change(name) = std::move(club);  // all others need not be stored anew
    }
}

// The golfer must be a member. Nobody else's role is adjusted here, so handing on the presidency
// takes two calls, as in giveRole.
void ClubMembers::changeRole(const std::string& clubId, const std::string& userId, GuildRole role, Instant when) {
    StoredClub& club = clubs.change(clubId);
    const GuildRole before = std::exchange(club.member(userId)->role, role);
    if (before == role) return;
    notice(clubId, userId, when, GuildUserRoleChangedChatItem(before, role));
    tell(clubId);
}

// --- who asks, and who is asked

void ClubMembers::apply(const std::string& clubId, const std::string& userId, Instant when) {
    StoredClub& club = clubs.change(clubId);
    // A second application changes nothing, and the first keeps its expiry. The limit
    // mostApplications is not checked here.
    if (club.hasApplied(userId)) return;
    club.applications.push_back({userId, when + messagesLast});
    club.post<GuildApplicationMessage>(when, messagesLast).applicantId = userId;
    // Both sides get the same expiry, so forgetExpired can find what is over in the club by
    // looking at the player's record.
    if (isPlayer(userId)) dataOf(userId).applications.push_back({clubId, when + messagesLast, when});
    tell(clubId);
}

void ClubMembers::invite(const std::string& clubId, const std::string& userId, const std::string& byUserId,
                         Instant when) {
    StoredClub& club = clubs.change(clubId);
    // Null when the inviter is no member; the invitation then names the role MEMBER.
    const StoredClub::Member* by = club.member(byUserId);
    club.endInvitation(userId);  // an earlier one
    // Unlike a repeated application, a repeated invitation replaces the earlier one, and its 14
    // days start again.
    club.invitations.push_back({userId, when + messagesLast});
    club.post<GuildInvitationMessage>(when, messagesLast).invitedUserId = userId;
    // Nobody learns that they were blocked: for the club, the player just does not answer.
    if (isPlayer(userId) && !server.player(userId).get<FriendData>().isBlocked(byUserId)) {
        GuildUserData& membership = dataOf(userId);
        std::erase_if(membership.invitations, [&](auto& each) { return each.guildId == clubId; });
        GuildUserData::PendingInvitation invitation;
        invitation.guildId = clubId, invitation.sendTime = when, invitation.expiresAt = when + messagesLast;
        invitation.invitingUserId = byUserId, invitation.invitingUserRole = by ? by->role : GuildRole::MEMBER;
        membership.invitations.push_back(invitation);
    }
    notice<GuildUserInvitedChatItem>(clubId, userId, when);
    tell(clubId);
}

// The club's list decides. If the application is not there, the player's own entry stays as it is,
// and forgetExpired removes it once it is over.
bool ClubMembers::closeApplication(const std::string& clubId, const std::string& userId) {
    const StoredClub* known = clubs.find(clubId);
    if (!known || !known->hasApplied(userId)) return false;
    clubs.change(clubId).endApplication(userId);
    if (isPlayer(userId))
        std::erase_if(dataOf(userId).applications, [&](auto& application) { return application.guildId == clubId; });
    tell(clubId);
    return true;
}

bool ClubMembers::closeInvitation(const std::string& clubId, const std::string& userId) {
    // Done before the club is looked up, so the player's entry goes even when the club no longer
    // knows of the invitation.
    if (isPlayer(userId))
        std::erase_if(dataOf(userId).invitations, [&](auto& invitation) { return invitation.guildId == clubId; });
    const StoredClub* known = clubs.find(clubId);
    if (!known || !std::ranges::count(known->invitations, userId, &StoredClub::Request::userId)) return false;
    clubs.change(clubId).endInvitation(userId);
    tell(clubId);
    return true;
}

void ClubMembers::forgetExpired(const std::string& playerId, Instant when) {
    const auto known = server.player(playerId).get<User>().guildUserData;
    if (!known) return;
    // What expires exactly at `when` is already over.
    const auto isOver = [when](auto& each) { return each.expiresAt <= when; };
    const auto isMessageOver = [when](auto& message) { return message->expiresAt <= when; };
    const bool isAllOpen = std::ranges::none_of(known->applications, isOver) &&
                           std::ranges::none_of(known->invitations, isOver) &&
                           std::ranges::none_of(known->messages, isMessageOver);
    // Returns before dataOf, which would copy the record and send it along although nothing had
    // changed.
    if (isAllOpen) return;
    // Runs over a copy, as closeApplication may erase from the very list that `known` points to.
    for (auto& application : std::vector(known->applications))
        if (isOver(application)) closeApplication(application.guildId, playerId);
    for (auto& invitation : std::vector(known->invitations))
        if (isOver(invitation)) closeInvitation(invitation.guildId, playerId);
    // closeApplication skips the player's entry in that case, so leftovers are erased here.
    // closeInvitation removes them itself, and messages stand only in the player's record.
    GuildUserData& membership = dataOf(playerId);  // the clubs may have forgotten these before
    std::erase_if(membership.applications, isOver);
    std::erase_if(membership.messages, isMessageOver);
}

}
