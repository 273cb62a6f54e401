/*
 * Shows the reward track of the season chosen on the missions screen, and keeps it up to date. New
 * season data, a change of language and the end of loading all lead to
 * determineRewardSeasonAndUpdate, which builds the rows anew and scrolls if the season or rank has
 * changed. Claims go to the MissionsScreenController above, while buying a rank opens its own
 * window.
 */
#include "features/progression/season/SeasonRewardsViewController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/progression/SeasonPassWindow.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "features/store/RewardServiceApi.h"
#include "models/User.h"
#include "ui/localization/LocManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<SeasonRewardsViewController> seasonRewardsViewClass("SeasonRewardsViewController");

static constexpr float aboveRank = 0.3f;  // of the visible height, above the row that it scrolls to

// Used for the rows and for the purchase window, so both show the same item for an id.
static std::optional<RewardItem> rewardOf(const std::string& id) {
    return getService<RewardServiceApi>().rewardItemFromRewardId(id);
}

void SeasonRewardsViewController::describe(Fields<SeasonRewardsViewController>& f) {
    f.inherit<UIView>();
    f("seasonRewardsList", &SeasonRewardsViewController::seasonRewardsList);
    f("noReward", &SeasonRewardsViewController::noReward);
    f("collectAllLabel", &SeasonRewardsViewController::collectAllLabel);
    f.method("collectAll", &SeasonRewardsViewController::collectAll);
}

void SeasonRewardsViewController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    rewardSeasonUserData = player().rewardSeason;
    // The event's data replaces the stored data first, because the price of the next rank is
    // worked out from it.
    hear<UserRewardSeasonDataUpdatedEvent>(this, [this](const UserRewardSeasonDataUpdatedEvent& event) {
        rewardSeasonUserData = event.rewardSeason;
        determineRewardSeasonAndUpdate();
    });
    // The rows and the label hold texts that are already translated, so they have to be built
    // again in the new language.
    if (auto* texts = LocManager::instance())
        texts->onLocalizationUpdated.subscribe(this, [this] { determineRewardSeasonAndUpdate(); });
    UIView::beginLoad(loadPromise, data, restoreState);
}

void SeasonRewardsViewController::afterLoad() {
    UIView::afterLoad();
    // Makes the next update count as new, so the list jumps to its place even if the season is the
    // same as before.
    shownRank = -1;
    determineRewardSeasonAndUpdate();
}

void SeasonRewardsViewController::determineRewardSeasonAndUpdate() {
    const auto* screen = node().findAbove<MissionsScreenController>();
    const auto* entry = screen ? screen->shownEntry() : nullptr;
    // Without a screen above or a season on it, the notice appears and the list is emptied below.
    noReward->setActive(!entry);
    const int toClaim = entry ? entry->rewardsToClaim() : 0;
    const bool areMany = toClaim > 1;  // then one flag claims them all
    setState(node(), areMany ? "many" : "");
    collectAllLabel->setText(translate("missions", "collect-all", {{"value", std::to_string(toClaim)}}));
    if (!entry) return seasonRewardsList->setData({});
    // A rank is only sold in the present season and while one is left to reach. The price comes
    // from the active entry, so it would not fit the ranks of a previous season.
    const bool isSold =
        !screen->getIsPreviousRewardSeasonSelected() && rewardSeasonUserData && !entry->isRewardSeasonComplete();
    const auto rows =
        seasonRows(*entry, isSold ? std::optional(rankUpPrice(*rewardSeasonUserData)) : std::nullopt, rewardOf);
    // The vector is const but its elements are shared pointers, so the rows themselves can still
    // be changed. This must happen before the list gets them.
    if (areMany)
        for (const auto& row : rows) row->flag.reset();
    seasonRewardsList->setData(rows);
    // The exchange stands first so that the season is stored in any case. shownRank is tested here
    // before the next line overwrites it.
    const bool isNew = std::exchange(shownSeason, entry->seasonId) != entry->seasonId || shownRank < 0;
    // Never stored below 0, since a negative value means that nothing has been shown yet.
    const int before = std::exchange(shownRank, std::max(entry->getCurrentStageIndex(), 0));
    // An update that leaves the rank as it was, such as after a claim, does not move the list
    // under the player's finger.
    if (isNew || shownRank != before) goToRank(isNew ? Scrolling::AtOnce : Scrolling::Smoothly);
}

// Scrolls to the first reward that can be claimed, else to the next rank.
void SeasonRewardsViewController::goToRank(Scrolling how) {
    // The new rows must be laid out first, because their positions are read below.
    seasonRewardsList->UpdateItems();
    const auto& rows = seasonRewardsList->getData();
    auto target = std::ranges::find_if(rows, [](auto& row) { return row->canClaimAny(); });
    if (target == rows.end())
        target = std::ranges::find_if(rows, [](auto& row) { return row->templateName == "MissionsNextRank"; });
    // With nothing to claim and no rank for sale, as in a finished season, the last row is the
    // target.
    if (target == rows.end() && !rows.empty()) target = std::prev(rows.end());
    if (target == rows.end()) return;
    // Without a scroll rect the height is 0, and the row is put at the very top.
    const float window = seasonRewardsList->scrollRect() ? seasonRewardsList->scrollRect()->window().height() : 0;
    // In a window 1000 high, a row at 1500 scrolls to 1200 and so has 300 of the track above it. A
    // row at 200 would give -100, which is raised to 0.
    seasonRewardsList->verticalScrollTo(std::max((*target)->position - window * aboveRank, 0.0f), how);
}

// Claims for the season on the screen, which may be the previous one.
void SeasonRewardsViewController::collectAll() {
    auto* screen = node().findAbove<MissionsScreenController>();
    if (const auto* entry = screen ? screen->shownEntry() : nullptr) screen->claim(claimOfAll(*entry));
}

// Works on the active season, whatever the screen shows, since only its ranks are sold. Does
// nothing if no rank is locked or the rank has no config.
void SeasonRewardsViewController::onPurchaseSeasonRewards() {
    const auto* entry =
        rewardSeasonUserData && rewardSeasonUserData->activeEntry ? &*rewardSeasonUserData->activeEntry : nullptr;
    const auto* stage = entry ? entry->getCurrentStage() : nullptr;
    const auto* config = stage ? entry->getStageConfig(stage->stage) : nullptr;
    if (!config) return;
    // The price is worked out afresh here, so it matches the points the player has when the window
    // opens.
    openWindow(missionsPurchasePassRankModal, {.hasPremiumPass = entry->boughtSeasonPass,
                                               .free = rewardOf(config->standardRewardId),
                                               .paid = rewardOf(config->premiumRewardId),
                                               .seasonId = entry->seasonId,
                                               .stage = stage->stage,
                                               .currencyPrice = rankUpPrice(*rewardSeasonUserData),
                                               .expireTime = entry->config->expirationTime()});
}

}
