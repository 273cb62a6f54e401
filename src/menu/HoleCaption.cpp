/*
 * Writes the course, hole, par and a tip on a loading screen, taken from GolfGameSettings. show()
 * runs at the start and again in each frame, and sets the labels anew only when the course or the
 * hole has changed.
 */
#include "menu/HoleCaption.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "models/GameDataServiceApi.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

static const ComponentClass<HoleCaption> holeCaptionClass("HoleCaption");

static constexpr int tips = 6;  // loading.tip-1 and so on

void HoleCaption::describe(Fields<HoleCaption>& f) {
    f("courseLabel", &HoleCaption::courseLabel);
    f("holeLabel", &HoleCaption::holeLabel);
    f("parLabel", &HoleCaption::parLabel);
    f("tipLabel", &HoleCaption::tipLabel);
}

// Empty if the services or the game data are not there yet, or if no course has this asset.
static std::string courseNameOf(const std::string& asset) {
    const auto* services = ServiceLocator::instance();
    const auto gameData = services && services->hasService<GameDataServiceApi>()
                              ? services->getService<GameDataServiceApi>().getCachedGlobalGameData()
                              : nullptr;
    if (gameData)
        for (auto& [id, course] : gameData->courseConfig)
            if (course->asset == asset) return course->getName();
    return {};
}

void HoleCaption::show() {
    const auto* settings = GolfGameSettings::instance();
    // Hole number 0 means that no hole is set, so the labels stay as they are.
    if (!settings || settings->currentHoleNumber == 0) return;
    const std::string hole = std::to_string(settings->currentHoleNumber);
    const std::string name = settings->currentCourseAssetName + "/" + hole;
    if (std::exchange(shown, name) == name) return;
    courseLabel->setText(courseNameOf(settings->currentCourseAssetName));
    holeLabel->setText(translate("loading", "hole", {{"hole", hole}}));
    parLabel->setText(translate("loading", "par", {{"par", std::to_string(settings->currentHolePar)}}));
    // The same hole has the same tip each time: hole 4 gives tip-5, and hole 6 starts over with
    // tip-1.
    tipLabel->setText(translate("loading", "tip-" + std::to_string(settings->currentHoleNumber % tips + 1)));
}

}
