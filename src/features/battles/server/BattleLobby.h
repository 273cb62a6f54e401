#pragma once
#include "features/battles/server/BattleField.h"

namespace Game {

struct BattleEntrant {  // in the lobby
    std::string userId;
    DivisionType division{};
    CurrencyPrice paid;
    int masteryPins = 0;  // paid as well
    Instant cameAt{};
    static void describe(Fields<BattleEntrant>& f);
};

// The lobby of one battle, in the shared state by the battle's id, as soon as somebody has entered it.
struct BattleLobby {
    std::vector<BattleEntrant> entrants;
    Instant startsAt{};  // earlier than by the calendar, since somebody waits
    bool hasBegun = false;
    Instant keptSince{};  // somebody has entered it, or it has begun: it stays as it was written then

    const BattleEntrant* find(const std::string& userId) const;  // or none
    void keepIt(Instant now) { keptSince = keptSince == Instant() ? now : keptSince; }
    static void describe(Fields<BattleLobby>& f);
};

// The residents who wait by now. They come one by one while a player waits.
std::vector<const Resident*> residentsWaiting(GameServer& server, const Battle& battle, DivisionType division);
int golfersWaiting(GameServer& server, const Battle& battle);  // players and residents, in all divisions

}
