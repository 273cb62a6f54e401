#include "features/clubs/server/ClubMembers.h"

#include "features/clubs/server/ChatPage.h"
#include "features/clubs/service/ClubNotices.h"
#include "features/clubs/service/GuildCommands.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/social/server/SocialPage.h"

namespace Game {

namespace {

constexpr std::size_t mostKicked = 100;  // that a club remembers
constexpr const char* gone = "gone";     // in place of a player whose account has ended

template <class List>
bool removeUser(List& list, const std::string& userId) {
    return std::erase_if(list, [&](auto& each) { return each.userId == userId; }) > 0;
}

// What the board says of a player who was invited.
void eraseInvitation(StoredClub& club, const std::string& userId) {
    std::erase_if(club.messages, [&](auto& message) {
        const auto* invitation = dynamic_cast<const GuildInvitationMessage*>(message.get());
        return invitation && invitation->invitedUserId == userId;
    });
}

}

ServerCall& ClubMembers::callOf(const std::string& playerId) { return server.callOf(server.player(playerId)); }

bool ClubMembers::isPlayer(const std::string& userId) const {
    ServerPlayer* player = server.findPlayer(userId);
    return player && player->has<User>();
}

bool ClubMembers::takesInvitations(const std::string& playerId) const {
    const auto& settings = server.player(playerId).get<User>().clientSettings;
    return !settings || settings->allowGuildInvitations;
}

GuildUserData& ClubMembers::dataOf(const std::string& playerId) {
    ServerCall& call = callOf(playerId);
    auto &known = call.player.change<User>().guildUserData, &told = call.sideband().guildUserData;
    if (!known || known != told)  // the old record stays unchanged for those who still hold it
        told = known = known ? std::make_shared<GuildUserData>(*known) : std::make_shared<GuildUserData>();
    return *known;
}

std::string ClubMembers::nameOf(const std::string& userId) {
    if (const Resident* resident = findResident(server, userId)) return resident->name;
    return isPlayer(userId) ? server.player(userId).get<User>().username : "";
}

void ClubMembers::notice(const std::string& clubId, const std::string& userId, std::shared_ptr<InGameChatItem> what,
                         Instant when) {
    ChatMessage message(std::move(what));
    message.sender = {userId, nameOf(userId), ""};
    message.timestamp = when;
    sayInChat(server, clubs.find(clubId)->channel(), std::move(message));
}

// --- who may come in

bool ClubMembers::meetsDivision(const StoredClub& club, const std::string& userId, Instant when) {
    if (club.minimumDivisionId <= 1) return true;
    if (const Resident* resident = findResident(server, userId))
        return resident->standing(when).division >= club.minimumDivisionId;
    const auto league = server.player(userId).get<User>().leagueUserData;
    return league && league->maxDivisionIdReached >= club.minimumDivisionId;
}

const char* ClubMembers::refusalOf(const StoredClub& club, const std::string& userId, Instant when) {
    if (!clubs.clubOf(userId).empty()) return "USER_ALREADY_IN_GUILD";
    if (int(club.members.size()) >= clubs.mostMembers()) return "GUILD_FULL";
    if (!meetsDivision(club, userId, when)) return "USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT";
    return nullptr;
}

// --- in and out

void ClubMembers::enter(const std::string& clubId, const std::string& userId, Way way, Instant when) {
    StoredClub& club = clubs.change(clubId);
    removeUser(club.applications, userId), removeUser(club.invitations, userId);
    removeUser(club.formerMembers, userId), eraseInvitation(club, userId);
    std::erase(club.kickedMembers, userId);
    club.members.push_back({userId, way == Way::Founded ? GuildRole::PRESIDENT : GuildRole::MEMBER, when});
    club.lastActivity = when;
    if (isPlayer(userId)) {
        GuildUserData& membership = dataOf(userId);
        membership.activeGuild = clubId;
        for (auto& other : std::exchange(membership.applications, {}))
            if (other.guildId != clubId) closeApplication(other.guildId, userId);
        std::erase_if(membership.invitations, [&](auto& invitation) { return invitation.guildId == clubId; });
    }
    closeApplication(clubId, userId);  // with its message on the board
    if (way != Way::Founded) {
        std::shared_ptr<InGameChatItem> what;
        if (way == Way::Joined)
            what = std::make_shared<GuildUserJoinedChatItem>();
        else
            what = std::make_shared<GuildUserAcceptedChatItem>();
        notice(clubId, userId, std::move(what), when);
    }
    tell(clubId);
}

// What a resident earns is worked out while they are a member. When they leave, their points are stored with the club.
void ClubMembers::keepPoints(StoredClub& club, const StoredClub::Member& leaving, Instant when) {
    const ClubSeason* season = clubs.seasons.at(when);
    if (!season) return;
    if (const Resident* resident = findResident(server, leaving.userId)) {
        if (club.season != season->number) club.season = season->number, club.scores.clear(), club.firsts.clear();
        club.scores.resize(season->windows.size());
        for (int window = 0; window <= season->windowAt(when); ++window)
            for (auto& earned : clubs.seasons.earned(*resident, *season, window))
                if (earned.when > leaving.since && earned.when <= when)
                    club.scores[std::size_t(window)][leaving.userId][earned.category] += earned.points;
    }
    if (club.season != season->number) return;
    const bool hasPoints =
        std::ranges::any_of(club.scores, [&](auto& window) { return window.contains(leaving.userId); });
    removeUser(club.formerMembers, leaving.userId);
    if (hasPoints) club.formerMembers.push_back(leaving);
}

void ClubMembers::leave(const std::string& clubId, const std::string& userId, Instant when,
                        const std::string& kickedBy) {
    StoredClub& club = clubs.change(clubId);
    const StoredClub::Member* found = club.member(userId);
    if (!found) return;
    const StoredClub::Member leaving = *found;
    keepPoints(club, leaving, when);
    removeUser(club.members, userId);
    std::erase_if(club.plans, [&](auto& plan) { return plan.userId == userId; });
    if (leaving.role == GuildRole::PRESIDENT && !club.members.empty()) {
        // The next president is the member with the highest role; among equals, the one who has been there longest.
        auto next = std::ranges::min_element(club.members, {}, [](const StoredClub::Member& member) {
            return std::pair(-int(member.role), member.since);
        });
        next->role = GuildRole::PRESIDENT;
    }
    if (!kickedBy.empty()) {
        club.kickedMembers.push_back(userId);
        if (club.kickedMembers.size() > mostKicked) club.kickedMembers.erase(club.kickedMembers.begin());
    }
    if (kickedBy.empty())
        notice(clubId, userId, std::make_shared<GuildUserLeftChatItem>(), when);
    else
        notice(clubId, userId, std::make_shared<GuildUserKickedChatItem>(), when);

    if (isPlayer(userId)) {
        GuildUserData& membership = dataOf(userId);
        membership.activeGuild.clear();
        if (!kickedBy.empty()) {
            auto message = std::make_shared<GuildUserKickMessage>();
            message->id = clubId + "-kick-" + std::to_string(++club.lastMessage);
            message->sendTime = when, message->expiresAt = when + messagesLast;
            message->guildId = clubId, message->kickingMemberId = kickedBy;
            if (const StoredClub::Member* by = club.member(kickedBy)) message->kickingMemberRole = by->role;
            membership.messages.push_back(std::move(message));
        }
        leaveChat(server, club.channel(), userId);
        GuildUpdatedMessage updated;
        updated.guildId = clubId;
        server.player(userId).push<GuildTopic>(std::move(updated));
    }
    tell(clubId);
}

void ClubMembers::changeRole(const std::string& clubId, const std::string& userId, GuildRole role, Instant when) {
    StoredClub& club = clubs.change(clubId);
    const GuildRole before = std::exchange(club.member(userId)->role, role);
    if (before == role) return;
    notice(clubId, userId, std::make_shared<GuildUserRoleChangedChatItem>(before, role), when);
    tell(clubId);
}

// --- who asks, and who is asked

template <class Kind>
static std::shared_ptr<Kind> boardMessage(const std::string& clubId, StoredClub& club, Instant when) {
    auto message = std::make_shared<Kind>();
    message->id = clubId + "-" + std::to_string(++club.lastMessage);
    message->sendTime = when, message->expiresAt = when + ClubMembers::requestsLast;
    club.messages.push_back(message);
    return message;
}

void ClubMembers::apply(const std::string& clubId, const std::string& userId, Instant when) {
    StoredClub& club = clubs.change(clubId);
    if (std::ranges::count(club.applications, userId, &StoredClub::Request::userId)) return;
    club.applications.push_back({.userId = userId, .expiresAt = when + requestsLast});
    boardMessage<GuildApplicationMessage>(clubId, club, when)->applicantId = userId;
    if (isPlayer(userId)) dataOf(userId).applications.push_back({clubId, when + requestsLast, when});
    tell(clubId);
}

void ClubMembers::invite(const std::string& clubId, const std::string& userId, const std::string& byUserId,
                         Instant when) {
    StoredClub& club = clubs.change(clubId);
    const GuildRole role = club.member(byUserId) ? club.member(byUserId)->role : GuildRole::MEMBER;
    removeUser(club.invitations, userId), eraseInvitation(club, userId);
    club.invitations.push_back({userId, byUserId, when + requestsLast});
    boardMessage<GuildInvitationMessage>(clubId, club, when)->invitedUserId = userId;
    if (isPlayer(userId)) {
        GuildUserData& membership = dataOf(userId);
        std::erase_if(membership.invitations, [&](auto& each) { return each.guildId == clubId; });
        GuildUserData::PendingInvitation invitation;
        invitation.guildId = clubId, invitation.sendTime = when, invitation.expiresAt = when + requestsLast;
        invitation.invitingUserId = byUserId, invitation.invitingUserRole = role;
        membership.invitations.push_back(invitation);
    }
    notice(clubId, userId, std::make_shared<GuildUserInvitedChatItem>(), when);
    tell(clubId);
}

bool ClubMembers::closeApplication(const std::string& clubId, const std::string& userId) {
    const StoredClub* known = clubs.find(clubId);
    auto isTheirs = [&](const std::shared_ptr<GuildMessageBase>& message) {
        const auto* application = dynamic_cast<const GuildApplicationMessage*>(message.get());
        return application && application->applicantId == userId;
    };
    if (!known || (!std::ranges::count(known->applications, userId, &StoredClub::Request::userId) &&
                   std::ranges::none_of(known->messages, isTheirs)))
        return false;
    StoredClub& club = clubs.change(clubId);
    const bool wasOpen = removeUser(club.applications, userId);
    std::erase_if(club.messages, isTheirs);
    if (isPlayer(userId)) {
        GuildUserData& membership = dataOf(userId);
        std::erase_if(membership.applications, [&](auto& application) { return application.guildId == clubId; });
    }
    tell(clubId);
    return wasOpen;
}

bool ClubMembers::closeInvitation(const std::string& clubId, const std::string& userId) {
    if (isPlayer(userId)) {
        GuildUserData& membership = dataOf(userId);
        std::erase_if(membership.invitations, [&](auto& invitation) { return invitation.guildId == clubId; });
    }
    const StoredClub* known = clubs.find(clubId);
    if (!known || !std::ranges::count(known->invitations, userId, &StoredClub::Request::userId)) return false;
    StoredClub& club = clubs.change(clubId);
    removeUser(club.invitations, userId), eraseInvitation(club, userId);
    tell(clubId);
    return true;
}

void ClubMembers::forgetExpired(const std::string& playerId, Instant when) {
    const auto known = server.player(playerId).get<User>().guildUserData;
    auto isOver = [when](auto& each) { return each.expiresAt <= when; };
    auto isMessageOver = [when](auto& message) { return message->expiresAt <= when; };
    if (!known ||
        (std::ranges::none_of(known->applications, isOver) && std::ranges::none_of(known->invitations, isOver) &&
         std::ranges::none_of(known->messages, isMessageOver)))
        return;
    for (auto& application : std::vector(known->applications))
        if (isOver(application)) closeApplication(application.guildId, playerId);
    for (auto& invitation : std::vector(known->invitations))
        if (isOver(invitation)) closeInvitation(invitation.guildId, playerId);
    GuildUserData& membership = dataOf(playerId);  // the clubs may have forgotten these before
    std::erase_if(membership.applications, isOver);
    std::erase_if(membership.messages, isMessageOver);
}

// The points of one day, or another part of a season, by member.
static void renameToGone(Map<std::string, StoredClub::Points>& scores, const std::string& userId) {
    const auto* scored = scores.get(userId);
    if (!scored) return;
    const StoredClub::Points points = *scored;
    scores.erase(userId);
    for (auto& [category, sum] : points) scores[gone][category] += sum;
}

void ClubMembers::forget(const std::string& userId) {
    const std::string clubId = clubs.clubOf(userId);
    if (!clubId.empty()) leave(clubId, userId, server.now());
    for (auto& name : clubs.stored()) {
        const auto text = writeJson(server.shared().get<StoredClub>(name));
        if (text.find("\"" + userId + "\"") == text.npos) continue;
        StoredClub& club = clubs.change(name);
        for (auto& window : club.scores) renameToGone(window, userId);
        for (auto& [id, season] : club.completedSeasons) {
            for (auto& [stage, windows] : season.seasonScores)
                for (auto& window : windows) renameToGone(window.userScores, userId);
            season.titles.eraseIf([&](auto& title) { return title.second.userId == userId; });
        }
        club.firsts.eraseIf([&](auto& title) { return title.second.userId == userId; });
        auto isTheirs = [&](auto& each) { return each.userId == userId; };
        std::erase_if(club.formerMembers, isTheirs), std::erase_if(club.applications, isTheirs);
        std::erase_if(club.invitations, isTheirs), std::erase_if(club.plans, isTheirs);
        std::erase(club.kickedMembers, userId), eraseInvitation(club, userId);
        std::erase_if(club.messages, [&](auto& message) {
            auto* written = dynamic_cast<const GuildMessage*>(message.get());
            auto* asked = dynamic_cast<const GuildApplicationMessage*>(message.get());
            return (written && written->senderId == userId) || (asked && asked->applicantId == userId);
        });
    }
}

void ClubMembers::tell(const std::string& clubId) {
    const StoredClub* club = clubs.find(clubId);
    std::set<std::string> all;
    for (auto& member : club->members) all.insert(member.userId);
    for (auto* waiting : {&club->applications, &club->invitations})
        for (auto& request : *waiting) all.insert(request.userId);
    for (auto& id : all)
        if (ServerPlayer* player = server.findPlayer(id); player && player->isConnected()) {
            GuildUpdatedMessage updated;
            updated.guildId = clubId;
            player->push<GuildTopic>(std::move(updated));
        }
}

}
