#pragma once
#include "engine/tween/Tween.h"
#include "play/ui/BaseGameStateUI.h"

namespace engine {
class Label;
}

namespace Game {

// What stays on the screen through the whole of a full shot: a short message from the mode.
class AimSwingStateUI : public BaseGameStateUI {
public:
    Ref<Label> statusLabelText;
    Ref<CanvasGroup> statusPanel;

    void onShotStart() {}
    void onShotEnd() {}
    void showAimSwingStateStatusMessage(const std::string& message);

    static void describe(Fields<AimSwingStateUI>& f);

protected:
    void onEnterState() override {}
    void onExitState() override {}

private:
    Tween status;
};

}
