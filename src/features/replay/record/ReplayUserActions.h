/*
 * Declares what a player did during a shot where no current event tells it: the choice of ball or
 * pins, and older forms of input. Each type gives its own name to UserAction as a template
 * argument and adds its fields after those of the base. The older forms override upToDate(), which
 * returns a new event and leaves the recorded action as it was.
 */
#pragma once
#include "models/ReplayAction.h"

// Actions of a shot that are no events: choices, which the game keeps as a state, and the older forms of some events.
namespace Game::UserActions {

struct SelectBall final : UserAction<SelectBall, "SelectBall"> {
    std::string ballId;
    static void describe(auto& f) { UserAction::describe(f), f("ballId", &SelectBall::ballId); }
};
struct SelectPin final : UserAction<SelectPin, "SelectPin"> {
    // No value at all differs from a list of empty texts: the first names no places, the second
    // names places without a pin.
    std::optional<std::vector<std::string>> pinIds;  // empty texts for empty places
    static void describe(auto& f) { UserAction::describe(f), f("pinIds", &SelectPin::pinIds); }
};

// --- only in older records
struct DragBallStart final : UserAction<DragBallStart, "DragBallStart"> {
    // Both are read from the record, but upToDate() passes on only the position.
    std::optional<Vec3> position, mouse2Aimer;
    std::shared_ptr<ReplayUserAction> upToDate() const override;
    static void describe(auto& f) {
        UserAction::describe(f), f("position", &DragBallStart::position);
        f("mouse2Aimer", &DragBallStart::mouse2Aimer);
    }
};
struct DragBallUpdate final : UserAction<DragBallUpdate, "DragBallUpdate"> {
    std::optional<Vec3> position, mouse2Aimer;
    std::shared_ptr<ReplayUserAction> upToDate() const override;
    static void describe(auto& f) {
        UserAction::describe(f), f("position", &DragBallUpdate::position);
        f("mouse2Aimer", &DragBallUpdate::mouse2Aimer);
    }
};
struct DragBallUpdate2 final : UserAction<DragBallUpdate2, "DragBallUpdate2"> {
    // Here NaN stands for a value that was not recorded, where DragBallUpdate uses empty
    // optionals.
    Vec3 position{NAN}, mouse2Aimer{NAN};
    std::shared_ptr<ReplayUserAction> upToDate() const override;
    static void describe(auto& f) {
        UserAction::describe(f), f("position", &DragBallUpdate2::position);
        f("mouse2Aimer", &DragBallUpdate2::mouse2Aimer);
    }
};
struct InputPanUpdate final : UserAction<InputPanUpdate, "InputPanUpdate"> {
    std::optional<Vec3> delta;
    std::shared_ptr<ReplayUserAction> upToDate() const override;
    static void describe(auto& f) { UserAction::describe(f), f("delta", &InputPanUpdate::delta); }
};

}
