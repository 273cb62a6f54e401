#include "features/equipment/bag/BagButton.h"

#include "app/FlowManager.h"
#include "assets/BlueprintPaths.h"
#include "core/events/Hear.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/tween/Tween.h"
#include "models/UserEvents.h"

namespace Game {

namespace {
const ComponentClass<BagButton> bagButtonClass("BagButton");
constexpr Seconds untilHomeRests = 1s;
}

void BagButton::describe(Fields<BagButton>& f) {
    f("badge", &BagButton::badge);
    f.method("open", &BagButton::open);
}

void BagButton::created() {
    hear<GlobalSettingsUpdatedEvent>(this, [this](const GlobalSettingsUpdatedEvent& event) {
        badge->setActive(event.globalSettings && !event.globalSettings->hasViewedClubBag);
    });
    // Beside the frames, so that the bag is there at once when it is tapped.
    callLater(this, untilHomeRests, [this] {
        if (!world().part<Blueprints>().isPreview)
            (void)world().part<Blueprints>().readAhead({BlueprintPaths::BagInventoryScreen});
    });
}

void BagButton::open() {
    if (auto* flow = FlowManager::instance())  // which tells the player when there is no way
        flow->loadFrontEndScreen(BlueprintPaths::BagInventoryScreen).catchError([](const Failure&) {});
}

}
