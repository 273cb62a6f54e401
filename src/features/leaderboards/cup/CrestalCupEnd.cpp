#include "features/leaderboards/cup/CrestalCupEnd.h"

#include "assets/BlueprintPaths.h"
#include "core/text/Translation.h"
#include "features/leaderboards/cup/CrestalCupExample.h"
#include "features/leaderboards/cup/CrestalCupRewardsProcessor.h"
#include "ui/views/FlowManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

const ComponentClass<CrestalCupTimesUpModalController> timesUpClass("CrestalCupTimesUpModalController");
const ViewExample timesUpExample("Screens/CrestalCup/ZCTimesUpModal", LayerType::Popups, [] {
    takeExampleCups();
    return ViewData(CrestalCupTimesUpLoadData{"cup.crestal.4"});
});

struct LastCrestalCupSeen {  // whose window was shown in this run of the game
    std::string id;
};

std::shared_ptr<CrestalCupRewardGrant> nextGrant() {
    const auto& cups = getService<CrestalCupServiceApi>();
    const CrestalCupEntry* entry = cups.getNextCrestalCupEntryToDisplay();
    return entry ? cups.getPendingRewardGrant(entry->rewardDefnIds, false) : nullptr;
}

}

void CrestalCupTimesUpModalController::describe(Fields<CrestalCupTimesUpModalController>& f) {
    f.inherit<UIScreen>();
    f("crestalCupLogo", &CrestalCupTimesUpModalController::crestalCupLogo);
    f("body", &CrestalCupTimesUpModalController::body);
}

void CrestalCupTimesUpModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    const auto* given = data.as<CrestalCupTimesUpLoadData>();
    if (!given) return loadPromise.reject(std::invalid_argument("There is no cup that has ended"));
    if (const auto user = getService<UserServiceApi>().getUser(); user && user->crestalCupUserData)
        for (const CrestalCupEntry& entry : user->crestalCupUserData->completedEntries) {
            if (entry.crestalCupId != given->crestalCupId) continue;
            body->setText(translate("crestalCup", "times-up-body", {{"cup", entry.overallLocalizedCupName()}}));
            if (!entry.logoImageUrl.empty())
                addLoadDependency(crestalCupLogo->setImageUrl(entry.logoImageUrl).ifPossible());
        }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

std::vector<std::string> CrestalCupEnd::waiting() {
    const auto grant = nextGrant();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

Promise<> CrestalCupEnd::show(UIView& home, const std::string& grantId) {
    const auto grant = nextGrant();
    if (!grant || std::to_string(grant->grantId) != grantId) return Promise<>::resolved();
    const std::string& cupId = grant->crestalCupRewardDefn.crestalCupId;
    const bool isTold = std::exchange(World::current().part<LastCrestalCupSeen>().id, cupId) == cupId;
    FlowManager* flow = FlowManager::instance();
    return (isTold ? Promise<>::resolved()
                   : openOver(home, BlueprintPaths::CrestalCupTimesUpModal, CrestalCupTimesUpLoadData{cupId}))
        .then(flow, [] { return CrestalCupRewardsProcessor::processAllCrestalCupRewards(); })
        .ifPossible()
        .then(flow, [flow] { return flow->loadFrontEndScreen(BlueprintPaths::MainMenuScreen); })
        .orTold();
}

}
