#pragma once
#include "features/battles/BattleServiceApi.h"
#include "features/battles/server/BattleLobby.h"
#include "features/battles/server/BattleReferee.h"
#include "features/leaderboards/server/LeagueGroup.h"

// What a battle changes in a player's document: the entry, the fee, and what the player wins.
namespace Game {

// Returns why the player cannot enter, as clients know the reasons; null when the player has entered.
const char* enterBattle(ServerCall& call, const Battle& battle, DivisionType division, CurrencyType currency,
                        bool usingMasteryPin);
const char* leaveLobby(ServerCall& call, const std::string& battleId);  // gives the fee back
// Takes the player out and gives the fee back, also when the battle has begun. False for a player who is not in it.
bool payBack(ServerCall& call, const std::string& battleId);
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
