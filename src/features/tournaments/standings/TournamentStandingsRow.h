/*
 * Holds the data of a table's rows and the two kinds of row that show it. The controller fills one
 * item data for each player or dividing line, and the constructor's argument says which kind it
 * is. The list then hands the data to a row, which reads it through data() and reports with
 * OnUpdateComplete when nothing more is to come.
 */
#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// A row of a tournament's table: a player, or a line between those above and below a place.
struct TournamentStandingsItemData final : ListViewItemData {
    static constexpr const char* playerRow = "TournamentStandingsRow";
    static constexpr const char* dividerRow = "TournamentStandingsDividerRow";
    // Lies below every place that a line can be drawn at, so rows without a rank never count as
    // beyond it.
    static constexpr int noRank = -1;
    using ListViewItemData::ListViewItemData;

    std::string dividerTitle;

    // May share ownership with the whole leaderboard, which then lives as long as the row's data.
    std::shared_ptr<const TournamentLeaderboard::Entry> entry;
    int rank = noRank;
    bool isUserRow = false;
    bool tournamentComplete = false;  // for the player
    DivisionOf<TournamentConfigItem> divisionConfig;
    std::shared_ptr<const TournamentConfigItem> tournamentConfigItem;
    std::string tournamentId;
    int stageIndex = 0;  // -1 in the table of all stages
    int currentHoleIndex = 0;
    // hideEntryStatus also hides the header and buttons of the card that a tap opens.
    bool hideEntryStatus = false, hideRank = false, showVipHighlight = false, forceShowScore = false;

    // A copy of the row, to show it outside the list.
    std::shared_ptr<TournamentStandingsItemData> clone() const {
        // Copies the pointers, not what they point to: entry and config stay shared with the
        // original.
        auto copy = std::make_shared<TournamentStandingsItemData>(*this);
        // The copy must not stay tied to the list's item, which belongs to the original.
        copy->setItem(nullptr);
        copy->inView = true;
        return copy;
    }
};

using TournamentStandingsItem = ListViewItem<TournamentStandingsItemData>;
using TournamentStandingsList = ListViewController<TournamentStandingsItemData, TournamentStandingsItem>;

// A player in a tournament's table. A tap shows the player's card.
class TournamentStandingsRow final : public TournamentStandingsItem {
public:
    void onStandingsRowClicked();
    void Cleanup() override;
    static void describe(auto& f) {
        using Row = TournamentStandingsRow;
        // These names are the keys by which the fields are bound, so a renamed member can keep its
        // old key.
        f("ground", &Row::ground), f("rankField", &Row::rankField), f("userNameField", &Row::userNameField);
        f("rowSubText", &Row::rowSubText), f("thruField", &Row::thruField), f("scoreField", &Row::scoreField);
        f("tbField", &Row::tbField), f("profilePic", &Row::profilePic);
        f.method("onStandingsRowClicked", &Row::onStandingsRowClicked);
    }

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override;
    void showScores();
    std::string rankText() const;
    std::string statusText() const;

    Ref<Graphic> ground;
    Ref<Label> rankField, userNameField, rowSubText, thruField, scoreField, tbField;
    Ref<ProfilePicController> profilePic;
};

class TournamentStandingsDividerRow final : public TournamentStandingsItem {
public:
    static void describe(auto& f) { f("titleField", &TournamentStandingsDividerRow::titleField); }

private:
    void UpdateImmediateData() override { titleField->setText(data()->dividerTitle); }
    // A line has nothing to fetch, so it is complete at once.
    void UpdateDirtyData() override { OnUpdateComplete(); }
    Ref<Label> titleField;
};

}
