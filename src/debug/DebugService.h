#pragma once
#include "debug/DebugServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

struct LogCommand : ClientCommand {
    struct Params {
        std::string message;
        Instant clientTime{};  // corrected by the server's clock
        static void describe(Fields<Params>& f) {
            f("message", &Params::message);
            f("clientTime", &Params::clientTime);
        }
    };
    static constexpr bool isUserTransaction = false;
};

class DebugService final : public DebugServiceApi {
public:
    DebugService();
    Promise<> serverLog(const std::string& message) override;
    Promise<> setLeagueProgress(int coinsEarned, int gamesPlayed) override;
    // For who has nothing to do with the service, and goes on whether the line arrives or not.
    static void logInfo(const std::string& info);

private:
    ConnectionServiceApi& connectionService;
};

}
