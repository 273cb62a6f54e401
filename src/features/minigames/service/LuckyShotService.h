/*
 * Declares the client's lucky shot service: sending a shot or a session state returns a promise,
 * while the current event is answered at once from what was pushed.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "features/minigames/LuckyShotServiceApi.h"
#include "features/minigames/service/PushedEvent.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class LuckyShotService final : public Object, public LuckyShotServiceApi {
public:
    LuckyShotService();
    Promise<std::optional<RewardedItem>> sendTakeShot(std::optional<int> targetIndexAchieved,
                                                      const ReplayShotData& replayShotData) override;
    Promise<> sendLuckyShotSessionState(bool isInActiveSession) override;
    /* Callers share ownership of the data but cannot change it. */
    std::shared_ptr<const LuckyShotData> getCurrentLuckyShotEventData() const override { return pushed.get(); }
    std::vector<LuckyShotRewardItem> getRewards() const override;
    bool isLuckyShotActive() const override;

private:
    /* Held by reference, so both services must outlive this one. */
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    PushedEvent<LuckyShotConfig> pushed;
};

}
