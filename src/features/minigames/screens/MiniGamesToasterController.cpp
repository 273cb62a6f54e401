/*
 * Keeps two buttons of the main menu up to date, one for all small games and one for the lucky
 * shot alone. Both redraw when they load and on each ping, so shots and remaining time stay
 * current without any input. They share the rule for the badge and the text from
 * freeShotsOrTime(), so the number and the words beside it agree. The first button opens the list
 * of games, while the second brings the hole itself and goes straight into play.
 */
#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "engine/interface/Label.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/minigames/screens/MiniGameNow.h"
#include "features/minigames/screens/MiniGamesScreenController.h"
#include "net/PeriodicPing.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIView.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// The free ones, as long as the text beside them speaks of these.
static void showShots(Node& badge, Label& number, int free, int all) {
    // The badge depends on all shots, the number on the free ones first: 2 free of 5 shows 2, and
    // 0 free of 3 shows 3.
    badge.setActive(all > 0);
    number.setText(toText(free > 0 ? free : all, NumberFormat::Thousands));
}

// The button in the main menu that leads to the small games, with the number of shots left there.
class MiniGamesToasterController : public UIView {
public:
    void onMiniGamesBtn() {
        // The lucky shot's lock stands for the whole list, as it does in updateUI().
        if (!passesSchool(QSchoolUnlock::LuckyShot)) return;
        openWindow(miniGamesScreen);
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUI(); });
        updateUI();
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<MiniGamesToasterController>& f) {
        f.inherit<UIView>();
        f("subText", &MiniGamesToasterController::subText);
        f("growl", &MiniGamesToasterController::growl);
        f("growlLabel", &MiniGamesToasterController::growlLabel);
        f.method("onMiniGamesBtn", &MiniGamesToasterController::onMiniGamesBtn);
    }

private:
    // The lucky shot is unlocked before mini golf.
    void updateUI() {
        // While the lucky shot is locked, the text says what is still needed, and no event is
        // looked at.
        if (const std::string locked = matchesUntilOpen(QSchoolUnlock::LuckyShot); !locked.empty()) {
            growl->setActive(false);
            return subText->setText(locked);
        }
        int free = 0, all = 0;
        bool canPlay = false;
        std::string pause;
        std::optional<Instant> end;
        // The order matters: end and pause are overwritten on each pass, so what the lucky shot
        // gives replaces what mini golf gave.
        for (MiniGames game : {MiniGames::MINI_GOLF, MiniGames::LUCKY_SHOT}) {
            const auto now = MiniGameNow::of(game);
            if (!now) continue;
            // Taken before the checks below, so that a locked or resting game can still supply the
            // time.
            end = now->shots.eventEndTime;  // the lucky shot's, if it has one
            if (!now->isOpen()) continue;
            if (const std::string its = now->pause(); !its.empty()) {
                pause = its;
                continue;
            }
            // Set even if no shots are left: being open and not at rest is enough, and the text
            // then shows the time instead of a pause.
            canPlay = true;
            free += now->shots.freeShotsRemaining;
            all += now->shots.shotsRemaining();
        }
        showShots(*growl, *growlLabel, free, all);
        // A pause is shown only if no game can be played. If mini golf rests and the lucky shot
        // has 2 free shots, the text speaks of the free shots.
        subText->setText(!canPlay && !pause.empty() ? pause : freeShotsOrTime(free, end));
    }

    Ref<Label> subText;
    Ref<Node> growl;
    Ref<Label> growlLabel;
};
static const ComponentClass<MiniGamesToasterController> toasterClass("MiniGamesToasterController");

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
        const auto ready = now->bringHole(*downloadBar);
        // Has to follow bringHole(), because only then does the bar's state tell whether the texts
        // must make room.
        texts->setActive(!downloadBar->node().isActive());  // it shows in their place
        // The texts come back whether the hole arrived or not; the game mode is loaded only if it
        // did.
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
        // Without an event, the badge and the text stay as they were last drawn.
        if (!now) return;
        showShots(*growl, *growlLabel, now->shots.freeShotsRemaining, now->shots.shotsRemaining());
        subText->setText(freeShotsOrTime(now->shots.freeShotsRemaining, now->shots.eventEndTime));
    }

    Ref<Node> texts, growl;
    Ref<Label> subText, growlLabel;
    Ref<DownloadBarController> downloadBar;
};
static const ComponentClass<LuckyShotToasterController> luckyShotToasterClass("LuckyShotToasterController");

}
