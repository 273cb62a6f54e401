#pragma once
#include <functional>

#include "account/UserServiceApi.h"
#include "core/events/Published.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// The latest event of a small game that the server has pushed, with its course from the game data. It is kept until the
// next one arrives, even when its time is over.
template <class Config>
class PushedEvent : public Object {
public:
    using Event = MiniGameEvent<Config>;

    // `complete` is called for each new event and whenever new game data arrives, once both are there.
    explicit PushedEvent(std::function<void(std::shared_ptr<const Event>)> complete) : complete(std::move(complete)) {
        EventHub::instance()->subscribe<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
            if (!event.globalGameData) return;
            gameData = event.globalGameData;
            link();
        });
    }

    void take(const Event& pushed) {
        event = std::make_shared<Event>(pushed);
        link();
    }
    std::shared_ptr<const Event> get() const { return event; }
    const GameData& globalGameData() const { return gameData; }  // none before the first login

private:
    void link() {
        if (!event || !gameData) return;
        auto& course = event->config.courseDefn;
        course.configItem = gameData->courseConfig.valueOr(course.course);
        complete(event);
    }

    std::function<void(std::shared_ptr<const Event>)> complete;
    std::shared_ptr<Event> event;
    GameData gameData;
};

class LuckyShotService final : public Object, public LuckyShotServiceApi {
public:
    LuckyShotService();
    Promise<std::optional<RewardedItem>> sendTakeShot(std::optional<int> targetIndexAchieved,
                                                      const ReplayShotData& replayShotData) override;
    Promise<> sendLuckyShotSessionState(bool isInActiveSession) override;
    std::shared_ptr<const LuckyShotData> getCurrentLuckyShotEventData() const override { return pushed.get(); }
    std::vector<LuckyShotRewardItem> getRewards() const override;
    bool isLuckyShotActive() const override;

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    PushedEvent<LuckyShotConfig> pushed;
};

class MiniGamesService final : public Object, public MiniGamesServiceApi {
public:
    MiniGamesService();
    Promise<std::optional<RewardedItem>> sendTakeShot(MiniGames gameId, std::optional<int> targetIndexAchieved,
                                                      const ReplayShotData& replayShotData,
                                                      MiniGameShotType shotType) override;
    Promise<> sendMiniGolfSessionState(bool isInActiveSession) override;
    std::shared_ptr<const MiniGamesData> getCurrentMiniGamesEventData() const override { return pushed.get(); }
    std::vector<MiniGamesRewardItem> getRewards() const override;

private:
    MiniGamesUserData::MiniGolfState* playersState() const;  // none without one

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    PushedEvent<MiniGameConfig> pushed;
    Published<MiniGolfUserDataUpdatedEvent> userDataUpdated;
};

}
