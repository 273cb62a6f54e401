#pragma once
#include <set>

#include "core/services/SceneBehaviourSingleton.h"
#include "menu/MenuEntries.h"

namespace Game {

// Tells the player in passing what happens elsewhere: what his pins have brought, or a friend who challenges him.
// Features bring the kinds (MenuEntries::Notice) and keep what waits. Once a second this one looks who has something to
// say, and whether it is a good moment.
class GameNotificationManager : public SceneBehaviourSingleton<GameNotificationManager> {
public:
    using Notice = MenuEntries::Notice;

    void startup();  // once the player is in the menus, or back in his match
    // Nothing is open, nobody swings, and a new player has had his first bag.
    static bool isSafeToProcessNotification();

private:
    void handlePing();
    void show(const Notice& notice);
    bool asks(const Notice& notice, const std::function<bool()>& question) const;

    std::set<Notice::Needs> shown;  // one at a time of those that need the same
};

}
