#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/battles/results/BattleRewardsProcessor.h"
#include "features/battles/results/BattleStandingsScreenController.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/clubs/GuildServiceApi.h"
#include "models/User.h"
#include "physics/ground/Cup.h"
#include "presentation/audio/SoundComponents.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The pages at the end of a battle: how the player has done, the bag, and what the result means for the club and for
// the cup or league. The battles' home follows. A player who has not seen the standings yet gets those instead, and may
// stay there until somebody has won. Whatever fails on the way is left out.
class BattleEventEndFlowController final : public UIScreen {
public:
    // The device's back key does what the page's own button does, so that it skips nothing that the player has won.
    Promise<> onBackButton() override {
        auto* page = dynamic_cast<UIScreen*>(subViews->getCurrentView());
        return page ? page->onBackButton() : Promise<>::resolved();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<BattleEventEndFlowLoadData>();
        if (!given) throw NonFatalException("No battle has ended");
        loadData = *given;
        if (!loadData.gotoStandingScreen) {
            if (loadData.isLastStage) askForClubs();
            const Promise<> settled("the reward of a battle");
            addLoadDependency(settled);
            getService<BattleServiceApi>()
                .generateBattleRewardGrant(loadData.battleId)
                .then(this,
                      [this](const std::shared_ptr<BattleRewardGrant>& grant) {
                          rewardGranted = grant;
                          if (grant) loadData.bagTypeToClaim = grant->battleRewardDefn.clubBagType;
                      })
                .ifPossible()
                .finally(this, [settled] { settled.resolve(); });
        }
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void beginShow() override {
        constexpr Seconds untilMusic{0.3};
        UIScreen::beginShow();
        showPages();
        UISounds::playSfx(loadData.bagTypeToClaim ? "Golf_PG_Royale_WinnerFX" : "Golf_PG_Royale_LoserFX");
        callLater(this, untilMusic, [] { ScreenMusic::play(SoundClipTypes::Golf_PG_Royale_PostGameLoop); });
    }

    void beginHide() override {
        UIScreen::beginHide();
        ScreenMusic::play(SoundClipTypes::music);
    }

    static void describe(Fields<BattleEventEndFlowController>& f) {
        using Flow = BattleEventEndFlowController;
        f.inherit<UIScreen>();
        f("subViews", &Flow::subViews), f("vipResults", &Flow::vipResults), f("eventResults", &Flow::eventResults);
        f("clubEventResults", &Flow::clubEventResults), f("eventStandings", &Flow::eventStandings);
    }

private:
    // Asks what the place of the player's club brings each of its members.
    void askForClubs() {
        const std::string own = player().guildUserData->activeGuild;
        if (own.empty()) return;
        const auto clubs =
            getService<BattleServiceApi>().getGuildLeaderboard(loadData.battleId, loadData.stageCount - 1);
        const auto season = clubs.then(this, [this, own](auto& clubs) {
            eventResultsLoadData.battleGuildLeaderboard = clubs;
            return getService<GuildServiceApi>().getGuildSeasonConfigWithGuildId(own);
        });
        addLoadDependency(season
                              .then(this,
                                    [this, own](auto& season) {
                                        const auto& clubs =
                                            eventResultsLoadData.battleGuildLeaderboard->userLocalEntries;
                                        const auto club =
                                            std::ranges::find(clubs, own, &BattleGuildLeaderboardEntry::guildId);
                                        eventResultsLoadData.activeGuildSeasonPointsConfig = season->pointsConfig;
                                        if (club != clubs.end())
                                            extraClubPoints = battleBonusOf(season->pointsConfig, club->rank);
                                    })
                              .ifPossible());
    }

    void fillResults() {
        const auto& table = loadData.leaderboard;
        eventResultsLoadData.usersRank = rank();
        if (loadData.userLBEntry && !loadData.userLBEntry->bestShotDistances.empty())
            eventResultsLoadData.bestShot =
                std::max(loadData.userLBEntry->bestShotDistances.front() - Cup::outerLip, 0.0f);
        if (loadData.isLastStage && table && !table->rows.empty())
            eventResultsLoadData.winnerUserId = table->rows.front().userId;
        else if (loadData.isLastStage && rewardGranted)
            eventResultsLoadData.winnerUserId = rewardGranted->battleRewardDefn.winnerUserId;
        eventResultsLoadData.isLastStage = loadData.isLastStage;
        eventResultsLoadData.stageCount = loadData.stageCount;
        eventResultsLoadData.battleId = loadData.battleId;
        if (rewardGranted) {
            eventResultsLoadData.bagTypeToClaim = rewardGranted->battleRewardDefn.clubBagType;
            eventResultsLoadData.coinsToClaim = rewardGranted->rewardItem.virtualCoins;
        }
    }

    void showPages() {
        if (loadData.gotoStandingScreen) return showStandings();
        fillResults();
        tellResult(rank());
        // The comparison with a star has already said how the player did: only a winner has more to hear. The table
        // after a round has said it, too: without a prize, there is nothing to add.
        const auto featured = comparison();
        const bool hasPrize = eventResultsLoadData.bagTypeToClaim || eventResultsLoadData.coinsToClaim > 0;
        const bool isTold = rank() != 1 && (featured || (loadData.leaderboard && !hasPrize));
        (featured ? see(vipResults.get(), *featured) : Promise<>::resolved())
            .then(this,
                  [this, isTold] {
                      return isTold ? Promise<>::resolved() : see(eventResults.get(), eventResultsLoadData);
                  })
            .then(this, [this] { return collectReward(); })
            .then(this, [this] { return showClubs(); })
            .ifPossible()
            .then(this, [this] { loadData.leaderboard ? leave() : showStandings(); });
    }

    void tellResult(std::optional<int> rank) const {
        const auto session = getService<BattleServiceApi>().getCurrentMatchSession();
        Json::Object told{{"MODE", "battle"},
                          {"PLAYER_RANK", rank.value_or(0)},
                          {"BATTLE_ID", loadData.battleId},
                          {"MATCH_ID", session ? session->matchInfo->id : "unknown"}};
        if (loadData.bagTypeToClaim) told["BAG_TO_CLAIM"] = std::string(enumText(*loadData.bagTypeToClaim));
        AnalyticsUtils::post("battle-results", told);
    }

    // A player who is out before the end of a battle with featured players cannot be compared with them yet.
    std::optional<BattleVIPEventResultsLoadData> comparison() const {
        const auto session = getService<BattleServiceApi>().getCurrentMatchSession();
        if (loadData.featuredUserIds.empty() || !loadData.isLastStage || !session || !loadData.leaderboard) return {};
        if (session->division.config->id != loadData.battleId) return {};
        BattleVIPEventResultsLoadData compared{.battleId = loadData.battleId,
                                               .globalStats = session->lastBattleGlobalStats,
                                               .divisionStats = session->lastBattleDivisionStats,
                                               .leaderboard = loadData.leaderboard,
                                               .userLBEntry = session->getCurrentStageLBEntry()};
        compared.userDivision = session->division->divisionType;
        for (const std::string& id : loadData.featuredUserIds)
            if (const auto* row = loadData.leaderboard->find(id)) compared.featuredUserLBEntries.push_back(*row);
        return compared.userLBEntry && !compared.featuredUserLBEntries.empty() ? std::optional(compared) : std::nullopt;
    }

    // A player who comes from the menu has no row here: then the reward knows the place.
    std::optional<int> rank() const {
        if (loadData.userLBEntry && loadData.userLBEntry->rank) return loadData.userLBEntry->rank;
        const int place = rewardGranted ? rewardGranted->battleRewardDefn.place : 0;
        return place > 0 ? std::optional(place) : std::nullopt;
    }

    // Resolves when the page has closed, or could not open
    Promise<> see(UIView* page, const ViewData& data) {
        const Promise<> seen("a page of a battle's end");
        subViews->onViewDidHide.subscribe(this, [seen, page](UIView* hidden) {
            if (hidden == page) seen.resolveIfPending();
        });
        subViews->loadView(page, data).catchError(this, [seen] { seen.resolveIfPending(); });
        return seen;
    }

    Promise<> collectReward() {
        if (!rewardGranted) return Promise<>::resolved();
        return BattleRewardsProcessor::collect({rewardGranted}, rewardGranted)
            .catchError(tellFailure)
            .then(this, [this] { return BattleRewardsProcessor::showClimb(rewardGranted, LayerType::Popups); });
    }

    Promise<> showClubs() {
        if (extraClubPoints < 1) return Promise<>::resolved();
        eventResultsLoadData.triggerClubSfx = true;
        return see(clubEventResults.get(), eventResultsLoadData);
    }

    // The last page: its own back button leads on. When the match does not answer, there is nothing to stay for.
    void showStandings() {
        subViews->loadView(eventStandings.get(), loadData.battleId).catchError(this, [] {
            goToBattles().catchError(tellFailure);
        });
    }

    // Leads to the battles' home: the player has seen the table before these pages.
    void leave() {
        constexpr int goodPlace = 10;
        auto* flow = FlowManager::instance();
        const auto place = rank();
        const bool isHappy = place && *place <= goodPlace;
        const auto asked = isHappy ? flow->showRateUsModalIfAllowed().ifPossible() : Promise<>::resolved();
        asked.then(this, [] { return goToBattles(); }).catchError(this, [this](const Failure& failure) {
            tellFailure(failure);
            showStandings();
        });
    }

    BattleEventEndFlowLoadData loadData;
    EventResultsLoadData eventResultsLoadData;
    BattleRewardsProcessor::Grant rewardGranted;  // none when nothing was won, or when it did not come
    int extraClubPoints = 0;

    Ref<UILayer> subViews;
    Ref<UIView> vipResults, eventResults, clubEventResults, eventStandings;
};

static const ComponentClass<BattleEventEndFlowController> battleEndFlowClass("BattleEventEndFlowController");

}
