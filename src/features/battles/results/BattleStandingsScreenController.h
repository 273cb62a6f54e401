#pragma once
#include "engine/interface/Button.h"
#include "features/battles/results/BattleTables.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Opens the battles' home, with the mode selection behind it.
Promise<> goToBattles();

// All rounds of a battle, also while they are played: whoever is out sees here who wins. Its data is the battle's id.
class BattleStandingsScreenController final : public UIScreen {
public:
    void onBack();  // to the battles' home
    void handleTabSelected(int index);
    void handleTabHubSelected(int index);  // players, or their clubs

    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<BattleStandingsScreenController>& f);

private:
    static constexpr int noStage = -1;
    void handleMatchEvents(const std::vector<MatchEventPointer>& events);
    void take(const MatchEvent& event);
    void setupTabs();
    void updateTabs();
    void updateSubTitleTextUI();
    void updateEntries();
    void showBattleHome();

    std::string battleId, matchId, userId;
    int maxStages = 3;
    std::map<int, BattleStageLeaderboard> stageLeaderboards;
    int selectedStageIndex = noStage, highestStageIndexCompleted = noStage, currentLiveStageIndex = noStage;
    std::optional<Instant> inputEndTime;  // of the running stage
    bool refreshLBData = false, userFinishedInTop10 = false, showsClubs = false, isLeaving = false;
    std::optional<Promise<>> getLeaderboardLoadPromise;  // until the match has answered

    Ref<ToggleGroup> tabs;
    std::vector<Ref<Label>> tabTitles;
    Ref<Label> subTitle;
    Ref<Node> clubsTab, playersPage, clubsPage;
    Ref<BattleStageTable> players;
    Ref<BattleClubTable> clubs;
};

}
