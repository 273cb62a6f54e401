#pragma once
#include "core/events/EventBus.h"
#include "play/modes/GameModeApis.h"
#include "presentation/PlayParts.h"

namespace Game {

class GameModeBaseDriver;

enum class GameModeChangeType { GameModeStarted, GameModeStopped };
struct GameModeChangeEvent : EventBase {
    GameModeBaseDriver* gameModeBaseDriver = nullptr;
    GameModeChangeType changeType{};
};

// Knows which game mode is running.
class GameModeManager : public SceneBehaviourSingleton<GameModeManager>, public RunningModeApi {
public:
    static GameModeBaseDriver* getCurrentGameMode();  // none if no mode runs, or without a manager
    static std::string getCurrentGameModeName();      // "<null>" if no mode runs
    static bool isReplayGameMode(const GameModeBaseDriver* mode = nullptr);  // without a mode given: the running one
    static void setCurrentGameMode(GameModeBaseDriver& gameMode);            // replaces one that has not ended yet

    void endCurrentGameMode(GameModeBaseDriver& gameMode);  // ignored when another one is running
    void onEnterGameMode(GameModeBaseDriver& mode);
    void onExitGameMode(GameModeBaseDriver& mode);

    std::optional<GameModeKind> runningMode() const override;
    bool isReplay() const override { return isReplayGameMode(); }
    bool isReplaying() const override;
    GolferBase* localGolfer() const override;

    void created() override;

private:
    Ref<GameModeBaseDriver> currentGameModeDriver;
};

}
