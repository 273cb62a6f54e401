#pragma once
#include "models/UserSummary.h"
#include "ui/modals/NotificationController.h"

namespace Game {

// The data of the notice that a friend has come online (BlueprintPaths::FriendsNotificationModal).
struct FriendLoginLoadData : NotificationLoadData {
    SocialUserInfo socialUserInfo;
    UserSummary userSummary;
};

}
