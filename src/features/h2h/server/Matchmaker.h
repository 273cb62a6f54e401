#pragma once
#include "features/h2h/server/H2HMatch.h"

namespace Game {

struct H2HSearch {  // somebody who looks for an opponent
    H2HEntrant entrant;
    int tour = 0;
    Instant since{};
    static void describe(auto& f) {
        f("entrant", &H2HSearch::entrant), f("tour", &H2HSearch::tour), f("since", &H2HSearch::since);
    }
};
struct H2HSearches {
    std::vector<H2HSearch> all;
    Instant lastSeen{};  // when the server was last running, and matches went on
    static void describe(auto& f) { f("all", &H2HSearches::all), f("lastSeen", &H2HSearches::lastSeen); }
};

enum class Opponents { Found, Friends, StarsGuest };  // friends play for less, and a star's guest for nothing

// The fee in coins or in tickets; none for what the tour cannot be paid with.
std::optional<CurrencyPrice> feeOf(const H2HConfigItem& tour, CurrencyType currency, Opponents opponents);

// Brings two together for a match: players who look for an opponent on the same tour, and those who have found each
// other already. Nobody pays for a match that does not begin.
class Matchmaker {
public:
    explicit Matchmaker(GameServer& server) : server(server) {}

    static bool canPay(ServerCall& call, const CurrencyPrice& fee);
    // If no other player looks for an opponent there, a resident comes after some seconds.
    void search(const H2HConfigItem& tour, const H2HEntrant& entrant);
    void callOff(const std::string& userId);  // refuses the request that still waits
    void stop(const std::string& userId);     // without an answer
    void goOn();                              // does what is due, for each player in a call of its own

    // Makes the match and answers both. False if one of them cannot pay, and has been told so.
    bool begin(const H2HConfigItem& tour, std::array<H2HEntrant, 2> entrants, Opponents opponents);
    void refuse(const H2HEntrant& entrant, const char* why) { answer(entrant, nullptr, why); }

private:
    void answer(const H2HEntrant& entrant, std::shared_ptr<MatchInfo> info, const char* refusal = nullptr);
    void bringResident(const std::string& userId);
    bool isAnotherFree(const std::string& userId);
    MatchInfo make(const H2HConfigItem& tour, const std::array<H2HEntrant, 2>& entrants, Opponents opponents);

    GameServer& server;
};

}
