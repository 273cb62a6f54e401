#include "features/clubs/server/ClubOffice.h"

#include "core/text/PlayerText.h"

namespace Game {

static constexpr int longestMessage = 500;  // units
static constexpr std::size_t mostMessages = 40;

static const StoredClub::Member& memberOf(const StoredClub& club, const std::string& userId) {
    const StoredClub::Member* member = club.member(userId);
    if (!member) throw ClubRefusal("USER_NOT_IN_GUILD");
    return *member;
}

void ClubOffice::sendAway(ServerCall& call, const std::string& userId) {
    const StoredClub& club = clubOfPlayer(clubs, call);
    if (!rightsIn(club, call).mayKick({.role = memberOf(club, userId).role})) throw ClubRefusal("PERMISSION_DENIED");
    members.leave(club.id, userId, server.now(), call.player.id);
}

void ClubOffice::giveRole(ServerCall& call, const std::string& userId, GuildRole role) {
    const StoredClub& club = clubOfPlayer(clubs, call);
    if (!rightsIn(club, call).mayGive(role, {.role = memberOf(club, userId).role}))
        throw ClubRefusal("PERMISSION_DENIED");
    members.changeRole(club.id, userId, role, server.now());
    if (role == GuildRole::PRESIDENT) members.changeRole(club.id, call.player.id, GuildRole::CAPTAIN, server.now());
}

void ClubOffice::changeSettings(ServerCall& call, const std::string& clubId, const GuildSettings& wanted) {
    if (!rightsIn(knownClub(clubs, clubId), call).canEditClubSettings()) throw ClubRefusal("PERMISSION_DENIED");
    settings.check(wanted, clubId);
    settings.apply(clubs.change(clubId), wanted);
    if (settings.takeLogo(clubId, wanted)) life.logoSent(clubId);
    members.tell(clubId);
}

void ClubOffice::write(ServerCall& call, const std::string& text) {
    const StoredClub& known = clubOfPlayer(clubs, call);
    if (!rightsIn(known, call).canSendClubMessages()) throw ClubRefusal("PERMISSION_DENIED");
    const std::string body = withoutBlanksAround(oneLine(text, longestMessage));
    if (body.empty()) throw ClubRefusal("INVALID_MESSAGE");
    StoredClub& club = clubs.change(known.id);
    auto& message = club.post<GuildMessage>(server.now(), ClubMembers::messagesLast);
    message.senderId = call.player.id, message.messageBody = body;
    if (club.messages.size() > mostMessages) club.messages.erase(club.messages.begin());
    members.tell(club.id);
}

// A message of the player's own goes. One on the club's board stays for the others.
void ClubOffice::dismiss(ServerCall& call, const std::string& messageId) {
    GuildUserData& membership = members.dataOf(call.player.id);
    if (std::erase_if(membership.messages, [&](auto& message) { return message->id == messageId; })) return;
    const StoredClub* club = clubs.find(membership.activeGuild);
    const auto isOnBoard = [&](const std::string& id) {
        return club && std::ranges::any_of(club->messages, [&](auto& message) { return message->id == id; });
    };
    std::erase_if(membership.dismissedMessages, [&](auto& id) { return !isOnBoard(id); });
    if (isOnBoard(messageId)) membership.dismissedMessages.insert(messageId);
}

}
