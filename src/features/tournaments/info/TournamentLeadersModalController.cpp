#include "features/tournaments/info/TournamentLeadersModalController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<TournamentLeadersModalController> tournamentLeadersClass(
    "TournamentLeadersModalController");

void TournamentLeadersModalController::describe(Fields<TournamentLeadersModalController>& f) {
    using Window = TournamentLeadersModalController;
    f.inherit<UIScreen>();
    f("scrollRect", &Window::scrollRect), f("list", &Window::list), f("noLeaders", &Window::noLeaders);
    f("scrollToUserInList", &Window::scrollToUserInList);
    f.method("handleTabSelected", &Window::handleTabSelected);
}

void TournamentLeadersModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    fetched[0] = getService<TournamentServiceApi>().getLeaderboard(LeaderboardSpan::ALL_TIME);
    addLoadDependency(*fetched[0]);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void TournamentLeadersModalController::afterLoad() {
    UIScreen::afterLoad();
    scrollToUserInList->onScrollToUserInListStarted.subscribe(this,
                                                              [] { UISounds::playSfx("Golf_UI_StandingsScroll"); });
    handleTabSelected(0);
}

// A board that comes when the other one is looked at waits its turn. Without an answer the list keeps what it shows.
void TournamentLeadersModalController::handleTabSelected(int index) {
    if (index < 0 || index >= int(std::size(fetched))) return;
    currentSpan = index;
    auto& board = fetched[index];
    if (!board || board->state() == PromiseState::Rejected)
        board = getService<TournamentServiceApi>().getLeaderboard(LeaderboardSpan(index));
    board
        ->then(this,
               [this, index](const TournamentLeaderboardResult& leaderboard) {
                   if (currentSpan == index) updateLeadersList(leaderboard);
               })
        .catchError(tellFailure);
}

void TournamentLeadersModalController::updateLeadersList(const TournamentLeaderboardResult& leaderboard) {
    const std::string player = getService<UserServiceApi>().getUserId().value_or("");
    std::shared_ptr<BattleLeadersListItemData> own;
    auto rows =
        leadersRows(leaderboard.topEntries, leaderboard.userLocalEntries, [&](const TournamentLeaderboardEntry& entry) {
            auto row = std::make_shared<BattleLeadersListItemData>();
            row->rank = entry.rank, row->userId = entry.userId, row->coinsEarned = entry.coinsEarned;
            row->isUserRow = entry.userId == player;
            if (row->isUserRow) own = row;
            return row;
        });
    noLeaders->setActive(rows.empty());
    if (own) scrollToUserInList->init(*scrollRect, own);
    list->setData(std::move(rows), !own);
}

}
