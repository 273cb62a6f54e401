/*
 * Declares the service that carries out DebugServiceApi over the connection to the server,
 * together with the command for a line in the log. Besides the reference to the connection it
 * keeps no state, so its calls don't depend on one another.
 */
#pragma once
#include "debug/DebugServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

struct LogCommand : ClientCommand {
    static constexpr Kind kind = Report;
    // serverLog fills these by position, so the message has to stay before the time.
    struct Params {
        std::string message;
        Instant clientTime{};  // by the client's clock, corrected to the server's
        static void describe(auto& f) {
            f("message", &Params::message);
            f("clientTime", &Params::clientTime);
        }
    };
};

class DebugService final : public DebugServiceApi {
public:
    DebugService();
    Promise<bool> resetUser() override;
    Promise<> serverLog(const std::string& message) override;
    Promise<> setUserValue(const std::string& valueType, const std::string& subType, std::int64_t amount) override;
    Promise<> setLeagueProgress(int coinsEarned, int gamesPlayed) override;
    Promise<> fakeRewardCommand(const std::string& valueType, const std::string& subType, int amount) override;
    Promise<> scheduleBattleCommand(int secsUntilStart) override;
    Promise<> toggleH2HDebugForceCpuHoleOut(const std::string& matchId) override;
    Promise<bool> toggleH2HDebugCpuSlowPlay(const std::string& matchId) override;
    Promise<> resetFriendData() override;
    Promise<> setTournamentRatingHistory(DivisionType division, const std::vector<float>& finalPercentiles) override;
    Promise<> setCrestalCupRanks(std::optional<int> tourRank, std::optional<int> battleRank) override;
    Promise<> endCrestalCup() override;
    Promise<> cancelPracticePin() override;
    Promise<> usePracticePin() override;

private:
    // For commands whose reply holds nothing that the caller needs. The result is dropped unseen,
    // so a command that reports failures inside its result, as the match options do, doesn't
    // belong here: its promise would resolve all the same.
    template <class C>
    Promise<> run(const typename C::Params& parameters = {}) {
        return connectionService.runCommand<C>(parameters).then([] {});
    }
    // Not owned: the connection service has to outlive this one.
    ConnectionServiceApi& connectionService;
};

}
