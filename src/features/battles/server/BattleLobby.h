#pragma once
#include "features/battles/server/BattleField.h"

namespace Game {

struct BattleEntrant {  // in the lobby
    std::string userId;
    DivisionType division{};
    CurrencyPrice paid;
    int masteryPins = 0;  // likewise
    Instant cameAt{};
    static void describe(Fields<BattleEntrant>& f);
};

// In the shared state by the battle, as soon as somebody has entered it.
struct BattleLobby {
    std::vector<BattleEntrant> entrants;
    Instant startsAt{};  // earlier than by the calendar, since somebody waits
    bool hasBegun = false;

    const BattleEntrant* find(const std::string& userId) const;  // or none
    static void describe(Fields<BattleLobby>& f);
};

// Residents come one by one while somebody waits.
std::vector<const Resident*> residentsWaiting(GameServer& server, const Battle& battle, DivisionType division);
int golfersWaiting(GameServer& server, const Battle& battle);  // players and residents, in all divisions

}
