#pragma once
#include "features/store/MysteryBoxSlotApi.h"
#include "play/ui/TutorialBox.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/SpotlightController.h"

namespace Game {

struct FTUEStep;

// Asks the player to tap one of his bags: all but that is dark, and takes no touch. It closes when he has done so, or
// when the bag is out of sight.
class TapMysteryBagFTUEController : public UIScreen {
public:
    struct LoadData {
        Ref<MysteryBoxSlotApi> mysteryBoxSlot;
        MysteryBoxSlotState state{};  // as the lesson began: what it says depends on that
        std::shared_ptr<MysteryBoxEntry> userEntry;
    };

    void onFtueClick();  // as if the bag itself had been tapped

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
