/*
 * Shows the window about a practice pin and, where the running mode allows it, switches practice
 * on or off. openSpecialPinWindow reads the mode's state once, opens the window with a promise and
 * waits. Closing the window answers whether the main button was used, and only then is the mode
 * switched, so the window itself never touches it.
 */
#include "assets/WebImage.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/PinServiceApi.h"
#include "features/equipment/PinWindows.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

// The window about a practice pin: what it is for, and in a tournament the button that starts or ends practice.
class SpecialPinModalController : public UIScreen {
public:
    using LoadData = SpecialPinLoadData;

    void onMainButton() {
        // Set before dismiss, because dismiss starts with closed, which reports this value.
        mainButtonUsed = true;
        dismiss();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* opened = data.as<LoadData>();
        if (!opened) return loadPromise.reject(std::invalid_argument("There is no pin to show"));
        pinData = *opened;
        const std::string pin = inLowerCase(enumText(pinData.specialPinType));
        // Becomes part of the text's key: with practice running and the button allowed, the key
        // starts with "special.descstop.", and without the button it starts with "special.desc.".
        const char* situation = !pinData.allowSelect ? "" : pinData.isPracticeEnabled ? "stop" : "start";
        titleText->setText(translate("pins", "special." + pin));
        bodyText->setText(translate("pins", std::string("special.desc") + situation + "." + pin));
        quantityText->setText(
            translate("pins", "quantity", {{"value", toText(pinData.pinCount, NumberFormat::Thousands)}}));
        pinImage->setResourceImageDefaultOnFail(PinServiceApi::getSpecialPinPath(pinData.specialPinType));
        // At most one of the two buttons is active, and none without allowSelect.
        startButton->setActive(pinData.allowSelect && !pinData.isPracticeEnabled);
        stopButton->setActive(pinData.allowSelect && pinData.isPracticeEnabled);
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void dismiss() override {
        closed();
        UIScreen::dismiss();
    }

    // Called again, it does nothing, as the promise is then no longer pending.
    void closed() override { pinData.onEnterPromise.resolveIfPending(mainButtonUsed); }

    static void describe(Fields<SpecialPinModalController>& f) {
        using C = SpecialPinModalController;
        f.inherit<UIScreen>();
        f("titleText", &C::titleText), f("bodyText", &C::bodyText), f("quantityText", &C::quantityText);
        f("pinImage", &C::pinImage), f("startButton", &C::startButton), f("stopButton", &C::stopButton);
        f.method("onMainButton", &C::onMainButton);
    }

private:
    LoadData pinData;
    bool mainButtonUsed = false;
    Ref<Label> titleText, bodyText, quantityText;
    Ref<WebImage> pinImage;
    Ref<Node> startButton, stopButton;
};
const ComponentClass<SpecialPinModalController> specialPinModalControllerClass("SpecialPinModalController");

const ViewExample specialPinExample(specialPinModal,
                                    [] { return ViewData(SpecialPinLoadData{.pinCount = 3, .allowSelect = true}); });

}

ViewPromise openSpecialPinWindow(SpecialPin pin, int quantity) {
    auto* interface = UIManager::instance();
    auto* mode = GolfGameModeBaseDriver::running();
    // A mode already in practice passes without being asked canStartPractice, so that practice can
    // be ended too. Without a running mode both values are false, and the window only informs.
    const bool isPractice = mode && mode->isPractice(), canPractice = isPractice || (mode && mode->canStartPractice());
    Promise<bool> chosen("the window about a special pin");
    auto view = openWindow(specialPinModal, {.onEnterPromise = chosen,
                                             .specialPinType = pin,
                                             .pinCount = quantity,
                                             .allowSelect = canPractice,
                                             .isPracticeEnabled = isPractice});
    // Paired with the false published once the promise is answered, whichever way the answer goes.
    eventBus().Publish(PracticePinToggleModelEvent(true));
    // The answer comes later than the opening, so the mode is tested again. The direction comes
    // from isPractice as read at the opening, which matches the button the player saw. A replay is
    // not switched by this tap.
    chosen.then(interface, [mode = Ref(mode), canPractice, isPractice](bool wasSelected) {
        eventBus().Publish(PracticePinToggleModelEvent(false));
        if (wasSelected && canPractice && mode && !GameModeManager::isReplayGameMode(mode.get()))
            lockedWhile("PRACTICE_TOGGLE_LOCK", mode->switchPractice(!isPractice)).catchError(tellFailure);
    });
    return view;
}

}
