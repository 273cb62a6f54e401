#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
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
        updateUIAndState();
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    void onPressed() {
        const auto now = MiniGameNow::of(MiniGames::LUCKY_SHOT);
        if (!now) return;
        bool isDownloadRequired = false;
        const auto& course = now->config.courseDefn;
        const auto ready =
            downloadBar->downloadCoursesIfNeeded({{course.configItem->asset, course.hole}}, isDownloadRequired);
        texts->setActive(!isDownloadRequired);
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
        if (!now) return;
        const int shots = now->shots.shotsRemaining();
        growl->setActive(shots > 0);
        growlLabel->setText(toText(shots, NumberFormat::Thousands));
        if (now->shots.freeShotsRemaining > 0)
            subText->setText(translate("menu", "mode.label.free-shot-available"));
        else if (const auto end = now->shots.eventEndTime)
            subText->setText(
                translate("menu", "mini-games-left",
                          {{"time", TimeUtilFormatter::timeRemainingFormat(*end - TimeUtil::gameTimeNow())}}));
    }

    Ref<Node> texts, growl;
    Ref<Label> subText, growlLabel;
    Ref<DownloadBarController> downloadBar;
};
const ComponentClass<LuckyShotToasterController> luckyShotToasterClass("LuckyShotToasterController");

}

}
