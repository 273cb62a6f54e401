/*
 * Carries out what members order for their club, from settings and roles to kicks and messages,
 * and keeps the pictures they upload as logos. An order first finds the club and the caller's
 * rights and throws ClubRefusal if something is missing; only then is anything changed, and the
 * members are told. For settings the order is check, apply, takeLogo. An uploaded logo waits in
 * pendingLogo until ClubLife, told by logoSent, has approveLogo put it in place.
 */
#include "features/clubs/server/ClubOffice.h"

#include "core/tasks/ZipUtils.h"
#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"
#include "features/social/server/SocialPage.h"
#include "server/GameDataPage.h"
#include "server/SentPictures.h"

namespace Game {

namespace {

constexpr std::string_view uploadedLogos = "/images/clubs/";
constexpr int longestDescription = 200, longestLocation = 20;  // units

struct UploadedLogo {
    std::string base64;
    static void describe(Fields<UploadedLogo>& f) { f("png", &UploadedLogo::base64); }
};

// Stock logos lie under other paths and an empty path does not match either, so this can be called
// with whatever the club holds.
void removeLogo(GameServer& server, const std::string& path) {
    if (path.starts_with(uploadedLogos)) server.shared().remove<UploadedLogo>(nameOfPicture(path));
}

}

ClubSettings::ClubSettings(GameServer& server, Clubs& clubs) : server(server), clubs(clubs) {
    // Serves waiting pictures as well as approved ones, as both are stored under the same prefix.
    server.serve(std::string(uploadedLogos), [&server](const HttpRequest& request) {
        return answerWithPicture(server.shared().get<UploadedLogo>(nameOfPicture(request.url)).base64);
    });
}

void ClubSettings::checkName(const std::string& name, const std::string& ownClub) {
    if (const char* why = refusalOfName(name)) throw ClubRefusal(why);
    // The club itself is left out, so it can keep its name when other settings change. Blanks are
    // cut off because apply stores the name without them: " Eagles " clashes with "Eagles".
    for (const StoredClub* club : clubs.all())
        if (club->id != ownClub && isSameWord(club->name, withoutBlanksAround(name)))
            throw ClubRefusal("GUILD_NAME_TAKEN");
}

void ClubSettings::check(const GuildSettings& wanted, const std::string& ownClub) {
    checkName(wanted.name, ownClub);
    // An uploaded picture goes before a stock logo, whose id is then not even looked at.
    const bool hasOwnLogo = !wanted.logoBytes.empty(), hasStockLogo = !hasOwnLogo && !wanted.stockLogoId.empty();
    if (hasOwnLogo && !canBeShown(wanted.logoBytes)) throw ClubRefusal("INVALID_IMAGE");
    if (hasStockLogo && !gameDataOf(server).stockClubLogos.get(wanted.stockLogoId)) throw ClubRefusal("INVALID_IMAGE");
}

void ClubSettings::apply(StoredClub& club, const GuildSettings& wanted) {
    const auto& data = gameDataOf(server);
    club.name = withoutBlanksAround(wanted.name);
    club.description = oneLine(wanted.description, longestDescription);
    club.location = oneLine(wanted.location, longestLocation);
    club.joinMode = wanted.joinMode;
    // Brought into range rather than refused: with 10 divisions, 0 becomes 1 and 99 becomes 10.
    // The inner max keeps the upper bound from falling below 1 when there are no divisions, which
    // std::clamp does not allow.
    club.minimumDivisionId = std::clamp(wanted.minimumJoinDivisionId, 1, std::max(1, int(data.leagueDivisions.size())));
    const auto& logos = data.stockClubLogos;
    // Whoever changes something else sends the logo along that still stands there. That is no choice against their own
    // picture, which waits.
    const auto* stock = logos.get(wanted.stockLogoId);
    if (stock && wanted.logoBytes.empty() && pathOf(*stock) != club.logo) {
        // A newly chosen stock logo also discards the picture that waits. Its planned approval
        // then finds pendingLogo empty and does nothing.
        removeLogo(server, club.logo), removeLogo(server, std::exchange(club.pendingLogo, {}));
        club.logo = pathOf(*stock);
    }
    // A club without a logo gets the first stock one, even while its own picture is still waiting.
    if (club.logo.empty() && !logos.empty()) club.logo = pathOf(logos.begin()->second);
}

// True means that a picture now waits, and the caller has to plan its approval.
bool ClubSettings::takeLogo(const std::string& clubId, const GuildSettings& wanted) {
    if (wanted.logoBytes.empty()) return false;
    StoredClub& club = clubs.change(clubId);
    // A picture that still waits is replaced. Its record must go now, as the path to it is
    // overwritten below.
    removeLogo(server, club.pendingLogo);
    // The random part gives each upload a path of its own, such as /images/clubs/c7-4211.png, so
    // an old picture is not shown under a new one's path.
    const std::string name = club.id + "-" + std::to_string(server.random.next());
    server.shared().change<UploadedLogo>(name).base64 = ZipUtils::encodeBytesToString(wanted.logoBytes);
    club.pendingLogo = std::string(uploadedLogos) + name + ".png";
    return true;
}

void approveLogo(GameServer& server, StoredClub& club) {
    if (club.pendingLogo.empty()) return;
    // The old picture is removed while its path is still known.
    removeLogo(server, club.logo);
    club.logo = std::exchange(club.pendingLogo, {});
}

static constexpr int longestMessage = 500;  // units
static constexpr std::size_t mostMessages = 40;

static const StoredClub::Member& memberOf(const StoredClub& club, const std::string& userId) {
    const StoredClub::Member* member = club.member(userId);
    if (!member) throw ClubRefusal("USER_NOT_IN_GUILD");
    return *member;
}

// What the caller may do depends on the role of the one to go, so that member is looked up first.
// Passing the caller's id is what makes leave treat this as a kick.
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
    // The giver steps down to captain, so that the presidency is handed over and not doubled.
    if (role == GuildRole::PRESIDENT) members.changeRole(club.id, call.player.id, GuildRole::CAPTAIN, server.now());
}

