/*
 * Shows one league's standings: a table with zone lines and rewards, a header with a meter and a
 * countdown, and the modal that presents them after a match or at the league's end. The modal
 * obtains the table, from its own load data or from the server, and passes it on as
 * StandingsListLoadData, the type that the table and the header read. The table turns entries into
 * rows once loading is done, while the header fills itself as loading begins and refreshes its
 * countdown on each ping.
 */
#include "features/leaderboards/league/LeagueStandings.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/DivisionPicture.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<StandingsListController> standingsListClass("StandingsListController");
const ComponentClass<MyStandingsMeterController> standingsMeterClass("MyStandingsMeterController");
const ComponentClass<MyStandingsHeaderController> standingsHeaderClass("MyStandingsHeaderController");
const ComponentClass<StandingsModalController> standingsModalClass("StandingsModalController");

// For developers who open one of these views alone: a league of the third division, with the player in the eighth
// place.
LeagueLeaderboard exampleLeague() {
    // Both indexes count from 0 and belong to their zones: 0 to 5 go up, which makes six places,
    // and 17 to 20 go down, which makes four of the 21.
    LeagueLeaderboard table{.leagueId = "example", .divisionId = 3, .maxPromotionIndex = 5, .minRelegationIndex = 17};
    for (int i = 0; i < 21; ++i) {
        // Coins fall by 175 a place, from 3850 for the first to 350 for the last, so the entries
        // are already in order.
        LeagueLeaderboardEntry entry{.userId = "player-0" + std::to_string(40 + 7 * i), .coins = (22 - i) * 350 / 2};
        if (i == 7) entry.userId = player().id;
        table.entries.push_back(entry);
    }
    return table;
}

// The player stands eighth and the previous rank is 11, so the example also plays the climb from
// 11 to 8. The table is supplied, so the server is not asked for it.
const ViewExample standingsModalExample(standingsModal, [] {
    const LeagueLeaderboard table = exampleLeague();
    return ViewData(
        StandingsModalLoadData{{}, {.leagueId = table.leagueId, .divisionId = table.divisionId}, 11, table});
});

constexpr float indicatorEdge = 35;  // units between the ends of the meter and the middle of the first and last place

// The pointer leads into the player's data, which is replaced when the server sends an update. Use
// it at once and ask again later instead of keeping it.
const LeagueUserData::Entry* currentLeague() {
    const User& user = player();
    return user.leagueUserData->currentLeague ? &*user.leagueUserData->currentLeague : nullptr;
}

}

// --- the table

void StandingsListController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                        const ViewData& restoreState) {
    // Kept because the rows are built only in afterLoad, which does not receive the data.
    loadData = data.shared<StandingsListLoadData>();
    RankedList::beginLoad(loadPromise, data, restoreState);
}

void StandingsListController::afterLoad() {
    RankedList::afterLoad();
    if (!loadData) return;
    // The previous rank is used up here: it is set to -1, so that a second afterLoad shows the
    // list without playing the move again. Ranks count from 1, so 0 or less means that there is no
    // move to show.
    show(rowsOf(loadData->leaderboard),
         loadData->previousRank > 0 ? std::optional(std::exchange(loadData->previousRank, -1)) : std::nullopt);
}

// Ranks follow from the position among the entries, not among the rows, since zone lines take up
// rows of their own. For the example league a promotion line comes before rank 7 and a relegation
// line before rank 18, so 21 entries give 23 rows.
LeaderboardList::Data StandingsListController::rowsOf(const LeagueLeaderboard& table) const {
    LeaderboardList::Data rows;
    if (table.entries.empty()) return rows;  // of a league that the server has forgotten
    // Comes after the check for an empty table, because it throws when the game data does not list
    // the division.
    const auto bags = getService<LeagueServiceApi>().getMysteryBagsForRanks(table.divisionId);
    const std::string& own = player().id;
    for (int i = 0; i < int(table.entries.size()); ++i) {
        if (i == table.minRelegationIndex) rows.push_back(std::make_shared<LeaderboardItemData>(ZoneType::RELEGATION));
        // Without a promotion index no line is drawn. The index is the last place that goes up, so
        // the line belongs before the one after it.
        if (table.maxPromotionIndex && i == *table.maxPromotionIndex + 1)
            rows.push_back(std::make_shared<LeaderboardItemData>(ZoneType::PROMOTION));
        auto& row = *rows.emplace_back(std::make_shared<LeaderboardItemData>(table.entries[std::size_t(i)]));
        row.isUserRow = row.userId() == own;
        row.rank = i + 1;
        if (const BagType* bag = bags.get(row.rank)) row.bagTypeReward = *bag;
    }
    return rows;
}

// --- its head

