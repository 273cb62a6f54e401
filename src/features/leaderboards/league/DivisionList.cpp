#include "features/leaderboards/league/DivisionList.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Percent.h"
#include "core/text/Translation.h"
#include "engine/math/Palette.h"
#include "features/leaderboards/DivisionPicture.h"
#include "models/User.h"
#include "ui/theme/UISounds.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<DivisionItem> divisionItemClass("DivisionItem");
const ComponentClass<ListOf<DivisionItem>> divisionRowsClass("DivisionList");
const ComponentClass<DivisionListController> divisionListClass("DivisionListController");
const ComponentClass<LeagueEndResultsModalController> leagueEndClass("LeagueEndResultsModalController");

const ViewExample leagueEndExample("Modals/Leaderboards/LeagueEndResultsModal", LayerType::Popups, [] {
    return ViewData(LeagueEndResultsLoadData{{}, {.divisionId = 3}, 4});
});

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

void tellResult(const LeagueUserData::Entry& league, const LeagueLeaderboard& table) {
    const auto index = table.indexOf(getService<UserServiceApi>().getUserId().value_or(""));
    if (!index) throw std::runtime_error("The player is not in their league's table");
    const auto bags = getService<LeagueServiceApi>().getMysteryBagsForRanks(table.divisionId);
    const BagType* bag = bags.get(*index + 1);
    AnalyticsUtils::post("league-results", {{"COIN_TOTAL", table.entries[std::size_t(*index)].coins},
                                            {"PLAYER_RANK", *index + 1},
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
    const auto user = getService<UserServiceApi>().getUser();
    if (row.isUserRow && user)
        profilePic->setUserAndImage({user->id, user->username, user->profilePicURL}).ifPossible();
}

void DivisionListController::describe(Fields<DivisionListController>& f) {
    f.inherit<UIView>();
    f("list", &DivisionListController::list);
}

void DivisionListController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    const auto user = getService<UserServiceApi>().getUser();
    const auto own = user ? divisionIdOf(user->leagueUserData) : std::nullopt;
    std::vector<DivisionItemData> rows;
    for (const LeagueDivisionDefn& division : getService<LeagueServiceApi>().getLeagueDivisions())
        rows.push_back({division, own == division.id});
    std::ranges::stable_sort(rows, std::greater(), [](const DivisionItemData& row) { return row.division.id; });
    list->showAll(rows);
    UIView::beginLoad(loadPromise, data, restoreState);
}

void DivisionListController::afterLoad() {
    UIView::afterLoad();
    for (auto& row : list->getData())
        if (row->value.isUserRow) scrollTo(*row);
}

void DivisionListController::scrollTo(const ListViewItemData& row) {
    list->onListViewPopulated.unsubscribe(this);
    list->onListViewPopulated.subscribe(this, [this, &row](auto&) {
        list->onListViewPopulated.unsubscribe(this);
        (void)list->verticalScrollTo(row.position - list->scrollRect()->window().height() / 2);
    });
}

// --- after a league

void LeagueEndResultsModalController::describe(Fields<LeagueEndResultsModalController>& f) {
    using M = LeagueEndResultsModalController;
    f.inherit<AwaitedScreen>();
    f("leagueResultsTitleLabel", &M::leagueResultsTitleLabel), f("divisionNameLabel", &M::divisionNameLabel);
    f("rewardPercentLabel", &M::rewardPercentLabel), f("divisionImage", &M::divisionImage);
    f("profilePic", &M::profilePic), f("prizes", &M::prizes);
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
    rewardPercentLabel->setText("+" + percent(division));
    showDivision(*divisionImage, division.id);
    prizes->show(league->prizes);
    if (const auto user = getService<UserServiceApi>().getUser())
        profilePic->setUserAndImage({user->id, user->username, user->profilePicURL}).ifPossible();
    AwaitedScreen::beginLoad(loadPromise, data, restoreState);
}

// Only analytics needs this table, so nobody waits for it.
void LeagueEndResultsModalController::afterLoad() {
    AwaitedScreen::afterLoad();
    getService<LeagueServiceApi>()
        .getLeagueLeaderboard(endedLeague.leagueId)
        .then(this, [this](const LeagueLeaderboard& table) { tellResult(endedLeague, table); })
        .catchError(this, [](const Failure& failure) { CrashManager::logNonFatalHandledException(failure); });
}

void LeagueEndResultsModalController::beginShow() {
    soundOf(climb);
    AwaitedScreen::beginShow();
}

}
