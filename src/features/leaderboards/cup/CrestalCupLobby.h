#pragma once
#include "features/leaderboards/cup/CrestalCupListView.h"

namespace Game {

// All cups of a player; the newest one is open.
class CrestalCupLobbyViewController final : public CrestalCupListView {
public:
    void afterLoad() override;
    static void describe(Fields<CrestalCupLobbyViewController>& f) { f.inherit<CrestalCupListView>(); }

private:
    void firstBuild(CrestalCupList::Data& rows) override { rows.front()->defaultExpandRow = true; }
};

// What a cup has brought in all its parts; while it runs, a calendar turns to the days that are left.
class CrestalCupLobbyRow final : public CrestalCupAccordionItem {
public:
    void openCrestalCupLeaderboards() { openLeaders(CrestalCupLeaderboardType::OVERALL); }
    void onLoadCrestalCupView(int viewIndex);  // of the same cup
    static void describe(Fields<CrestalCupLobbyRow>& f);

private:
    void showInside() override;
    void onExpandComplete() override { turnCalendar(); }
    void turnCalendar();
    int totalDaysRemaining() const;
    void showDays(int days);

    Tween turning;
    Ref<WebImage> trophyBadgeImage, royaleTrophyBadgeImage, tournamentTrophyBadgeImage;
    Ref<Node> trophyBadgeObject, dateAnimationObject;
    Ref<Label> dateDayLabel, dateUnitLabel, crestalPlacementLabel, crestalPointsLabel, royalePlacementLabel,
        royalePointsLabel, tournamentPlacementLabel, tournamentPointsLabel;
};

}
