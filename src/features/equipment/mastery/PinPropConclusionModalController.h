#pragma once
#include "engine/interface/Label.h"
#include "features/equipment/mastery/PinPropConclusionLoadData.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A notice that closes by itself: what a prop pin has brought, or what the mastery pins have added that were used.
class PinPropConclusionModalController : public UIScreen {
public:
    static constexpr Seconds shownFor = 3s;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    void closed() override;
    static void describe(Fields<PinPropConclusionModalController>& f);

private:
    void showPropPin();
    void showMasteryPin();

    std::shared_ptr<PinPropConclusionLoadData> loadData;
    Event<> onStateSuccess, onStateFail;
    Ref<Label> titleText, descriptionText;
};

}
