#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/describe/Enumeration.h"
#include "engine/device/Device.h"
#include "menu/MenuEntries.h"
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

// Reminds the player, while the game is in the background, of things that are ready. When the game is put aside,
// features say what there will be (MenuEntries::Reminders), the host adds reminders of their own, and the device keeps the
// list. When the player is back, the list is emptied.
class AppNotificationsManager : public SceneBehaviourSingleton<AppNotificationsManager> {
public:
    // The token by which push messages reach this device. The server gets it once somebody is signed in.
    void setNotificationToken(const std::string& token);

    void created() override;
    void applicationPaused(bool isPaused) override;

private:
    using Reminder = MenuEntries::Reminder;
    void scheduleNotifications();
    void addHosts(std::vector<Reminder>& wanted) const;
    void keepToDailyNumber(std::vector<Reminder>& wanted) const;
    void noteWhatWasTold();
    void schedule(const Reminder& reminder);
    void registerToken();

    UserNotificationData hosts;                  // what the server wants the player to be reminded of
    std::vector<Reminders::Reminder> scheduled;  // when the game was put aside
    std::string token;
    bool isSignedIn = false;
};

}
