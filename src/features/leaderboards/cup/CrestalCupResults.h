#pragma once
#include "assets/WebImage.h"
#include "features/leaderboards/CrestalCupResult.h"
#include "features/store/PrizeRow.h"
#include "ui/modals/ChoiceModal.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/views/Window.h"
#include "ui/widgets/LabelValueCell.h"
#include "ui/widgets/PlacementChangeTextController.h"

namespace Game {

// A line of standings: a part of the cup, its points and its place.
class CrestalCupStandingItemController final : public Component {
public:
    void setItemDefn(const std::string& title, std::optional<int> points, std::optional<int> placement,
                     std::optional<int> placementChange);
    void showPlace(const std::string& title, const std::string& caption, std::optional<int> placement,
                   std::optional<int> placementChange);
    static void describe(Fields<CrestalCupStandingItemController>& f);

private:
    Ref<Label> titleLabel, pointsLabel, placementLabel;
    Ref<PlacementChangeTextController> placementChangeLabel;
};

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
    template <class Grant>
    const Grant* grantOf() const;
    void showStats(const char* played, int games, const char* won, std::int64_t wins, double finish, double points);

    CrestalCupEndingLoadData loadData;
    CrestalCupEntry cup, cupBefore;  // empty without one
    Ref<PrizeRow> prizes;
    Ref<WebImage> badgeImage, logoImage;
    Ref<Label> finalResultsLabel, pointsValue, placementValue;
    Ref<PlacementChangeTextController> placementChangeValue;
    Ref<Node> statsContent, standingContent;
    Ref<LabelValueCell> gamesPlayed, gamesWon, averageFinish, averagePoints;
    Ref<CrestalCupStandingItemController> royaleStandingItem, tournamentStandingItem;
};

// What a tournament or a battle has brought in the running cup.
class CrestalCupStandingsController final : public AwaitedScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    static void describe(Fields<CrestalCupStandingsController>& f);

private:
    void updateUI();
    void animatePointsEarned();

    CrestalCupStandingsLoadData loadData;
    int pointsEarned = 0;
    Tween count;
    Ref<WebImage> logoImage;
    Ref<Label> pointsValueLabel, resultsSubtitle;
    Ref<CrestalCupStandingItemController> standingItem, crestalCupStandingItem, leagueItem;
};

}
