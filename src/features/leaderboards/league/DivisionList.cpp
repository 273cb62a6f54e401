#include "features/leaderboards/league/DivisionList.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Percent.h"
#include "core/text/Translation.h"
#include "engine/math/Palette.h"
#include "engine/tween/MotionSetting.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "models/User.h"
#include "ui/theme/UISounds.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<DivisionItem> divisionItemClass("DivisionItem");
const ComponentClass<ListOf<DivisionItem>> divisionRowsClass("DivisionList");
const ComponentClass<DivisionListController> divisionListClass("DivisionListController");
const ComponentClass<LeagueEndResultsModalController> leagueEndClass("LeagueEndResultsModalController");

const ViewExample leagueEndExample(leagueEndResultsModal, [] {
    return ViewData(LeagueEndResultsLoadData{{}, {.divisionId = 3}, 4});
});

constexpr Seconds beforeTheMove = 0.7s, moveTime = 0.8s;  // of the player's picture, from division to division

std::string percent(const LeagueDivisionDefn& division) { return inPercent(std::to_string(division.bonusCardPrct)); }

// How many divisions lie between the two; above 0 when the second one is the higher one.
int climbFrom(int oldDivision, int newDivision) {
    auto& leagues = getService<LeagueServiceApi>();
    const auto placeOf = [&](int id) { return leagues.getDivisionIndex(leagues.getDivisionById(id)); };
    return placeOf(newDivision) - placeOf(oldDivision);
}
std::string verdict(int climb) {
    return translate("leagues", climb > 0   ? "results.promoted"
                                : climb < 0 ? "results.relegated"
                                            : "results.unchanged-rank");
}
void soundOf(int climb) {
    if (climb) UISounds::playSfx(climb > 0 ? "Golf_UI_Promoted" : "Golf_UI_Demoted");
}

void tellResult(const LeagueUserData::Entry& league, const LeagueLeaderboard& table, int rank) {
    const auto bags = getService<LeagueServiceApi>().getMysteryBagsForRanks(table.divisionId);
    const BagType* bag = bags.get(rank);
    AnalyticsUtils::post("league-results", {{"COIN_TOTAL", table.entries[std::size_t(rank) - 1].coins},
                                            {"PLAYER_RANK", rank},
                                            {"LEAGUE_DIVISION", league.divisionId},
                                            {"AWARD", bag ? std::string(enumText(*bag)) : "None"}});
}

}

// --- the ladder

void DivisionItem::describe(Fields<DivisionItem>& f) {
    using I = DivisionItem;
    f("highlight", &I::highlight), f("divisionNameLabel", &I::divisionNameLabel);
    f("rewardPercentLabel", &I::rewardPercentLabel), f("divisionImage", &I::divisionImage);
    f("profilePic", &I::profilePic);
}

void DivisionItem::show(const DivisionItemData& row) {
    highlight->setColor(row.isUserRow ? Palette::dew : Palette::cream);
    divisionNameLabel->setText(row.division.getDivisionName());
    rewardPercentLabel->setText("+" + percent(row.division));
    showDivision(*divisionImage, row.division.id);
    profilePic->node().setActive(row.isUserRow);
    const User& user = player();
    if (row.isUserRow) profilePic->setUserAndImage({user.id, user.username, user.profilePicURL}).ifPossible();
}

void DivisionListController::describe(Fields<DivisionListController>& f) {
    f.inherit<UIView>();
    f("list", &DivisionListController::list), f("climber", &DivisionListController::climber);
    f("climberPicture", &DivisionListController::climberPicture);
}

void DivisionListController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    ownDivision = divisionIdOf(player().leagueUserData);
    if (const auto* ended = data.as<LeagueEndResultsLoadData>()) {
        ownDivision = ended->newDivisionId;
        divisionBefore = ended->previousLeagueEntry.divisionId;
    }
    showPlayerIn(divisionBefore ? divisionBefore : ownDivision);
    UIView::beginLoad(loadPromise, data, restoreState);
}

void DivisionListController::showPlayerIn(std::optional<int> divisionId) {
    std::vector<DivisionItemData> rows;
    for (const LeagueDivisionDefn& division : getService<LeagueServiceApi>().getLeagueDivisions())
        rows.push_back({division, divisionId == division.id});
    std::ranges::stable_sort(rows, std::greater(), [](const DivisionItemData& row) { return row.division.id; });
    list->showAll(rows);
}

