/*
 * Turns what a player holds into a map of names and counts, so that a test can compare everything
 * at once. holdings reads a User, addThings books a reward and subtract a price. All three go
 * through add and must spell the names alike, or the same thing would stand under two names and
 * the comparison fail.
 */
#pragma once
#include <gtest/gtest.h>

#include <map>

#include "features/minigames/MiniGamesUserData.h"
#include "models/User.h"

namespace Game {

using Tally = std::map<std::string, std::int64_t>;  // of everything that a player can hold

// A count of 0 makes no entry, and an entry that comes to 0 is erased: 5 and then -5 leaves
// nothing. Otherwise "none" and "0" would make equal holdings differ.
inline void add(Tally& tally, const std::string& what, std::int64_t count) {
    if (count && (tally[what] += count) == 0) tally.erase(what);
}

inline Tally holdings(const User& user) {
    Tally all;
    const GlobalProgress& wallet = *user.globalProgress;
    add(all, "coins", wallet.virtualCoins), add(all, "gems", wallet.premium);
    add(all, "h2h tickets", wallet.sponsorshipTicketsH2H), add(all, "battle tickets", wallet.sponsorshipTicketsBattle);
    add(all, "tournament tickets", wallet.sponsorshipTicketsTournament);
    add(all, "challenge tickets", wallet.sponsorshipTicketsChallenge);
    // addThings has no counterpart for these two, so a purchase that changed them would break the
    // comparison.
    add(all, "pins earned", user.numberOfPinsEarned);
    add(all, "trophies", user.h2hUserData->getTotalTrophies());
    if (user.luckyShotUserData) add(all, "lucky shots", user.luckyShotUserData->paidShotsRemaining);
    if (user.miniGamesUserData && user.miniGamesUserData->miniGolf)
        add(all, "putts", user.miniGamesUserData->miniGolf->paidShotsRemaining);
    for (auto& [id, club] : user.inventory->clubs) {
        // Two upgradePoints make 3 cards, which matches a club bought as a pack of 3.
        add(all, "club " + id, club->upgradePoints + 1);  // the first card is the club itself
        EXPECT_GE(club->level, 1) << id;
    }
    for (auto& [id, ball] : user.inventory->balls) add(all, "ball " + id, ball->quantity);
    for (auto& [id, pin] : user.inventory->pins) add(all, "pin " + id, pin->quantity);
    for (auto& [pin, count] : user.inventory->specialPins) add(all, "pin " + std::string(enumText(pin)), count);
    return all;
}

inline void addThings(Tally& all, const RewardedItem& things) {
    add(all, "coins", things.virtualCoins), add(all, "gems", things.premium);
    add(all, "h2h tickets", things.sponsorshipTicketsH2H), add(all, "battle tickets", things.sponsorshipTicketsBattle);
    add(all, "tournament tickets", things.sponsorshipTicketsTournament);
    add(all, "challenge tickets", things.sponsorshipTicketsChallenge);
    add(all, "lucky shots", things.luckyShots), add(all, "putts", things.miniGolfShots);
    for (auto& pack : things.clubCardPacks) add(all, "club " + pack.club, pack.count);
    for (auto& pack : things.ballCardPacks) add(all, "ball " + pack.ball, pack.count);
    for (auto& pack : things.pinCardPacks) add(all, "pin " + pack.pin, pack.count);
    for (auto& [pin, count] : things.specialPins) add(all, "pin " + std::string(enumText(pin)), count);
}

// What was paid.
inline void subtract(Tally& all, const CurrencyPrice& price) {
    // Fractions of the price are cut off. A price in real money changes nothing in the tally.
    const auto amount = -std::int64_t(price.price);
    if (price.currency == CurrencyType::Virtual) add(all, "coins", amount);
    if (price.currency == CurrencyType::Premium) add(all, "gems", amount);
}

}
