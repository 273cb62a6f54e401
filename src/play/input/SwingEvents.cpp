#include "play/input/SwingEvents.h"

#include <cstdio>

namespace Game {

std::string NeedlePositionUpdateEvent::text() const {
    char line[120];
    std::snprintf(line, sizeof line, "NeedlePositionUpdateEvent: pos=%.2f min=%.2f max=%.2f active=%s", position,
                  currentMinAngle, currentMaxAngle, isActive ? "True" : "False");
    return line;
}

void NeedleAttributesUpdateEvent::set(const NeedleAttributesUpdateEvent& other) {
    setNeedleSpeed(other.needleSpeed);
    setOverPowerNeedleSpeedPercent(other.overPowerNeedleSpeedPercent);
    setOverShootNeedleSpeedAdditive(other.overShootNeedleSpeedAdditive);
}

std::string NeedleAttributesUpdateEvent::text() const {
    char line[160];
    std::snprintf(line, sizeof line,
                  "NeedleAttributesUpdateEvent: needleSpeed=%.2f overShootAdditive=%.2f overPowerPercent=%.2f %s",
                  needleSpeed, overShootNeedleSpeedAdditive, overPowerNeedleSpeedPercent, dirty ? "DIRTY" : "");
    return line;
}

}
