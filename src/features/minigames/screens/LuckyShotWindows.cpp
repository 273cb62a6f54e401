/*
 * Holds two windows of the lucky shot: an announcement whose button starts the game, and a short
 * text with a sound. The announcement reports to its opener through the dismissPromise in its load
 * data. The answer is true once the hole is there and the game is about to load, and false if the
 * window is unloaded without that.
 */
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Label.h"
#include "features/minigames/LuckyShotMOTD.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/minigames/screens/MiniGameNow.h"
#include "ui/theme/UISounds.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

class LuckyShotMOTDModalController : public UIScreen {
public:
    void onButton() {
        const auto now = MiniGameNow::of(MiniGames::LUCKY_SHOT);
        // The event may have ended while the window was open. The window then just closes, and
        // afterUnload() gives the answer false.
        if (!now) return dismiss();
        now->bringHole(*downloadBar)
            .then(this,
                  [this] {
                      // Has to come before the game mode is loaded. If loading it unloads this
                      // window, afterUnload() would otherwise be first with its false.
                      settle(true);
                      FlowManager::instance()->loadGameMode(luckyShotGameMode);
                  })
            .orTold();  // the player was told
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        auto& luckyShot = getService<LuckyShotServiceApi>();
        if (!luckyShot.getCurrentLuckyShotEventData())
            return loadPromise.reject(NonFatalException("Dont have any lucky shot config!"));
        // Checked apart from the config, because an event can be there without being active.
        if (!luckyShot.isLuckyShotActive()) return loadPromise.reject(NonFatalException("Lucky shot is not active."));
        // Shared, because the promise inside is needed until the window is unloaded. Empty texts
        // leave the labels as they are.
        loadData = data.shared<LuckyShotMOTDLoadData>();
        if (loadData && !loadData->description.empty()) descriptionLabel->setText(loadData->description);
        if (loadData && !loadData->buttonText.empty()) buttonLabel->setText(loadData->buttonText);
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void afterUnload() override {
        // Runs on every unload, also after the player has chosen to play.
        settle(false);
        UIScreen::afterUnload();
    }
    static void describe(Fields<LuckyShotMOTDModalController>& f) {
        using M = LuckyShotMOTDModalController;
        f.inherit<UIScreen>();
        f("descriptionLabel", &M::descriptionLabel), f("buttonLabel", &M::buttonLabel);
        f("downloadBar", &M::downloadBar);
        f.method("onButton", &M::onButton);
    }

private:
    void settle(bool plays) {
        // Only a pending promise is resolved, so the first answer stands and a later false cannot
        // replace a true. Without load data there is nobody to tell.
        if (loadData) loadData->dismissPromise.resolveIfPending(plays);
    }

    std::shared_ptr<LuckyShotMOTDLoadData> loadData;
    Ref<Label> descriptionLabel, buttonLabel;
    Ref<DownloadBarController> downloadBar;
};
static const ComponentClass<LuckyShotMOTDModalController> luckyShotMOTDClass("LuckyShotMOTDModalController");

// The example opens with empty load data, so the labels show their own texts.
static const ViewExample luckyShotMOTDExample(luckyShotMotd, [] { return ViewData(LuckyShotMOTDLoadData()); });

class PreLuckyShotPlayTextController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // The text is set before the base class goes on with the load. Without data the label
        // keeps its own text.
        if (const auto* opened = data.as<PreLuckyShotPlayTextLoadData>()) message->setText(opened->message);
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void afterLoad() override {
        UIScreen::afterLoad();
        // Played after the load and not at its beginning, so that a window that fails to load
        // makes no sound.
        UISounds::playSfx("Golf_UI_Lucky_PremiumPrize");
    }
    static void describe(Fields<PreLuckyShotPlayTextController>& f) {
        f.inherit<UIScreen>();
        f("message", &PreLuckyShotPlayTextController::message);
    }

private:
    Ref<Label> message;
};
static const ComponentClass<PreLuckyShotPlayTextController> preLuckyShotPlayTextClass("PreLuckyShotPlayTextController");

}
