#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "features/store/BagOpening.h"
#include "models/GlobalGameData.h"

namespace Game {

// One of the rewards that are earned by watching films, one after the other.
class FreeRewardItem : public Component {
public:
    enum class Turn { Watched, Next, Later };
    Event<> onLocked, onWatch, onWatched;  // how it looks: a later reward, the next one, one that was earned

    // Where no film can be shown, each reward looks like a later one.
    void setupItem(Turn wanted, const std::optional<RewardItem>& item, const GlobalGameData::PlacementData* place,
                   bool isReady);
    void onWatchBtn();
    static void describe(Fields<FreeRewardItem>& f);

private:
    void updateButton();
    void showReward();
    std::string showBag();  // returns its name
    Promise<bool> isAdReady() const;
    void setWatching(bool isNow);
    void end(const AdResult& film, Instant started);
    void claim(Instant started);

    RewardItem reward;
    std::string placement;
    Turn turn = Turn::Later;
    bool isFilmReady = false;
    bool isWatching = false;  // until the reward is claimed
    BagOpening opening;

    Ref<Label> rewardName, rewardLabel, rewardQty;
    Ref<Button> watchButton;
    Ref<WebImage> icon;
};

}
