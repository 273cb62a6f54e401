#include "app/FeatureStart.h"
#include "features/clubs/service/ChatService.h"

namespace Game {

const Feature clubsFeature("clubs", [](FeatureStart& game) { game.addService<ChatServiceApi, ChatService>(); });
}
