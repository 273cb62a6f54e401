/*
 * Shows a board of leaders for one of two spans and keeps both answers, so that going back to a
 * tab needs no new request. beginLoad() asks for the first board and adds it to what the load
 * depends on; afterLoad() then selects tab 0, which takes that same promise. Selecting a tab leads
 * through ask(), which a derived class provides, to updateLeadersList(), and each row writes
 * itself from its own data.
 */
#include "features/battles/LeadersModalController.h"

#include "core/text/NumberExtensions.h"
#include "engine/math/Palette.h"
#include "features/battles/BattleServiceApi.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<BattleLeadersListItem> battleLeadersListItemClass("BattleLeadersListItem");
static const ComponentClass<BattleLeadersList> battleLeadersListClass("BattleLeadersList");

static constexpr int longestLeadersName = 14;
static constexpr std::int64_t tooLongToWrite = 1'000'000'000;  // coins

void BattleLeadersListItem::describe(Fields<BattleLeadersListItem>& f) {
    using Row = BattleLeadersListItem;
    f("ground", &Row::ground), f("rankField", &Row::rankField), f("userNameField", &Row::userNameField);
    f("coinField", &Row::coinField), f("coinSign", &Row::coinSign), f("profilePic", &Row::profilePic);
}

void BattleLeadersListItem::UpdateImmediateData() {
    const auto& row = *data();
    ground->setColor(row.isUserRow ? Palette::dew : Palette::cream);
    rankField->setText(toOrdinal(row.rank, NumberFormat::Thousands) + (row.isLastRank ? "+" : ""));
    coinSign->setActive(row.coinsEarned.has_value());
    const std::int64_t coins = row.coinsEarned.value_or(0);
    // Coins go before points, and a row with neither stays blank. 999,999,999 coins are written in
    // full, while 1,000,000,000 go through toBigRounded().
    coinField->setText(row.coinsEarned    ? coins < tooLongToWrite ? toText(coins, NumberFormat::Thousands)
                                                                   : toBigRounded(coins, NumberFormat::Thousands)
                          : row.pointsEarned ? toText(*row.pointsEarned, NumberFormat::Thousands)
                                          : "");
    showPlayer(row.userId, longestLeadersName);
}

void LeadersModalController::describe(Fields<LeadersModalController>& f) {
    using Window = LeadersModalController;
    f.inherit<UIScreen>();
    f("scrollRect", &Window::scrollRect), f("list", &Window::list), f("noLeaders", &Window::noLeaders);
    f("scrollToUserInList", &Window::scrollToUserInList);
    f.method("handleTabSelected", &Window::handleTabSelected);
}

void LeadersModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    // ALL_TIME has to be the span with the value 0, since handleTabSelected() turns the index of a
    // slot straight into a span.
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
    // board is a reference into fetched, so a new promise is kept there. A pending or fulfilled
    // one is used again; a rejected one is replaced when its tab is next selected.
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
    // Without a row of the player, own is the end of the list and must not be dereferenced.
    if (own != rows.end()) scrollToUserInList->init(*scrollRect, *own);
    list->setData(rows, own == rows.end());
}

class BattleLeadersModalController final : public LeadersModalController {
    // rowsOf() turns the service's board into rows and marks the player's own, so this class has
    // only the request to add.
    Promise<Rows> ask(LeaderboardSpan span) override {
        return getService<BattleServiceApi>().getLeaderboard(span).then([](auto& board) { return rowsOf(board); });
    }

public:
    static void describe(Fields<BattleLeadersModalController>& f) { f.inherit<LeadersModalController>(); }
};
static const ComponentClass<BattleLeadersModalController> battleLeadersModalClass("BattleLeadersModalController");

}
