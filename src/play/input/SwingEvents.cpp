/*
 * Writes the needle events as lines of text and copies one set of needle attributes into another.
 */
#include "play/input/SwingEvents.h"

#include "engine/text/PlainText.h"

namespace Game {

std::string NeedlePositionUpdateEvent::text() const {
    return formatted("NeedlePositionUpdateEvent: pos=%.2f min=%.2f max=%.2f active=%s", position, currentMinAngle,
                     currentMaxAngle, isActive ? "True" : "False");
}

// Goes through the setters, so this event turns dirty if a value differs and stays as it was if
// none does; the other's dirty flag is not copied.
void NeedleAttributesUpdateEvent::set(const NeedleAttributesUpdateEvent& other) {
    setNeedleSpeed(other.needleSpeed);
    setOverPowerNeedleSpeedPercent(other.overPowerNeedleSpeedPercent);
    setOverShootNeedleSpeedAdditive(other.overShootNeedleSpeedAdditive);
}

std::string NeedleAttributesUpdateEvent::text() const {
    return formatted("NeedleAttributesUpdateEvent: needleSpeed=%.2f overShootAdditive=%.2f overPowerPercent=%.2f %s",
                     needleSpeed, overShootNeedleSpeedAdditive, overPowerNeedleSpeedPercent, dirty ? "DIRTY" : "");
}

}
