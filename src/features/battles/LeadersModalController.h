#pragma once
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/battles/BattleLeadersList.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "ui/lists/ScrollToUserInList.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The players who have won the most coins in a mode: ever, and this week. A derived class asks the mode's service.
class LeadersModalController : public UIScreen {
public:
    void handleTabSelected(int index);  // a LeaderboardSpan

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<LeadersModalController>& f);

protected:
    using Rows = BattleLeadersList::Data;
    virtual Promise<Rows> ask(LeaderboardSpan span) = 0;

    template <class Board>
    static Rows rowsOf(const Board& board) {
        const std::string player = getService<UserServiceApi>().getUserId().value_or("");
        return leadersRows(board.topEntries, board.userLocalEntries, [&](const auto& entry) {
            auto row = std::make_shared<BattleLeadersListItemData>();
            row->rank = entry.rank, row->userId = entry.userId, row->coinsEarned = entry.coinsEarned;
            row->isUserRow = entry.userId == player;
            return row;
        });
    }

private:
    void updateLeadersList(const Rows& rows);

    std::optional<Promise<Rows>> fetched[2];  // by span; each is asked for once
    int currentSpan = 0;
    Ref<ScrollView> scrollRect;
    Ref<BattleLeadersList> list;
    Ref<ScrollToUserInList> scrollToUserInList;
    Ref<Node> noLeaders;
};

}
