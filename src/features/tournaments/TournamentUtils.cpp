/*
 * Works out how challenges are presented: grouped by category, with a status and a translated
 * category name, and as a tournament where they have the config for it. The functions keep no
 * state between calls. Progress comes from the User passed in, except in hasChallengeToken, which
 * asks player().
 */
#include "features/tournaments/TournamentUtils.h"

#include <algorithm>

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/matches/MatchUserData.h"
#include "features/store/StoreServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"

namespace Game::TournamentUtils {

static constexpr int usualPriority = 10;  // of a category that the settings do not name

// Falls back to usualPriority both when no game data are cached and when they do not name the
// category.
static int priorityOf(const std::string& category) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (gameData)
        for (auto& its : gameData->vipCategorySort())
            if (its.categoryName == category) return its.sortPriority;
    return usualPriority;
}

std::vector<std::pair<std::string, std::vector<std::string>>> getCategoriesSortedWithChallenges(
    const ChallengeServiceApi::Challenges& unlockedChallenges, bool includePastCloseTime) {
    Map<std::string, std::vector<std::string>> categories;
    for (auto& [id, challenge] : unlockedChallenges) {
        // A challenge without categories goes under "NA" whatever its close time; one with two
        // categories is listed under both.
        if (!challenge->metadata || challenge->metadata->categories.empty())
            categories["NA"].push_back(id);
        else if (includePastCloseTime || !challenge->isPastCloseTime())
            for (auto& category : challenge->metadata->categories) categories[category].push_back(id);
    }
    std::vector<std::pair<std::string, std::vector<std::string>>> sorted(categories.begin(), categories.end());
    std::ranges::sort(sorted, [](auto& a, auto& b) {
        // Negating the priority puts high numbers first, while equal ones are ordered by name: B
        // at 20 with C and A at 10 gives B, A, C.
        return std::pair(-priorityOf(a.first), a.first) < std::pair(-priorityOf(b.first), b.first);
    });
    return sorted;
}

static const ChallengeEntry* entryOf(const Challenge& challenge, const User& user) {
    return user.challenge->entries.get(challenge.id);
}

// None: the user has no entry. False: there is an entry, but no attempt under way, or its match is
// not among the user's active ones.
std::optional<bool> isChallengeActiveEntry(const Challenge& challenge, const User& user) {
    const auto* entry = entryOf(challenge, user);
    if (!entry) return std::nullopt;
    return entry->activeMatch && user.matchUserData->activeMatches.contains(entry->activeMatch->matchToken);
}

// Later checks override earlier ones, from NEW over FEATURED, then COMPLETE or IN_PROGRESS, then
// LEAVING, to the two RETIRED ones. A featured challenge that is being played is IN_PROGRESS, but
// LEAVING once it is within its close duration.
ChallengeStatus getChallengeStatus(const Challenge& challenge, const User& user) {
    const Instant now = TimeUtil::now();
    auto status = ChallengeStatus::NONE;
    if (auto& data = challenge.metadata) {
        if (data->newDuration && now < data->timeCreated + data->newDuration->duration()) status = ChallengeStatus::NEW;
        if (data->featured && now < *data->featured) status = ChallengeStatus::FEATURED;
    }
    const auto* entry = entryOf(challenge, user);
    // Compared with true because a bare test of the optional would also pass when it holds false.
    if (isChallengeActiveEntry(challenge, user) == true)
        status = ChallengeStatus::IN_PROGRESS;
    else if (entry && entry->timesCompleted > 0)
        status = ChallengeStatus::COMPLETE;
    if (!challenge.metadata) return status;
    // Missions are compared by number, not by id: 3 completed of 3 give RETIRED_COMPLETE; 2 of 3,
    // or no entry, give RETIRED_INCOMPLETE.
    if (challenge.isPastCloseTime())
        return entry && entry->missionsCompleted.size() == challenge.missions.size()
                   ? ChallengeStatus::RETIRED_COMPLETE
                   : ChallengeStatus::RETIRED_INCOMPLETE;
    return challenge.isWithinCloseDuration() ? ChallengeStatus::LEAVING : status;
}

std::string getLocalizedCategoryName(const std::string& categoryKey) {
    std::string key = inLowerCase(categoryKey);
    // "Daily Cup" ends up as the key vip.category.daily_cup.
    std::ranges::replace(key, ' ', '_');
    return translate("tournaments", "vip.category." + key);
}

std::shared_ptr<StoreItemDefn> getChallengeTokenStoreItem(float price) {
    return getService<StoreServiceApi>().getItemDefn("store.challengeToken.cost_" + numberText(price));
}

// Works on a copy, so the game data stay as they are.
std::shared_ptr<TournamentInfo> getTournamentOf(const std::shared_ptr<const Challenge>& challenge) {
    const auto config = challenge ? challenge->challengeTournament.tournamentConfig : nullptr;
    // Callers must expect null; only the first division is checked for stages.
    if (!config || config->divisions.empty() || config->divisions.front().stages.empty()) return nullptr;
    auto tournament = std::make_shared<TournamentInfo>();
    tournament->id = challenge->id;
    tournament->config = std::make_shared<TournamentConfigItem>(*config);
    tournament->config->displayName = challenge->getLocalizedName();
    tournament->config->imageUrl = challenge->getLiteChallengeImageUrl();
    tournament->connectedChallenge = challenge;
    // Comes after the config is in place, since the holes to be set up are in there.
    getService<TournamentServiceApi>().setupBackReferencesForTournament(*tournament);
    return tournament;
}

// A token counts only for the very price it was bought at, compared exactly as a float; another
// currency, or no price, gives false.
bool hasChallengeToken(const std::optional<CurrencyPrice>& currencyPrice) {
    return currencyPrice && currencyPrice->currency == CurrencyType::RealMoney &&
           player().challenge->hasRealMoneyToken(currencyPrice->price);
}

}
