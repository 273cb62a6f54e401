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

    static bool throwFailIfNoManifest();  // see AssetManager; false while there is none
    static void sendAnalyticsDLCDownloadFailure();
    // Reports a rejected download and tells the player. Does nothing if it was only called off.
    static void downloadBundlesFailed(const Failure& failure);
};

}
