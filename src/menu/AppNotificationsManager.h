#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "menu/MenuEntries.h"

namespace Game {

// Reminds the player, while the game is in the background, of things that are ready. When the game is put aside,
// features say what there will be (MenuEntries::Reminders) and the device keeps the list. When the player is back, the
// list is emptied.
class AppNotificationsManager : public SceneBehaviourSingleton<AppNotificationsManager> {
public:
    // The token by which push messages reach this device. The server gets it once somebody is signed in.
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
