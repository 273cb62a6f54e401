#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "menu/MenuEntries.h"

namespace Game {

// Reminds the player of what is ready while the game rests. When it is put aside, features say what there will be
// (MenuEntries::Reminders) and the device keeps the list; when the player is back, there is none.
class AppNotificationsManager : public SceneBehaviourSingleton<AppNotificationsManager> {
public:
    // By which messages from outside reach this device. The server hears of it once somebody is signed in.
    void setNotificationToken(const std::string& token);

    void created() override;
    void applicationPaused(bool isPaused) override;

private:
    void scheduleNotifications();
    void schedule(const MenuEntries::Reminder& reminder);
    void registerToken();

    std::string token;
    bool isSignedIn = false;
};

}
