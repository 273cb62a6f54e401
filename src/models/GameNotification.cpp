/*
 * Ties the fields of a reminder and of a player's notification record to their names in the stored
 * data.
 */
#include "models/GameNotification.h"

#include "engine/describe/Fields.h"

namespace Game {

void GameNotification::describe(Fields<GameNotification>& f) {
    using N = GameNotification;
    // The texts are the names that stored data uses. A member can be renamed freely, but a changed
    // text no longer finds the old data.
    f("body", &N::body), f("type", &N::type), f("meta", &N::meta), f("scheduledTime", &N::scheduledTime),
        f("whenEarly", &N::whenEarly);
    f("whenLate", &N::whenLate);
}
void UserNotificationData::describe(Fields<UserNotificationData>& f) {
    using N = UserNotificationData;
    f("fullList", &N::fullList), f("userDisabledNotifications", &N::userDisabledNotifications),
        f("notificationsDelivered", &N::notificationsDelivered);
    f("lastNotificationClicked", &N::lastNotificationClicked),
        f("maxNotificationsIn24Hours", &N::maxNotificationsIn24Hours);
    f("lastUserEdit", &N::lastUserEdit);
}

}
