#pragma once
#include "app/FlowManager.h"

namespace Game {

// Takes the player from the end of the start-up to what comes next. Until there is a menu, that is a hole from its tee.
class GameFlowManager final : public FlowManager {
public:
    bool downloadingAssets() const override { return isDownloading; }
    float loadingPercent() const override { return percent; }
    Promise<> downloadInitialAssets() override;

    void started() override;

private:
    void handleLoadingComplete();
    Promise<> download(const std::vector<std::string>& assetPaths);
    Routine showFirstHole();
    void showFirstView();
    void isReady();
    void fetchContentAnew();
    void removeSplash();

    bool isDownloading = false;
    float percent = 0;
};

}
