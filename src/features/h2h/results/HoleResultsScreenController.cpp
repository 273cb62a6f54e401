#include "features/h2h/results/HoleResultsScreenController.h"

#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<HoleResultsScreenController> holeResultsScreenClass("HoleResultsScreenController");

void HoleResultsScreenController::describe(Fields<HoleResultsScreenController>& f) {
    f.inherit<UIScreen>();
    f("players", &HoleResultsScreenController::players);
}

void HoleResultsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    if (const auto* given = data.as<HoleResultsData>(); given && given->state)
        addLoadDependency(players->show(given->state->getMatchSession()));
    GameSoundManager::play(SoundClipTypes::PG_Tie);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

}
