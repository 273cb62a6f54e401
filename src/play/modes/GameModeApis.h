#pragma once
#include <optional>

// What the states and widgets of play ask of the running mode. Each of these is reached by a cast from the mode.
namespace Game {

class Golfer;

class IContainsGolfer {
public:
    virtual ~IContainsGolfer() = default;
    virtual Golfer* getGolfer() const = 0;  // the local one
};

class IArrowSpeedModifier {
public:
    virtual ~IArrowSpeedModifier() = default;
    virtual float getArrowSpeedModifier() const = 0;  // added to the ball's needle speed
};

class IWatchOpponentGolfer {
public:
    virtual ~IWatchOpponentGolfer() = default;
    virtual bool toggleWatchMode() = 0;  // returns the new setting
};

// Modes belong to a layer above play, so play asks for their kind, not for their class.
enum class GameModeKind {
    Golf,
    SinglePlayer,
    Tournament,
    Battle,
    HeadToHead,
    LuckyShot,
    MiniGolf,
    Tutorial,
    ReplayShot,
    ReplayBattle,
    ReplayTournament
};
constexpr bool isBattle(GameModeKind kind) {  // played now, or watched later
    return kind == GameModeKind::Battle || kind == GameModeKind::ReplayBattle;
}
constexpr bool isReplay(GameModeKind kind) {
    return kind == GameModeKind::ReplayShot || kind == GameModeKind::ReplayBattle ||
           kind == GameModeKind::ReplayTournament;
}

// A mode that plays somebody else's shots again, with that player's things.
class IPlaysForAnother {
public:
    virtual ~IPlaysForAnother() = default;
    // The player's highest division in a league, which decides how many slots for pins are open. None if the
    // record does not say.
    virtual std::optional<int> maxDivisionReached() const = 0;
};

}
