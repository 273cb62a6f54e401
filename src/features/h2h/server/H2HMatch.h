#pragma once
#include "features/matches/server/MatchPlayer.h"
#include "server/GameServer.h"

// A match of two as the server keeps it. Whatever is due is kept as an instant, because the server ends with the last
// player's window, and goes on with the next.
namespace Game {

// A player or a resident who enters a match, and how they pay.
struct H2HEntrant {
    std::string userId;
    std::string requestId;  // the one to answer; none for a resident
    CurrencyType currency = CurrencyType::Virtual;
    bool usesMasteryPin = false;
    static void describe(auto& f) {
        f("user", &H2HEntrant::userId), f("request", &H2HEntrant::requestId), f("currency", &H2HEntrant::currency);
        f("usesMasteryPin", &H2HEntrant::usesMasteryPin);
    }
};

struct H2HSide : MatchPlayer {  // one of the two
    CurrencyPrice fee;          // as it was paid

    // After the match.
    bool hasReadTheEnd = false, hasLeft = false;
    std::optional<H2HEntrant> rematch;  // set when the player wants one

    bool hasPlayed() const { return gear.has_value(); }
    // For saved states without gear.
    void setHasPlayed(bool has) {
        if (has && !gear) gear.emplace();
    }
    static void describe(Fields<H2HSide>& f);
};

struct H2HMatch {
    static constexpr std::string_view idBegins = "h2h-";
    static constexpr int tieBreakers = 4;                        // at most; then the match is a draw
    static constexpr Duration clock = std::chrono::seconds(40);  // for each shot

    std::array<H2HSide, 2> sides;
    int tour = 0;
    bool isFirstMatch = false;  // of a new player
    bool isBetweenFriends = false;
    bool isInterrupted = false;             // the server was ended, and one of the two is not back yet
    std::vector<int> scores;                // on the match's own hole, as the results show them
    std::optional<Instant> holeEndsAt;      // it is decided, and the last ball still moves
    std::optional<Instant> shotsAwaitedAt;  // the resident's; the player's client could have sent them since then
    std::optional<Instant> residentShootsAt;
    std::optional<Instant> endedAt;
    std::optional<Instant> residentAnswersAt;  // a request for a rematch
    // As a tester wants it: the resident goes on with the last shot of the list, or takes all the time that there is.
    bool residentHolesOut = false, residentPlaysSlowly = false;

    int holeIndex() const { return sides[0].awaited.holeIndex; }
    bool isTieBreaker() const { return holeIndex() > 0; }
    H2HSide* sideOf(const std::string& userId);
    H2HSide& other(const MatchPlayer& side) { return &side == &sides[0] ? sides[1] : sides[0]; }
    static void describe(auto& f) {
        f("sides", &H2HMatch::sides), f("tour", &H2HMatch::tour), f("isFirstMatch", &H2HMatch::isFirstMatch);
        f("isBetweenFriends", &H2HMatch::isBetweenFriends), f("isInterrupted", &H2HMatch::isInterrupted);
        f("scores", &H2HMatch::scores), f("holeEndsAt", &H2HMatch::holeEndsAt);
        f("shotsAwaitedAt", &H2HMatch::shotsAwaitedAt), f("residentShootsAt", &H2HMatch::residentShootsAt);
        f("endedAt", &H2HMatch::endedAt), f("residentAnswersAt", &H2HMatch::residentAnswersAt);
        f("residentHolesOut", &H2HMatch::residentHolesOut), f("residentPlaysSlowly", &H2HMatch::residentPlaysSlowly);
    }
};

// Also at the results of a match, until both have left them.
bool isInMatch(GameServer& server, const std::string& matchId, const std::string& userId);
std::vector<std::string> matchesOf(GameServer& server, const std::string& userId);
// Removes the match from the player's document, which names it by this token.
void closeMatch(ServerCall& call, const std::string& token);

struct H2HResult {
    const H2HSide* winner = nullptr;  // none for a tie
    bool isPlayedToTheEnd = false;    // nobody gave up or went away
};
// Pays both, the winner first; not a player who has read the end already. `last` is the hole that was played last.
void payMatch(GameServer& server, H2HMatch& match, const Occasion& last, const H2HResult& result);

}
