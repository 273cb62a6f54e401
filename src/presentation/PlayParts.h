#pragma once
#include <optional>

#include "engine/world/World.h"
#include "play/modes/GameModeApis.h"

// What effects, sounds and cameras can ask about the game being played. The modes and golfers that answer belong to
// higher folders.
namespace Game {

using namespace engine;

class GolferBase;

struct RunningModeApi {
    virtual ~RunningModeApi() = default;
    virtual std::optional<GameModeKind> runningMode() const = 0;  // none in the menus
    virtual bool isReplay() const = 0;                            // the mode shows a recorded match
    virtual bool isReplaying() const = 0;                         // the present shot is shown once more
    virtual GolferBase* localGolfer() const = 0;                  // or none
};

// A part of the world: the class that knows the running mode puts itself here.
struct PlayParts {
    Ref<RunningModeApi> modes;

    static PlayParts& current() { return World::current().part<PlayParts>(); }
    static bool isPlaying(GameModeKind kind) {
        auto& modes = current().modes;
        return modes && modes->runningMode() == kind;
    }
    static bool isPlayingBattle() {  // or watching one
        auto& modes = current().modes;
        return modes && modes->runningMode() && isBattle(*modes->runningMode());
    }
};

}
