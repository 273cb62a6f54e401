/*
 * Turns the older forms of drag and pan actions into the events that replaced them, keeping their
 * time. The two drag updates differ in how they mark a missing value, so each brings its values
 * into one form before drag() builds the event.
 */
#include "features/replay/record/ReplayUserActions.h"

#include "core/math/MathUtil.h"
#include "play/input/SwingEvents.h"

namespace Game::UserActions {

using MathUtil::VECTOR3_NAN;

static std::shared_ptr<ReplayUserAction> drag(float time, const std::optional<Vec3>& position,
                                              const std::optional<Vec3>& mouse2Aimer) {
    auto made = std::make_shared<BallDragUpdateEvent>();
    made->time = time;
    // A missing position becomes a NaN vector, but a missing aimer stays an empty optional.
    made->position = position.value_or(VECTOR3_NAN), made->mouse2Aimer = mouse2Aimer;
    return made;
}

std::shared_ptr<ReplayUserAction> DragBallStart::upToDate() const {
    auto made = std::make_shared<BallDragStartEvent>();
    made->time = time, made->position = position.value_or(VECTOR3_NAN);
    return made;
}
std::shared_ptr<ReplayUserAction> DragBallUpdate::upToDate() const { return drag(time, position, mouse2Aimer); }
std::shared_ptr<ReplayUserAction> DragBallUpdate2::upToDate() const {
    // This form marks a missing aimer with NaN, which becomes an empty optional here.
    return drag(time, position, MathUtil::isVectorNaN(mouse2Aimer) ? std::nullopt : std::optional(mouse2Aimer));
}
std::shared_ptr<ReplayUserAction> InputPanUpdate::upToDate() const {
    auto made = std::make_shared<InputPanEvent>();
    made->time = time, made->delta = delta.value_or(VECTOR3_NAN);
    return made;
}

}
