#include "core/services/ServiceLocator.h"
#include "features/tournaments/challenge/OpenChallenge.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "ui/views/ViewExample.h"

// An example for looking at these views on their own: the first challenge of the game.
namespace Game {

static ViewData exampleChallenge() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    return TournamentInfoVipLoadData{gameData->challenges.begin()->second};
}

static const ViewExample challengeExample(tournamentInfoVipScreen, exampleChallenge);
static const ViewExample challengeLeadersExample(challengeLeadersModal, exampleChallenge);

}
