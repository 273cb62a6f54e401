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
// Whether an attempt goes on; none without an entry.
std::optional<bool> isChallengeActiveEntry(const Challenge& challenge, const User& user);
std::string getLocalizedCategoryName(const std::string& categoryKey);
// What an entry for real money is bought as; none when it is not sold.
std::shared_ptr<StoreItemDefn> getChallengeTokenStoreItem(float price);
// A challenge is played as a tournament of its own, whose holes know their courses and pars. None when it has no round.
std::shared_ptr<TournamentInfo> getTournamentOf(const std::shared_ptr<const Challenge>& challenge);
bool hasChallengeToken(const std::optional<CurrencyPrice>& currencyPrice);  // one that was bought and is not used
}

}
