#pragma once
#include "features/battles/BattleServiceApi.h"
#include "features/battles/server/BattleField.h"
#include "features/battles/server/BattleReferee.h"
#include "features/battles/service/BattleCommands.h"
#include "features/leaderboards/server/LeagueGroup.h"

namespace Game {

struct BattleEntrant {  // in the lobby
    std::string userId;
    DivisionType division{};
    CurrencyPrice paid;
    int masteryPins = 0;  // paid as well
    Instant cameAt{};
    static void describe(auto& f) {
        f("user", &BattleEntrant::userId), f("division", &BattleEntrant::division), f("paid", &BattleEntrant::paid);
        f("masteryPins", &BattleEntrant::masteryPins), f("cameAt", &BattleEntrant::cameAt);
    }
};

// The lobby of one battle, in the shared state by the battle's id, as soon as somebody has entered it.
struct BattleLobby {
    std::vector<BattleEntrant> entrants;
    Instant startsAt{};  // earlier than by the calendar, since somebody waits
    bool hasBegun = false;
    Instant keptSince{};  // somebody has entered it, or it has begun: it stays as it was written then

    const BattleEntrant* find(const std::string& userId) const;  // or none
    void keepIt(Instant now) { keptSince = keptSince == Instant() ? now : keptSince; }
    static void describe(auto& f) {
        f("entrants", &BattleLobby::entrants), f("startsAt", &BattleLobby::startsAt);
        f("hasBegun", &BattleLobby::hasBegun);
        f("keptSince", &BattleLobby::keptSince);
    }
};

// The residents who wait by now. They come one by one while a player waits.
std::vector<const Resident*> residentsWaiting(GameServer& server, const Battle& battle, DivisionType division);
int golfersWaiting(GameServer& server, const Battle& battle);  // players and residents, in all divisions

// What a battle changes in a player's document: the entry, the fee, and what the player wins.

// From then on the battle begins at `start`. Returns why the player cannot enter, as clients know the reasons; null when
// the player has entered.
const char* enterBattle(ServerCall& call, const Battle& battle, Instant start, const JoinBattleCommand::Params& wish);
const char* leaveLobby(ServerCall& call, const std::string& battleId);  // gives the fee back
// Takes the player out and gives the fee back, also when the battle has begun. Nothing happens to who is not in it.
void payBack(ServerCall& call, const std::string& battleId);
// Removes entries for battles that are in no calendar any more. They would keep the player out of all other battles.
void forgetLostEntries(BattlePlans& plans, ServerPlayer& player);
void beginBattleFor(ServerCall& call, const Battle& battle, const BattlePlayer& player, const std::string& matchId,
                    Instant start);
// The battle is over for this player: notes the place, and leaves the reward to be claimed.
void endBattleFor(ServerCall& call, const Battle& battle, const BattleMatch& match, const std::string& matchId,
                  const BattleReferee::Finished& finished, const std::string& winner);
void closeBattleFor(ServerCall& call, const std::string& battleId);  // over for all: moves the entry to the past ones
std::shared_ptr<BattleRewardGrant> waitingGrantOf(ServerPlayer& player, const std::string& battleId);  // or none

}
