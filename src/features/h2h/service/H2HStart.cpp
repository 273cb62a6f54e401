#include "app/FeatureStart.h"
#include "features/h2h/service/H2HService.h"
#include "features/h2h/service/MatchService.h"

namespace Game {

void FeatureStart::h2h() {
    services.registerService<MatchServiceApi>(std::make_shared<MatchService>());
    services.registerService<H2HServiceApi>(std::make_shared<H2HService>());
}

}
