/*
 * Shows ranked lists of clubs in two windows: one for a season, with a choice of global or
 * division ranking and a search for other clubs, and one for all time and the current week. Both
 * send leaderboard results through rowsOf, which merges the best clubs with those around one club.
 * In the season window refresh is the common way to load a ranking: cancelling a search, changing
 * the dropdown and choosing a found club set the fields it reads and then call it. Each window
 * counts its requests, and an answer overtaken by a later request is ignored.
 */
#include "features/clubs/season/ClubLeaderboards.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "ui/lists/ListViewController.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<ClubsDivisionLeaderboardController> divisionBoardClass("ClubsDivisionLeaderboardController");
const ComponentClass<ClubLeadersModalController> clubLeadersClass("ClubLeadersModalController");
const ViewExample leadersExample(clubLeadersModal);

// A tap on a club leads from the window to its profile.
ClubOverviewItemData::ClickAction closeAndOpen(UIScreen* window, const ClubOverviewItemData::ClickAction& open) {
    return [window, open](auto& club, auto sortType, auto& seasonId) {
        const auto then = open;  // the window takes this function with it
        window->dismiss();
        // `open` may be empty; the tap then just closes the window.
        if (then) then(club, sortType, seasonId);
    };
}

// Goes by position, so it has to run after sorting: indexes 0, 2 and 4 are marked.
void stripe(ClubOverviewList::Data& rows) {
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->isOddRow = i % 2 == 0;
}

// Rows for the best clubs and for those around one club, each club once.
template <class F>
ClubOverviewList::Data rowsOf(const GuildLeaderboardResult& board, F isWanted) {
    ClubOverviewList::Data rows;
    const std::string own = player().guildUserData->activeGuild;
    for (auto* part : {&board.topEntries, &board.userLocalEntries})
        for (auto& entry : *part) {
            // The two parts can overlap. With ranks 1 to 50 at the top and 48 to 52 around the
            // club, the second part adds only 51 and 52, giving 52 rows.
            if (!isWanted(entry) || std::ranges::count(rows, entry.guildId, [](auto& row) { return row->guildId; }))
                continue;
            auto& row = *rows.emplace_back(std::make_shared<ClubOverviewItemData>());
            row.rank = entry.rank, row.guildId = entry.guildId, row.guildPoints = entry.rowData.clubPoints;
            row.isUserGuild = entry.guildId == own;
        }
    // Reading the rank without a check works because the loop above sets it on each row.
    std::ranges::stable_sort(rows, {}, [](auto& row) { return *row->rank; });
    stripe(rows);
    return rows;
}

}

// --- a season

void ClubsDivisionLeaderboardController::describe(Fields<ClubsDivisionLeaderboardController>& f) {
    using C = ClubsDivisionLeaderboardController;
    f.inherit<UIScreen>();
    f("clubsList", &C::clubsList), f("dropdown", &C::dropdown), f("searchInput", &C::searchInput);
    f("emptyLeaderboard", &C::emptyLeaderboard), f("cancelButton", &C::cancelButton);
    f.method("onSeasonPointsDropdown", &C::onSeasonPointsDropdown);
    f.method("onSearchInputBox", &C::onSearchInputBox), f.method("onSearchCancel", &C::onSearchCancel);
}

void ClubsDivisionLeaderboardController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                   const ViewData& restoreState) {
    if (const auto* given = data.as<LoadData>()) loadData = *given;
    dropdown->setOptions(
        {translate("guilds", "ranking-dropdown-global"), translate("guilds", "ranking-dropdown-division")},
        dropdownOption);
    UIScreen::beginLoad(loadPromise, data, restoreState);
    // Besides clearing the search, this makes the first request, for the club and division given
    // in loadData.
    onSearchCancel();
}
void ClubsDivisionLeaderboardController::onSearchCancel() {
    // loadData is left unchanged by a search, so the starting club can be restored from it here.
    currentGuildId = loadData.guildId, currentSeasonDivision = loadData.division;
    isOtherClub = false;
    searchInput->setTextSilently("");
    refresh();
}
void ClubsDivisionLeaderboardController::onSeasonPointsDropdown(int option) {
    dropdownOption = option;
    refresh();
}

void ClubsDivisionLeaderboardController::refresh() {
    auto& clubs = getService<GuildServiceApi>();
    // The search uses the same counter, so whichever of the two was started last decides what the
    // list shows.
    const int number = ++request;
    // Option 1 is the second entry given to setOptions in beginLoad, so the order there must
    // match.
    const bool isDivision = dropdownOption == 1;
    lockedWhile("CLUB_DIVISION_UI_UPDATE_LOCK",
                isDivision ? clubs.getGuildDivisionLeaderboard(loadData.seasonId, currentSeasonDivision, currentGuildId)
                           : clubs.getGuildLeaderboard(LeaderboardScope::SEASON, loadData.seasonId, currentGuildId))
        .then(this,
              [this, number, isDivision](const GuildLeaderboardResult& result) {
                  if (number == request) showEntries(result, isDivision);
              })
        .catchError(this, [this, number] {
            if (number == request) showRows({});
        });
}

