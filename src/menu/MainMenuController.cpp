#include "menu/MainMenuController.h"

#include "app/FlowManager.h"
#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "models/GameDataServiceApi.h"
#include "ui/localization/LocManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<MainMenuController> mainMenuClass("MainMenuController");

void MainMenuController::describe(Fields<MainMenuController>& f) {
    f.inherit<UIScreen>();
    f("courseLabel", &MainMenuController::courseLabel);
    f("holeLabel", &MainMenuController::holeLabel);
    f("practiceButton", &MainMenuController::practiceButton);
    f("bags", &MainMenuController::bags);
    f.method("onPlayGolf", &MainMenuController::onPlayGolf);
    f.method("onPractice", &MainMenuController::onPractice);
}

void MainMenuController::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    if (const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData())
        next = HoleToPlay::next(world(), *gameData);
    localizeText();
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { localizeText(); });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void MainMenuController::didShow() {
    UIScreen::didShow();
    lessons.emplace(*bags);
    lessons->ready().then(&*lessons, [this] { lessons->begin(); });
}
void MainMenuController::beginHide() {
    UIScreen::beginHide();
    lessons.reset();
}

void MainMenuController::localizeText() {
    practiceButton->setInteractable(next.has_value());
    if (!next) return;
    courseLabel->setText(next->courseName);
    holeLabel->setText(translate("menu", "practice") + ": " +
                       translate("menu", "hole-and-par",
                                 {{"hole", std::to_string(next->hole)}, {"par", std::to_string(next->par)}}));
}

void MainMenuController::onPlayGolf() {
    UIManager::instance()->loadViewIntoLayer(BlueprintPaths::TourSelectionScreen, LayerType::Screen);
}

void MainMenuController::onPractice() {
    if (!next) return;
    next->choose();
    FlowManager::instance()->loadGameMode(BlueprintPaths::TestSinglePlayerGameMode);
}

}
