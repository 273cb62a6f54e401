#pragma once
#include "features/tournaments/TournamentWindows.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// A row of a tournament's table: a player, or a line between those above and below a place.
struct TournamentStandingsItemData final : ListViewItemData {
    static constexpr const char* playerRow = "TournamentStandingsRow";
    static constexpr const char* dividerRow = "TournamentStandingsDividerRow";
    static constexpr int noRank = -1;
    using ListViewItemData::ListViewItemData;

    std::string dividerTitle;

    std::shared_ptr<const TournamentLeaderboard::Entry> entry;
    int rank = noRank;
    bool isUserRow = false;
    bool tournamentComplete = false;  // for the player
    DivisionOf<TournamentConfigItem> divisionConfig;
    std::shared_ptr<const TournamentConfigItem> tournamentConfigItem;
    std::string tournamentId;
    int stageIndex = 0;  // -1 in the table of all stages
    int currentHoleIndex = 0;
    bool hideEntryStatus = false, hideRank = false, showVipHighlight = false, forceShowScore = false;

    // A copy of the row, to show it outside the list.
    std::shared_ptr<TournamentStandingsItemData> clone() const {
        auto copy = std::make_shared<TournamentStandingsItemData>(*this);
        copy->setItem(nullptr);
        copy->inView = true;
        return copy;
    }
};

}
