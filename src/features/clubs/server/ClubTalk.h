#pragma once
#include "features/clubs/server/ClubMembers.h"

namespace Game {

// What residents say in the chats of their clubs (content/clubs/talk.json): a little, and all of it true.
class ClubTalk {
public:
    ClubTalk(GameServer& server, Clubs& clubs, ClubMembers& members);

    void welcome(const std::string& clubId, const std::string& userId, Instant when);
    // The occasion that a player's text gives for an answer; none when it is better to stay silent.
    std::optional<std::string> heard(const std::string& text) const;
    void answer(const std::string& clubId, const std::string& occasion, const std::string& playerId, Instant when);
    void chatter(const std::string& clubId, Instant when);  // whatever is worth telling at that time

private:
    using Values = std::vector<std::pair<std::string, std::string>>;
    struct Lines {
        Map<std::string, Map<std::string, std::vector<std::string>>> lines, hears;
        Map<GuildSeasonDivision, Map<std::string, std::string>> divisions;
        Map<GuildSeasonTitle, Map<std::string, std::string>> titles;
        static void describe(Fields<Lines>& f);
    };
    // Said by a resident who has not said the same in the last days, if possible by one who is up. False without one.
    bool sayFor(const std::string& occasion, const std::string& clubId, const std::string& language,
                const std::string& notBy, const Values& values, Instant when);
    std::optional<Values> valuesOf(const std::string& occasion, const StoredClub& club, const std::string& language,
                                   Instant when);
    std::string languageOf(const std::string& playerId, const StoredClub& club);
    // The club's own, or that of its first player if none of its players speaks it.
    std::string languageIn(const StoredClub& club);

    GameServer& server;
    Clubs& clubs;
    ClubMembers& members;
    Lines all;
};

}
