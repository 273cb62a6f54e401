#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Element.h"
#include "engine/tween/Tween.h"
#include "features/store/BagOpening.h"
#include "features/store/MysteryBoxSlotApi.h"
#include "ui/views/UIView.h"

namespace Game {

using namespace engine;

// One of the parts of a bar that fills with pins won.
class PinChestSegment : public Component {
public:
    void fillSegment();  // pops up, unless it is full already
    void emptySegment();
    bool isFilled() const { return filled; }
    void created() override { filledSegment->node().setActive(false); }
    static void describe(Fields<PinChestSegment>& f);

private:
    Ref<Element> filledSegment;
    Sequence sequence;
    bool filled = false;
};

// The chest that fills with the pins won in matches, one segment for each. When it is full, it is a
// button that opens it.
class PinsEarnedMysteryBox : public UIView, public PinChestApi {
public:
    bool getIsClaimable() const override { return isClaimable; }
    Event<bool> onClaimUpdate;  // whether it can be opened; sent after each change of what is shown

    // Adds the pin that has just been won, so that the player sees it fill its segment.
    void manualAddPin();
    void removeLastPin() override;
    void onButtonPressed();
    void updateUI() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<PinsEarnedMysteryBox>& f);

private:
    int pinsEarned() const;
    std::vector<Ref<PinChestSegment>> pins;  // in the order in which they fill
    bool isClaimable = false;
    BagOpening opening;

    Ref<Button> button;
    Ref<Node> claimReward, segments;
    BlueprintRef segment;
};

}
