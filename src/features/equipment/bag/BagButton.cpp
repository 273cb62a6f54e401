#include "features/equipment/bag/BagButton.h"

#include "app/FlowManager.h"
#include "assets/BlueprintPaths.h"
#include "core/events/Hear.h"
#include "models/UserEvents.h"

namespace Game {

static const ComponentClass<BagButton> bagButtonClass("BagButton");

void BagButton::describe(Fields<BagButton>& f) {
    f("badge", &BagButton::badge);
    f.method("open", &BagButton::open);
}

void BagButton::created() {
    hear<GlobalSettingsUpdatedEvent>(this, [this](const GlobalSettingsUpdatedEvent& event) {
        badge->setActive(event.globalSettings && !event.globalSettings->hasViewedClubBag);
    });
}

void BagButton::open() {
    if (auto* flow = FlowManager::instance())  // which tells the player when there is no way
        flow->loadFrontEndScreen(BlueprintPaths::BagInventoryScreen).catchError([](const Failure&) {});
}

}
