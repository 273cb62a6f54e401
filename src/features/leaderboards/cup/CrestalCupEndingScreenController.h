#pragma once
#include "features/leaderboards/cup/CrestalCupStandings.h"
#include "features/store/PrizeRow.h"
#include "ui/modals/AskInWindow.h"
#include "ui/widgets/LabelWidgets.h"

namespace Game {

struct CrestalCupTimesUpLoadData : ChoiceModal<bool>::LoadData {
    std::string crestalCupId;
    std::function<Promise<OpenMysteryRewardsLoadData>()> collect{};  // what it has won, once the notice shows
};
inline constexpr Window<CrestalCupTimesUpLoadData> crestalCupTimesUpModal{
    "Blueprints/Screens/CrestalCup/ZCTimesUpModal"};

// A cup is over: the player's place in it, and what that has won. Its choice: whether the player wants to see how it
// came.
class CrestalCupTimesUpModalController final : public ChoiceModal<bool> {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    static void describe(Fields<CrestalCupTimesUpModalController>& f);

private:
    void showResults() { answer(true); }
    std::function<Promise<OpenMysteryRewardsLoadData>()> collect;
    Ref<PrizeRow> prizes;
    Ref<WebImage> crestalCupLogo;
    Ref<Label> placeLabel, cupLabel;
};

// How a cup has ended: the whole of it, its tournaments and its battles, and what they have won.
class CrestalCupEndingScreenController final : public AwaitedScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    static void describe(Fields<CrestalCupEndingScreenController>& f);

private:
    void showPart(int tab);
    void showWhole();
    void showTournaments();
    void showBattles();
    template <class Grant>
    const Grant* grantOf() const;
    void showHead(const char* title, CrestalCupType part);
    void showStats(const char* played, int games, const char* won, std::int64_t wins, double finish, double points);

    CrestalCupEndingLoadData loadData;
    CrestalCupEntry cup, cupBefore;  // empty without one
    Ref<PrizeRow> prizes;
    Ref<WebImage> badgeImage, logoImage;
    Ref<Label> finalResultsLabel, pointsValue, placementValue;
    Ref<Node> placementChange;
    Ref<PlacementChangeTextController> placementChangeValue;
    Ref<Node> statsContent, standingContent;
    Ref<LabelValueCell> gamesPlayed, gamesWon, averageFinish, averagePoints;
    Ref<CrestalCupStandingItemController> royaleStandingItem, tournamentStandingItem;
};

}
