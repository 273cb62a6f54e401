/*
 * Plans the device's reminders when the game is put aside and clears them when the player is back.
 * On the way out, the features' lists and the host's reminders are merged, thinned to the daily
 * limit and handed to the device. On the way back, those whose time has passed are noted as
 * delivered, which counts against the limit next time. Two clocks are in play: planning and
 * delivery times use TimeUtil::now(), the device's list uses systemNow(). The push token is
 * handled apart from this and goes to the server once both a token and a login are there.
 */
#include "menu/AppNotificationsManager.h"

#include <set>

#include "account/UserServiceApi.h"
#include "analytics/PushService.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Enumeration.h"
#include "engine/device/Device.h"
#include "menu/NotificationService.h"
#include "models/SidebandData.h"
#include "models/UserEvents.h"

namespace Game {

static const ComponentClass<AppNotificationsManager> appNotificationsClass("Game.AppNotificationsManager");

static constexpr int comeBacks = 3;
static constexpr auto comeBackEvery = std::chrono::days(3);
static constexpr Duration apart = 1h;             // the host's reminders from all others, if there is room
static constexpr Duration followedWithin = 2min;  // who comes back so soon comes because of the reminder

void AppNotificationsManager::created() {
    SceneBehaviourSingleton::created();
    hear<UserLoginEvent>(this, [this](const UserLoginEvent&) {
        // The exchange returns the old value, so only the first login registers the token. A token
        // that arrives later registers itself in setNotificationToken().
        if (!std::exchange(isSignedIn, true)) registerToken();
    });
    hear<NotificationTokenEvent>(this,
                                 [this](const NotificationTokenEvent& event) { setNotificationToken(event.token); });
    hear<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        if (!event.sidebandData || !event.sidebandData->notificationData) return;
        // The server's data replaces everything, so the delivery times are taken out of the old
        // data and put back into the new. Without that, each update would reset the daily count.
        auto told = std::exchange(hosts, *event.sidebandData->notificationData).notificationsDelivered;
        hosts.notificationsDelivered = std::move(told);  // only the device knows
    });
}

void AppNotificationsManager::setNotificationToken(const std::string& newToken) {
    // The exchange stores the new token and returns the old one, so the same token is not sent
    // twice. Before the login it is only stored.
    if (std::exchange(token, newToken) != newToken && isSignedIn) registerToken();
}

void AppNotificationsManager::registerToken() {
    if (!token.empty()) getService<NotificationServiceApi>().registerForNotifications(token);
}

void AppNotificationsManager::applicationPaused(bool isPaused) {
    // This has to come first, because it reads `scheduled`, which is overwritten below. On return
    // the device's list is empty by then, so `scheduled` becomes empty too and nothing is counted
    // twice.
    if (!isPaused) noteWhatWasTold();
    world().part<Reminders>().clear();
    if (isPaused && isSignedIn) scheduleNotifications();
    scheduled = world().part<Reminders>().all();
}

void AppNotificationsManager::noteWhatWasTold() {
    const Instant now = TimeUtil::systemNow();
    // What is still to come was never shown. The rest of the method deals only with reminders
    // whose time has passed.
    std::erase_if(scheduled, [now](auto& each) { return each.when > now; });
    std::erase_if(hosts.notificationsDelivered,
                  [](Instant when) { return when < TimeUtil::now() - std::chrono::days(1); });
    // Carries the age of a reminder over to the server's clock: one due 10 minutes ago by the
    // device is noted as the server's now minus 10 minutes, however far the two clocks are apart.
    for (auto& each : scheduled) hosts.notificationsDelivered.push_back(TimeUtil::now() - (now - each.when));
    const auto last = std::ranges::max_element(scheduled, {}, &Reminders::Reminder::when);
    // Only the latest reminder can have brought the player back. One from 90 seconds ago counts as
    // clicked, one from 3 minutes ago does not.
    if (last == scheduled.end() || now - last->when > followedWithin) return;
    if (const auto type = enumValue<NotificationType>(last->type))
        getService<NotificationServiceApi>().clickedNotification(*type).ifPossible();
}

