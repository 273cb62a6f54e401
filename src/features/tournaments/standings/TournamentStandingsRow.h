#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"
#include "features/tournaments/standings/TournamentStandingsItemData.h"
#include "ui/lists/ListViewController.h"

namespace Game {

using TournamentStandingsItem = ListViewItem<TournamentStandingsItemData>;
using TournamentStandingsList = ListViewController<TournamentStandingsItemData, TournamentStandingsItem>;

// A player in a tournament's table. A tap shows the player's card.
class TournamentStandingsRow final : public TournamentStandingsItem {
public:
    void onStandingsRowClicked();
    void Cleanup() override;
    static void describe(Fields<TournamentStandingsRow>& f);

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
    static void describe(Fields<TournamentStandingsDividerRow>& f);

private:
    void UpdateImmediateData() override { titleField->setText(data()->dividerTitle); }
    void UpdateDirtyData() override { OnUpdateComplete(); }
    Ref<Label> titleField;
};

}
