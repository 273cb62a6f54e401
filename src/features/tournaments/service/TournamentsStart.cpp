#include "app/FeatureStart.h"
#include "features/tournaments/challenge/ChallengeService.h"
#include "features/tournaments/hub/TournamentMenu.h"
#include "features/tournaments/service/TournamentService.h"

namespace Game {

void FeatureStart::tournaments() {
    services.registerService<TournamentServiceApi>(std::make_shared<TournamentService>());
    services.registerService<ChallengeServiceApi>(std::make_shared<ChallengeService>());
    addTournamentsTo(menu);
}

}
