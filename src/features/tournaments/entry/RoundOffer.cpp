/*
 * Works out what a player can do right now in a tournament or a challenge, and at what price.
 * CutState::of() finds the stage whose cut line counts and compares it with the player's entry;
 * RoundOffer::of() adds the refusal and then goes through the cases in a fixed order, where the
 * first match wins. ChallengeOffer::of() does the like from the challenge entry. The results are
 * snapshots of the time of the call and do not follow later changes.
 */
#include "features/tournaments/entry/RoundOffer.h"

#include "core/services/ServiceLocator.h"
#include "features/tournaments/TournamentUtils.h"

namespace Game {

CutState CutState::of(const TournamentInfo& tournament) {
    const auto& config = *tournament.config;
    if (!config.isMultiStage()) return {};
    const int active = config.getActiveStageIndex();
    const auto entry = getService<TournamentServiceApi>().getUserTournamentEntry(tournament.id);
    // Without an entry the first stage is still open to the player, but from stage index 1 on it
    // is too late.
    if (!entry) return {.isMissed = active > 0};
    const bool isBetween = config.hasStageEnded(active);
    // While stage 1 is on, the cut of stage 0 decides; once stage 1 has ended, its own does.
    // During stage 0 this gives -1: no cut has been drawn yet.
    const int last = isBetween ? active : active - 1;  // the stage whose cut decides now
    if (last < 0) return {};
    const auto* stage = entry->stages.get(last);
    if (!stage || stage->roundsCompleted < 1) return {.isMissed = true};
    // Both flags are set, so callers have to look at isAwaited before they take isMissed as final.
    if (!stage->processed) return {.isMissed = true, .isAwaited = true};
    // With eliminatedStageIndex 1, the cut of stage 0 was passed. The one of stage 1 was missed
    // and can be bought back while stage 2 is on; after that it stays missed.
    if (!entry->eliminatedStageIndex || last < *entry->eliminatedStageIndex) return {};
    return {.isMissed = true, .canBuyBack = !isBetween && last == *entry->eliminatedStageIndex};
}

namespace {

using Division = DivisionOf<TournamentConfigItem>;

RoundOffer::Refusal refusalFor(const TournamentInfo& tournament, const Division& division, int stage) {
    using enum RoundOffer::Refusal;
    const auto& service = getService<TournamentServiceApi>();
    const bool hasPlayed = service.getUserTournamentEntry(tournament.id).has_value();
    if (!hasPlayed && tournament.isDivisionFull(division->divisionType)) return DivisionFull;
    // Counts steps between the enum values. With the player at 2, a division of 4 and
    // maxDivisionsUnder 1, `above` is 2 and the division too high. The other way round it is -2,
    // too low for maxDivisionsOver 1. No limit set means no bound. An earlier entry lifts the
    // other refusals, but not DivisionTooHigh.
    const int above = int(division->divisionType) - int(service.getMaxEligibleDivision());
    if (division->maxDivisionsUnder && above > *division->maxDivisionsUnder) return DivisionTooHigh;
    if (!hasPlayed && stage == 0 && division->maxDivisionsOver && -above > *division->maxDivisionsOver)
        return DivisionTooLow;
    if (!hasPlayed && !tournament.userEligible && !tournament.displayEvenThoughNotEligible()) return NotQualified;
    return None;
}

}

RoundOffer RoundOffer::of(const TournamentInfo& tournament, const Division& division) {
    const auto& config = *tournament.config;
    const auto& service = getService<TournamentServiceApi>();
    RoundOffer offer{.stage = config.getActiveStageIndex()};
    if (!division) return offer;
    const auto entry = service.getActiveUserTournamentEntry(tournament.id);
    const CutState cut = CutState::of(tournament);
    if (entry) offer.replays = entry->getStageReplays(offer.stage);
    offer.mostReplays = division->maxReplays;
    offer.refusal = refusalFor(tournament, division, offer.stage);
    // Changes `offer` itself and also returns a copy, so the last call below can drop the result.
    // A round that is free for this user gets no price.
    auto costs = [&](Kind kind, const std::optional<CurrencyPrice>& price) {
        offer.kind = kind;
        if (price && !service.isRoundFreeForUser(*price)) offer.price = price;
        return offer;
    };

    if (!config.hasStarted()) return costs(Kind::Soon, {});
    // Has to precede the test of isMissed, which is set as well while the cut is awaited.
    if (cut.isAwaited) return costs(Kind::Processing, {});
    if (!config.isPlayable()) return offer;
    if (cut.isMissed) {
        const std::size_t stage = std::size_t(offer.stage);
        const auto price = stage < division->stages.size() ? division->stages[stage].rebuyPrice : std::nullopt;
        return cut.canBuyBack && price ? costs(Kind::BuyBack, price) : offer;
    }
    // A match left over from an earlier stage cannot be continued.
    if (entry && entry->activeMatch && entry->activeMatch->stageIndex == offer.stage) return costs(Kind::Continue, {});
    if (entry && entry->getStageRoundsCompleted(offer.stage) > 0)
        return offer.canReplay() ? costs(Kind::Replay, division->replayCost) : offer;
    // The entry cost is paid in the first stage; later ones have no price, and hence no tickets
    // either.
    costs(Kind::Enter, offer.stage > 0 ? std::nullopt : tournament.getEntryCost(*division));
    if (offer.price && offer.price->currency != CurrencyType::RealMoney) offer.tickets = division->sponsorshipCost;
    return offer;
}

ChallengeOffer ChallengeOffer::of(const Challenge& challenge, const User& user) {
    ChallengeOffer offer;
    const auto* entry = user.challenge->entries.get(challenge.id);
    offer.attempts = challenge.attemptsPerPurchase;
    offer.attempt = offer.attempts - (entry ? entry->retriesRemaining : 0);
    offer.price = challenge.getNonTicketEntryFee();
    if (!offer.price || offer.price->currency != CurrencyType::RealMoney) offer.tickets = challenge.getTicketEntryFee();
    offer.isFree = challenge.isChallengeFree() || TournamentUtils::hasChallengeToken(offer.price);
    // Price and attempts are filled in by now, so a closed challenge still carries them.
    if (challenge.isPastCloseTime()) return offer;
    offer.kind = TournamentUtils::isChallengeActiveEntry(challenge, user) == true ? Kind::Continue
                 : entry && entry->retriesRemaining > 0                           ? Kind::Again
                                                                                  : Kind::Enter;
    return offer;
}

}
