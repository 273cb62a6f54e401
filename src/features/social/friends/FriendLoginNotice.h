#pragma once
#include "models/UserSummary.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/Window.h"

namespace Game {

// The data of the notice that a friend has come online (friendsNotificationModal).
struct FriendLoginLoadData : NotificationLoadData {
    SocialUserInfo socialUserInfo;
    UserSummary userSummary;
};
inline constexpr Window<FriendLoginLoadData> friendsNotificationModal{
    "Blueprints/Screens/Friends/FriendsNotificationModal", LayerType::Notification};

}
