/*
 * Registers the matches feature, which adds MatchService to the game as MatchServiceApi.
 */
#include "app/FeatureStart.h"
#include "features/matches/service/MatchService.h"

namespace Game {

const Feature matchesFeature("matches", [](FeatureStart& game) { game.addService<MatchServiceApi, MatchService>(); });
}
