#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "physics/course/Hole.h"

namespace Game {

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
