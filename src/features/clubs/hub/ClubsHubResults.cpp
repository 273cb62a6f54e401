/*
 * Leads the player through the result pages, one at a time. A check collects the claimable grants
 * whose season is over; the continue button claims them together and checks again, until none is
 * left. Only a check that finds no rewards can lead to the recap, which compares with the stored
 * snapshot of the club. The result of a stage has its own entry point and uses the client settings
 * to remember what has been told. Most steps wait for an answer, so the flags and currentScreen
 * decide whether a press or a late answer still counts.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/hub/ClubsHubScreenController.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "features/clubs/season/GuildRecapWidget.h"
#include "features/clubs/season/GuildSeasonResults.h"
#include "features/store/BagOpening.h"
#include "features/store/RewardSums.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/LockedWhile.h"

// What the player has missed: seasons that have ended, with their rewards; what the other members have earned; and a
// stage that is over.
namespace Game {

namespace {

// What the members have earned is shown once a start, for the present club.
struct Recap {
    bool hasBeenShown = false;
};

bool isOfClubSeason(GrantReason reason) {
    return reason == GrantReason::guildSeasonComplete || reason == GrantReason::guildSeasonPlayoffsComplete ||
           reason == GrantReason::guildSeasonFinalsComplete;
}

const GuildUserData::SeasonRecord* recordOf(const GuildSeasonRewardDefn& reward) {
    // Null when the player has no record for that club and season, or when it has not been
    // processed through FINALS. The pointer leads into the player's data, so callers look it up
    // when they need it and don't keep it.
    const auto* record = player().guildUserData->guildRecords.get(reward.guildId);
    const auto* season = record ? record->seasonRecords.get(reward.guildSeasonId) : nullptr;
    return season && season->stagesProcessedThrough >= GuildSeasonStage::FINALS ? season : nullptr;
}

// The player's settings keep the last stage of which the player was told: the season, the stage, and "missed" where the
// club had no part in it.
constexpr std::string_view delimiter = ".:*|||*:.";

std::string toldStage(const std::string& seasonId, GuildSeasonStage stage) {
    return seasonId + std::string(delimiter) + std::string(enumText(stage));
}
std::string missedStage(const std::string& stage) { return stage + std::string(delimiter) + "missed"; }

// A club that has missed one stage misses the later ones of that season, too, and its members are told only once.
bool hasBeenTold(const std::string& lastTold, const std::string& seasonId, GuildSeasonStage stage) {
    // The prefix includes the delimiter, so "s7" doesn't match a text stored for "s70".
    // missedStage("") yields just the delimiter and "missed": a text for "s7" with that ending
    // counts as told for each stage of "s7", but for none of "s8".
    const bool isOfSeason = lastTold.starts_with(seasonId + std::string(delimiter));
    return lastTold == toldStage(seasonId, stage) || (isOfSeason && lastTold.ends_with(missedStage("")));
}

void rememberTold(const std::string& stage) {
    const auto& settings = player().clientSettings;
    // Changed locally before the request is sent, so the next hasBeenTold() sees it without
    // waiting for the answer.
    settings->lastSeenClubSeasonState = stage;
    getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
}

}

// Uses up the recap for this start: processGlobalRewardsToClaim() then goes straight to saving the
// snapshot.
void ClubsHubScreenController::setClubsSeen() { world().part<Recap>().hasBeenShown = true; }

// --- rewards

Promise<> ClubsHubScreenController::processGlobalRewardsToClaim() {
    if (isProcessingRewards() || currentScreen == ScreenState::Recap) return Promise<>::resolved();
    isCheckingRewards = true;
    return checkForValidRewards().then(this, [this](bool hasRewards) {
        isCheckingRewards = false;
        // Rewards come first. The recap flag is not touched here, so a later call can still show
        // the recap.
        if (hasRewards) return showARewardGrant();
        if (!userClubInfo) return;
        auto& clubs = getService<GuildServiceApi>();
        const auto snapshot = clubs.getGuildSnapshot();
        // The exchange comes first in the condition, so the one chance is used up even when there
        // is no snapshot or it belongs to another club.
        if (!std::exchange(world().part<Recap>().hasBeenShown, true) && snapshot &&
            snapshot->guildId == userClubInfo->id)
            gotoRecapScreen(*snapshot);
        // Must stay behind the lines above, which still need the snapshot of the last visit.
        clubs.saveGuildSnapshot(userClubInfo.get());
    });
}

// Finds the rewards of seasons that are over and in which the player has a record.
Promise<bool> ClubsHubScreenController::checkForValidRewards() {
    rewardGrants.clear();
    Promise<bool> found;
    // Each question holds on to the search. When the last configuration has come, or failed, nobody does, and it ends.
    const std::shared_ptr<void> search(nullptr, [self = Ref<ClubsHubScreenController>(this), found](void*) {
        found.resolveIfPending(self && !self->rewardGrants.empty());
    });
    for (auto& waiting : player().rewards->rewardsToClaim) {
        const auto grant = std::dynamic_pointer_cast<GuildSeasonRewardGrant>(waiting);
        // A claimed grant may still be among the player's waiting rewards. Without the set of ids,
        // the check after a claim could offer it again.
        if (!grant || !isOfClubSeason(grant->reason) || alreadyClaimedRewardGrantIDs.contains(grant->grantId)) continue;
        if (!recordOf(grant->guildSeasonRewardDefn)) continue;
        getService<GuildServiceApi>()
            .getGuildSeasonConfigWithGuildSeasonId(grant->guildSeasonRewardDefn.guildSeasonId)
            .then(this,
                  [this, grant, search](const std::shared_ptr<const GuildSeasonConfig>& config) {
                      // Grants are added in the order in which their configurations arrive, so
                      // back() is the latest answer and not necessarily the latest season.
                      if (config->getCurrentSeasonState() == GuildSeasonStage::END_SEASON)
                          rewardGrants.push_back({grant, config});
                  })
            .ifPossible();
    }
    return found;
}

void ClubsHubScreenController::showARewardGrant() {
    // Needs at least one grant; callers come here only after a check that answered true. The page
    // shows the last one.
    const auto& [grant, config] = rewardGrants.back();
    const auto* record = recordOf(grant->guildSeasonRewardDefn);
    if (!record) return leaveResults();
    isShowingRewards = true;
    seasonCompleteWidget->setData(*grant, *config, *record, userClubInfo ? userClubInfo->logo : "");
    std::vector<RewardItem> items;
    // One press collects all grants, so the button counts the items of all of them and not just of
    // the one shown.
    for (auto& reward : rewardGrants) items.push_back(reward.grant->rewardItem);
    continueText->setText(translate("common", getNumberOfRewards(items) ? "button-collect-rewards" : "continue"));
    enter(record->playoffsDivision == GuildSeasonDivision::TIN ? ScreenState::SeasonResultsNoTrophy
                                                               : ScreenState::SeasonResultsTrophy,
          translate("guilds", "season-results-rewards"), [this] { onContinueBtn(); });
    house->showClubHubScreen();
}

// Claims all waiting rewards together, each grant only once.
Promise<> ClubsHubScreenController::showClaimedItems() {
    if (rewardGrants.empty()) return Promise<>::resolved();
    // Kept before the list is emptied below, because the bag type and the reason for the claim
    // come from this grant.
    const auto last = rewardGrants.back().grant;
    std::vector<std::int64_t> ids;
    // Emptying the list at once makes another press of the button do nothing while the claim runs.
    // The ids are marked before the answer, and insert() reports false for a duplicate, which is
    // then left out.
    for (auto& reward : std::exchange(rewardGrants, {}))
        if (alreadyClaimedRewardGrantIDs.insert(reward.grant->grantId).second) ids.push_back(reward.grant->grantId);
    OpenMysteryRewardsLoadData bag{.mysteryBagType = last->guildSeasonRewardDefn.clubBagType,
                                   .locationOpened = "country clubs",
                                   .rewardSource = "country clubs"};
    // Read before the claim is sent, so that it holds what the player owned without these rewards.
    bag.previousUserClubAndBallIds = player().inventory->getExistingClubAndBallIds();
    return lockedWhile("CLUBS_RECAP_LOAD", getService<RewardServiceApi>().claimGlobalRewardGrants(ids, last->reason))
        .then(this,
              [bag](const std::vector<ClaimedRewardGrant>& claimed) {
                  OpenMysteryRewardsLoadData opened = bag;
                  for (auto& each : claimed) opened.rewardedItems.push_back(each.rewardedItem);
                  // With nothing to show, the chain goes on without a bag.
                  return getNumberOfRewarded(opened.rewardedItems) < 1 ? Promise<>::resolved()
                                                                       : showBag(std::move(opened));
              })
        .catchError(tellFailure);
}

void ClubsHubScreenController::onContinueBtn() {
    using enum ScreenState;
    if (currentScreen == SeasonStageResults) {
        const auto stage =
            seasonConfigShowing ? seasonConfigShowing->getCurrentSeasonState() : GuildSeasonStage::END_SEASON;
        return stage == GuildSeasonStage::FINALS     ? gotoStandings(SeasonFinalsTab)
               : stage == GuildSeasonStage::PLAYOFFS ? gotoStandings(SeasonPlayoffsTab)
                                                     : gotoSeasonSummaryTab();
    }
    if (currentScreen == Recap) return leaveResults();
    if (!isShowingRewards || rewardGrants.empty()) return;  // they are being claimed
    // The check starts only after the claim and the bag are done. It fills rewardGrants anew, so
    // further grants get a page of their own before the results are left.
    showClaimedItems().then(this, [this] { return checkForValidRewards(); }).then(this, [this](bool areThereMore) {
        isShowingRewards = false;
        areThereMore ? showARewardGrant() : leaveResults();
    });
}
void ClubsHubScreenController::leaveResults() {
    isShowingRewards = false;
    // Leaving Recap here also lifts the guard in processGlobalRewardsToClaim() and keeps a late
    // failure of the recap from leaving a second time.
    currentScreen = ScreenState::SeasonsTab;
    userClubInfo ? returnToScreen() : house->gotoWelcomeScreen();
}

// --- since the last visit

void ClubsHubScreenController::gotoRecapScreen(const GuildSnapshot& snapshot) {
    // The caller has made sure that there is a club. A snapshot from a season that the club
    // doesn't have shows no recap.
    const auto* season = userClubInfo->getGuildSeasonInstance(snapshot.seasonId);
    if (!season) return;
    enter(ScreenState::Recap, translate("guilds", "recap-title"), [this] { onContinueBtn(); });
    continueText->setText(translate("common", "continue"));
    lockedWhile("CLUBS_RECAP_LOAD",
                getService<GuildServiceApi>().getGuildSeasonConfigWithGuildSeasonId(snapshot.seasonId))
        .then(this,
              [this, snapshot, season = *season](const std::shared_ptr<const GuildSeasonConfig>& config) {
                  if (!userClubInfo) return;
                  recapWidget->setData(snapshot, *userClubInfo, season, *config,
                                       [this](auto& club, auto sortType, auto& seasonId) {
                                           leaveResults();
                                           onOpenClub(club, sortType, seasonId);
                                       });
              })
        .catchError(this, [this](const Failure&) {  // nothing to look back on
            // The player may have moved on while it loaded; then the present screen is left alone.
            if (currentScreen == ScreenState::Recap) leaveResults();
        });
}

// --- a stage is over

// Shows the result of a stage, once for each stage of a season on all devices of the player together. True when the
// page shows, or is about to.
bool ClubsHubScreenController::gotoSeasonStageResultsIfNecessary() {
    if (!userClubInfo || !userClubInfo->activeSeason || !seasonInstanceShowing || !seasonConfigShowing) return false;
    auto& clubs = getService<GuildServiceApi>();
    const Season& season = *userClubInfo->activeSeason;
    const std::string id = seasonInstanceShowing->guildSeasonId;
    const auto previous = seasonConfigShowing->getPreviousSeasonState(),
               current = seasonConfigShowing->getCurrentSeasonState();
    // The season on show must be the active one, and the stage before the current one must have
    // been processed. Nothing is remembered before that, so a later call tries again.
    if (season.guildSeasonId != id || !clubs.hasStageProcessedThrough(previous, &season)) return false;

    if (hasBeenTold(player().clientSettings->lastSeenClubSeasonState, id, current)) return false;
    // Remembered before the checks below, so stages without a page of their own count as told,
    // too.
    rememberTold(toldStage(id, current));
    if (current == GuildSeasonStage::REGULAR_SEASON || current == GuildSeasonStage::END_SEASON) return false;
    // Without a cohort, only the step out of the regular season is worth a page. From
    // REGULAR_SEASON to PLAYOFFS the club is told that it missed; for a later stage it was already
    // out.
    if (!season.cohortData && previous > GuildSeasonStage::REGULAR_SEASON) return false;

    const auto division = season.cohortData ? std::optional(season.cohortData->division) : std::nullopt;
    auto tell = [this, id, current, previous, division](bool hasMissed) {
        // Replaces the text stored above with the "missed" one, which silences the later stages of
        // this season.
        if (hasMissed) rememberTold(missedStage(toldStage(id, current)));
        seasonStageCompleteWidget->SetData(id, current, previous, division, hasMissed, *seasonConfigShowing,
                                           userClubInfo->logo);
        continueText->setText(translate("common", "continue"));
        enter(ScreenState::SeasonStageResults, seasonTitle(), [this] { onContinueBtn(); });
    };
    clubs.hasMissedStage(season, current).then(this, tell).catchError(this, [tell, division](const Failure&) {
        // If the question fails, the cohort decides: no division means missed.
        tell(!division);
    });
    return true;
}

}
