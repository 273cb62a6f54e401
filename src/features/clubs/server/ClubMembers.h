#pragma once
#include "features/clubs/ChatMessage.h"
#include "features/clubs/server/Clubs.h"

namespace Game {

// Who belongs to which club, in the clubs' records and in the players' own: both change here, together, and everybody
// concerned hears of it. Residents and players are treated alike.
class ClubMembers {
public:
    static constexpr std::size_t mostInvitations = 20, mostApplications = 10;  // of a club, of a player; still open
    static constexpr Duration requestsLast = std::chrono::days(14), messagesLast = std::chrono::days(14);
    void forgetExpired(const std::string& playerId, Instant when);  // of what he has asked for, or was sent

    ClubMembers(GameServer& server, Clubs& clubs) : server(server), clubs(clubs) {}

    // Why he cannot come in, by any way, as clients know it; none when he can.
    const char* refusalOf(const StoredClub& club, const std::string& userId, Instant when);
    bool meetsDivision(const StoredClub& club, const std::string& userId, Instant when);
    bool isPlayer(const std::string& userId) const;  // one who has not deleted his account
    std::string nameOf(const std::string& userId);

    enum class Way { Founded, Joined, Accepted };
    void enter(const std::string& clubId, const std::string& userId, Way way, Instant when);
    // On his own, or sent away by another member.
    void leave(const std::string& clubId, const std::string& userId, Instant when, const std::string& kickedBy = {});
    void forget(const std::string& userId);  // the account ends: its points stay with the clubs, the name does not
    void changeRole(const std::string& clubId, const std::string& userId, GuildRole role, Instant when);

    void apply(const std::string& clubId, const std::string& userId, Instant when);
    void invite(const std::string& clubId, const std::string& userId, const std::string& byUserId, Instant when);
    // Nobody waits for an answer any more. False when there was nothing to answer.
    bool closeApplication(const std::string& clubId, const std::string& userId);
    bool closeInvitation(const std::string& clubId, const std::string& userId);

    // All members, and who waits for an answer, fetch the club anew.
    void tell(const std::string& clubId);
    // The player's own part of his document, to be changed; he hears of it with this call.
    GuildUserData& dataOf(const std::string& playerId);
    void notice(const std::string& clubId, const std::string& userId, std::shared_ptr<InGameChatItem> what,
                Instant when);

private:
    void keepPoints(StoredClub& club, const StoredClub::Member& leaving, Instant when);
    ServerCall& callOf(const std::string& playerId);

    GameServer& server;
    Clubs& clubs;
};

}
