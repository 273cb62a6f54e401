#pragma once
#include <optional>

#include "core/events/EventBus.h"

namespace Game {

// Fired when the player has left the application, or is back.
struct ApplicationPauseEvent : EventBase {
    std::optional<Duration> durationPaused;  // none when the player leaves; counts until the connection is back
    bool isPaused() const { return !durationPaused; }
};

}
