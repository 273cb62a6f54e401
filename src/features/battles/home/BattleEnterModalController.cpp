/*
 * Prepares the entry to one battle and tells the caller how it ended. beginLoad() copies the
 * caller's data, shows price and rules at once and sends the requests for prizes; afterLoad()
 * offers the pins, as that depends on the answers. Entering itself belongs to EntryWindow, and
 * closed() reads the outcome through hasEntered() to settle the caller's promise.
 */
#include "account/UserServiceApi.h"
#include "core/text/Translation.h"
#include "features/battles/home/BattleFacts.h"
#include "features/battles/home/FeaturedPlayers.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/tournaments/EntryWindow.h"
#include "features/tournaments/TournamentRewardsListItem.h"
#include "ui/views/UIManager.h"

namespace Game {

// The window before a battle: what it costs, how many go through, and what the first place wins. A player who may watch
// somebody in this battle can choose that instead.
class BattleEnterModalController final : public EntryWindow {
public:
    // The caller then hears that nothing was entered.
    void onSpectate() {
        openWindow(loadingVipRoyaleMatch, {loadData.division.config->id});
        dismiss();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<BattleEnterLoadData>();
        // Everything below reads the division, so a window opened without one stops here, before
        // anything is shown.
        if (!given || !given->division) throw std::logic_error("An entry belongs to a division");
        loadData = *given;
        const BattleDivision& division = loadData.division;
        auto& service = getService<BattleServiceApi>();
        // A battle without a price gets a default CurrencyPrice, so the later steps need not ask
        // whether there is one.
        cost = division->cost.value_or(CurrencyPrice());
        const bool isFree = service.isFreeForUser(cost), isMoney = cost.currency == CurrencyType::RealMoney;
        // A free entry has neither fee nor store item, even when its price is in real money. The
        // store item is looked up by price only when real money is to be paid. cost keeps the
        // price in both cases, and closed() passes on its currency.
        showEntry({.fee = isFree ? std::nullopt : std::optional(cost),
                   .token = isMoney && !isFree ? service.getStoreItem(cost.price) : nullptr,
                   .on = "battle",
                   .asksForPins = isUnlockedBySchool(QSchoolUnlock::StorePinsSection),
                   .isCrestalCupEnabled = division.config->zcPointsEnabled,
                   .end = BattleFacts::end(*division.config)});
        headerField->setText(localizedText(division.config->getName()));
        body->setText(BattleFacts::scoring(*division.config));
        needleField->setText(BattleFacts::needle(division));
        wayField->setText(BattleFacts::fewerAndFewer(division));
        isSpectator = std::ranges::count(division.config->spectatorUserIds,
                                         getService<UserServiceApi>().getUserId().value_or("")) > 0;
        spectateButton->setActive(isSpectator);
        featured->show(division.config->featuredUserIds);
        // Goes before the base class's beginLoad(), so that the load begins with these
        // dependencies already added.
        askForPrizes();
        EntryWindow::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        EntryWindow::afterLoad();
        // One place with coins is enough. When no rewards are cached, the list is empty and
        // hasCoins is false.
        const bool hasCoins = std::ranges::any_of(rewards(), [](auto& reward) { return reward.coins > 0; });
        offerPins(
            {.masteryPinCost = getService<CourseMasteryServiceApi>().getBattlePinCost(loadData.division->numHoles()),
             .showClubPoints = hasAnyClubPoints,
             .showVc = hasCoins},
            isSpectator ? NothingToGain::Waits : NothingToGain::Enters);
    }

    void closed() override {
        // A promise that is already settled is left as it is.
        if (!loadData.onEnterPromise.isPending()) return;
        if (hasEntered())
            loadData.onEnterPromise.resolve(BattleEnterLoadData::Choice{cost.currency, usesMasteryPin()});
        else
            loadData.onEnterPromise.reject(NonFatalException("Cancelled"));
    }

    static void describe(Fields<BattleEnterModalController>& f) {
        using Window = BattleEnterModalController;
        f.inherit<EntryWindow>();
        f("headerField", &Window::headerField), f("body", &Window::body), f("needleField", &Window::needleField);
        f("wayField", &Window::wayField), f("prizePart", &Window::prizePart);
        f("spectateButton", &Window::spectateButton), f("rewardDetails", &Window::rewardDetails),
            f("featured", &Window::featured);
        // No method of this class calls onSpectate(); it is reached through the name given here.
        f.method("onSpectate", &Window::onSpectate);
    }

private:
    using Rewards = std::vector<BagRewardPreview::RewardDefn>;
    // By place; empty until they are known.
    Rewards rewards() const {
        const BattleDivision& division = loadData.division;
        return getService<BattleServiceApi>()
            .getCachedBattleRewards(*division.config, division->divisionType)
            .value_or(Rewards());
    }

    // When the answer about clubs or rewards does not come, the window opens all the same.
    void askForPrizes() {
        const BattleDivision& division = loadData.division;
        auto& clubs = getService<GuildServiceApi>();
        // ifPossible() stands last here, so a failed request skips the callback and
        // hasAnyClubPoints stays false. In the same way clubPoints stays 0 in the next request.
        addLoadDependency(
            clubs.hasAnyClubPointsForGameType(division->divisionType, GameType::BATTLE, division->numHoles())
                .then(this, [this](bool hasAny) { hasAnyClubPoints = hasAny; })
                .ifPossible());
        addLoadDependency(
            clubs.getUserGuildSeasonPoints(division->divisionType, 1, GameType::BATTLE, division->numHoles(), {})
                .then(this,
                      [this](int points) {
                          // Points and rewards may come in either order, so each answer calls
                          // showPrize(). If 120 points come while no rewards are cached, the prize
                          // stays hidden; the rewards then show it with the 120.
                          clubPoints = points;
                          showPrize();
                      })
                .ifPossible());
        // Here ifPossible() stands before the last then(), so showPrize() runs after a failure too
        // and uses whatever the cache holds. The answer itself is dropped, as rewards() reads from
        // the cache.
        addLoadDependency(getService<BattleServiceApi>()
                              .getBattleRewardsAndUpdateConfigIfNeeded(division.config->id)
                              .then([] {})
                              .ifPossible()
                              .then(this, [this] { showPrize(); }));
    }

    void showPrize() {
        const Rewards all = rewards();
        // The check also guards front(), which is the first place and needs a list that is not
        // empty.
        prizePart->setActive(!all.empty());
        if (!all.empty())
            rewardDetails->Setup(
                std::make_shared<TournamentRewardsListItem::Record>(RankReward{1, all.front(), clubPoints}));
    }

    BattleEnterLoadData loadData;
    CurrencyPrice cost;
    bool isSpectator = false, hasAnyClubPoints = false;
    int clubPoints = 0;  // that the first place brings the player's club
    Ref<Label> headerField, body, needleField, wayField;
    Ref<Node> prizePart, spectateButton;
    Ref<TournamentRewardsListItem> rewardDetails;
    Ref<FeaturedPlayers> featured;
};
static const ComponentClass<BattleEnterModalController> battleEnterModalClass("BattleEnterModalController");

}
