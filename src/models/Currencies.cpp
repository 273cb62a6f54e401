/*
 * Holds the one table that says where each currency's number stands and what it is called, and the
 * functions that go by it. Rewards are counted, added and described by looping over the rows. A
 * balance is sought first in the wallet through the row's member pointer, then in the feature
 * records through `findCount`, which has a switch of its own. A currency that is counted in a
 * record therefore needs a case there as well as its row.
 */
#include "models/Currencies.h"

#include "engine/describe/Fields.h"
#include "models/FeatureRecords.h"
#include "models/User.h"

namespace Game {

std::span<const Currency> currencies() {
    using A = RewardAmounts;
    using enum CurrencyType;
    // The type of the member pointer decides whether a row has a balance. `&A::premium` names a
    // member that `GlobalProgress` declares, so it picks the constructor that fills both `amount`
    // and `balance`; `&A::luckyShots` belongs to `RewardAmounts` itself and leaves `balance` null.
    // Moving a member between the two structs thus moves it in or out of the wallet. Columns left
    // out at the end of a row take their defaults: lucky shots have no `missing` text and are
    // reported under their JSON name.
    static constexpr Currency rows[] = {
        // member, type, json, name, testersName, picture, icon, reportItem, missing, reportType
        {&A::premium, Premium, "premium", "premium", "Gems", "store-premiumPack-", "gems", "PREMIUM_CURRENCY", nullptr,
         "currency"},
        {&A::virtualCoins, Virtual, "virtual", "coins", "Coins", "store-virtualPack-", "coins", "VIRTUAL_CURRENCY",
         nullptr, "currency"},
        {&A::luckyShots, LuckyShots, "luckyShots", "luckyshots", "Lucky shots", "store-luckyshots", "", "LUCKY_SHOTS"},
        {&A::miniGolfShots, LuckyPutts, "miniGolfShots", "luckyputts", "Putts of mini golf", "store-luckyputts", "",
         "LUCKY_PUTTS", nullptr, "luckyPutts"},
        {&A::rewardSeasonPoints, RewardSeasonPoints, "rewardSeasonPoints", "rewardseasonpoints", "Season points",
         "store-rewardseasonpoints", "", "REWARD_SEASON_POINTS"},
        {&A::clubSeasonPoints, std::nullopt, "clubSeasonPoints", "clubseasonpoints", "Club points",
         "store-clubseasonpoints", "", "REWARD_CLUB_SEASON_POINTS"},
        {&A::sponsorshipTicketsH2H, SponsorshipTicketsH2H, "sponsorshipTicketsH2H", "sponsorshipticketsh2h",
         "Tickets for matches", "store-sponsorship-h2h", "sponsor", "SPONSORSHIP_TICKETS_H2H",
         "insufficient-funds-sponsorship-h2h.body"},
        {&A::sponsorshipTicketsBattle, SponsorshipTicketsBattle, "sponsorshipTicketsBattle", "sponsorshipticketsbattle",
         "Tickets for battles", "store-sponsorship-royale", "sponsor_royale", "SPONSORSHIP_TICKETS_BATTLE",
         "insufficient-funds-sponsorship-battle.body"},
        {&A::sponsorshipTicketsTournament, SponsorshipTicketsTournament, "sponsorshipTicketsTournament",
         "sponsorshipticketstournament", "Tickets for tournaments", "store-sponsorship-tournament",
         "sponsor_tournament", "SPONSORSHIP_TICKETS_TOURNAMENT", "insufficient-funds-sponsorship-tournament.body"},
        {&A::sponsorshipTicketsChallenge, SponsorshipTicketsChallenge, "sponsorshipTicketsChallenge",
         "sponsorshipticketschallenge", "Tickets for challenges", "store-sponsorship-challenge", "sponsor_challenge",
         "SPONSORSHIP_TICKETS_CHALLENGE", "insufficient-funds-sponsorship-challenge.body"},
        // The player's own tier tells their look, and what reports call them.
        {&A::masteryPins, MasteryPins, "masteryPins", "masterypin", "Mastery pins", "", "", ""},
    };
    return rows;
}

// A row without a type, such as club points, equals no `CurrencyType` and is never found here.
const Currency* findCurrency(CurrencyType type) {
    for (auto& each : currencies())
        if (each.type == type) return &each;
    return nullptr;
}

// The pointer leads into `wallet` itself, so writing through it changes the wallet. Null has two
// causes: no row for the type, or a row whose number is not in the wallet, as with `LuckyShots`.
std::int64_t* findBalance(GlobalProgress& wallet, CurrencyType type) {
    const Currency* currency = findCurrency(type);
    return currency && currency->balance ? &(wallet.*currency->balance) : nullptr;
}

// The wallet must exist, as it is dereferenced without a test. A missing feature record, on the
// other hand, simply counts as 0.
std::int64_t balanceOf(const User& user, CurrencyType type) {
    if (const auto* balance = findBalance(*user.globalProgress, type)) return *balance;
    const int* count = findCount(user, type);
    return count ? *count : 0;
}

int* findCount(const PlayerRecords& own, CurrencyType type, PlayerRecords* told) {
    // Takes the record's member pointer and a function that finds the count inside the record.
    // `told` is only touched once there is a count, so a failed search leaves it as it was.
    const auto countIn = [&](auto record, auto findIn) -> int* {
        const auto& kept = own.*record;
        int* count = kept ? findIn(*kept) : nullptr;
        if (count && told) told->*record = kept;
        return count;
    };
    using enum CurrencyType;
    // There is no default case, so a compiler that warns of unhandled enumerators can point here
    // when a currency is added.
    switch (type) {
        case RewardSeasonPoints:
            return countIn(&PlayerRecords::rewardSeason, [](auto& season) { return &season.points; });
        case MasteryPins:
            return countIn(&PlayerRecords::courseMastery, [](auto& mastery) { return &mastery.masteryPinCount; });
        case LuckyShots:
            return countIn(&PlayerRecords::luckyShotUserData, [](auto& shots) { return &shots.paidShotsRemaining; });
        case LuckyPutts:
            // The record can be there without its part for mini golf, and then there is no count
            // either.
            return countIn(&PlayerRecords::miniGamesUserData,
                           [](auto& games) { return games.miniGolf ? &games.miniGolf->paidShotsRemaining : nullptr; });
        case Premium:
        case Virtual:
        case SponsorshipTicketsH2H:
        case SponsorshipTicketsBattle:
        case SponsorshipTicketsTournament:
        case SponsorshipTicketsChallenge:  // in the wallet
        case RealMoney: return nullptr;
    }
    return nullptr;
}

// Counts kinds, not amounts: 500 coins, 3 gems and two different special pins make 4. Each entry
// in `specialPins` is a kind of its own.
int RewardAmounts::countKinds() const {
    const auto isThere = [this](auto& each) { return this->*each.amount > 0; };
    return int(std::ranges::count_if(currencies(), isThere)) + int(specialPins.size());
}

// Goes by the table, so a number without a row would be lost when rewards are added up. Pins are
// added kind by kind: 2 and 3 of the same pin make 5 under one key.
RewardAmounts& RewardAmounts::operator+=(const RewardAmounts& more) {
    for (auto& each : currencies()) this->*each.amount += more.*each.amount;
    for (auto& [pin, count] : more.specialPins) specialPins[pin] += count;
    return *this;
}

// Only rows with a balance belong to the wallet's document: premium, virtual and the four kinds of
// tickets.
void GlobalProgress::describe(Fields<GlobalProgress>& f) {
    for (auto& each : currencies())
        if (each.balance) f(each.json, each.balance);
}
// The loop covers the wallet's members too, so the base class's description is not called as well.
// Club points have no type and stay out of the document.
void RewardAmounts::describe(Fields<RewardAmounts>& f) {
    for (auto& each : currencies())
        if (each.type) f(each.json, each.amount);
    f("specialPins", &RewardAmounts::specialPins);
}

}