void ClubsDivisionLeaderboardController::showEntries(const GuildLeaderboardResult& result, bool isDivision) {
    // Division ranks are made to start at 1. If the first top entry has rank 201, the club at 215
    // becomes 215 - 201 + 1 = 15. For the global ranking `first` is 1 and the ranks do not change.
    const int first = isDivision && !result.topEntries.empty() ? result.topEntries.front().rank : 1;
    // In a division ranking, clubs whose points belong to another division are left out. Without a
    // season config the division cannot be worked out, so all are kept.
    auto rows = rowsOf(result, [&](auto& entry) {
        return !isDivision || !loadData.seasonConfig ||
               loadData.seasonConfig->bracketConfigs.getDivisionForPoints(entry.rowData.clubPoints) ==
                   currentSeasonDivision;
    });
    for (auto& row : rows) {
        row->rank = *row->rank - first + 1;
        // The selected club is the one the ranking was requested for, which after a search may
        // differ from the player's own, marked by isUserGuild.
        row->isSelectedGuild = row->guildId == currentGuildId;
        row->clubPointSortType = ClubPointSortTypes::currentSeason, row->seasonId = loadData.seasonId;
        row->onClickAction = closeAndOpen(this, loadData.openClub);
    }
    showRows(std::move(rows));
    cancelButton->setActive(isOtherClub);
    clubsList->jumpTo([](auto& row) { return row.isSelectedGuild; });
}
void ClubsDivisionLeaderboardController::showRows(ClubOverviewList::Data rows) {
    // The rows are moved into the list at the end, so whatever looks at them has to come first.
    emptyLeaderboard->setActive(rows.empty());
    showLeftOutPlaces(rows);
    clubsList->setData(std::move(rows));
}

// --- another club

void ClubsDivisionLeaderboardController::onSearchInputBox() {
    if (searchInput->text().empty()) return;
    GuildSearchParams params;
    params.name = searchInput->text(), params.includeFull = true;
    const int number = ++request;
    lockedWhile("CLUB_DIVISION_SEARCH_LOCK", getService<GuildServiceApi>().getOpenGuilds(params))
        .then(this,
              [this, number](const std::vector<GuildSummary>& clubs) {
                  if (number != request) return;
                  ClubOverviewList::Data rows;
                  for (auto& club : clubs) {
                      auto& row = *rows.emplace_back(std::make_shared<ClubOverviewItemData>());
                      row.guildId = club.id, row.guildSummary = club;
                      // A tap on a found club keeps the window open and loads the ranking around
                      // that club, unlike a tap in a ranking.
                      row.onClickAction = [this](auto& chosen, auto, auto&) { showRanking(chosen); };
                  }
                  stripe(rows);
                  showRows(std::move(rows));
                  // Shown even when nothing was found, as it is the way back to the ranking.
                  cancelButton->setActive(true);
              })
        .catchError(tellFailure);
}
void ClubsDivisionLeaderboardController::showRanking(const GuildSummary& club) {
    currentGuildId = club.id, currentSeasonDivision = club.seasonDivision;
    isOtherClub = true;
    // The dropdown choice is kept, so the found club appears in the same kind of ranking, for its
    // own division if that is selected.
    refresh();
}

// --- all time, and this week

void ClubLeadersModalController::describe(Fields<ClubLeadersModalController>& f) {
    using C = ClubLeadersModalController;
    f.inherit<UIScreen>();
    f("clubsList", &C::clubsList), f("emptyLeaderboard", &C::emptyLeaderboard);
    f("retrievingClubs", &C::retrievingClubs);
    f.method("loadTab", &C::loadTab);
}
void ClubLeadersModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    if (const auto* given = data.as<LoadData>()) loadData = *given;
    UIScreen::beginLoad(loadPromise, data, restoreState);
    loadTab(0);
}
void ClubLeadersModalController::loadTab(int tab) {
    const int number = ++request;
    emptyLeaderboard->setActive(false);
    // The notice appears only if the list is empty; when tabs are switched, the old clubs stay
    // until the answer comes.
    retrievingClubs->setActive(clubsList->getData().empty());
    getService<GuildServiceApi>()
        .getGuildLeaderboard(tab == 0 ? LeaderboardScope::ALL_TIME : LeaderboardScope::WEEKLY, "",
                             player().guildUserData->activeGuild)
        .then(this,
              [this, number, tab](const GuildLeaderboardResult& result) {
                  if (number != request) return;
                  auto rows = rowsOf(result, [](auto&) { return true; });
                  // Without openClub the rows get no click action here, so a tap does not close
                  // this window.
                  if (loadData.openClub)
                      for (auto& row : rows) row->onClickAction = closeAndOpen(this, loadData.openClub);
                  std::vector<PlacesBefore::Place> places;
                  for (auto& row : rows) places.push_back({row->guildId, row->rank.value_or(0), row->rankMovement});
                  // The two tabs use different names, so a club's all-time place is not compared
                  // with its weekly one.
                  placesBefore.mark(tab == 0 ? "leaders" : "leadersOfTheWeek", "", places);
                  retrievingClubs->setActive(false);
                  emptyLeaderboard->setActive(rows.empty());
                  showLeftOutPlaces(rows);
                  clubsList->setData(std::move(rows));
                  clubsList->jumpTo([](auto& row) { return row.isUserGuild; });
              })
        .catchError(this, [this, number] {  // the other tab's clubs would be wrong here
            if (number != request) return;
            retrievingClubs->setActive(false), emptyLeaderboard->setActive(true);
            clubsList->setData({});
        });
}

}
