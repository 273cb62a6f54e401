#include "app/FeatureStart.h"
#include "features/social/UserInfoManager.h"
#include "features/social/service/FriendService.h"
#include "features/social/service/SocialUserService.h"

namespace Game {

void FeatureStart::social() {
    managers.addSceneBehaviour<UserInfoManager>();
    services.registerService<FriendServiceApi>(std::make_shared<FriendService>());
    services.registerService<SocialUserServiceApi>(std::make_shared<SocialUserService>());
}

}
