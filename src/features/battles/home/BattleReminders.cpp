/*
 * Works out at most two reminders from the player's entries, the schedule and the clock: one for
 * the battle already entered and one for a later battle.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/battles/home/BattleMenu.h"
#include "models/GameNotification.h"
#include "models/User.h"

namespace Game {

using namespace std::chrono_literals;

// Reminds of the battle that the player has entered, and of a later one. Without an entry, only somebody who has played
// battles lately is reminded.
std::vector<MenuEntries::Reminder> battleReminders(const std::vector<BattleInfoPointer>& schedule) {
    constexpr Duration beforeOwn = 1min, beforeOthers = 2min, soonest = 40min, lately = 6h;
    const Instant now = TimeUtil::now();
    std::vector<MenuEntries::Reminder> reminders;
    const auto add = [&](Instant when, std::string_view key) {
        reminders.push_back(
            {std::string(enumText(NotificationType::BATTLE_STARTING_SOON)), when, translate("notification", key)});
    };
    const User& user = player();
    // Stays empty unless an entry lies in the future. That decides both whether there is a
    // reminder of the player's own battle and from when the later one is sought.
    std::optional<Instant> own;
    for (const auto& [id, entry] : user.battleUserData->activeEntries)
        if (entry.startTime > now) own = entry.startTime;
    if (own) add(*own - beforeOwn, "battleSoon-body");
    const bool hasPlayed = std::ranges::any_of(user.battleUserData->completedEntries, [&](const BattleEntry& entry) {
        // A battle begun five hours ago still counts as lately, one begun six hours ago no longer
        // does.
        return now - entry.startTime < lately;
    });
    if (!own && !hasPlayed) return reminders;
    // With an entry the search begins at that battle's start, so the same battle is not reminded
    // of twice. At 12:00, an own battle at 12:10 gives 12:09, and one at 12:30 then gives 12:28.
    const Instant from = own.value_or(now + soonest);
    const auto next = std::ranges::find_if(schedule, [&](const BattleInfoPointer& battle) {
        return battle->config && battle->config->startTime > from && battle->config->startTime - beforeOthers > now;
    });
    if (next != schedule.end()) add((*next)->config->startTime - beforeOthers, "battleStartingSoon-body");
    return reminders;
}

}
