/*
 * Fills the rules page and the rewards page. The rules page needs one number from the global game
 * data. The rewards page gets its battle from the window's data, has the service fetch the
 * rewards, and then reads them from the service's cache for each division chosen. The ranks are
 * shown at once, and club points are added when they arrive, provided the same division is still
 * selected.
 */
#include "features/battles/home/BattleRewardsController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/clubs/GuildServiceApi.h"
#include "models/GameDataServiceApi.h"

namespace Game {

static const ComponentClass<BattleRulesController> battleRulesClass("BattleRulesController");
static const ComponentClass<BattleRewardsController> battleRewardsClass("BattleRewardsController");

void BattleRulesController::describe(Fields<BattleRulesController>& f) {
    f.inherit<UIView>();
    f("clubBattleRules", &BattleRulesController::clubBattleRules);
}

void BattleRulesController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                      const ViewData& restoreState) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto least = gameData ? gameData->getSetting("guildBattleBonusPlayerMinimum") : std::nullopt;
    // The number falls back to 2 when the game data has not been cached or lacks the setting.
    clubBattleRules->setText(translate("battle", "rules-page-5-body", {{"minReq", least.value_or("2")}}));
    UIView::beginLoad(loadPromise, data, restoreState);
}

void BattleRewardsController::describe(Fields<BattleRewardsController>& f) {
    using View = BattleRewardsController;
    f.inherit<UIView>();
    f("divisions", &View::divisions), f("rewards", &View::rewards), f("noRewards", &View::noRewards);
}

void BattleRewardsController::created() {
    UIView::created();
    divisions->onValueChanged.subscribe(this, [this](int index) { handleDivisionSelected(index); });
}

// The schedule leaves the rewards out, so this page asks for them. When they do not come, the page says so.
void BattleRewardsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                        const ViewData& restoreState) {
    const auto* given = data.as<BattleRulesRewardsLoadData>();
    // Without a division in the data the battle is null, and the page goes straight to saying that
    // there are no rewards.
    battle = given && given->division ? given->division.config : nullptr;
    // Tabs for a single division would offer no choice, so they are hidden.
    divisions->node().setActive(battle && battle->divisions.size() > 1);
    if (battle) {
        std::vector<std::string> names;
        int chosen = 0;
        for (const auto& division : battle->divisions) {
            // The names follow the order of the battle's divisions, so an index from the tabs also
            // fits that list.
            if (division.divisionType == given->division->divisionType) chosen = int(names.size());
            names.push_back(division.getName());
        }
        divisions->setOptions(names, chosen);
        // The fetched config is dropped, since the rewards are read from the cache afterwards. A
        // failed request still leads to the last step, which then finds no rewards and shows that.
        // As a load dependency, the page waits for all of this.
        addLoadDependency(getService<BattleServiceApi>()
                              .getBattleRewardsAndUpdateConfigIfNeeded(battle->id)
                              .then([] {})
                              .ifPossible()
                              .then(this, [this, chosen] { handleDivisionSelected(chosen); }));
    } else {
        noRewards->setActive(true);
    }
    UIView::beginLoad(loadPromise, data, restoreState);
}

void BattleRewardsController::handleDivisionSelected(int index) {
    if (index < 0 || index >= std::ssize(battle->divisions)) return;
    selectedDivision = {battle, battle->divisions[std::size_t(index)].divisionType};
    const auto tiers = getService<BattleServiceApi>().getCachedBattleRewards(*battle, selectedDivision->divisionType);
    // Missing rewards become an empty list. That leads to no ranks, so the message appears and no
    // points are asked for.
    ranks =
        rewardsByRank(tiers.value_or(std::vector<BagRewardPreview::RewardDefn>()), selectedDivision->maxParticipants);
    noRewards->setActive(ranks.empty());
    rewards->showAll(ranks, true);
    // Comes last because it asks about the ranks just worked out.
    askForClubPoints();
}

void BattleRewardsController::askForClubPoints() {
    auto& clubs = getService<GuildServiceApi>();
    if (!clubs.isUserInGuild() || ranks.empty()) return;
    // One request goes out for each rank, in the order of the ranks, so the answer at index i
    // belongs to ranks[i].
    std::vector<Promise<int>> points;
    for (const RankReward& place : ranks)
        points.push_back(clubs.getUserGuildSeasonPoints(selectedDivision->divisionType, place.rank, GameType::BATTLE,
                                                        selectedDivision->numHoles(), {}));
    allOf(points)
        .then(this,
              [this, type = selectedDivision->divisionType](const std::vector<int>& all) {
                  // The player may have changed the division while the points were on their way.
                  // The sizes must agree too, because the loop uses one index for both lists.
                  if (type != selectedDivision->divisionType || all.size() != ranks.size()) return;
                  for (std::size_t i = 0; i < ranks.size(); ++i) ranks[i].clubPoints = all[i];
                  rewards->showAll(ranks);
              })
        .ifPossible();
}

}
