#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

enum class DivisionType;

class DebugServiceApi {
public:
    virtual ~DebugServiceApi() = default;

    // --- for testers. The server knows who is one, and ignores these calls from others. When a promise resolves, the
    // change has arrived here.
    // Ends the player's account, and starts the game anew with a new one. False if the player may not do this.
    virtual Promise<bool> resetUser() = 0;

    // Writes a line into the server's log of this player, with the time of the player's client. Every player may do
    // this.
    virtual Promise<> serverLog(const std::string& message) = 0;
    // The same for callers that don't wait for the line to arrive. Also works when there is no service.
    static void logInfo(const std::string& info);

    // `valueType` and `subType` are as in features/store/FakeReward.h. The first call sets the amount,
    // `fakeRewardCommand` adds to it.
    virtual Promise<> setUserValue(const std::string& valueType, const std::string& subType, std::int64_t amount) = 0;
    virtual Promise<> setLeagueProgress(int coinsEarned, int gamesPlayed) = 0;  // in the player's current league
    virtual Promise<> fakeRewardCommand(const std::string& valueType, const std::string& subType, int amount) = 0;
    virtual Promise<> scheduleBattleCommand(int secsUntilStart) = 0;
    // These change how the computer golfer in a match plays. With the first, it holes out with its next shot; with the
    // second it uses all its time, and the result says whether it does so now. Rejected with a message from the server
    // if there is no such golfer.
    virtual Promise<> toggleH2HDebugForceCpuHoleOut(const std::string& matchId) = 0;
    virtual Promise<bool> toggleH2HDebugCpuSlowPlay(const std::string& matchId) = 0;
    virtual Promise<> resetFriendData() = 0;
    virtual Promise<> setTournamentRatingHistory(DivisionType division, const std::vector<float>& finalPercentiles) = 0;
    virtual Promise<> setCrestalCupRanks(std::optional<int> tourRank, std::optional<int> battleRank) = 0;
    virtual Promise<> endCrestalCup() = 0;
    virtual Promise<> cancelPracticePin() = 0;  // outside a tournament round these two never settle
    virtual Promise<> usePracticePin() = 0;
};

}
