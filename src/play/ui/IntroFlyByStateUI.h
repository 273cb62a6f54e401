#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "play/ui/BaseGameStateUI.h"

namespace Game {

// The caption of the film over a hole. Logo and name come in from above and below, three seconds after the film has
// begun or when the state says so.
class IntroFlyByStateUI : public BaseGameStateUI {
public:
    using BaseGameStateUI::hide;
    using BaseGameStateUI::show;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    void created() override;
    static void describe(Fields<IntroFlyByStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override {}

private:
    void place(float away);  // 0: in sight, 1: outside
    Sequence move(Seconds time, float from, float to);

    Ref<Element> logoContainer, detailsContainer;
    Ref<WebImage> image, courseLogoRect;
    Ref<Label> detailsField, detailsSubField;
    Sequence sequence;
    float away = 1;
    Seconds captionAfter = 3s;
};

}
