#pragma once
#include "app/StartupManager.h"
#include "net/services/RuntimeConfigService.h"

namespace Game {

// Names the managers and services that belong to no feature, in any order. Features name their own (FeatureStart.h).
class GameStartupManager : public StartupManager {
public:
    static GameStartupManager* instance() { return dynamic_cast<GameStartupManager*>(StartupManager::instance()); }

    // Both are set by the code that adds this manager, before it starts.
    std::shared_ptr<RuntimeConfigService> runtimeConfigService;  // already has its configuration
    // Shows the splash until there is something else to see.
    Ref<Node> tempCanvas;
    void mainMenuDidShow() { raiseOnGameReady(); }

protected:
    void created() override;
    CrashManager::LoadData getCrashManagerLoadData() override;
    void preInitialize() override {}
    void addManagers() override;
    void registerServices() override;
    void handleLoadingComplete() override;
    void showFatalOutOfSpaceMessage(const Failure& failure) override;

private:
    void addFeatures();
};
}
