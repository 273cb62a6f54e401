#pragma once
#include "features/store/MysteryBoxSlotApi.h"
#include "play/ui/TutorialBox.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/SpotlightController.h"

namespace Game {

struct FTUEStep;

// Asks the player to tap a bag: everything else is dark and cannot be touched. It closes when the player has tapped the
// bag, or when the bag is out of sight.
class TapMysteryBagFTUEController : public UIScreen {
public:
    struct LoadData {
        Ref<MysteryBoxSlotApi> mysteryBoxSlot;
        MysteryBoxSlotState state{};  // when the lesson began; its text depends on that
        std::shared_ptr<MysteryBoxEntry> userEntry;
    };

    void onFtueClick();  // does the same as a tap on the bag itself

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginShow() override;
    void beginHide() override;
    void update() override;
    static void describe(Fields<TapMysteryBagFTUEController>& f);

private:
    void writeTexts();
    void stepCompleted(const FTUEStep& step);

    LoadData lesson;
    Ref<Element> targetRect;
    Ref<SpotlightController> spotlight;
    Ref<TutorialBox> tutorialBox;
    Ref<Node> hint;
};

}
