#pragma once
#include "features/clubs/ChatMessage.h"
#include "features/clubs/server/Clubs.h"

namespace Game {

// Why something that a player wants is refused, as a code that clients know. Thrown before anything has changed.
struct ClubRefusal {
    const char* code;
};

// These throw ClubRefusal.
const StoredClub& knownClub(Clubs& clubs, const std::string& clubId);
const StoredClub& clubOfPlayer(Clubs& clubs, const ServerCall& call);
// What the player may do in this club.
GuildInfo::GuildMember rightsIn(const StoredClub& club, const ServerCall& call);

void tellOfClub(ServerPlayer& player, const std::string& clubId);  // makes the player's game fetch it again

// Knows who belongs to which club. It changes the clubs' records and the players' own ones together, and everybody
// concerned hears of it. Residents and players are treated alike.
class ClubMembers {
public:
    static constexpr std::size_t mostInvitations = 20, mostApplications = 10;  // still open: of a club, of a player
    static constexpr Duration messagesLast = std::chrono::days(14);            // and requests

    ClubMembers(GameServer& server, Clubs& clubs) : server(server), clubs(clubs) {}

    // Why the golfer cannot come in by any way, as a code that clients know; none when they can.
    const char* refusalOf(const StoredClub& club, const std::string& userId, Instant when);
    bool meetsDivision(const StoredClub& club, const std::string& userId, Instant when);
    bool isPlayer(const std::string& userId) const;  // one whose account still exists
    bool takesInvitations(const std::string& playerId) const;
    std::string nameOf(const std::string& userId);

    enum class Way { Founded, Joined, Accepted };
    void enter(const std::string& clubId, const std::string& userId, Way way, Instant when);
    // Takes out a member who leaves, or whom another member (`kickedBy`) sends away.
    void leave(const std::string& clubId, const std::string& userId, Instant when, const std::string& kickedBy = {});
    void forget(const std::string& userId);  // for an ended account: its points stay with the clubs, the name does not
    void changeRole(const std::string& clubId, const std::string& userId, GuildRole role, Instant when);

    void apply(const std::string& clubId, const std::string& userId, Instant when);
    void invite(const std::string& clubId, const std::string& userId, const std::string& byUserId, Instant when);
    // These end a request: nobody waits for an answer to it any more. False when there was nothing to answer.
    bool closeApplication(const std::string& clubId, const std::string& userId);
    bool closeInvitation(const std::string& clubId, const std::string& userId);
    void forgetExpired(const std::string& playerId, Instant when);  // applications, invitations and messages

    // Makes all members, and everybody who waits for an answer, fetch the club again.
    void tell(const std::string& clubId);
    // The clubs' part of a player's document, to be changed. The player hears of the change with this call.
    GuildUserData& dataOf(const std::string& playerId);
    // Says in the club's chat what has become of this golfer.
    template <class Notice>
    void notice(const std::string& clubId, const std::string& userId, Instant when, Notice what = {}) {
        say(clubId, userId, ChatMessage(std::make_shared<Notice>(std::move(what))), when);
    }
    void say(const std::string& clubId, const std::string& userId, ChatMessage message, Instant when);

private:
    void keepPoints(StoredClub& club, const StoredClub::Member& leaving, Instant when);

    GameServer& server;
    Clubs& clubs;
};

}
