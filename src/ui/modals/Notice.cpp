/*
 * Wraps the message in a notification that comes without delay, and leaves showing it and the
 * promise to the UI manager.
 */
#include "ui/modals/Notice.h"

#include "ui/modals/NotificationController.h"
#include "ui/views/UIManager.h"

namespace Game {

Promise<> showNotice(const std::string& message, std::optional<std::string> title) {
    constexpr float comesAfter = 0, showsFor = 2;  // seconds
    return UIManager::instance()->showNotification(
        std::make_shared<NotificationLoadData>(std::move(title), message, comesAfter, showsFor));
}

}
