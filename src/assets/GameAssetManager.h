#pragma once
#include "assets/AssetManager.h"

namespace Game {

struct GlobalGameData;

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

// Connects the courses with the asset manager. When a hole is loaded in the background, its shapes are built on other
// threads.
void connectCourses(AssetManager& manager);

// The assets of the balls that do not come with the game, in the order in which players get to know them.
std::vector<std::string> ballAssets(const GlobalGameData& gameData);

}
