#pragma once
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/standings/TournamentStandingsRow.h"
#include "ui/lists/ScrollToUserInList.h"
#include "ui/views/UIView.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// The table of a tournament, of one stage or of all, in the order of the server. It opens at the player's row. Other
// views show it inside their own, and load it with TournamentStandingsLoadData.
class TournamentStandingsController final : public UIView {
public:
    void created() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<TournamentStandingsController>& f);

private:
    static constexpr int allStages = -1;
    enum class ListState { NONE, ACTIVE_STANDINGS, FINAL_STANDINGS };
    using Rows = TournamentStandingsList::Data;

    void updateTournamentLeaderboardState();
    void enterState(ListState newState);
    void endLoad();  // with or without a table

    int currentActiveStageIndex() const { return config().getActiveStageIndex(); }
    void checkStageProcessed();
    void setupFilter();
    void onFilterDropdownValueChanged(int option);
    int stepsOfStages() const;  // how many have begun or are closed: each step brings another table, or a final one
    void followStages();

    void updateStageViewing();
    void getLeaderboard(int stageFetching);
    void updateLeaderboardRows();
    std::shared_ptr<TournamentStandingsItemData> rowOf(std::shared_ptr<const TournamentLeaderboard::Entry> entry) const;
    void insertLine(Rows& rows, int lastRank, std::string_view key) const;
    void insertCutLine(Rows& rows) const;
    void insertNextTournamentLine(Rows& rows) const;
    void showBestRound(const TournamentStandingsItemData* finalRow);
    void positionList(const std::shared_ptr<TournamentStandingsItemData>& row);

    const TournamentConfigItem& config() const { return *loadData.tournamentConfig; }

    TournamentStandingsLoadData loadData;
    TournamentServiceApi* tournamentService = nullptr;
    ListState state = ListState::NONE;
    std::optional<TournamentEntry> activeTournamentEntry, completedTournamentEntry;
    DivisionOf<TournamentConfigItem> divisionConfig;
    std::map<int, std::shared_ptr<const TournamentLeaderboard>> allLeaderboards;  // by stage
    int stageViewing = allStages;
    bool waitingForStageProcess = false;  // the server has yet to draw the cut line of the stage before
    int stepsSeen = 0;                    // when the tables were asked for
    // Until the first table has come, or cannot be had. The page may be there before.
    std::optional<Promise<>> getLeaderboardLoadPromise;
    bool isPositioned = false;  // this stage's table, at the player's row
    // What the item above the list showed last.
    std::shared_ptr<TournamentStandingsItemData> previousScore;
    bool hasToldEnd = false;

    Ref<TournamentStandingsRow> bestRankItem;
    Ref<ScrollView> scrollRect;
    Ref<CanvasGroup> scrollGroup;
    Ref<ScrollToUserInList> scrollToUserInList;
    Ref<TextDropdown> filterDropdown;
    Ref<Node> sortFilterRow, noStandings;
};

}
