#include "features/minigames/screens/MiniGamesToasterController.h"

#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/screens/MiniGameNow.h"
#include "features/minigames/screens/MiniGamesScreenController.h"
#include "net/PeriodicPing.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<MiniGamesToasterController> toasterClass("MiniGamesToasterController");

void MiniGamesToasterController::describe(Fields<MiniGamesToasterController>& f) {
    f.inherit<UIView>();
    f("subText", &MiniGamesToasterController::subText);
    f("growl", &MiniGamesToasterController::growl);
    f("growlLabel", &MiniGamesToasterController::growlLabel);
    f.method("onMiniGamesBtn", &MiniGamesToasterController::onMiniGamesBtn);
}

void MiniGamesToasterController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUI(); });
    updateUI();
    UIView::beginLoad(loadPromise, data, restoreState);
}

// The lucky shot is unlocked before mini golf.
void MiniGamesToasterController::updateUI() {
    if (const std::string locked = matchesUntilOpen(QSchoolUnlock::LuckyShot); !locked.empty()) {
        growl->setActive(false);
        return subText->setText(locked);
    }
    int free = 0, all = 0;
    bool canPlay = false;
    std::string pause;
    std::optional<Instant> end;
    for (MiniGames game : {MiniGames::MINI_GOLF, MiniGames::LUCKY_SHOT}) {
        const auto now = MiniGameNow::of(game);
        if (!now) continue;
        end = now->shots.eventEndTime;  // the lucky shot's, if it has one
        if (!now->isOpen()) continue;
        if (const std::string its = now->pause(); !its.empty()) {
            pause = its;
            continue;
        }
        canPlay = true;
        free += now->shots.freeShotsRemaining;
        all += now->shots.shotsRemaining();
    }
    growl->setActive(all > 0);
    growlLabel->setText(toText(all, NumberFormat::Thousands));
    subText->setText(!canPlay && !pause.empty() ? pause : freeShotsOrTime(free, end));
}

void MiniGamesToasterController::onMiniGamesBtn() {
    if (!passesSchool(QSchoolUnlock::LuckyShot)) return;
    openWindow(miniGamesScreen);
}

}
