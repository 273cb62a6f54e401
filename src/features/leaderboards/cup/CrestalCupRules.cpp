/*
 * Drives the rules and prizes of the cup with two separate views. One keeps a row of cards and its
 * toggles on the same page, whichever of them the player moves. The other asks the cup service for
 * the rewards of the active cup and bracket while it loads, and fills its prizes from the answer.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "models/User.h"
#include "ui/scrolling/PageTurner.h"
#include "ui/views/UIView.h"

namespace Game {

namespace {

// The rules, one on each card. The dots below follow the cards, and lead to them.
class CrestalCupRulesRewardsTabController final : public UIView {
public:
    // Each side passes its page to the other. The last line then sets the toggles to the page the
    // cards start on.
    void afterLoad() override {
        UIView::afterLoad();
        horizontalSnap->onRest.subscribe(this, [this](int page) { tabs->select(page); });
        tabs->onSelected.subscribe(this, [this](int page) { horizontalSnap->goTo(page); });
        tabs->select(horizontalSnap->page());
    }
    // Both subscriptions from afterLoad end here, before the base begins to unload, so that cards
    // and toggles no longer drive each other meanwhile.
    void beginUnload(const ViewPromise& unloadPromise) override {
        horizontalSnap->onRest.unsubscribe(this);
        tabs->onSelected.unsubscribe(this);
        UIView::beginUnload(unloadPromise);
    }
    static void describe(Fields<CrestalCupRulesRewardsTabController>& f) {
        f.inherit<UIView>();
        f("horizontalSnap", &CrestalCupRulesRewardsTabController::horizontalSnap);
        f("tabs", &CrestalCupRulesRewardsTabController::tabs);
    }

private:
    Ref<PageTurner> horizontalSnap;
    Ref<ToggleGroup> tabs;
};
const ComponentClass<CrestalCupRulesRewardsTabController> rulesTabClass("CrestalCupRulesRewardsTabController");

// What the places in the cup win. The coins depend on the player's bracket: a player without a cup sees only the bags.
class CrestalCupPrizesController final : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Hidden first, since show() reaches only prizes that have a reward row, and isn't called
        // at all without an active cup.
        for (Prize& prize : prizes) prize.coinsPart->setActive(false);
        if (const auto& cup = player().crestalCupUserData->activeEntry)
            addLoadDependency(getService<CrestalCupServiceApi>()
                                  .getCrestalCupRewards(cup->crestalCupId, cup->bracket)
                                  .then(this, [this](const CrestalCupRewards& rewards) { show(rewards); })
                                  .ifPossible());
        UIView::beginLoad(loadPromise, data, restoreState);
    }
    static void describe(Fields<CrestalCupPrizesController>& f) {
        f.inherit<UIView>();
        f("prizes", &CrestalCupPrizesController::prizes);
    }

private:
    struct Prize {
        Ref<Node> coinsPart;
        Ref<Label> coins;
        static void describe(Fields<Prize>& f) { f("coinsPart", &Prize::coinsPart), f("coins", &Prize::coins); }
    };
    void show(const CrestalCupRewards& rewards) {
        const auto& rows = rewards.bagRewardPreview.rewards;
        // Row i fills prize i, so both lists must be in the same order. The shorter one sets the
        // limit: with 5 prizes and 3 rows, the last two keep their coins hidden.
        for (std::size_t i = 0; i < std::min(prizes.size(), rows.size()); ++i) {
            prizes[i].coinsPart->setActive(rows[i].coins > 0);
            prizes[i].coins->setText(toText(rows[i].coins, NumberFormat::Thousands));
        }
    }
    std::vector<Prize> prizes;
};
const ComponentClass<CrestalCupPrizesController> prizesClass("CrestalCupPrizesController");

}

}
