#include "play/ui/AimSwingStateUI.h"

#include "engine/interface/Label.h"

namespace Game {

static const ComponentClass<AimSwingStateUI> aimSwingStateUIClass("AimSwingStateUI");

void AimSwingStateUI::describe(Fields<AimSwingStateUI>& f) {
    f.inherit<UIView>();
    f("statusLabelText", &AimSwingStateUI::statusLabelText);
    f("statusPanel", &AimSwingStateUI::statusPanel);
}

void AimSwingStateUI::showAimSwingStateStatusMessage(const std::string& message) {
    constexpr Seconds fadeIn{0.2}, fadeOut{0.2}, stays{1.3};
    statusLabelText->setText(message);
    statusPanel->fadeTo(1, fadeIn);
    status.kill();
    status = callLater(this, stays, [this, fadeOut] { statusPanel->fadeTo(0, fadeOut); });
    status.onRealTime();
}

}
