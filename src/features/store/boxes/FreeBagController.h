#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/store/BagOpening.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "ui/views/UIView.h"

namespace Game {

// The free bag: the flag that opens it, or the time until the next one. Components/FreeBag is its card.
class FreeBagController : public UIView {
public:
    bool getIsClaimable() const { return isClaimable; }
    Event<bool> onClaimUpdate;  // the bag can be opened now, or no longer

    void onButtonPressed();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<FreeBagController>& f);

private:
    void updateUI();
    MysteryBoxServiceApi::Entry bronzeBag;
    bool isClaimable = false;
    BagOpening opening;

    Ref<Button> claimReward;
    Ref<Node> timer;
    Ref<Label> timerText, captionLabel;
};

}
