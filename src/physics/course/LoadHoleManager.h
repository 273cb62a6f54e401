#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "physics/course/Hole.h"

namespace Game {

// The release of the content from which holes are loaded. What has begun is played to its end on the ground on which it
// began. A part of the world.
struct HoleRelease {
    int manifestId = 0;                              // of the hole that was chosen last; 0: the newest that is known
    std::function<Promise<>(int manifestId)> bring;  // set by the asset manager
};

// For the next hole that is loaded: a mode says which one it is, and from which release if something else decides that.
void chooseHole(const std::string& courseAssetName, int holeNumber, int manifestId = 0);

// Turns the name of a course and the number of a hole into a hole in the scene. One load at a time.
class LoadHoleManager : public SceneBehaviourSingleton<LoadHoleManager> {
public:
    using Callback = std::function<void(bool success, Hole* hole)>;

    // Ends when the load has called back. It calls back exactly once, also when the hole's download was aborted. Only
    // after a failed download is the player told, and play ends.
    Routine load(bool bypassAssetBundles, std::string course, int holeNumber, Callback callback);
    static std::string constructHolePath(bool bypassAssetBundles, const std::string& course, int hole);

private:
    void startLoading(const std::string& path);
    void handleLoadComplete(Node* instance);
    void report(bool success, Hole* hole);

    int loads = 0;  // so that a late answer of an abandoned load is known
    bool loadComplete = true;
    Callback callback;
};

}