static std::vector<MenuEntries::Reminder> comeBackReminders() {
    std::vector<MenuEntries::Reminder> reminders;
    // Gives reminders 3, 6 and 9 days from now.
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
    // Where two reminders fall on the same moment, the one of lower rank stays ahead, and
    // keepToDailyNumber() lets it count first.
    std::ranges::stable_sort(lists, {}, &MenuEntries::Reminders::rank);
    std::vector<Reminder> wanted;
    for (auto& each : lists) {
        try {
            std::ranges::move(each.list(), std::back_inserter(wanted));
        } catch (...) {
            world().report(Failure::current(), "the reminders of " + each.name);
        }
    }
    const auto isIdle = [&](const Reminder& each) {
        return each.when <= TimeUtil::now() || hasDisabledNotification(player(), each.type);
    };
    // Done before the host's reminders come in, so that they don't make way for reminders that
    // will not be shown. It is repeated afterwards because the host's times can lie in the past.
    std::erase_if(wanted, isIdle);
    addHosts(wanted);
    std::erase_if(wanted, isIdle);
    keepToDailyNumber(wanted);
    for (auto& each : wanted) schedule(each);
}

// One that would meet another comes later, as long as the host finds it of use.
void AppNotificationsManager::addHosts(std::vector<Reminder>& wanted) const {
    for (auto& own : hosts.fullList) {
        if (hasDisabledNotification(player(), enumText(own.type))) continue;
        Instant when = own.scheduledTime;
        const auto oneThatMeets = [&] {
            return std::ranges::find_if(wanted, [&](auto& other) { return abs(other.when - when) < apart; });
        };
        // With others at 11:30 and 13:00, one meant for 12:00 moves to 12:30, meets the second and
        // moves to 14:00. Each move leads to a later time, so the loop ends. The host's earlier
        // reminders are already in the list and are kept apart as well.
        for (auto other = oneThatMeets(); other != wanted.end(); other = oneThatMeets()) when = other->when + apart;
        // If there is no room up to the latest time, it goes to the earliest one, even if it meets
        // another there.
        if (when > own.whenLate) when = own.whenEarly;
        wanted.push_back({.type = std::string(enumText(own.type)), .when = when, .text = own.body});
    }
}

// Within 24 hours the player hears no more than the host allows. The first ones count.
void AppNotificationsManager::keepToDailyNumber(std::vector<Reminder>& wanted) const {
    // Zero or less means no limit.
    if (hosts.maxNotificationsIn24Hours <= 0) return;
    std::vector<Reminder*> inTime;
    for (auto& each : wanted) inTime.push_back(&each);
    // Pointers are sorted instead of the reminders, so the list keeps its order.
    std::ranges::stable_sort(inTime, {}, &Reminder::when);
    std::vector<Instant> told = hosts.notificationsDelivered;
    std::set<const Reminder*> tooMany;
    for (const Reminder* each : inTime) {
        const Instant dayBefore = each->when - std::chrono::days(1);
        const auto before = std::ranges::count_if(told, [&](Instant when) { return when > dayBefore; });
        // With a limit of 2 and reminders at 9:00, 12:00, 15:00 and 10:00 the next day, the third
        // is dropped. The fourth stays, since only 12:00 lies within its last 24 hours; a dropped
        // one takes up no place.
        if (before < hosts.maxNotificationsIn24Hours)
            told.push_back(each->when);
        else
            tooMany.insert(each);
    }
    // The set holds addresses of elements, so the list must not grow or be reordered before this.
    std::erase_if(wanted, [&](const Reminder& each) { return tooMany.contains(&each); });
}

// Reminders are planned by the server's clock, but the device shows them by its own.
void AppNotificationsManager::schedule(const Reminder& reminder) {
    auto& reminders = world().part<Reminders>();
    const Duration delay = std::chrono::floor<std::chrono::seconds>(reminder.when - TimeUtil::now());
    // Only the delay is carried from one clock to the other. The id is the place in the device's
    // list, which starts at 1 again after each clearing.
    reminders.add({.when = TimeUtil::systemNow() + delay,
                   .type = reminder.type,
                   .text = reminder.text,
                   .id = int(reminders.all().size()) + 1});
}

}
