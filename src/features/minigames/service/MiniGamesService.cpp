#include "features/minigames/service/MiniGamesService.h"

#include "core/services/ServiceLocator.h"
#include "features/minigames/service/MiniGameCommands.h"

namespace Game {

MiniGamesService::MiniGamesService()
    : connection(getService<ConnectionServiceApi>()),
      users(getService<UserServiceApi>()),
      pushed([](std::shared_ptr<const MiniGamesData> event) {
          MiniGamesDataUpdatedEvent updated;
          updated.updatedMiniGamesData = std::move(event);
          eventBus().Publish(updated);
      }),
      userDataUpdated([this](auto& tell) {
          if (const auto* state = playersState()) tell({.updatedMiniGolfData = *state});
      }) {
    connection.serverProxy()->topic<MiniGamesTopic>().subscribe<MiniGamesDataUpdatedMessage>(
        this, [this](const MiniGamesDataUpdatedMessage& push) { pushed.take(push.updatedMiniGamesData); });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = users.getUser();
        if (!user || !event.sidebandData || !event.sidebandData->miniGamesUserData) return;
        user->miniGamesUserData = event.sidebandData->miniGamesUserData;
        userDataUpdated.publishState();
    });
}

MiniGamesUserData::MiniGolfState* MiniGamesService::playersState() const {
    auto& state = player().miniGamesUserData->miniGolf;
    return state ? &*state : nullptr;
}

Promise<std::optional<RewardedItem>> MiniGamesService::sendTakeShot(MiniGames gameId,
                                                                    std::optional<int> targetIndexAchieved,
                                                                    const ReplayShotData& replayShotData,
                                                                    MiniGameShotType shotType) {
    return connection.runCommand<TakeMiniGameShotCommand>({{targetIndexAchieved, replayShotData}, gameId, shotType})
        .then(this, [](const MiniGameShotResult& result) { return result.rewardedItem; });
}

Promise<> MiniGamesService::sendMiniGolfSessionState(bool isInActiveSession) {
    return connection.runCommand<SetMiniGolfSessionStateCommand>({isInActiveSession})
        .then(this, [this, isInActiveSession](const Empty&) {
            if (auto* state = playersState()) state->isInActiveSession = isInActiveSession;
        });
}

std::vector<MiniGamesRewardItem> MiniGamesService::getRewards() const {
    return pushed.globalGameData() ? pushed.globalGameData()->miniGamesRewards : std::vector<MiniGamesRewardItem>();
}

}
