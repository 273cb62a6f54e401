/*
 * Builds the reminders for bags, the pin chest and ending offers from the current player's
 * document. Each function returns a fresh list with type, time and translated text, and changes
 * nothing in the document. The times are computed at the call, so a list describes only that
 * moment.
 */
#include "features/store/service/StoreReminders.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Enumeration.h"
#include "features/store/MysteryBoxUserData.h"
#include "models/GameNotification.h"

namespace Game {

static constexpr auto pinChestDelay = std::chrono::hours(3);
static constexpr auto beforeOfferEnds = std::chrono::hours(1), leastNotice = std::chrono::hours(1);

static MenuEntries::Reminder reminderOf(const MysteryBoxEntry& bag, NotificationType type) {
    return {
        .type = std::string(enumText(type)),
        .when = bag.openTime,
        .text = translate("notification", "caseReady", {{"bagType", BagTypeUtil::getBagTypeDisplayName(bag.bagType)}})};
}

std::vector<MenuEntries::Reminder> bagReminders() {
    std::vector<MenuEntries::Reminder> reminders;
    const auto& bags = player().mysteryBoxUserData;
    // The bronze bag is kept apart from the slots and may be missing, so it is checked and has a
    // type of its own.
    if (bags->bronzeBag) reminders.push_back(reminderOf(*bags->bronzeBag, NotificationType::FREE_PACK_AVAILABLE));
    for (auto& bag : bags->entries) reminders.push_back(reminderOf(*bag, NotificationType::MB_AVAILABLE));
    return reminders;
}

std::vector<MenuEntries::Reminder> pinChestReminders() {
    if (player().numberOfPinsEarned < getService<UserServiceApi>().getPinsRequired()) return {};
    // The delay counts from the call, so each new call moves the reminder to three hours from
    // then.
    return {{.type = std::string(enumText(NotificationType::PIN_CHEST_AVAILABLE)),
             .when = TimeUtil::now() + pinChestDelay,
             .text = translate("notification", "pinBagReady")}};
}

std::vector<MenuEntries::Reminder> offerReminders() {
    std::vector<MenuEntries::Reminder> reminders;
    for (auto& [id, offer] : player().store->offers) {
        if (!offer.isActive() || !offer.storeStartTime || !offer.durationInStore) continue;
        // An offer that starts at 12:00 and lasts 24 hours is due for a reminder at 11:00 the next
        // day. Without a start or a duration there is no end to count back from, so such offers
        // were skipped above.
        const Instant when = *offer.storeStartTime + offer.durationInStore->duration() - beforeOfferEnds;
        // The reminder itself must be more than an hour away, so the offer needs more than two
        // hours left. In the example, a call at 09:30 still adds it and one at 10:00 does not.
        if (when - TimeUtil::now() <= leastNotice) continue;
        reminders.push_back({.type = std::string(enumText(NotificationType::CONTEXTUAL_OFFER)),
                             .when = when,
                             .text = translate("notification", "unclaimedNotification")});
    }
    return reminders;
}

}
