#pragma once
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/league/LeaderboardRow.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"
#include "ui/widgets/UITabGroup.h"

namespace Game {

enum class CrestalCupLeaderboardType { OVERALL, TOURNAMENT, ROYALE };  // also the places of the tabs

struct CrestalCupLeadersLoadData {
    CrestalCupLeaderboardType loadLeaderboardTypeToLoad{};
    CrestalCupLeaderboard crestalCupLeaderboard;
    std::string userId;  // whose row stands out
};
inline constexpr Window<CrestalCupLeadersLoadData> crestalCupLeaderboardModal{
    "Blueprints/Screens/CrestalCup/ZCLeadersScreen"};

// Who leads a cup: the best, and those around one player. It opens at that player's row.
class CrestalCupLeadersModalController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<CrestalCupLeadersModalController>& f);

private:
    void handleTabSelected(int index);

    CrestalCupLeadersLoadData loadData;
    bool isPositioned = false;  // only the first list travels to the player
    Ref<ToggleGroup> tabs;
    Ref<Label> title;
    Ref<Node> nobody;
    Ref<ScrollView> scrollRect;
    Ref<LeaderboardList> list;
    Ref<ScrollToUserInList> scrollToUserInList;
};

}
