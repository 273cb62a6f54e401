#pragma once
#include "presentation/PlayParts.h"

namespace Game {

// Makes the game believe that it plays such a mode, for as long as this one lives.
struct SampleMode : Object, RunningModeApi {
    const GameModeKind kind;
    const Ref<RunningModeApi> real = PlayParts::current().modes;

    explicit SampleMode(GameModeKind kind) : kind(kind) { PlayParts::current().modes = *this; }
    ~SampleMode() override { PlayParts::current().modes = real; }
    std::optional<GameModeKind> runningMode() const override { return kind; }
    bool isReplay() const override { return Game::isReplay(kind); }
    bool isReplaying() const override { return false; }
    GolferBase* localGolfer() const override { return real ? real->localGolfer() : nullptr; }
};

}
