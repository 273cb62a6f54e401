#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

using namespace engine;

class Hole;

// Takes the player from the end of the start-up to what comes next. Until there is a menu, that is a hole from its tee.
class FlowManager : public SceneBehaviourSingleton<FlowManager> {
public:
    bool downloadingAssets() const { return isDownloading; }
    float loadingPercent() const { return percent; }  // since the start-up; 100 when there is something to see

    void started() override;
    void removeSplash();

private:
    void handleLoadingComplete();
    Routine showFirstHole();
    void fetchContentAnew();

    bool isDownloading = false;
    float percent = 0;
};
}
