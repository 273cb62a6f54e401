#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "engine/interface/Look.h"
#include "features/leaderboards/CupSign.h"
#include "features/store/PriceLabel.h"
#include "features/tournaments/hub/HubList.h"
#include "ui/lists/ListViewController.h"

namespace Game {

struct TournamentHubItemData final : ListViewItemData {
    static constexpr const char *head = "TournamentHubDividerRow", *row = "TournamentHubRow",
                                *featured = "TournamentHubFeaturedRow";
    explicit TournamentHubItemData(const HubEntry& entry)
        : ListViewItemData(!entry.tournament                       ? head
                           : entry.section == HubSection::FEATURED ? featured
                                                                   : row),
          entry(entry) {}
    HubEntry entry;
};
using TournamentHubItem = ListViewItem<TournamentHubItemData>;
using TournamentHubList = ListViewController<TournamentHubItemData, TournamentHubItem>;

// The head of a section, with its name.
class TournamentHubDividerRow final : public TournamentHubItem {
public:
    static void describe(auto& f) { f("tournamentDividerLabel", &TournamentHubDividerRow::tournamentDividerLabel); }

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    Ref<Label> tournamentDividerLabel;
};

// The row of a tournament: its picture and name, the countdown, how the player stands, and what a round costs. All of
// it is updated with the clock. The large row of a featured tournament has a flag while the player's round waits.
class TournamentHubRow final : public TournamentHubItem {
public:
    void onClickTournament();
    void onHideRowItem();

    void created() override;
    static void describe(auto& f) {
        using Row = TournamentHubRow;
        f("picture", &Row::picture), f("nameLabel", &Row::nameLabel), f("timer", &Row::timer);
        f("statusText", &Row::statusText), f("statusObject", &Row::statusObject), f("rankText", &Row::rankText);
        f("rankColor", &Row::rankColor), f("statusColor", &Row::statusColor);
        f("price", &Row::price), f("cupSign", &Row::cupSign);
        f.optional("rulesLabel", &Row::rulesLabel), f.optional("closeButton", &Row::closeButton);
        f.optional("continueButton", &Row::continueButton);
        f.optional("fee", &Row::fee);
        f.optional("round", &Row::round), f.optional("roundLabel", &Row::roundLabel);
        f.optional("roundBar", &Row::roundBar);
        f.method("onClickTournament", &Row::onClickTournament), f.method("onHideRowItem", &Row::onHideRowItem);
    }

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override;
    void updateTimer();
    void updateStatus();
    void showRound(TournamentHubItemStatus status);
    void showRank(int rank);  // 0: none
    const TournamentInfo& tournament() const { return *data()->entry.tournament; }

    Ref<WebImage> picture;
    Ref<Label> nameLabel, rulesLabel, timer, statusText, rankText;
    Ref<Face> rankColor;
    Ref<Graphic> statusColor;
    Ref<Node> statusObject, closeButton, continueButton;
    Ref<PriceLabel> price;
    Ref<CupSign> cupSign;
    Ref<Node> round;  // which round of how many, and how far it is; in the large row
    Ref<Node> fee;    // the price below its name; in the small row
    Ref<Label> roundLabel;
    Ref<BarLook> roundBar;
    int holesPlayed = 0;
};

}