void ClubOffice::changeSettings(ServerCall& call, const std::string& clubId, const GuildSettings& wanted) {
    if (!rightsIn(knownClub(clubs, clubId), call).canEditClubSettings()) throw ClubRefusal("PERMISSION_DENIED");
    // Throws before apply has touched the club, so refused settings leave nothing half changed.
    settings.check(wanted, clubId);
    settings.apply(clubs.change(clubId), wanted);
    if (settings.takeLogo(clubId, wanted)) life.logoSent(clubId);
    members.tell(clubId);
}

void ClubOffice::write(ServerCall& call, const std::string& text) {
    const StoredClub& known = clubOfPlayer(clubs, call);
    if (!rightsIn(known, call).canSendClubMessages()) throw ClubRefusal("PERMISSION_DENIED");
    // Blanks are cut off after the text was shortened, so none is left at the new end, and a text
    // of blanks alone is refused below.
    const std::string body = withoutBlanksAround(oneLine(text, longestMessage));
    if (body.empty()) throw ClubRefusal("INVALID_MESSAGE");
    StoredClub& club = clubs.change(known.id);
    auto& message = club.post<GuildMessage>(server.now(), ClubMembers::messagesLast);
    message.senderId = call.player.id, message.messageBody = body;
    // The 41st message pushes out the oldest.
    if (club.messages.size() > mostMessages) club.messages.erase(club.messages.begin());
    members.tell(club.id);
}

// A message of the player's own goes. One on the club's board stays for the others.
void ClubOffice::dismiss(ServerCall& call, const std::string& messageId) {
    GuildUserData& membership = members.dataOf(call.player.id);
    // Covers messages kept with the player, such as that of a kick, which can be dismissed without
    // a club.
    if (std::erase_if(membership.messages, [&](auto& message) { return message->id == messageId; })) return;
    const StoredClub* club = clubs.find(membership.activeGuild);
    const auto isOnBoard = [&](const std::string& id) {
        return club && std::ranges::any_of(club->messages, [&](auto& message) { return message->id == id; });
    };
    // Ids whose message has left the board are dropped, so the set does not grow without end.
    // Without a club it becomes empty, and an unknown id is not stored.
    std::erase_if(membership.dismissedMessages, [&](auto& id) { return !isOnBoard(id); });
    if (isOnBoard(messageId)) membership.dismissedMessages.insert(messageId);
}

}
