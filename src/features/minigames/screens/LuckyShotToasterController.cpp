/*
 * Shows how many lucky shots are left and starts the game on a tap. Every periodic ping fetches
 * the current state and writes the labels again, so no count is stored here. A tap first brings
 * the hole, and the game mode is loaded only when that has succeeded.
 */
#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "engine/interface/Label.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/minigames/screens/MiniGameNow.h"
#include "net/PeriodicPing.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIView.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

namespace {

// The button in the main menu that leads to the lucky shot, as long as that is the only small game.
class LuckyShotToasterController final : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUIAndState(); });
        // Called once directly, so that the labels do not wait for the first ping.
        updateUIAndState();
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    void onPressed() {
        const auto now = MiniGameNow::of(MiniGames::LUCKY_SHOT);
        if (!now) return;
        const auto ready = now->bringHole(*downloadBar);
        // Asked only after bringHole(), which is given the bar and may turn it on.
        texts->setActive(!downloadBar->node().isActive());  // it shows in their place
        ready.then(this, [] { FlowManager::instance()->loadGameMode(luckyShotGameMode); })
            .finally(this, [this] { texts->setActive(true); })
            .orTold();
    }

    static void describe(Fields<LuckyShotToasterController>& f) {
        using T = LuckyShotToasterController;
        f.inherit<UIView>();
        f("texts", &T::texts), f("subText", &T::subText), f("growl", &T::growl), f("growlLabel", &T::growlLabel);
        f("downloadBar", &T::downloadBar);
        f.method("onPressed", &T::onPressed);
    }

private:
    void updateUIAndState() {
        const auto now = MiniGameNow::of(MiniGames::LUCKY_SHOT);
        // With no lucky shot to be had, the labels keep what they showed last.
        if (!now) return;
        const int shots = now->shots.shotsRemaining();
        growl->setActive(shots > 0);
        // Written even at 0, when the growl is hidden, so that no old number is there when it
        // appears again.
        growlLabel->setText(toText(shots, NumberFormat::Thousands));
        subText->setText(freeShotsOrTime(now->shots.freeShotsRemaining, now->shots.eventEndTime));
    }

    Ref<Node> texts, growl;
    Ref<Label> subText, growlLabel;
    Ref<DownloadBarController> downloadBar;
};
const ComponentClass<LuckyShotToasterController> luckyShotToasterClass("LuckyShotToasterController");

}

}
