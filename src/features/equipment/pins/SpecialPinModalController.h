#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/equipment/PinWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The window about a practice pin: what it is for, and in a tournament the button that starts or ends practice.
class SpecialPinModalController : public UIScreen {
public:
    using LoadData = SpecialPinLoadData;

    void onMainButton();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void dismiss() override;
    void closed() override;
    static void describe(Fields<SpecialPinModalController>& f);

private:
    LoadData pinData;
    bool mainButtonUsed = false;
    Ref<Label> titleText, bodyText, quantityText;
    Ref<WebImage> pinImage;
    Ref<Node> startButton, stopButton;
};

}
