#include "app/FeatureStart.h"
#include "features/matches/service/MatchService.h"

namespace Game {

void FeatureStart::matches() { services.registerService<MatchServiceApi>(std::make_shared<MatchService>()); }

}
