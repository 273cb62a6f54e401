#include "core/services/ServiceLocator.h"
#include "features/tournaments/challenge/OpenChallenge.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "ui/views/ViewExample.h"

// The first challenge of the game, for who looks at these views alone.
namespace Game {

static ViewData exampleChallenge() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    return TournamentInfoVipLoadData{gameData->challenges.begin()->second};
}

static const ViewExample challengeExample("Screens/Tournaments/TournamentInfoScreen_VIP", LayerType::Screen,
                                          exampleChallenge);
static const ViewExample challengeLeadersExample("Modals/Tournaments/ChallengeLeadersModal", LayerType::Popups,
                                                 exampleChallenge);

}
