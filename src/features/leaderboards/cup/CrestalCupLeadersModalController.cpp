#include "features/leaderboards/cup/CrestalCupLeadersModalController.h"

#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/leaderboards/cup/CrestalCupExample.h"
#include "ui/lists/LeftOutPlaces.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {

const ComponentClass<CrestalCupLeadersModalController> leadersClass("CrestalCupLeadersModalController");
const ViewExample leadersExample(crestalCupLeaderboardModal, [] {
    return ViewData(CrestalCupLeadersLoadData{CrestalCupLeaderboardType::OVERALL, exampleCupTable(), player().id});
});

using Entry = CrestalCupLeaderboard::Entry;

// The place of an entry in one of the tables, and its points there.
std::pair<int, int> standingOf(const Entry& entry, CrestalCupLeaderboardType type) {
    using enum CrestalCupLeaderboardType;
    switch (type) {
        case OVERALL: return {entry.crestalCupRank.value_or(0), entry.crestalCupScore.value_or(0)};
        case TOURNAMENT: return {entry.tournamentRank.value_or(0), entry.tournamentScore.value_or(0)};
        case ROYALE: return {entry.battleRank.value_or(0), entry.battleScore.value_or(0)};
        case NONE: break;
    }
    return {};
}

}

void CrestalCupLeadersModalController::describe(Fields<CrestalCupLeadersModalController>& f) {
    using M = CrestalCupLeadersModalController;
    f.inherit<UIScreen>();
    f("tabs", &M::tabs), f("title", &M::title), f("nobody", &M::nobody), f("scrollRect", &M::scrollRect);
    f("list", &M::list), f("scrollToUserInList", &M::scrollToUserInList);
}

void CrestalCupLeadersModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    if (const auto* given = data.as<CrestalCupLeadersLoadData>()) loadData = *given;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void CrestalCupLeadersModalController::afterLoad() {
    UIScreen::afterLoad();
    if (!loadData) return;
    tabs->select(int(loadData->loadLeaderboardTypeToLoad));
    tabs->onSelected.subscribe(this, [this](int index) { handleTabSelected(index); });
    handleTabSelected(int(loadData->loadLeaderboardTypeToLoad));
}

void CrestalCupLeadersModalController::handleTabSelected(int index) {
    if (!loadData) return;
    currentLeaderboardType = CrestalCupLeaderboardType(index);
    const CrestalCupLeaderboard& table = loadData->crestalCupLeaderboard;
    using enum CrestalCupLeaderboardType;
    if (currentLeaderboardType == OVERALL)
        updateLeadersList(table.userLocalCrestalCupPlayers, table.topCrestalCupPlayers);
    else if (currentLeaderboardType == TOURNAMENT)
        updateLeadersList(table.userLocalTournamentPlayers, table.topTournamentPlayers);
    else if (currentLeaderboardType == ROYALE)
        updateLeadersList(table.userLocalBattlePlayers, table.topBattlePlayers);
}

void CrestalCupLeadersModalController::updateLeadersList(const CrestalCupLeaderboard::Entries& local,
                                                         const CrestalCupLeaderboard::Entries& top) {
    title->setText(translate("crestalCup", "leaders-title-" + inLowerCase(enumText(currentLeaderboardType))));
    LeaderboardList::Data rows;
    std::shared_ptr<LeaderboardItemData> own;
    const auto add = [&](const Entry& entry) {
        const auto [rank, points] = standingOf(entry, currentLeaderboardType);
        LeaderboardEntry shown{.rank = rank, .userId = entry.userId};
        shown.rowData.trophies = points;
        rows.push_back(std::make_shared<LeaderboardItemData>(shown));
        rows.back()->isUserRow = entry.userId == loadData->userId;
        if (rows.back()->isUserRow) own = rows.back();
    };
    int maxTopEntryRank = 0;
    for (auto& entry : top) {
        if (!entry) continue;
        maxTopEntryRank = std::max(maxTopEntryRank, standingOf(*entry, currentLeaderboardType).first);
        add(*entry);
    }
    for (auto& entry : local)
        if (entry && standingOf(*entry, currentLeaderboardType).first > maxTopEntryRank) add(*entry);
    showLeftOutPlaces(rows);
    nobody->setActive(rows.empty());
    if (!std::exchange(isPositioned, true) && own) {
        scrollToUserInList->onScrollToUserInListStarted.subscribe(this, [this] {
            scrollToUserInList->onScrollToUserInListStarted.unsubscribe(this);
            UISounds::playSfx("Golf_UI_StandingsScroll");
        });
        scrollToUserInList->init(*scrollRect, own);
    }
    list->setData(std::move(rows));
}

}
