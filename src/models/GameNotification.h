/*
 * Holds the data of the reminders and what is kept for each player about them: the full list, the
 * types that are switched off and the times of delivery. These are plain records without logic;
 * describe() names their fields for reading and writing.
 */
#pragma once
#include "engine/describe/Json.h"
#include "models/Model.h"

namespace Game {

// MAX_TYPES is 19, the number of types before it. A new type has to stand before it for this to
// remain true.
enum class NotificationType {
    PRE_GAME_NOTIFICATION,
    REWARDS_AVAILABLE,
    PREGAME_LINEUP_NOTIFICATION,
    TRAINING_AVAILABLE,
    FREE_PACK_AVAILABLE,
    LEAGUE_FILLED,
    SEASON_ENDS_IN_X,
    FULL_TICKET_COUNT,
    COME_BACK,
    DEFAULT,
    PIN_CHEST_AVAILABLE,
    MB_AVAILABLE,
    TOURNAMENT_COMPLETE,
    TOURNAMENT_STAGE_COMPLETE,
    TOURNAMENT_STAGE_NO_SUBMIT,
    LEAGUE_ENDING_SOON,
    BATTLE_STARTING_SOON,
    LUCKY_SHOT_AVAILABLE,
    CONTEXTUAL_OFFER,
    MAX_TYPES,
    UNKNOWN,
};
// A reminder that the device shows while the game is closed.
struct GameNotification {
    std::string body;
    // Starts as the first type, PRE_GAME_NOTIFICATION, and not as DEFAULT or UNKNOWN.
    NotificationType type{};
    // The values stay raw JSON, so each key can carry data of its own shape.
    Map<std::string, std::vector<Json>> meta;
    Instant scheduledTime{}, whenEarly{}, whenLate{};
    static void describe(auto& f) {
        using N = GameNotification;
        f("body", &N::body), f("type", &N::type), f("meta", &N::meta), f("scheduledTime", &N::scheduledTime),
            f("whenEarly", &N::whenEarly), f("whenLate", &N::whenLate);
    }
};
struct UserNotificationData {
    std::vector<GameNotification> fullList;
    std::vector<NotificationType> userDisabledNotifications;
    std::vector<Instant> notificationsDelivered;
    Instant lastNotificationClicked{}, lastUserEdit{};
    std::int64_t maxNotificationsIn24Hours = 0;
    static void describe(auto& f) {
        using N = UserNotificationData;
        f("fullList", &N::fullList), f("userDisabledNotifications", &N::userDisabledNotifications),
            f("notificationsDelivered", &N::notificationsDelivered),
            f("lastNotificationClicked", &N::lastNotificationClicked),
            f("maxNotificationsIn24Hours", &N::maxNotificationsIn24Hours), f("lastUserEdit", &N::lastUserEdit);
    }
};

}
