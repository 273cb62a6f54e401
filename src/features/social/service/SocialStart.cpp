#include "app/FeatureStart.h"
#include "features/social/UserInfoManager.h"
#include "features/social/service/FlaggedContentService.h"
#include "features/social/service/FriendService.h"
#include "features/social/service/GiftService.h"
#include "features/social/service/ReferralService.h"
#include "features/social/service/SocialUserService.h"

namespace Game {

const Feature socialFeature("social", [](FeatureStart& game) {
    game.addManager<UserInfoManager>();
    game.addService<FlaggedContentServiceApi, FlaggedContentService>();
    game.addService<FriendServiceApi, FriendService>();
    game.addService<GiftServiceApi, GiftService>();
    game.addService<ReferralServiceApi, ReferralService>();
    game.addService<SocialUserServiceApi, SocialUserService>();
});
}
