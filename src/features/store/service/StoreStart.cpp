#include "account/LoginManager.h"
#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/PinOfReward.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/OpenStore.h"
#include "features/store/service/MysteryBoxService.h"
#include "features/store/service/PromoCodeService.h"
#include "features/store/service/RewardService.h"
#include "features/store/service/StoreReminders.h"
#include "features/store/service/StoreService.h"
#include "features/store/service/TicketNotices.h"
#include "ui/views/UIManager.h"

namespace Game {

// Tells what pins have added in a match whose results nobody has seen.
static void tellOfPins(const std::string& matchId, RewardedItem paid) {
    if (const auto pin = PinOfReward::take(paid))
        getService<CourseMasteryServiceApi>().displayMasteryPinPaid(*pin, {paid});
    getService<PinServiceApi>()
        .getPropPinResults(matchId, 0, 0)
        .then([](const std::vector<PropPinResult>& results) {
            if (!results.empty()) getService<PinServiceApi>().showPropConclusion(results);
        })
        .ifPossible();
}

// Claims rewards that the player was promised but did not get, because the game ended at that moment.
// The wallet shows them.
static Promise<> claimWhatWasLeft(GrantReason reason) {
    std::vector<std::int64_t> grants;
    Map<std::int64_t, std::string> matches;
    for (auto& grant : getService<RewardServiceApi>().getFilteredRewardsToClaim()) {
        if (!grant || grant->reason != reason) continue;
        grants.push_back(grant->grantId);
        if (const auto* match = dynamic_cast<const H2HMatchRewardGrant*>(grant.get()))
            matches[grant->grantId] = match->h2HRewardsDefn.matchId;
    }
    if (grants.empty()) return Promise<>::resolved();
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants(grants, reason)
        .then(detached([matches](const std::vector<ClaimedRewardGrant>& claimed) {
            for (auto& each : claimed)
                if (const auto* match = matches.get(each.grantId)) tellOfPins(*match, each.rewardedItem);
        }));
}

static void addToMenu(MenuEntries& menu) {
    using Moment = MenuEntries::Moment;
    menu.tabs.push_back({.place = MenuEntries::TabPlace::Store,
                         .icon = "icons/store",
                         .text = "menu.store",
                         .screen = storeScreen,
                         .menu = "STORE",
                         .badge = "StoreBadgeController",
                         .open = [] { return loadWindow(storeScreen).then([](const Ref<UIView>&) {}); }});
    menu.widgets.push_back(
        {.place = MenuEntries::Place::Buttons, .rank = 10, .blueprint = "Components/FreeRewardsButton"});
    menu.arrivals.push_back({Moment::BagGrants, "what was left of bags",
                             [](UIView&) { return claimWhatWasLeft(GrantReason::mysteryBox); }});
    menu.arrivals.push_back({Moment::MatchGrants, "what was left of matches",
                             [](UIView&) { return claimWhatWasLeft(GrantReason::h2hMatch); }});
}

const Feature storeFeature("store", [](FeatureStart& game) {
    game.managers.addService<StoreServiceApi>([] {
        LoginManager::instance()->completesWhen([] { return !getService<StoreServiceApi>().getStoreItems().empty(); });
        return std::make_shared<StoreService>();
    });
    game.addManager<TicketNotices>();
    game.addService<RewardServiceApi, RewardService>();
    game.addService<MysteryBoxServiceApi, MysteryBoxService>();
    game.addService<PromoCodeServiceApi, PromoCodeService>();
    game.menu.reminders.push_back({.name = "bags", .rank = 1, .list = bagReminders});
    game.menu.reminders.push_back({.name = "pin chest", .rank = 3, .list = pinChestReminders});
    game.menu.reminders.push_back({.name = "offers", .rank = 9, .list = offerReminders});
    game.menu.notices.push_back({.name = "tickets",
                                 .rank = 5,
                                 .isWaiting = [] { return TicketNotices::instance()->isWaiting(); },
                                 .showNext = [] { return TicketNotices::instance()->showNext(); }});
    addToMenu(game.menu);
});
}
