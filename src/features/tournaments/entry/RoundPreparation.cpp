/*
 * Prepares a round in two independent steps: it hands the holes of a stage to the download bar,
 * and asks players who are short of time whether they want to go on. Both answer by a promise, on
 * which the caller chains the next step.
 */
#include "features/tournaments/entry/RoundPreparation.h"

#include "core/text/Translation.h"
#include "ui/views/UIManager.h"

namespace Game {

static constexpr Duration littleTime = std::chrono::minutes(60);

Promise<> bringHoles(const TournamentConfigItem::DivisionStageConfig& stage, DownloadBarController& bar,
                     Node& whileDownloading) {
    std::vector<DownloadBarController::CourseHoleInfo> holes;
    // Holes without a configItem are left out, since the asset is read from it.
    for (const auto& hole : stage.holeInfo)
        if (hole.configItem) holes.push_back({hole.configItem->asset, hole.hole});
    return bar.bringHoles(holes, whileDownloading);
}

Promise<bool> acceptsTimeLeft(Duration left) {
    // Exactly 60 minutes still brings the warning, and so does a negative rest; 61 minutes pass
    // without a window.
    if (left > littleTime) return Promise<bool>::resolved(true);
    auto warning = std::make_shared<GenericModalData>(translate("battle", "alert-warning-title"),
                                                      translate("tournaments", "alert-ending-soon"), true,
                                                      SoundClipTypes::popupEnterNegative);
    warning->isWarning = true;
    warning->addButton("ENTER", translate("tournaments", "play-round"));
    warning->addButton("CANCEL", translate("common", "cancel"), ActionType::REJECT);
    return UIManager::instance()->openGenericPopup(warning).then(
        [](const std::optional<std::string>& answer) { return answer == "ENTER"; });
}

}
