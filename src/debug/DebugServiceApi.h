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

    // --- for testers, whom the server knows; to others nothing changes. What does has arrived when a promise resolves.
    // The player's account ends, and the game starts anew with a new one. False for who may not.
    virtual Promise<bool> resetUser() = 0;

    // Writes a line into the server's log of this player, with the time that his client has. For everybody.
    virtual Promise<> serverLog(const std::string& message) = 0;
    // For who goes on whether the line arrives or not, also where there is no service.
    static void logInfo(const std::string& info);

    // `valueType` and `subType` as in features/store/FakeReward.h: so many in all, or so many more.
    virtual Promise<> setUserValue(const std::string& valueType, const std::string& subType, std::int64_t amount) = 0;
    virtual Promise<> setLeagueProgress(int coinsEarned, int gamesPlayed) = 0;  // in his running league
    virtual Promise<> fakeRewardCommand(const std::string& valueType, const std::string& subType, int amount) = 0;
    virtual Promise<> scheduleBattleCommand(int secsUntilStart) = 0;
    // The computer golfer of a match takes his last shot next, or all the time that he has; whether he does now.
    // Rejected with the server's sentence when there is none.
    virtual Promise<> toggleH2HDebugForceCpuHoleOut(const std::string& matchId) = 0;
    virtual Promise<bool> toggleH2HDebugCpuSlowPlay(const std::string& matchId) = 0;
    virtual Promise<> resetFriendData() = 0;
    virtual Promise<> setTournamentRatingHistory(DivisionType division, const std::vector<float>& finalPercentiles) = 0;
    virtual Promise<> setCrestalCupRanks(std::optional<int> tourRank, std::optional<int> battleRank) = 0;
    virtual Promise<> endCrestalCup() = 0;
    virtual Promise<> cancelPracticePin() = 0;  // without a round of a tournament these two never settle
    virtual Promise<> usePracticePin() = 0;
};

}
