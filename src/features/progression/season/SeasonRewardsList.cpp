/*
 * Turns a season entry into the rows of the reward track and draws them. seasonRows makes the
 * data, with a template name for each kind of row, and the row classes fill their labels and
 * rewards from it in UpdateImmediateData. Presses are not handled here: a row looks for the
 * controller above it in the node tree and passes the claim or purchase on, and does nothing if
 * there is none.
 */
#include "features/progression/season/SeasonRewardsList.h"

#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "features/progression/season/SeasonRewardsViewController.h"

namespace Game {

using Entry = RewardSeasonUserData::Entry;

static const ComponentClass<SeasonRewardsList> seasonRewardsListClass("SeasonRewardsList");
static const ComponentClass<SeasonRewardsRow> seasonRewardsRowClass("SeasonRewardsRow");
static const ComponentClass<SeasonRewardColumn> seasonRewardColumnClass("SeasonRewardColumn");
static const ComponentClass<SeasonNextRankRow> seasonNextRankRowClass("SeasonNextRankRow");
static const ComponentClass<SeasonHeadRow> seasonHeadRowClass("SeasonHeadRow");

// None if nothing is left in the vault.
static const Entry::Stage* vaultStage(const Entry& entry, int vaultIndex) {
    const Entry::Stage* next = nullptr;
    for (const Entry::Stage& stage : entry.stages) {
        if (stage.stage <= vaultIndex) continue;
        // Keeps the first locked rank but goes on searching, since a claimable reward takes
        // precedence. With vaultIndex 20, rank 21 collected, 22 claimable and 23 locked, the
        // result is 22; once 22 is collected too, it is 23.
        if (!stage.unlocked && !next) next = &stage;
        for (SeasonReward which : seasonRewards)
            if (stage.canClaim(which, entry.boughtSeasonPass)) return &stage;
    }
    return next;
}

SeasonRewardsList::Data seasonRows(const Entry& entry, const std::optional<CurrencyPrice>& price,
                                   const std::function<std::optional<RewardItem>(const std::string&)>& rewardOf) {
    // The head row is there even if the entry has no ranks, so the result is never empty.
    SeasonRewardsList::Data rows{std::make_shared<SeasonRewardsItemData>("MissionsRewardHead")};
    // -1 stands for no vault; then every rank gets a row of its own.
    const int vault = entry.config ? entry.config->vaultIndex : -1;
    const auto* current = entry.getCurrentStage();
    bool hasFlag = false;
    // Shared by the ranks and the vault row, so that both take part in the search for the one
    // flagged reward.
    const auto add = [&](const Entry::Stage& stage, const char* templateName) {
        auto row = std::make_shared<SeasonRewardsItemData>(templateName);
        row->seasonId = entry.seasonId, row->stageItem = stage, row->canCollectPremiumRewards = entry.boughtSeasonPass;
        // Without a config the row is still added, but both of its rewards stay empty.
        if (const auto* config = entry.getStageConfig(stage.stage)) {
            row->standardRewardItem = rewardOf(config->standardRewardId);
            row->premiumRewardItem = rewardOf(config->premiumRewardId);
        }
        // Only the first claimable row gets the flag, and its standard reward goes before the
        // premium one. Rows must therefore be added from top to bottom.
        if (!hasFlag && row->canClaimAny())
            row->flag = row->canClaim(SeasonReward::Standard) ? SeasonReward::Standard : SeasonReward::Premium;
        hasFlag |= row->flag.has_value();
        rows.push_back(std::move(row));
    };
    for (const Entry::Stage& stage : entry.stages) {
        // With vaultIndex 9, ranks 0 to 9 have their own rows and those from 10 on share the vault
        // row. This comes before the sale below, so a next rank inside the vault gets no purchase
        // row.
        if (vault >= 0 && stage.stage > vault) continue;
        // Compares addresses, which works because the loop takes the ranks by reference; a copy
        // would never match. The purchase row lands directly above the rank it sells.
        if (&stage == current && price) {
            auto next = std::make_shared<SeasonRewardsItemData>("MissionsNextRank");
            next->stageItem = stage, next->price = *price;
            rows.push_back(std::move(next));
        }
        add(stage, "MissionsRewardRow");
    }
    if (const auto* stage = vault >= 0 ? vaultStage(entry, vault) : nullptr) add(*stage, "MissionsRewardVaultRow");
    return rows;
}

// With 50 points required, 30 reached and a rate of 2, the price is (50 - 30) * 2 = 40. It stays 0
// without an active season, a locked rank or a config for that rank.
CurrencyPrice rankUpPrice(const RewardSeasonUserData& data) {
    CurrencyPrice price{0, CurrencyType::Premium};
    const auto* stage = data.activeEntry ? data.activeEntry->getCurrentStage() : nullptr;
    const auto* config = stage ? data.activeEntry->getStageConfig(stage->stage) : nullptr;
    if (config) price.price = float((config->pointsRequired - data.points) * data.activeEntry->config->pcPerPointRate);
    return price;
}

// --- a rank

void SeasonRewardColumn::describe(Fields<SeasonRewardColumn>& f) {
    using C = SeasonRewardColumn;
    f("reward", &C::reward), f("states", &C::states), f("condition", &C::condition);
}
void SeasonRewardsRow::describe(Fields<SeasonRewardsRow>& f) {
    using R = SeasonRewardsRow;
    f("stageNumber", &R::stageNumber), f("standard", &R::standard), f("premium", &R::premium);
    f.method("onClaimStandard", &R::onClaimStandard), f.method("onClaimPremium", &R::onClaimPremium);
    f.method("onVaultInstructions", &R::onVaultInstructions);
}

void SeasonRewardsRow::UpdateImmediateData() {
    stageNumber->setText(rankText(data()->stageItem.stage));
    standard->show(*data(), SeasonReward::Standard);
    premium->show(*data(), SeasonReward::Premium);
}

// Draws one reward of the row. The state is "next" for the flagged reward, "ready" for another
// claimable one, "collected" for one already taken, and empty for one still out of reach.
void SeasonRewardColumn::show(const SeasonRewardsItemData& row, SeasonReward which) {
    const auto& stage = row.stageItem;
    const bool isCollected = stage.isCollected(which), isPremium = which == SeasonReward::Premium;
    reward->setSeasonRewardData(row.reward(which), {.unlocked = stage.unlocked,
                                                    .canCollect = !isCollected,
                                                    .hasPremiumPass = row.canCollectPremiumRewards,
                                                    .isPremium = isPremium});
    // The missing pass is named before the missing rank, so a premium reward that lacks both asks
    // for the pass.
    const bool needsPass = isPremium && !row.canCollectPremiumRewards;
    condition->setText(needsPass ? translate("missions", "lock.pass")
                                 : translate("missions", "lock.rank", {{"rank", rankText(stage.stage)}}));
    if (row.canClaim(which))
        setState(*states, row.flag == which ? "next" : "ready");
    else
        setState(*states, isCollected ? "collected" : "");
}

void SeasonRewardsRow::claim(SeasonReward which) {
    auto* screen = node().findAbove<MissionsScreenController>();
    const auto& column = which == SeasonReward::Standard ? *standard : *premium;
    // Both claim buttons come here without a condition, so this check keeps a locked or collected
    // reward from being sent. The picture is passed by address and stays with the column.
    if (screen && data() && data()->canClaim(which)) screen->claim(claimOf(*data(), which), {&column.picture()});
}

void SeasonRewardsRow::onVaultInstructions() {
    if (auto* screen = node().findAbove<MissionsScreenController>()) screen->onVaultInstructions();
}

// --- the way to the next one

void SeasonNextRankRow::describe(Fields<SeasonNextRankRow>& f) {
    f("nextRank", &SeasonNextRankRow::nextRank), f("price", &SeasonNextRankRow::price);
    f.method("onPurchaseSeasonRewards", &SeasonNextRankRow::onPurchaseSeasonRewards);
}
void SeasonNextRankRow::UpdateImmediateData() {
    nextRank->setText(translate("missions", "next-rank", {{"rank", rankText(data()->stageItem.stage)}}));
    price->setCosts({data()->price});
}
void SeasonNextRankRow::onPurchaseSeasonRewards() {
    // The row passes no price or rank along; the view works both out again from its current data.
    if (auto* track = node().findAbove<SeasonRewardsViewController>()) track->onPurchaseSeasonRewards();
}

}
