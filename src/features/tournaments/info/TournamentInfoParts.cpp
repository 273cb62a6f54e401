/*
 * Settles what a tournament still owes the player, and opens the way into another golfer's round.
 * look() and show() can be called again and again, as they read the services afresh, while
 * collect() and watch() each start a chain of promises. A flag, isCollecting or isOnTheWay, is
 * raised before such a chain starts, so that a second press does not start another.
 */
#include "features/tournaments/info/TournamentInfoParts.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/replay/WatchModes.h"
#include "features/social/UserInfoManager.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/entry/RoundPreparation.h"
#include "features/tournaments/rewards/TournamentResults.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"

namespace Game {

// Tells whether a grant is worth collecting. With a mystery bag, or without a reward table to
// compare with, the answer is yes. Otherwise the place must fall within some row: with rows up to
// rank 3 and 10, place 7 pays through the second and place 11 does not. A place of 0 is ruled out
// first, since it would pass the comparison.
static bool pays(const TournamentRewardGrant& grant, const DivisionOf<TournamentConfigItem>& division) {
    const TournamentRewardDefn& won = grant.tournamentRewardDefn;
    if (won.hasMysteryBagToClaim() || !division || !division->scaledRewardPreview) return true;
    return won.place > 0 && std::ranges::any_of(division->scaledRewardPreview->rewards,
                                                [&](const auto& row) { return won.place <= row.maxRank; });
}

void PrizeToCollect::look(const TournamentInfo& tournament, const std::optional<Promise<>>& finalTable) {
    if (isCollecting) return;
    const auto& service = getService<TournamentServiceApi>();
    const auto due = service.getNextTournamentStandingsToDisplay();
    const bool isDue = due && due->tournamentId == tournament.id;
    const auto waiting = isDue ? service.getPendingRewardGrant(due->rewardDefnId, false) : nullptr;
    const bool hasWon = waiting && pays(*waiting, {tournament.config, due->division});
    grant = hasWon ? waiting : nullptr;
    // Without a win, the grant is processed at once, but its result waits until the final table
    // has closed. Meanwhile isCollecting holds off further calls, and grant stays null.
    if (!waiting || hasWon || !finalTable) return;
    isCollecting = true;
    TournamentRewardsProcessor::processRewards(waiting)
        .then(this, [table = *finalTable] { return table; })
        .then(this, [waiting] { return showCupResult(waiting); })
        .ifPossible()
        .then(this, [this] { isCollecting = false; });
}

void PrizeToCollect::collect() {
    // look() returns early while isCollecting is set, so it cannot replace the grant under the
    // steps below, which read the member and not a copy.
    if (!grant || std::exchange(isCollecting, true)) return;
    changed();
    TournamentRewardsProcessor::processRewards(grant)
        .then(this,
              [this] {
                  hasFailedBefore = false;
                  return TournamentRewardsProcessor::showClimb(grant, LayerType::Popups);
              })
        .catchError(this,
                    [this](const Failure& failure) {
                        hasFailedBefore = true;
                        tellFailure(failure);
                    })
        .then(this,
              [this] { return TournamentRewardsProcessor::claimRounds(grant->tournamentRewardDefn.tournamentId); })
        .ifPossible()
        .then(this, [this] {
            isCollecting = false;
            changed();
        });
}

void RoundToWatch::setup(Button& itsButton, Label& itsLabel, DownloadBarController& bar, Node& shownWhileDownloading) {
    button = itsButton, label = itsLabel;
    downloadBar = bar, whileDownloading = shownWhileDownloading;
}

void RoundToWatch::hide() { button->node().setActive(false); }

void RoundToWatch::show(const TournamentInfo& tournament) {
    const auto scheduled = getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule(tournament.id);
    const std::string me = getService<UserServiceApi>().getUserId().value_or("");
    const bool isOffered = scheduled && !isOnTheWay && scheduled->config->spectatorUserIds.contains(me) &&
                           !scheduled->config->featuredUserIds.empty();
    if (!isOffered) return hide();
    const std::string& user = *scheduled->config->featuredUserIds.begin();
    // The same golfer as last time needs no new request, and the button appears once the label has
    // a name. A new golfer clears the label first, so the old name is not shown for the new round.
    if (std::exchange(watchedUser, user) == user) return button->node().setActive(!label->text().empty());
    label->setText("");
    hide();
    UserInfoManager::instance()
        ->getSocialUserInfoData(user)
        .then(this,
              [this, user](const SocialUserInfo& player) {
                  // Drops a late answer for a golfer who has been replaced meanwhile. The button
                  // itself stays hidden until the next show() finds the text.
                  if (user == watchedUser) label->setText(translate("tournaments", "watch", {{"name", player.name}}));
              })
        .ifPossible();
}

void RoundToWatch::watch(TournamentInfoPointer tournament) {
    if (std::exchange(isOnTheWay, true)) return;
    const auto stage = std::size_t(tournament->config->getActiveStageIndex());
    TournamentConfigItem::DivisionStageConfig holes;  // of all divisions: the watched golfer may be in any
    for (const auto& division : tournament->config->divisions)
        for (const auto& hole : division.stages.at(stage).holeInfo) holes.holeInfo.push_back(hole);
    hide();
    bringHoles(holes, *downloadBar, *whileDownloading)
        .then(this,
              [tournament] {
                  // isOnTheWay stays set after this, so show() keeps the button hidden. A failure
                  // clears it, and the next show() can offer the round again.
                  FlowManager::instance()->loadGameMode(replayTournamentGameMode, WatchedTournament{tournament});
              })
        .catchError(this, [this](const Failure&) { isOnTheWay = false; });
}

}
