#pragma once
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/standings/TournamentStandingsRow.h"
#include "ui/lists/ScrollToUserInList.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The table of a challenge: first the featured players, then everybody who has played it. The player's own best round
// is always there. The window opens with TournamentInfoVipLoadData.
class TournamentChallengeLeadersModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<TournamentChallengeLeadersModalController>& f);

private:
    using Row = std::shared_ptr<TournamentStandingsItemData>;
    void updateLeaderboardRows(const std::vector<ChallengeLeaderboardEntry>& entries);
    Row rowOf(TournamentLeaderboard::Entry entry) const;
    const TournamentConfigItem::DivisionStageConfig& stage() const { return division->stages.front(); }
    void addStars(TournamentStandingsList::Data& rows) const;
    void addPlayer(TournamentStandingsList::Data& rows) const;  // if they are not in there yet

    ChallengePointer challenge;
    DivisionOf<TournamentConfigItem> division;
    std::string player;
    Ref<ScrollView> scrollRect;
    Ref<TournamentStandingsList> list;
    Ref<ScrollToUserInList> scrollToUserInList;
};

}
