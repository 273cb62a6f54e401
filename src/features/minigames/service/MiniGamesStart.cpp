#include "app/FeatureStart.h"
#include "features/minigames/service/LuckyShotService.h"
#include "features/minigames/service/MiniGamesService.h"

namespace Game {

void FeatureStart::minigames() {
    services.registerService<LuckyShotServiceApi>(std::make_shared<LuckyShotService>());
    services.registerService<MiniGamesServiceApi>(std::make_shared<MiniGamesService>());
}

}
