#pragma once
#include <deque>

#include "ui/views/UIManager.h"

namespace Game {

// Keeps notices until it is a good moment to show them (MenuEntries::Notice). The manager that derives from it hears
// what there is to tell, and names their window.
template <class Manager, class Data>
class WaitingNotices : public SceneBehaviourSingleton<Manager> {
public:
    bool isWaiting() const { return !waiting.empty(); }
    Promise<> showNext() {  // settled when it has gone
        const std::shared_ptr<Data> next = std::move(waiting.front());
        waiting.pop_front();
        return UIManager::instance()->showNotification(Manager::window, next);
    }

protected:
    std::deque<std::shared_ptr<Data>> waiting;
};

}
