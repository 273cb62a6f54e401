#include "features/equipment/pins/SpecialPinModalController.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/PinServiceApi.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<SpecialPinModalController> specialPinModalControllerClass("SpecialPinModalController");
const ViewExample specialPinExample(specialPinModal,
                                    [] { return ViewData(SpecialPinLoadData{.pinCount = 3, .allowSelect = true}); });

}

void SpecialPinModalController::describe(Fields<SpecialPinModalController>& f) {
    using C = SpecialPinModalController;
    f.inherit<UIScreen>();
    f("titleText", &C::titleText), f("bodyText", &C::bodyText), f("quantityText", &C::quantityText);
    f("pinImage", &C::pinImage), f("startButton", &C::startButton), f("stopButton", &C::stopButton);
    f.method("onMainButton", &C::onMainButton);
}

void SpecialPinModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    const auto* opened = data.as<LoadData>();
    if (!opened) return loadPromise.reject(std::invalid_argument("There is no pin to show"));
    pinData = *opened;
    const std::string pin = inLowerCase(enumText(pinData.specialPinType));
    const char* situation = !pinData.allowSelect ? "" : pinData.isPracticeEnabled ? "stop" : "start";
    titleText->setText(translate("pins", "special." + pin));
    bodyText->setText(translate("pins", std::string("special.desc") + situation + "." + pin));
    quantityText->setText(
        translate("pins", "quantity", {{"value", toText(pinData.pinCount, NumberFormat::Thousands)}}));
    (void)pinImage->setResourceImageDefaultOnFail(PinServiceApi::getSpecialPinPath(pinData.specialPinType));
    startButton->setActive(pinData.allowSelect && !pinData.isPracticeEnabled);
    stopButton->setActive(pinData.allowSelect && pinData.isPracticeEnabled);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void SpecialPinModalController::onMainButton() {
    mainButtonUsed = true;
    dismiss();
}

void SpecialPinModalController::closed() { pinData.onEnterPromise.resolveIfPending(mainButtonUsed); }
void SpecialPinModalController::dismiss() {
    closed();
    UIScreen::dismiss();
}

}
