/*
 * Leads the player through full-screen club news: the rewards of finished seasons, a recap of
 * points earned since the last snapshot, and the result of a stage. processGlobalRewardsToClaim
 * looks for rewards first and turns to the recap only when there are none, while
 * gotoSeasonStageResultsIfNecessary is an entry of its own. The pages go up through enter, and
 * onContinueBtn picks the next step from the hub's current screen. They share rewardGrants:
 * checkForValidRewards fills it, showARewardGrant reads it and showClaimedItems empties it.
 */
#include "features/clubs/hub/ClubNewsPages.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/hub/ClubNewsWidgets.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "features/store/LateBag.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/RewardSums.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"

namespace Game {

static const ComponentClass<ClubNewsPages> clubNewsPagesClass("ClubNewsPages");
using ScreenState = ClubsHubScreenController::ScreenState;

void ClubNewsPages::describe(Fields<ClubNewsPages>& f) {
    using P = ClubNewsPages;
    f("continueText", &P::continueText), f("recapWidget", &P::recapWidget);
    f("seasonCompleteWidget", &P::seasonCompleteWidget);
    f("seasonStageCompleteWidget", &P::seasonStageCompleteWidget);
    f.method("onContinueBtn", &P::onContinueBtn);
}

ClubsHubScreenController& ClubNewsPages::hub() const { return *node().get<ClubsHubScreenController>(); }

void ClubNewsPages::enter(ScreenState page, const std::string& title, const std::string& buttonKey) {
    continueText->setText(translate("common", buttonKey));
    hub().enter(page, title, [this] { onContinueBtn(); });
}

void ClubNewsPages::onContinueBtn() {
    const ScreenState page = hub().getCurrentScreen();
    if (page == ScreenState::SeasonStageResults) return hub().gotoPresentStage();
    if (page == ScreenState::Recap) return hub().leaveNews();
    // showClaimedItems empties the list as soon as it starts, so a second press during the claim
    // ends here. After the claim the search runs again, and the page closes only when it finds
    // nothing more.
    if (rewardGrants.empty()) return;  // they are being claimed
    showClaimedItems().then(this, [this] { return checkForValidRewards(); }).then(this, [this] {
        rewardGrants.empty() ? hub().leaveNews() : showARewardGrant();
    });
}

// What the members have earned is shown once a start, for the present club.
struct Recap {
    bool hasBeenShown = false;
};
// Marks the recap as shown without showing it; the next check then only saves a fresh snapshot.
void ClubNewsPages::setClubsSeen() { world().part<Recap>().hasBeenShown = true; }

Promise<> ClubNewsPages::processGlobalRewardsToClaim() {
    // Callers that come while a check is running share its promise, so the list is not cleared and
    // refilled under it.
    if (isCheckingRewards()) return *check;
    if (hub().hasRewardsToShow() || hub().getCurrentScreen() == ScreenState::Recap) return Promise<>::resolved();
    check = checkForValidRewards().then(this, [this] {
        // Leaves before the flag and the snapshot are touched, so the recap can still come with a
        // later check.
        if (!rewardGrants.empty()) return showARewardGrant();
        const auto& club = hub().club();
        if (!club) return;
        auto& clubs = getService<GuildServiceApi>();
        const auto snapshot = clubs.getGuildSnapshot();
        // The exchange stands first in the condition, so the flag is set even when there is no
        // snapshot or it belongs to another club. The points of two different clubs are not
        // compared.
        if (!std::exchange(world().part<Recap>().hasBeenShown, true) && snapshot && snapshot->guildId == club->id)
            gotoRecapScreen(*snapshot);
        // The recap has taken its own copy by now, so the stored snapshot can be replaced, and the
        // next recap counts from this moment.
        clubs.saveGuildSnapshot(club.get());
    });
    return *check;
}

// --- a season is over

static const GuildUserData::SeasonRecord* recordOf(const GuildSeasonRewardDefn& reward) {
    // Null unless the player has a record for both the club and the season and it is processed
    // through the finals. The pointer leads into the player's own data, so SeasonReward does not
    // keep it and showARewardGrant looks it up again.
    const auto* record = player().guildUserData->guildRecords.get(reward.guildId);
    const auto* season = record ? record->seasonRecords.get(reward.guildSeasonId) : nullptr;
    return season && season->stagesProcessedThrough >= GuildSeasonStage::FINALS ? season : nullptr;
}

// Finds the rewards of seasons that are over and in which the player has a record.
Promise<> ClubNewsPages::checkForValidRewards() {
    rewardGrants.clear();
    std::vector<Promise<>> questions;
    for (auto& waiting : getService<RewardServiceApi>().getFilteredRewardsToClaim()) {
        const auto grant = std::dynamic_pointer_cast<GuildSeasonRewardGrant>(waiting);
        if (!grant || alreadyClaimedRewardGrantIDs.contains(grant->grantId)) continue;
        if (!recordOf(grant->guildSeasonRewardDefn)) continue;
        // Each grant is added when its config arrives, so the order of rewardGrants is that of the
        // answers, not that of the waiting rewards.
        questions.push_back(getService<GuildServiceApi>()
                                .getGuildSeasonConfigWithGuildSeasonId(grant->guildSeasonRewardDefn.guildSeasonId)
                                .then(this,
                                      [this, grant](const std::shared_ptr<const GuildSeasonConfig>& config) {
                                          if (config->getCurrentSeasonState() == GuildSeasonStage::END_SEASON)
                                              rewardGrants.push_back({grant, config});
                                      })
                                .ifPossible());
    }
    return allOf(questions);
}

void ClubNewsPages::showARewardGrant() {
    // Needs a non-empty list, which both callers check. The last entry gives the page its season
    // and result, but the prizes of all entries are collected, because one press claims them
    // together.
    const auto& [grant, config] = rewardGrants.back();
    const auto* record = recordOf(grant->guildSeasonRewardDefn);
    if (!record) return hub().leaveNews();
    std::vector<std::shared_ptr<GuildSeasonRewardGrant>> collected;
    std::vector<RewardItem> items;
    for (auto& reward : rewardGrants) collected.push_back(reward.grant), items.push_back(reward.grant->rewardItem);
    seasonCompleteWidget->setData(collected, *config, *record, hub().club() ? hub().club()->logo : "");
    enter(record->playoffsDivision == GuildSeasonDivision::TIN ? ScreenState::SeasonResultsNoTrophy
                                                               : ScreenState::SeasonResultsTrophy,
          translate("guilds", "season-results-rewards"),
          getNumberOfRewards(items) ? "button-collect-rewards" : "continue");
    node().findAbove<ClubHouseScreenController>()->showClubHubScreen();
}

// Claims all waiting rewards together, each grant only once.
Promise<> ClubNewsPages::showClaimedItems() {
    // Taken before the list is emptied below. Its bag type and reason stand for the whole claim,
    // even when several grants go out together.
    const auto last = rewardGrants.back().grant;
    std::vector<std::int64_t> ids;
    // The ids are noted before the request goes out, so a later search that still finds such a
    // grant waiting skips it. insert reports false for an id that is already there, which also
    // drops duplicates within the list.
    for (auto& reward : std::exchange(rewardGrants, {}))
        if (alreadyClaimedRewardGrantIDs.insert(reward.grant->grantId).second) ids.push_back(reward.grant->grantId);
    OpenMysteryRewardsLoadData bag{.mysteryBagType = last->guildSeasonRewardDefn.clubBagType,
                                   .locationOpened = "country clubs",
                                   .rewardSource = "country clubs"};
    // Read before the claim, since the claim can add to the inventory and the new items could then
    // not be told from the old.
    bag.previousUserClubAndBallIds = player().inventory->getExistingClubAndBallIds();
    const auto won =
        lockedWhile("CLUBS_RECAP_LOAD", getService<RewardServiceApi>().claimGlobalRewardGrants(ids, last->reason))
            .then(detached([bag](const std::vector<ClaimedRewardGrant>& claimed) {
                OpenMysteryRewardsLoadData opened = bag;
                for (auto& each : claimed) opened.rewardedItems.push_back(each.rewardedItem);
                return opened;
            }));
    return showOnceWon(won).catchError(this, tellFailure);
}

// --- since the last visit

void ClubNewsPages::gotoRecapScreen(const GuildSnapshot& snapshot) {
    const auto* season = hub().club()->getGuildSeasonInstance(snapshot.seasonId);
    if (!season) return;
    enter(ScreenState::Recap, translate("guilds", "recap-title"), "continue");
    // The page is already up while the config loads. The season is copied into the callback
    // because the pointer leads into the club, which may be replaced or gone when the answer
    // comes.
    lockedWhile("CLUBS_RECAP_LOAD",
                getService<GuildServiceApi>().getGuildSeasonConfigWithGuildSeasonId(snapshot.seasonId))
        .then(this,
              [this, snapshot, season = *season](const std::shared_ptr<const GuildSeasonConfig>& config) {
                  if (!hub().club()) return;
                  recapWidget->setData(snapshot, *hub().club(), season, *config,
                                       [this](auto& club, auto sortType, auto& seasonId) {
                                           hub().leaveNews();
                                           hub().onOpenClub(club, sortType, seasonId);
                                       });
              })
        .catchError(this, [this] {  // nothing to look back on
            // The player may have moved on before the failure arrives; only the recap itself is
            // closed, not whatever page has followed it.
            if (hub().getCurrentScreen() == ScreenState::Recap) hub().leaveNews();
        });
}

// --- a stage is over

// The player's settings keep the last stage of which the player was told: the season, the stage, and "missed" where the
// club had no part in it.
static const std::string delimiter = ".:*|||*:.", missed = delimiter + "missed";

// This text is both stored and compared, so a change to its form would make players hear of a
// stage again.
static std::string toldOf(const std::string& seasonId, GuildSeasonStage stage) {
    return seasonId + delimiter + std::string(enumText(stage));
}
// A club that has missed one stage misses the later ones of that season, too, and its members are told only once.
static bool hasBeenTold(const std::string& lastTold, const std::string& seasonId, GuildSeasonStage stage) {
    // The delimiter belongs to the prefix so that season "s1" does not match a note about season
    // "s10".
    return lastTold == toldOf(seasonId, stage) ||
           (lastTold.starts_with(seasonId + delimiter) && lastTold.ends_with(missed));
}

static void rememberTold(const std::string& stage) {
    const auto& settings = player().clientSettings;
    // Changed locally first, so hasBeenTold sees the new note at once, without waiting for the
    // server.
    settings->lastSeenClubSeasonState = stage;
    getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
}

bool ClubNewsPages::gotoSeasonStageResultsIfNecessary(const GuildInfo& club, const ClubSeasonShown& shown) {
    if (!club.activeSeason) return false;
    auto& clubs = getService<GuildServiceApi>();
    const auto& season = *club.activeSeason;
    const std::string id = shown.season.guildSeasonId;
    const auto previous = shown.config->getPreviousSeasonState(), current = shown.config->getCurrentSeasonState();
    // Nothing is remembered on this way out, so a stage that is not processed yet is asked about
    // again at the next call.
    if (season.guildSeasonId != id || !clubs.hasStageProcessedThrough(previous, &season)) return false;

    if (hasBeenTold(player().clientSettings->lastSeenClubSeasonState, id, current)) return false;
    // Remembered before the exits below, so a stage without a page of its own is settled as well.
    rememberTold(toldOf(id, current));
    if (current == GuildSeasonStage::REGULAR_SEASON || current == GuildSeasonStage::END_SEASON) return false;
    const bool isNew = club.createdTime >= shown.config->playoffStart;  // it could not have qualified
    // An older club without a cohort still gets the page right after the regular season, to learn
    // that it did not qualify. When the previous stage is a later one, the same club gets nothing.
    if (!season.cohortData && (isNew || previous > GuildSeasonStage::REGULAR_SEASON)) return false;

    const auto division = season.cohortData ? std::optional(season.cohortData->division) : std::nullopt;
    // Everything is captured by value, because the answer can come after the club and the shown
    // season have been replaced.
    auto tell = [=, this, config = shown.config, logo = club.logo,
                 title = season.localizedSeasonTitle()](bool hasMissed) {
        // Overwrites the plain note from above with one that ends in "missed", which silences the
        // later stages of this season.
        if (hasMissed) rememberTold(toldOf(id, current) + missed);
        seasonStageCompleteWidget->SetData(id, current, previous, division, hasMissed, *config, logo);
        enter(ScreenState::SeasonStageResults, title, "continue");
    };
    // If the question fails, the cohort decides: a club without a division counts as having missed
    // the stage. The function returns true before the answer is there.
    clubs.hasMissedStage(season, current).then(this, tell).catchError(this, [tell, division] { tell(!division); });
    return true;
}

}
