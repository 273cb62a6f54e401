#include "debug/DebugService.h"

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/SetLeagueProgress.h"

namespace Game {

DebugService::DebugService() : connectionService(getService<ConnectionServiceApi>()) {}

Promise<> DebugService::serverLog(const std::string& message) {
    LogCommand::Params line{message, TimeUtil::now()};
    return connectionService.runCommand<LogCommand>(line).then([] {});
}

Promise<> DebugService::setLeagueProgress(int coinsEarned, int gamesPlayed) {
    return connectionService.runCommand<SetLeagueProgressDebugCommand>({coinsEarned, gamesPlayed}).then([] {});
}

void DebugService::logInfo(const std::string& info) {
    const auto* services = ServiceLocator::instance();
    if (!services || !services->hasService<DebugServiceApi>()) return;
    services->getService<DebugServiceApi>().serverLog(info).ifPossible();
}

}
