/*
 * Turns two kinds of events into entries of the waiting list that the base class keeps. Concluded
 * props give one notice per result, and a consumed mastery pin gives one notice of its own.
 */
#include "features/equipment/service/PinNotices.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"

namespace Game {

static const ComponentClass<PinNotices> pinNoticesClass("Game.PinNotices");

void PinNotices::created() {
    SceneBehaviourSingleton::created();
    hear<PropPinConclusionEvent>(this, [this](const PropPinConclusionEvent& event) {
        for (const PropPinResult& result : event.completedProps) {
            const auto pin = getService<InventoryServiceApi>().getPinProgressionItem(result.pinId);
            auto prop = std::dynamic_pointer_cast<PropPinProgressionItem>(pin);
            // The cast yields null both for an id without a progression item and for a pin of
            // another kind; neither gets a notice.
            if (!prop) continue;
            auto& notice = *waiting.emplace_back(std::make_shared<PinPropConclusionLoadData>());
            notice.propPin = std::move(prop), notice.completeData = result;
        }
    });
    hear<MasteryPinConsumedDisplayEvent>(this, [this](const MasteryPinConsumedDisplayEvent& event) {
        // Only this field is filled, so the prop pin stays unset and tells the two kinds of notice
        // apart.
        waiting.emplace_back(std::make_shared<PinPropConclusionLoadData>())->masteryPinConsumed =
            event.notificationEntry;
    });
}

}
