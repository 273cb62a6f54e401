/*
 * Declares the modal that reports a cup result and the line it is built from. The modal uses that
 * line three times: for the part just played, for the cup as a whole and for the league. Its data
 * is taken over when loading begins, turned into texts after the load, and the earned points are
 * animated when it is shown.
 */
#pragma once
#include "assets/WebImage.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/widgets/LabelWidgets.h"

namespace Game {

// A line of standings: a part of the cup, its points and its place.
class CrestalCupStandingItemController final : public Component {
public:
    // Formats the points and hands the rest to showPlace, which takes any caption.
    void setItemDefn(const std::string& title, std::optional<int> points, std::optional<int> placement,
                     std::optional<int> placementChange);
    void showPlace(const std::string& title, const std::string& caption, std::optional<int> placement,
                   std::optional<int> placementChange);
    static void describe(Fields<CrestalCupStandingItemController>& f);

private:
    Ref<Label> titleLabel, pointsLabel, placementLabel;
    Ref<PlacementChangeTextController> placementChangeLabel;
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
    // Set by updateUI and read by animatePointsEarned; 0 means that there is nothing to roll up.
    int pointsEarned = 0;
    // Kept as a member so that a new roll-up can stop the one before.
    Tween count;
    Ref<WebImage> logoImage;
    Ref<Label> pointsValueLabel, resultsSubtitle;
    Ref<CrestalCupStandingItemController> standingItem, crestalCupStandingItem, leagueItem;
};

}
