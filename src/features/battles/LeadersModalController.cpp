#include "features/battles/LeadersModalController.h"

#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"

namespace Game {

void LeadersModalController::describe(Fields<LeadersModalController>& f) {
    using Window = LeadersModalController;
    f.inherit<UIScreen>();
    f("scrollRect", &Window::scrollRect), f("list", &Window::list), f("noLeaders", &Window::noLeaders);
    f("scrollToUserInList", &Window::scrollToUserInList);
    f.method("handleTabSelected", &Window::handleTabSelected);
}

void LeadersModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    fetched[0] = ask(LeaderboardSpan::ALL_TIME);
    addLoadDependency(*fetched[0]);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void LeadersModalController::afterLoad() {
    UIScreen::afterLoad();
    scrollToUserInList->onScrollToUserInListStarted.subscribe(this,
                                                              [] { UISounds::playSfx("Golf_UI_StandingsScroll"); });
    handleTabSelected(0);
}

// A board that comes while the other one is shown is kept for later. Without an answer the list stays as it is.
void LeadersModalController::handleTabSelected(int index) {
    if (index < 0 || index >= int(std::size(fetched))) return;
    currentSpan = index;
    auto& board = fetched[index];
    if (!board || board->state() == PromiseState::Rejected) board = ask(LeaderboardSpan(index));
    board
        ->then(this,
               [this, index](const Rows& rows) {
                   if (currentSpan == index) updateLeadersList(rows);
               })
        .catchError(tellFailure);
}

void LeadersModalController::updateLeadersList(const Rows& rows) {
    const auto own = std::ranges::find_if(rows, [](auto& row) { return row->isUserRow; });
    noLeaders->setActive(rows.empty());
    if (own != rows.end()) scrollToUserInList->init(*scrollRect, *own);
    list->setData(rows, own == rows.end());
}

}
