#include "features/tournaments/challenge/OpenChallenge.h"

#include "core/services/ServiceLocator.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

Promise<> openChallenge(ChallengePointer challenge) {
    UIManager& interface = *UIManager::instance();
    interface.getUILayer(LayerType::Popups)->unloadAndHideAllViews().ifPossible();
    // When the player goes from one challenge to the next, the way back stays the same.
    UILayer* screens = interface.getUILayer(LayerType::Screen);
    const std::string* last = screens->getLastViewInHistory();
    if (last && *last == tournamentInfoVipScreen) screens->removeLastViewFromHistory();
    return loadWindow(tournamentInfoVipScreen, {std::move(challenge)}).then([](const Ref<UIView>&) {});
}

// An example for looking at these views on their own: the first challenge of the game.
static ViewData exampleChallenge() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    return TournamentInfoVipLoadData{gameData->challenges.begin()->second};
}

static const ViewExample challengeExample(tournamentInfoVipScreen, exampleChallenge);
static const ViewExample challengeLeadersExample(challengeLeadersModal, exampleChallenge);

}
