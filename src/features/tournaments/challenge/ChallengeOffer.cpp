/*
 * Works out from the challenge and the player's entry which way into a round is open and how it
 * can be paid.
 */
#include "features/tournaments/challenge/ChallengeOffer.h"

#include "features/tournaments/TournamentUtils.h"

namespace Game {

ChallengeOffer ChallengeOffer::of(const Challenge& challenge, const User& user) {
    ChallengeOffer offer;
    const auto* entry = user.challenge->entries.get(challenge.id);
    offer.attempts = challenge.attemptsPerPurchase;
    offer.attempt = offer.attempts - (entry ? entry->retriesRemaining : 0);
    offer.price = challenge.getNonTicketEntryFee();
    // A price in real money leaves no choice of tickets; any other price, or none, does.
    if (!offer.price || offer.price->currency != CurrencyType::RealMoney) offer.tickets = challenge.getTicketEntryFee();
    offer.isFree = challenge.isChallengeFree() || TournamentUtils::hasChallengeToken(offer.price);
    // Past the close time the kind stays Closed, though price and attempts are already filled in.
    if (challenge.isPastCloseTime()) return offer;
    // A running attempt goes before paid ones that remain.
    offer.kind = TournamentUtils::isChallengeActiveEntry(challenge, user) == true ? Kind::Continue
                 : entry && entry->retriesRemaining > 0                           ? Kind::Again
                                                                                  : Kind::Enter;
    return offer;
}

}
