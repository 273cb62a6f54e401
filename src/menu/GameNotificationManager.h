#pragma once
#include <set>

#include "core/services/SceneBehaviourSingleton.h"
#include "menu/MenuEntries.h"

namespace Game {

// Shows short notices of what happens elsewhere, such as what the player's pins have brought, or a challenge from a
// friend. Features add the kinds of notices (MenuEntries::Notice) and keep the waiting ones. Once a second this manager
// checks whether a notice is waiting and whether it is a good moment.
class GameNotificationManager : public SceneBehaviourSingleton<GameNotificationManager> {
public:
    using Notice = MenuEntries::Notice;

    void startup();  // called once the player is in the menus, or back in a match
    // True if no window is open, nobody is swinging, and a new player has opened their first bag.
    static bool isSafeToProcessNotification();

private:
    void handlePing();
    void show(const Notice& notice);
    bool asks(const Notice& notice, const std::function<bool()>& question) const;

    std::set<Notice::Needs> shown;  // one at a time for each kind of need
};

}
