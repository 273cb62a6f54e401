#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/store/BagOpening.h"
#include "models/GlobalGameData.h"

namespace Game {

// One of the rewards that are earned by watching films.
class FreeRewardItem : public Component {
public:
    Event<> onLocked, onWatch, onWatched;  // how it looks: a later reward, the next one, one that was earned

    void setupItem(bool isServiceReady, bool isLocked, bool isWatched, const std::optional<RewardItem>& reward,
                   const GlobalGameData::PlacementData* placement);
    void onWatchBtn();
    static void describe(Fields<FreeRewardItem>& f);

private:
    void showReward();
    Promise<bool> isAdReady(const std::string& placement) const;
    void claim(Instant started);
    void endWatching();

    std::optional<RewardItem> reward;
    std::string placement;
    bool isLocked = true, isServiceReady = false, isWatching = false;
    BagOpening opening;

    Ref<Label> rewardName, rewardLabel, rewardQty;
    Ref<Button> watchButton;
    Ref<WebImage> icon;
};

}
