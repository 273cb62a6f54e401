#pragma once
#include "engine/interface/Picture.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/play/MiniGameModeDriver.h"

namespace Game {

class ClubIndicator;
class LuckyShotPlayState;

// The lucky shot: single full shots at the rings around a pin, all from the place that the server's event names. Free
// shots are used first.
class LuckyShotGameModeController final : public MiniGameModeDriver, public IArrowSpeedModifier {
public:
    LuckyShotGameModeController();

    GameModeKind kind() const override { return GameModeKind::LuckyShot; }
    float getArrowSpeedModifier() const override { return float(event->config.needleSpeed) / 100; }
    Wind getWindForShot() const;

    void reset() override;
    void gotoPreAimState() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<LuckyShotGameModeController>& f);

protected:
    const MiniGameEventConfig& config() const override { return event->config; }
    int maxTargetRings() const override { return event->maxTargetRings; }
    const MiniGameShots& shots() const override;
    std::optional<MiniGameReward> promisedReward(int ringIndex, MiniGameShotType shotType) const override;
    Promise<std::optional<RewardedItem>> sendShot(std::optional<int> ringIndex, const ReplayShotData& shot) override;
    void gotoPlayShotScreen() override;
    void tellEndOfShot() override;

    void createGameStates() override;
    void handleGameStateDone(GameState& state) override;
    void handleGameStateChanged(GameState* from, GameState& to) override;
    void handleOnBallStopped(Golfer& player) override;
    void strike() override;
    void leave() override;

private:
    void chooseHole();
    void setupGolfer();
    void sendAnalyticsStartEndData(bool start);

    LuckyShotServiceApi* luckyShotService = nullptr;  // set by the load
    std::shared_ptr<const LuckyShotData> event;       // as it was when the mode was opened
    Ref<ClubIndicator> clubIndicator;
    Ref<Picture> shotLogo;
    Ref<LuckyShotPlayState> luckyShotPlayState;
    std::string shotGuid;          // of the present shot, for analytics
    std::set<int> ringsWonBefore;  // before the present shot
};

}
