/*
 * Queues notices from two events and shows them one at a time. `add` starts the chain when nothing
 * is shown, and each notice's promise calls `showNext` when it resolves, until the queue is empty
 * and `isShown` drops to false.
 */
#include "features/equipment/PinNotices.h"

#include "assets/BlueprintPaths.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<PinNotices> pinNoticesClass("Game.PinNotices");

void PinNotices::created() {
    SceneBehaviourSingleton::created();
    hear<PropPinConclusionEvent>(this, [this](const PropPinConclusionEvent& event) {
        for (const PropPinResult& result : event.completedProps) {
            const auto pin = getService<InventoryServiceApi>().getPinProgressionItem(result.pinId);
            // A missing pin or one of another kind gives a null pointer here and gets no notice.
            if (auto prop = std::dynamic_pointer_cast<PropPinProgressionItem>(pin))
                add({.propPin = std::move(prop), .completeData = result});
        }
    });
    hear<MasteryPinConsumedDisplayEvent>(this, [this](const MasteryPinConsumedDisplayEvent& event) {
        add({.masteryPinConsumed = event.notificationEntry});
    });
}

void PinNotices::add(PinPropConclusionLoadData notice) {
    waiting.push_back(std::move(notice));
    if (!isShown) showNext();
}

void PinNotices::showNext() {
    isShown = !waiting.empty();
    if (!isShown) return;
    PinPropConclusionLoadData notice = std::move(waiting.front());
    waiting.pop_front();
    const Promise<> isOver("notice of a pin");
    notice.dismissPromise = isOver;
    isOver.then(this, [this] { showNext(); });
    UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::PinPropConclusionNotificationModal, LayerType::Notification,
                            std::move(notice))
        .catchError(this, [isOver](const Failure&) {
            // A view that failed to load may never resolve the promise, and then `isShown` would
            // stay true and the queue would stop. The copy is needed because the captured promise
            // is const.
            if (isOver.isPending()) Promise<>(isOver).resolve();
        });
}

}
