#include "app/CoreSystemsManager.h"

#include "assets/AssetManager.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "ui/localization/LocManager.h"

namespace Game {

static const ComponentClass<CoreSystemsManager> coreSystemsManagerClass("Game.CoreSystemsManager");

void CoreSystemsManager::created() {
    SceneBehaviourSingleton::created();
    StartupInitializerManager::instance()->addInitializer<ServiceLocator, AssetManager, LocManager>(
        this, &CoreSystemsManager::startupInitializer);
}

}
