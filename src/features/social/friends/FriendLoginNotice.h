#pragma once
#include "models/UserSummary.h"
#include "ui/modals/NotificationController.h"

namespace Game {

// A friend has come online (BlueprintPaths::FriendsNotificationModal).
struct FriendLoginLoadData : NotificationLoadData {
    SocialUserInfo socialUserInfo;
    UserSummary userSummary;
};

}
