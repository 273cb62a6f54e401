/*
 * Serves the lucky shot and the mini games: keeps the event the server last pushed, hands out the
 * rewards in the game data and sends shots and session states as commands. A push goes from the
 * topic subscription to `pushed.take` and, once game data is there too, through the callback given
 * in the constructor onto the event bus. The player's own state comes another way, with
 * SidebandDataUpdatedEvent, which replaces the one held by the user.
 */
#include "features/minigames/service/MiniGamesService.h"

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/service/MiniGameCommands.h"

namespace Game {

LuckyShotService::LuckyShotService()
    : connection(getService<ConnectionServiceApi>()),
      users(getService<UserServiceApi>()),
      pushed([](std::shared_ptr<const LuckyShotData> event) {
          // Runs again for the same event when new game data arrives, so listeners may hear of one
          // event more than once.
          LuckyShotDataUpdatedEvent updated;
          updated.updatedLuckyShotData = std::move(event);
          eventBus().Publish(updated);
      }) {
    connection.serverProxy()->topic<LuckyShotTopic>().subscribe<LuckyShotDataUpdatedMessage>(
        this, [this](const LuckyShotDataUpdatedMessage& push) { pushed.take(push.updatedLuckyShotData); });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = users.getUser();
        // Sideband data without a lucky shot part leaves the player's present state as it is.
        if (user && event.sidebandData && event.sidebandData->luckyShotUserData)
            user->luckyShotUserData = event.sidebandData->luckyShotUserData;
    });
}

Promise<std::optional<RewardedItem>> LuckyShotService::sendTakeShot(std::optional<int> targetIndexAchieved,
                                                                    const ReplayShotData& replayShotData) {
    return connection.runCommand<TakeLuckyShotCommand>({targetIndexAchieved, replayShotData})
        .then(this, [](const MiniGameShotResult& result) { return result.rewardedItem; });
}

Promise<> LuckyShotService::sendLuckyShotSessionState(bool isInActiveSession) {
    return connection.runCommand<SetLuckyShotSessionStateCommand>({isInActiveSession})
        .then(this, [this, isInActiveSession](const Empty&) {
            // Set after the server has answered; until then the old value stands.
            player().luckyShotUserData->isInActiveSession = isInActiveSession;
        });
}

std::vector<LuckyShotRewardItem> LuckyShotService::getRewards() const {
    // Empty until game data has come. The caller gets a copy, so later game data does not change
    // it.
    return pushed.globalGameData() ? pushed.globalGameData()->luckyShotRewards : std::vector<LuckyShotRewardItem>();
}

bool LuckyShotService::isLuckyShotActive() const {
    const LuckyShotUserData& state = *player().luckyShotUserData;
    const auto& school = getService<QSchoolServiceApi>();
    const auto steps = school.getUserQSchoolItems();
    // The school decides if it is available and one of its steps unlocks the lucky shot. Otherwise
    // the player's own restriction flag does.
    const bool isOfSchool = school.isAvailable() && std::ranges::any_of(steps, [](const QSchoolItem& step) {
                                return std::ranges::count(step.unlocks, QSchoolUnlock::LuckyShot) > 0;
                            });
    const bool isOpen = isOfSchool ? isUnlockedBySchool(QSchoolUnlock::LuckyShot) : !state.luckyShotRestriction;
    // The end itself still belongs to the pause: with an end at 12:00:00 this is false at 12:00:00
    // and true just after. Without an end time there is no pause to wait for.
    return isOpen && (!state.cooldownEndTime || TimeUtil::gameTimeNow() > *state.cooldownEndTime);
}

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
        // Comes after the assignment because the callback of `userDataUpdated` reads the state
        // through playersState() when it runs.
        userDataUpdated.publishState();
    });
}

// The pointer leads into miniGamesUserData, which the sideband handler replaces as a whole. Fetch
// it anew for each use instead of keeping it.
MiniGamesUserData::MiniGolfState* MiniGamesService::playersState() const {
    auto& state = player().miniGamesUserData->miniGolf;
    return state ? &*state : nullptr;
}

Promise<std::optional<RewardedItem>> MiniGamesService::sendTakeShot(MiniGames gameId,
                                                                    std::optional<int> targetIndexAchieved,
                                                                    const ReplayShotData& replayShotData,
                                                                    MiniGameShotType shotType) {
    // The inner braces group the target and the replay; the game and the kind of shot follow as
    // separate values.
    return connection.runCommand<TakeMiniGameShotCommand>({{targetIndexAchieved, replayShotData}, gameId, shotType})
        .then(this, [](const MiniGameShotResult& result) { return result.rewardedItem; });
}

Promise<> MiniGamesService::sendMiniGolfSessionState(bool isInActiveSession) {
    return connection.runCommand<SetMiniGolfSessionStateCommand>({isInActiveSession})
        .then(this, [this, isInActiveSession](const Empty&) {
            // Looked up when the answer arrives, not when the command is sent, since the state may
            // have been replaced in between.
            if (auto* state = playersState()) state->isInActiveSession = isInActiveSession;
        });
}

std::vector<MiniGamesRewardItem> MiniGamesService::getRewards() const {
    return pushed.globalGameData() ? pushed.globalGameData()->miniGamesRewards : std::vector<MiniGamesRewardItem>();
}

}
