#include "menu/AppNotificationsManager.h"

#include "account/UserServiceApi.h"
#include "analytics/PushEvents.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Enumeration.h"
#include "engine/device/Reminders.h"
#include "menu/DisabledNotifications.h"
#include "menu/NotificationServiceApi.h"
#include "models/UserEvents.h"

namespace Game {

static const ComponentClass<AppNotificationsManager> appNotificationsClass("Game.AppNotificationsManager");

static constexpr int comeBacks = 3;
static constexpr auto comeBackEvery = std::chrono::days(3);

void AppNotificationsManager::created() {
    SceneBehaviourSingleton::created();
    hear<UserLoginEvent>(this, [this](const UserLoginEvent&) {
        if (!std::exchange(isSignedIn, true)) registerToken();
    });
    hear<NotificationTokenEvent>(this,
                                 [this](const NotificationTokenEvent& event) { setNotificationToken(event.token); });
}

void AppNotificationsManager::setNotificationToken(const std::string& newToken) {
    if (std::exchange(token, newToken) != newToken && isSignedIn) registerToken();
}

void AppNotificationsManager::registerToken() {
    if (!token.empty()) getService<NotificationServiceApi>().registerForNotifications(token);
}

void AppNotificationsManager::applicationPaused(bool isPaused) {
    world().part<Reminders>().clear();
    if (isPaused && isSignedIn) scheduleNotifications();
}

static std::vector<MenuEntries::Reminder> comeBackReminders() {
    std::vector<MenuEntries::Reminder> reminders;
    for (int i = 1; i <= comeBacks; ++i)
        reminders.push_back({.type = std::string(enumText(NotificationType::COME_BACK)),
                             .when = TimeUtil::now() + i * comeBackEvery,
                             .text = translate("notification", "comeback")});
    return reminders;
}

// A feature whose list of reminders fails is left out; the others are scheduled all the same.
void AppNotificationsManager::scheduleNotifications() {
    auto lists = world().part<MenuEntries>().reminders;
    lists.push_back({.name = "come back", .rank = 4, .list = comeBackReminders});
    std::ranges::stable_sort(lists, {}, &MenuEntries::Reminders::rank);
    for (auto& each : lists) {
        try {
            for (auto& reminder : each.list())
                if (!hasDisabledNotification(player(), reminder.type)) schedule(reminder);
        } catch (...) {
            world().report(Failure::current(), "the reminders of " + each.name);
        }
    }
}

// Reminders are planned by the server's clock, but the device shows them by its own.
void AppNotificationsManager::schedule(const MenuEntries::Reminder& reminder) {
    auto& reminders = world().part<Reminders>();
    const Duration delay = std::chrono::floor<std::chrono::seconds>(reminder.when - TimeUtil::now());
    reminders.add({.when = TimeUtil::systemNow() + delay,
                   .type = reminder.type,
                   .text = reminder.text,
                   .id = int(reminders.all().size()) + 1});
}

}
