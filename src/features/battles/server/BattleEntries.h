#pragma once
#include "features/battles/BattleServiceApi.h"
#include "features/battles/server/BattleLobby.h"
#include "features/battles/server/BattleReferee.h"

// What a battle changes of a player's document: his entry, what he has paid for it, and what he wins.
namespace Game {

DivisionType highestDivisionOf(GameServer& server, ServerPlayer& player);  // that he may enter

// Why he cannot enter, as clients know the reasons; none when he has.
const char* enterBattle(ServerCall& call, const Battle& battle, DivisionType division, CurrencyType currency,
                        bool usingMasteryPin);
const char* leaveLobby(ServerCall& call, const std::string& battleId);  // the player has the fee back
// Also out of a battle that has begun. False for who has not entered it.
bool payBack(ServerCall& call, const std::string& battleId);
// Of battles that are in no calendar any more, but in the player's document: they would keep the player out of all
// others.
void forgetLostEntries(BattlePlans& plans, ServerPlayer& player);
void beginBattleFor(ServerCall& call, const Battle& battle, const BattlePlayer& player, const std::string& matchId,
                    Instant start);
// His battle is over: here is his place, and his reward waits for him.
void endBattleFor(ServerCall& call, const Battle& battle, const BattleMatch& match, const std::string& matchId,
                  const BattleReferee::Finished& finished, const std::string& winner);
void closeBattleFor(ServerCall& call, const std::string& battleId);  // for everybody: it moves to those of before
std::shared_ptr<BattleRewardGrant> waitingGrantOf(ServerPlayer& player, const std::string& battleId);  // or none

}
