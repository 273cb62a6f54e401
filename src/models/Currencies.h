#pragma once
#include <span>

#include "models/GameDataVocabulary.h"

// What players own, win and pay by number. A new currency is a value of CurrencyType, a member here, and its row in
// Currencies.cpp: the documents, rewards, windows and reports go by that row.
namespace Game {

struct PlayerRecords;
struct User;

// The player's wallet. Updates are copied into the existing object, so that all code that holds it sees them.
struct GlobalProgress {
    std::int64_t premium = 0, virtualCoins = 0;
    std::int64_t sponsorshipTicketsH2H = 0, sponsorshipTicketsBattle = 0, sponsorshipTicketsTournament = 0,
                 sponsorshipTicketsChallenge = 0;
    static void describe(Fields<GlobalProgress>& f);
};

// The numbers in a reward. Those that the wallet has no member for are kept by pages of their own, such as the season's.
struct RewardAmounts : GlobalProgress {
    std::int64_t luckyShots = 0, miniGolfShots = 0, rewardSeasonPoints = 0, masteryPins = 0;
    std::int64_t clubSeasonPoints = 0;  // nothing promises them; RewardedItem tells them
    Map<SpecialPin, int> specialPins;

    int countKinds() const;  // of which there is something
    RewardAmounts& operator+=(const RewardAmounts& more);
    static void describe(Fields<RewardAmounts>& f);
};

// Where a currency's number stands.
struct CurrencyMembers {
    std::int64_t RewardAmounts::*amount;
    std::int64_t GlobalProgress::*balance = nullptr;  // null: not in the wallet
    constexpr CurrencyMembers(std::int64_t GlobalProgress::*member) : amount(member), balance(member) {}
    constexpr CurrencyMembers(std::int64_t RewardAmounts::*member) : amount(member) {}
};

struct Currency : CurrencyMembers {
    std::optional<CurrencyType> type;  // none: no price can be in it
    const char* json;                  // its name in all documents
    const char* name;                  // a text in "base"
    const char* testersName;           // their menu is only in English
    const char* picture;               // in Images/store; with "-" at its end, there is one for each height of a pile
    const char* icon;                  // between words, as in prices; empty: it has none
    const char* reportItem;            // what reports of rewards call it
    const char* missing = nullptr;     // of tickets, which nobody sells: a text in "common" that says where to win them
    const char* reportType = json;
};

// In the order in which an opened bag shows them.
std::span<const Currency> currencies();
const Currency* findCurrency(CurrencyType type);                       // null for real money
std::int64_t* findBalance(GlobalProgress& wallet, CurrencyType type);  // null if the wallet does not hold it

// What the player has of it, wherever the document keeps it; of season points, those since the last rank.
std::int64_t balanceOf(const User& user, CurrencyType type);

// The currencies that the wallet has no member for are counted in records of features. Finds the player's count; null
// without such a record. `told` gets the record, too: the sideband, if the count is going to change.
int* findCount(const PlayerRecords& own, CurrencyType type, PlayerRecords* told = nullptr);

}