void MyStandingsMeterController::describe(Fields<MyStandingsMeterController>& f) {
    f("leftCap", &MyStandingsMeterController::leftCap);
    f("rightCap", &MyStandingsMeterController::rightCap);
    f("userIndicator", &MyStandingsMeterController::userIndicator);
}

void MyStandingsMeterController::setData(int numRelegation, int numPromoted, int total, int userIndex) {
    Element& meter = *Element::of(node());
    // The width is read below, so the layout has to be settled first.
    meter.layOutNow();
    // For index 7 of 21 this is 7 / 20 = 0.35. On a meter 420 wide the indicator then stands at
    // 0.65 * 350 + 35 = 262.5, the first place at 385 and the last at 35. A league of one avoids a
    // division by zero and stands at the right.
    const float place = total > 1 ? float(userIndex) / float(total - 1) : 0;  // the first one stands at the right end
    for (auto [cap, count] : {std::pair(leftCap, numRelegation), std::pair(rightCap, numPromoted)}) {
        cap->node().setActive(count > 0);
        // The cap takes its zone's share of the width: 4 places of 21 on a meter 420 wide make 80.
        cap->setSizeAlong(Element::X, total > 0 ? meter.width() * float(count) / float(total) : 0);
    }
    userIndicator->setOffset({(1 - place) * (meter.width() - 2 * indicatorEdge) + indicatorEdge, 0});
}

void MyStandingsHeaderController::describe(Fields<MyStandingsHeaderController>& f) {
    using H = MyStandingsHeaderController;
    f.inherit<UIView>();
    f("meter", &H::meter), f("leagueEndsLabel", &H::leagueEndsLabel), f("timer", &H::timer);
    f("divisionNameLabel", &H::divisionNameLabel), f("divisionImage", &H::divisionImage);
}

void MyStandingsHeaderController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    // With other data the division and meter stay as they are, but the countdown still runs.
    if (const auto* league = data.as<StandingsListLoadData>()) {
        const LeagueLeaderboard& table = league->leaderboard;
        const auto index = table.indexOf(player().id);
        // A player who is not in the table is drawn at index 0, the right end.
        meter->setData(table.numRelegated(), table.numPromoted(), int(table.entries.size()), index.value_or(0));
        divisionNameLabel->setText(divisionNameOf(table.divisionId));
        showDivision(*divisionImage, table.divisionId);
    }
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { showTime(); });
    // Called once directly, so that the time is there before the first ping.
    showTime();
    UIView::beginLoad(loadPromise, data, restoreState);
}

// Counts down the player's current league, whichever table is on show, and hides the timer when
// there is none.
void MyStandingsHeaderController::showTime() {
    const auto* league = currentLeague();
    timer->setActive(league != nullptr);
    if (league)
        leagueEndsLabel->setText(
            translate("leagues", "leaderboards.finishes",
                      {{"date", TimeUtilFormatter::timeRemainingFormatShort(league->endTime - TimeUtil::now())}}));
}

// --- after a match, or at the league's end

void StandingsModalController::describe(Fields<StandingsModalController>& f) {
    using M = StandingsModalController;
    f.inherit<AwaitedScreen>();
    f("divisionNameLabel", &M::divisionNameLabel), f("dateLabel", &M::dateLabel), f("divisionImage", &M::divisionImage);
}

void StandingsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    const auto shown = data.shared<StandingsModalLoadData>();
    if (!shown) return loadPromise.reject(std::invalid_argument("There is no league to show"));
    // Taken over by hand: the data passed to UIScreen::beginLoad further down is of another type
    // and does not carry it.
    hidePromise = shown->hidePromise;
    const LeagueUserData::Entry& league = shown->leagueUserDataEntry;
    divisionNameLabel->setText(divisionNameOf(league.divisionId));
    showDivision(*divisionImage, league.divisionId);
    // A league that is no longer the player's current one is over, so its table is announced as
    // last week's.
    const bool isCurrent = currentLeague() && currentLeague()->leagueId == league.leagueId;
    dateLabel->setText(translate("leagues", isCurrent ? "results.match" : "results.last-week"));

    // A supplied table is wrapped in a resolved promise, so that both cases continue along the
    // same path.
    const auto table = shown->leagueLeaderboard ? Promise<LeagueLeaderboard>::resolved(*shown->leagueLeaderboard)
                                                : getService<LeagueServiceApi>().getLeagueLeaderboard(league.leagueId);
    table
        .then(this,
              [=, this](const LeagueLeaderboard& found) {
                  UIScreen::beginLoad(loadPromise, StandingsListLoadData{found, shown->previousRank}, restoreState);
              })
        .catchError(this, [loadPromise](const Failure& failure) { loadPromise.rejectIfPending(failure); });
}

}
