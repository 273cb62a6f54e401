#pragma once
#include "assets/AssetManager.h"

namespace Game {

// The asset manager of this game. It knows the game's hosts and build, and what to do when content cannot be had.
class GameAssetManager : public AssetManager {
public:
    static GameAssetManager* instance() { return dynamic_cast<GameAssetManager*>(AssetManager::instance()); }

    void created() override;
    void addInitializer() override;
    Routine startupInitializer() override;

    static bool throwFailIfNoManifest();
    static void sendAnalyticsDLCDownloadFailure();
    static void downloadBundlesFailed(const Failure& failure);  // for rejected downloads; cancelled ones don't count
};
}