const ListViewItemData* DivisionListController::rowOf(std::optional<int> divisionId) const {
    for (auto& row : list->getData())
        if (row->value.division.id == divisionId) return row.get();
    return nullptr;
}

void DivisionListController::afterLoad() {
    UIView::afterLoad();
    whenListed([this] {
        const auto* own = rowOf(ownDivision);
        const auto* before = rowOf(divisionBefore);
        if (!own) return;
        const float middle = before ? (own->position + before->position) / 2 : own->position;
        (void)list->verticalScrollTo(middle - list->scrollRect()->window().height() / 2);
        if (before && before != own) callLater(this, beforeTheMove, [this] { move(); }).onRealTime();
    });
}

void DivisionListController::whenListed(std::function<void()> call) {
    list->onListViewPopulated.unsubscribe(this);
    list->onListViewPopulated.subscribe(this, [this, call = std::move(call)](auto&) {
        const auto once = call;
        list->onListViewPopulated.unsubscribe(this);
        once();
    });
}

void DivisionListController::move() {
    const auto *before = rowOf(divisionBefore), *own = rowOf(ownDivision);
    const User& user = player();
    if (!before || !own) return;
    const float from = before->position, to = own->position, height = own->size();
    climberPicture->setUserAndImage({user.id, user.username, user.profilePicURL}).ifPossible();
    climber->node().setParent(&list->rectTransform().node());
    list->placeAsRow(*climber, from, height);
    climber->node().setActive(true);
    showPlayerIn({});
    tween(this, from, to, world().part<MotionSetting>().ofMove(moveTime),
          [this, height](float place) { list->placeAsRow(*climber, place, height); })
        .ease(Ease::inOutCubic)
        .onRealTime()
        .onComplete([this] {
            showPlayerIn(ownDivision);
            climber->node().setActive(false);
        });
}

// --- after a league

void LeagueEndResultsModalController::describe(Fields<LeagueEndResultsModalController>& f) {
    using M = LeagueEndResultsModalController;
    f.inherit<AwaitedScreen>();
    f("leagueResultsTitleLabel", &M::leagueResultsTitleLabel), f("divisionNameLabel", &M::divisionNameLabel);
    f("placeLabel", &M::placeLabel), f("divisionImage", &M::divisionImage), f("prizes", &M::prizes);
    f("tableButton", &M::tableButton);
    f.method("showTable", &M::showTable);
}

void LeagueEndResultsModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                const ViewData& restoreState) {
    const auto* league = data.as<LeagueEndResultsLoadData>();
    if (!league) return loadPromise.reject(std::invalid_argument("There is no result to show"));
    endedLeague = league->previousLeagueEntry;
    const LeagueDivisionDefn& division = getService<LeagueServiceApi>().getDivisionById(league->newDivisionId);
    climb = climbFrom(endedLeague.divisionId, division.id);
    leagueResultsTitleLabel->setText(verdict(climb));
    divisionNameLabel->setText(division.getDivisionName());
    showDivision(*divisionImage, division.id);
    prizes->show(league->prizes);
    // Without the table the window opens all the same.
    addLoadDependency(
        getService<LeagueServiceApi>()
            .getLeagueLeaderboard(endedLeague.leagueId)
            .then(this, [this](const LeagueLeaderboard& table) { showPlace(table); })
            .catchError(this, [](const Failure& failure) { CrashManager::logNonFatalHandledException(failure); }));
    AwaitedScreen::beginLoad(loadPromise, data, restoreState);
}

void LeagueEndResultsModalController::showPlace(const LeagueLeaderboard& table) {
    const auto index = table.indexOf(getService<UserServiceApi>().getUserId().value_or(""));
    if (!index) throw std::runtime_error("The player is not in their league's table");
    finalTable = table;
    placeLabel->setText(translate("leagues", "results.place",
                                  {{"rank", toOrdinal(*index + 1, NumberFormat::Thousands)},
                                   {"division", divisionNameOf(endedLeague.divisionId)}}));
    placeLabel->node().setActive(true);
    tableButton->setActive(true);
    tellResult(endedLeague, table, *index + 1);
}

void LeagueEndResultsModalController::showTable() { openWindow(standingsModal, {{}, endedLeague, -1, finalTable}); }

void LeagueEndResultsModalController::beginShow() {
    soundOf(climb);
    AwaitedScreen::beginShow();
}

}
