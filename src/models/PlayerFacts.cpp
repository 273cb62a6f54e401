/*
 * Reduces a user's battle, friend match and referral records to optional totals, and tells whether
 * the pass of the active season entry was bought.
 */
#include "models/PlayerFacts.h"

#include "models/FeatureRecords.h"

namespace Game {

PlayerFigures figuresOf(const User& user) {
    PlayerFigures figures;
    const int complete = int(user.battleUserData->completedEntries.size());
    // Completed entries count as entered too: 2 active and 3 completed give {5, 3}.
    const int entered = int(user.battleUserData->activeEntries.size()) + complete;
    if (entered > 0) figures.battles = {entered, complete};
    for (auto& [friendId, stats] : user.friendChallenge->stats) {
        if (stats.wins + stats.losses + stats.ties == 0) continue;  // no friendly match
        // Created at the first friend with a match, so a lone tie yields 0 wins and 0 losses, not
        // an empty figure.
        if (!figures.challenges) figures.challenges = PlayerFigures::Challenges{};
        figures.challenges->wins += int(stats.wins);
        figures.challenges->losses += int(stats.losses);
    }
    const std::string& code = user.referralUserData->code;
    if (!code.empty()) figures.friendCode = code;
    return figures;
}

bool hasSeasonPass(const User& user) {
    return user.rewardSeason && user.rewardSeason->activeEntry && user.rewardSeason->activeEntry->boughtSeasonPass;
}

}
