/*
 * Sorts the flat list of store items into the sections on show, and before that adjusts the items
 * to the player's own offers. Call applyOfferStates first: it writes the hidden flags and end
 * times that shelvesOf filters by. Each section collects its items by type, apart from the season
 * passes, which are found by the ids in the active season. A section then passes through add,
 * which drops it if it is empty or not yet unlocked.
 */
#include "features/store/shop/StoreShelves.h"

#include "core/text/Translation.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/RewardSeasonUserData.h"

namespace Game {

// Lets filters read an item without metadata as one with default values. The default is shared and
// lives on, so the reference stays good.
static const StoreItemDefn::MetaData& metadataOf(const StoreItem& item) {
    static const StoreItemDefn::MetaData none;
    return item->metadata ? *item->metadata : none;
}

static bool hasSchoolOpened(StoreSection section) {
    switch (section) {
        case StoreSection::SPECIAL_OFFER: return isUnlockedBySchool(QSchoolUnlock::StoreSpecialOffers);
        case StoreSection::DAILY_CLUBS: return isUnlockedBySchool(QSchoolUnlock::StoreDailyClubs);
        case StoreSection::BAGS: return isUnlockedBySchool(QSchoolUnlock::StoreClubBags);
        case StoreSection::PINS: return isUnlockedBySchool(QSchoolUnlock::StorePinsSection);
        case StoreSection::CRESTAL_PASS: return isUnlockedBySchool(QSchoolUnlock::Seasons);
        // Balls, premium and coins have no condition.
        default: return true;
    }
}

// A ball has several packs. The store shows one of them, and its window shows them all.
static StoreItems oneOfEachBall(StoreItems packs) {
    std::set<std::string> seen;
    // The insertion fails for a ball already seen, so its first pack in the store's order stays.
    // Packs of balls A, A, B leave the first and the third.
    std::erase_if(packs, [&](const StoreItem& pack) { return !seen.insert(metadataOf(pack).ballId).second; });
    return packs;
}

// The passes of the present season, until the player has one.
static StoreItems passesOf(const User& user, const StoreItems& items) {
    const auto& entry = user.rewardSeason->activeEntry;
    // Without an active season, or once its pass is bought, the list is empty and add leaves out
    // the section.
    if (!entry || !entry->config || entry->boughtSeasonPass) return {};
    StoreItems passes;
    for (const std::string* id : {&entry->config->passPriceStoreItemId, &entry->config->passPriceBonusStoreItemId}) {
        const auto item = std::ranges::find(items, *id, &StoreItemDefn::storeItemId);
        // Compares addresses, not texts: it asks which of the two settings is being looked up,
        // even if both held the same id.
        const bool isBundle = id == &entry->config->passPriceBonusStoreItemId;
        if (item != items.end() && (!isBundle || getService<RewardSeasonServiceApi>().isEligibleForBundlePurchase()))
            passes.push_back(*item);
    }
    // The plain pass comes before the bundle unless the season turns them round. A single pass is
    // not affected.
    if (entry->config->metadata.reverseOrderBundleInStore) std::ranges::reverse(passes);
    return passes;
}

std::vector<StoreShelf> shelvesOf(const StoreItems& items, const std::vector<std::string>& forceShown, const User& user,
                                  Instant now) {
    namespace Type = StoreItemType;
    // Keeps the order of the items, not that of the types, and leaves out the hidden ones.
    const auto of = [&](std::initializer_list<std::string_view> types) {
        StoreItems found;
        for (const StoreItem& item : items)
            if (std::ranges::count(types, item->storeItemType) && !metadataOf(item).hidden) found.push_back(item);
        return found;
    };
    std::vector<StoreShelf> shelves;
    const auto add = [&](StoreSection section, std::string title, StoreItems offered) {
        if (offered.empty() || !hasSchoolOpened(section)) return;
        const bool isRenewed = section == StoreSection::CRESTAL_PASS || section == StoreSection::DAILY_CLUBS;
        // The first item speaks for the whole section, as these are renewed together. It is read
        // before offered is moved away.
        const auto renewedAt = isRenewed ? offered[0]->expirationDT : std::nullopt;
        shelves.push_back({section, std::move(title), std::move(offered), renewedAt});
    };

    StoreItems offers;
    for (const StoreItem& item : items) {
        // Offers do not go through the helper above, since a hidden one may be forced and an
        // expired one must go, forced or not. At the exact moment of its end an offer is still
        // listed.
        if (item->storeItemType != Type::SPECIAL_OFFER || (item->expirationDT && now > *item->expirationDT)) continue;
        if (!metadataOf(item).hidden || std::ranges::count(forceShown, item->storeItemId)) offers.push_back(item);
    }
    // The order of these calls is the order on the screen. The offers have to be first, as the
    // store screen looks for them in shelves[0] alone.
    add(StoreSection::SPECIAL_OFFER, translate("store", "section.special-offers"), std::move(offers));

    add(StoreSection::CRESTAL_PASS, translate("store", "section.crestal-pass"), passesOf(user, items));
    add(StoreSection::DAILY_CLUBS, translate("store", "section.daily-clubs"), of({Type::DAILY_CLUB}));
    add(StoreSection::BAGS, translate("store", "section.golf-bags"), of({Type::CLUB_PACK}));
    add(StoreSection::BALLS, translate("store", "section.balls"), oneOfEachBall(of({Type::BALL_PACK})));

    StoreItems pins = of({Type::MASTERY_PIN_PACK, Type::PIN_PACK, Type::SPECIAL_PIN_PACK});
    // Pins of three types share one section, less the packs meant for another mastery tier than
    // the player's.
    std::erase_if(pins,
                  [&](const StoreItem& pack) { return isForOtherTier(*pack, user.courseMastery->masteryPinTier); });
    add(StoreSection::PINS, translate("pins", "label"), std::move(pins));

    add(StoreSection::PREMIUM, translate("base", "premium"), of({Type::PREMIUM_PACK}));
    add(StoreSection::COINS, translate("base", "coins"), of({Type::VIRTUAL_PACK}));
    return shelves;
}

void applyOfferStates(const StoreItems& items, const User& user, Instant now) {
    for (const StoreItem& item : items) {
        const OfferState* state = user.store->offers.get(item->storeItemId);
        // Items without a state for this player, or without metadata, stay untouched.
        if (!state || !item->metadata) continue;
        auto& metadata = *item->metadata;
        if (!state->durationInStore) {
            // Without a duration, the state alone switches the item on and off. An item that was
            // hidden originally is not switched here.
            if (!metadata.origHidden) metadata.hidden = !state->isActive();
            continue;
        }
        // Starts again from the original flag, because an earlier call may have shown the item and
        // its time may be over by now.
        metadata.hidden = metadata.origHidden;
        if (!metadata.hidden || !state->isActive() || !state->storeStartTime) continue;
        // A start at 10:00 and a duration of two hours give 12:00. At 11:59 the item is shown with
        // 12:00 as its end; at 12:00 it stays hidden.
        const Instant end = *state->storeStartTime + state->durationInStore->duration();
        if (now >= end) continue;
        metadata.hidden = false;
        item->expirationDT = end;
    }
}

}
