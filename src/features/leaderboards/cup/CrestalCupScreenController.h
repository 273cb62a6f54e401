#pragma once
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/leaderboards/cup/CrestalCupListView.h"
#include "features/social/ProfilePicController.h"
#include "models/UserSummary.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/UILayer.h"
#include "ui/views/Window.h"

namespace Game {

// A player's cups: who the player is and how well it has gone, and below that all cups, or one part of them.
class CrestalCupScreenController final : public MenuScreen {
public:
    enum ViewIndex { Lobby = 0, Royale = 2, Tournaments = 3 };

    // A part begins at the cup of this id, or at the newest one. When the player has no cups, a panel says so.
    Promise<> loadCrestalCupUIView(int viewIndex, const std::string& idToStartOn);
    void openRulesAndRewards();
    void back();             // as the device's back key does
    void goToTournaments();  // from the player's own page without cups

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    Promise<> onBackButton() override;
    static void describe(Fields<CrestalCupScreenController>& f);

private:
    void begin(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState);
    CrestalCupListView* viewAt(int index) const;  // or none
    void follow(const std::shared_ptr<const CrestalCupUserData>& cups);
    void updateHeader();

    CrestalCupScreenLoadData loadData;
    bool isLocalUser = false;
    std::vector<CrestalCupEntry> crestalCupEntries;  // the newest first
    std::optional<UserSummary> userSummary;
    std::optional<SocialUserInfo> socialUserInfo;
    int currentUIViewIndex = -1;  // none before there is one

    Ref<Node> noCupHistory, toTournaments;
    Ref<Label> noCupHistoryBodyLabel;
    Ref<CanvasGroup> headerCanvas;
    Ref<ProfilePicController> userProfilePic;
    Ref<Label> userNameLabel, trophyCountLabel, divisionLabel, cupLevelLabel, dateStartedLabel, totalCupsLabel,
        bestFinishLabel, averageFinishLabel;
    Ref<WebImage> divisionIcon;
    Ref<UILayer> subViewsLayer;
    Ref<CrestalCupListView> crestalCupLobbyView, royaleStatsView, tournamentStatsView;
};

inline constexpr Window<> crestalCupRulesRewardsModal{"Blueprints/Screens/CrestalCup/ZCRulesRewardsModal"};

}
