/*
 * Shows or hides the filled part of one segment, with a pop on filling that grows from 0.8 to 1.1
 * and settles at 1 within 0.6 seconds.
 */
#include "features/equipment/PinChestSegment.h"

namespace Game {

namespace {
const ComponentClass<PinChestSegment> pinChestSegmentClass("PinChestSegment");
constexpr float smallest = 0.8f, largest = 1.1f;
constexpr Seconds eachWay = 0.3s;
}

void PinChestSegment::describe(Fields<PinChestSegment>& f) { f("filledSegment", &PinChestSegment::filledSegment); }

void PinChestSegment::emptySegment() {
    filled = false;
    sequence.kill();
    filledSegment->node().setActive(false);
}

void PinChestSegment::fillSegment() {
    // A segment that is filled already returns here, so repeated calls don't restart the pop.
    if (std::exchange(filled, true)) return;
    Node& full = filledSegment->node();
    auto grow = [this, &full](float from, float to) {
        return tween(this, from, to, eachWay, [&full](float size) { full.setLocalScale(Vec3(size)); })
            .ease(Ease::outCubic);
    };
    full.setActive(true);
    full.setLocalScale(Vec3(smallest));
    // Ends an older pop, so that two never set the scale at once.
    sequence.kill();
    sequence = Sequence();
    sequence.then(grow(smallest, largest)).then(grow(largest, 1)).onRealTime();
}

}
