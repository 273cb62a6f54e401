#include "app/CoreSystemsManager.h"

#include "app/StartupInitializerManager.h"
#include "assets/AssetManager.h"
#include "core/services/ServiceLocator.h"
#include "ui/localization/LocManager.h"

namespace Game {

static const ComponentClass<CoreSystemsManager> coreSystemsManagerClass("Game.CoreSystemsManager");

void CoreSystemsManager::created() {
    SceneBehaviourSingleton::created();
    Qorvane::StartupInitializerManager::instance()
        ->addInitializer<ServiceLocator, Qorvane::AssetManager, Qorvane::LocManager>(
            this, &CoreSystemsManager::startupInitializer);
}

}
