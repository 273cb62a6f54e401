#include "features/h2h/results/HoleResultsScreenController.h"

#include "features/h2h/results/ResultSounds.h"
#include "presentation/audio/SoundComponents.h"

namespace Game {

static const ComponentClass<HoleResultsScreenController> holeResultsScreenClass("HoleResultsScreenController");

void HoleResultsScreenController::describe(Fields<HoleResultsScreenController>& f) {
    f.inherit<UIScreen>();
    f("players", &HoleResultsScreenController::players), f("tourSign", &HoleResultsScreenController::tourSign);
    f("holeLabel", &HoleResultsScreenController::holeLabel);
    f("chatButton", &HoleResultsScreenController::chatButton);
    f.method("onChat", &HoleResultsScreenController::onChat);
}

void HoleResultsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    if (const auto* given = data.as<HoleResultsData>(); given && given->state) {
        const H2HMatchSession& match = given->state->getMatchSession();
        addLoadDependency(players->show(match));
        holeLabel->setText(MatchupRows::holeOf(match));
        tourSign->show(match.h2hConfig);
        chatButton->node().setActive(!match.isInTutorial && !match.matchInfo->chatChannelId.empty());
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void HoleResultsScreenController::beginShow() {
    UIScreen::beginShow();
    playResult(this, h2HRewardsDefn::PlacementType::TIED);
    ScreenMusic::play(SoundClipTypes::PG_MusicLoop);
}
void HoleResultsScreenController::beginHide() {
    UIScreen::beginHide();
    ScreenMusic::play(SoundClipTypes::GP_MusicLoop);
}

}
