#pragma once
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentInfo.h"
#include "models/StoreItemDefn.h"
#include "models/User.h"

// What the screens of challenges share. Reads the game data and the player's document; changes nothing.
namespace Game {

enum class ChallengeStatus {  // the tag on a challenge's card
    COMPLETE,
    IN_PROGRESS,
    FEATURED,
    NEW,
    LEAVING,
    RETIRED_INCOMPLETE,
    RETIRED_COMPLETE,
    NONE,
};

namespace TournamentUtils {
// Categories with the ids of their challenges, in the order in which they are shown.
std::vector<std::pair<std::string, std::vector<std::string>>> getCategoriesSortedWithChallenges(
    const ChallengeServiceApi::Challenges& unlockedChallenges, bool includePastCloseTime);
ChallengeStatus getChallengeStatus(const Challenge& challenge, const User& user);
// Whether an attempt is under way; none without an entry.
std::optional<bool> isChallengeActiveEntry(const Challenge& challenge, const User& user);
std::string getLocalizedCategoryName(const std::string& categoryKey);
// The store item that pays an entry for real money; none when it is not sold.
std::shared_ptr<StoreItemDefn> getChallengeTokenStoreItem(float price);
// The tournament as which a challenge is played. Its holes know their courses and pars. None without a round.
std::shared_ptr<TournamentInfo> getTournamentOf(const std::shared_ptr<const Challenge>& challenge);
bool hasChallengeToken(const std::optional<CurrencyPrice>& currencyPrice);  // one that was bought and is not used
}

}
