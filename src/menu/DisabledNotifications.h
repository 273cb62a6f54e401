#pragma once
#include "engine/describe/Enumeration.h"
#include "models/GameNotification.h"
#include "models/User.h"

namespace Game {

// The reminders that the player has switched off, by the names of their types. They are part of the account's settings.
inline bool hasDisabledNotification(const User& user, std::string_view type) {
    if (!user.clientSettings->notificationsDisabled) return false;
    return std::ranges::count(*user.clientSettings->notificationsDisabled, type) > 0;
}

// Returns false if nothing has changed. Otherwise the settings have to be sent to the server.
inline bool disableNotification(const User& user, NotificationType type, bool disable) {
    if (hasDisabledNotification(user, enumText(type)) == disable) return false;
    auto& disabled = user.clientSettings->notificationsDisabled;
    if (!disabled) disabled.emplace();
    if (disable)
        disabled->emplace_back(enumText(type));
    else
        std::erase(*disabled, enumText(type));
    return true;
}

}
