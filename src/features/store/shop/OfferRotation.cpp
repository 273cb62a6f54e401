/*
 * Picks the prioritised offer that is shown first and keeps its id in the settings. begin has to
 * run before choose, because it loads the saved id or clears it when the pause is over; choose
 * then keeps that id or moves on, and takeChange compares the settings with the state noted last.
 */
#include "features/store/shop/OfferRotation.h"

namespace Game {

void OfferRotation::begin(GlobalSettings& settings, Instant now, std::optional<Duration> pause) {
    // Noted before the settings may change below, so that takeChange notices a restarted rotation.
    savedId = settings.previousPrioritizedSpecialOfferId;
    savedPause = settings.specialOfferPriorityResetCooldown;
    if (pause && (!savedPause || now > *savedPause)) {
        settings.specialOfferPriorityResetCooldown = now + *pause;
        settings.previousPrioritizedSpecialOfferId.clear();
    }
    current = settings.previousPrioritizedSpecialOfferId;
}

const std::string& OfferRotation::choose(GlobalSettings& settings, const StoreItems& offers, Opening opening) {
    StoreItems ordered = offers;
    std::erase_if(ordered, [](const StoreItem& offer) { return !offer->metadata || offer->metadata->priority <= 0; });
    // Lower numbers come first, and offers with equal priority keep their order.
    std::ranges::stable_sort(ordered, {}, [](const StoreItem& offer) { return offer->metadata->priority; });
    if (ordered.empty()) {
        current.clear();
    } else if (current.empty()) {
        current = ordered[0]->storeItemId;
    } else if (opening == Opening::FirstOfThisStart) {
        const auto now = std::ranges::find(ordered, current, &StoreItemDefn::storeItemId);
        // An offer that is gone counts as the last one. With A, B, C in order, B leads to C, while
        // C or a missing offer leads to A.
        const bool isLast = now == ordered.end() || now + 1 == ordered.end();
        current = (isLast ? ordered[0] : *(now + 1))->storeItemId;
    }
    settings.previousPrioritizedSpecialOfferId = current;
    return current;
}

bool OfferRotation::takeChange(const GlobalSettings& settings) {
    const bool isSaved = savedId == settings.previousPrioritizedSpecialOfferId &&
                         savedPause == settings.specialOfferPriorityResetCooldown;
    savedId = settings.previousPrioritizedSpecialOfferId;
    savedPause = settings.specialOfferPriorityResetCooldown;
    return !isSaved;
}

}
