/*
 * Works out how a battle stands for the player right now and turns its settings into short texts.
 * The state functions combine the phase of the battle with the player's entry. They ask the battle
 * service for that entry on every call, so two calls can differ. The text functions keep no state
 * either and read only the battle or division they are given, the service and the clock.
 */
#include "features/battles/home/BattleFacts.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/battles/service/BattleRules.h"
#include "features/store/StoreUIUtil.h"
#include "models/GearAttributes.h"

namespace Game {

BattleEventState stateOf(const BattleDivision& division) {
    using enum BattleEventState;
    const BattleConfig& battle = *division.config;
    // An entry belongs to the whole battle but names one division. Seen from another division, a
    // running battle is IN_PROGRESS and one before its start is UPCOMING.
    const auto entry = getService<BattleServiceApi>().getUserBattleEntry(battle.id);
    const bool isHere = entry && entry->division == division->divisionType, isElsewhere = entry && !isHere;
    // The end is checked before the running phase, and both before joining, so the later checks
    // only deal with a battle that has not begun.
    if (battle.isComplete()) return OVER;
    if (battle.isActive()) return isHere ? JOINED : IN_PROGRESS;
    // While the battle is cohorting, only those who are in this division still see it as waiting.
    // For everybody else it falls back to UPCOMING.
    const bool isOpen = battle.isOpenJoinable() && !isElsewhere, isFull = battle.isCohorting() && isHere;
    if (!isOpen && !isFull) return UPCOMING;
    return isHere ? JOINED_WAITING_FOR_START : JOINABLE;
}

bool isOutOfReach(const BattleDivision& division) {
    return division->divisionType > getService<BattleServiceApi>().getMaxEligibleDivision();
}

bool isOutOf(const BattleConfig& battle) {
    const auto& service = getService<BattleServiceApi>();
    const auto entry = service.getUserBattleEntry(battle.id);
    // Without an entry the answer is false: somebody who never joined is not out.
    return entry && service.isUserEliminated(battle.id, entry->activeMatch);
}

namespace BattleFacts {

std::string holes(const BattleDivision& division) {
    return translate("common", "holes-bold", {{"quantity", std::to_string(division->numHoles())}});
}

std::string wind(const BattleDivision& division) {
    return translate("common", "wind-speed-bold",
                     {{"min", std::to_string(division->windMin)}, {"max", std::to_string(division->windMax)}});
}

std::string needle(const BattleDivision& division) { return getNeedleSpeedText(division->needleSpeed); }

std::string scoring(const BattleConfig& battle) {
    const bool isAdded = battle.accumulateScores;  // over all rounds
    if (battle.topScoreCount < 1) return translate("battle", isAdded ? "item-ctp-cumulative" : "item-ctp-standard");
    return translate("battle", isAdded ? "item-ctp-top-cumulative" : "item-ctp-top",
                     {{"value", std::to_string(battle.topScoreCount)}});
}

std::string fee(const BattleDivision& division) {
    const CurrencyPrice cost = division->cost.value_or(CurrencyPrice());
    const auto& service = getService<BattleServiceApi>();
    if (cost.price <= 0 || service.isFreeForUser(cost)) return translate("battle", "item-free");
    std::string price = StoreUIUtil::getPriceText(cost);
    if (cost.currency == CurrencyType::RealMoney) {
        // For real money the price is the key of a store item, not an amount, so the text comes
        // from that item. An unknown item shows "?".
        const auto token = service.getStoreItem(cost.price);
        price = token ? StoreUIUtil::getStoreItemButtonText(*token) : "?";
    }
    return translate("battle", "item-fee", {{"price", price}});
}

std::string fewerAndFewer(const BattleDivision& division) {
    std::string text = std::to_string(division->maxParticipants);
    for (std::size_t i = 0; i + 1 < division->stages.size(); ++i)
        text += " › " + std::to_string(division->stages[i].cutLine);
    return text + " › 1";
}

std::string untilStart(const BattleConfig& battle) {
    const Duration left = battle.startTime - TimeUtil::gameTimeNow();
    // Exactly one hour already takes the short form; 59 minutes is still counted in minutes and
    // seconds.
    return left < std::chrono::hours(1) ? TimeUtilFormatter::timeRemainingFormatMMS(left)
                                        : TimeUtilFormatter::timeRemainingFormatShort(left);
}

Instant end(const BattleConfig& battle) {
    // Before the start the end is reckoned from the start, afterwards from now.
    return latestEnd(battle, std::max(battle.startTime, TimeUtil::gameTimeNow()));
}

std::string wayThere(const BattleDivision& division) {
    const auto league = getService<BattleServiceApi>().getLeagueDivision(division->divisionType);
    return translate("battle", "item-locked", {{"league", league ? league->getDivisionName() : division->getName()}});
}

}

}
