/*
 * Lets a blueprint button open the store; the tap is posted to analytics first, so it is counted
 * even when there is no FlowManager to open anything.
 */
#include "app/FlowManager.h"
#include "core/AnalyticsServiceApi.h"
#include "engine/world/Component.h"

namespace Game {

namespace {

// A button that leads to the store: Components/StoreButton.
struct StoreEntry final : Component {
    void openStore() {
        AnalyticsUtils::post("enter-menu", {{"MENU", "store"}});
        if (auto* flow = FlowManager::instance()) flow->openStore();
    }
    static void describe(Fields<StoreEntry>& f) { f.method("openStore", &StoreEntry::openStore); }
};
const ComponentClass<StoreEntry> storeEntryClass("StoreEntry");

}

}
