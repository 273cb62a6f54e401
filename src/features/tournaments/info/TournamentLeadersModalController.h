#pragma once
#include "engine/interface/Button.h"
#include "features/battles/BattleLeadersList.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "ui/lists/ScrollToUserInList.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Who has won the most coins in tournaments: ever, and this week.
class TournamentLeadersModalController final : public UIScreen {
public:
    void handleTabSelected(int index);  // a LeaderboardSpan

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<TournamentLeadersModalController>& f);

private:
    void updateLeadersList(const TournamentLeaderboardResult& leaderboard);

    std::optional<Promise<TournamentLeaderboardResult>> fetched[2];  // by span; each is asked for once
    int currentSpan = 0;
    Ref<ScrollView> scrollRect;
    Ref<BattleLeadersList> list;
    Ref<ScrollToUserInList> scrollToUserInList;
    Ref<Node> noLeaders;
};

}
