/*
 * Carries the friend and their results to the notice, and names the blueprint and the layer in
 * which it opens.
 */
#pragma once
#include "models/UserSummary.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/Window.h"

namespace Game {

// A friend has come online.
struct FriendLoginLoadData : NotificationLoadData {
    SocialUserInfo socialUserInfo;
    UserSummary userSummary;
};
inline constexpr Window<FriendLoginLoadData> friendsNotificationModal{
    "Blueprints/Screens/Friends/FriendsNotificationModal", LayerType::Notification};

}
