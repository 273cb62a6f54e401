/*
 * Builds the choice of game modes and prepares one hole for practice. `beginLoad` puts that hole
 * into `next`, which `localizeText` and `onPractice` both read, so the label and the game that
 * starts concern the same hole. The lock taken at the start of `beginLoad` is held until
 * `afterLoad`.
 */
#include "menu/ModeSelectScreenController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/h2h/MatchScreens.h"
#include "menu/MenuEntries.h"
#include "models/GameDataServiceApi.h"
#include "presentation/audio/RadioManager.h"
#include "ui/localization/LocManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ModeSelectScreenController> modeSelectClass("ModeSelectScreenController");

void ModeSelectScreenController::describe(Fields<ModeSelectScreenController>& f) {
    using M = ModeSelectScreenController;
    f.inherit<MenuScreen>();
    f("modes", &M::modes), f("practiceLabel", &M::practiceLabel);
    f("practiceButton", &M::practiceButton);
    f.method("onHeadToHeadPress", &M::onHeadToHeadPress);
    f.method("onPractice", &M::onPractice);
}

void ModeSelectScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    loading = InputLock("PG_LOCK", false);
    // The entries stay from one visit to the next, so building them again would show each one
    // twice. If none is wanted, `buildWidgets` returns 0 and the group is switched off. It then
    // still has no children, so the next load asks the entries again.
    if (modes->children().empty())  // else the screen comes back
        modes->setActive(buildWidgets(*modes, MenuEntries::Place::Modes) > 0);
    // Must come before `localizeText`, which reads `next`. Without cached game data `next` keeps
    // the value it had, which is empty on the first load.
    if (const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData())
        next = HoleToPlay::next(world(), *gameData);
    localizeText();
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { localizeText(); });
    MenuScreen::beginLoad(loadPromise, data, restoreState);
    if (auto* radio = RadioManager::instance()) radio->stopRadio();
    AnalyticsUtils::post("enter-menu", {{"MENU", "PLAY_GOLF"}});
}

// The lock ends here, or with the screen if that fails to load.
void ModeSelectScreenController::afterLoad() {
    loading.release();
    MenuScreen::afterLoad();
}

void ModeSelectScreenController::localizeText() {
    practiceButton->setInteractable(next.has_value());
    // Without a hole the label keeps its text and only the button is disabled.
    if (!next) return;
    // The finished text for hole and par becomes the {hole} of the outer text, so each language
    // can order both parts in its own way.
    const std::string hole =
        translate("menu", "hole-and-par", {{"hole", std::to_string(next->hole)}, {"par", std::to_string(next->par)}});
    practiceLabel->setText(translate("game", "match.hole", {{"course", next->courseName}, {"hole", hole}}));
}

void ModeSelectScreenController::onHeadToHeadPress() {
    openWindow(tourSelectionScreen);
    AnalyticsUtils::post("enter-menu", {{"MENU", "H2H"}});
}

void ModeSelectScreenController::onPractice() {
    if (!next) return;
    // The game mode is loaded without being told a hole, so the choice has to be made before it.
    next->choose();
    FlowManager::instance()->loadGameMode(testSinglePlayerGameMode);
}

}
