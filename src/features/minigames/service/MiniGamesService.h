/*
 * Declares the mini games service, which combines server commands, the last pushed event and the
 * player's mini golf state. `pushed` feeds the getters for event and rewards, while
 * `userDataUpdated` tells listeners about the player's state.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/service/PushedEvent.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class MiniGamesService final : public Object, public MiniGamesServiceApi {
public:
    MiniGamesService();
    Promise<std::optional<RewardedItem>> sendTakeShot(MiniGames gameId, std::optional<int> targetIndexAchieved,
                                                      const ReplayShotData& replayShotData,
                                                      MiniGameShotType shotType) override;
    Promise<> sendMiniGolfSessionState(bool isInActiveSession) override;
    // Null until the first push. The event may come without its course item while no game data is
    // there, as `pushed` fills that in later.
    std::shared_ptr<const MiniGamesData> getCurrentMiniGamesEventData() const override { return pushed.get(); }
    std::vector<MiniGamesRewardItem> getRewards() const override;
    bool isMiniGamesActive() const override { return true; }  // each game's row in the list says whether it is open

private:
    MiniGamesUserData::MiniGolfState* playersState() const;  // none without one

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    PushedEvent<MiniGameConfig> pushed;
    Published<MiniGolfUserDataUpdatedEvent> userDataUpdated;
};

}
