#pragma once
#include "play/states/WaitForGameCompleteState.h"

namespace Game {

class TournamentGameModeController;

// The player has finished a hole of a challenge before the featured player, and may watch that golfer finish.
class TournamentWaitForGameCompleteState final : public WaitForGameCompleteState {
public:
    void onEnterState() override;

protected:
    void load() override;
    bool isWaitComplete() const override;

private:
    Ref<TournamentGameModeController> tournamentGameModeController;
};

}
