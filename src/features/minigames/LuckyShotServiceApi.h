#pragma once
#include "core/events/EventBus.h"
#include "engine/async/Promise.h"
#include "features/minigames/MiniGameEvent.h"
#include "features/replay/ReplayShotData.h"
#include "models/GameDataRecords.h"

namespace Game {

struct LuckyShotConfig : MiniGameEventConfig {
    int needleSpeed = 0;  // percent, added to the ball's own
    Vec3 ballPos{0};      // where every shot begins
    PinType pin{};        // the middle of the rings

    static void describe(Fields<LuckyShotConfig>& f) {
        f.inherit<MiniGameEventConfig>();
        f("needleSpeed", &LuckyShotConfig::needleSpeed);
        f("ballPos", &LuckyShotConfig::ballPos);
        f("pinType", &LuckyShotConfig::pin);
    }
};
using LuckyShotData = MiniGameEvent<LuckyShotConfig>;

struct LuckyShotDataUpdatedEvent : EventBase {
    std::shared_ptr<const LuckyShotData> updatedLuckyShotData;
};

// A game of single shots at rings around a pin. The server knows the event and what each player has won;
// see LuckyShotUserData.
class LuckyShotServiceApi {
public:
    virtual ~LuckyShotServiceApi() = default;
    // The shot is kept on the device until the server has answered. Resolves with what was won, if anything. By then
    // the wallet, the inventory and the player's LuckyShotUserData are up to date.
    virtual Promise<std::optional<RewardedItem>> sendTakeShot(std::optional<int> targetIndexAchieved,
                                                              const ReplayShotData& replayShotData) = 0;
    virtual Promise<> sendLuckyShotSessionState(bool isInActiveSession) = 0;
    // None before the first push.
    virtual std::shared_ptr<const LuckyShotData> getCurrentLuckyShotEventData() const = 0;
    // They are all rows of the game data.
    virtual std::vector<LuckyShotRewardItem> getRewards() const = 0;
    virtual bool isLuckyShotActive() const = 0;  // open to the player now, even without any shots left
};

}
