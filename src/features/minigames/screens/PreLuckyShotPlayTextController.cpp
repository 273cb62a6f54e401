/*
 * Shows a single message handed over by whoever opens the screen, and plays a sound once loading
 * is done. The text is set before the base class goes on loading.
 */
#include "engine/interface/Label.h"
#include "features/minigames/play/PreLuckyShotPlayText.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {

class PreLuckyShotPlayTextController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // With data of another type, the label keeps the text it already has.
        if (const auto* opened = data.as<PreLuckyShotPlayTextLoadData>()) message->setText(opened->message);
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    // The sound waits for this step, so it isn't heard while the screen still loads.
    void afterLoad() override {
        UIScreen::afterLoad();
        UISounds::playSfx("Golf_UI_Lucky_PremiumPrize");
    }
    static void describe(Fields<PreLuckyShotPlayTextController>& f) {
        f.inherit<UIScreen>();
        f("message", &PreLuckyShotPlayTextController::message);
    }

private:
    Ref<Label> message;
};
const ComponentClass<PreLuckyShotPlayTextController> preLuckyShotPlayTextClass("PreLuckyShotPlayTextController");

}

}
