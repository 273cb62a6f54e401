#pragma once
#include "engine/interface/Label.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildRecords.h"
#include "features/social/ProfilePicController.h"
#include "ui/views/UIScreen.h"

namespace Game {

// How a battle has ended for the player: the place, the winner, and the bag. Where clubs play as well, also which club
// has won, and what the player's own club gets. The blueprint says which of these two parts it shows.
class EventResultsScreenController final : public UIScreen {
public:
    bool showPlayerResults = true, showClubResults = true;

    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    void closed() override;
    static void describe(Fields<EventResultsScreenController>& f);

private:
    void showPlayer();
    void showReward();
    std::string rewardText() const;
    void askForWinner();
    Promise<> askForClubs();
    Promise<> showClubs(const BattleGuildLeaderboardResult& clubs);
    void showOwnClub(const BattleGuildLeaderboardEntry& club,
                     const std::optional<GuildSeasonConfig::PointsConfig>& points);

    EventResultsLoadData loadData;

    Ref<Node> rays, playerPart, eventWinnerRect, eliminatedTextRect, bagContainer, clubPart, winningClub, userClub;
    Ref<Label> placeField, rewardField, winnerField, continueLabel;
    Ref<ProfilePicController> winnerProfile;
    Ref<WebImage> bagImage;
    Ref<Label> winningClubName, clubPlaceField, clubRewardField;
    Ref<ClubPicController> winningClubLogo, userClubLogo;
};

}
