#include "app/FeatureStart.h"
#include "features/clubs/service/ChatService.h"

namespace Game {

void FeatureStart::clubs() { services.registerService<ChatServiceApi>(std::make_shared<ChatService>()); }

}
