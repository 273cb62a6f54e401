#pragma once
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/minigames/MiniGameEvent.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/replay/ReplayShotData.h"
#include "models/GameDataRecords.h"

namespace Game {

enum class MiniGames { MINI_GOLF, LUCKY_SHOT };
enum class MiniGameDifficulty { easy, medium, hard };

struct MiniGameConfig : MiniGameEventConfig {
    MiniGameDifficulty difficulty{};
    int maxTrophies = 0, windMin = 0, windMax = 0;
    std::vector<int> tees, pins;  // of the lane; the player's MiniGolfState says which of them to play
    int miniGameHole = 0;         // from 1

    static void describe(Fields<MiniGameConfig>& f) {
        f.inherit<MiniGameEventConfig>();
        f("difficulty", &MiniGameConfig::difficulty);
        f("minTrophies", &MiniGameConfig::maxTrophies);  // the server's name says the opposite
        f("windMin", &MiniGameConfig::windMin);
        f("windMax", &MiniGameConfig::windMax);
        f("tees", &MiniGameConfig::tees);
        f("pins", &MiniGameConfig::pins);
        f("miniGameHole", &MiniGameConfig::miniGameHole);
    }
};
using MiniGamesData = MiniGameEvent<MiniGameConfig>;

struct MiniGamesDataUpdatedEvent : EventBase {
    std::shared_ptr<const MiniGamesData> updatedMiniGamesData;
};
struct MiniGolfUserDataUpdatedEvent : EventHubEvent {  // a new subscriber gets the present state
    MiniGamesUserData::MiniGolfState updatedMiniGolfData;
};

// The same for mini golf as LuckyShotServiceApi for the lucky shot.
class MiniGamesServiceApi {
public:
    virtual ~MiniGamesServiceApi() = default;
    virtual Promise<std::optional<RewardedItem>> sendTakeShot(MiniGames gameId, std::optional<int> targetIndexAchieved,
                                                              const ReplayShotData& replayShotData,
                                                              MiniGameShotType shotType) = 0;
    virtual Promise<> sendMiniGolfSessionState(bool isInActiveSession) = 0;
    virtual std::shared_ptr<const MiniGamesData> getCurrentMiniGamesEventData()
        const = 0;  // none before the first push
    virtual std::vector<MiniGamesRewardItem> getRewards() const = 0;
    virtual bool isMiniGamesActive() const = 0;
};

}
